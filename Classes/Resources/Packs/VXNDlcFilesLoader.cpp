/*
 * Keeps a record for each content file that is listed or asked for, with the state of its check
 * beside the state of its download, and moves both on as the SDK reports. initWithDlc starts the
 * check of the listed files; a valid one counts as loaded, and an invalid one is downloaded if
 * loadFile has asked for it. Results of checks, finishes and failures pass through postbox_ before
 * they touch the records. A failure marks the record and arms a timer, after which restoreLoad
 * downloads the failed files again.
 */
#include "Classes/Resources/Packs/VXNDlcFilesLoader.h"

#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "engine/files/Files.h"
#include "server-sdk/Manager.h"
#include "server-sdk/context/DLCFile.h"
#include "server-sdk/modules/DLC.h"

namespace {

constexpr const char* retryTick = "DLC_FILES_LOAD_RESTORE";
constexpr double retryPause = 15;

// Success and AlreadyDownloading don't get here, as download() returns on them first.
eServerDlcError getDlcError(VXN::Context::DLC::Result result) {
    using Result = VXN::Context::DLC::Result;
    switch (result) {
    case Result::FileNotFound: return SDE_NOT_IN_LIST;
    case Result::EndOfServers: return SDE_ALL_SERVERS_TRIED;
    case Result::ServersNotExist: return SDE_NO_SERVERS;
    case Result::NotEnoughSpace: return SDE_NO_SPACE;
    default: return SDE_OTHER;
    }
}

eServerDlcError getDlcError(VXN::Utils::DownloadListener::Error error) {
    using Error = VXN::Utils::DownloadListener::Error;
    switch (error) {
    case Error::NoSpace: return SDE_NO_SPACE;
    case Error::NoInternetConnection: return SDE_NO_CONNECTION;
    case Error::Timeout: return SDE_TIME_OUT;
    case Error::CannotConnect: return SDE_COULD_NOT_CONNECT;
    case Error::UnresolvedHost: return SDE_HOST_NOT_FOUND;
    default: return SDE_OTHER;
    }
}

} // namespace

void VXNDlcFilesLoader::initWithVXNObject(VXN::Object* sdk) {
    sdk_ = sdk;
    if (!sdk_ || !sdk_->GetManager()) return;
    sdk_->GetManager()->FindModule<VXN::Modules::DLC>()->GetOnDLCUpToDateDispatcher().Register([this](VXN::Context::DLC*) { initWithDlc(); });
}

void VXNDlcFilesLoader::OnDLCUpdate(bool fromCache) {
    // A cached list may be out of date, so the checks wait for the server's.
    if (!fromCache) initWithDlc();
}

void VXNDlcFilesLoader::initWithDlc() {
    // Both the dispatcher and OnDLCUpdate lead here, and a second run would check all files again
    // and announce the start twice.
    if (std::exchange(inited_, true)) return;
    checkExistingDlcFiles();
    if (listener_) listener_->onDlcFilesLoaderInited();
}

VXN::Context::DLC* VXNDlcFilesLoader::content() const {
    return sdk_ ? sdk_->GetDLC() : nullptr;
}

// --- Questions

bool VXNDlcFilesLoader::isFileChecking(const std::string& name) const {
    const sFileRecord* file = findById(files_, name);
    return file && file->checkState == Check::Running;
}

// Both states count: while a loaded file is checked anew its loadState stays Loaded, but it isn't
// Valid and so answers false until the check ends.
bool VXNDlcFilesLoader::isFileLoaded(const std::string& name) const {
    const sFileRecord* file = findById(files_, name);
    return file && file->checkState == Check::Valid && file->loadState == Load::Loaded;
}

bool VXNDlcFilesLoader::isFileLoading(const std::string& name) const {
    const sFileRecord* file = findById(files_, name);
    return file && file->checkState == Check::Invalid && file->loadState == Load::Running;
}

std::pair<int64_t, int64_t> VXNDlcFilesLoader::getDlcFileTotalAndCurrentSize(const std::string& name) const {
    const sFileRecord* file = findById(files_, name);
    if (!file) return {0, 0};
    // A file that was found on the device has nothing in downloaded, so the total stands in for
    // it: one of 500 bytes gives {500, 500}, not {0, 500}.
    return {file->loadState == Load::Loaded ? file->total : file->downloaded, file->total};
}

std::string VXNDlcFilesLoader::getDlcDirectoryPath() const {
    return content() ? content()->GetFilesPath() : std::string();
}

std::string VXNDlcFilesLoader::getDlcFileFullPath(const std::string& name) const {
    // A name without ".zip" stays whole, because find then gives npos and substr takes everything.
    return isFileExist(name) ? getDlcDirectoryPath() + name.substr(0, name.find(".zip")) : std::string();
}

// --- What the device has

void VXNDlcFilesLoader::checkExistingDlcFiles() {
    if (!content()) return;
    for (const auto& [name, listed] : content()->GetFiles()) {
        pendingChecks_.insert(name);
        sFileRecord& file = files_[name];
        file.total = listed->GetSize();
        file.checkState = Check::Running;
        content()->CheckAsync(name, [this, name](VXN::Context::DLCFile*, bool valid) {
            postbox_.post([this, name, valid] { onDlcFileCheckFinishSync(name, valid); });
        });
    }
}

void VXNDlcFilesLoader::onDlcFileCheckFinishSync(const std::string& name, bool valid) {
    sFileRecord& file = files_[name];
    // A download may have finished, or rejectFile may have run, while the check was under way.
    // They set the state themselves, and the late result must not overwrite it; the name still
    // leaves pendingChecks_ below.
    if (file.checkState == Check::Running) {
        file.checkState = valid ? Check::Valid : Check::Invalid;
        // If loadFile was called during the check, it only set requested; an invalid result now
        // turns the state to Running and the download starts below. Without a request the state
        // becomes NotLoaded, and nothing is fetched.
        file.loadState = valid ? Load::Loaded : file.requested ? Load::Running : Load::NotLoaded;
        const bool wanted = file.loadState == Load::Running;
        // The states are already set here, so a listener that asks isFileLoaded or isFileLoading
        // gets the new answer.
        if (listener_ && (valid || wanted)) listener_->onFileCheckingFinish(name);
        if (listener_ && valid) listener_->onFileLoaded(name, getDlcFileFullPath(name));
        if (wanted) download(name);
    }
    // erase gives 1 only for a name still awaited, so a repeated result can't announce the end
    // twice. Of two files, the first result leaves one name and stays silent, and the second
    // empties the set and tells the listener.
    if (pendingChecks_.erase(name) && pendingChecks_.empty() && listener_) listener_->onAllFilesChecked();
}

void VXNDlcFilesLoader::notifyFileStartsDeleting(const std::string& name) {
    sFileRecord* file = findById(files_, name);
    if (!file) return;
    // loadFile ignores a file that is still marked as requested, so the mark has to go for a later
    // request to count.
    file->requested = false;
    file->downloaded = 0;
    // It may be needed again before everything is checked anew.
    if (file->checkState != Check::Valid) return;
    // Invalid together with NotLoaded is what loadFile needs to start a download.
    file->checkState = Check::Invalid;
    file->loadState = Load::NotLoaded;
}

void VXNDlcFilesLoader::rejectFile(const std::string& name, eServerDlcError error) {
    sFileRecord* file = findById(files_, name);
    if (!file) return;
    // With SDE_NO_SPACE the file stays on the device and Valid, so the retry meets it in
    // download() and reports it as loaded again without fetching it. Any other error removes it
    // and resets the record to Invalid, so the retry fetches it anew; the total is kept for those
    // who ask for sizes.
    if (error != SDE_NO_SPACE) {
        engine::Files::get().remove(getDlcFileFullPath(name));
        *file = {.checkState = Check::Invalid, .requested = true, .total = file->total};
    }
    onFailSync(name, error);
}

// --- Downloads

void VXNDlcFilesLoader::loadFile(const std::string& name) {
    sFileRecord& file = files_[name];
    // Asking twice changes nothing; a failed download is left to restoreLoad.
    if (std::exchange(file.requested, true)) return;
    // What the list lacks fails like any download, so that the player isn't left waiting.
    if (inited_ && file.checkState == Check::Never) file.checkState = Check::Invalid;
    // Before the list is in, or while the check runs, the request is only noted, and
    // onDlcFileCheckFinishSync starts the download if the check ends invalid.
    if (file.checkState == Check::Invalid && file.loadState == Load::NotLoaded) download(name);
}

// Answers whether the file is on its way. On false the failure has already gone through
// onFailSync, so the caller needn't report it.
bool VXNDlcFilesLoader::download(const std::string& name) {
    using Result = VXN::Context::DLC::Result;
    sFileRecord& file = files_[name];
    file.loadState = Load::Running;
    if (file.checkState == Check::Valid) { // it is here, and waits for space
        postbox_.post([this, name] { OnFinishSync(name); });
        return true;
    }
    // Without content the file fails with SDE_NO_SERVERS and is tried again later like other
    // failed ones.
    const Result result = content() ? content()->Download(this, name) : Result::ServersNotExist;
    if (result == Result::Success || result == Result::AlreadyDownloading) return true;
    onFailSync(name, getDlcError(result));
    return false;
}

void VXNDlcFilesLoader::OnProgress(VXN::Context::DLCFile* listed, std::int64_t downloaded, std::int64_t total) {
    sFileRecord* file = findById(files_, listed->GetName());
    if (!file) return;
    file->downloaded = downloaded;
    if (listener_) listener_->onFileLoadProgress(listed->GetName(), downloaded, total);
}

void VXNDlcFilesLoader::OnFinish(VXN::Context::DLCFile* listed) {
    // Only the name travels with the posted call, which finds the record again by it.
    postbox_.post([this, name = listed->GetName()] { OnFinishSync(name); });
}

void VXNDlcFilesLoader::OnFinishSync(const std::string& name) {
    sFileRecord* file = findById(files_, name);
    // The record may have changed since the call was posted: if notifyFileStartsDeleting came in
    // between for a file that waited for space, its state is NotLoaded, and it must not be
    // reported as loaded.
    if (!file || file->loadState != Load::Running) return;
    file->loadState = Load::Loaded;
    file->checkState = Check::Valid;
    if (listener_) listener_->onFileLoaded(name, getDlcFileFullPath(name));
}

void VXNDlcFilesLoader::OnFail(VXN::Context::DLCFile* listed, Error error) {
    postbox_.post([this, name = listed->GetName(), error] { onFailSync(name, getDlcError(error)); });
}

void VXNDlcFilesLoader::onFailSync(const std::string& name, eServerDlcError error) {
    // restoreLoad picks the files to try again by this state.
    files_[name].loadState = Load::Failed;
    startRestoreLoad();
    if (listener_) listener_->onFileLoadError(name, error);
}

// --- Trying again

void VXNDlcFilesLoader::startRestoreLoad() {
    engine::Stage::get().scheduler().schedule(this, retryTick, [this](float) { restoreLoad(); }, {.times = 1, .delay = retryPause});
}

void VXNDlcFilesLoader::stopRestoreLoad() {
    // The destructor calls this too, and the stage may be gone by then.
    if (engine::Stage::exists()) engine::Stage::get().scheduler().unschedule(this, retryTick);
}

void VXNDlcFilesLoader::restoreLoad() {
    // restoreLoadForced and onSessionSeccess come here ahead of the timer, whose waiting tick
    // would then be one attempt too many.
    stopRestoreLoad();
    // A refusal arms no new timer, so the failed files wait for the next call of startRestoreLoad,
    // restoreLoadForced or onSessionSeccess.
    if (!DlcGroupsManager::getInstance().canRestoreFilesDownload()) return;
    // A download that fails at once goes back to Failed through onFailSync, which arms the timer
    // again; its false answer keeps the listener from hearing that the error is over.
    for (const auto& [name, file] : files_)
        if (file.loadState == Load::Failed && download(name) && listener_) listener_->onFileLoadErrorResolved(name);
}
