#pragma once

#include "Classes/Data/ById.h"

#include <map>
#include <string>
#include <vector>

// The records of the phone's messenger. An abonent is a contact; texts are ids of strings, and -1 is no message.

enum eMsgSenderType { MST_NONE, MST_ABONENT, MST_SELF };

struct sCompletedMsgInfo {
    eMsgSenderType sender = MST_NONE;
    std::string msgStrId;
};

struct sInputMsgVariant {
    std::string msgStrId;
    int nextMessage = -1;
};

// What the player may answer.
struct sSelfMsgInfo {
    std::map<int, sInputMsgVariant> msgVariants;
};

struct sAbonentMsgInfo {
    float writingTime = 0;
    std::string msgStrId;
    int nextMessage = -1;
};

struct sPlayableMsgInfo {
    int msgId = 0;
    float delayBeforeMsg = 0, delayAfterMsg = 0;
    eMsgSenderType sender = MST_NONE;
    sSelfMsgInfo selfMsg;
    sAbonentMsgInfo abonentMsg;
};

// Messages that are simply there once the story has reached a point.
struct sQuietBlockInfo {
    std::string blockId;
    std::vector<sCompletedMsgInfo> messages;
    std::string triggerStoryPoint;
};

// An exchange that the player takes part in.
struct sPlayableBlockInfo {
    std::string blockId;
    std::map<int, sPlayableMsgInfo> messages;
    std::map<int, int> selectedVars; // variant by message
    int currentMsgId = -1;           // where an unfinished block goes on
    int firstMessage = -1;
    bool firstMsgFromAbonent = false;

    int getNextMessage() const { return selectedVars.empty() ? firstMessage : currentMsgId; }
};

struct sAbonentConversation {
    std::string abonentId, nameStrId, noSignalLblStrId;
    int posInChatsList = 0;
    bool showNoSignalWhenScrollToOlderMsgs = false, showNoSignalAfterSentMsgOfflineToAnyAbonent = false;
    bool reportMetricForAbonent = false;
    sSelfMsgInfo manualMsg; // outside any block

    bool hasNewMsg = false, trySendMsgOffline = false, noSignalForOlderMsgs = false;
    int lastPartIndex = 0;
    std::vector<sCompletedMsgInfo> completedMsgs;

    ById<sQuietBlockInfo> quietBlocks;
    ById<sPlayableBlockInfo> playableBlocks;
};
