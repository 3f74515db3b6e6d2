#pragma once

#include "Classes/Gui/Locks/TrackedLocker.h"
#include "Classes/Phone/IPhoneScreen.h"
#include "Classes/Phone/Messenger/ChatsScreen.h"
#include "Classes/Phone/Messenger/ConversationScreen.h"

// The messenger. It slides between the list of chats and a conversation: one screen is for browsing them all, and a contact whose
// block is being played has one of their own.
class PhoneMessagesScreen : public BaseGuiLayer, public IPhoneScreen,
                            private ChatsScreenListener, private ConversationScreenListener, private MessagesManagerListener {
public:
    explicit PhoneMessagesScreen(const std::string& id);

    // With "abonent_id" and "block_id", that block starts.
    void openScreenWithParams(const BValue& params) override;
    void closeScreen() override { restoreScreensStartState(); }
    void setScreenVisible(bool visible) override { setVisible(visible); }
    void onPhoneGuiStartOpen() override { restoreScreensStartState(); }
    void onPhoneGuiOpened() override;
    void onPhoneGuiClose() override { restoreScreensStartState(); }
    void onSceneStartClosing() override;
    void lockChatsScrollInteraction(bool locked) override;
    void scrollChatsScrollToTop(float seconds) override;

    // Empty while no block is being played.
    std::string getRunningContactID() const { return contactScreens_.empty() ? "" : contactScreens_.begin()->first; }
    // Null while the list shows.
    ConversationScreen* getOpenConversation() const { return conversation_; }

protected:
    ~PhoneMessagesScreen() override;

private:
    bool onNodeSkipped(const Path&, sBGDNodeInfo& info, const std::string&) override { return templates_.keep(info); }
    void onSetupCompleted() override;
    ConversationScreen* createConversationScreen();
    void removeContactScreen(const std::string& contactID);

    void showConversationScreen(const std::string& contactID, bool fast);
    void showChatsScreen();
    // Locked until the longer of the two tracks is over.
    void runSwitch(engine::Node& coming, engine::Node& leaving, bool fast, std::function<void()> then);
    void setScreenLock(bool locked);
    void leaveConversation();
    void restoreScreensStartState();

    void onAbonentPanelPressed(const std::string& contactID) override;
    void onConversationScreenBackBtnPressed() override;
    void onConversationScreenTextFieldPressed() override { tellPhoneListeners(&PhoneGuiListener::onConversationScreenTextFieldPressed); }
    void onVariantSelectionCompleted() override;
    void onVariantNotPaid() override;

    void onStartAbonentPlayableBlock(const sAbonentConversation& conversation, const std::string& blockID) override;
    void onAbonentPlayableBlockCompleted(const sAbonentConversation& conversation, const std::string& blockID) override;
    void onAbonentReceiveNewMsg(const sAbonentConversation& conversation) override;
    void onAbonentMessagesReaded(const sAbonentConversation& conversation) override;

    phone::Templates templates_{*this};
    ChatsScreen* chats_ = nullptr;
    ConversationScreen *defaultScreen_ = nullptr, *conversation_ = nullptr;
    ById<ConversationScreen*> contactScreens_;
    std::string pendingContactID_; // whose conversation the phone opens on
    TrackedLocker locker_;
};
