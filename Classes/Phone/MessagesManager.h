#pragma once

#include "Classes/Phone/Conversation.h"
#include "Classes/Story/StoryLineListener.h"
#include "engine/core/ListenerList.h"

class MessagesManagerListener;

// The conversations of the phone's messenger, and how far the player has come in each. Unknown contacts and blocks are ignored.
// A contact's progress is saved as a row of parts, one for each block or lone message, from which the transcript is told again.
class MessagesManager : private StoryLineListener {
public:
    using Selections = std::map<int, int>; // variant by message

    // The game's one, to be made on the main thread; tests make their own.
    static MessagesManager& getInstance();
    MessagesManager();

    void addMessagesManagerListener(MessagesManagerListener* listener) { listeners_.add(listener); }
    void delMessagesManagerListener(MessagesManagerListener* listener) { listeners_.remove(listener); }

    void loadConversations(const std::string& folder);
    void resetProgress();
    void loadProgress();

    const ById<sAbonentConversation>& getConversations() const { return conversations_; }
    // Null where there is none.
    const sAbonentConversation* getAbonentConversation(std::string_view contactID) const { return findById(conversations_, contactID); }
    const sPlayableBlockInfo* getAbonentPlayableBlock(std::string_view contactID, std::string_view blockID) const;
    bool shouldReportMetricForAbonent(std::string_view contactID) const;

    // Nothing for one that has been played to its end.
    void startAbonentPlayableBlock(const std::string& contactID, const std::string& blockID);

    // --- What the conversation's screen reports
    void savePlayableBlockInfo(const std::string& contactID, const std::string& blockID, const Selections& selections);
    // It begins anew with its room. Until then the contact can't be reached.
    void breakOffAbonentPlayableBlock(const std::string& contactID);
    void abonentPlayableBockFinish(const std::string& contactID, const std::string& blockID, const Selections& selections);
    void abonentManualMsgComplete(const std::string& contactID, int variant);
    void abonentSendNewMsg(const std::string& contactID);
    void abonentMessagesReaded(const std::string& contactID);
    void tryLookOlderMsgsForAbonent(const std::string& contactID);

    // --- For jumps in the story
    void finishAbonentQuietBlocks(const std::string& contactID);
    // As if every first variant had been chosen.
    void finishAbonentPlayableBlock(const std::string& contactID, const std::string& blockID);

private:
    void onStoryPointReached(const std::string& point) override;
    void completeQuietBlock(sAbonentConversation& conversation, const sQuietBlockInfo& block);
    void completePlayableBlock(sAbonentConversation& conversation, const std::string& blockID, const Selections& selections);

    ById<sAbonentConversation> conversations_;
    engine::ListenerList<MessagesManagerListener> listeners_;
};
