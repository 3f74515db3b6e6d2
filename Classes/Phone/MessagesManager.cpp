#include "Classes/Phone/MessagesManager.h"

#include "Classes/Phone/MessagesManagerListener.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Story/StoryLine.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

#include <set>

namespace {

using Selections = MessagesManager::Selections;

constexpr const char *olderMessagesKey = "NO_SIGNAL_FOR_OLDER_MSGS", *offlineKey = "TRY_SEND_MSG_OFFLINE";

BValue saved(const sAbonentConversation& conversation, const std::string& key) { return PlayerProfile::getInstance().getMsgAbonentSaveParam(conversation.abonentId, key); }

void save(const sAbonentConversation& conversation, const std::string& key, const BValue& value) {
    PlayerProfile::getInstance().saveMsgAbonentParam(conversation.abonentId, key, value);
}

void setOffline(sAbonentConversation& conversation, bool offline) { save(conversation, offlineKey, conversation.trySendMsgOffline = offline); }
void setOlderAskedFor(sAbonentConversation& conversation, bool asked) { save(conversation, olderMessagesKey, conversation.noSignalForOlderMsgs = asked); }

void appendPart(sAbonentConversation& conversation, const BValue::Map& part) { save(conversation, std::to_string(++conversation.lastPartIndex), part); }

// The saves of one block take each other's place.
void saveBlockPart(sAbonentConversation& conversation, const std::string& blockID, const Selections& selections) {
    BValue::Map variants;
    for (const auto& [message, variant] : selections) variants[std::to_string(message)] = variant;
    const BValue last = saved(conversation, std::to_string(conversation.lastPartIndex));
    if (last.isStringMap() && last.at("block_id").getString() != blockID) ++conversation.lastPartIndex;
    save(conversation, std::to_string(conversation.lastPartIndex), BValue::Map{{"part_type", "PLAYABLE_BLOCK"}, {"block_id", blockID}, {"selected_vars", variants}});
}

std::string pointOf(const sAbonentConversation& conversation, const std::string& blockID, const char* state) {
    return conversation.abonentId + "@" + blockID + "@" + state;
}

void appendManualMessage(sAbonentConversation& conversation, int variant) {
    const auto found = conversation.manualMsg.msgVariants.find(variant);
    if (found != conversation.manualMsg.msgVariants.end()) conversation.completedMsgs.push_back({MST_SELF, found->second.msgStrId});
}

// Adds to the transcript what it lacks of a block: all of a complete one, else up to the last reply, after which the block goes on.
void loadPlayableBlockMessages(sAbonentConversation& conversation, sPlayableBlockInfo& block, const Selections& selections, bool complete) {
    std::vector<sCompletedMsgInfo>& transcript = conversation.completedMsgs;
    size_t answered = transcript.size();
    std::set<int> passed;
    int id = block.getNextMessage();
    while (block.messages.contains(id)) {
        if (!passed.insert(id).second) {
            engine::logError("MessagesManager::loadPlayableBlockMessages: %s leads back to its message %d", block.blockId.c_str(), id);
            break;
        }
        const sPlayableMsgInfo& message = block.messages.at(id);
        if (message.sender == MST_ABONENT) {
            transcript.push_back({MST_ABONENT, message.abonentMsg.msgStrId});
            id = message.abonentMsg.nextMessage;
            continue;
        }
        const auto selection = selections.find(id);
        if (selection == selections.end() || !message.selfMsg.msgVariants.contains(selection->second)) break;
        const sInputMsgVariant& reply = message.selfMsg.msgVariants.at(selection->second);
        transcript.push_back({MST_SELF, reply.msgStrId});
        answered = transcript.size();
        block.selectedVars.insert(*selection);
        id = block.currentMsgId = reply.nextMessage;
    }
    if (complete) block.currentMsgId = id; // it may have been saved in several parts
    else transcript.resize(answered);
}

void replayPlayablePart(sAbonentConversation& conversation, const BValue& part) {
    sPlayableBlockInfo* block = findById(conversation.playableBlocks, part.at("block_id").getString());
    if (!block) return;
    Selections selections;
    if (const BValue& variants = part.at("selected_vars"); variants.isStringMap())
        for (const auto& [message, variant] : variants.getValueMap())
            if (variant.checkType(BValue::INT)) selections[engine::toInt(message)] = variant.getInt();
    loadPlayableBlockMessages(conversation, *block, selections, StoryLine::getInstance().checkCondition(pointOf(conversation, block->blockId, "END")));
}

void replayParts(sAbonentConversation& conversation) {
    std::set<std::string> quietBlocks;
    // Only a playable block is ever part 0.
    for (int index = saved(conversation, "0").checkType(BValue::NONE) ? 1 : 0;; ++index) {
        const BValue part = saved(conversation, std::to_string(index));
        if (!part.isStringMap()) return;
        conversation.lastPartIndex = index;
        const std::string type = part.at("part_type").getString();
        if (type == "PLAYABLE_BLOCK") replayPlayablePart(conversation, part);
        if (type == "MANUAL_MSG" && part.at("variant").checkType(BValue::INT)) appendManualMessage(conversation, part.at("variant").getInt());
        const sQuietBlockInfo* quiet = type == "QUIET_BLOCK" ? findById(conversation.quietBlocks, part.at("block_id").getString()) : nullptr;
        // Also below other messages, or it would vanish with a restart.
        if (quiet && quietBlocks.insert(quiet->blockId).second) std::ranges::copy(quiet->messages, std::back_inserter(conversation.completedMsgs));
    }
}

} // namespace

MessagesManager& MessagesManager::getInstance() {
    static MessagesManager instance;
    return instance;
}

MessagesManager::MessagesManager() { StoryLine::getInstance().addStoryLineListener(this); }

const sPlayableBlockInfo* MessagesManager::getAbonentPlayableBlock(std::string_view contactID, std::string_view blockID) const {
    const sAbonentConversation* conversation = getAbonentConversation(contactID);
    return conversation ? findById(conversation->playableBlocks, blockID) : nullptr;
}

bool MessagesManager::shouldReportMetricForAbonent(std::string_view contactID) const {
    const sAbonentConversation* conversation = getAbonentConversation(contactID);
    return conversation && conversation->reportMetricForAbonent;
}

// --- Progress

void MessagesManager::resetProgress() {
    for (auto& [id, conversation] : conversations_) {
        conversation.hasNewMsg = conversation.trySendMsgOffline = conversation.noSignalForOlderMsgs = false;
        conversation.lastPartIndex = 0;
        conversation.completedMsgs.clear();
        for (auto& [blockID, block] : conversation.playableBlocks) {
            block.selectedVars.clear();
            block.currentMsgId = -1;
        }
    }
}

void MessagesManager::loadProgress() {
    resetProgress();
    for (auto& [id, conversation] : conversations_) {
        conversation.noSignalForOlderMsgs = saved(conversation, olderMessagesKey) == BValue(true);
        conversation.trySendMsgOffline = saved(conversation, offlineKey) == BValue(true);
        replayParts(conversation);
    }
}

// --- Quiet blocks

void MessagesManager::onStoryPointReached(const std::string& point) {
    for (auto& [id, conversation] : conversations_)
        for (const auto& [blockID, block] : conversation.quietBlocks)
            if (block.triggerStoryPoint == point) completeQuietBlock(conversation, block);
}

void MessagesManager::finishAbonentQuietBlocks(const std::string& contactID) {
    sAbonentConversation* conversation = findById(conversations_, contactID);
    if (!conversation) return;
    for (const auto& [blockID, block] : conversation->quietBlocks)
        if (StoryLine::getInstance().isPointReached(block.triggerStoryPoint)) completeQuietBlock(*conversation, block);
}

void MessagesManager::completeQuietBlock(sAbonentConversation& conversation, const sQuietBlockInfo& block) {
    // A point that was held back arrives before the progress is loaded.
    while (saved(conversation, std::to_string(conversation.lastPartIndex + 1)).isStringMap()) ++conversation.lastPartIndex;
    std::ranges::copy(block.messages, std::back_inserter(conversation.completedMsgs));
    appendPart(conversation, {{"part_type", "QUIET_BLOCK"}, {"block_id", block.blockId}});
    listeners_.each([&](MessagesManagerListener& listener) { listener.onAbonentQuietBlockCompleted(conversation); });
}

// --- Playable blocks

void MessagesManager::startAbonentPlayableBlock(const std::string& contactID, const std::string& blockID) {
    sAbonentConversation* conversation = findById(conversations_, contactID);
    if (!conversation || StoryLine::getInstance().isPointReached(pointOf(*conversation, blockID, "END"))) return;
    StoryLine::getInstance().notifyStoryPointReached(pointOf(*conversation, blockID, "START"));
    conversation->hasNewMsg = true;
    setOlderAskedFor(*conversation, false);
    setOffline(*conversation, false);
    const sPlayableBlockInfo* block = findById(conversation->playableBlocks, blockID);
    listeners_.each([&](MessagesManagerListener& listener) {
        listener.onStartAbonentPlayableBlock(*conversation, blockID);
        if (block && block->firstMsgFromAbonent) listener.onAbonentReceiveNewMsg(*conversation);
    });
}

// The transcript follows each reply, so that a block which is started again goes on from there.
void MessagesManager::savePlayableBlockInfo(const std::string& contactID, const std::string& blockID, const Selections& selections) {
    if (!getAbonentPlayableBlock(contactID, blockID)) return;
    sAbonentConversation& conversation = conversations_.at(contactID);
    loadPlayableBlockMessages(conversation, conversation.playableBlocks.at(blockID), selections, false);
    saveBlockPart(conversation, blockID, selections);
}

void MessagesManager::breakOffAbonentPlayableBlock(const std::string& contactID) {
    sAbonentConversation* conversation = findById(conversations_, contactID);
    if (!conversation) return;
    setOffline(*conversation, true);
    abonentMessagesReaded(contactID);
}

void MessagesManager::abonentPlayableBockFinish(const std::string& contactID, const std::string& blockID, const Selections& selections) {
    if (!getAbonentPlayableBlock(contactID, blockID)) return;
    sAbonentConversation& conversation = conversations_.at(contactID);
    loadPlayableBlockMessages(conversation, conversation.playableBlocks.at(blockID), selections, true);
    completePlayableBlock(conversation, blockID, selections);
}

void MessagesManager::finishAbonentPlayableBlock(const std::string& contactID, const std::string& blockID) {
    const sPlayableBlockInfo* block = getAbonentPlayableBlock(contactID, blockID);
    if (!block) return;
    Selections selections;
    for (const auto& [id, message] : block->messages)
        if (!message.selfMsg.msgVariants.empty()) selections[id] = message.selfMsg.msgVariants.begin()->first;
    completePlayableBlock(conversations_.at(contactID), blockID, selections);
}

void MessagesManager::completePlayableBlock(sAbonentConversation& conversation, const std::string& blockID, const Selections& selections) {
    saveBlockPart(conversation, blockID, selections);
    listeners_.each([&](MessagesManagerListener& listener) { listener.onAbonentPlayableBlockCompleted(conversation, blockID); });
}

// --- Single messages

void MessagesManager::abonentManualMsgComplete(const std::string& contactID, int variant) {
    sAbonentConversation* conversation = findById(conversations_, contactID);
    if (!conversation) return;
    for (auto& [id, each] : conversations_)
        if (&each == conversation || (each.showNoSignalAfterSentMsgOfflineToAnyAbonent && conversation->showNoSignalAfterSentMsgOfflineToAnyAbonent))
            setOffline(each, true);
    appendManualMessage(*conversation, variant);
    appendPart(*conversation, {{"part_type", "MANUAL_MSG"}, {"variant", variant}});
}

void MessagesManager::abonentSendNewMsg(const std::string& contactID) {
    sAbonentConversation* conversation = findById(conversations_, contactID);
    if (!conversation) return;
    conversation->hasNewMsg = true;
    listeners_.each([&](MessagesManagerListener& listener) { listener.onAbonentReceiveNewMsg(*conversation); });
}

void MessagesManager::abonentMessagesReaded(const std::string& contactID) {
    sAbonentConversation* conversation = findById(conversations_, contactID);
    if (!conversation) return;
    conversation->hasNewMsg = false;
    listeners_.each([&](MessagesManagerListener& listener) { listener.onAbonentMessagesReaded(*conversation); });
}

void MessagesManager::tryLookOlderMsgsForAbonent(const std::string& contactID) {
    if (sAbonentConversation* conversation = findById(conversations_, contactID)) setOlderAskedFor(*conversation, true);
}
