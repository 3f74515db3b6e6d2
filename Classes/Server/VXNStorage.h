#pragma once

#include "Classes/Server/VXNCmdSender.h"

#include <deque>
#include <map>
#include <set>
#include <vector>

// The player's progress as the server keeps it: values by key, in a fixed set of tags, and the resources that
// the server counts along. What changes here leaves with the next batch of commands.
class VXNStorage : public VXNCmdSender {
public:
    struct sVariableInfo {
        BValue value;
        bool changed = false; // the server doesn't know it yet
    };
    struct sMonitoringFlagInfo {
        BValue value;
        std::deque<BValue> operations; // not sent yet, oldest first
        int sendings = 0;
        int arrived = 0; // the newest sending that the server has; a reset counts too
        std::map<int, std::deque<BValue>> lost; // failed ones, while a newer one is on its way

        void reset(const BValue& newValue) { *this = {newValue, {}, sendings + 1, sendings + 1, {}}; }
    };
    using Variables = std::map<std::string, sVariableInfo>;
    // Hears whether the server did it.
    using OnReset = std::function<void(bool done)>;

    VXNStorage();

    // Until this has been called, reading gives the defaults and writing does nothing.
    void initWithPlayInfo(const BValue::Map& playInfo);
    bool isProgressLoaded() const { return loaded_; }
    void enableSendProgressToServer(bool enabled) { sendEnabled_ = enabled; }

    void setInt(const std::string& tag, const std::string& key, int value) { setValue(tag, key, value); }
    void setBool(const std::string& tag, const std::string& key, bool value) { setValue(tag, key, value); }
    void setString(const std::string& tag, const std::string& key, const std::string& value) { setValue(tag, key, value); }
    void setFloat(const std::string& tag, const std::string& key, float value);
    void setValue(const std::string& tag, const std::string& key, const BValue& value);
    void setNewDataRecordedToTag(const std::string& tag);

    // The default where a value of exactly this kind is missing.
    int getInt(const std::string& tag, const std::string& key, int otherwise) const;
    bool getBool(const std::string& tag, const std::string& key, bool otherwise) const;
    std::string getString(const std::string& tag, const std::string& key, const std::string& otherwise) const;
    float getFloat(const std::string& tag, const std::string& key, float otherwise) const;
    BValue getValue(const std::string& tag, const std::string& key, const BValue& otherwise) const;
    BValue getTag(const std::string& tag) const;
    void clearTag(const std::string& tag);

    void setOperationsMonitoringFlagVal(const std::string& name, const BValue& value, const BValue& operation);
    BValue getOpeationsMonitoringFlagVal(const std::string& name, const BValue& otherwise) const;
    // Null before the progress is loaded.
    sMonitoringFlagInfo* getMonitoringFlagInfo(const std::string& name);
    Variables* getSimpleFlagVariables(const std::string& tag);

    // The tags that each character of the memories has for itself, as "TAG_CHARACTER".
    static const std::vector<std::string>& getSplitedFlagsNames();

    void sendSaveProgressCmds();
    // The tag's next sending replaces all that the server has of it.
    void addSaveFlagToClearOnServer(const std::string& tag) { tagsToClear_.insert(tag); }

    // Locked tags and resources keep their values through the next reset.
    void addLockToSaveFlagReset(const std::string& name) { resetLocks_.insert(name); }
    void clearSaveFlagLocks() { resetLocks_.clear(); }
    void resetFlags();

    // What a story jump must not take from the player is copied to a tag of its own.
    void initStaticFields(const std::vector<std::string>& offers);
    void saveStaticFields();
    void resetProgressForStoryJump(OnReset onReset, bool resetMonitoring);
    void resetProgress(OnReset onReset);
    // Drops what the chapter, such as "CH12", no longer needs.
    void clearSessionVariables(const std::string& chapter);

private:
    const BValue* find(const std::string& tag, const std::string& key) const;
    const BValue* find(const std::string& tag, const std::string& key, BValue::Type type) const;
    void sendOperations(const std::string& name, sMonitoringFlagInfo& info);
    void onOperationsLost(sMonitoringFlagInfo& info, int sending, const std::deque<BValue>& operations);
    void sendTag(const std::string& name, Variables& variables);
    void markAllChanged();
    void onResetForStoryJumpCmdSuccess(const OnReset& onReset, bool resetMonitoring, const BValue& response);
    // False if nobody waits for it any more.
    bool takePendingReset();

    std::map<std::string, sMonitoringFlagInfo> monitoring_;
    std::map<std::string, Variables> tags_;
    std::set<std::string> resetLocks_, tagsToClear_;
    std::vector<std::string> staticFields_;
    int pendingResets_ = 0; // nothing is saved before the last one is through
    bool sendEnabled_ = false, loaded_ = false;
};
