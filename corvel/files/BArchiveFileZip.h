#pragma once

#include "corvel/files/BArchiveFile.h"

#include <minizip/unzip.h>

#include <condition_variable>
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

// A zip file, on the file system or in the app package, whose entries may be protected by a password.
class BArchiveFileZip : public BArchiveFile {
public:
    struct ArchiveZipEntry {
        std::string name;
        bool isDirectory = false;
        unz_file_info64 info{};
        unz64_file_pos position{};
    };

    // As they stand in index caches.
    struct sZip_unz_file_info {
        uint32_t fields[14]; // in the order of minizip's
        uint32_t date[6];    // seconds to years
    };
    struct sZip_unz_file_pos {
        uint32_t offset, number;
    };
    static sZip_unz_file_info convFileInfoTo32(const unz_file_info64& info);
    static unz_file_info64 convFileInfoToOrigin(const sZip_unz_file_info& info);
    static sZip_unz_file_pos convFilePosTo32(const unz64_file_pos& position);
    static unz64_file_pos convFilePosToOrigin(const sZip_unz_file_pos& position);

    ~BArchiveFileZip() override;

    // May be called again, for another archive. As many files can be read by other threads at once as there
    // are extra handles.
    bool openArchive(const std::string& path, const std::string& password, bool buildIndex, int extraHandles) override;
    void cleanup();

    bool uploadCacheFile(const std::string& path) override;
    bool saveCacheFile(const std::string& path) override;
    const std::string& getArchiveFileName() const override { return fileName_; }
    const std::string& getArchiveName() const override { return fileName_; }

    bool loadFile(const std::string& name, std::string& bytes, bool terminated) override;
    bool isCanOccupy() const override;
    void occupy() override;
    void freeOccupation() override;
    bool loadFileSafe(const std::string& name, std::string& bytes, bool terminated) override;

    bool enumerateFolder(const std::string& folder, const EnumerateCallback& callback, void* userData) override;
    std::string fullPathForFilename(const std::string& name) const override;
    bool isFileExist(const std::string& name) const override;
    bool isDirectoryExist(const std::string& name) const override;
    size_t getFileSize(const std::string& name) const override;

private:
    struct Close {
        void operator()(void* zip) const { unzClose(zip); }
    };
    using Handle = std::unique_ptr<void, Close>;
    struct SharedHandle {
        Handle zip;
        bool busy = false;
    };

    Handle openHandle() const;
    void buildIndex();
    const ArchiveZipEntry* findFile(const std::string& name) const;
    bool read(void* zip, const ArchiveZipEntry& entry, std::string& bytes) const;
    uint32_t calculateCrc() const;
    uint32_t digest();

    // Doesn't change once the archive is in use, so any thread may look at it.
    std::map<std::string, ArchiveZipEntry> entries_;
    Handle main_;
    std::string fileName_, fullPath_, password_;
    std::optional<uint32_t> digest_;

    mutable std::mutex lock_; // for what follows
    std::condition_variable changed_;
    std::vector<SharedHandle> shared_;
    int occupations_ = 0;
    bool closing_ = false;
};
