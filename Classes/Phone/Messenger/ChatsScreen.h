#pragma once

#include "Classes/Gui/BaseGuiLayer.h"
#include "Classes/Gui/Widgets/NotRestrictedScrollView.h"
#include "Classes/Phone/MessagesManagerListener.h"
#include "Classes/Phone/Messenger/MsgBussyAnim.h"
#include "Classes/Phone/Messenger/NoSignalPanel.h"

class ChatsScreenListener {
public:
    virtual ~ChatsScreenListener() = default;
    virtual void onAbonentPanelPressed(const std::string& contactID) = 0;
};

// The messenger's list: a row, named by the contact's id, for everybody who has written. Pulling it for more finds no signal.
class ChatsScreen : public BaseGuiLayer, private MsgBussyAnimListener, private MessagesManagerListener {
public:
    explicit ChatsScreen(const std::string& id);

    void setChatsScreenListener(ChatsScreenListener* listener) { chatsListener_ = listener; }
    void restoreScreenStartState();
    // A conversation has taken its place.
    void onCloseScreenActionFinish();
    // The rows too.
    void lockChatsListInteraction(bool locked);
    void lockChatsScrollInteraction(bool locked);
    void scrollChatsScrollToTop(float seconds);

protected:
    ~ChatsScreen() override;

private:
    struct sContact {
        engine::Widget* row;
        int order; // the largest on top
    };

    bool onNodeSkipped(const Path&, sBGDNodeInfo& info, const std::string&) override { return templates_.keep(info); }
    void onSetupCompleted() override;

    void addAbonentToContactList(const sAbonentConversation& conversation);
    void addNoSignalPanel(bool animated);
    void layOutList();
    void setContactNotified(const std::string& contactID, bool notified);
    void onAbonentQuietBlockCompleted(const sAbonentConversation& conversation) override { addAbonentToContactList(conversation); }
    void onStartAbonentPlayableBlock(const sAbonentConversation& conversation, const std::string&) override;
    void onAbonentReceiveNewMsg(const sAbonentConversation& conversation) override;
    void onAbonentMessagesReaded(const sAbonentConversation& conversation) override;

    void setPressedRow(engine::Widget* row);
    static void resetPressedLook(engine::Widget& row);
    void onWidgetClickDown(engine::Widget* widget) override { setPressedRow(widget); }
    void onWidgetClickMoved(engine::Widget* widget) override;
    void onWidgetClickCanceled(engine::Widget*) override { setPressedRow(nullptr); }
    void onWidgetClickUp(engine::Widget* widget) override;
    void onScrollEvent(const engine::Touch& touch, NotRestrictedScrollView::eScrollEvent event);
    void onBussyAnimStartLoadAnim() override;
    void onBussyAnimFinishLoadAnim() override;

    phone::Templates templates_{*this};
    ChatsScreenListener* chatsListener_ = nullptr;
    NotRestrictedScrollView* list_ = nullptr;
    phone::StartState listState_, titleState_;
    MsgBussyAnim* bussyAnim_ = nullptr;
    ById<sContact> contacts_;
    engine::Widget* pressedRow_ = nullptr;
    NoSignalPanel noSignal_;
    bool noSignalFound_ = false;
};
