#pragma once

#include "corvel/value/BValue.h"

// A goal is a map with its "expression" and, for a quest, "check_events_type".
struct sObjectiveInfo {
    std::string id, descriptionStrID;
    // Whether the story waits until the panel has shown its coming or going, and whether a received item has to.
    bool waitAddingFinish = false, waitRemovingFinish = false;
    bool forbidShowItemPopupThrowAdding = true, forbidShowItemPopupThrowRemove = true;
    BValue startGoal, finishGoal;
    BValue cmdBeforeAdd, cmdBeforeDel;
};

struct sQuestInfo {
    std::string id, nameStrID, memActID;
    BValue startGoal, finishGoal;
    std::vector<sObjectiveInfo> objectives;
};

// What the panel shows. The order of the objectives makes no difference.
struct sQuestsContent {
    std::string questID;
    std::vector<std::string> objectives;

    bool operator==(const sQuestsContent& other) const { return questID == other.questID && std::ranges::is_permutation(objectives, other.objectives); }
};
