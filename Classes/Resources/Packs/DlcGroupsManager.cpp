#include "Classes/Resources/Packs/DlcGroupsManager.h"

#include "Classes/Server/ServerCommunicator.h"
#include "engine/core/Trace.h"

#include <algorithm>
#include <ranges>

namespace {

constexpr unsigned backgroundErrorLimit = 3;
constexpr double backgroundErrorPause = 5; // errors within it count as one
constexpr const char* backgroundErrorTimer = "DLC_BACK_ERROR";

} // namespace

DlcGroupsManager& DlcGroupsManager::getInstance() {
    static DlcGroupsManager manager;
    return manager;
}

DlcGroupsManager::~DlcGroupsManager() {
    if (engine::Stage::exists()) engine::Stage::get().scheduler().unscheduleAll(this);
    stopProcessing();
}

// --- Modes

std::string DlcGroupsManager::getStrFromDLCDownloadMode(eDLCManagerMode mode) {
    constexpr const char* names[] = {"NONE", "LOAD_BALANCE", "FOREGROUND", "BACKGROUND", "FORCE_RECHECK"};
    const auto index = static_cast<size_t>(mode);
    return index < std::size(names) ? names[index] : "";
}

void DlcGroupsManager::switchDLCManagerMode(eDLCManagerMode mode) {
    mode_ = mode;
    listeners_.each([name = getStrFromDLCDownloadMode(mode)](auto& listener) { listener.onDlcGroupsManagerModeChanged(name); });
}

bool DlcGroupsManager::holdsModeBack(const Group& group) const {
    if (isGroupLoadedAndProcessed(group)) return false;
    const eDLCGroupSavedState saved = getGroupSavedState(group.name);
    switch (mode_) {
    case eDLCManagerMode::LOAD_BALANCE: return group.name == balanceGroup;
    case eDLCManagerMode::FOREGROUND: return saved == DGS_REQUIRED;
    case eDLCManagerMode::BACKGROUND: return saved == DGS_BACKGROUND || (saved == DGS_OBSOLETE && asyncCapable_ && isGroupNeedsToBeDeleted(group));
    default: return false;
    }
}

void DlcGroupsManager::finalizeProcessedGroups() {
    if (mode_ == eDLCManagerMode::NONE) return;
    bool isHeldBack = false;
    for (const Group& group : groups_ | std::views::values) {
        if (!holdsModeBack(group)) continue;
        isHeldBack = true;
        // A file that was replaced while nobody waited for it still rests where it came in.
        if (mode_ != eDLCManagerMode::BACKGROUND && isGroupLoaded(group) && !isGroupCurrentlyInWork(group)) loadAndProcessGroup(group);
    }
    if (isHeldBack) return;
    pushedGroups_.clear();
    if (!filesDeleted_) return onAllNeededGroupsLoadedAndProcessed();
    // A check would still find what is on its way out, and count it as loaded. The queue's end leads here again.
    if (isAnyFileQueuedForDelete()) return;
    switchDLCManagerMode(eDLCManagerMode::FORCE_RECHECK);
    filesDeleted_ = false;
    server().forceCheckDlcFiles();
}

void DlcGroupsManager::onAllNeededGroupsLoadedAndProcessed() {
    switchDLCManagerMode(eDLCManagerMode::NONE);
    listeners_.each([](auto& listener) { listener.onDlcGroupsManagerAllNeededGroupsLoadedAndProcessed(); });
}

// --- Requests

void DlcGroupsManager::pushDLCGroupForLoadAndProcessing(const std::string& name, bool switchMode) {
    const Group* group = findById(groups_, name);
    if (!group) return;
    saveDLCGroupAsRequired(name);
    if (!switchMode || isGroupLoadedAndProcessed(*group)) return;

    switchDLCManagerMode(name == balanceGroup ? eDLCManagerMode::LOAD_BALANCE : eDLCManagerMode::FOREGROUND);
    if (!isGroupCurrentlyInWork(*group)) loadAndProcessGroup(*group);
    else if (isGroupChecking(*group)) pushedGroups_.insert(name);
}

std::vector<std::string> DlcGroupsManager::loadAndProcessPlayerRequiredGroups() {
    if (isPlayerRequiredGroupsLoadedAndProcessed()) return {};
    switchDLCManagerMode(eDLCManagerMode::FOREGROUND);

    std::vector<std::string> unfinished;
    for (const auto& [name, group] : groups_) {
        if (!isDLCGroupRequired(name) || isGroupLoadedAndProcessed(group)) continue;
        keepFilesOf(group);
        if (!isGroupChecking(group) && !isGroupLoading(group)) loadAndProcessGroup(group);
        // Without a worker it may be done by now, and nobody would hear of it again.
        if (!isGroupLoadedAndProcessed(group)) unfinished.push_back(name);
    }
    return unfinished;
}

void DlcGroupsManager::restoreBackgroundDLCDownloadAndProcessing(bool withDeletion) {
    if (!asyncCapable_) return;
    bool started = false;
    if (backgroundErrorCount_ < backgroundErrorLimit) {
        for (const auto& [name, group] : groups_) {
            if (!isDLCGroupBackground(name) || isGroupLoadedAndProcessed(group)) continue;
            if (!isGroupCurrentlyInWork(group)) loadAndProcessGroup(group);
            started = true;
        }
        armBackgroundErrors();
    }
    const bool deletes = withDeletion && isAnyGroupNeedsToBeDeleted();
    if (deletes) processAllGroupsDeletion();
    if (started || deletes) switchDLCManagerMode(eDLCManagerMode::BACKGROUND);
}

void DlcGroupsManager::pushAllObsoleteGroupsForDeletion() {
    if (!asyncCapable_ || !isAnyGroupNeedsToBeDeleted()) return;
    switchDLCManagerMode(eDLCManagerMode::BACKGROUND);
    processAllGroupsDeletion();
}

// --- The work on a group

// One download at a time; the next starts when that file is in.
void DlcGroupsManager::loadAndProcessGroup(const Group& group) {
    for (const auto& [name, file] : group.files) {
        if (server().isDlcFileChecking(name) || file->state == eDLCFileState::QUEUED_FOR_DELETE) continue;
        if (server().isDlcFileLoaded(name)) {
            if (file->state == eDLCFileState::LOADED) pushDlcFileToQueue(file, eDLCFileQueueAction::ADD);
            continue;
        }
        if (isGroupLoading(group)) continue;

        file->state = eDLCFileState::LOADING;
        // What was unpacked of an older version must not pass for this one, even if the game ends meanwhile.
        if (isRecordedAsUnpacked(name)) saveDlcUncompressData();
        pushedGroups_.insert(group.name);
        server().loadDlcFile(name);
        listeners_.each([&](auto& listener) { listener.onDlcGroupsManagerStartedLoadingFile(name); });
        engine::trace("DLC File load started: %s", name.c_str());
        return;
    }
}

void DlcGroupsManager::processGroup(const Group& group) {
    for (const File& file : group.files | std::views::values) {
        if (file->state == eDLCFileState::TO_DELETE) pushDlcFileToQueue(file, eDLCFileQueueAction::DELETE);
        else if (file->state == eDLCFileState::LOADED) pushDlcFileToQueue(file, eDLCFileQueueAction::ADD);
    }
}

void DlcGroupsManager::processAllGroupsDeletion() {
    for (const Group& group : groups_ | std::views::values)
        if (isGroupNeedsToBeDeleted(group)) processGroup(group);
}

void DlcGroupsManager::checkIsGroupReady(const Group& group) {
    if (isGroupChecking(group)) return;
    if (!isGroupLoaded(group) || !isGroupLoadedAndProcessed(group)) return loadAndProcessGroup(group);
    listeners_.each([&](auto& listener) { listener.onDlcGroupsManagerGroupLoadedAndProcessed(group.name); });
}

// --- What the server communicator tells

void DlcGroupsManager::onDlcFileCheckingFinish(const std::string& name) {
    const File file = getFileInfo(name);
    if (!file) return;
    const Group& group = *getDLCGroupInfoByFileName(name);
    const bool loaded = server().isDlcFileLoaded(name);
    if (file->type == DFT_LOADED_ARCHIVE_FOR_UNPACK && !loaded && file->state == eDLCFileState::PROCESSED) {
        file->state = eDLCFileState::LOADED;
        saveDlcUncompressData();
    } else if (loaded && isDLCGroupObsolete(group.name)) {
        file->state = eDLCFileState::TO_DELETE;
    }
    if (isGroupChecking(group)) return;

    listeners_.each([&](auto& listener) { listener.onDlcGroupsManagerGroupCheckingFinish(group.name); });
    if (!pushedGroups_.contains(group.name)) return;
    if (isDLCGroupRequired(group.name) && !isGroupLoadedAndProcessed(group)) return loadAndProcessGroup(group);
    pushedGroups_.erase(group.name);
    const bool playerWaits = mode_ == eDLCManagerMode::LOAD_BALANCE || mode_ == eDLCManagerMode::FOREGROUND;
    if (playerWaits && !isAnyGroupIsInWork()) finalizeProcessedGroups();
}

void DlcGroupsManager::onAllDlcFilesChecked() {
    if (mode_ == eDLCManagerMode::NONE) return;
    if (mode_ == eDLCManagerMode::FORCE_RECHECK) return onAllNeededGroupsLoadedAndProcessed();
    for (const std::string& name : std::set(pushedGroups_)) {
        const Group& group = groups_[name];
        if (!isGroupLoadedAndProcessed(group) && !isGroupLoading(group)) loadAndProcessGroup(group);
    }
    // Groups that were ready all along have only waited for the checks.
    finalizeProcessedGroups();
}

void DlcGroupsManager::onDlcFileLoaded(const std::string& name, const std::string& fullPath) {
    const File file = getFileInfo(name);
    if (!file) return;
    const Group& group = *getDLCGroupInfoByFileName(name);
    listeners_.each([&](auto& listener) { listener.onDlcGroupsManagerFileLoaded(name); });
    file->localPath = fullPath;
    const bool dealtWith = file->state == eDLCFileState::PROCESSED || file->state == eDLCFileState::QUEUED_FOR_ADD;
    if (!initialised_ || dealtWith || isDLCGroupObsolete(group.name)) return;

    file->state = eDLCFileState::LOADED;
    const bool wanted = mode_ == eDLCManagerMode::FOREGROUND || mode_ == eDLCManagerMode::BACKGROUND ||
                        (mode_ == eDLCManagerMode::LOAD_BALANCE && group.name == balanceGroup);
    if (!wanted) return;
    pushDlcFileToQueue(file, eDLCFileQueueAction::ADD);
    if (asyncCapable_) checkIsGroupReady(group); // the next download needn't wait for the worker
}

void DlcGroupsManager::onDlcFileLoadProgress(const std::string& file, int64_t, int64_t) {
    const Group* group = getDLCGroupInfoByFileName(file);
    if (!group) return;
    const Sizes sizes = getDlcGroupFilesTotalAndCurrentSize(*group);
    listeners_.each([&](auto& listener) { listener.onDlcGroupsManagerGroupProgress(group->name, sizes.first, sizes.second); });
}

// --- Errors

void DlcGroupsManager::onDlcFileLoadError(const std::string& file, eServerDlcError error) {
    const Group* group = getDLCGroupInfoByFileName(file);
    // The server may offer it one day, and until then nobody waits.
    if (error == SDE_NOT_IN_LIST && group && isDLCGroupBackground(group->name)) return;
    if (mode_ == eDLCManagerMode::BACKGROUND && backgroundErrorArmed_) countBackgroundError();
    if (group) listeners_.each([&](auto& listener) { listener.onDlcGroupsManagerGroupLoadError(group->name, error); });
}

void DlcGroupsManager::onFileLoadErrorResolved(const std::string& file) {
    if (const Group* group = getDLCGroupInfoByFileName(file))
        listeners_.each([&](auto& listener) { listener.onDlcGroupsManagerGroupLoadErrorResolved(group->name); });
}

void DlcGroupsManager::countBackgroundError() {
    backgroundErrorArmed_ = false;
    engine::Stage::get().scheduler().schedule(this, backgroundErrorTimer, [this](float) { armBackgroundErrors(); }, {.times = 1, .delay = backgroundErrorPause});
    if (++backgroundErrorCount_ >= backgroundErrorLimit)
        listeners_.each([](auto& listener) { listener.onDlcGroupsManagerBackgroundDownloadErrorsOverflow(); });
}

void DlcGroupsManager::armBackgroundErrors() {
    engine::Stage::get().scheduler().unschedule(this, backgroundErrorTimer);
    backgroundErrorArmed_ = true;
}

void DlcGroupsManager::resetDlcFilesErrors() {
    backgroundErrorCount_ = 0;
    server().forceRestoreDlcFilesWithErrors();
}

bool DlcGroupsManager::canRestoreFilesDownload() const {
    return mode_ != eDLCManagerMode::BACKGROUND || backgroundErrorCount_ < backgroundErrorLimit;
}
