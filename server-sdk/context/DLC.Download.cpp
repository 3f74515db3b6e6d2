#include "server-sdk/context/DLC.h"

#include "server-sdk/Manager.h"
#include "server-sdk/context/DLCFile.h"
#include "server-sdk/context/Server.h"
#include "server-sdk/context/Session.h"
#include "server-sdk/device/Utils.h"

#include <filesystem>
#include <utility>

// How a file gets here: address after address, until one gives what the list promises.
namespace VXN::Context {

using Error = Utils::DownloadListener::Error;
using Unzip = Utils::ZipArchive::Result;

namespace {

// A file from the game server itself has no other address; it may arrive damaged this often.
constexpr size_t ServerAttempts = 3;

const char* NameOf(DLC::Result result) {
    constexpr const char* names[] = {"Success",         "FileNotFound",   "AlreadyDownloading", "EndOfServers",
                                     "ServersNotExist", "NotEnoughSpace", "None",               "Corrupted"};
    return names[static_cast<int>(result)];
}

} // namespace

DLC::Result DLC::Download(Utils::DownloadListener* listener, const std::string& name, bool directDownload) {
    const auto refuse = [&](Result result) {
        LogWarning("DLC::Download('<red>failed</>', '%s', '<red>DLC::Result::%s</>')", name.c_str(), NameOf(result));
        return result;
    };
    DLCFile* file = FindFile(name);
    if (!file) return refuse(Result::FileNotFound);
    const bool isBusy = file->GetState() != DLCFile::State::Idle || downloads_.contains(name);
    if (isBusy) return refuse(Result::AlreadyDownloading);
    if (!directDownload && !file->IsEnoughSpaceOnDevice()) return refuse(Result::NotEnoughSpace);

    auto info = std::make_unique<DownloadInfo>(DownloadInfo{std::make_unique<DLCFile>(*file), listener});
    info->file->SetFailureResult(Result::None);
    const Result result = Transfer(*info, directDownload);
    if (result != Result::Success) return refuse(result);
    file->SetState(DLCFile::State::Downloading);
    downloads_[name] = std::move(info);
    return result;
}

DLC::Result DLC::Transfer(DownloadInfo& info, bool direct) {
    const DLCFile& file = *info.file;
    const Server* server = file.GetServer() ? file.GetServer() : GetSession()->GetServer();
    if (!server || (file.IsCDNEnabled() && baseAddresses_.empty())) return Result::ServersNotExist;
    if (info.attempt >= (file.IsCDNEnabled() ? baseAddresses_.size() : ServerAttempts)) return Result::EndOfServers;

    std::error_code missing;
    info.resumed = std::filesystem::exists(GetUtils()->GetPathToRootFolder() + file.GetDownloadPath(), missing);
    const std::string address = AddressOf(info, *server);
    const std::string destination = '/' + file.GetDownloadPath();
    const bool isKnown = std::in_range<std::uint32_t>(file.GetSize());
    const std::uint32_t size = isKnown ? static_cast<std::uint32_t>(file.GetSize()) : 0;
    info.transfer = direct ? GetUtils()->DownloadFileCurl(this, address, destination, size)
                           : GetUtils()->DownloadFile(this, address, destination, size);
    LogInfo("DLC::Download('<green>%d</>', '<green>%s</>')", info.transfer, address.c_str());
    return Result::Success;
}

std::string DLC::AddressOf(const DownloadInfo& info, const Server& server) const {
    const DLCFile& file = *info.file;
    // The game server's port is for requests only.
    std::string address = file.IsCDNEnabled() ? baseAddresses_[info.attempt] : server.GetAddress();
    const std::string scheme = server.IsSecure() ? "https" : "http";
    if (!address.starts_with(scheme)) address.insert(0, scheme + "://");
    if (!address.ends_with('/')) address += '/';
    if (!server.GetPath().empty()) address += server.GetPath() + '/';
    return address + file.GetPath() + '/' + file.GetName();
}

void DLC::OnRegisterProgress(std::int32_t download, std::int64_t downloaded, std::int64_t total) {
    const std::lock_guard reporting(progressMutex_);
    progress_[download] = {downloaded, total};
}

void DLC::OnUpdate() {
    std::map<std::int32_t, Progress> news;
    {
        const std::lock_guard taking(progressMutex_);
        news.swap(progress_);
    }
    for (const auto& [id, progress] : news) {
        DownloadInfo* info = FindDownload(id);
        if (!info || !info->listener || std::exchange(info->reported, progress.downloaded) == progress.downloaded)
            continue;
        const auto [downloaded, total] = progress;
        LogInfo("DLC::OnProgress('<green>%d</>','<green>%s</>', '<green>%lld</>', '<green>%lld</>', "
                "'<green>%0.2f%%</>')",
                id, info->file->GetName().c_str(), static_cast<long long>(downloaded), static_cast<long long>(total),
                100 * static_cast<double>(downloaded) / static_cast<double>(total));
        info->listener->OnProgress(info->file.get(), downloaded, total);
    }
}

DLC::DownloadInfo* DLC::FindDownload(std::int32_t id) const {
    for (const auto& [name, info] : downloads_)
        if (info->transfer == id) return info.get();
    return nullptr;
}

DLC::DownloadInfo* DLC::EndTransfer(std::int32_t id) const {
    DownloadInfo* info = FindDownload(id);
    if (info) info->transfer = 0;
    return info;
}

// The platform may report before Download has returned, so both wait for the next frame.
void DLC::OnFail(std::int32_t download, Error error) {
    LogInfo("DLC::OnFail('<red>%d</>', '<red>%d</>')", download, static_cast<int>(error));
    RunOnMainThread([this, download, error](Object*) {
        if (DownloadInfo* info = EndTransfer(download)) Failed(*info, error);
    });
}

void DLC::OnFinish(std::int32_t download) {
    LogInfo("DLC::OnFinish('<green>%d</>')", download);
    RunOnMainThread([this, download](Object*) {
        if (DownloadInfo* info = EndTransfer(download)) Finished(*info);
    });
}

// While the file was on its way, another version may have taken its place: then the game waits for that one.
bool DLC::RestartForNewList(DownloadInfo& info) {
    const DLCFile* listed = FindFile(info.file->GetName());
    if (!listed || listed->GetHash() == info.file->GetHash()) return false;
    RemoveDownload(*info.file);
    *info.file = *listed;
    info.attempt = 0;
    const Result result = Transfer(info, false);
    if (result != Result::Success) End(info, result, Error::Unknown);
    return true;
}

// True also when there was none.
bool DLC::RemoveDownload(const DLCFile& file) const {
    std::error_code error;
    std::filesystem::remove(GetUtils()->GetPathToRootFolder() + file.GetDownloadPath(), error);
    return !error;
}

void DLC::Failed(DownloadInfo& info, Error error) {
    if (RestartForNewList(info)) return;
    Result result = Result::EndOfServers;
    if (info.file->IsCDNEnabled() && !info.file->GetServer()) {
        ++info.attempt;
        result = Transfer(info, false);
    }
    if (result == Result::Success) return;
    GetUtils()->UpdateNetworkStatus(false);
    End(info, result, error);
}

void DLC::Finished(DownloadInfo& info) {
    if (RestartForNewList(info)) return;
    if (info.file->GetNoUnzip()) return Verify(info);

    const std::string root = GetUtils()->GetPathToRootFolder(), zip = root + info.file->GetDownloadPath();
    const auto size = static_cast<std::uint64_t>(info.file->GetUnpackedSize());
    archiver_.UnzipFile(this, {zip, root + info.file->GetFolder(), true, size}, // whose names hold the pack's own folders
                        [this, &info](Unzip result) { Unzipped(info, result); });
}

void DLC::Unzipped(DownloadInfo& info, Unzip result) {
    switch (result) {
    case Unzip::Ok:
    case Unzip::RemoveFailed: return Verify(info);
    case Unzip::DiskFull: return End(info, Result::NotEnoughSpace, Error::NoSpace);
    default: return Damaged(info);
    }
}

void DLC::Verify(DownloadInfo& info) {
    if (info.file->GetHash().empty()) return End(info, Result::Success);
    ComputeHash(*info.file, [this, &info](const std::string& hash) {
        if (RestartForNewList(info)) return;
        if (hash == info.file->GetHash()) return End(info, Result::Success);
        Damaged(info);
    });
}

void DLC::Damaged(DownloadInfo& info) {
    std::error_code ignored;
    std::filesystem::remove(GetUtils()->GetPathToRootFolder() + info.file->GetFilePath(), ignored);
    // A part of an older version spoils the rest. Then the address gets a chance to send all of it.
    if (!RemoveDownload(*info.file) || !info.resumed) ++info.attempt;
    if (Transfer(info, false) != Result::Success) End(info, Result::Corrupted, Error::Unknown);
}

void DLC::End(DownloadInfo& info, Result result, Error error) {
    const auto ended = downloads_.extract(info.file->GetName());
    DLCFile* file = FindFile(info.file->GetName());
    if (!file) file = info.file.get(); // no longer in the list
    file->SetState(DLCFile::State::Idle);
    if (!info.listener) return;
    if (result == Result::Success) return info.listener->OnFinish(file);
    file->SetFailureResult(result);
    info.listener->OnFail(file, error);
}

bool DLC::Check(const std::string& name) const {
    const DLCFile* file = FindFile(name);
    if (!file) {
        LogWarning("DLC::Check('<green>%s</>', '<red>File not found</>')", name.c_str());
        return false;
    }
    if (file->GetHash().empty()) {
        LogTrace("DLC::Check('<green>%s</>', '<yellow>File static</>')", name.c_str());
        return true;
    }
    const std::string hash = GetUtils()->GetFileHash(file->GetFilePath());
    LogInfo("DLC::Check('<green>%s</>', '<green>%s</>', '<green>%s</>')", name.c_str(),
            hash.empty() ? "empty" : hash.c_str(), file->GetHash().c_str());
    return hash == file->GetHash();
}

void DLC::CheckAsync(const std::string& name, CheckCallback callback) {
    DLCFile* file = FindFile(name);
    if (!file) {
        LogWarning("DLC::CheckAsync('<green>%s</>', '<red>File not found</>')", name.c_str());
        return callback(nullptr, false);
    }
    if (file->GetHash().empty()) {
        LogTrace("DLC::CheckAsync('<green>%s</>', '<yellow>File static</>')", name.c_str());
        return callback(file, true);
    }
    ComputeHash(*file, [=, this, expected = file->GetHash()](const std::string& hash) {
        DLCFile* now = FindFile(name);
        if (!now)
            LogWarning("DLC::CheckAsync('<green>%s</>', '<red>File not found after check async</>')", name.c_str());
        callback(now, now && hash == expected);
    });
}

void DLC::ComputeHash(const DLCFile& file, std::function<void(const std::string&)> callback) {
    const std::string path = file.GetFilePath();
    LogInfo("DLC::CheckAsync('started', '<green>%s</>')", file.GetName().c_str());
    GetUtils()->GetFileHashAsync(path, [=, this, expected = file.GetHash(),
                                        callback = std::move(callback)](const std::string& hash) {
        LogInfo("DLC::CheckAsync('done', '<green>%s</>', '<green>%s</>', '<green>%s</>')", path.c_str(),
                hash.empty() ? "empty" : hash.c_str(), expected.c_str());
        RunOnMainThread([=](Object*) { callback(hash); });
    });
}

} // namespace VXN::Context
