#pragma once

#include "Classes/Data/GameMainInfo.h"
#include "Classes/Server/ServerCommunicatorListener.h"
#include "corvel/value/BValue.h"

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace VXN::Context {
class Offer;
}

// The game's only way to its server: progress, content files, the clock, reports, the player's account.
// This class itself stands in until the player is signed in: it stores nothing and answers reads with what
// the caller offers. All calls come from the main thread.
class ServerCommunicator {
public:
    using Answer = std::function<void(const BValue& request, const BValue& response)>;

    ServerCommunicator() = default;
    virtual ~ServerCommunicator() = default;
    ServerCommunicator(const ServerCommunicator&) = delete;
    ServerCommunicator& operator=(const ServerCommunicator&) = delete;

    void setServerCommunicatorListener(ServerCommunicatorListener* listener) { listener_ = listener; }
    void setServerType(eServerType type) { serverType_ = type; }

    // Whichever of the two comes first starts the link; later calls do nothing.
    void startCommunicate();
    // With the player's id and name at the platform's game service.
    void startCommunicateWithGCInfo(const std::string& playerId, const std::string& playerName);

    // --- The link
    virtual void init() {}
    virtual void setPlayerGCInfo(const std::string& playerId, const std::string& playerName) {}
    virtual void onUpdateTick(float seconds) {}
    virtual void onPause() {}
    virtual void onResume() {}
    // Before the game ends: sends the progress and returns when the server has it, can't be reached, or the time is up.
    virtual void finishSending(float atMostSeconds) {}
    virtual void setGameLanguage(const std::string& language) {}
    virtual void setNotificationsToken(const std::string& token) {}
    virtual bool isErrorExist() { return false; }
    virtual bool isServerCommunicatorConnectedToInternet() { return false; }
    // Sends what waits, the progress first. Both functions may be empty.
    virtual void forceSendRequest(const Answer& onComplete, const Answer& onError) {}

    // --- Progress: values by tag and key. A value of another kind than asked for reads as the default.
    virtual void setFloat(const std::string& tag, const std::string& key, float value) {}
    virtual void setInt(const std::string& tag, const std::string& key, int value) {}
    virtual void setString(const std::string& tag, const std::string& key, const std::string& value) {}
    virtual void setBool(const std::string& tag, const std::string& key, bool value) {}
    virtual void setValue(const std::string& tag, const std::string& key, const BValue& value) {}
    virtual float getFloat(const std::string& tag, const std::string& key, float otherwise) { return otherwise; }
    virtual int getInt(const std::string& tag, const std::string& key, int otherwise) { return otherwise; }
    virtual std::string getString(const std::string& tag, const std::string& key, const std::string& otherwise) { return otherwise; }
    virtual bool getBool(const std::string& tag, const std::string& key, bool otherwise) { return otherwise; }
    virtual BValue getValue(const std::string& tag, const std::string& key, const BValue& otherwise) { return otherwise; }
    // Whole tags go by the names they are stored under: "SESSION" is the story's, also within a memory.
    // A map of the whole tag; the empty value while nothing is loaded.
    virtual BValue getTag(const std::string& tag) { return BValue::Null; }
    // On this device only; the server keeps the tag.
    virtual void clearTag(const std::string& tag) {}
    virtual bool isProgressLoaded() { return true; }
    // Sends the whole tag again, with the next progress.
    virtual void setNewDataRecordedToTag(const std::string& tag) {}
    virtual void addSaveFlagToClearOnServer(const std::string& tag) {}
    // Keeps the tag through the next reset.
    virtual void addLockToSaveFlagReset(const std::string& tag) {}
    // Drops what the current chapter no longer needs.
    virtual void clearSessionVariables() {}
    // Resets the progress on the server, then lets the listener move the story. Where the reset fails all stays as it was.
    virtual void applyStoryJump(const sStoryJumpInfo& jump, const std::function<void(bool done)>& onDone) {}

    // --- Resources that the server counts along with the game: energy, hints, keys ...
    virtual void setMonitoringVariable(const std::string& name, const BValue& value, const BValue& operation) {}
    virtual BValue getMonitoringVariable(const std::string& name, const BValue& otherwise) { return otherwise; }

    // --- The player
    virtual void notifyPlayerDataLoaded();
    virtual void reloadPlayer() {}
    virtual void setWaitToReload() {}
    virtual bool isWaitingToReload() { return false; }
    virtual bool isNeedToShowCSBeforeComics() { return false; }
    virtual void startProcessPoints() {}
    virtual void removePoint(unsigned id) {}
    virtual bool isPlayerFromATestGroup() { return false; }
    virtual std::string getPlayerSpecialOffersTestGroup() { return {}; }
    virtual std::vector<VXN::Context::Offer*> getActiveServerOffers() { return {}; }
    virtual void requestPlayerDeactivation() {}
    // The function is called once, when the server has accepted the token or it is clear that it won't.
    virtual void deactivatePlayer(const std::string& token, std::function<void(bool accepted)> onAnswer) { onAnswer(false); }

    // --- Content files
    virtual bool isDlcFileExist(const std::string& file) { return false; }
    virtual bool isDlcFileLoaded(const std::string& file) { return true; }
    virtual bool isDlcFileChecking(const std::string& file) { return false; }
    virtual bool isDlcFileLoading(const std::string& file) { return false; }
    virtual void loadDlcFile(const std::string& file) {}
    virtual void notifyFileStartsDeleting(const std::string& file) {}
    // It can't be opened or unpacked: the error is reported. After a while it is fetched again, or offered again where only space is missing.
    virtual void rejectDlcFile(const std::string& file, eServerDlcError error) {}
    // Loaded, total; in bytes.
    virtual std::pair<int64_t, int64_t> getDlcFileTotalAndCurrentSize(const std::string& file) { return {0, 0}; }
    virtual std::string getDlcDirectoryPath() { return {}; }
    virtual std::string getDlcFileFullPath(const std::string& file) { return {}; }
    virtual void forceRestoreDlcFilesWithErrors() {}
    virtual void forceCheckDlcFiles() {}

    // --- The clock, in seconds
    virtual int64_t getCurrentTime() { return 0; }
    virtual int64_t getDeviceTimeOffsetInSeconds() const { return 0; }

    // --- Reports
    virtual void LogEvent(const std::string& type, const std::string& className, const std::string& object,
                          const std::string& modifier, const std::string& action, int value) {}
    virtual void LogEventV2(const std::map<std::string, BValue>& parameters) {}
    virtual void updateFirebaseRemoteConfigTags(BValue tags) {}

    // --- Facts about device and game
    virtual std::string getSupportUrl() { return {}; }
    virtual std::string getGameCenterID() { return {}; }
    virtual std::string getDeviceID() { return {}; }
    virtual std::string getPlayerID() { return {}; }
    virtual std::string getGameVersion(bool withBuild) { return {}; }
    virtual std::string getOSVersion() { return {}; }
    virtual std::string getDeviceModel() { return {}; }
    virtual std::string getPlatform() { return {}; }

    // --- The maker's player account
    virtual void initSablewrightID() {}
    virtual bool isSablewrightIDInited() { return false; }
    virtual void showSablewrightIdView() {}
    virtual void showSablewrightFaq() {}
    virtual void showSablewrightProfile() {}
    virtual void queryGetPlayerProfileVXN() {}

protected:
    virtual void startCommunicateOnce() {}
    virtual void startCommunicateWithGCInfoOnce(const std::string& playerId, const std::string& playerName) {}

    ServerCommunicatorListener* listener_ = nullptr;
    eServerType serverType_ = SRV_OTHER;

private:
    bool started_ = false;
};
