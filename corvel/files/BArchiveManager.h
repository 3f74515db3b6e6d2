#pragma once

#include "corvel/files/BArchiveFile.h"
#include "engine/files/FileHook.h"

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <string>

enum eArchiveType { AT_ZIP = 0 };

// Serves the game's files from the open archives, those with the lowest priority number first.
class BArchiveManager : public engine::FileHook {
public:
    // Null for kinds there are none of.
    std::unique_ptr<BArchiveFile> createArchiveFile(eArchiveType type) const;
    // An archive that opens takes the place of the one that had its priority.
    bool addArchive(const std::string& path, eArchiveType type, uint32_t priority, const std::string& password);
    // Takes the index from a file that saveLoadedArchivesCache wrote for this very archive.
    bool addArchiveWithCache(const std::string& path, const std::string& cachePath, eArchiveType type, uint32_t priority, const std::string& password);
    void delArchive(uint32_t priority);
    void saveLoadedArchivesCache(const std::string& folder, const std::string& suffix);
    bool isArchiveExists(const std::string& name) const;

    // The first archive that has the folder tells of what lies in it, or each one does. The callback may use the manager.
    bool enumerateFolder(const std::string& folder, const BArchiveFile::EnumerateCallback& callback, void* userData = nullptr);
    bool enumerateFolderInAllArchiveFiles(const std::string& folder, const BArchiveFile::EnumerateCallback& callback, void* userData = nullptr);

    std::string getData(const std::string& name, bool terminated) override;
    std::string getDataSafe(const std::string& name, bool terminated) override;
    std::string getFileData(const std::string& name, const std::string& mode, size_t& size) override;
    std::string fullPathForFilename(const std::string& name) override;
    bool isFileExist(const std::string& name) override;
    bool isDirectoryExist(const std::string& name) override;
    size_t getFileSize(const std::string& name) override;

private:
    using Archives = std::map<uint32_t, std::shared_ptr<BArchiveFile>>;

    void install(std::unique_ptr<BArchiveFile> archive, const std::string& path, uint32_t priority);
    Archives archives() const;

    mutable std::recursive_mutex lock_;
    Archives archives_;
};
