/*
 * Measures the archive reader against bare zlib and minizip calls. One case reads a single
 * enciphered file of two million bytes, the other opens an archive with many small entries. Each
 * builds its archive in the temporary folder and removes it afterwards.
 */
#include "bench-cases/Bench.h"
#include "tests/corvel/TestArchive.h"

#include "corvel/files/BArchiveFileZip.h"
#include "engine/files/Files.h"

#include <algorithm>
#include <filesystem>

namespace {

std::string place(const std::string& name) { return (std::filesystem::temp_directory_path() / name).string(); }

// Packs to a fourth or so, as views and configurations do.
std::string sample(size_t length) {
    static constexpr const char* words[] = {"door", "lantern", "old clock", "garden", "raven", "letter", "stairs", "mirror"};
    std::string text;
    // The unsigned product wraps at 32 bits, which keeps the numbers going and the text the same
    // in every run. The top three bits give 0 to 7, one for each of the eight words; the first
    // round, with 1, picks "door". The text may run past length by part of an entry.
    for (uint32_t dice = 1; text.size() < length; dice = dice * 1664525 + 1013904223)
        text += "\"pos_x\": 0." + std::to_string(dice >> 8) + ", \"name\": \"" + words[dice >> 29] + "\",\n";
    return text;
}

const bench::Case reading([] {
    const std::string path = place("bench-read.zip"), password = "password", content = sample(2'000'000);
    TestArchive(path, password).add("file", content);
    BArchiveFileZip archive;
    archive.openArchive(path, password, true, 1);

    // The 12 blanks take the place of the header that ZIP encryption puts before the data, so as
    // many bytes are deciphered as in a real entry.
    std::string sealed = std::string(12, ' ') + TestArchive::deflated(content);
    const auto unpack = [&] {
        // Deciphering works in place, so it gets a copy and sealed stays fit for the next round.
        std::string packed = sealed, bytes(content.size(), '\0');
        ZipCipher cipher(password);
        cipher.decipher(packed.data(), packed.size());
        // What was never enciphered turns to noise, which takes as long; the stream itself is the plain one.
        z_stream stream{};
        // Negative window bits mean a raw deflate stream, without zlib's header and checksum, as
        // ZIP entries hold it.
        inflateInit2(&stream, -MAX_WBITS);
        stream.next_in = reinterpret_cast<Bytef*>(sealed.data() + 12);
        stream.avail_in = static_cast<uInt>(sealed.size() - 12);
        stream.next_out = reinterpret_cast<Bytef*>(bytes.data());
        stream.avail_out = static_cast<uInt>(bytes.size());
        // One call is enough, because all the input is there and bytes has room for the whole
        // content.
        inflate(&stream, Z_FINISH);
        inflateEnd(&stream);
        bench::use(packed.data());
        bench::use(bytes.data());
    };
    const auto read = [&] {
        std::string bytes;
        archive.loadFile("file", bytes, true);
        bench::use(bytes.data());
    };
    bench::compare("reading an archived file", 1.2, read, unpack);
    std::filesystem::remove(path);
});

const bench::Case opening([] {
    const std::string path = place("bench-open.zip");
    {
        // The block ends the writer's life before anything opens the file.
        TestArchive made(path);
        // A hundred views to a room, 200 rooms in all: view12345 lies in room123.
        for (int i = 0; i < 20'000; ++i) made.add("data/views/room" + std::to_string(i / 100) + "/view" + std::to_string(i) + ".json", "{}", false);
    }
    // A new object each time, so no round profits from an earlier one.
    const auto open = [&] { BArchiveFileZip().openArchive(path, "", true, 1); };
    const auto walk = [&] {
        void* zip = unzOpen64(path.c_str());
        char name[4096];
        unz_file_info64 info;
        for (int state = unzGoToFirstFile(zip); state == UNZ_OK; state = unzGoToNextFile(zip))
            unzGetCurrentFileInfo64(zip, &info, name, sizeof name, nullptr, 0, nullptr, 0);
        unzClose(zip);
    };
    bench::compare("opening an archive of 20,000 entries", 1.5, open, walk);
    std::filesystem::remove(path);
});

} // namespace
