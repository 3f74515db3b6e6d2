#pragma once

#include "Classes/Gui/Widgets/NotRestrictedScrollView.h"
#include "Classes/Phone/Messenger/MsgBussyAnim.h"

#include <deque>

class MessagesScrollLisetener {
public:
    virtual ~MessagesScrollLisetener() = default;
    virtual void onMsgScrollBussyAnimStartLoadAnim() {}
    virtual void onMsgScrollBussyAnimFinishLoadAnim() {}
    // Pulled at its top while there is nothing to load.
    virtual void onMsgScrollStuckOnTop() {}
};

// A stack of empty panels, from the bottom up, which a conversation fills with its bubbles. Changes to the stack give the panels
// new resting places; they get there by one of the three calls that move them.
class MessagesScroll : public NotRestrictedScrollView, private MsgBussyAnimListener {
public:
    void onNodeSetup() override;
    void setMsgScrollListener(MessagesScrollLisetener* listener) { listener_ = listener; }
    void setDistBeetweenMessages(float gap) { gap_ = gap; }

    engine::Node* pushPanelToBottomOfMessagesScroll(float height);
    engine::Node* pushPanelToTopOfMessagesScroll(float height);
    void delMessagesScrollBottomElement();
    void cleanupMessagesPanels();
    void resizeScrollPanel(engine::Node* panel, float height);
    void resizeMessagesScroll(const engine::Size& size);

    void placeMessagesScrollContectToPosition();
    // From so far below, those above a panel or all; answers how long it takes.
    float animScrollContentMoveUpBeforePanel(float distance, const engine::Node* panel = nullptr);
    void animMessagesScrollContentMoveDown(float distance) { animScrollContentMoveUpBeforePanel(-distance); }
    void scrollMessagesScrollToBottom();

    void setupBussyAnim(engine::Node* node);
    void resetBussyAnim();
    void setBussyAnimEnable(bool enabled) { bussyAnimEnabled_ = enabled; }

private:
    struct sScrollPanelInfo {
        engine::Node* node;
        float restingY;
    };

    engine::Node* createPanel(float height, float y);
    // Answers the height of the stack.
    float adaptMessagesScrollForContent();
    void onScrollEvent(const engine::Touch& touch, eScrollEvent event);
    void hideScrollBarSoon();
    void onBussyAnimStartLoadAnim() override;
    void onBussyAnimFinishLoadAnim() override;

    std::deque<sScrollPanelInfo> panels_; // the top one first
    float gap_ = 0;
    MsgBussyAnim* bussyAnim_ = nullptr;
    bool bussyAnimEnabled_ = true, loading_ = false;
    MessagesScrollLisetener* listener_ = nullptr;
};
