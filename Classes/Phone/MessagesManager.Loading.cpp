#include "Classes/Phone/MessagesManager.h"

#include "Classes/Data/ContentFiles.h"
#include "Classes/Data/JsonFields.h"
#include "engine/core/Text.h"

namespace {

using Json = rapidjson::Value;

template <class Record> auto sender(eMsgSenderType Record::*member) { return jsonEnum(member, {{"ABONENT", MST_ABONENT}, {"SELF", MST_SELF}}); }

template <class Record> auto number(int Record::*member) {
    return [member](const Json& json, Record& record) { readWholeNumber(json, record.*member); };
}

// The members of an object whose names are numbers.
template <class Record, class Read> void readNumbered(const Json& json, std::map<int, Record>& records, Read&& read) {
    if (!json.IsObject()) return;
    for (const auto& member : json.GetObject())
        if (const int id = engine::toInt(nameOf(member)); member.value.IsObject()) read(member.value, records[id], id);
}

const JsonFields<sInputMsgVariant> variantFields = {{"msg_str_id", &sInputMsgVariant::msgStrId}, {"next_message", number(&sInputMsgVariant::nextMessage)}};

void readVariants(const Json& json, sSelfMsgInfo& message) {
    if (const Json* variants = memberOf(json, "msg_variants"))
        readNumbered(*variants, message.msgVariants, [](const Json& each, sInputMsgVariant& variant, int) { readJson(each, variant, variantFields); });
}

const JsonFields<sAbonentMsgInfo> abonentMessageFields = {
    {"msg_str_id", &sAbonentMsgInfo::msgStrId}, {"writing_time", &sAbonentMsgInfo::writingTime}, {"next_message", number(&sAbonentMsgInfo::nextMessage)}};

const JsonFields<sPlayableMsgInfo> messageFields = {
    {"delay_before_msg", &sPlayableMsgInfo::delayBeforeMsg}, {"delay_after_msg", &sPlayableMsgInfo::delayAfterMsg}, {"sender", sender(&sPlayableMsgInfo::sender)}};

void readMessage(const Json& json, sPlayableMsgInfo& message, int id) {
    message.msgId = id;
    readJson(json, message, messageFields);
    if (message.sender == MST_ABONENT) readJson(json, message.abonentMsg, abonentMessageFields);
    if (message.sender == MST_SELF) readVariants(json, message.selfMsg);
}

const JsonFields<sPlayableBlockInfo> playableFields = {
    {"id", &sPlayableBlockInfo::blockId},
    {"first_message", number(&sPlayableBlockInfo::firstMessage)},
    {"messages", [](const Json& json, sPlayableBlockInfo& block) { readNumbered(json, block.messages, readMessage); }},
};

const JsonFields<sCompletedMsgInfo> completedFields = {{"sender", sender(&sCompletedMsgInfo::sender)}, {"msg_str_id", &sCompletedMsgInfo::msgStrId}};

const JsonFields<sQuietBlockInfo> quietFields = {
    {"id", &sQuietBlockInfo::blockId},
    {"story_point_for_triger", &sQuietBlockInfo::triggerStoryPoint},
    {"messsages", jsonList(&sQuietBlockInfo::messages, completedFields)},
};

const JsonFields<sAbonentConversation> conversationFields = {
    {"abonent_id", &sAbonentConversation::abonentId},
    {"abonent_name_str_id", &sAbonentConversation::nameStrId},
    {"manual_msg", [](const Json& json, sAbonentConversation& conversation) { readVariants(json, conversation.manualMsg); }},
    {"show_no_signal_when_scroll_to_older_msgs", &sAbonentConversation::showNoSignalWhenScrollToOlderMsgs},
    {"report_metric_for_abonent", &sAbonentConversation::reportMetricForAbonent},
    {"show_no_signal_after_sent_msg_offline_to_any_abonent", &sAbonentConversation::showNoSignalAfterSentMsgOfflineToAnyAbonent},
    {"no_signal_lbl_str_id", &sAbonentConversation::noSignalLblStrId},
    {"pos_in_chats_list", &sAbonentConversation::posInChatsList},
};

void loadBlock(const std::string& path, sAbonentConversation& conversation) {
    const rapidjson::Document file = readJsonFile(path);
    const char *id = textOf(file, "id"), *policy = textOf(file, "policy_to_display");
    if (!id || !policy) return logMissing(id ? "policy_to_display" : "id", file, path);
    if (policy == std::string_view("QUIET_ADD")) readJson(file, conversation.quietBlocks[id], quietFields);
    if (policy != std::string_view("PLAYABLE")) return;
    sPlayableBlockInfo& block = conversation.playableBlocks[id];
    readJson(file, block, playableFields);
    const auto first = block.messages.find(block.firstMessage);
    block.firstMsgFromAbonent = first != block.messages.end() && first->second.sender == MST_ABONENT;
}

} // namespace

void MessagesManager::loadConversations(const std::string& folder) {
    for (const std::string& path : filesIn(folder)) {
        const rapidjson::Document file = readJsonFile(path);
        const char* id = textOf(file, "abonent_id");
        if (!id) {
            logMissing("abonent_id", file, path);
            continue;
        }
        sAbonentConversation& conversation = conversations_[id];
        readJson(file, conversation, conversationFields);
        if (const char* blocks = textOf(file, "blocks_path"))
            for (const std::string& block : filesIn(folder + "/" + blocks)) loadBlock(block, conversation);
    }
}
