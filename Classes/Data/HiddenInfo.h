#pragma once

#include "Classes/Data/ById.h"
#include "corvel/value/BValue.h"

#include <string>
#include <vector>

class HiddenObject;
namespace engine {
class Node;
}

struct sHiddenObjInfo {
    std::string id, strID, pickupSoundID = "DEF_PICK_UP";
    BValue::Map pickupSoundIDs, silhouettes;
};

struct sTemplateHOSet {
    std::string name, strID;
    std::vector<std::string> objects;
};

// What one mode of a hidden-object scene asks for.
struct sHiddenTemplateInfo {
    std::string id, skinID, rewardItemID;
    std::string mode; // how it is played: "NIGHT", "MEM_SILHOUETTES", "MEM_PAIRS", anything else from a list of words
    std::vector<std::string> objects;
    std::vector<sTemplateHOSet> objectsSets;
    std::vector<std::string> trashObjects;
    std::vector<std::vector<std::string>> relatedObjects;
};

struct sHiddenInfo {
    std::string id;
    ById<sHiddenObjInfo> objects;
    ById<sHiddenTemplateInfo> templates; // by mode
    BValue additionalInfo;
};

enum eHOContainerType { HCT_CLOSEUP = 1, HCT_MINI_CLOSEUP = 2, HCT_SCENE = 3 };

// An object while its scene runs. The nodes belong to the scene.
struct sGHObjInfo {
    std::vector<HiddenObject*> instances;
    sHiddenObjInfo info;
    ById<engine::Node*> clones;
    std::string containerName;
    eHOContainerType containerType = HCT_SCENE;
    std::string setName;
    bool recordable = false, taken = false, recorded = false, preset = false, gatherable = true;

    void setContainerType(std::string_view type) { containerType = type == "MINI_CU" ? HCT_MINI_CLOSEUP : HCT_CLOSEUP; }
};
