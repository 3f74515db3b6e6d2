#include "Classes/Phone/Messenger/ConversationScreen.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Phone/MessagesManager.h"
#include "Classes/Story/StoryLine.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"

using namespace engine;
using namespace phone;
using enum eVariantsSelectorTextFieldFillType;

namespace {

constexpr int moveTag = 0, sendingTag = 1;
constexpr float selectorTime = 0.2f, selectorSinkDelay = 0.5f, finishDelay = 1.5f;
// Of the list's height, and of its width.
constexpr float gapShare = 0.05f, lineWidthShare = 0.75f, sideOffsetShare = 0.0244f;
constexpr const char* typingSoundNames[] = {"PHONE_MESSAGE_WRITE1", "PHONE_MESSAGE_WRITE2", "PHONE_MESSAGE_WRITE3"};

MessagesManager& messages() { return MessagesManager::getInstance(); }

const GuiLayerClass<ConversationScreen> conversationScreenClass{"conversation_screen"};

} // namespace

void ConversationScreen::onSetupCompleted() {
    list_ = child<MessagesScroll>(this, "messages_field|messages_field");
    selector_ = child<InputMsgVariantsSelector>(this, "messages_field|variants_selector");
    if (!list_ || !selector_) return logError("ConversationScreen::onNodeSetup: the view lacks its list or its selector");
    listRest_ = {list_->getPosition(), list_->getContentSize()};
    fieldState_.note(child(this, "messages_field"));
    nameState_.note(child(this, "header|abonent_name"));
    list_->setMsgScrollListener(this);
    list_->setDistBeetweenMessages(gapShare * listRest_.size.height);
    list_->setupBussyAnim(child(this, "messages_field|bussy"));
    selector_->setInputMsgVariantsSelectorListenerListener(this);
}

void ConversationScreen::showAbonentConversation(const sAbonentConversation& conversation) {
    if (block_) return;
    conversation_ = &conversation;
    if (!list_ || !selector_) return;
    stopAllActionsByTag(sendingTag);
    setText(this, "header|abonent_name", conversation.nameStrId);
    offered_ = nullptr;
    selector_->reset();
    selector_->setTextFieldFillType(conversation.trySendMsgOffline ? DISABLED : PLACEHOLDER);

    list_->stopAllActionsByTag(moveTag);
    list_->setPosition(listRest_.origin);
    list_->setTouchEnabled(true);
    list_->cleanupMessagesPanels();
    list_->resetBussyAnim();
    list_->setBussyAnimEnable(conversation.showNoSignalWhenScrollToOlderMsgs && !conversation.noSignalForOlderMsgs);
    for (const sCompletedMsgInfo& message : conversation.completedMsgs) pushToBottom(createMsgPanle(message), message.sender == MST_SELF ? RIGHT : LEFT, false);
    if (conversation.showNoSignalWhenScrollToOlderMsgs && conversation.noSignalForOlderMsgs) pushNoSignalTextToTopOfMessagesScroll(false);
    if (conversation.trySendMsgOffline) pushNoSignalTextToBottomOfMessagesScroll(false);
    list_->resizeMessagesScroll(listRest_.size);
}

void ConversationScreen::restoreScreenStartState() {
    fieldState_.restore();
    nameState_.restore();
}

void ConversationScreen::setScreenIsActive(bool active) {
    if (std::exchange(active_, active) == active || !list_) return;
    if (!active) {
        stopAllActionsByTag(sendingTag);
        return list_->resetBussyAnim();
    }
    if (!block_) return;
    messages().abonentMessagesReaded(getAbonentID());
    list_->setBussyAnimEnable(getAbonentID() != "ZIVUZ");
    // It has ended unseen.
    if (!getCurrentMessage()) finishAbonentPlayBlockAfterDelay();
}

void ConversationScreen::onWidgetClickUp(Widget* widget) {
    if (widget->getName() == "enter_text_field" && !block_ && !offered_) onTextFieldTouched();
    if (widget->getName() != "btn_back") return;
    playSpecSound(SSG_GUI, "PHONE_TAP");
    handleBackButtonReleaseEvent();
}

bool ConversationScreen::handleBackButtonReleaseEvent() {
    if (conversationListener_) conversationListener_->onConversationScreenBackBtnPressed();
    return true;
}

// --- The list

// A bubble grows with its text.
RefPtr<Node> ConversationScreen::createMsgPanle(const sCompletedMsgInfo& message) const {
    if (message.sender == MST_NONE) return nullptr;
    const RefPtr<Node> bubble = templates_.create(message.sender == MST_SELF ? "self_msg" : "abonent_msg");
    auto* label = child<Label>(bubble.get(), "output|text");
    if (!label) return bubble;
    const Vec2 before = label->getContentSize().toVec();
    setWrappedText(*label, message.msgStrId, lineWidthShare * listRest_.size.width);
    const Vec2 growth = label->getContentSize().toVec() - before;
    label->setPositionY(label->getPositionY() + growth.y / 2);
    for (Node* grown : {bubble.get(), child(bubble.get(), "output|bg")})
        if (grown) grown->setContentSize(Size(grown->getContentSize().toVec() + growth));
    return bubble;
}

void ConversationScreen::alignNode(Node& node, Node& panel, eScrollElementAligment alignment) const {
    const Vec2 room = panel.getContentSize().toVec() - node.getContentSize().toVec();
    const float side = sideOffsetShare * listRest_.size.width;
    node.setPosition(Vec2(alignment == LEFT ? side : alignment == RIGHT ? room.x - side : room.x / 2, room.y / 2) + node.getAnchorInPoints());
    panel.addChild(&node);
}

float ConversationScreen::pushToBottom(const RefPtr<Node>& node, eScrollElementAligment alignment, bool animated) {
    if (!node) return 0;
    const float height = node->getContentSize().height;
    alignNode(*node, *list_->pushPanelToBottomOfMessagesScroll(height), alignment);
    list_->scrollMessagesScrollToBottom();
    if (animated) return list_->animScrollContentMoveUpBeforePanel(height + gapShare * listRest_.size.height);
    list_->placeMessagesScrollContectToPosition();
    return 0;
}

// --- No signal

// As large as the contact's own words, if there are any.
RefPtr<Node> ConversationScreen::createNoSignalPanel() const {
    const RefPtr<Node> panel = templates_.create("no_signal");
    Node* label = child(panel.get(), "text");
    if (!label || conversation_->noSignalLblStrId.empty()) return panel;
    setText(panel.get(), "text", conversation_->noSignalLblStrId);
    panel->setContentSize(label->getContentSize());
    label->setPosition(panel->getContentSize().toVec() / 2);
    return panel;
}

void ConversationScreen::pushNoSignalTextToTopOfMessagesScroll(bool animated) {
    const RefPtr<Node> panel = block_ ? nullptr : createNoSignalPanel();
    if (!panel) return;
    const float height = panel->getContentSize().height;
    alignNode(*panel, *list_->pushPanelToTopOfMessagesScroll(height), RIGHT);
    if (animated) list_->animMessagesScrollContentMoveDown(height + gapShare * listRest_.size.height);
    topNoSignal_.set(panel.get(), animated);
}

void ConversationScreen::pushNoSignalTextToBottomOfMessagesScroll(bool animated) {
    const RefPtr<Node> panel = createNoSignalPanel();
    pushToBottom(panel, RIGHT, false);
    bottomNoSignal_.set(panel.get(), animated);
}

void ConversationScreen::runBussyAnimationOnBottomMessagesScroll() {
    const RefPtr<Node> spinner = templates_.create("bussy");
    if (!spinner) return pushNoSignalTextToBottomOfMessagesScroll(true);
    pushToBottom(spinner, CENTER, true);
    playTrack(spinner.get(), "rotate");
    after(*this, 2, [this] {
        list_->delMessagesScrollBottomElement();
        pushNoSignalTextToBottomOfMessagesScroll(true);
    }, sendingTag);
}

void ConversationScreen::onMsgScrollBussyAnimStartLoadAnim() {
    list_->setBussyAnimEnable(false);
    messages().tryLookOlderMsgsForAbonent(getAbonentID());
}

// --- Replying

void ConversationScreen::onTextFieldTouched() {
    if (block_) {
        if (awaitingReply_ && !std::exchange(replyArmed_, true)) showVariantsSelector(getCurrentMessage()->selfMsg);
    } else if (conversation_->trySendMsgOffline) {
        bottomNoSignal_.indicate();
    } else if (!offered_ && !conversation_->manualMsg.msgVariants.empty()) {
        showVariantsSelector(conversation_->manualMsg);
    }
    if (conversationListener_) conversationListener_->onConversationScreenTextFieldPressed();
}

void ConversationScreen::showVariantsSelector(const sSelfMsgInfo& variants) {
    offered_ = &variants;
    typingSounds_[0] = randomInt(0, 2);
    typingSounds_[1] = (typingSounds_[0] + randomInt(1, 2)) % 3;
    selector_->fillVariants(variants.msgVariants);
    runAnew(list_, moveTag, moveTo(selectorTime, listRest_.origin + Vec2(0, selector_->getSelectorMoveShift())));
    selector_->showVariantsBtns(selectorTime);
}

void ConversationScreen::hideVariantsSelector() {
    runAnew(list_, moveTag, sequence(delay(selectorSinkDelay), moveTo(selectorTime, listRest_.origin)));
    list_->resizeMessagesScroll(listRest_.size);
    selector_->hideVariantsBtns(selectorTime, selectorSinkDelay);
}

void ConversationScreen::onVariantSelectorChangeState(eVariantsSelectorState state) {
    if (state == eVariantsSelectorState::HIDDEN) sendInputMsg();
    if (state != eVariantsSelectorState::SHOWN) return;
    list_->resizeMessagesScroll({listRest_.size.width, listRest_.size.height - selector_->getSelectorMoveShift()});
    selector_->setTextFieldFillType(DISABLED);
}

void ConversationScreen::onVariantSelectionStarted(int variant) { playSpecSound(SSG_GUI, typingSoundNames[typingSounds_[variant != 1]]); }

void ConversationScreen::stopTypingSounds() {
    for (const char* sound : typingSoundNames) stopSpecSound(SSG_GUI, sound);
}

void ConversationScreen::onVariantSelectionCanceled() {
    stopTypingSounds();
    report(eMetricType::PHONE_MESSAGE_CHOICE_TAP);
}

void ConversationScreen::onVariantSelected(int variant) {
    if (conversationListener_) conversationListener_->onVariantSelectionCompleted();
    chosenVariant_ = variant;
    awaitingReply_ = false;
    hideVariantsSelector();
    stopTypingSounds();
    if (messages().shouldReportMetricForAbonent(getAbonentID()))
        report(eMetricType::PHONE_MESSAGE_CHOICE_SELECT,
               {{"conversation_id", block_ ? block_->blockId : ""}, {"message_choice_id", offered_->msgVariants.at(variant).msgStrId}});
}

void ConversationScreen::sendInputMsg() {
    const sInputMsgVariant& reply = std::exchange(offered_, nullptr)->msgVariants.at(chosenVariant_);
    const float seconds = pushToBottom(createMsgPanle({MST_SELF, reply.msgStrId}), RIGHT, true);
    playSpecSound(SSG_GUI, "PHONE_SEND_MESSAGE");
    if (!block_) {
        messages().abonentManualMsgComplete(getAbonentID(), chosenVariant_);
        after(*this, seconds, [this] { runBussyAnimationOnBottomMessagesScroll(); }, sendingTag);
        return;
    }
    const sPlayableMsgInfo& message = *getCurrentMessage();
    selections_[currentMsgID_] = chosenVariant_;
    currentMsgID_ = reply.nextMessage;
    messages().savePlayableBlockInfo(getAbonentID(), block_->blockId, selections_);
    after(*this, seconds, [this, &message] { goOnAfter(message); });
}

// --- The block

void ConversationScreen::runAbonentPlayableBlock(const sAbonentConversation& conversation, const sPlayableBlockInfo& block) {
    report(eMetricType::PHONE_MESSAGE_START, {{"conversation_id", block.blockId}});
    showAbonentConversation(conversation);
    if (block_ || !list_ || !selector_) return;
    block_ = &block;
    selections_ = block.selectedVars;
    currentMsgID_ = block.getNextMessage();
    replyArmed_ = !selections_.empty() && getCurrentMessage() && getCurrentMessage()->sender == MST_ABONENT;
    selector_->setTextFieldFillType(DISABLED);
    processNextPlayableBlockMessage();
}

// Null at the end, which is also where a message can't be played.
const sPlayableMsgInfo* ConversationScreen::getCurrentMessage() const {
    const auto found = block_->messages.find(currentMsgID_);
    return found != block_->messages.end() && (found->second.sender == MST_ABONENT || !found->second.selfMsg.msgVariants.empty()) ? &found->second : nullptr;
}

void ConversationScreen::processNextPlayableBlockMessage() {
    if (const sPlayableMsgInfo* message = getCurrentMessage()) {
        after(*this, message->delayBeforeMsg, [this, message] { onDelayBeforeMsgFinish(*message); });
        return;
    }
    if (currentMsgID_ != -1) logError("ConversationScreen::processNextPlayableBlockMessage: %s has no message %d to play", block_->blockId.c_str(), currentMsgID_);
    if (endsOnReply_) finishAbonentPlayBlockNow();
    else if (active_ || endReported_) finishAbonentPlayBlockAfterDelay(); // a room may have opened another screen since
}

void ConversationScreen::onDelayBeforeMsgFinish(const sPlayableMsgInfo& message) {
    if (message.sender == MST_ABONENT) return runAbonentWritingMsg(message);
    awaitingReply_ = true;
    if (replyArmed_) showVariantsSelector(message.selfMsg);
    else selector_->setTextFieldFillType(PLACEHOLDER);
}

void ConversationScreen::runAbonentWritingMsg(const sPlayableMsgInfo& message) {
    const RefPtr<Node> typing = templates_.create("abonent_writing_msg");
    playTrack(child(typing.get(), "wait"), "action");
    pushToBottom(typing, LEFT, true);
    // What begins a block has arrived already.
    const bool atOnce = std::exchange(firstTyping_, false) && block_->firstMsgFromAbonent;
    after(*this, atOnce ? 0 : message.abonentMsg.writingTime, [this, &message, typing] { onWritMsgAnimFinish(message, typing.get()); });
}

void ConversationScreen::onWritMsgAnimFinish(const sPlayableMsgInfo& message, Node* typing) {
    const RefPtr<Node> bubble = createMsgPanle({MST_ABONENT, message.abonentMsg.msgStrId});
    if (bubble && typing) {
        Node* panel = typing->getParent();
        stopTrack(child(typing, "wait"), "action");
        list_->resizeScrollPanel(panel, bubble->getContentSize().height);
        alignNode(*bubble, *panel, LEFT);
        playTrack(bubble.get(), "change_anim");
        if (playTrack(typing, "change_anim") == 0) typing->setVisible(false);
        list_->scrollMessagesScrollToBottom();
        list_->animScrollContentMoveUpBeforePanel(bubble->getContentSize().height - typing->getContentSize().height, panel);
    } else {
        pushToBottom(bubble, LEFT, true);
    }
    messages().abonentSendNewMsg(getAbonentID());
    if (active_) messages().abonentMessagesReaded(getAbonentID());
    currentMsgID_ = message.abonentMsg.nextMessage;
    goOnAfter(message);
}

void ConversationScreen::goOnAfter(const sPlayableMsgInfo& message) {
    endsOnReply_ = message.sender == MST_SELF;
    after(*this, message.delayAfterMsg, [this] { processNextPlayableBlockMessage(); });
    if (active_ && !getCurrentMessage()) setPlayBlockFinishParams();
}

// From here until the phone closes, the player can only read.
void ConversationScreen::setPlayBlockFinishParams() {
    if (std::exchange(endReported_, true)) return;
    const RefPtr<Node> alive(this);
    Stage::get().events().cancelTouches(); // one on the arrow would lead away from the last message
    lockMainGui();
    // Once the end is reached the block is never played again, and one without replies hasn't been saved yet.
    messages().savePlayableBlockInfo(getAbonentID(), block_->blockId, selections_);
    for (const char* state : {"@END", "@PHONE_CLOSE"}) StoryLine::getInstance().notifyStoryPointReached(getAbonentID() + "@" + block_->blockId + state);
    if (currentMsgID_ == -1) report(eMetricType::PHONE_MESSAGE_END, {{"conversation_id", block_->blockId}});
}

void ConversationScreen::finishAbonentPlayBlockAfterDelay() {
    after(*this, finishDelay, [this] { finishAbonentPlayBlockNow(); });
    setPlayBlockFinishParams();
}

void ConversationScreen::finishAbonentPlayBlockNow() {
    if (std::exchange(finishing_, true)) return;
    const RefPtr<Node> alive(this);
    setPlayBlockFinishParams();
    unlockMainGui();
    messages().abonentPlayableBockFinish(getAbonentID(), block_->blockId, selections_);
}
