#include "Classes/Phone/MessagesManager.h"

MessagesManager& MessagesManager::getInstance() {
    static MessagesManager instance;
    return instance;
}

void MessagesManager::loadConversations(const std::string&) {}
void MessagesManager::resetProgress() {}
void MessagesManager::loadProgress() {}

const sPlayableBlockInfo* MessagesManager::getAbonentPlayableBlock(std::string_view contactID, std::string_view blockID) const {
    const sAbonentConversation* conversation = getAbonentConversation(contactID);
    return conversation ? findById(conversation->playableBlocks, blockID) : nullptr;
}

void MessagesManager::startAbonentPlayableBlock(const std::string&, const std::string&) {}
void MessagesManager::finishAbonentQuietBlocks(const std::string&) {}
void MessagesManager::finishAbonentPlayableBlock(const std::string&, const std::string&) {}
