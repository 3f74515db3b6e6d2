#pragma once

#include "engine/files/FileHook.h"

// The open archives, by priority.
class BArchiveManager : public engine::FileHook {
public:
    std::string getData(const std::string&, bool) override { return {}; }
    std::string getDataSafe(const std::string&, bool) override { return {}; }
    std::string getFileData(const std::string&, const std::string&, size_t&) override { return {}; }
    std::string fullPathForFilename(const std::string&) override { return {}; }
    bool isFileExist(const std::string&) override { return false; }
    bool isDirectoryExist(const std::string&) override { return false; }
    size_t getFileSize(const std::string&) override { return 0; }
};
