#include "tests/corvel/FilesTest.h"
#include "tests/corvel/TestArchive.h"

#include "corvel/files/AppSettings.h"
#include "corvel/files/BArchiveFileZip.h"
#include "corvel/files/BArchiveManager.h"

#include <atomic>
#include <thread>

using engine::Files;

namespace {

class ArchiveTest : public FilesTest {
protected:
    ArchiveTest() { Files::get().setHook(&archives); }
    ~ArchiveTest() override { Files::get().setHook(nullptr); }

    bool add(const std::string& name, unsigned priority, const std::string& password = {}) { return archives.addArchive(path(name), AT_ZIP, priority, password); }

    BArchiveManager archives;
};

TEST_F(ArchiveTest, filesComeFromTheFirstArchiveThatHasThemThenFromTheFolder) {
    TestArchive(path("core.data"), "secret").add("data/").add("data/a.json", "core").add("data/b.json", "more").add("data/sub/").add("data/sub/c", "deep").add("datafile", "no");
    TestArchive(path("pack.zip")).add("data/a.json", "pack", false).add("data/text", std::string("cut\0here", 8));
    write("data/a.json", "disk");
    write("data/d.json", "disk only");
    ASSERT_TRUE(add("core.data", 2, "secret"));
    ASSERT_TRUE(add("pack.zip", 1));

    const Files& files = Files::get();
    EXPECT_EQ(files.readText("data/a.json"), "pack");
    EXPECT_EQ(files.readBytesFromWorker("data/b.json"), "more");
    EXPECT_EQ(files.readText("data/d.json"), "disk only");
    EXPECT_EQ(files.readText("data/text"), "cut");
    EXPECT_EQ(files.readBytes("data/text").size(), 8u);
    EXPECT_EQ(files.fullPath("data/a.json"), "data/a.json");
    EXPECT_TRUE(files.folderExists("data/sub/"));
    EXPECT_FALSE(files.exists("data/sub/"));

    std::string seen;
    const auto note = [&](const std::string& inside, const std::string& name, bool isDirectory, void*) {
        seen += inside + "|" + name + (isDirectory ? "|folder " : " ");
        return true;
    };
    EXPECT_TRUE(archives.enumerateFolder("data", note));
    EXPECT_EQ(std::exchange(seen, ""), "data/|a.json data/|b.json data/|sub/|folder ") << "a pack without an entry for the folder replaces files, and hides none";
    EXPECT_FALSE(archives.enumerateFolder("", note));

    archives.delArchive(1);
    EXPECT_TRUE(archives.enumerateFolder("data", note));
    EXPECT_EQ(seen, "data/|a.json data/|b.json data/|sub/|folder ");
    EXPECT_EQ(files.readText("data/a.json"), "core");
    EXPECT_FALSE(add("missing.zip", 2));
    EXPECT_EQ(files.readText("data/a.json"), "core");
    EXPECT_FALSE(archives.addArchive(path("pack.zip"), static_cast<eArchiveType>(1), 1, ""));
    archives.delArchive(2);
    EXPECT_EQ(files.readText("data/a.json"), "disk");
}

TEST_F(ArchiveTest, archivesWithLargeSizeFieldsAndWithoutFolderEntriesAreRead) {
    const std::string packed(3000, 'x');
    write("made/data/sub/packed", packed);
    write("made/data/stored", "12");
    ASSERT_EQ(std::system(("cd " + path("made") + " && zip -q -r -fz -D ../odd.zip data").c_str()), 0);
    ASSERT_TRUE(add("odd.zip", 1));

    EXPECT_EQ(Files::get().readBytes("data/sub/packed"), packed);
    EXPECT_EQ(Files::get().readBytes("data/stored"), "12");
    EXPECT_FALSE(archives.enumerateFolder("data", [](const std::string&, const std::string&, bool, void*) { return true; }));
}

// What a damaged archive still gives must be right.
TEST_F(ArchiveTest, damagedArchivesNeverGiveWrongFiles) {
    const std::string contents[] = {"", "stored as it is", std::string(3000, 'x') + "packed"};
    int given = 0;
    for (const std::string password : {"", "secret"}) {
        {
            TestArchive made(path("whole.zip"), password);
            for (int i = 0; i < 3; ++i) made.add("file" + std::to_string(i), contents[i], i != 1);
        }
        const std::string whole = read("whole.zip");
        const auto check = [&](const std::string& damaged) {
            write("damaged.zip", damaged);
            BArchiveFileZip archive;
            if (!archive.openArchive(path("damaged.zip"), password, true, 0)) return;
            for (int i = 0; i < 3; ++i) {
                std::string bytes;
                const bool isGiven = archive.loadFile("file" + std::to_string(i), bytes, true);
                EXPECT_EQ(bytes, isGiven ? contents[i] : "");
                given += isGiven;
            }
        };
        for (size_t at = 0; at < whole.size(); ++at) {
            std::string damaged = whole;
            damaged[at] = static_cast<char>(damaged[at] ^ (1 << at % 8));
            check(damaged);
        }
        for (size_t length = 0; length < whole.size(); length += 11) check(whole.substr(0, length));

        // All copies of a size agree on a lie.
        for (const uint32_t lie : {0x7fffffffu, 0xffffffffu, 1000u}) {
            std::string damaged = whole;
            const uint32_t truth = 3006;
            for (size_t at = 0; (at = damaged.find(reinterpret_cast<const char*>(&truth), at, 4)) != std::string::npos; ++at)
                damaged.replace(at, 4, reinterpret_cast<const char*>(&lie), 4);
            check(damaged);
        }
    }
    EXPECT_GT(given, 0);
    BArchiveFileZip archive;
    std::string bytes;
    for (const std::string wrong : {"", "Secret"}) {
        ASSERT_TRUE(archive.openArchive(path("whole.zip"), wrong, true, 0));
        for (const char* name : {"file1", "file2"}) EXPECT_FALSE(archive.loadFile(name, bytes, true));
    }
}

TEST_F(ArchiveTest, anIndexCacheServesOnlyItsOwnArchive) {
    TestArchive(path("pack1.full.zip")).add("data/").add("data/a", "first").add("data/b", "second");
    ASSERT_TRUE(add("pack1.full.zip", 1));
    archives.saveLoadedArchivesCache(folder.string(), ".idx");
    archives.delArchive(1);
    const std::string cache = read("pack1.idx");
    ASSERT_EQ(cache.size(), 8 + 3 * 93 + std::string("data/data/adata/b").size());

    const auto open = [&] { return archives.addArchiveWithCache(path("pack1.full.zip"), path("pack1.idx"), AT_ZIP, 1, ""); };
    ASSERT_TRUE(open());
    EXPECT_EQ(archives.getData("data/b", true), "second");
    EXPECT_TRUE(archives.isDirectoryExist("data/"));

    for (size_t at = 0; at < cache.size(); ++at) {
        archives.delArchive(1);
        write("pack1.idx", cache.substr(0, at));
        EXPECT_FALSE(open()) << at;
        std::string damaged = cache;
        damaged[at] = static_cast<char>(~damaged[at]);
        write("pack1.idx", damaged);
        if (!open()) continue;
        for (const auto& [name, content] : {std::pair("data/a", "first"), std::pair("data/b", "second")}) {
            const std::string bytes = archives.getData(name, true);
            EXPECT_TRUE(bytes.empty() || bytes == content) << at;
        }
    }
    write("pack1.idx", cache);
    TestArchive(path("pack1.full.zip")).add("data/").add("data/a", "other").add("data/b", "second");
    EXPECT_FALSE(open());
}

TEST_F(ArchiveTest, workersReadWhileArchivesComeAndGo) {
    const std::string content(100000, 'w');
    TestArchive(path("a.zip"), "secret").add("file", content);
    ASSERT_TRUE(add("a.zip", 1, "secret"));
    std::atomic<int> wrong = 0;
    {
        std::vector<std::jthread> workers;
        for (int i = 0; i < 3; ++i) {
            workers.emplace_back([&] {
                for (int round = 0; round < 50; ++round) {
                    const std::string bytes = archives.getDataSafe("file", true);
                    if (!bytes.empty() && bytes != content) ++wrong;
                }
            });
        }
        for (int i = 0; i < 30; ++i) {
            add("a.zip", 1, "secret");
            if (i % 3 == 0) archives.delArchive(1);
        }
    }
    EXPECT_EQ(wrong, 0);
    EXPECT_EQ(archives.getDataSafe("file", true), content);
}

TEST_F(ArchiveTest, theSampleDataHasAnArchive) {
    ASSERT_TRUE(Files::get().exists("core.data"));
    ASSERT_TRUE(archives.addArchive("core.data", AT_ZIP, 2, appSetting("archive_password")));
    EXPECT_NE(Files::get().readText("data/shaders/old-photo.fsh"), "");
    EXPECT_TRUE(Files::get().folderExists("data/shaders/"));
    // In the app package nothing tells whether a cache belongs to an archive.
    archives.saveLoadedArchivesCache(folder.string(), ".idx");
    EXPECT_FALSE(archives.addArchiveWithCache("core.data", path("core.idx"), AT_ZIP, 3, ""));
}

} // namespace
