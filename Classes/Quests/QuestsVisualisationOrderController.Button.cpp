#include "Classes/Quests/QuestsVisualisationOrderController.h"

#include "Classes/Gui/SessionWidgetsActionsController.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/ui/Widget.h"

using sessions::views;

namespace {

// By the button's states.
constexpr std::array buttonTracks{"for_close_panel", "to_panel_open_state", "for_open_panel", "to_panel_close_state"};

} // namespace

void QuestsVisualisationOrderController::setQuestsBtnEnable(bool enabled) {
    if (button_) button_->setTouchEnabled(enabled);
}

void QuestsVisualisationOrderController::onWidgetClickDown(engine::Widget* widget) {
    if (button_ != widget) return;
    clickIntercepted_ = storyActions_ && storyActions_->checkNotFinishedStoryActions();
    if (clickIntercepted_) return;
    // Any touch closes the panel. Where it is one on the button, lifting the finger mustn't open it again.
    pressCloses_ = manualState_ == eTVManuallyState::Closing || manualState_ == eTVManuallyState::ForceClosing;
    setQuestsBtnPressed(true);
    if (!isAutoUpdateActive()) playSpecSound(SSG_GUI, "GUI_TAP");
}

void QuestsVisualisationOrderController::onWidgetClickMoved(engine::Widget* widget) {
    if (button_ == widget && !clickIntercepted_) setQuestsBtnPressed(widget->isHighlighted());
}

void QuestsVisualisationOrderController::onWidgetClickUp(engine::Widget* widget) {
    if (button_ != widget) return;
    if (clickIntercepted_) return storyActions_->processNotFinishedStoryActions();
    setQuestsBtnPressed(false);
    if (!pressCloses_) onQuestsBtnClicked();
}

void QuestsVisualisationOrderController::setQuestsBtnPressed(bool pressed) {
    if (!button_ || std::exchange(buttonPressed_, pressed) == pressed) return;
    button_->runAction(engine::spawn(engine::scaleTo(0.02, buttonScale_ * (pressed ? 0.9f : 1)), engine::fadeTo(0.02, pressed ? 200 : 255)));
}

void QuestsVisualisationOrderController::setQuestsBtnState(eQuestsBtnState state) {
    if (!button_ || std::exchange(buttonState_, state) == state) return;
    for (const char* track : buttonTracks) views().stopActionTrack(button_.get(), track);
    views().playActionTrack(button_.get(), buttonTracks[state]);
}

void QuestsVisualisationOrderController::onNodeExtActionTrackCompleted(engine::NodeExt*, const std::string& track) {
    if (track == buttonTracks[BTN_OPENING]) setQuestsBtnState(BTN_OPEN);
    if (track == buttonTracks[BTN_CLOSING]) setQuestsBtnState(BTN_CLOSED);
}

void QuestsVisualisationOrderController::onQuestsBtnClicked() {
    if (isAutoUpdateActive()) return;
    if (manualState_ != eTVManuallyState::Closed) return closeTasksVisualisatorManually();
    if (getActualQuestsContentFromManager().questID.empty()) return; // an empty panel would only puzzle
    MetricEventsManager::getInstance().reportEvent(eMetricType::TASK_OPEN);
    openTasksVisualisatorManually();
    listeners_.each([](Listener& listener) { listener.onQuestsBtnPressed(); });
}

void QuestsVisualisationOrderController::openTasksVisualisatorManually() {
    if (!panel_) return;
    setQuestsBtnState(BTN_OPENING);
    setTouchReceiver(true);
    manualState_ = eTVManuallyState::Opening;
    const sQuestsContent content = getActualQuestsContentFromManager(); // in a close-up, the change itself is still to be shown
    setupPanel(getQuestNameText(content.questID), getObjectiveTexts(content.questID, content.objectives));
    panel_->openPanelManually();
}

void QuestsVisualisationOrderController::closeTasksVisualisatorManually() {
    if (manualState_ != eTVManuallyState::Open) return;
    setTouchReceiver(false);
    setQuestsBtnState(BTN_CLOSING);
    manualState_ = eTVManuallyState::Closing;
    panel_->closePanelManually();
}

void QuestsVisualisationOrderController::onTouchBegan() {
    if (manualState_ != eTVManuallyState::Opening) return closeTasksVisualisatorManually();
    setTouchReceiver(false);
    setQuestsBtnState(BTN_CLOSING);
    manualState_ = eTVManuallyState::ForceClosing;
    panel_->forceClosePanel();
}

void QuestsVisualisationOrderController::setTouchReceiver(bool enabled, bool swallows) {
    touchReceiver_->setEnabled(enabled);
    touchReceiver_->setSwallowing(swallows);
}

void QuestsVisualisationOrderController::shutPanel() {
    hidePanel();
    if (panel_) setQuestsBtnState(BTN_CLOSED);
}

void QuestsVisualisationOrderController::hidePanel() {
    if (!panel_) return;
    panel_->forceClosePanelImmediately();
    panel_->setVisible(false);
    manualState_ = eTVManuallyState::Closed;
    setTouchReceiver(false);
}
