// What the progress, the device and the server's list say of groups and their files.
#include "Classes/Resources/Packs/DlcGroupsManager.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/Packs/PackArchive.h"
#include "Classes/Server/ServerCommunicator.h"
#include "Classes/Story/StoryLine.h"

#include <algorithm>
#include <ranges>

namespace {

template <class Test> bool anyFileOf(const DlcGroupsManager::sDLCGroupInfo& group, Test&& test) {
    return std::ranges::any_of(group.files, [&](const auto& entry) { return test(*entry.second); });
}

} // namespace

ServerCommunicator& DlcGroupsManager::server() {
    static ServerCommunicator none;
    ServerCommunicator* communicator = GameDirector::getInstance().getServerCommunicator();
    return communicator ? *communicator : none;
}

void DlcGroupsManager::init() {
    if (initialised_) return;
    asyncCapable_ = GameDirector::checkDeviceAsyncCapability();
    restoreIncompatibleDLCProgress();
    calculateDLCInitialLocalStates();
    initialised_ = true;
}

// --- The progress

eDLCGroupSavedState DlcGroupsManager::getGroupSavedState(const std::string& group) const {
    const int state = PlayerProfile::getInstance().getIntFromTag("DLC", group, DGS_NONE);
    return state >= DGS_NONE && state <= DGS_OBSOLETE ? static_cast<eDLCGroupSavedState>(state) : DGS_NONE;
}

void DlcGroupsManager::saveGroupState(const std::string& group, eDLCGroupSavedState state) {
    PlayerProfile::getInstance().setIntToTag("DLC", group, state);
    const Group* known = findById(groups_, group);
    if (known && (state == DGS_REQUIRED || state == DGS_BACKGROUND)) keepFilesOf(*known);
}

void DlcGroupsManager::resetProgress() {
    for (const auto& [name, group] : groups_)
        if (name != balanceGroup) saveGroupState(name, DGS_NONE);
}

void DlcGroupsManager::pushDLCGroupForBackgroundDownload(const std::string& group) {
    if (asyncCapable_ && groups_.contains(group)) saveDLCGroupAsBackground(group);
}

void DlcGroupsManager::saveAllNotReusableGroupsAsObsolete() {
    for (const auto& [name, group] : groups_) {
        if (group.reuseType != eDLCGroupReuseType::NOT_REUSABLE) continue;
        saveDLCGroupAsObsolete(name);
        for (const File& file : group.files | std::views::values)
            if (asyncCapable_ && file->state != eDLCFileState::NOT_LOADED) file->state = eDLCFileState::TO_DELETE;
    }
}

// Versions that knew no packs left no word of them: the player's chapter says what is needed.
void DlcGroupsManager::restoreIncompatibleDLCProgress() {
    const PlayerProfile& profile = PlayerProfile::getInstance();
    if (!profile.isNeedToRestoreIncompatibleProgress()) return;
    saveDLCGroupAsRequired(balanceGroup);

    std::string chapter = profile.getCurrentChapterID();
    if (chapter == "CH1" && StoryLine::getInstance().isPointReached("DLG_CH1_D2@END")) chapter = "CH2";
    if (chapter == "CH12") chapter = "CH13";
    const sStoryJumpInfo* jump = DataManager::getInstance().getStoryJumpInfo(chapter);
    if (!jump) return;
    for (const std::string& group : jump->requiredGroups) saveDLCGroupAsRequired(group);
    for (const std::string& group : jump->backgroundGroups) saveDLCGroupAsBackground(group);
    for (const std::string& group : jump->obsoleteGroups) saveDLCGroupAsObsolete(group);
}

// --- The device

// What was unpacked may have been deleted since, by the player or by the phone.
bool DlcGroupsManager::isStillUnpacked(const std::string& file) {
    return PackArchive::isUncompressed(server().getDlcFileFullPath(file), server().getDlcDirectoryPath());
}

void DlcGroupsManager::calculateDLCInitialLocalStates() {
    for (const Group& group : groups_ | std::views::values) calculateDlcGroupLocalStates(group);
}

void DlcGroupsManager::calculateDlcGroupLocalStates(const Group& group) {
    for (const auto& [name, file] : group.files) {
        if (!server().isDlcFileExist(name)) continue;
        if (!server().isDlcFileLoaded(name)) file->state = eDLCFileState::NOT_LOADED;
        else if (asyncCapable_ && isDLCGroupObsolete(group.name)) file->state = eDLCFileState::TO_DELETE;
        else if (file->type == DFT_LOADED_ARCHIVE_FOR_UNPACK && isRecordedAsUnpacked(name) && isStillUnpacked(name)) file->state = eDLCFileState::PROCESSED;
        else file->state = eDLCFileState::LOADED;
    }
}

// The group is wanted after all: what was to go, or arrived while it was obsolete, is used.
void DlcGroupsManager::keepFilesOf(const Group& group) {
    for (const auto& [name, file] : group.files) {
        const bool here = server().isDlcFileExist(name) && server().isDlcFileLoaded(name);
        if (file->state == eDLCFileState::TO_DELETE) file->state = here ? eDLCFileState::LOADED : eDLCFileState::NOT_LOADED;
        if (here && file->state == eDLCFileState::LOADING) file->state = eDLCFileState::LOADED;
    }
}

// --- Of one group

bool DlcGroupsManager::isGroupChecking(const Group& group) {
    return anyFileOf(group, [](const sDLCFileInfo& file) { return server().isDlcFileChecking(file.name); });
}

bool DlcGroupsManager::isGroupLoading(const Group& group) {
    return anyFileOf(group, [](const sDLCFileInfo& file) { return server().isDlcFileLoading(file.name); });
}

bool DlcGroupsManager::isGroupLoaded(const Group& group) {
    return !anyFileOf(group, [](const sDLCFileInfo& file) { return server().isDlcFileExist(file.name) && !server().isDlcFileLoaded(file.name); });
}

bool DlcGroupsManager::isGroupLoadedAndProcessed(const Group& group) {
    return !isGroupChecking(group) && !anyFileOf(group, [](const sDLCFileInfo& file) { return file.state != eDLCFileState::PROCESSED; });
}

bool DlcGroupsManager::isGroupCurrentlyInWork(const Group& group) {
    using enum eDLCFileState;
    return isGroupChecking(group) ||
           anyFileOf(group, [](const sDLCFileInfo& file) { return file.state == LOADING || file.state == QUEUED_FOR_ADD || file.state == QUEUED_FOR_DELETE; });
}

bool DlcGroupsManager::isGroupNeedsToBeDeleted(const Group& group) {
    return anyFileOf(group, [](const sDLCFileInfo& file) { return file.state == eDLCFileState::TO_DELETE; });
}

bool DlcGroupsManager::isDLCGroupReady(const std::string& group) const {
    const Group* known = findById(groups_, group);
    return !known || isGroupLoadedAndProcessed(*known);
}

bool DlcGroupsManager::isDLCGroupChecking(const std::string& group) const {
    const Group* known = findById(groups_, group);
    return !known || isGroupChecking(*known);
}

// --- Of all

bool DlcGroupsManager::isPlayerRequiredGroupsLoadedAndProcessed() const {
    return std::ranges::all_of(groups_ | std::views::values,
                               [this](const Group& group) { return !isDLCGroupRequired(group.name) || isGroupLoadedAndProcessed(group); });
}

bool DlcGroupsManager::isExistCheckingGroups() const {
    return std::ranges::any_of(groups_ | std::views::values,
                               [](const Group& group) { return isGroupChecking(group) && (isGroupLoaded(group) || isGroupLoading(group)); });
}

bool DlcGroupsManager::isExistLoadingGroups() const {
    return std::ranges::any_of(groups_ | std::views::values, isGroupLoading);
}

bool DlcGroupsManager::isAnyGroupIsInWork() const {
    return std::ranges::any_of(groups_ | std::views::values, isGroupCurrentlyInWork);
}

bool DlcGroupsManager::isAnyGroupNeedsToBeDeleted() const {
    return std::ranges::any_of(groups_ | std::views::values, isGroupNeedsToBeDeleted);
}

bool DlcGroupsManager::isAnyFileQueuedForDelete() const {
    return std::ranges::any_of(groups_ | std::views::values, [](const Group& group) {
        return anyFileOf(group, [](const sDLCFileInfo& file) { return file.state == eDLCFileState::QUEUED_FOR_DELETE; });
    });
}

// --- Sizes and records

DlcGroupsManager::Sizes DlcGroupsManager::getDlcGroupFilesTotalAndCurrentSize(const sDLCGroupInfo& group) const {
    Sizes sum;
    for (const std::string& name : group.files | std::views::keys) {
        const auto [downloaded, total] = server().getDlcFileTotalAndCurrentSize(name);
        sum = {sum.first + downloaded, sum.second + total};
    }
    return sum;
}

DlcGroupsManager::Sizes DlcGroupsManager::getDlcGroupFilesTotalAndCurrentSize(const std::string& group) const {
    const Group* known = findById(groups_, group);
    return known ? getDlcGroupFilesTotalAndCurrentSize(*known) : Sizes();
}

DlcGroupsManager::Sizes DlcGroupsManager::getDlcPushedGroupsFilesTotalAndCurrentSize() const {
    Sizes sum;
    for (const std::string& group : pushedGroups_) {
        const auto [downloaded, total] = getDlcGroupFilesTotalAndCurrentSize(group);
        sum = {sum.first + downloaded, sum.second + total};
    }
    return sum;
}

const DlcGroupsManager::sDLCGroupInfo* DlcGroupsManager::getDLCGroupInfoByFileName(const std::string& file) const {
    const std::string* group = findById(fileGroups_, file);
    return group ? findById(groups_, *group) : nullptr;
}

DlcGroupsManager::File DlcGroupsManager::getFileInfo(const std::string& file) const {
    const Group* group = getDLCGroupInfoByFileName(file);
    const File* info = group ? findById(group->files, file) : nullptr;
    return info ? *info : nullptr;
}

eDLCFileType DlcGroupsManager::getFileTypeByFileName(const std::string& file) const {
    const File info = getFileInfo(file);
    return info ? info->type : DFT_NONE;
}
