#pragma once

#include <string>

// Hears what the quests' panel does.
class QuestsVisualisationOrderControllerListener {
public:
    virtual ~QuestsVisualisationOrderControllerListener() = default;
    // Story points need not be held back any longer.
    virtual void onObjectiveWithWaitOptionRemovinFinish() {}
    virtual void onQuestsBtnPressed() {}
    // The panel opens by itself to show a change, and has shown all of them.
    virtual void onQuestsAutoUpdateStart(bool forbidItemPopup, const std::string& objectiveID) {}
    virtual void onQuestsAutoUpdateFinish(const std::string& objectiveID) {}
};
