#pragma once

#include "Classes/Phone/Conversation.h"

// The conversations of the phone's messenger, and how far the player has come in each. Unknown contacts and blocks are ignored.
class MessagesManager {
public:
    // To be made on the main thread.
    static MessagesManager& getInstance();

    void loadConversations(const std::string& folder);
    void resetProgress();
    void loadProgress();

    const ById<sAbonentConversation>& getConversations() const { return conversations_; }
    // Null where there is none.
    const sAbonentConversation* getAbonentConversation(std::string_view contactID) const { return findById(conversations_, contactID); }
    const sPlayableBlockInfo* getAbonentPlayableBlock(std::string_view contactID, std::string_view blockID) const;

    void startAbonentPlayableBlock(const std::string& contactID, const std::string& blockID);

    // --- For jumps in the story
    void finishAbonentQuietBlocks(const std::string& contactID);
    void finishAbonentPlayableBlock(const std::string& contactID, const std::string& blockID);

private:
    ById<sAbonentConversation> conversations_;
};
