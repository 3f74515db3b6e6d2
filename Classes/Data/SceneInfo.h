#pragma once

#include "Classes/Data/ById.h"
#include "corvel/value/BValue.h"

#include <deque>
#include <string>
#include <vector>

class SessionLogic;
struct sSceneInfo;
struct sSceneModeInfo;

// Makes the script that runs a scene in one of its modes.
using SceneLogicFactory = SessionLogic* (*)(const sSceneInfo*, const sSceneModeInfo*);

enum eSceneType { ST_CUSTOM, ST_LOCATION, ST_MINIGAME, ST_HIDDEN };

enum eStoryActionType { SAT_UNKNOWN, SAT_BLACK_BAR_TEXT, SAT_PHOTO, SAT_DIALOG };

struct sStoryAction {
    eStoryActionType type = SAT_UNKNOWN;
    std::string id; // of the text, photo or dialog
};

// Where the player's attention is led, and what the scene does there: the first action comes first.
struct sSceneAttentionPoint {
    std::string id, startCondition;
    std::deque<sStoryAction> actions;
    engine::Vec2 relativePos;
    std::string nodeToScroll;
    float delay = 0, zoomScaleFactor = 0;
};

// How a character behaves in one of its states.
struct sCharacterLogicState {
    std::string idleBlackBarText, idleDialog, storyDialog;
    bool touchable = false;
    bool cached = false; // made in advance, hidden
};

// Where the scene stands at first, from -1 (left) to 1, while its conditions hold.
struct sSceneStoryPointAlignment {
    float percent = 0;
    std::string enableCondition, disableCondition;
};

enum eTeleportLockAnim { TLA_LOCK, TLA_UNLOCK, TLA_NONE };
enum eTeleportArrowAction { TAA_SHOW, TAA_HIDE, TAA_NONE };

struct sTeleportLockAnimTriger {
    std::string id;
    eTeleportLockAnim animType = TLA_NONE;
    eTeleportArrowAction arrowAction = TAA_NONE;
    std::string startCondition, finishCondition;
};

struct sTeleportArrowVisibilitySwitcherInfo {
    std::string id;
    eTeleportArrowAction actionType = TAA_NONE;
    std::string activateCondition;
};

// A close-up's node that is made in advance.
struct sCUCachedNodeInfo {
    std::string closeupName, nodeName;
    bool paused = true;
};

struct sSceneModeInfo {
    std::string id, saveKey, viewID, skinID;
    std::vector<std::string> requiredGroups, backgroundGroups; // content packs
    std::string ambient;
    std::vector<BValue::Map> ambientSwitchPoints;
    std::vector<std::string> soundsGroups;
    BValue::Map params; // go over the scene's own
    SceneLogicFactory logicFactory = nullptr; // null until registered
    ById<ById<sCharacterLogicState>> charactersStates; // by character, then by the name of the state
    std::vector<sSceneStoryPointAlignment> storyPointAlignments;
    std::vector<sSceneAttentionPoint> attentionPoints;
    std::vector<sTeleportLockAnimTriger> teleportLockTrigers;
    std::vector<sTeleportArrowVisibilitySwitcherInfo> teleportArrowSwitchers;
    std::vector<sCUCachedNodeInfo> cachedCloseupNodes;
    std::vector<std::string> randomGenerators; // names of the scene's, those that run in this mode
};

// A place the player can open: a location, a hidden-object scene or a mini-game.
struct sSceneInfo {
    std::string id, nameID;
    eSceneType type = ST_CUSTOM;
    BValue::Map params; // empty for a mini-game: its record has them
    BValue::Map randomGenerators;
    ById<sSceneModeInfo> modes;
    std::vector<std::string> soundsGroups;
    ById<std::string> collectiblesCloseups;
};
