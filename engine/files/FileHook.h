#pragma once

#include <string>

namespace engine {

// Serves files from somewhere else, such as archives, before the search paths are tried.
// An empty answer means "not mine". Called from any thread, with no lock held.
class FileHook {
public:
    virtual ~FileHook() = default;
    virtual std::string getData(const std::string& name, bool terminated) = 0;
    // For worker threads, which must not hold up the others' reads.
    virtual std::string getDataSafe(const std::string& name, bool terminated) = 0;
    virtual std::string getFileData(const std::string& name, const std::string& mode, size_t& size) = 0;
    virtual std::string fullPathForFilename(const std::string& name) = 0;
    virtual bool isFileExist(const std::string& name) = 0;
    virtual bool isDirectoryExist(const std::string& name) = 0;
    virtual size_t getFileSize(const std::string& name) = 0;
};

} // namespace engine
