#pragma once

#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Quests/QuestInfo.h"
#include "Classes/Quests/QuestsVisualisationOrderControllerListener.h"
#include "Classes/Quests/TasksVisualisator.h"
#include "engine/core/ListenerList.h"
#include "engine/input/Events.h"

class SessionWidgetsActionsController;

// The HUD's quests: their button, and the panel, which opens on request and by itself to show one change after the other.
// While the player explores, it shows the tracked collection in place of a quest.
class QuestsVisualisationOrderController : public BaseGuiLayer, public TasksVisualisatorListener, public engine::NodeExtListener,
                                           public MainSessionGuiListener {
public:
    using Listener = QuestsVisualisationOrderControllerListener;
    using BaseGuiLayer::BaseGuiLayer;

    void addQuestsVisualisationOrderControllerListener(Listener* listener) { listeners_.add(listener); }
    void delQuestsVisualisationOrderControllerListener(Listener* listener) { listeners_.remove(listener); }
    void setSessionWidgetsActionsController(SessionWidgetsActionsController* controller) { storyActions_ = controller; }

    void setQuestsPanelEnable(bool enabled);
    void setQuestsBtnEnable(bool enabled);
    void setExplorationModeState(bool exploring) { exploring_ = exploring; }
    void setNeedToShowCollectionTracked(bool needed);

    // Changes gather while a close-up, a text or a received item is in the way.
    void updateQuestsVisualContent(const sQuestsContent& content);
    // Whether it is showing changes by itself, and whether a received item, or the story, has to wait for them.
    bool isAutoUpdateActive() const { return !queue_.empty(); }
    bool isForbidShowItemPopupThrowAutoUpdate() const;
    bool isForbidStoryPointsPropagation() const { return holdsStory_; }

protected:
    ~QuestsVisualisationOrderController() override;

private:
    enum class eTVManuallyState { Closed, Opening, Open, Closing, ForceClosing };
    enum eQuestsBtnState { BTN_CLOSED, BTN_OPENING, BTN_OPEN, BTN_CLOSING };

    // One change of what the panel shows.
    struct sContentUpdater {
        sQuestsContent previous, next;
        std::vector<std::string> kept = {}, removed = {}, added = {};
        bool waits = false, forbidsItemPopup = true, skipsToNewData = false;
    };

    void onNodeSetup() override;
    sQuestsContent getActualQuestsContentFromManager() const;
    std::string getQuestNameText(const std::string& questID) const;
    std::string getObjectiveDescText(const std::string& questID, const std::string& objectiveID) const;
    std::vector<std::string> getObjectiveTexts(const std::string& questID, const std::vector<std::string>& objectiveIDs) const;
    // The texts to come count for its width too.
    void setupPanel(const std::string& header, const std::vector<std::string>& rows, std::vector<std::string> toCome = {});

    // --- Changes
    void processContentDiffsForUpdater();
    void resetFormingUpdater(sQuestsContent content) { forming_ = {content, content}; }
    void updateIsForbidStoryPointsPropagation();
    bool isEnableShowAutoUpdate() const;
    bool isTasksVisualisatorExistOnScene() const { return panel_ && isVisible() && panelEnabled_ && !sceneClosing_; }
    void actualizeNextContentForFormingUpdater();
    void pushFormingUpdaterToQueue();
    void showQuestsContentUpdate(const sContentUpdater& change);
    void onTasksVisualisatorAutoSequencePlayFinish() override;
    // What is still to be shown counts as seen.
    void clearQueue();
    std::string getNewestObjective() const { return forming_.next.objectives.empty() ? "" : forming_.next.objectives.front(); }

    // --- The HUD
    void onCUOpening(const std::vector<std::string>&) override { closeupOpen_ = true; }
    void onCUClosed(const std::vector<std::string>& open) override { setBlocker(closeupOpen_, !open.empty()); }
    void onItemReceivedWndOpening() override;
    void onItemReceivedWndClosed() override { setBlocker(itemShowing_, false); }
    void onBlackBarStart(const std::string&) override { textShowing_ = true; }
    void onBlackBarFinish(const std::string&) override { setBlocker(textShowing_, false); }
    void onSceneStartClosing() override;
    void onAnimateSceneAppearanceEnded() override { endSceneChange(); } // a find that waits keeps the room's view away
    void endSceneChange();
    void onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState previous) override;
    void setBlocker(bool& blocker, bool blocks);

    // --- The button
    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickMoved(engine::Widget* widget) override;
    void onWidgetClickCanceled(engine::Widget*) override { setQuestsBtnPressed(false); }
    void onWidgetClickUp(engine::Widget* widget) override;
    void setQuestsBtnPressed(bool pressed);
    void setQuestsBtnState(eQuestsBtnState state);
    void onNodeExtActionTrackCompleted(engine::NodeExt* node, const std::string& track) override;
    void onQuestsBtnClicked();
    void openTasksVisualisatorManually();
    void closeTasksVisualisatorManually();
    void onTouchBegan();
    void setTouchReceiver(bool enabled, bool swallows = false);
    void onTasksVisualisatorShowingFinish() override { manualState_ = eTVManuallyState::Open; }
    void onTasksVisualisatorClosingFinish() override { hidePanel(); } // the button may still be on its way back
    void onTasksVisualisatorForceCloseFinish() override { shutPanel(); }
    void shutPanel();
    void hidePanel();

    engine::ListenerList<Listener> listeners_;
    SessionWidgetsActionsController* storyActions_ = nullptr;
    engine::WeakPtr<TasksVisualisator> panel_;
    engine::RefPtr<engine::TouchListener> touchReceiver_;

    std::deque<sContentUpdater> queue_; // the first is being shown
    sContentUpdater forming_;           // from where the queue ends to the newest content
    bool exploring_ = false, holdsStory_ = false, needToShowCollection_ = false;
    bool closeupOpen_ = false, itemShowing_ = false, textShowing_ = false, sceneClosing_ = false, panelEnabled_ = true;

    engine::WeakPtr<engine::Widget> button_;
    eTVManuallyState manualState_ = eTVManuallyState::Closed;
    eQuestsBtnState buttonState_ = BTN_CLOSED;
    float buttonScale_ = 1;
    bool buttonPressed_ = false, clickIntercepted_ = false, pressCloses_ = false;
};
