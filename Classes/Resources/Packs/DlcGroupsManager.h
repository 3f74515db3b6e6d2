#pragma once

#include "Classes/Data/ById.h"
#include "Classes/Resources/Packs/DlcGroupsManagerListener.h"
#include "corvel/value/BValue.h"
#include "engine/core/ListenerList.h"
#include "engine/scene/Postbox.h"

#include <atomic>
#include <list>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <thread>
#include <vector>

class ServerCommunicator;

enum eDLCFileType {
    DFT_NONE, DFT_LOADED_STORY_RESOURCES_ARCHIVE, DFT_LOADED_LANGUAGE_RESOURCES_ARCHIVE, DFT_LOADED_BALANCE_ARCHIVE,
    DFT_LOADED_ARCHIVE_FOR_UNPACK, DFT_GAME_CONFIG,
};
enum class eDLCFileNameKind { SIMPLE, RESOLUTION, PLATFORM, LANGUAGE };
enum class eDLCGroupReuseType { REUSABLE, NOT_REUSABLE };
enum class eDLCFileState { NOT_LOADED, LOADING, LOADED, QUEUED_FOR_ADD, PROCESSED, TO_DELETE, QUEUED_FOR_DELETE };
// What the player's progress says of a group; saved as these numbers.
enum eDLCGroupSavedState { DGS_NONE, DGS_BACKGROUND, DGS_REQUIRED, DGS_OBSOLETE };

// Content that isn't in the app package. The game asks for groups; their files are downloaded one by one, then
// registered as archives or unpacked, and deleted when the story has left them behind.
// A group that "data/dlc_config.json" doesn't know is always ready. Main thread only.
class DlcGroupsManager {
public:
    enum class eDLCManagerMode { NONE, LOAD_BALANCE, FOREGROUND, BACKGROUND, FORCE_RECHECK };
    enum class eDLCFileQueueAction { ADD, DELETE };
    using Sizes = std::pair<int64_t, int64_t>; // downloaded, total; in bytes

    struct sDLCFileInfo {
        std::string name, localPath;
        eDLCFileType type = DFT_NONE;
        eDLCFileNameKind nameKind = eDLCFileNameKind::SIMPLE;
        eDLCFileState state = eDLCFileState::NOT_LOADED;
        int archivePriority = 0;
    };
    using File = std::shared_ptr<sDLCFileInfo>;
    struct sDLCGroupInfo {
        std::string name;
        ById<File> files;
        eDLCGroupReuseType reuseType = eDLCGroupReuseType::REUSABLE;
    };

    static DlcGroupsManager& getInstance();
    ~DlcGroupsManager();

    void loadDLCConfig(const std::string& path);
    // Once the player's progress is there; later calls do nothing.
    void init();
    void reloadDLCDataForLanguageFiles();
    // Before the game ends: drops the files that wait to be processed, and waits for the one in hand.
    void stopProcessing();
    void addDlcGroupsManagerListener(DlcGroupsManagerListener* listener) { listeners_.add(listener); }
    void delDlcGroupsManagerListener(DlcGroupsManagerListener* listener) { listeners_.remove(listener); }

    // --- What the progress says of a group. None of these starts anything.
    void saveDLCGroupAsRequired(const std::string& group) { saveGroupState(group, DGS_REQUIRED); }
    void saveDLCGroupAsBackground(const std::string& group) { saveGroupState(group, DGS_BACKGROUND); }
    void saveDLCGroupAsObsolete(const std::string& group) { saveGroupState(group, DGS_OBSOLETE); }
    eDLCGroupSavedState getGroupSavedState(const std::string& group) const;
    bool isDLCGroupRequired(const std::string& group) const { return getGroupSavedState(group) == DGS_REQUIRED; }
    bool isDLCGroupBackground(const std::string& group) const { return getGroupSavedState(group) == DGS_BACKGROUND; }
    bool isDLCGroupObsolete(const std::string& group) const { return getGroupSavedState(group) == DGS_OBSOLETE; }
    // Of every group but "BALANCE".
    void resetProgress();
    void pushDLCGroupForBackgroundDownload(const std::string& group);
    void saveAllNotReusableGroupsAsObsolete();

    // --- Loading and deleting
    // The group is required from now on; with switchMode its loading starts.
    void pushDLCGroupForLoadAndProcessing(const std::string& group, bool switchMode);
    // Returns the required groups that aren't ready yet.
    std::vector<std::string> loadAndProcessPlayerRequiredGroups();
    void restoreBackgroundDLCDownloadAndProcessing(bool withDeletion);
    void pushAllObsoleteGroupsForDeletion();
    void switchDLCManagerMode(eDLCManagerMode mode);
    // Tries every failed download again, at once.
    void resetDlcFilesErrors();
    // In the background, downloads give up after a few errors.
    bool canRestoreFilesDownload() const;

    // --- Questions
    bool isDLCGroupReady(const std::string& group) const;
    bool isDLCGroupChecking(const std::string& group) const;
    bool isPlayerRequiredGroupsLoadedAndProcessed() const;
    bool isExistCheckingGroups() const;
    bool isExistLoadingGroups() const;
    bool isAnyGroupIsInWork() const;
    bool isAnyGroupNeedsToBeDeleted() const;
    bool isAnyFileQueuedForDelete() const;
    Sizes getDlcGroupFilesTotalAndCurrentSize(const std::string& group) const;
    Sizes getDlcGroupFilesTotalAndCurrentSize(const sDLCGroupInfo& group) const;
    Sizes getDlcPushedGroupsFilesTotalAndCurrentSize() const;
    // Null for a file that isn't configured.
    File getFileInfo(const std::string& file) const;
    const sDLCGroupInfo* getDLCGroupInfoByFileName(const std::string& file) const;
    eDLCFileType getFileTypeByFileName(const std::string& file) const;
    // Which archives have been unpacked on this device; the empty value before the first.
    BValue getDLCLocalSaveDataMap() const;

    static eDLCFileType getDLCFileTypeFromString(std::string_view text);
    static std::string getStrFromDLCDownloadMode(eDLCManagerMode mode);
    static std::string getStrFromDLCQueueAction(eDLCFileQueueAction action);

    // --- What the server communicator tells the director
    void onDlcFileCheckingFinish(const std::string& file);
    void onAllDlcFilesChecked();
    void onDlcFileLoaded(const std::string& file, const std::string& fullPath);
    void onDlcFileLoadProgress(const std::string& file, int64_t downloaded, int64_t total);
    void onDlcFileLoadError(const std::string& file, eServerDlcError error);
    void onFileLoadErrorResolved(const std::string& file);

private:
    using Group = sDLCGroupInfo;
    static constexpr const char* balanceGroup = "BALANCE";
    // All that the worker knows of a file.
    struct sQueueEntry {
        File file;
        eDLCFileQueueAction action;
        sDLCFileInfo info; // as it was when queued
        std::string contentFolder;
    };

    // One that stands in where the game has none.
    static ServerCommunicator& server();

    void saveGroupState(const std::string& group, eDLCGroupSavedState state);
    void restoreIncompatibleDLCProgress();
    void calculateDLCInitialLocalStates();
    void calculateDlcGroupLocalStates(const Group& group);
    static void keepFilesOf(const Group& group);

    static bool isGroupLoadedAndProcessed(const Group& group);
    static bool isGroupCurrentlyInWork(const Group& group);
    static bool isGroupNeedsToBeDeleted(const Group& group);
    static bool isGroupChecking(const Group& group);
    static bool isGroupLoaded(const Group& group);
    static bool isGroupLoading(const Group& group);

    void loadAndProcessGroup(const Group& group);
    void processGroup(const Group& group);
    void processAllGroupsDeletion();
    void checkIsGroupReady(const Group& group);
    bool holdsModeBack(const Group& group) const;
    void finalizeProcessedGroups();
    void onAllNeededGroupsLoadedAndProcessed();
    void countBackgroundError();
    void armBackgroundErrors();

    // --- Registering, unpacking and deleting: on a worker, where the device can afford one
    void pushDlcFileToQueue(const File& file, eDLCFileQueueAction action);
    void processDlcFilesQueue();
    int takeArchivePriority(eDLCFileType type);
    // Nothing where it can be used.
    static std::optional<eServerDlcError> addDlcFile(const sQueueEntry& entry);
    static void deleteDlcFile(const sQueueEntry& entry);
    void onDlcFileAdded(const File& file, std::optional<eServerDlcError> error);
    void onDlcFileDeleted(const File& file);
    void onDlcFilesQueueFinishedProcessing();
    void saveDlcUncompressData() const;
    bool isRecordedAsUnpacked(const std::string& file) const;
    static bool isStillUnpacked(const std::string& file);

    bool initialised_ = false, asyncCapable_ = false, filesDeleted_ = false;
    ById<Group> groups_;
    ById<std::string> fileGroups_;
    std::set<std::string> pushedGroups_; // whose downloads were started here, or start when their checks end
    eDLCManagerMode mode_ = eDLCManagerMode::NONE;
    unsigned backgroundErrorCount_ = 0;
    bool backgroundErrorArmed_ = true;
    int storyArchiveCount_ = 0, languageArchiveCount_ = 0;
    engine::ListenerList<DlcGroupsManagerListener> listeners_;

    std::mutex queueLock_; // for the queue and the flag
    std::list<sQueueEntry> queue_;
    bool workerRunning_ = false;
    std::thread worker_;
    engine::Postbox postbox_;
};
