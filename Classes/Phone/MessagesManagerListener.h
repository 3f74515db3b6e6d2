#pragma once

#include <string>

struct sAbonentConversation;

class MessagesManagerListener {
public:
    virtual ~MessagesManagerListener() = default;

    virtual void onStartAbonentPlayableBlock(const sAbonentConversation& conversation, const std::string& blockID) {}
    virtual void onAbonentPlayableBlockCompleted(const sAbonentConversation& conversation, const std::string& blockID) {}
    virtual void onAbonentReceiveNewMsg(const sAbonentConversation& conversation) {}
    virtual void onAbonentMessagesReaded(const sAbonentConversation& conversation) {}
    virtual void onAbonentQuietBlockCompleted(const sAbonentConversation& conversation) {}
};
