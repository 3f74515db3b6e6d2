#include "Classes/Director/GameDirector.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Director/Scenes/GameScene.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Server/VXNCommunicator.h"
#include "Classes/Settings/PrivacyPolicyProvider.h"
#include "Classes/Settings/PushNotificationsManager.h"
#include "adsystem/Privacy.h"
#include "engine/scene/Stage.h"
#include "server-sdk/Manager.h"
#include "server-sdk/context/Settings.h"

namespace {

// It takes the focus, but the player hasn't left the game.
bool isAccountViewShown() { return GuiManager::getInstance().getSWIDState() != SWIDS_NONE; }

} // namespace

// --- Sessions of play

void GameDirector::onSessionStart(int64_t time) {
    PlayerProfile& profile = PlayerProfile::getInstance();
    if (!profile.isProgressLoaded()) return;
    const auto* link = dynamic_cast<VXNCommunicator*>(communicator_.get());
    if (link && link->getVXNManager()) link->getVXNManager()->GetSettings()->SetEventsVersion(2);
    sessionStarted_ = true;
    profile.savePlayerLastSessionStartTime(time);
    InventorySystem::getInstance().chechEnergyRestoreTimeExternal();
    profile.incrementSessionNum();
    MetricEventsManager::getInstance().formStartSessionMetrics();
    SOffersManager::getInstance().synchronizeServerTime();
}

void GameDirector::onSessionEnd(int64_t time) {
    PlayerProfile& profile = PlayerProfile::getInstance();
    if (!profile.isProgressLoaded()) return;
    sessionStarted_ = false;
    // Who leaves while the game is loading has still been away since the last time, and gets his bonus for it.
    if (progressInUse_) profile.savePlayerLastSessionFinishTime(time);
    MetricEventsManager::getInstance().formEndSessionMetrics();
}

void GameDirector::recheckSessionTimeOnLostFocus() {
    const PlayerProfile& profile = PlayerProfile::getInstance();
    const int64_t now = getCurrentTime();
    if (sessionStarted_ && now != profile.getPlayerLastSessionFinishTime() && now > profile.getPlayerLastSessionStartTime()) onSessionEnd(now);
}

// --- The focus

void GameDirector::onBeforeLostFocus() {
    if (isAccountViewShown() || !hasFocus_) return;
    hasFocus_ = false;
    InventorySystem::getInstance().onBeforeLostFocus();
    recheckSessionTimeOnLostFocus();
    if (gameScene_) gameScene_->onBeforeLostFocus();
    if (communicator_) communicator_->onPause();
    PushNotificationsManager::getInstance().setupNotificationsTimers();
    engine::Stage::get().halt();
}

void GameDirector::onLostFocus() {
    if (isAccountViewShown()) return;
    if (gameScene_) {
        gameScene_->onLostFocus();
        engine::Stage::get().halt();
    }
    AudioManager::getInstance()->suspendManager();
}

void GameDirector::onGainFocus() {
    GuiManager& gui = GuiManager::getInstance();
    if (gameScene_) {
        gameScene_->onGainFocus();
        engine::Stage::get().proceed();
        if (IMainSessionGui* hud = gui.getMainGui()) hud->onDeviceOrientationChanged(false);
        AdsManager::getInstance().checkNotReceivedServerOffers();
    }
    InventorySystem::getInstance().checkBonusEnergyOffer();
    AudioManager::getInstance()->resumeManager();
    gui.onGainFocus();
    if (!hasFocus_) onAfterGainFocus();
    else if (isAccountViewShown() && communicator_) communicator_->onResume();
}

void GameDirector::onAfterGainFocus() {
    engine::Stage::get().proceed();
    engine::Stage::get().scheduler().post([this] {
        if (std::exchange(hasFocus_, true)) return;
        if (state_ == State::AwaitingConsent) privacyProvider_->runAcceptLogic();
        else resumePlay();
        PushNotificationsManager::getInstance().clearNotificationsTimers();
        GuiManager::getInstance().onAfterGainFocus();
    });
}

void GameDirector::resumePlay() {
    const int64_t now = getCurrentTime();
    if (!std::exchange(sessionStarted_, true) && now != PlayerProfile::getInstance().getPlayerLastSessionStartTime()) {
        onSessionStart(now);
        InventorySystem::getInstance().updateBonusEnergy(); // before he spends any, which would put it off
        updateDaysInRowAchievement();
    }
    InventorySystem::getInstance().checkTicketsRestoreTime(); // their countdown stood still
    if (gameScene_) gameScene_->onAfterGainFocus();
    if (communicator_) communicator_->onResume();
    AdsManager::getInstance().onAfterGainFocus();
    SOffersManager::getInstance().notifyFocusGained();
}

// --- Consent to ads

bool GameDirector::checkGDPRState() const { return getGoogleAdsStatus() == 0 || getGoogleAdsStatus() == 1; }
int GameDirector::getGoogleAdsStatus() const { return adsystem::Privacy::GetGoogleAdsConfiguration(); }
int GameDirector::getGDPRStatus() const { return adsystem::Privacy::GetGDPRConsentStatus(); }
void GameDirector::showGDPROptionPopup() { adsystem::Privacy::ShowGDPROptionsPopup(); }
void GameDirector::showATTPrePopupWindow() { adsystem::Privacy::RequestGDPRConsentPopup(); }
void GameDirector::showATTAuthorizationPopup() { adsystem::Privacy::RequestGDPRConsentPopup(); }

// --- The session with the server

void GameDirector::onBeforeLoadNewPlayer() {
    onServerSessionStateSuccess();
    forgetProgress();
    const std::string player = communicator_->getPlayerID();
    if (!playerId_.empty() && playerId_ != player) InventorySystem::getInstance().dropPendingOperations();
    playerId_ = player;
    languageChanged_ = false; // this reload is needed whole
    // His data may take a while. By the next frame the loading screen is his, too.
    engine::Stage::get().scheduler().post([this] {
        if (gameScene_ && !progressInUse_) openLoadingScene();
    });
}

void GameDirector::onServerSessionSeccess() {
    InventorySystem& inventory = InventorySystem::getInstance();
    inventory.chechEnergyRestoreTimeExternal();
    inventory.updateBonusEnergy();
    inventory.checkTicketsRestoreTime();
    AdsManager::getInstance().recheckEnergyAdAvailability();
    AdsManager::getInstance().recheckHintsAdAvailability(false);
    if (!std::exchange(consentPopupRequested_, true)) adsystem::Privacy::RequestGDPRConsentPopup();
}

void GameDirector::onServerSessionContinue() { onServerSessionStateSuccess(); }
void GameDirector::onServerSessionErrorResolve() { AdsManager::getInstance().loadVideoForAllAds(); }
void GameDirector::onReceivedWarning(eServerWarning warning) { onReceivedServerWarning(warning); }

void GameDirector::onServerSessionFail(eServerSessionError error, const std::string& message, unsigned code) {
    if (error != SSE_UNKNOWN) onServerSessionStateFail(error, message, code);
}

// The offer itself says whether it comes or goes.
void GameDirector::onServerOfferAdd(const sServerOfferInfo& offer) { AdsManager::getInstance().setServerOfferEnabled(offer, true); }
void GameDirector::onServerOfferDel(const sServerOfferInfo& offer) { AdsManager::getInstance().setServerOfferEnabled(offer, true); }

// --- Content files

void GameDirector::onDlcFileCheckingFinish(const std::string& file) { DlcGroupsManager::getInstance().onDlcFileCheckingFinish(file); }
void GameDirector::onAllDlcFilesChecked() { DlcGroupsManager::getInstance().onAllDlcFilesChecked(); }
void GameDirector::onDlcFileLoaded(const std::string& file, const std::string& path) { DlcGroupsManager::getInstance().onDlcFileLoaded(file, path); }
void GameDirector::onDlcFileLoadError(const std::string& file, eServerDlcError error) { DlcGroupsManager::getInstance().onDlcFileLoadError(file, error); }
void GameDirector::onFileLoadErrorResolved(std::string file) { DlcGroupsManager::getInstance().onFileLoadErrorResolved(file); }

void GameDirector::onDlcFileLoadProgress(const std::string& file, int64_t loaded, int64_t total) {
    DlcGroupsManager::getInstance().onDlcFileLoadProgress(file, loaded, total);
}

// --- The player's accounts

void GameDirector::onGameCenterPlayerChanged(const sGCAutherizationInfo& info) {
    if (communicator_) communicator_->setPlayerGCInfo(info.playerId, info.playerName);
}

void GameDirector::onDeactivateTokenReceived(const std::string& token) {
    listeners_.each([&](GameDirectorListener& listener) { listener.onDeactivateTokenReceived(token); });
}

void GameDirector::onSablewrightIdInfoUpdated() {
    listeners_.each([](GameDirectorListener& listener) { listener.onSablewrightIDInfoUpdated(); });
}

void GameDirector::onSablewrightIdConnected() {
    PlayerProfile::getInstance().setBoolToTag("STATIC_VAR", "SWID_WELC_SHOWED", true);
    onSablewrightIdInfoUpdated();
}
