#pragma once

#include "Classes/Data/ById.h"
#include "Classes/Server/ServerTypes.h"
#include "engine/scene/Postbox.h"
#include "server-sdk/network/DownloadListener.h"

#include <cstdint>
#include <set>
#include <string>
#include <utility>

namespace VXN {
class Object;
}
namespace VXN::Context {
class DLC;
}

class VXNDlcFilesLoaderListener {
public:
    virtual ~VXNDlcFilesLoaderListener() = default;

    virtual void onDlcFilesLoaderInited() = 0;
    // Not for a missing file that nobody has asked for.
    virtual void onFileCheckingFinish(const std::string& file) = 0;
    virtual void onAllFilesChecked() = 0;
    // It was there, or has arrived.
    virtual void onFileLoaded(const std::string& file, const std::string& fullPath) = 0;
    virtual void onFileLoadProgress(const std::string& file, int64_t downloaded, int64_t total) = 0;
    virtual void onFileLoadError(const std::string& file, eServerDlcError error) = 0;
    virtual void onFileLoadErrorResolved(const std::string& file) = 0;
};

// Compares the server's list of content files with what the device has, downloads what is asked for and missing,
// and tries again after a while where that fails.
class VXNDlcFilesLoader : private VXN::Utils::DownloadListener {
public:
    ~VXNDlcFilesLoader() override { stopRestoreLoad(); }

    void initWithVXNObject(VXN::Object* sdk);
    void setVXNDlcFilesLoaderListener(VXNDlcFilesLoaderListener* listener) { listener_ = listener; }

    // The list is known to be the server's newest; only the first call counts.
    void initWithDlc();
    void OnDLCUpdate(bool fromCache);
    bool isInited() const { return inited_; }

    // In the list, or asked for.
    bool isFileExist(const std::string& name) const { return files_.contains(name); }
    bool isFileChecking(const std::string& name) const;
    bool isFileLoaded(const std::string& name) const;
    bool isFileLoading(const std::string& name) const;
    // Downloaded, total; in bytes.
    std::pair<int64_t, int64_t> getDlcFileTotalAndCurrentSize(const std::string& name) const;
    std::string getDlcDirectoryPath() const;
    // "x.zip" arrives as "x".
    std::string getDlcFileFullPath(const std::string& name) const;

    void loadFile(const std::string& name);
    void notifyFileStartsDeleting(const std::string& name);
    // A file that arrived can't be used, which counts as a download that failed. It is removed, unless only space is missing to unpack it.
    void rejectFile(const std::string& name, eServerDlcError error);
    void forceCheckExistingDlcFiles() { checkExistingDlcFiles(); }
    void restoreLoadForced() { restoreLoad(); }
    void onSessionSeccess() { restoreLoad(); }
    void startRestoreLoad();
    void stopRestoreLoad();

private:
    enum class Check { Never, Running, Valid, Invalid };
    enum class Load { NotLoaded, Running, Failed, Loaded };
    struct sFileRecord {
        Check checkState = Check::Never;
        Load loadState = Load::NotLoaded;
        bool requested = false;
        int64_t downloaded = 0, total = 0;
    };

    void OnFail(VXN::Context::DLCFile* file, Error error) override;
    void OnProgress(VXN::Context::DLCFile* file, std::int64_t downloaded, std::int64_t total) override;
    void OnFinish(VXN::Context::DLCFile* file) override;

    VXN::Context::DLC* content() const;
    void checkExistingDlcFiles();
    void onDlcFileCheckFinishSync(const std::string& name, bool valid);
    void OnFinishSync(const std::string& name);
    void onFailSync(const std::string& name, eServerDlcError error);
    bool download(const std::string& name);
    void restoreLoad();

    bool inited_ = false;
    VXN::Object* sdk_ = nullptr;
    ById<sFileRecord> files_;
    std::set<std::string> pendingChecks_;
    VXNDlcFilesLoaderListener* listener_ = nullptr;
    engine::Postbox postbox_;
};
