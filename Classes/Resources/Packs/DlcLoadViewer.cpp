#include "Classes/Resources/Packs/DlcLoadViewer.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "engine/scene/Node.h"
#include "engine/scene/Protocols.h"

#include <algorithm>

namespace {

constexpr unsigned loadViewerPriority = 7;
constexpr int64_t megabyte = 1'000'000;

void setTextWithShadow(engine::Node& node, const std::string& text) {
    for (engine::Node* part : {&node, node.getChildByName("shadow")})
        if (auto* label = dynamic_cast<engine::LabelProtocol*>(part)) label->setString(text);
}

const char* errorTextID(eServerDlcError error) {
    switch (error) {
    case SDE_COULD_NOT_CONNECT: return "TT_QUESTION_ERROR_DOWNLOAD_NO_CONNECT";
    case SDE_NO_SPACE: return "TT_QUESTION_ERROR_NOT_ENOUGH_SPACE";
    default: return "TT_QUESTION_ERROR_DOWNLOAD";
    }
}

} // namespace

DlcLoadViewer::DlcLoadViewer() : ServerErrorViewer(loadViewerPriority) {
    DlcGroupsManager::getInstance().addDlcGroupsManagerListener(this);
}

DlcLoadViewer::~DlcLoadViewer() {
    DlcGroupsManager::getInstance().delDlcGroupsManagerListener(this);
    GameDirector::getInstance().delErrorViewer(this);
}

void DlcLoadViewer::runWithDLCGroups(const std::vector<std::string>& groups) {
    DlcGroupsManager& manager = DlcGroupsManager::getInstance();
    GameDirector::getInstance().addErrorViewer(this);
    // All are required before the first starts: it could be done at once, and pass for the last.
    for (const bool starts : {false, true})
        for (const std::string& group : groups)
            if (!manager.isDLCGroupReady(group)) manager.pushDLCGroupForLoadAndProcessing(group, starts);
    manager.resetDlcFilesErrors(); // failed ones are asked for anew, as required ones by now
    updateProgressNodeVisibility();
}

// --- The node

void DlcLoadViewer::setProgressNode(engine::Node* node) {
    progressNode_ = node;
    updateProgressNodeVisibility();
    setProgress(downloadedSum_, totalSum_);
}

void DlcLoadViewer::updateProgressNodeVisibility() {
    postbox_.post([this] {
        const DlcGroupsManager& manager = DlcGroupsManager::getInstance();
        if (progressNode_) progressNode_->setVisible(showsError_ || (manager.isExistLoadingGroups() && !manager.isExistCheckingGroups()));
    });
}

void DlcLoadViewer::setProgress(int64_t downloaded, int64_t total) {
    show(false, std::to_string(downloaded / megabyte) + '/' + std::to_string(total / megabyte));
}

void DlcLoadViewer::setError(const std::string& text) {
    show(true, text);
}

void DlcLoadViewer::show(bool error, const std::string& text) {
    constexpr struct {
        const char* name;
        bool forErrors;
    } parts[] = {{"lbl", false}, {"progress", false}, {"mb", false}, {"error_lbl", true}, {"error_icon", true}};

    if (std::exchange(showsError_, error) != error) updateProgressNodeVisibility();
    const engine::Node* node = progressNode_.get();
    if (!node || !std::ranges::all_of(parts, [&](const auto& part) { return node->getChildByName(part.name); })) return;
    for (const auto& part : parts) node->getChildByName(part.name)->setVisible(part.forErrors == error);
    setTextWithShadow(*node->getChildByName(error ? "error_lbl" : "progress"), text);
}

void DlcLoadViewer::showRunningGroups() {
    const auto [downloaded, total] = DlcGroupsManager::getInstance().getDlcPushedGroupsFilesTotalAndCurrentSize();
    setProgress(downloaded, total);
}

// --- What the groups do

void DlcLoadViewer::onDlcGroupsManagerGroupProgress(const std::string&, int64_t, int64_t) {
    showRunningGroups();
}

void DlcLoadViewer::onDlcGroupsManagerGroupLoadedAndProcessed(const std::string& group) {
    postbox_.post([this, group] {
        const auto [downloaded, total] = DlcGroupsManager::getInstance().getDlcGroupFilesTotalAndCurrentSize(group);
        downloadedSum_ += downloaded;
        totalSum_ += total;
        if (!showsError_) setProgress(downloaded, total);
    });
}

void DlcLoadViewer::onDlcGroupsManagerGroupLoadError(const std::string&, eServerDlcError error) {
    setError(BGameManager::getInstance()->getStringManager()->getString(errorTextID(error)));
    listeners_.each([](DlcLoadViewerListener& listener) { listener.onDLCLoadViewReseciveError(); });
}

void DlcLoadViewer::onDlcGroupsManagerGroupLoadErrorResolved(const std::string&) {
    showRunningGroups();
    listeners_.each([](DlcLoadViewerListener& listener) { listener.onDLCLoadViewResolveError(); });
}

void DlcLoadViewer::onDlcGroupsManagerAllNeededGroupsLoadedAndProcessed() {
    showsError_ = false;
    updateProgressNodeVisibility();
    GameDirector::getInstance().delErrorViewer(this);
    listeners_.each([](DlcLoadViewerListener& listener) { listener.onDLCLoadViewDlcGroupsFinishloading(); });
}
