/*
 * Checks that a pack is unpacked into folders, that its files can be removed again, and that a bad
 * pack changes nothing on disk. Packs are built in memory by zipWith, written out by unpack, and
 * judged by the files that everything finds afterwards. It lists the whole folder of the test
 * device, not just the content folder, so a file that escaped one level up would show.
 */
#include "Classes/Resources/Packs/PackArchive.h"
#include "tests/server-sdk/TestDevice.h"
#include "tools/game-server/ZipWriter.h"

#include <gmock/gmock.h>

#include <fstream>

using testing::UnorderedElementsAre;

namespace {

struct PackArchiveTest : testing::Test {
    PackArchiveTest() { std::filesystem::create_directory(content); }

    static std::string zipWith(const std::string& lastName) {
        gameserver::ZipWriter zip;
        // A good entry comes first, so a pack that is bad further on may already have put
        // a/b/first.txt on disk when it fails.
        zip.add("a/b/first.txt", "first");
        zip.add(lastName, std::string(100, 'x') + "the last file of the pack");
        return zip.finish();
    }
    bool unpack(const std::string& bytes) const {
        // The stream is a temporary that closes at the end of this statement; the pack must be
        // fully written before uncompress opens it.
        std::ofstream(pack, std::ios::binary) << bytes;
        // uncompress returns a true value on failure, hence the negation.
        return !PackArchive::uncompress(pack, content);
    }
    std::vector<std::string> everything() const {
        std::vector<std::string> paths;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(phone.folder)) paths.push_back(entry.path().string().substr(phone.folder.size()));
        return paths;
    }

    Phone phone;
    // Both paths are built from phone, which therefore has to be declared before them.
    const std::string pack = phone.folder + "pack", content = phone.folder + "DLC/";
};

} // namespace

TEST_F(PackArchiveTest, unpacksIntoFoldersAndTakesItsFilesBack) {
    ASSERT_TRUE(unpack(zipWith("last.txt")));
    std::string text;
    std::ifstream(content + "a/b/first.txt") >> text;
    EXPECT_EQ(text, "first");

    PackArchive::deleteUncompressedFilesFromArchive(pack, content);
    // Taking the files back leaves the pack and the emptied folders, unlike a failed unpacking,
    // which also removes the folders it made.
    EXPECT_THAT(everything(), UnorderedElementsAre("pack", "DLC", "DLC/a", "DLC/a/b"));
}

TEST_F(PackArchiveTest, aDamagedOrHostilePackLeavesNothing) {
    std::string flipped = zipWith("last.txt");
    // The first match is the name in the entry's own header. It is 8 characters long, so the
    // changed bit lies behind it, and names and sizes remain as they were.
    flipped[flipped.find("last.txt") + 10] ^= 1;
    const std::pair<const char*, std::string> cases[] = {
        {"upwards", zipWith("a/../../escaped")},     {"absolute", zipWith(phone.folder + "escaped")},
        {"backslashes", zipWith("..\\escaped")},     {"too long", zipWith("a/" + std::string(510, 'n'))},
        {"a file as folder", zipWith("a/b/first.txt/x")}, {"a flipped bit", flipped},
        {"cut", zipWith("last.txt").substr(0, 80)},
    };
    for (const auto& [name, bytes] : cases) {
        SCOPED_TRACE(name);
        EXPECT_FALSE(unpack(bytes));
        EXPECT_THAT(everything(), UnorderedElementsAre("pack", "DLC"));
    }
}

TEST_F(PackArchiveTest, aHostilePackDeletesNothingOutside) {
    std::ofstream(phone.folder + "save") << "progress";
    // The pack is never unpacked here, so the deletion has nothing but the names in the archive to
    // go by. From the content folder ../save is exactly the file written above.
    std::ofstream(pack, std::ios::binary) << zipWith("../save");
    PackArchive::deleteUncompressedFilesFromArchive(pack, content);
    EXPECT_TRUE(std::filesystem::exists(phone.folder + "save"));
}
