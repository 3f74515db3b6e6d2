#pragma once

#include "Classes/Hints/InterestPoint.h"

#include <string>
#include <vector>

enum eCollectibleState : int { COLLECTIBLE_NOT_TAKEN, COLLECTIBLE_TAKEN };
enum eCollectionState : int { COLLECTION_CLAIMED, COLLECTION_COLLECTING, COLLECTION_READY_FOR_CLAIM };
// When a collectible that is taken flies to the HUD.
enum eCollectibleFlyAnimMode { CFM_BEFORE_TAKE_ANIM, CFM_ON_SPINE_EVENT, CFM_AFTER_TAKE_ANIM };

struct sCollectibleInfo {
    std::string id, collectionID, locationID;
    std::string closeupID; // in lower case; empty where it lies in the location itself
    eCollectibleState state = COLLECTIBLE_NOT_TAKEN;
    int takeOrder = -1;
    bool gatherableAtStart = true;
    std::string startCondition, finishCondition;
    std::string storyPointBeforeTakeAnim, storyPointAfterTakeAnim;
    bool autoEnableCloseup = false;
    float closeCloseupDelay = 0; // negative: the close-up stays open
    eCollectibleFlyAnimMode flyAnimMode = CFM_AFTER_TAKE_ANIM;
    std::string takeTrackID = "action", takeEventID = "TAKE";
    std::vector<std::string> animSlotIDs; // slots of skeletons that show it
    std::vector<sHintInfo> hints;

    // Names its node in the scene.
    std::string getFullIDUppercase() const { return collectionID + "_" + id; }
};

struct sCollectionInfo {
    std::string id, packID, memoryID, titleStrID, descriptionStrID;
    std::vector<sCollectibleInfo> collectibles;
    eCollectionState state = COLLECTION_COLLECTING;
    int stateOrder = -1;
    bool tracked = false;
};

struct sCollectionsPackInfo {
    std::string id;
    std::vector<sCollectionInfo*> collections;
};
