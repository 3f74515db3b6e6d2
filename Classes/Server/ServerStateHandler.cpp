#include "Classes/Server/ServerStateHandler.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Server/ServerErrorViewer.h"
#include "Classes/Settings/SystemAlert.h"

#include <algorithm>

namespace {

constexpr const char* stateTick = "SERVER_STEATE_HANDLER";
constexpr float errorChangeDelay = 2;
constexpr int forcedUpdateAlert = 3, softUpdateAlert = 4;

} // namespace

ServerStateHandler::~ServerStateHandler() {
    if (engine::Stage::exists()) engine::Stage::get().scheduler().unschedule(this, stateTick);
    BSystem::getInstance()->delBSystemListener(this);
}

void ServerStateHandler::init() {
    engine::Stage::get().scheduler().schedule(this, stateTick, [this](float seconds) { onSchedulerTick(seconds); }, {.interval = 1});
    BSystem::getInstance()->addBSystemListener(this);
}

// --- When

void ServerStateHandler::onServerSessionStateSuccess() {
    if (!appliedChange_.show) pendingChange_.reset();
    else if (!pendingChange_) pendingChange_ = sChangeShowErrorStateAction{.delay = errorChangeDelay};
}

void ServerStateHandler::onServerSessionStateFail(eServerSessionError error, const std::string& message, unsigned code) {
    if (error == SSE_FORCED_UPDATE) return showForcedUpdateWindow();

    const sChangeShowErrorStateAction change = {pendingChange_ ? pendingChange_->delay : errorChangeDelay, true, error, message, code};
    if (!appliedChange_.show) {
        pendingChange_ = change;
        return;
    }
    pendingChange_.reset();
    appliedChange_ = change;
    showAppliedChange();
}

void ServerStateHandler::onSchedulerTick(float seconds) {
    if (!pendingChange_) return;
    pendingChange_->delay -= seconds;
    if (pendingChange_->delay > 0) return;
    appliedChange_ = *std::exchange(pendingChange_, std::nullopt);
    showAppliedChange();
}

// --- Where

void ServerStateHandler::showAppliedChange() {
    if (!topViewer_) return;
    if (appliedChange_.show) topViewer_->showError(appliedChange_.error, appliedChange_.message, appliedChange_.code);
    else topViewer_->hideError();
}

void ServerStateHandler::addErrorViewer(ServerErrorViewer* viewer) {
    if (!viewer || viewer == topViewer_ || std::ranges::count(waitingViewers_, viewer)) return;
    if (!topViewer_) {
        topViewer_ = viewer;
        return showAppliedChange();
    }
    if (viewer->getViewerPriotiry() >= topViewer_->getViewerPriotiry()) return waitingViewers_.push_back(viewer);

    ServerErrorViewer* former = std::exchange(topViewer_, viewer);
    waitingViewers_.push_back(former);
    former->copyStateTo(viewer);
    former->hideError();
}

void ServerStateHandler::delErrorViewer(ServerErrorViewer* viewer) {
    if (!viewer) return;
    std::erase(waitingViewers_, viewer);
    if (viewer == topViewer_) {
        const auto next = std::ranges::min_element(waitingViewers_, {}, &ServerErrorViewer::getViewerPriotiry);
        topViewer_ = next == waitingViewers_.end() ? nullptr : *next;
        std::erase(waitingViewers_, topViewer_);
        viewer->copyStateTo(topViewer_);
    }
    viewer->hideError();
}

// --- A newer version of the game

void ServerStateHandler::onReceivedServerWarning(eServerWarning warning) {
    if (warning == SW_SOFT_UPDATE) showSoftUpdateWindow();
}

void ServerStateHandler::showForcedUpdateWindow() {
    const sGameMainInfo& info = DataManager::getInstance().getGameMainInfo();
    showSystemAlert(forcedUpdateAlert, info.forcedUpdateTitleStrId, info.forcedUpdateMessageStrId, {info.forcedUpdateLinkBtnStrId});
}

void ServerStateHandler::showSoftUpdateWindow() {
    const sGameMainInfo& info = DataManager::getInstance().getGameMainInfo();
    showSystemAlert(softUpdateAlert, info.softUpdateTitleStrId, info.softUpdateMessageStrId,
                    {info.softUpdateLinkBtnYesStrId, info.softUpdateLinkBtnNoStrId});
}

// On a thread of the platform.
void ServerStateHandler::onAlertWindowButtonClicked(int tag, int button) {
    if (tag != forcedUpdateAlert && (tag != softUpdateAlert || button != 0)) return;
    postbox_.post([] { BSystem::getInstance()->openUrl(DataManager::getInstance().getGameMainInfo().forcedUpdateUrlAndroid); });
}
