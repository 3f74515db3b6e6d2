#pragma once

#include "Classes/Story/Goal.h"
#include "corvel/value/BValue.h"

#include <map>
#include <string>
#include <vector>

struct sTransitionSeting {
    bool useFadeIn = true, useFadeOut = true;
};

// Another caption, once a story point is reached.
struct sDayTimeOptions {
    std::string triggerEvent, labelText;
};

struct sMemoriesActInfo {
    std::string id, artId;
    std::string startSceneId, startSceneMode;
    std::string strTime, strDay, strDayTime, lblAct;
    std::vector<std::string> invItems, generatedStoryPoints;
    BValue::Map generatedMemSaveValues;
    std::string actQuestId;
    std::map<std::string, sTransitionSeting> transitionSettings;
    std::vector<sDayTimeOptions> strDayOptional, strDayTimeOptional;
    int cost = 0; // in shards
};

// One character's memory, played in acts.
struct sMemoriesInfo {
    std::string id, memNodeName, strMemories, strCharacter;
    Goal trigger; // unlocks it
    std::string popupMemories, achievementId, dlcPackId, strMemoriesActs;
    int priority = 0;
    std::vector<sMemoriesActInfo> acts;
    std::vector<std::string> sceneMods;
};

struct sMemoriesActsProgressionCheatInfo {
    std::string name, memId, actId;
};

enum eMemActState : int { MAS_NOT_PURCHASED, MAS_WAITING, MAS_PLAYABLE, MAS_STARTED, MAS_FINISHED };

enum eMemPopupType : int { MPT_NONE, MPT_Q, MPT_BIRD, MPT_RAZORE, MPT_ZOD, MPT_DIRUZO };

// The sections of the window that explains the memories.
enum eScrollToElement : int {
    STE_NONE, STE_MEMORY_HO, STE_MEMORY_MAP, STE_MODES, STE_MODIFIERS, STE_SLOT_MACHINE, STE_STORIES_AND_ACTS, STE_ZONES,
};
