#pragma once

#include "Classes/Quests/QuestInfo.h"
#include "Classes/Quests/QuestsManagerListener.h"
#include "Classes/Story/Goal.h"
#include "engine/core/ListenerList.h"

// A quest and its objectives. Each starts when its start goal holds, finishes when its finish goal does, and never goes back.
class Quest : public IConditionsChecker {
public:
    using Listeners = engine::ListenerList<QuestsManagerListener>;
    enum eQuestState { NOT_STARTED, IN_PROGRESS, FINISHED };

    explicit Quest(const sQuestInfo& info);
    Quest(const Quest&) = delete;
    Quest& operator=(const Quest&) = delete;

    const std::string& getID() const { return progress_.id; }
    bool isInProgress() const { return progress_.state == IN_PROGRESS; }
    bool isFinish() const { return progress_.state == FINISHED; }
    bool isObjectiveInProgress(const std::string& id) const { return getObjectiveState(id) == IN_PROGRESS; }
    bool isObjectiveFinish(const std::string& id) const { return getObjectiveState(id) == FINISHED; }
    std::vector<std::string> getObjectivesInProgress() const;
    bool checkCondition(const std::string& objectiveID) override { return isObjectiveFinish(objectiveID); }

    // After a load; nobody hears of it.
    void calculateState();
    void onStoryPointReached(Listeners& listeners);

private:
    struct Objective {
        std::string id;
        Goal start, finish;
        eQuestState state = NOT_STARTED;

        // Each answers whether it has happened just now.
        bool tryToStart() { return advance(NOT_STARTED, start, IN_PROGRESS); }
        bool tryToFinish() { return advance(IN_PROGRESS, finish, FINISHED); }
        bool advance(eQuestState from, const Goal& goal, eQuestState to);
    };

    Goal makeGoal(const BValue& description, bool ofQuest);
    eQuestState getObjectiveState(const std::string& id) const;
    bool mayStart() const;

    Objective progress_; // the quest's own
    std::vector<Objective> objectives_;
};
