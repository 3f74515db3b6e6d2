// What makes a downloaded file usable, and what removes it again.
#include "Classes/Resources/Packs/DlcGroupsManager.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Director/TasksPool.h"
#include "Classes/Resources/Packs/PackArchive.h"
#include "Classes/Server/ServerCommunicator.h"
#include "corvel/files/BArchiveManager.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/files/Files.h"

#include <algorithm>
#include <ranges>

namespace {

constexpr const char* unpackRecordsKey = "DLC_FILES_DATA";
constexpr const char* unpackedKey = "is_uncompressed";
constexpr int balancePriority = 1, firstLanguagePriority = 7, firstStoryPriority = 21;
constexpr std::chrono::milliseconds pauseBetweenFiles(10);

} // namespace

std::string DlcGroupsManager::getStrFromDLCQueueAction(eDLCFileQueueAction action) {
    return action == eDLCFileQueueAction::ADD ? "ADD" : action == eDLCFileQueueAction::DELETE ? "DELETE" : "";
}

// 0 for what is no archive to read from.
int DlcGroupsManager::takeArchivePriority(eDLCFileType type) {
    switch (type) {
    case DFT_LOADED_STORY_RESOURCES_ARCHIVE: return firstStoryPriority + storyArchiveCount_++;
    case DFT_LOADED_LANGUAGE_RESOURCES_ARCHIVE: return firstLanguagePriority + languageArchiveCount_++;
    case DFT_LOADED_BALANCE_ARCHIVE: return balancePriority;
    default: return 0;
    }
}

void DlcGroupsManager::pushDlcFileToQueue(const File& file, eDLCFileQueueAction action) {
    const bool adds = action == eDLCFileQueueAction::ADD || !asyncCapable_;
    if (adds && !file->archivePriority) file->archivePriority = takeArchivePriority(file->type);
    const sQueueEntry entry = {file, action, *file, server().getDlcDirectoryPath()};
    if (!asyncCapable_) {
        onDlcFileAdded(file, addDlcFile(entry));
        return finalizeProcessedGroups();
    }

    file->state = adds ? eDLCFileState::QUEUED_FOR_ADD : eDLCFileState::QUEUED_FOR_DELETE;
    if (!adds) server().notifyFileStartsDeleting(file->name);
    {
        const std::lock_guard queueing(queueLock_);
        const auto queued = std::ranges::find(queue_, file, &sQueueEntry::file);
        if (queued == queue_.end()) queue_.push_back(entry);
        else *queued = entry;
        if (std::exchange(workerRunning_, true)) return;
    }
    if (worker_.joinable()) worker_.join();
    worker_ = std::thread([this] { processDlcFilesQueue(); });
}

void DlcGroupsManager::stopProcessing() {
    {
        const std::lock_guard emptying(queueLock_);
        queue_.clear();
    }
    if (worker_.joinable()) worker_.join();
}

// --- On the worker

void DlcGroupsManager::processDlcFilesQueue() {
    std::unique_lock taking(queueLock_);
    while (!queue_.empty() && !TasksPool::isForceStop()) {
        const sQueueEntry entry = std::move(queue_.front());
        queue_.pop_front();
        taking.unlock();

        postbox_.post([this, name = entry.info.name, action = getStrFromDLCQueueAction(entry.action)] {
            listeners_.each([&](auto& listener) { listener.onDlcGroupsManagerQueueStartedProcessingFile(name, action); });
        });
        if (entry.action == eDLCFileQueueAction::ADD) {
            postbox_.post([this, file = entry.file, error = addDlcFile(entry)] { onDlcFileAdded(file, error); });
        } else {
            deleteDlcFile(entry);
            postbox_.post([this, file = entry.file] { onDlcFileDeleted(file); });
        }
        std::this_thread::sleep_for(pauseBetweenFiles);
        taking.lock();
    }
    workerRunning_ = false;
    postbox_.post([this] { onDlcFilesQueueFinishedProcessing(); });
}

std::optional<eServerDlcError> DlcGroupsManager::addDlcFile(const sQueueEntry& entry) {
    const sDLCFileInfo& file = entry.info;
    if (file.type == DFT_LOADED_ARCHIVE_FOR_UNPACK) return PackArchive::uncompress(file.localPath, entry.contentFolder);
    if (!file.archivePriority) return std::nullopt;
    BArchiveManager& archives = *BGameManager::getInstance()->getArchiveManager();
    if (archives.addArchive(file.localPath, AT_ZIP, static_cast<uint32_t>(file.archivePriority), "")) return std::nullopt;
    return SDE_OTHER;
}

void DlcGroupsManager::deleteDlcFile(const sQueueEntry& entry) {
    const sDLCFileInfo& file = entry.info;
    if (file.archivePriority) BGameManager::getInstance()->getArchiveManager()->delArchive(static_cast<uint32_t>(file.archivePriority));
    if (file.localPath.empty()) return;
    if (file.type == DFT_LOADED_ARCHIVE_FOR_UNPACK) PackArchive::deleteUncompressedFilesFromArchive(file.localPath, entry.contentFolder);
    engine::Files::get().remove(file.localPath);
}

// --- Back on the main thread

void DlcGroupsManager::onDlcFileAdded(const File& file, std::optional<eServerDlcError> error) {
    engine::Files::get().forgetFoundPaths();
    file->state = error ? eDLCFileState::LOADING : eDLCFileState::PROCESSED;
    if (file->type == DFT_LOADED_ARCHIVE_FOR_UNPACK) saveDlcUncompressData();
    if (error) return server().rejectDlcFile(file->name, *error);

    if (file->type == DFT_LOADED_LANGUAGE_RESOURCES_ARCHIVE) GameDirector::getInstance().onDLCLanguagePackProcessed();
    if (const Group* group = getDLCGroupInfoByFileName(file->name)) checkIsGroupReady(*group);
}

void DlcGroupsManager::onDlcFileDeleted(const File& file) {
    engine::Files::get().forgetFoundPaths();
    filesDeleted_ = true;
    file->state = eDLCFileState::NOT_LOADED;
    file->localPath.clear();
    if (file->type == DFT_LOADED_ARCHIVE_FOR_UNPACK) saveDlcUncompressData();

    // It may have become needed while it was on its way out.
    const Group* group = getDLCGroupInfoByFileName(file->name);
    if (group && isDLCGroupRequired(group->name)) loadAndProcessGroup(*group);
}

void DlcGroupsManager::onDlcFilesQueueFinishedProcessing() {
    listeners_.each([](auto& listener) { listener.onDlcGroupsManagerQueueFinishedProcessing(); });
    finalizeProcessedGroups();
}

// --- What has been unpacked on this device

BValue DlcGroupsManager::getDLCLocalSaveDataMap() const {
    const BValue& records = BGameManager::getInstance()->getProfileManager()->getValue(unpackRecordsKey, BValue::Null);
    return records.isStringMap() ? records : BValue::Null;
}

bool DlcGroupsManager::isRecordedAsUnpacked(const std::string& file) const {
    return getDLCLocalSaveDataMap().at(file).at(unpackedKey).getBool();
}

void DlcGroupsManager::saveDlcUncompressData() const {
    BValue::Map records;
    for (const Group& group : groups_ | std::views::values)
        for (const auto& [name, file] : group.files)
            if (file->type == DFT_LOADED_ARCHIVE_FOR_UNPACK) records[name] = BValue::Map{{unpackedKey, file->state == eDLCFileState::PROCESSED}};
    if (records.empty()) return;

    BProfileManager& device = *BGameManager::getInstance()->getProfileManager();
    device.setValue(unpackRecordsKey, records);
    device.flushData();
}
