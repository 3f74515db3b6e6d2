#pragma once

#include "Classes/Dialogs/DialogHistory.h"
#include "Classes/Dialogs/DialogHistoryViewerListener.h"
#include "Classes/Gui/Keyboard/KeyboardHandler.h"
#include "Classes/Gui/UIAdaptiveView.h"
#include "Classes/Gui/Widgets/VerticalContentReplacementScrollviewListener.h"
#include "engine/input/Events.h"

#include <string>

class SliderWithMoveLimiter;
class VerticalContentReplacementScrollview;

// Lets the player read back what was said, the newest at the bottom. A tap closes it, and so does the dialog going on.
class DialogHistoryViewer : public UIAdaptiveView, private VerticalContentReplacementScrollviewListener, private DialogHistoryListener,
                            private KeyboardHandler {
public:
    void setListener(DialogHistoryViewerListener* listener) { listener_ = listener; }

    void open();
    void close();
    // Without fading.
    void setClosed() { switchViewerState(DHVS_CLOSED); }
    eDialogHistoryViewerState getViewerState() const { return state_; }
    // Whether the latest touch has scrolled the list.
    bool isSwipeActive() const { return swipeActive_; }

    void notifyDialogStarted(DialogNode*, const std::string&) { close(); }
    void notifyDialogStartCompleting(DialogNode*, const std::string&) { close(); }
    void notifyDialogChoicesStartToShow(DialogNode*, const std::string&, const sDialogSpeechInfo*) { close(); }
    void notifyDialogChoiceSelected(DialogNode*, const std::string&, const std::string&) { close(); }

    // Moves its top edge out of the way of the HUD's energy button.
    void adjustHistoryViewHeight();
    // Moves the list's bottom edge.
    void stretchScrollContentToYPosition(float y);
    void stretchScrollContentToDefaultPosition() { stretchScrollContentToYPosition(defaultContentY_); }
    void moveSlider(float contentHeight, float viewHeight, float y);

    void onNodeSetup() override;

protected:
    ~DialogHistoryViewer() override;

private:
    // How the view lays an entry out.
    struct sEntryLayout {
        engine::Size size, portraitSize;
        engine::Vec2 portraitPosition, portraitAnchor;
        float textX = 0, nameGap = 0;
    };

    void onSpeechPushedToViewedSpeeches(const sDialogHistorySpeechInfo&) override;
    void onViewedSpeechesUpdated() override { initScrollViewContent(); }
    void onScrollViewInnerContainerMoved(float contentHeight, float viewHeight, float y) override { moveSlider(contentHeight, viewHeight, y); }
    void onPanelNodeSetup(engine::Node* panel, int index, float height) override;
    int getKeyboardHandlerPriority() const override { return KP_DIALOG_HISTORY; }
    bool handleBackButtonReleaseEvent() override;

    // Of "background|scroll_content".
    engine::Node* getContentPart(const std::string& name);
    void initCustomWidgets();
    void initScrollPanelNodes();
    void switchViewerState(eDialogHistoryViewerState state);
    void jumpToNewest();
    void onScrollViewTouchMoved(engine::Touch& touch, engine::Event& event);
    void onScrollViewTouchEnded(engine::Touch& touch, engine::Event& event);

    void initScrollViewContent();
    void addNewSpeechToScrollPanel(const sDialogSpeechInfo& speech);
    float calculateSpeechPanelHeight(const std::string& text) const;
    void fillPanelNodeInfo(engine::Node& panel, const sDialogSpeechInfo& speech, float height) const;
    void setupCharAvatar(engine::Node& holder, const sDialogSpeechInfo& speech) const;

    DialogHistoryViewerListener* listener_ = nullptr;
    eDialogHistoryViewerState state_ = DHVS_CLOSED;
    engine::WeakPtr<VerticalContentReplacementScrollview> list_;
    engine::WeakPtr<SliderWithMoveLimiter> slider_;
    engine::WeakPtr<engine::Node> measuringPanel_; // a hidden entry
    sEntryLayout entry_;
    float defaultContentY_ = 0;
    int pendingSpeeches_ = 0; // they came while it was on the screen
    bool swipeActive_ = false;
};
