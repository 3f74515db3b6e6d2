#pragma once

#include "server-sdk/context/DLC.h"

#include <cstdint>
#include <string>

namespace VXN::Context {

// One content pack. Packs in the server's list are replaced with it: keep their names rather than pointers.
class DLCFile {
public:
    enum class State { Idle = 0, Downloading = 1, RemovePending = 2 };

    explicit DLCFile(DLC* owner) : owner_(owner) {}
    DLCFile(DLC* owner, std::string name, std::string path);
    // What is missing in the list's entry, or makes no sense, keeps its default.
    static DLCFile FromList(DLC* owner, const std::string& name, const Json& entry);

    const std::string& GetName() const { return name_; }
    const std::string& GetPath() const { return path_; } // on the server
    const std::string& GetLocalPath() const { return localPath_; }
    const std::string& GetHash() const { return hash_; } // of the unpacked file; empty if there is nothing to check
    std::int64_t GetSize() const { return size_; }
    std::int64_t GetUnpackedSize() const { return unpackedSize_; }
    bool IsCDNEnabled() const { return cdnEnabled_; }
    bool IsStatic() const { return static_; }
    bool GetNoUnzip() const { return noUnzip_; }
    bool IsManagedByDlc() const { return managedByDlc_; }
    Server* GetServer() const { return server_; } // null for the session's
    State GetState() const { return state_; }
    DLC::Result GetFailureResult() const { return failureResult_; }

    void SetHash(const std::string& hash) { hash_ = hash; }
    void SetLocalPath(const std::string& path) { localPath_ = path; }
    void SetStatic(bool isStatic) { static_ = isStatic; }
    void SetNoUnzip(bool noUnzip) { noUnzip_ = noUnzip; }
    void SetManagedByDlc(bool managed) { managedByDlc_ = managed; }
    void SetServer(Server* server) { server_ = server; }
    void SetState(State state) { state_ = state; }
    void SetFailureResult(DLC::Result result) { failureResult_ = result; }

    // Below the root folder: what is downloaded, and what is left of it in the end.
    std::string GetFolder() const;
    std::string GetDownloadPath() const;
    std::string GetFilePath() const;
    bool IsEnoughSpaceOnDevice() const;

    bool Check() const { return owner_->Check(name_); }
    void CheckAsync(DLC::CheckCallback callback) { owner_->CheckAsync(name_, std::move(callback)); }
    DLC::Result Download(Utils::DownloadListener* listener, bool directDownload = false) {
        return owner_->Download(listener, name_, directDownload);
    }

private:
    DLC* owner_;
    std::string name_, path_, hash_, localPath_;
    std::int64_t size_ = 0, unpackedSize_ = 0;
    bool cdnEnabled_ = true;
    bool static_ = false;
    bool noUnzip_ = false;
    bool managedByDlc_ = true;
    Server* server_ = nullptr;
    State state_ = State::Idle;
    DLC::Result failureResult_ = DLC::Result::None;
};

} // namespace VXN::Context
