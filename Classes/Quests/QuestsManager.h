#pragma once

#include "Classes/Story/StoryPointDistributeHandler.h"

#include <string>

class QuestsVisualisationOrderController;

// Follows the player's quests through the story. It is the last to hear of a story point, and holds it back while the
// quests' panel shows a change.
class QuestsManager : public StoryPointDistributeHandler {
public:
    static QuestsManager& getInstance();

    // Adds the file's quests to those there are.
    void loadQuestsConfig(const std::string& path);
    void loadProgress();
    void reset();

    // Empty for none.
    std::string getActiveQuestID() const;
    bool isActiveQuestObjectiveInProgress(const std::string& objectiveID) const;
    bool isActiveQuestObjectiveFinish(const std::string& objectiveID) const;

    void setQuestsVisualisationOrderController(QuestsVisualisationOrderController* controller) { controller_ = controller; }
    QuestsVisualisationOrderController* getQuestsVisualisationOrderController() const { return controller_; }

    bool isStoryPointDelayed(const std::string& point) override;
    int getPriority() override { return QuestsPriority; }

private:
    QuestsManager() = default;

    QuestsVisualisationOrderController* controller_ = nullptr;
};
