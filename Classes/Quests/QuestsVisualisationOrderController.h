#pragma once

#include "Classes/Gui/BaseGuiLayer.h"
#include "Classes/Quests/QuestsVisualisationOrderControllerListener.h"
#include "engine/core/ListenerList.h"

#include <string>

class SessionWidgetsActionsController;

// The HUD's quests: their button, and the panel that shows one change after the other.
class QuestsVisualisationOrderController : public BaseGuiLayer {
public:
    explicit QuestsVisualisationOrderController(const std::string& id) : BaseGuiLayer(id) {}

    void addQuestsVisualisationOrderControllerListener(QuestsVisualisationOrderControllerListener* listener) { listeners_.add(listener); }
    void delQuestsVisualisationOrderControllerListener(QuestsVisualisationOrderControllerListener* listener) { listeners_.remove(listener); }
    void setSessionWidgetsActionsController(SessionWidgetsActionsController* controller) { storyActions_ = controller; }

    void setQuestsPanelEnable(bool enabled);
    void setQuestsBtnEnable(bool enabled);
    void setExplorationModeState(bool exploring);
    void setNeedToShowCollectionTracked(bool needed);

    // Whether it is showing changes by itself, and whether a received item has to wait for them.
    bool isAutoUpdateActive() const;
    bool isForbidShowItemPopupThrowAutoUpdate() const;

private:
    engine::ListenerList<QuestsVisualisationOrderControllerListener> listeners_;
    SessionWidgetsActionsController* storyActions_ = nullptr;
};
