#include "Classes/Phone/Messenger/PhoneMessagesScreen.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/Phone/MessagesManager.h"
#include "engine/core/Log.h"

using namespace engine;
using namespace phone;

namespace {

constexpr int switchTag = 0;
constexpr const char* switchLock = "MESSAGES_SCREEN_LOCK";

MessagesManager& messages() { return MessagesManager::getInstance(); }

void stopSliding(Node* screen) {
    for (const char* track : {"show", "hide", "show_fast", "hide_fast"}) stopTrack(screen, track);
}

const GuiLayerClass<PhoneMessagesScreen> messagesScreenClass{"UI_PHONE_MSG_SCREEN"};

} // namespace

PhoneMessagesScreen::PhoneMessagesScreen(const std::string& id) : BaseGuiLayer(id), locker_(&KeyboardManager::getInstance()) {
    messages().addMessagesManagerListener(this);
}

PhoneMessagesScreen::~PhoneMessagesScreen() { messages().delMessagesManagerListener(this); }

void PhoneMessagesScreen::onSetupCompleted() {
    defaultScreen_ = createConversationScreen();
    chats_ = child<ChatsScreen>(this, "clipper|chats_screen");
    if (chats_) chats_->setChatsScreenListener(this);
}

ConversationScreen* PhoneMessagesScreen::createConversationScreen() {
    Node* clipper = child(this, "clipper");
    const auto screen = clipper ? templates_.create<ConversationScreen>("conversation_screen", clipper) : nullptr;
    if (!screen) return nullptr;
    screen->setVisible(false);
    screen->setConversationScreenListener(this);
    return screen.get();
}

void PhoneMessagesScreen::removeContactScreen(const std::string& contactID) {
    const auto entry = contactScreens_.extract(contactID);
    if (!entry) return;
    if (entry.mapped() == conversation_) restoreScreensStartState();
    entry.mapped()->removeFromParent();
    if (pendingContactID_ == contactID) pendingContactID_.clear();
}

// --- In the phone

void PhoneMessagesScreen::openScreenWithParams(const BValue& params) {
    const std::string contactID = params.at("abonent_id").getString(), blockID = params.at("block_id").getString();
    if (!contactID.empty() && !blockID.empty()) messages().startAbonentPlayableBlock(contactID, blockID);
}

void PhoneMessagesScreen::onPhoneGuiOpened() {
    if (!pendingContactID_.empty()) showConversationScreen(std::exchange(pendingContactID_, {}), true);
}

void PhoneMessagesScreen::lockChatsScrollInteraction(bool locked) {
    if (chats_) chats_->lockChatsScrollInteraction(locked);
}

void PhoneMessagesScreen::scrollChatsScrollToTop(float seconds) {
    if (chats_) chats_->scrollChatsScrollToTop(seconds);
}

// --- Switching

void PhoneMessagesScreen::showConversationScreen(const std::string& contactID, bool fast) {
    report(eMetricType::PHONE_MESSAGE_OPEN, {{"addresee_id", contactID}});
    const sAbonentConversation* conversation = messages().getAbonentConversation(contactID);
    if (conversation_ || !conversation || !chats_ || !defaultScreen_) return;
    conversation_ = contactScreens_.contains(contactID) ? contactScreens_.at(contactID) : defaultScreen_;
    conversation_->showAbonentConversation(*conversation);
    runSwitch(*conversation_, *chats_, fast, [this, contactID] {
        chats_->onCloseScreenActionFinish();
        KeyboardManager::getInstance().addHandlerToChain(conversation_);
        conversation_->setScreenIsActive(true);
        tellPhoneListeners(&PhoneGuiListener::onConversationScreenOpened, contactID);
    });
}

void PhoneMessagesScreen::showChatsScreen() {
    if (!conversation_) return;
    leaveConversation();
    runSwitch(*chats_, *conversation_, false, [this] { conversation_ = nullptr; });
}

void PhoneMessagesScreen::runSwitch(Node& coming, Node& leaving, bool fast, std::function<void()> then) {
    coming.setVisible(true);
    const double seconds = std::max(playTrack(&coming, fast ? "show_fast" : "show"), playTrack(&leaving, fast ? "hide_fast" : "hide"));
    setScreenLock(true);
    after(*this, seconds, [this, &leaving, then = std::move(then)] {
        leaving.setVisible(false);
        setScreenLock(false);
        then();
    }, switchTag);
}

void PhoneMessagesScreen::setScreenLock(bool locked) {
    locked ? createTouchLockOverlay() : clearTouchLockOverlay();
    locked ? locker_.addUniqueLock(switchLock) : locker_.delUniqueLock(switchLock);
}

void PhoneMessagesScreen::leaveConversation() {
    conversation_->setScreenIsActive(false);
    KeyboardManager::getInstance().delHandlerFromChain(conversation_);
}

void PhoneMessagesScreen::restoreScreensStartState() {
    if (conversation_) {
        stopAllActionsByTag(switchTag);
        setScreenLock(false);
        leaveConversation();
        stopSliding(conversation_);
        conversation_->restoreScreenStartState();
        std::exchange(conversation_, nullptr)->setVisible(false);
    }
    if (!chats_) return;
    stopSliding(chats_);
    chats_->restoreScreenStartState();
    chats_->setVisible(true);
}

// --- What the player does

void PhoneMessagesScreen::onAbonentPanelPressed(const std::string& contactID) {
    showConversationScreen(contactID, false);
    tellPhoneListeners(&PhoneGuiListener::onAbonentPanelPressed, contactID);
}

void PhoneMessagesScreen::onConversationScreenBackBtnPressed() {
    showChatsScreen();
    tellPhoneListeners(&PhoneGuiListener::onConversationScreenBackBtnPressed);
}

// Who has begun to answer sees the block through.
void PhoneMessagesScreen::onVariantSelectionCompleted() {
    if (conversation_ != defaultScreen_ && phone_ && !phone_->isButtonLocked(PGB_EXIT))
        phone_->setButtonVisibleAndLockedWithTrack(PGB_EXIT, "hide_ext_btn", true, false, PGST_MESSAGES);
}

// And who can't go on may put the phone away.
void PhoneMessagesScreen::onVariantNotPaid() {
    if (!phone_) return;
    phone_->setButtonVisible(PGB_EXIT, true, PGST_MESSAGES);
    phone_->setButtonLocked(PGB_EXIT, false, PGST_MESSAGES);
}

// --- What the story does

void PhoneMessagesScreen::onStartAbonentPlayableBlock(const sAbonentConversation& conversation, const std::string& blockID) {
    const sPlayableBlockInfo* block = findById(conversation.playableBlocks, blockID);
    if (!block) return logError("PhoneMessagesScreen::runPlayableBlock: %s has no block %s", conversation.abonentId.c_str(), blockID.c_str());
    removeContactScreen(conversation.abonentId);
    ConversationScreen* screen = phone_ ? createConversationScreen() : nullptr;
    if (!screen) return;
    contactScreens_[conversation.abonentId] = screen;
    screen->runAbonentPlayableBlock(conversation, *block);
    // A fresh message from the contact is for the player to find.
    if (!block->firstMsgFromAbonent || !block->selectedVars.empty()) pendingContactID_ = conversation.abonentId;
    // Who is looking at something else may put the phone away first.
    if (phone_->getCurrentScreenType() != PGST_MESSAGES) return;
    phone_->setButtonVisible(PGB_EXIT, false, PGST_MESSAGES);
    phone_->setButtonLocked(PGB_EXIT, true, PGST_MESSAGES);
    restoreScreensStartState();
    if (phone_->isPhoneOpen()) onPhoneGuiOpened();
}

// The room goes on when it is answered, and begins it again from the last reply. No other room would know what to do.
void PhoneMessagesScreen::onSceneStartClosing() {
    const std::string contactID = getRunningContactID();
    if (contactID.empty() || !phone_ || phone_->isPhoneOpen()) return;
    removeContactScreen(contactID);
    messages().breakOffAbonentPlayableBlock(contactID);
}

void PhoneMessagesScreen::onAbonentPlayableBlockCompleted(const sAbonentConversation& conversation, const std::string&) {
    removeContactScreen(conversation.abonentId);
    if (phone_) phone_->closePhone();
}

void PhoneMessagesScreen::onAbonentReceiveNewMsg(const sAbonentConversation&) {
    if (!phone_) return;
    phone_->setButtonNotifyIconVisible(PGB_MESSAGES, true);
    if (!phone_->isPhoneOpen()) return;
    if (phone_->getCurrentScreenType() != PGST_MESSAGES) playSpecSound(SSG_GUI, "PHONE_NEW_MESSAGE");
    else if (conversation_) playSpecSound(SSG_GUI, "PHONE_GOT_ANSWER");
}

void PhoneMessagesScreen::onAbonentMessagesReaded(const sAbonentConversation&) {
    const bool unread = std::ranges::any_of(messages().getConversations(), [](const auto& entry) { return entry.second.hasNewMsg; });
    if (phone_) phone_->setButtonNotifyIconVisible(PGB_MESSAGES, unread);
}
