// How each batch ended, and what the server sends along with its answers.
#include "Classes/Server/VXNCommunicator.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/SeasonOffersManager.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "server-sdk/Manager.h"
#include "server-sdk/account/Commands.h"
#include "server-sdk/commands/OpenSession.h"
#include "server-sdk/context/Error.h"
#include "server-sdk/requests/RequestSender.h"
#include "server-sdk/requests/ResponseData.h"

using SessionState = VXN::Context::Session::State;

namespace {

constexpr struct {
    const char* key;
    void (*take)(const VXN::Json&);
} updateDataReceivers[] = {
    {"ssm", [](const VXN::Json& value) { SeasonOffersManager::getInstance().parseSeasonEnergyModifiers(value); }},
    {"ei", [](const VXN::Json& value) { InventorySystem::getInstance().updateEnergyInfo(value); }},
    {"ads", [](const VXN::Json& value) { AdsManager::getInstance().initAdsSettings(value); }},
    {"ap", [](const VXN::Json& value) { DataManager::getInstance().parseAutoPlayInfo(value); }},
    {"ea", [](const VXN::Json& value) { InventorySystem::getInstance().parseEnergyAbsenceReward(value); }},
    {"ofna", [](const VXN::Json& value) { DataManager::getInstance().parseVXNOffersNames(value); }},
};

} // namespace

eServerSessionError VXNCommunicator::getErrorFromVXNErrorCode(int code) {
    switch (code) {
    case 8: case 10: case 11: return SSE_TIME_OUT;
    // An answer that makes no sense is as good as none: nothing is being saved, and the player must know.
    case 1: case 2: case 3: case 4: case 6: case 7: case 14: return SSE_TIME_OUT;
    case 9: return SSE_NO_CONNECTION;
    case 1003: case 1012: case 1022: case 1024: return SSE_PROGRESS_ROLLED_BACK;
    case 1006: return SSE_FORCED_UPDATE;
    case 1009: return SSE_BANNED;
    case 1010: case 1011: return SSE_ACTIVE_ON_OTHER_DEVICE;
    case 1029: case 5006: return SSE_MAINTENANCE;
    default: return SSE_UNKNOWN;
    }
}

void VXNCommunicator::listenToSession() {
    manager_->GetSession()->GetOnStateChangeDispatcher().Register([this](SessionState state) {
        if (state == SessionState::Connected) onSessionConnected();
        prepareNextOpening();
    });
    manager_->GetOnResumeDispatcher().Register([this] { OnSessionResume(); });
}

// Whoever goes on with the progress that is here has to hear if its player has gone on elsewhere.
void VXNCommunicator::prepareNextOpening() {
    auto* opening = manager_ ? manager_->FindCommand<VXN::Commands::OpenSession>() : nullptr;
    if (!opening) return;
    if (!awaitingPlayerData_ && !pendingPlayer_ && !lastPlayerId_.empty()) opening->SetCustomField("goes_on", lastPlayerId_);
    else opening->RemoveCustomField("goes_on");
}

void VXNCommunicator::OnStart(VXN::Utils::RequestSender* sender) {
    sender->GetOnFailDispatcher().Register([this](VXN::Utils::ResponseData*, VXN::Context::Error* error) { onSessionFail(*error); });
    // After the SDK has done its own part with the answer.
    sender->GetOnSuccessDispatcher().Register(
        [this](VXN::Utils::ResponseData* response) { postbox_.post([this, result = response->GetCCRData()] { onSessionSuccess(result); }); });
}

bool VXNCommunicator::isSessionOpen() const {
    const VXN::Context::Session* session = manager_ ? manager_->GetSession() : nullptr;
    return session && session->GetState() == SessionState::Connected && !session->IsSuspended() && !session->IsReopenPending();
}

// Commands last: switching them on sends what waits, which is to include the progress.
void VXNCommunicator::enableSending(bool enabled) {
    metricsSender_.setEnableReceiveMetrics(enabled);
    storage_.enableSendProgressToServer(enabled);
    commands_.setupEnableSendCommnads(enabled);
}

void VXNCommunicator::continueCurrentServerSession() {
    enableSending(true);
    tell(&ServerCommunicatorListener::onServerSessionContinue);
}

void VXNCommunicator::OnSessionResume() {
    if (isSessionOpen() && !errorExists_) continueCurrentServerSession();
}

void VXNCommunicator::onSessionConnected() {
    if (awaitingPlayerData_ || isProgressCurrent() || pendingPlayer_) OnSessionResume();
    else onSessionOfAnotherPlayer();
}

// A login, a logout or the platform has handed it over. What is played from now on would be lost.
void VXNCommunicator::onSessionOfAnotherPlayer() {
    enableSending(false);
    pointsChecker_.setActive(false);
    commands_.deactivateActiveCommands(); // such as the removal of a point, which would now be this player's
    setWaitToReload();
    // An open page of the account reloads as it closes.
    if (GuiManager::getInstance().getSWIDState() != SWIDS_NONE) return;
    postbox_.post([this] {
        if (isWaitingToReload()) reloadPlayer();
    });
}

// --- Success

void VXNCommunicator::onSessionSuccess(const VXN::Json& result) {
    if (result.contains("error")) return;
    filesLoader_.onSessionSeccess();
    pointsChecker_.setActive(isProgressCurrent());

    if (const VXN::Json& settings = VXN::MemberOf(result, "ss"); settings.is_object()) applyServerSettings(settings);
    const VXN::Json& update = VXN::MemberOf(result, "ud");
    for (const auto& receiver : updateDataReceivers)
        if (update.contains(receiver.key)) receiver.take(update[receiver.key]);

    // An answer that comes while the game is in the background leaves this to the next one.
    if (errorExists_ && !awaitingPlayerData_ && isSessionOpen()) {
        tell(&ServerCommunicatorListener::onServerSessionErrorResolve);
        errorExists_ = false;
        OnSessionResume();
    }
    tell(&ServerCommunicatorListener::onServerSessionSeccess);
}

void VXNCommunicator::applyServerSettings(const VXN::Json& json) {
    BValue::Map settings;
    dataHelper::VXNJsonToBValue(json, settings);
    BProfileManager& device = *BGameManager::getInstance()->getProfileManager();
    for (const auto& [key, value] : settings) {
        if (key == "splashBeforeL" && value.checkType(BValue::BOOL)) device.setBool("SHOW_EARPHONES_B", value.getBool());
        if (key == "newPushEnergy" && value.checkType(BValue::BOOL)) device.setBool("push_new", value.getBool());
        if (key == "splashAfterL") showCutsceneBeforeComics_ = value.getBool();
        if (key == "enable_bonus_offer" || key == "new_eb_intro_pop_up") device.setBool(key, value.getBool());
        if (key == "send_time_delay" || key == "free_energy_time" || key == "bonus_offer_reset_time") device.setInt(key, value.getInt());
    }
    device.flushData();
}

// --- Failure

void VXNCommunicator::onSessionFail(const VXN::Context::Error& failure) {
    const int code = static_cast<int>(failure.GetErrorCode());
    const std::string& message = failure.GetMsg();
    // A mistyped code is a matter for the account's page.
    if (failure.GetDomain() == VXN::Plugins::SablewrightId::Domain || message == "Command sablewright-id-profile-suggest not found") return;
    enableSending(false);
    errorExists_ = true;
    pointsChecker_.setActive(false);

    eServerSessionError error = getErrorFromVXNErrorCode(code);
    // Without a session nobody can play, whatever the reason.
    const bool noSession = manager_->GetSession()->GetState() == SessionState::Connecting;
    const bool noAnswer = noSession || (code == 0 && failure.GetDomain() == VXN::Utils::RequestSender::Domains::Internal);
    if (error == SSE_UNKNOWN && (noAnswer || message == "Timeout 5000ms while executing")) error = SSE_TIME_OUT;
    if (error == SSE_UNKNOWN && message == "energy validation fail") {
        manager_->GetSession()->Reopen(true);
        error = SSE_PROGRESS_ROLLED_BACK;
    }
    tell(&ServerCommunicatorListener::onServerSessionFail, error, message, static_cast<unsigned>(code));
    if (code == 1013 || error == SSE_PROGRESS_ROLLED_BACK) awaitPlayerData();
}

// The server counts the resources too. Where it doesn't agree, the player goes back to what it has.
void VXNCommunicator::onCmdFail(const std::string& command, const BValue&, const BValue& response) {
    // What only got lost on the way, the store sends again.
    const bool refused = response.at("refused").getBool() || !response.at("error").isStringMap();
    if (command != "monitoring_variable_op" || !refused || !manager_) return;
    reopenForPlayerData();
    tell(&ServerCommunicatorListener::onServerSessionFail, SSE_UNKNOWN, "ValidationFailedFromServer", 1005u);
}
