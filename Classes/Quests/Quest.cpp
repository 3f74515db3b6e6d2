#include "Classes/Quests/Quest.h"

#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Story/StoryLine.h"

Quest::Quest(const sQuestInfo& info) : progress_{info.id, makeGoal(info.startGoal, true), makeGoal(info.finishGoal, true)} {
    for (const sObjectiveInfo& objective : info.objectives)
        objectives_.push_back({objective.id, makeGoal(objective.startGoal, false), makeGoal(objective.finishGoal, false)});
}

Goal Quest::makeGoal(const BValue& description, bool ofQuest) {
    Goal goal;
    const std::string events = ofQuest ? description.at("check_events_type").getString() : "STORY_LINE_POINT";
    if (events == "STORY_LINE_POINT") goal.setConditionsChecker(&StoryLine::getInstance());
    if (events == "QUEST_OBJECTIVES") goal.setConditionsChecker(this);
    if (description.at("expression").checkType(BValue::STRING)) goal.setupCheckedExpression(description.at("expression").getString());
    return goal;
}

bool Quest::Objective::advance(eQuestState from, const Goal& goal, eQuestState to) {
    if (state != from || !goal.isReached()) return false;
    state = to;
    return true;
}

Quest::eQuestState Quest::getObjectiveState(const std::string& id) const {
    const auto found = std::ranges::find(objectives_, id, &Objective::id);
    return found == objectives_.end() ? NOT_STARTED : found->state;
}

std::vector<std::string> Quest::getObjectivesInProgress() const {
    std::vector<std::string> ids;
    for (const Objective& objective : objectives_)
        if (objective.state == IN_PROGRESS) ids.push_back(objective.id);
    return ids;
}

// In a memory, only the act's own.
bool Quest::mayStart() const {
    return PlayerProfile::getInstance().getCurrentGamePart() != "MEMORIES" || getID() == MemoriesManager::getInstance().getCurrentMemorieActInfo().actQuestId;
}

void Quest::calculateState() {
    Listeners nobody;
    onStoryPointReached(nobody);
}

void Quest::onStoryPointReached(Listeners& listeners) {
    if (mayStart() && progress_.tryToStart()) listeners.each([&](auto& listener) { listener.onQuestStart(getID()); });
    if (!isInProgress()) return;
    for (Objective& objective : objectives_) {
        if (objective.tryToStart()) listeners.each([&](auto& listener) { listener.onQuestObjectiveStart(getID(), objective.id); });
        if (objective.tryToFinish()) listeners.each([&](auto& listener) { listener.onQuestObjectiveFinish(getID(), objective.id); });
    }
    if (progress_.tryToFinish()) listeners.each([&](auto& listener) { listener.onQuestFinish(getID()); });
}
