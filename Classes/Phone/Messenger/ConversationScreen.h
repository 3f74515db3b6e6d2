#pragma once

#include "Classes/Gui/Keyboard/KeyboardHandler.h"
#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Phone/Messenger/InputMsgVariantsSelector.h"
#include "Classes/Phone/Messenger/MessagesScroll.h"
#include "Classes/Phone/Messenger/NoSignalPanel.h"

class ConversationScreenListener {
public:
    virtual ~ConversationScreenListener() = default;
    virtual void onConversationScreenBackBtnPressed() = 0;
    virtual void onConversationScreenTextFieldPressed() = 0;
    virtual void onVariantSelectionCompleted() = 0;
    virtual void onVariantNotPaid() = 0;
};

// One contact's messages. A screen that has begun a block plays it, seen or not, and serves nothing else any more.
// Outside a block, whatever the player sends finds no signal.
class ConversationScreen : public BaseGuiLayer, public KeyboardHandler,
                           private MessagesScrollLisetener, private InputMsgVariantsSelectorListener, private MSGTouchesLockProvider {
public:
    explicit ConversationScreen(const std::string& id) : BaseGuiLayer(id) {}

    void setConversationScreenListener(ConversationScreenListener* listener) { conversationListener_ = listener; }
    void showAbonentConversation(const sAbonentConversation& conversation);
    void runAbonentPlayableBlock(const sAbonentConversation& conversation, const sPlayableBlockInfo& block);
    const std::string& getAbonentID() const { return conversation_->abonentId; }
    void restoreScreenStartState();
    bool isAwaitingReply() const { return awaitingReply_; }

    // Whether the player sees it.
    void setScreenIsActive(bool active);

    int getKeyboardHandlerPriority() const override { return KP_PHONE_CONVERSATION; }
    bool handleBackButtonReleaseEvent() override;

private:
    enum eScrollElementAligment { LEFT, RIGHT, CENTER };

    bool onNodeSkipped(const Path&, sBGDNodeInfo& info, const std::string&) override { return templates_.keep(info); }
    void onSetupCompleted() override;
    void onWidgetClickUp(engine::Widget* widget) override;

    // --- The list
    engine::RefPtr<engine::Node> createMsgPanle(const sCompletedMsgInfo& message) const;
    void alignNode(engine::Node& node, engine::Node& panel, eScrollElementAligment alignment) const;
    // Answers how long the others take to make room.
    float pushToBottom(const engine::RefPtr<engine::Node>& node, eScrollElementAligment alignment, bool animated);

    // --- No signal
    engine::RefPtr<engine::Node> createNoSignalPanel() const;
    void pushNoSignalTextToTopOfMessagesScroll(bool animated);
    void pushNoSignalTextToBottomOfMessagesScroll(bool animated);
    void runBussyAnimationOnBottomMessagesScroll();
    void onMsgScrollBussyAnimStartLoadAnim() override;
    void onMsgScrollBussyAnimFinishLoadAnim() override { pushNoSignalTextToTopOfMessagesScroll(true); }
    void onMsgScrollStuckOnTop() override { topNoSignal_.indicate(); }

    // --- Replying
    void onTextFieldTouched() override;
    void showVariantsSelector(const sSelfMsgInfo& variants);
    void hideVariantsSelector();
    void onVariantSelectorChangeState(eVariantsSelectorState state) override;
    void onVariantSelectionStarted(int variant) override;
    void onVariantSelectionCanceled() override;
    void onVariantSelected(int variant) override;
    void onVariantNotPaid() override { if (conversationListener_) conversationListener_->onVariantNotPaid(); }
    void stopTypingSounds();
    void sendInputMsg();

    // --- The block
    const sPlayableMsgInfo* getCurrentMessage() const;
    void processNextPlayableBlockMessage();
    void onDelayBeforeMsgFinish(const sPlayableMsgInfo& message);
    void runAbonentWritingMsg(const sPlayableMsgInfo& message);
    void onWritMsgAnimFinish(const sPlayableMsgInfo& message, engine::Node* typing);
    void goOnAfter(const sPlayableMsgInfo& message);
    void setPlayBlockFinishParams();
    void finishAbonentPlayBlockAfterDelay();
    void finishAbonentPlayBlockNow();

    phone::Templates templates_{*this};
    ConversationScreenListener* conversationListener_ = nullptr;
    MessagesScroll* list_ = nullptr;
    InputMsgVariantsSelector* selector_ = nullptr;
    engine::Rect listRest_;
    phone::StartState fieldState_, nameState_;
    NoSignalPanel topNoSignal_, bottomNoSignal_;

    const sAbonentConversation* conversation_ = nullptr;
    bool active_ = false;
    const sSelfMsgInfo* offered_ = nullptr;
    int chosenVariant_ = -1;
    std::array<int, 2> typingSounds_{}; // of variant 1, and of the others

    const sPlayableBlockInfo* block_ = nullptr;
    std::map<int, int> selections_;
    int currentMsgID_ = -1;
    bool replyArmed_ = false; // the first reply waits for a tap on the text field
    bool awaitingReply_ = false, firstTyping_ = true, endsOnReply_ = false, endReported_ = false, finishing_ = false;
};
