#include "Classes/Phone/Messenger/ChatsScreen.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Phone/MessagesManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "engine/text/Label.h"

#include <climits>

using namespace engine;
using namespace phone;

namespace {
const GuiLayerClass<ChatsScreen> chatsScreenClass{"chats_screen"};
}

ChatsScreen::ChatsScreen(const std::string& id) : BaseGuiLayer(id) { MessagesManager::getInstance().addMessagesManagerListener(this); }

ChatsScreen::~ChatsScreen() { MessagesManager::getInstance().delMessagesManagerListener(this); }

void ChatsScreen::onSetupCompleted() {
    list_ = child<NotRestrictedScrollView>(this, "chats_list");
    if (!list_) return;
    listState_.note(list_);
    titleState_.note(child(this, "header|header_text"));
    list_->setScrollEventHandler([this](Touch* touch, NotRestrictedScrollView::eScrollEvent event) { onScrollEvent(*touch, event); });
    list_->setStuckCompensationMoveEnable(true);
    bussyAnim_ = child<MsgBussyAnim>(this, "bussy");
    if (bussyAnim_) bussyAnim_->setBussyAnimListener(this);

    for (const auto& [id, conversation] : MessagesManager::getInstance().getConversations())
        if (!conversation.completedMsgs.empty()) addAbonentToContactList(conversation);
    noSignalFound_ = PlayerProfile::getInstance().isChatsScreenNoSignalLogicFinish();
    if (noSignalFound_) addNoSignalPanel(false);
}

void ChatsScreen::restoreScreenStartState() {
    listState_.restore();
    titleState_.restore();
    lockChatsListInteraction(false);
    onCloseScreenActionFinish();
}

void ChatsScreen::onCloseScreenActionFinish() {
    setPressedRow(nullptr);
    for (const auto& [id, contact] : contacts_) resetPressedLook(*contact.row);
}

void ChatsScreen::resetPressedLook(Widget& row) {
    for (const char* track : {"show_pressed", "hide_pressed"}) stopTrack(&row, track);
    Node* pressed = child(&row, "pressed");
    if (!pressed) return;
    pressed->setVisible(true);
    pressed->setOpacity(0);
}

void ChatsScreen::lockChatsListInteraction(bool locked) {
    lockChatsScrollInteraction(locked);
    for (const auto& [id, contact] : contacts_) contact.row->setTouchEnabled(!locked);
}

void ChatsScreen::lockChatsScrollInteraction(bool locked) {
    if (list_) list_->setTouchEnabled(!locked);
}

void ChatsScreen::scrollChatsScrollToTop(float seconds) {
    if (list_) list_->scrollToTop(seconds, false);
}

// --- Rows

void ChatsScreen::addAbonentToContactList(const sAbonentConversation& conversation) {
    if (!list_ || contacts_.contains(conversation.abonentId)) return;
    const auto row = templates_.create<Widget>("contact", list_);
    if (!row) return;
    row->setName(conversation.abonentId);
    registerWidget(row.get());
    setText(row.get(), "abonent_name", conversation.nameStrId);
    if (Node *name = child(row.get(), "abonent_name"), *badge = child(row.get(), "notify"); name && badge) {
        badge->setVisible(false);
        badge->setAnchorPoint({0, badge->getAnchorPoint().y});
        badge->setPositionX(name->getPositionX() + name->getContentSize().width * (1 - name->getAnchorPoint().x));
    }
    resetPressedLook(*row);
    contacts_[conversation.abonentId] = {row.get(), conversation.posInChatsList < 1 ? INT_MAX : conversation.posInChatsList};
    show(this, "empty", false);
    layOutList();
}

void ChatsScreen::addNoSignalPanel(bool animated) {
    noSignal_.set(child(templates_.create("no_signal_panel", list_).get(), "no_signal"), animated);
    layOutList();
}

void ChatsScreen::layOutList() {
    std::multimap<int, Node*, std::greater<>> rows;
    for (const auto& [id, contact] : contacts_) rows.emplace(contact.order, contact.row);
    if (Node* panel = list_->getChildByName("no_signal_panel")) rows.emplace(0, panel);

    float height = 0;
    for (const auto& [order, row] : rows) height += row->getContentSize().height;
    list_->setInnerContainerSize({0, height});
    float y = list_->getInnerContainerSize().height;
    for (const auto& [order, row] : rows) row->setPosition(list_->getContentSize().width / 2, y -= row->getContentSize().height);
}

void ChatsScreen::setContactNotified(const std::string& contactID, bool notified) {
    const sContact* contact = findById(contacts_, contactID);
    if (!contact) return;
    showBadge(child(contact->row, "notify"), notified);
    if (auto* name = child<Label>(contact->row, "abonent_name")) // its other effects stay
        name->setShadow(notified ? Color4(0, 0, 0) : Color4(0, 0, 0, 0), {ofScreenHeight(0.001302f), 0});
}

void ChatsScreen::onStartAbonentPlayableBlock(const sAbonentConversation& conversation, const std::string&) {
    addAbonentToContactList(conversation);
    scrollChatsScrollToTop(0);
}

void ChatsScreen::onAbonentReceiveNewMsg(const sAbonentConversation& conversation) { setContactNotified(conversation.abonentId, true); }
void ChatsScreen::onAbonentMessagesReaded(const sAbonentConversation& conversation) { setContactNotified(conversation.abonentId, false); }

// --- Touches

void ChatsScreen::setPressedRow(Widget* row) {
    stopTrack(pressedRow_, "show_pressed");
    playTrack(pressedRow_, "hide_pressed");
    pressedRow_ = row && contacts_.contains(row->getName()) ? row : nullptr;
    stopTrack(pressedRow_, "hide_pressed");
    playTrack(pressedRow_, "show_pressed");
}

void ChatsScreen::onWidgetClickMoved(Widget* widget) {
    const auto way = widget->getTouchMovePosition() - widget->getTouchBeganPosition();
    if (!widget->isHighlighted() || ScrollView::isScrolling(way)) setPressedRow(nullptr);
}

void ChatsScreen::onWidgetClickUp(Widget* widget) {
    if (widget != pressedRow_) return;
    pressedRow_ = nullptr; // it stays lit until the list has gone
    playSpecSound(SSG_GUI, "PHONE_TAP");
    if (chatsListener_) chatsListener_->onAbonentPanelPressed(widget->getName());
}

void ChatsScreen::onScrollEvent(const Touch& touch, NotRestrictedScrollView::eScrollEvent event) {
    using List = NotRestrictedScrollView;
    // A drag never opens a chat.
    if (event != List::PRESS && event != List::RELEASE) setPressedRow(nullptr);
    if (noSignalFound_ || !bussyAnim_) {
        if (event == List::STUCK_BOTTOM) noSignal_.indicate();
    } else if (event == List::STUCK_BOTTOM) {
        bussyAnim_->pull(touch.location.y);
    } else if (event == List::RELEASE || event == List::MOVE) {
        bussyAnim_->finishUpdateAnim();
    }
}

void ChatsScreen::onBussyAnimStartLoadAnim() {
    noSignalFound_ = true;
    PlayerProfile::getInstance().setChatsScreenNodSigalLogicFinish(true);
    lockChatsScrollInteraction(true);
}

void ChatsScreen::onBussyAnimFinishLoadAnim() {
    addNoSignalPanel(true);
    list_->jumpToBottom();
    lockChatsScrollInteraction(false);
}
