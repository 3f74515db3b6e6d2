#pragma once

#include "Classes/Metrics/VXNMetricsSender.h"
#include "Classes/Resources/Packs/VXNDlcFilesLoader.h"
#include "Classes/Server/ServerCommunicator.h"
#include "Classes/Server/VXNCmdsManager.h"
#include "Classes/Server/VXNPointsChecker.h"
#include "Classes/Server/VXNStorage.h"
#include "engine/scene/Postbox.h"
#include "server-sdk/ManagerListener.h"

#include <memory>
#include <optional>
#include <set>

namespace VXN {
class Manager;
}
namespace VXN::Context {
class Reward;
}
namespace VXN::Plugins::SablewrightId {
class Login;
class Views;
namespace Commands {
class GetProfile;
}
} // namespace VXN::Plugins::SablewrightId

// The real link to the server. It owns the server SDK and what the game builds on it: the progress, its own commands,
// points, content files and metrics. Before init everything answers as if there were no server.
class VXNCommunicator : public ServerCommunicator,
                        private VXN::ManagerListener,
                        private VXNCmdsManagerListener,
                        private VXNPointsCheckerListener,
                        private VXNDlcFilesLoaderListener {
public:
    VXNCommunicator();
    ~VXNCommunicator() override;

    // Before init: a server that speaks plain HTTP takes the place of those that the configuration names.
    void setServerAddress(const std::string& host, int port) { ownServer_ = sServerInfo{host, port, false}; }
    VXN::Manager* getVXNManager() const { return manager_.get(); }

    // --- The link
    void init() override;
    void setPlayerGCInfo(const std::string& playerId, const std::string& playerName) override;
    void update(float seconds);
    void onUpdateTick(float seconds) override { update(seconds); }
    void onPause() override;
    void onResume() override;
    void finishSending(float atMostSeconds) override;
    void setGameLanguage(const std::string& language) override;
    void setNotificationsToken(const std::string& token) override;
    bool isErrorExist() override { return errorExists_; }
    bool isServerCommunicatorConnectedToInternet() override;
    void forceSendRequest(const Answer& onComplete, const Answer& onError) override;
    void continueCurrentServerSession();
    static eServerSessionError getErrorFromVXNErrorCode(int code);

    // --- Progress
    void setFloat(const std::string& tag, const std::string& key, float value) override;
    void setInt(const std::string& tag, const std::string& key, int value) override;
    void setString(const std::string& tag, const std::string& key, const std::string& value) override;
    void setBool(const std::string& tag, const std::string& key, bool value) override;
    void setValue(const std::string& tag, const std::string& key, const BValue& value) override;
    float getFloat(const std::string& tag, const std::string& key, float otherwise) override;
    int getInt(const std::string& tag, const std::string& key, int otherwise) override;
    std::string getString(const std::string& tag, const std::string& key, const std::string& otherwise) override;
    bool getBool(const std::string& tag, const std::string& key, bool otherwise) override;
    BValue getValue(const std::string& tag, const std::string& key, const BValue& otherwise) override;
    BValue getTag(const std::string& tag) override { return storage_.getTag(tag); }
    void clearTag(const std::string& tag) override { storage_.clearTag(tag); }
    bool isProgressLoaded() override { return storage_.isProgressLoaded(); }
    void setNewDataRecordedToTag(const std::string& tag) override { storage_.setNewDataRecordedToTag(tag); }
    void addSaveFlagToClearOnServer(const std::string& tag) override { storage_.addSaveFlagToClearOnServer(tag); }
    void addLockToSaveFlagReset(const std::string& tag) override { storage_.addLockToSaveFlagReset(tag); }
    void clearSessionVariables() override;
    void applyStoryJump(const sStoryJumpInfo& jump, const std::function<void(bool done)>& onDone) override;
    void setMonitoringVariable(const std::string& name, const BValue& value, const BValue& operation) override;
    BValue getMonitoringVariable(const std::string& name, const BValue& otherwise) override;
    // Each memory has scenes, characters and teleports of its own.
    std::string modifyTagForMemories(const std::string& tag) const;

    // --- The player
    void reloadPlayer() override;
    void setWaitToReload() override { waitingToReload_ = true; }
    bool isWaitingToReload() override { return waitingToReload_; }
    bool isNeedToShowCSBeforeComics() override { return showCutsceneBeforeComics_; }
    void startProcessPoints() override { pointsChecker_.startProcessingPoints(); }
    void removePoint(unsigned id) override;
    bool isPlayerFromATestGroup() override;
    std::string getPlayerSpecialOffersTestGroup() override;
    std::vector<VXN::Context::Offer*> getActiveServerOffers() override;
    bool claimRewardById(const std::string& id, bool force);
    void requestPlayerDeactivation() override;
    void deactivatePlayer(const std::string& token, std::function<void(bool accepted)> onAnswer) override;
    static sServerOfferInfo parseServerOfferRawData(bool added, const VXN::Context::Offer* offer);
    static BValue::Map parseBValueMapFromString(const std::string& text);

    // --- Content files
    bool isDlcFileExist(const std::string& file) override { return filesLoader_.isFileExist(file); }
    bool isDlcFileLoaded(const std::string& file) override { return filesLoader_.isFileLoaded(file); }
    bool isDlcFileChecking(const std::string& file) override { return filesLoader_.isFileChecking(file); }
    bool isDlcFileLoading(const std::string& file) override { return filesLoader_.isFileLoading(file); }
    void loadDlcFile(const std::string& file) override { filesLoader_.loadFile(file); }
    void notifyFileStartsDeleting(const std::string& file) override { filesLoader_.notifyFileStartsDeleting(file); }
    void rejectDlcFile(const std::string& file, eServerDlcError error) override { filesLoader_.rejectFile(file, error); }
    std::pair<int64_t, int64_t> getDlcFileTotalAndCurrentSize(const std::string& file) override;
    std::string getDlcDirectoryPath() override { return filesLoader_.getDlcDirectoryPath(); }
    std::string getDlcFileFullPath(const std::string& file) override { return filesLoader_.getDlcFileFullPath(file); }
    void forceRestoreDlcFilesWithErrors() override { filesLoader_.restoreLoadForced(); }
    void forceCheckDlcFiles() override { filesLoader_.forceCheckExistingDlcFiles(); }

    // --- The clock, reports, facts
    int64_t getCurrentTime() override;
    int64_t getDeviceTimeOffsetInSeconds() const override;
    void LogEvent(const std::string& type, const std::string& className, const std::string& object, const std::string& modifier,
                  const std::string& action, int value) override;
    void LogEventV2(const std::map<std::string, BValue>& parameters) override { metricsSender_.addMetricV2(parameters); }
    void updateFirebaseRemoteConfigTags(BValue tags) override;
    std::string getSupportUrl() override;
    std::string getDeviceID() override;
    std::string getPlayerID() override;
    std::string getGameVersion(bool withBuild) override;
    std::string getOSVersion() override;
    std::string getDeviceModel() override;
    std::string getPlatform() override;

    // --- The maker's player account
    void initSablewrightID() override;
    bool isSablewrightIDInited() override { return accountInited_; }
    void showSablewrightIdView() override;
    void showSablewrightFaq() override;
    void showSablewrightProfile() override;
    void queryGetPlayerProfileVXN() override;
    std::string parseSWIDEmail() const;
    std::string parseSWIDNickName() const;
    std::string parseSWIDAvatarURL() const;

protected:
    void startCommunicateOnce() override;
    void startCommunicateWithGCInfoOnce(const std::string& playerId, const std::string& playerName) override;

private:
    struct sPlayerData {
        std::string playerId;
        BValue::Map playInfo;
    };

    template <class... Parameters, class... Arguments>
    void tell(void (ServerCommunicatorListener::*event)(Parameters...), Arguments&&... arguments) {
        if (listener_) (listener_->*event)(std::forward<Arguments>(arguments)...);
    }

    // --- The session
    void configureSdk();
    void listenToSession();
    void prepareNextOpening();
    void OnBeforeSend(VXN::Utils::RequestData*) override { prepareNextOpening(); } // a login uses up what is prepared
    void OnStart(VXN::Utils::RequestSender* sender) override;
    void onSessionSuccess(const VXN::Json& result);
    void onSessionFail(const VXN::Context::Error& failure);
    void applyServerSettings(const VXN::Json& settings);
    void onSessionConnected();
    void OnSessionResume();
    void onSessionOfAnotherPlayer();
    void onCmdFail(const std::string& command, const BValue& request, const BValue& response) override;
    bool isSessionOpen() const;
    void enableSending(bool enabled);
    // The game, or the session, may end here: what was played is sent, and lies on the device until it has arrived.
    bool handOverProgress();

    // --- The player's data
    void OnActiveAnotherPlayer() override;
    void OnDataUpdate(VXN::Commands::BaseCommand* command, const VXN::Json& data, bool newSession) override;
    void processNewPlayerData(sPlayerData player);
    void setupPlayer(const sPlayerData& player);
    void requestPlayerServSettings();
    void onRequestPlayerServSettingsComplete(const BValue& response);
    void awaitPlayerData();
    void reopenForPlayerData();
    // Whether the progress here is that of the session's player.
    bool isProgressCurrent();
    void onBeforeSendCommandToServer() override;
    void onStoryJumpProgressClear(const sStoryJumpInfo& jump, const std::function<void(bool done)>& onDone);

    // --- Offers, rewards, warnings
    void listenToServerData();
    void onVXNRewardCreate(const VXN::Context::Reward& reward);

    // --- The account
    void createAccount();
    void onLoginStateChange(bool loggedIn);
    void onSablewrightIdInfoUpdated(const BValue& info);
    void forgetAccount();

    // --- Passed on to the listener
    void processPoint(const sPoint& point) override { tell(&ServerCommunicatorListener::processPoint, point); }
    void processInitPoint(const sPoint& point) override { tell(&ServerCommunicatorListener::processInitPoint, point); }
    void OnDLCUpdate(VXN::Context::DLC* dlc, bool fromCache) override { filesLoader_.OnDLCUpdate(fromCache); }
    void onDlcFilesLoaderInited() override;
    void onFileCheckingFinish(const std::string& file) override { tell(&ServerCommunicatorListener::onDlcFileCheckingFinish, file); }
    void onAllFilesChecked() override { tell(&ServerCommunicatorListener::onAllDlcFilesChecked); }
    void onFileLoaded(const std::string& file, const std::string& path) override { tell(&ServerCommunicatorListener::onDlcFileLoaded, file, path); }
    void onFileLoadProgress(const std::string& file, int64_t downloaded, int64_t total) override;
    void onFileLoadError(const std::string& file, eServerDlcError error) override;
    void onFileLoadErrorResolved(const std::string& file) override { tell(&ServerCommunicatorListener::onFileLoadErrorResolved, file); }

    engine::Postbox postbox_;
    std::unique_ptr<VXN::Manager> manager_;
    std::unique_ptr<VXN::Plugins::SablewrightId::Commands::GetProfile> profileCommand_;
    std::unique_ptr<VXN::Plugins::SablewrightId::Login> login_;
    std::unique_ptr<VXN::Plugins::SablewrightId::Views> accountViews_;
    BValue accountInfo_;
    std::function<void(bool accepted)> onDeactivationAnswer_;
    VXNStorage storage_;
    VXNCmdsManager commands_;
    VXNPointsChecker pointsChecker_;
    VXNDlcFilesLoader filesLoader_;
    VXNMetricsSender metricsSender_;

    std::optional<sServerInfo> ownServer_;
    std::string lastPlayerId_;
    std::optional<sPlayerData> pendingPlayer_; // came before the list of content files
    bool errorExists_ = false, awaitingPlayerData_ = true;
    bool playerSettingsLoaded_ = false, showCutsceneBeforeComics_ = false;
    bool accountInited_ = false, profileAskedAgain_ = false;
    bool waitingToReload_ = false;
    std::set<std::string> claimedRewards_;
    std::string gameLanguage_ = "EN";
};
