#include "engine/files/Files.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace engine;

namespace {

// Serves one file from nowhere.
struct OneFile : FileHook {
    std::string getData(const std::string& name, bool) override { return name == "served.txt" ? std::string("from the hook\0!", 15) : ""; }
    std::string getDataSafe(const std::string& name, bool) override { return name == "served.txt" ? "from a worker" : ""; }
    std::string getFileData(const std::string&, const std::string&, size_t&) override { return {}; }
    std::string fullPathForFilename(const std::string& name) override { return name == "served.txt" ? "archive/served.txt" : ""; }
    bool isFileExist(const std::string& name) override { return name == "served.txt"; }
    bool isDirectoryExist(const std::string& name) override { return name == "archive"; }
    size_t getFileSize(const std::string&) override { return 99; }
};

class FilesTest : public ::testing::Test {
protected:
    FilesTest() {
        std::filesystem::create_directories(folder / "package/pictures");
        files.setPackageFolder((folder / "package").string());
        files.setWritableFolder((folder / "own").string());
        files.resetSearchPaths();
        files.write("packed", "assets/pictures/door.txt");
    }
    ~FilesTest() override {
        files.setHook(nullptr);
        files.resetSearchPaths();
        std::filesystem::remove_all(folder);
    }

    Files& files = Files::get();
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("files-test-" + std::to_string(getpid()));
};

TEST_F(FilesTest, whatLiesInFrontHidesTheRestUntilItGoes) {
    const std::string newer = files.writableFolder() + "door.txt";
    files.addSearchPath("pictures");
    EXPECT_EQ(files.fullPath("door.txt"), "assets/pictures/door.txt");
    files.addSearchPath(files.writableFolder(), true);
    ASSERT_TRUE(files.write("newer", newer));
    EXPECT_EQ(files.fullPath("door.txt"), newer);
    EXPECT_EQ(files.readText("door.txt"), "newer");
    ASSERT_TRUE(files.remove(newer));
    EXPECT_EQ(files.readText("door.txt"), "packed");

    EXPECT_EQ(files.readText("pictures"), "");
    EXPECT_TRUE(files.folderExists("pictures"));
    EXPECT_FALSE(files.exists("pictures"));
    EXPECT_FALSE(files.write("lost", "assets/nowhere/door.txt"));
}

TEST_F(FilesTest, theHookServesFirstButKnowsNoSizes) {
    OneFile hook;
    files.setHook(&hook);
    EXPECT_EQ(files.readText("served.txt"), "from the hook");
    EXPECT_EQ(files.readBytes("served.txt").size(), 15u);
    EXPECT_EQ(files.readBytesFromWorker("served.txt"), "from a worker");
    size_t size = 1;
    EXPECT_EQ(files.readRaw("served.txt", "rb", size), "");
    EXPECT_EQ(files.size("served.txt") + size, 0u);
    EXPECT_TRUE(files.exists("served.txt") && files.folderExists("archive"));
    EXPECT_EQ(files.fullPath("served.txt"), "archive/served.txt");
    EXPECT_EQ(files.fullPath("/served.txt"), "/served.txt");
    EXPECT_EQ(files.readText("pictures/door.txt"), "packed");
    EXPECT_EQ(files.size("pictures/door.txt"), 6u);
    // What an archive answered isn't remembered once it is closed.
    files.setHook(nullptr);
    EXPECT_EQ(files.fullPath("served.txt"), "");
}

} // namespace
