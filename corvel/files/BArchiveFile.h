#pragma once

#include <cstddef>
#include <functional>
#include <string>

// An archive of files, asked for by the names they have in it. Folders end in "/".
class BArchiveFile {
public:
    // Hears of what lies directly in a folder: the folder, the name in it, whether that is a folder too.
    using EnumerateCallback = std::function<bool(const std::string& folder, const std::string& name, bool isDirectory, void* userData)>;

    virtual ~BArchiveFile() = default;

    // The index of entries, kept beside the archive so that opening needs no walk through it.
    virtual bool uploadCacheFile(const std::string& path) = 0;
    virtual bool saveCacheFile(const std::string& path) = 0;
    virtual const std::string& getArchiveFileName() const = 0;

    virtual bool loadFile(const std::string& name, std::string& bytes, bool terminated) = 0;
    // Readers on other threads announce themselves; the archive waits for them before it goes.
    virtual bool isCanOccupy() const = 0;
    virtual void occupy() = 0;
    virtual void freeOccupation() = 0;
    virtual bool loadFileSafe(const std::string& name, std::string& bytes, bool terminated) = 0;

    virtual bool openArchive(const std::string& path, const std::string& password, bool buildIndex, int extraHandles) = 0;
    virtual bool enumerateFolder(const std::string& folder, const EnumerateCallback& callback, void* userData) = 0;
    virtual std::string fullPathForFilename(const std::string& name) const = 0;
    virtual bool isFileExist(const std::string& name) const = 0;
    virtual bool isDirectoryExist(const std::string& name) const = 0;
    virtual size_t getFileSize(const std::string& name) const = 0;
    virtual const std::string& getArchiveName() const = 0;
};
