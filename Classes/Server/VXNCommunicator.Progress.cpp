#include "Classes/Server/VXNCommunicator.h"

#include "Classes/Data/StoryJumpInfo.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Profile/PlayerProfile.h"

#include <algorithm>

std::string VXNCommunicator::modifyTagForMemories(const std::string& tag) const {
    constexpr std::pair<std::string_view, std::string_view> ownTags[] = {
        {"TELEPORTS", "TP_"}, {"LOC_INFO", "LOC_"}, {"CHARS", "CHARS_"}, {"SESSION", "SESSION_"},
    };
    for (const auto& [shared, prefix] : ownTags) {
        if (tag != shared || storage_.getString("PLAYER", "CURRENT_GAME_PART", "") != "MEMORIES") continue;
        std::string memory = storage_.getString("MEMORIES", "CUR_MEM", "");
        if (const size_t at = memory.find("MEM_"); at != std::string::npos) memory.erase(at, 4);
        return std::string(prefix) + memory;
    }
    return tag;
}

void VXNCommunicator::setFloat(const std::string& tag, const std::string& key, float value) {
    storage_.setFloat(modifyTagForMemories(tag), key, value);
}

void VXNCommunicator::setInt(const std::string& tag, const std::string& key, int value) {
    storage_.setInt(modifyTagForMemories(tag), key, value);
}

void VXNCommunicator::setString(const std::string& tag, const std::string& key, const std::string& value) {
    storage_.setString(modifyTagForMemories(tag), key, value);
}

void VXNCommunicator::setBool(const std::string& tag, const std::string& key, bool value) {
    storage_.setBool(modifyTagForMemories(tag), key, value);
}

void VXNCommunicator::setValue(const std::string& tag, const std::string& key, const BValue& value) {
    storage_.setValue(modifyTagForMemories(tag), key, value);
}

float VXNCommunicator::getFloat(const std::string& tag, const std::string& key, float otherwise) {
    return storage_.getFloat(modifyTagForMemories(tag), key, otherwise);
}

int VXNCommunicator::getInt(const std::string& tag, const std::string& key, int otherwise) {
    return storage_.getInt(modifyTagForMemories(tag), key, otherwise);
}

std::string VXNCommunicator::getString(const std::string& tag, const std::string& key, const std::string& otherwise) {
    return storage_.getString(modifyTagForMemories(tag), key, otherwise);
}

bool VXNCommunicator::getBool(const std::string& tag, const std::string& key, bool otherwise) {
    return storage_.getBool(modifyTagForMemories(tag), key, otherwise);
}

BValue VXNCommunicator::getValue(const std::string& tag, const std::string& key, const BValue& otherwise) {
    return storage_.getValue(modifyTagForMemories(tag), key, otherwise);
}

void VXNCommunicator::setMonitoringVariable(const std::string& name, const BValue& value, const BValue& operation) {
    storage_.setOperationsMonitoringFlagVal(name, value, operation);
}

// No player comes near such amounts. What a confused server sends would overflow with the next change.
BValue VXNCommunicator::getMonitoringVariable(const std::string& name, const BValue& otherwise) {
    constexpr int most = 1'000'000'000;
    const BValue value = storage_.getOpeationsMonitoringFlagVal(name, otherwise);
    return value.checkType(BValue::INT) ? BValue(std::clamp(value.getInt(), -most, most)) : value;
}

void VXNCommunicator::clearSessionVariables() {
    storage_.clearSessionVariables(PlayerProfile::getInstance().getCurrentChapterID());
}

void VXNCommunicator::onBeforeSendCommandToServer() {
    // Between a login and the reload that follows it, the session is another player's.
    if (!isProgressCurrent()) return;
    metricsSender_.sendCachedMetrics();
    storage_.sendSaveProgressCmds();
    pointsChecker_.sendRemoval();
    pointsChecker_.checkPointsInfo();
}

void VXNCommunicator::removePoint(unsigned id) {
    pointsChecker_.removePoint(id);
    forceSendRequest({}, {});
}

// --- Story jumps

void VXNCommunicator::applyStoryJump(const sStoryJumpInfo& jump, const std::function<void(bool done)>& onDone) {
    if (MemoriesManager::getInstance().isCurrentlyInMemories()) {
        PlayerProfile& profile = PlayerProfile::getInstance();
        profile.switchChapter(profile.getPreviousGamePartChapterID(), false, false, true, false); // the rooms stay as they are, should the jump fail
    }
    storage_.saveStaticFields();
    addLockToSaveFlagReset("STATIC_VAR");
    addLockToSaveFlagReset("MEM_P");
    storage_.resetProgressForStoryJump(
        [this, jump, onDone](bool done) {
            if (done) onStoryJumpProgressClear(jump, onDone);
            else if (onDone) onDone(false);
        },
        jump.resetResources);
}

void VXNCommunicator::onStoryJumpProgressClear(const sStoryJumpInfo& jump, const std::function<void(bool done)>& onDone) {
    tell(&ServerCommunicatorListener::applyStoryJump, jump);
    forceSendRequest({}, {}); // until then the server has a player who stands nowhere
    if (onDone) onDone(true);
}
