#pragma once

#include "engine/files/Files.h"

#include <gtest/gtest.h>

#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>

// A folder for the test alone, and the sample data as the app package.
class FilesTest : public ::testing::Test {
protected:
    FilesTest() : folder(std::filesystem::temp_directory_path() / ("corvel-" + std::to_string(getpid()))) {
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        engine::Files& files = engine::Files::get();
        files.setPackageFolder((std::filesystem::read_symlink("/proc/self/exe").parent_path() / "test-data").string());
        files.resetSearchPaths();
        files.addSearchPath(folder.string());
    }
    ~FilesTest() override {
        engine::Files::get().setHook(nullptr);
        engine::Files::get().resetSearchPaths();
        std::filesystem::remove_all(folder);
    }

    std::string path(const std::string& name) const { return (folder / name).string(); }
    void write(const std::string& name, const std::string& content) const {
        std::filesystem::create_directories((folder / name).parent_path());
        std::ofstream(folder / name, std::ios::binary) << content;
        engine::Files::get().forgetFoundPaths();
    }
    std::string read(const std::string& name) const {
        std::ifstream file(folder / name, std::ios::binary);
        return {std::istreambuf_iterator(file), {}};
    }

    std::filesystem::path folder;
};
