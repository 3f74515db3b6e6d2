#pragma once

#include "server-sdk/Json.h"
#include "server-sdk/Object.h"
#include "server-sdk/formats/ZipArchiver.h"
#include "server-sdk/network/DownloadListener.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace VXN::Context {

class DLCFile;
class Server;

// The content packs that the server offers: what there is, and bringing it here.
class DLC : public Object, public Utils::DownloadListenerI {
public:
    enum class Result {
        Success = 0,
        FileNotFound = 1,
        AlreadyDownloading = 2,
        EndOfServers = 3,
        ServersNotExist = 4,
        NotEnoughSpace = 5,
        None = 6,
        Corrupted = 7, // arrived, but is not what the list promises
    };
    using Files = std::map<std::string, std::unique_ptr<DLCFile>>;
    using CheckCallback = std::function<void(DLCFile*, bool matches)>;

    DLC();
    ~DLC() override;

    // Takes the list of an earlier run, until the server sends a newer one.
    void Init();
    // A list that makes no sense changes nothing.
    bool ParseDLC(const Json& list, bool fromCache);

    const Files& GetFiles() const { return files_; }
    DLCFile* FindFile(const std::string& name) const;
    const std::string& GetContentIdentifier() const { return contentIdentifier_; }
    std::string GetFilesPath() const;

    // Files besides the server's list; they stay when a new one comes.
    bool AddStaticFile(std::unique_ptr<DLCFile> file); // false if there is one of that name
    void SetStaticFile(std::unique_ptr<DLCFile> file);
    void RemoveStaticFile(const std::string& name);
    void CleanupRemovePendingFiles();

    // The file arrives unpacked and checked, or the listener hears why not; it must live until then.
    // A direct download is done by the SDK itself, and doesn't ask for space.
    Result Download(Utils::DownloadListener* listener, const std::string& name, bool directDownload = false);
    // Whether the unpacked file is the one in the list.
    bool Check(const std::string& name) const;
    // Answers on the main thread; at once where there is nothing to compare.
    void CheckAsync(const std::string& name, CheckCallback callback);

    // From whoever transfers a file, on any thread.
    void OnRegisterProgress(std::int32_t download, std::int64_t downloaded, std::int64_t total);
    void OnFail(std::int32_t download, Utils::DownloadListener::Error error) override;
    void OnFinish(std::int32_t download) override;

private:
    // A file on its way: transferred, perhaps from several addresses, unpacked and checked.
    struct DownloadInfo {
        std::unique_ptr<DLCFile> file; // as it was listed when the transfer began
        Utils::DownloadListener* listener;
        size_t attempt = 0;
        std::int32_t transfer = 0; // its number; 0 once it has ended
        bool resumed = false;      // it went on from a part that was there
        std::int64_t reported = 0;
    };
    struct Progress {
        std::int64_t downloaded = 0, total = 0;
    };

    void OnUpdate();
    DownloadInfo* FindDownload(std::int32_t id) const;
    DownloadInfo* EndTransfer(std::int32_t id) const;
    Result Transfer(DownloadInfo& info, bool direct);
    std::string AddressOf(const DownloadInfo& info, const Server& server) const;
    bool RestartForNewList(DownloadInfo& info);
    bool RemoveDownload(const DLCFile& file) const;
    void Failed(DownloadInfo& info, Utils::DownloadListener::Error error);
    void Finished(DownloadInfo& info);
    void Unzipped(DownloadInfo& info, Utils::ZipArchive::Result result);
    void Verify(DownloadInfo& info);
    void Damaged(DownloadInfo& info);
    void End(DownloadInfo& info, Result result, Utils::DownloadListener::Error error = {});
    void ComputeHash(const DLCFile& file, std::function<void(const std::string& hash)> callback);

    Files files_;
    std::vector<std::string> baseAddresses_;
    std::string contentIdentifier_;
    std::map<std::string, std::unique_ptr<DownloadInfo>> downloads_; // by the file's name, until it is checked
    std::map<std::int32_t, Progress> progress_;                      // news since the last frame
    std::mutex progressMutex_;
    Utils::ZipArchiver archiver_;
};

} // namespace VXN::Context
