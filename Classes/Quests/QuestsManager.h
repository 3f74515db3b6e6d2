#pragma once

#include "Classes/Data/ById.h"
#include "Classes/Quests/Quest.h"
#include "Classes/Quests/QuestsVisualisationOrderControllerListener.h"
#include "Classes/Story/StoryPointDistributeHandler.h"

class QuestsVisualisationOrderController;

// Follows the player's quests through the story, one at a time; nothing of them is saved. It is the last to hear of a story point,
// and holds it back while the quests' panel shows a change that the story has to wait for.
class QuestsManager : public StoryPointDistributeHandler, public QuestsVisualisationOrderControllerListener {
public:
    static QuestsManager& getInstance();

    // Adds the file's quests to those there are.
    void loadQuestsConfig(const std::string& path);
    void loadProgress();
    void reset();

    void addManagerListener(QuestsManagerListener* listener) { listeners_.add(listener); }
    void delManagerListener(QuestsManagerListener* listener) { listeners_.remove(listener); }

    // Null where there is none.
    const sQuestInfo* getQuestInfo(const std::string& questID) const { return findById(infos_, questID); }
    const sObjectiveInfo* getObjectiveInfo(const std::string& questID, const std::string& objectiveID) const;

    // Empty for none.
    std::string getActiveQuestID() const { return active_ ? active_->getID() : ""; }
    sQuestsContent getActiveContent() const;
    bool isActiveQuestObjectiveInProgress(const std::string& id) const { return active_ && active_->isObjectiveInProgress(id); }
    bool isActiveQuestObjectiveFinish(const std::string& id) const { return active_ && active_->isObjectiveFinish(id); }

    void setQuestsVisualisationOrderController(QuestsVisualisationOrderController* controller);
    QuestsVisualisationOrderController* getQuestsVisualisationOrderController() const { return controller_; }

    bool isStoryPointDelayed(const std::string& point) override;
    int getPriority() override { return QuestsPriority; }
    void onObjectiveWithWaitOptionRemovinFinish() override { distributeAllStorypoints(); }

private:
    QuestsManager() = default;

    void advanceQuests();

    ById<sQuestInfo> infos_;
    std::vector<std::unique_ptr<Quest>> quests_; // in the order of their ids
    Quest* active_ = nullptr;
    Quest::Listeners listeners_;
    QuestsVisualisationOrderController* controller_ = nullptr;
};
