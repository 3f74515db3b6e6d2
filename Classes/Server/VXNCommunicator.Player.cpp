// How a player's data gets here: at the start, after a rollback, and when another player takes over.
#include "Classes/Server/VXNCommunicator.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "server-sdk/Manager.h"

void VXNCommunicator::OnActiveAnotherPlayer() {
    awaitingPlayerData_ = true;
}

void VXNCommunicator::OnDataUpdate(VXN::Commands::BaseCommand*, const VXN::Json& data, bool newSession) {
    if (!newSession) return;
    if (awaitingPlayerData_) {
        sPlayerData player = {getPlayerID(), {}};
        dataHelper::VXNJsonToBValue(data, player.playInfo);
        processNewPlayerData(std::move(player));
    } else if (isProgressCurrent()) {
        BValue playInfo;
        dataHelper::VXNJsonToBValue(data, playInfo);
        pointsChecker_.checkGivenPoint(playInfo);
    }
}

// Setting a player up may open content, so the list of content files comes first.
void VXNCommunicator::processNewPlayerData(sPlayerData player) {
    awaitingPlayerData_ = false;
    if (filesLoader_.isInited()) setupPlayer(player);
    else pendingPlayer_ = std::move(player);
}

void VXNCommunicator::onDlcFilesLoaderInited() {
    if (pendingPlayer_) setupPlayer(*std::exchange(pendingPlayer_, std::nullopt));
}

void VXNCommunicator::setupPlayer(const sPlayerData& player) {
    tell(&ServerCommunicatorListener::onBeforeLoadNewPlayer);
    tell(&ServerCommunicatorListener::onSetupPlayer);

    // All that is left of the former progress goes before anything can leave.
    commands_.deactivateActiveCommands();
    metricsSender_.clearCachedMEtrics();
    storage_.clearSaveFlagLocks();
    storage_.initWithPlayInfo(player.playInfo);
    const bool samePlayer = !lastPlayerId_.empty() && lastPlayerId_ == player.playerId;
    lastPlayerId_ = player.playerId;
    prepareNextOpening();
    pointsChecker_.reset();

    if (isSessionOpen()) continueCurrentServerSession();
    else enableSending(true);
    if (const BValue* points = valueOf(player.playInfo, "POINTS", BValue::MAP)) pointsChecker_.loadStartPoints(points->getValueMap());
    commands_.sendSingleForcedCommand("save_device_id", BValue::Map{{"device_id", getDeviceID()}});

    if (samePlayer && playerSettingsLoaded_) notifyPlayerDataLoaded();
    else requestPlayerServSettings();

    PlayerProfile& profile = PlayerProfile::getInstance();
    profile.setCurrentLoadingScreenType(profile.getCurrentLoadingScreenTypeInPlayerSave());
}

// The game goes on without them too.
void VXNCommunicator::requestPlayerServSettings() {
    playerSettingsLoaded_ = false;
    commands_.sendForcedCommand(
        "request_player_settings", BValue::Map{{"ab_group", "A"}},
        [this](const BValue&, const BValue& response) { onRequestPlayerServSettingsComplete(response); },
        [this](const BValue&, const BValue&) { notifyPlayerDataLoaded(); });
}

void VXNCommunicator::onRequestPlayerServSettingsComplete(const BValue& response) {
    playerSettingsLoaded_ = true;
    DataManager::getInstance().cacheTempoParamsResponce(response);
    if (const BValue& offers = response.at("soffers"); !offers.checkType(BValue::NONE)) {
        SOffersManager::getInstance().parseOffersInfo(offers);
        storage_.initStaticFields(SOffersManager::getInstance().getOffersId());
    }
    notifyPlayerDataLoaded();
}

// --- Again

void VXNCommunicator::reloadPlayer() {
    waitingToReload_ = false;
    if (!isProgressCurrent() || !commands_.isSendingPossible()) return reopenForPlayerData();
    // Clearing the session cancels what hasn't left yet.
    const auto reopen = [this](const BValue&, const BValue&) { reopenForPlayerData(); };
    forceSendRequest(reopen, reopen);
}

void VXNCommunicator::reopenForPlayerData() {
    awaitPlayerData();
    if (manager_) manager_->GetSession()->Reopen(true);
}

void VXNCommunicator::awaitPlayerData() {
    awaitingPlayerData_ = true;
    pendingPlayer_.reset();
}

bool VXNCommunicator::isProgressCurrent() {
    return !awaitingPlayerData_ && !pendingPlayer_ && getPlayerID() == lastPlayerId_;
}
