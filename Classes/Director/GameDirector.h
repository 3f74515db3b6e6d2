#pragma once

#include "Classes/Data/HOMode.h"
#include "Classes/Director/GameDirectorListener.h"
#include "Classes/Director/StartSettings.h"
#include "Classes/Director/TasksPoolListener.h"
#include "Classes/Server/AutherizationManager.h"
#include "Classes/Server/ServerCommunicatorListener.h"
#include "Classes/Server/ServerStateHandler.h"
#include "Classes/Settings/PrivacyPolicyProviderListener.h"
#include "engine/core/Geometry.h"
#include "engine/core/ListenerList.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>

class CloseupLogic;
class GameCloseup;
class GameScene;
class PrivacyPolicyProvider;
class ServerCommunicator;
class StartLoadingScene;
struct sChapterDebugChoiceInfo;

using CloseupLogicFactory = CloseupLogic* (*)(GameCloseup*);

enum eDeviceOrientation : int { DO_UNDETERMINED, DO_PORTRAIT, DO_PORTRAIT_UPSIDE_DOWN, DO_LANDSCAPE_LEFT, DO_LANDSCAPE_RIGHT };

// Whether the sibling game is on the device, and when it was played.
enum eZUQState : int {
    ZS_UNKNOWN,
    ZS_NOT_INSTALLED_AND_NOT_PLAYED, ZS_NOT_INSTALLED_AND_PLAYED_RECENTLY, ZS_NOT_INSTALLED_AND_PLAYED_LONG_AGO,
    ZS_INSTALLED_OUTDATED_VERSION_AND_NOT_PLAYED, ZS_INSTALLED_OUTDATED_VERSION_AND_PLAYED_RECENTLY, ZS_INSTALLED_OUTDATED_VERSION_AND_PLAYED_LONG_AGO,
    ZS_INSTALLED_LATEST_VERSION_AND_NOT_PLAYED, ZS_INSTALLED_LATEST_VERSION_AND_PLAYED_RECENTLY, ZS_INSTALLED_LATEST_VERSION_AND_PLAYED_LONG_AGO,
};

// Leads the game from its launch to the first room, and keeps it going: owns the link to the server, loads data and progress,
// opens scenes, and passes on what the platform and the server report. Main thread only, unless said otherwise.
class GameDirector : public ServerStateHandler,
                     public ServerCommunicatorListener,
                     public AutherizationManagerListener,
                     public PrivacyPolicyProviderListener,
                     public TasksPoolListener {
public:
    enum eScreenRatio : int { SR_UNKNOWN, SR_4X3, SR_4_3X3, SR_16X9, SR_19_5X9, SR_18_5X9, SR_20X9 };
    enum class State { Start, AwaitingConsent, Authorising, OpeningSession, PlayerLoaded };

    static GameDirector& getInstance();

    void addListener(GameDirectorListener* listener) { listeners_.add(listener); }
    void delListener(GameDirectorListener* listener) { listeners_.remove(listener); }

    // --- The screen
    void setScreenRatioValue(float ratio) { screenRatioValue_ = ratio; }
    float getScreenRatioValue() const { return screenRatioValue_; }
    // Worked out once, when it is first asked for.
    eScreenRatio getNearestScreenRatio();
    static eScreenRatio nearestScreenRatioTo(float ratio);
    // Whether the screen counts as long rather than square.
    bool getAdaptiveScreenRatio();
    engine::Size getSizeForAdaptiveUI() const;
    void setSpecRes(const std::string& folder) { specRes_ = folder; }
    const std::string& getSpecRes() const { return specRes_; }
    // From the device's safe inset; answered in design units.
    void setCutoutSize(int inset) { cutoutSize_ = static_cast<int>(inset * 0.6); }
    int getCutoutSize() const { return cutoutSize_; }
    void setCurrentOrientation(eDeviceOrientation orientation);
    eDeviceOrientation getCurrentOrientation() const { return orientation_; }
    int getOutlineForWideRichText() const;

    // --- Starting and ending
    void startGame(const StartSettings& settings = {});
    State getState() const { return state_; }
    void startSession();
    void startSessionWithEarphonesScreen();
    static void requestPushNotificationPermissions();
    // Ends the game a moment later.
    void closeGame();
    // The game is over and its frames have stopped: sends what is unsent, and lets go of all that needs the platform.
    void shutDown();

    // --- The server. A placeholder stands in until the player is signed in; null before the game has started.
    ServerCommunicator* getServerCommunicator() const { return communicator_.get(); }
    // The server's, in seconds; 0 while it isn't known.
    int64_t getCurrentTime() const;
    void startProcessPoints();

    // --- Scenes
    void openLoadingScene();
    void runLoadingLogic();
    void openBaseScene();
    void openLastVisitedStoryScene();
    // Without a mode, in the one that the scene is in. Answers how long the screen takes to go dark.
    float openGameScene(const std::string& sceneID, const std::string& modeID, bool closeAnimated);
    // Leaves the game scene empty.
    void closeCurrentScene();
    bool isGameSceneReadyToOpenNewScene() const;
    bool isOpeningNewScene() const { return openingNewScene_; }
    bool isLoadingSceneOpened() const { return loadingScene_; }
    // Null while the other one is open.
    GameScene* getGameScene() const { return gameScene_; }
    StartLoadingScene* getLoadingScene() const { return loadingScene_; }

    // --- The game's data
    void loadGameDataBeforeUpdateBalance();
    // Once for the process; listeners hear when it is all there.
    void loadGameDataAsync();
    bool isGameDataLoaded() const { return gameDataLoaded_; }
    // The loading threads' work.
    void loadGameConfigs();
    void loadViews();
    // Whether a loading thread is at the view manager, which nobody else may use meanwhile.
    bool isLoadingViews() const;

    // --- Scripts of close-ups. The first under a name stays.
    void addCloseupLogicFunc(const std::string& closeup, CloseupLogicFactory factory, const std::string& saveKey, const std::string& sceneID);
    void delCloseupLogicFunc(const std::string& closeup, const std::string& sceneID);
    CloseupLogicFactory getCloseupLogicFunc(const std::string& closeup, const std::string& sceneID) const;
    const std::string& getCUSaveKey(const std::string& closeup, const std::string& sceneID) const;

    // --- The managers' working copies of the player's progress
    // Listeners hear when it is done.
    void reloadProgressAsync();
    // At once, and nobody is told.
    void reloadProgress(bool keepEnergy);
    void resetProgress();
    void loadProgress(bool skipSeasonOfferCheck, bool keepEnergy);
    void loadLocalProgress();
    // Whether the device can be trusted with work in the background.
    static bool checkDeviceAsyncCapability();

    // --- Story jumps, written as a chapter, "@" and a letter for each choice made before it: "CH7@ABS"
    std::string getPlayerChapterString() const;
    static bool isStoryJumpStringValid(const std::string& text);
    // In a restore, the choices that the story line remembers come from there. An empty record for an unknown jump.
    static sStoryJumpInfo getStoryJumpInfoFromString(const std::string& text, char separator, bool restore);
    static void applyChoiceToStoryJump(sStoryJumpInfo& jump, const sChapterDebugChoiceInfo& answer);

    // --- Sessions of play, and the focus
    void onSessionStart(int64_t time);
    void onSessionEnd(int64_t time);
    void recheckSessionTimeOnLostFocus();
    void onApplicationBeginInterruption() {}
    void onApplicationEndInterruption() {}
    void onBeforeLostFocus();
    void onLostFocus();
    void onGainFocus();
    void onAfterGainFocus();

    // --- Consent to ads
    bool checkGDPRState() const;
    int getGoogleAdsStatus() const;
    int getGDPRStatus() const;
    void showGDPROptionPopup();
    void showATTPrePopupWindow();
    void showATTAuthorizationPopup();
    void checkAuthorizationStatus() {}

    // --- The language
    void saveGameLanguage();
    // Runs the loading screen again.
    void onGameLanguageChanged(const std::string& languageName);
    // From any thread.
    void onDLCLanguagePackProcessed() { languagePackProcessed_ = true; }

    // --- What the platform hands in
    void setNotificationsToken(const std::string& token);
    const std::string& getNotificationsToken() const { return notificationsToken_; }
    // What is no link is dropped.
    void pushDeeplinkForHandle(const std::string& link);
    const std::string& getCurrentDeeplink() const { return deeplink_; }
    void releaseCurrentDeeplink() { deeplink_.clear(); }

    // --- The sibling game
    bool isZUQInstalled() const;
    bool isZUQNeededUpdate() const { return false; }
    bool isZUQEverStarted() const;
    eZUQState getZUQState() const;
    static eZUQState getZUQStateEnumFromString(const std::string& name);

    // --- Hidden objects and memories
    eHOMode getCurrentHOMode() const { return hoMode_; }
    void setCurrentHOMode(eHOMode mode) { hoMode_ = mode; }
    static eHOMode getHOModeFromString(const std::string& name);
    static std::string getStringFromHOMode(eHOMode mode);
    static std::string getModeForMetric(eHOMode mode);
    // Empty outside the memories.
    std::string getMemoriesModeId() const;

    void onSWIDViewStateSwitched(bool opened);
    void updateDaysInRowAchievement();

    // --- What the server reports
    void processPoint(const sPoint& point) override;
    void processInitPoint(const sPoint& point) override;
    void applyStoryJump(const sStoryJumpInfo& jump) override;
    void onPlayerDataLoaded() override;
    void onBeforeLoadNewPlayer() override;
    void onServerSessionSeccess() override;
    void onServerSessionContinue() override;
    void onServerSessionErrorResolve() override;
    void onServerSessionFail(eServerSessionError error, const std::string& message, unsigned code) override;
    void onReceivedWarning(eServerWarning warning) override;
    void onDlcFileCheckingFinish(const std::string& file) override;
    void onAllDlcFilesChecked() override;
    void onDlcFileLoaded(const std::string& file, const std::string& path) override;
    void onDlcFileLoadProgress(const std::string& file, int64_t loaded, int64_t total) override;
    void onDlcFileLoadError(const std::string& file, eServerDlcError error) override;
    void onFileLoadErrorResolved(std::string file) override;
    void onServerOfferAdd(const sServerOfferInfo& offer) override;
    void onServerOfferDel(const sServerOfferInfo& offer) override;
    void onDeactivateTokenReceived(const std::string& token) override;
    void onSablewrightIdInfoUpdated() override;
    void onSablewrightIdConnected() override;

private:
    struct CloseupEntry {
        CloseupLogicFactory factory;
        std::string saveKey;
    };

    GameDirector();
    ~GameDirector() override;

    void registerScenes();
    void initManagers();
    void startGameProcess();
    void createServerCommunicator();
    void switchToScene(const std::string& name);
    void closeSession();
    // Newer data is on its way, perhaps another player's: nothing of what is here may reach it.
    void forgetProgress();
    void onPrivacyPolicyAccept() override;
    void onGameCenterAutherizationComplete(const sGCAutherizationInfo& info) override;
    void onGameCenterPlayerChanged(const sGCAutherizationInfo& info) override;
    void resumePlay();

    void loadParticles();
    void setupScenesLogicFunc();
    void loadGameLogics();
    void onTaskCompleted(const std::string& name) override;

    void reloadProgressInternalAsync();
    void reloadProgressInternal(bool keepEnergy);
    void onProgressReloaded();
    void restoreIncompatibleProgress();
    void sendForcedRequestForProgressRestore(const sStoryJumpInfo& jump);
    void retryProgressRestore(const sStoryJumpInfo& jump);
    bool jumpToStartChapter();
    void processStoryJumpPoint(const sPoint& point);

    engine::ListenerList<GameDirectorListener> listeners_;
    StartSettings settings_;
    State state_ = State::Start;
    std::unique_ptr<ServerCommunicator> communicator_;
    std::unique_ptr<PrivacyPolicyProvider> privacyProvider_; // while consent is awaited
    GameScene* gameScene_ = nullptr;
    StartLoadingScene* loadingScene_ = nullptr;
    std::map<std::string, CloseupEntry> closeupLogics_; // by scene, "@" and name

    float screenRatioValue_ = 19.5f / 9;
    eScreenRatio screenRatio_ = SR_UNKNOWN;
    std::string specRes_;
    int cutoutSize_ = 0;
    eDeviceOrientation orientation_ = DO_UNDETERMINED;

    std::string notificationsToken_, deeplink_;
    eHOMode hoMode_ = HOM_WORDS;
    double restorePause_ = 0; // before the next try, in seconds
    bool openingNewScene_ = false, gameDataRequested_ = false, gameDataLoaded_ = false;
    bool sessionStarted_ = false, hasFocus_ = false, consentPopupRequested_ = false;
    bool languageChanged_ = false;
    bool progressInUse_ = false; // the managers have loaded it: before that nobody counts on it, nor adds to it
    std::string playerId_;
    std::atomic<bool> languagePackProcessed_ = false;
};
