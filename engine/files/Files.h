#pragma once

#include "engine/core/Value.h"
#include "engine/files/FileHook.h"

#include <atomic>
#include <shared_mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

// Finds and reads files by name: through the hook, then along the search paths.
// Files of the app package have full paths that begin with "assets/"; all others are absolute.
// Reading and searching work from any thread.
class Files {
public:
    static Files& get();

    // Where things lie. Folders are returned with a "/" at the end.
    void setPackageFolder(std::string_view folder);
    void setWritableFolder(std::string_view folder);
    void setDocumentsFolder(std::string_view folder);
    std::string packageFolder() const;
    std::string writableFolder() const;
    std::string documentsFolder() const;

    // Relative paths name folders of the app package.
    void addSearchPath(std::string_view path, bool front = false);
    std::vector<std::string> searchPaths() const;
    // Back to the package alone; also forgets where files were found.
    void resetSearchPaths();
    void forgetFoundPaths();

    void setHook(FileHook* hook) { hook_ = hook; }

    // Empty where there is no such file.
    std::string fullPath(std::string_view name) const;
    // A file named relative to another one.
    std::string besideFile(std::string_view name, std::string_view otherFile) const;
    bool exists(std::string_view name) const;
    bool folderExists(std::string_view name) const;
    // Of the engine's own files only: what an archive holds counts as nothing.
    size_t size(std::string_view name) const;

    // A text ends at its first zero byte.
    std::string readText(std::string_view name) const;
    std::string readBytes(std::string_view name) const;
    std::string readBytesFromWorker(std::string_view name) const;
    std::string readRaw(std::string_view name, std::string_view mode, size_t& size) const;
    // An XML property list; an empty map, with a log line, where it can't be read.
    Value readPropertyList(std::string_view name) const;

    // Replaces the file as a whole: whoever reads it meanwhile, or after a crash, sees the old one.
    bool write(std::string_view content, const std::string& path) const;
    bool createFolder(const std::string& path) const;
    bool remove(const std::string& path) const;

private:
    Files();
    std::string search(const std::string& name, bool folder) const;
    std::string diskPath(std::string_view fullPath) const;
    std::string readDisk(std::string_view fullPath) const;

    mutable std::shared_mutex lock_; // never held while the hook runs
    std::string package_, writable_, documents_;
    std::vector<std::string> searchPaths_;
    mutable std::unordered_map<std::string, std::string> found_;
    std::atomic<FileHook*> hook_ = nullptr;
};

} // namespace engine
