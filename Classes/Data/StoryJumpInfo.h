#pragma once

#include "Classes/Data/ById.h"
#include "corvel/value/BValue.h"

#include <set>
#include <string>
#include <utility>
#include <vector>

// --- How a jump leaves a scene

// Holds in one of these acts of a memory, or between two story points.
struct sSceneModeCondition {
    std::vector<std::string> acts;
    std::vector<std::pair<std::string, std::string>> storyPoints; // enabling, disabling
};

struct sSceneStoryJumpState {
    std::string mode = "DEFAULT";
    bool defaultFilled = false; // worked out, not written: the world state's modes may choose
    bool opened = false, teleportArrowVisible = true;
    std::vector<std::string> enabledCatchers;
    ById<BValue> savedValues;
    std::vector<sSceneModeCondition> modeConditions; // none: holds where no other state does
};

// --- Choices in dialogs, which later jumps have to know

using CompletedBlocks = ById<std::set<std::string>>; // message blocks by phone contact

struct sChapterDebugChoiceInfo {
    std::string label;
    std::vector<std::string> storyPoints, items;
    CompletedBlocks completedBlocks;
    int nextChoicesID = 0;
};

struct sChapterChoicesInfo {
    std::string label;
    int choicesID = 0;
    bool choicesSkippable = false;
    std::string choicesStr;
    bool autoRestore = false;
    sChapterDebugChoiceInfo variantA, variantB;
};

// --- The jump: the state of the game at one point of the story

struct sCharacterSoryJumpState {
    std::string sceneID, modeID, state;
};

// A change of the world inside a chapter.
struct sMidChapterSwitchInfo {
    std::string worldState, trigger;
    ById<std::string> scenesModes; // mode by scene
};

struct sStoryJumpInfo {
    std::string worldState;
    std::vector<char> chosenVariants; // 'A', 'B', or 'S' for a skipped one; set on copies only
    std::vector<std::string> requiredGroups, backgroundGroups, obsoleteGroups; // content packs
    std::string startScene;
    ById<std::vector<sSceneStoryJumpState>> scenesStates;
    ById<sMidChapterSwitchInfo> midChapterSwitches;
    std::string id, gamePart;
    bool chapterSwitcher = false, hidden = false, openAllScenes = false, resetResources = false;
    std::set<std::string> ownStoryPoints; // for the jumps after this one
    std::set<std::string> storyPointsToAdd;
    ById<sCharacterSoryJumpState> charactersStates;
    std::vector<std::string> items;
    std::vector<std::vector<sChapterChoicesInfo>> earlierChoices; // a list for each earlier jump that had any
    std::vector<sChapterChoicesInfo> ownChoices;
    CompletedBlocks completedBlocksToApply, ownCompletedBlocks;
};

// --- What chapters share

struct sWorldState {
    std::string id;
    std::vector<std::string> defaultModes; // the first that a scene has is taken
};

// From the chapter named on, the scene is open or closed.
struct sSceneOpenStateSwitcher {
    bool opened = false;
    std::string switcher;
};

struct sGamePartInfo {
    std::string id, startChapter;
    std::vector<std::string> storyCollectionsPacksOrder, memoriesCollectionsPacksOrder;
    bool notifyOnPackCollected = false;
};
