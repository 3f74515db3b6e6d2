/*
 * Checks the particle kit through its Magic_ functions, from reading a file to filling vertex and
 * index arrays. The tests write effects as JSON, wrap them in the binary file format with right
 * checksums, load them as numbered emitters, move time on in milliseconds and look at the middles
 * of the particles drawn. Files, emitters and the queue of atlas changes live in the kit and not
 * in the test, so the fixture gives them back after each test. Most expected numbers follow from
 * rate, life and burst in the JSON.
 */
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/particles/ParticleFile.h"
#include "engine/particles/ParticleKit.h"
#include "tests/engine/StageTest.h"

#include <zlib.h>

#include <cstring>
#include <filesystem>
#include <random>
#include <set>

using namespace engine;

namespace {

// The places count from the end of the JSON, where fileOf puts AAABB: "a" gets the three bytes AAA
// and "b" the two bytes BB. They needn't be real images, since the tests only look at which bytes
// arrive.
constexpr std::string_view twoPictures = R"("pictures": {"a": {"width": 40, "height": 20, "at": 0, "length": 3},
    "b": {"width": 3000, "height": 100, "at": 3, "length": 2}})";

// Four bytes, lowest first: 258 becomes 2, 1, 0, 0.
std::string number(size_t value) {
    std::string bytes;
    for (int i = 0; i < 4; ++i) bytes += static_cast<char>(value >> 8 * i);
    return bytes;
}
uint32_t checksum(std::string_view bytes) {
    return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}
// The header has 16 bytes: the mark, the length of the whole file, the checksum of the content,
// and last a checksum of the 12 bytes before it. A change in the header or in the content
// therefore shows.
std::string seal(const std::string& content) {
    const std::string header = "PTC1" + number(16 + content.size()) + number(checksum(content));
    return header + number(checksum(header)) + content;
}
// The content begins with the length of the JSON, which tells where the picture bytes start.
std::string fileOf(std::string_view json) { return seal(number(json.size()) + std::string(json) + "AAABB"); }

// Looked up beside the running test program, so the working folder doesn't matter.
std::string sampleFolder() { return std::filesystem::read_symlink("/proc/self/exe").parent_path().string() + "/test-data/"; }

// Holds one open file at a time and all emitters passed to keep, which the destructor unloads
// before it closes the file. Emitters outlive their file: load closes the file before, yet tests
// go on using the emitters from it.
class Particles : public ::testing::Test {
protected:
    ~Particles() override {
        for (const int emitter : emitters_) Magic_UnloadEmitter(emitter);
        close();
        MagicAtlasChange change;
        // Unloading queues atlas changes too. Left there, they would turn up in the next test that
        // reads the queue.
        while (Magic_GetNextAtlasChange(change) == Magic_Done) {}
    }

    int open(std::string bytes) {
        // The stream reads straight from bytes_, so the old stream has to go before its bytes are
        // replaced, and bytes_ has to stay untouched until the next close.
        close();
        bytes_ = std::move(bytes);
        stream_ = Magic_StreamOpenMemory(bytes_.data(), bytes_.size(), Magic_StreamRead);
        return file_ = Magic_OpenStream(stream_);
    }
    void close() {
        // The file reads through the stream and is closed first.
        Magic_CloseFile(file_);
        Magic_StreamClose(stream_);
    }
    // An effect of the given emitters.
    int load(const std::string& emitters, const std::string& settings = R"("duration": 1)") {
        // The effect is always called "e" and lies in the root folder. Without other settings it
        // lasts one second and doesn't loop.
        open(fileOf("{" + std::string(twoPictures) + R"(, "effects": {"e": {)" + settings + R"(, "emitters": [)" + emitters + "]}}}"));
        return keep(Magic_LoadEmitter(file_, "e"));
    }
    int keep(int emitter) {
        emitters_.push_back(emitter);
        return emitter;
    }

    // Must match the kit's own layout byte for byte, as the kit writes straight into an array of
    // these; draw compares the sizes, 5 * 4 = 20 bytes.
    struct Vertex {
        float x, y;
        uint32_t color;
        float u, v;
    };
    // The middles of all living particles.
    std::vector<Vec2> draw(int emitter) {
        // Pictures need a place in an atlas before they can be drawn. Then the kit says how long
        // the two arrays are, 0 for vertices and 1 for indices, gets memory of that size and fills
        // it.
        Magic_CreateAtlasesForEmitters(1024, 1024, 1, &emitter, 1, 0.1f);
        MagicRenderingStart start;
        MagicRenderArray array;
        // Happens when nothing is alive. The members vertices and indices then still hold what the
        // last successful draw left.
        if (Magic_PrepareRenderArrays(emitter, start, 0, 1, false) != Magic_Done) return {};
        Magic_GetRenderArrayData(start.arrays, 0, array);
        EXPECT_EQ(array.elementSize, static_cast<int>(sizeof(Vertex)));
        vertices.assign(array.length, {});
        Magic_GetRenderArrayData(start.arrays, 1, array);
        indices.assign(array.length, 0xffff);
        Magic_SetRenderArrayData(start.arrays, 0, vertices.data(), 0, sizeof(Vertex));
        Magic_SetRenderArrayData(start.arrays, 1, indices.data(), 0, sizeof(uint16_t));
        EXPECT_EQ(Magic_FillRenderArrays(start.arrays), Magic_Done);
        std::vector<Vec2> middles;
        // Four vertices make a particle, and the first and third are opposite corners, so their
        // average is the middle even when the picture is turned.
        for (size_t i = 0; i < vertices.size(); i += 4)
            middles.emplace_back((vertices[i].x + vertices[i + 2].x) / 2, (vertices[i].y + vertices[i + 2].y) / 2);
        return middles;
    }

    std::vector<Vertex> vertices;
    std::vector<uint16_t> indices;

private:
    std::string bytes_;
    int stream_ = 0, file_ = 0;
    std::vector<int> emitters_;
};

// --- Files

TEST_F(Particles, filesAreWalkedFolderByFolder) {
    const int file = open(fileOf(R"({"name": "x.ptc", "effects": {"z": {}, "b": {}}, "folders": {
        "Sky": {"effects": {"snow": {}}, "folders": {"Far": {"effects": {"star": {}}}}}, "..": {"effects": {"lost": {}}}, "": {}}})"));
    ASSERT_GT(file, 0);
    EXPECT_EQ(Magic_GetFileName(file), "x.ptc");
    std::string found;
    const std::function<void(std::string)> walk = [&](const std::string& folder) {
        // Folders are entered relative to the current one, so each walk has to leave by ".."
        // before the caller asks for its next entry. Each walk also keeps its own entry, which the
        // search goes on from.
        Magic_SetCurrentFolder(file, folder);
        MagicEntry entry;
        int more = Magic_FindFirst(file, entry, Magic_Folder | Magic_Emitter);
        for (; more == Magic_Done; more = Magic_FindNext(file, entry)) {
            found += entry.name + " ";
            if (entry.kind == Magic_Folder) walk(entry.name);
            else EXPECT_GT(keep(Magic_LoadEmitter(file, entry.name)), 0);
        }
        Magic_SetCurrentFolder(file, "..");
    };
    walk("");
    // Folders come before emitters, and both in the order of their names: "b" precedes "z"
    // although the JSON has them the other way round. The folders named ".." and "" are left out,
    // as neither could be entered by its name.
    EXPECT_EQ(found, "Sky Far star snow b z ");
    // "snow" lies in "Sky", so it can't be found from the root.
    EXPECT_EQ(Magic_LoadEmitter(file, "snow"), 0) << "the walk must end where it began";
}

TEST_F(Particles, filesTellTheirOwnLengthWhenNobodyElseDoes) {
    const std::string bytes = fileOf(R"({"effects": {"e": {}}})") + "what follows";
    // A length of 0 makes the stream rely on the length in the header; the text behind the file
    // must not disturb it. Without a proper header there is no length to find, and opening gives
    // 0.
    const int stream = Magic_StreamOpenMemory(bytes.data(), 0, Magic_StreamRead), file = Magic_OpenStream(stream);
    EXPECT_GT(file, 0);
    EXPECT_EQ(Magic_CloseFile(file), Magic_Done);
    EXPECT_EQ(Magic_StreamClose(stream), Magic_Done);
    EXPECT_EQ(Magic_CloseFile(file), Magic_Nothing);
    EXPECT_EQ(Magic_StreamOpenMemory("no particles here", 0, Magic_StreamRead), 0);
}

TEST_F(Particles, damagedFilesAreRefused) {
    int used = 0;
    const std::string sound = Files::get().readBytes(sampleFolder() + "particles/trail.ptc");
    ASSERT_GT(open(sound), 0);
    // Steps of 3 up to 24 cut the 16-byte header and the beginning of the content in many places;
    // longer steps then cover the rest.
    for (size_t length = 0; length < sound.size(); length += length < 24 ? 3 : 487)
        EXPECT_EQ(open(std::string(sound.data(), length)), Magic_Nothing) << length;

    std::mt19937 dice(7);
    for (int i = 0; i < 60; ++i) {
        std::string scrambled = sound;
        // The mask lies between 1 and 255 and never is 0, so the byte surely changes. The fixed
        // seed makes each run damage the same bytes.
        scrambled[dice() % scrambled.size()] ^= static_cast<char>(1 + dice() % 255);
        EXPECT_EQ(open(scrambled), Magic_Nothing) << i;

        // Numbers gone wild under right checksums: whatever is read must still be usable.
        std::string content = sound.substr(16);
        // Starts after the four bytes of the JSON length and stops at the first picture, changing
        // about one digit in twenty. Each is replaced by one character, so the length stays right
        // and the pictures stay in place.
        for (size_t at = 4; at < content.find("\x89PNG"); ++at)
            if (std::isdigit(content[at]) && dice() % 20 == 0) content[at] = "0123456789-e"[dice() % 12];
        if (const int file = open(seal(content)); file > 0)
            if (const int emitter = keep(Magic_LoadEmitter(file, "Magic trail")); emitter > 0) {
                // From one frame to some thirty years in milliseconds, so that huge steps with odd
                // numbers must come to an end too.
                for (const double time : {16.0, 1e3, 1e12}) Magic_Update(emitter, time);
                Magic_RecalcBBox(emitter);
                draw(emitter);
                ++used;
            }
    }
    // Many scrambled files fail to open or load. This makes sure that enough of them got as far as
    // being played.
    EXPECT_GT(used, 5);
}

// --- Playing

TEST_F(Particles, asManyLiveWhateverTheSteps) {
    const int emitter = load(R"({"picture": "a", "rate": 100, "life": 2})", R"("duration": 0.7, "looped": true)");
    for (const double step : {10.0, 170.0, 9000.0}) {
        // 100 a second that live 2 seconds make 200 at any time. A step of 170 ms doesn't divide
        // the 700 ms of a loop, and one of 9000 spans almost 13 loops, so births have to be
        // counted across the seams.
        Magic_Restart(emitter);
        for (double time = 0; time < 9000; time += step) EXPECT_TRUE(Magic_Update(emitter, step));
        EXPECT_NEAR(static_cast<double>(draw(emitter).size()), 200, 2) << step;
    }

    Magic_Restart(emitter);
    Magic_SetLoopMode(emitter, false);
    // The play is over after 700 ms, but its last particles live until 2700. Looping is switched
    // on at 1000, and at 3000 the effect must still run, with births of its own.
    EXPECT_TRUE(Magic_Update(emitter, 1000));
    Magic_SetLoopMode(emitter, true);
    EXPECT_TRUE(Magic_Update(emitter, 2000)) << "it learns that it is looped while its last particles fly";
}

TEST_F(Particles, effectsEndWithTheirLastParticleAndCanPlayAgain) {
    const int emitter = load(R"({"picture": "a", "burst": 5, "life": 0.5})");
    for (int round = 0; round < 2; ++round) {
        EXPECT_FALSE(Magic_InInterval(emitter));
        EXPECT_TRUE(Magic_Update(emitter, 10));
        EXPECT_EQ(draw(emitter).size(), 5u);
        // At 610 ms the particles are dead after their 500, but the effect lasts 1000, so it still
        // counts as running with nothing to draw. The next step, to 1210, ends it, and the second
        // round shows that a further update starts anew.
        EXPECT_TRUE(Magic_Update(emitter, 600));
        EXPECT_TRUE(draw(emitter).empty());
        EXPECT_FALSE(Magic_Update(emitter, 600));
    }
    Magic_SetLoopMode(emitter, true);
    for (int i = 0; i < 30; ++i) EXPECT_TRUE(Magic_Update(emitter, 300));
    Magic_Restart(emitter);
    Magic_Update(emitter, 10);
    Magic_SetInterrupt(emitter, true);
    EXPECT_TRUE(Magic_Update(emitter, 400)) << "the living finish their lives";
    // At 810 ms the interrupted effect ends with its particles, although its full second isn't
    // over.
    EXPECT_FALSE(Magic_Update(emitter, 400));
    EXPECT_TRUE(Magic_Update(emitter, 10)) << "and then it is ready for the next play";
    EXPECT_EQ(draw(emitter).size(), 5u);
}

TEST_F(Particles, livingParticlesFollowOnlyWhereTheyShould) {
    const int emitter = load(R"({"picture": "a", "burst": 1, "life": 9, "at": [10, 0]},
                                {"picture": "a", "burst": 1, "life": 9, "at": [10, 0]})");
    ASSERT_EQ(Magic_GetEmitterCount(emitter), 2);
    const int second = Magic_GetEmitter(emitter, 1);
    // Number 1 is the second emitter inside the effect. Only it is set to take its living
    // particles along; the first keeps the default and leaves them where they are.
    Magic_SetEmitterPositionMode(second, true);
    Magic_SetEmitterDirectionMode(second, true);
    EXPECT_FALSE(Magic_GetEmitterPositionMode(emitter));

    Magic_SetEmitterPosition(emitter, {-1000, -1000});
    Magic_Update(emitter, 10);
    Magic_SetEmitterPosition(emitter, {100, 100});
    EXPECT_EQ(draw(emitter), (std::vector<Vec2>{{110, 100}, {110, 100}})) << "the first placement takes everybody along";
    Magic_SetEmitterPosition(emitter, {200, 100});
    // Both were born 10 to the right of the effect. The first stays at 110, the second moves along
    // to 200 + 10.
    EXPECT_EQ(draw(emitter), (std::vector<Vec2>{{110, 100}, {210, 100}}));
    Magic_SetEmitterDirection(emitter, radians(90));
    const auto turned = draw(emitter);
    EXPECT_LT(turned[0].distance({110, 100}), 0.01f);
    // A quarter turn makes the offset (10, 0) into (0, 10), seen from the effect at (200, 100).
    EXPECT_LT(turned[1].distance({200, 110}), 0.01f);
    // Set on the whole effect, the mode reaches each emitter in it.
    Magic_SetEmitterPositionMode(emitter, true);
    EXPECT_TRUE(Magic_GetEmitterPositionMode(second));
}

TEST_F(Particles, trailsKeepTheirPlaceWhileTheEffectGrows) {
    const int emitter = load(R"({"picture": "a", "burst": 1, "life": 9, "at": [10, 0]})");
    Magic_Update(emitter, 10);
    Magic_SetEmitterPosition(emitter, {100, 0});
    Magic_SetEmitterPosition(emitter, {300, 0});
    // The scale of 0 is the hard one: if each scale were applied to the outcome of the last, the
    // offset of 10 would be lost there for good. Expected is 100 + 10 * 1.5 = 115, around the
    // place where the particle was left behind.
    for (const float scale : {2.0f, 0.0f, 1.5f}) Magic_SetScale(emitter, scale);
    Magic_SetEmitterPosition(emitter, {600, 0});
    EXPECT_NEAR(draw(emitter).at(0).x, 100 + 10 * 1.5, 0.01);
}

TEST_F(Particles, fastEffectsDrawALine) {
    const int emitter = load(R"({"picture": "a", "rate": 100, "life": 9})");
    Magic_Update(emitter, 10);
    Magic_SetEmitterPosition(emitter, {0, 0});
    for (const bool smooth : {true, false}) {
        Magic_SetInterpolationMode(emitter, smooth);
        // Each move takes 100 ms, which is ten births. With interpolation they are spread along
        // the way from 0 to 1000; without it all ten are born at 3000. With the one born before at
        // 0 that makes 1 + 10 + 1 places.
        Magic_SetEmitterPosition(emitter, {smooth ? 1000.0f : 3000.0f, 0});
        Magic_Update(emitter, 100);
    }
    std::set<int> places;
    for (const Vec2 place : draw(emitter)) places.insert(static_cast<int>(place.x + 0.5f));
    EXPECT_EQ(places.size(), 12u) << "ten along the way, and one place each for those before and after";
}

TEST_F(Particles, duplicatesPlayOnTheirOwn) {
    const int original = load(R"({"picture": "a", "burst": 3, "life": 9, "area": [99, 99]})");
    Magic_SetScale(original, 2);
    Magic_Update(original, 10);
    const int copy = keep(Magic_DuplicateEmitter(original));
    EXPECT_NE(copy, original);
    // A copy shares identity, name and scale with its original but starts without particles, and
    // it must outlive the original.
    EXPECT_EQ(Magic_GetEmitterID(copy), Magic_GetEmitterID(original));
    EXPECT_EQ(Magic_GetEmitterName(copy), "e");
    EXPECT_EQ(Magic_GetScale(copy), 2);
    EXPECT_TRUE(draw(copy).empty());
    Magic_UnloadEmitter(original);
    EXPECT_FALSE(Magic_Update(original, 10));
    Magic_Update(copy, 10);
    EXPECT_EQ(draw(copy).size(), 3u);
}

TEST_F(Particles, startStatesAreKeptAndUsedAgain) {
    const int emitter = load(R"({"picture": "a", "rate": 20, "life": 2, "area": [500, 500]})",
        R"("duration": 9, "looped": true, "start": 3)");
    ASSERT_TRUE(Magic_IsInterval1(emitter));
    const int stream = Magic_StreamOpenMemory(nullptr, 0, Magic_StreamWrite);
    const auto begin = [&](float speed) {
        // The first call finds the stream empty and writes the state there; later calls start at
        // the beginning again and can read it back. Without the rewind they would go on behind it.
        Magic_StreamRewind(stream);
        EXPECT_EQ(Magic_EmitterToInterval1_Stream(emitter, stream, speed), Magic_Done);
        return draw(emitter);
    };
    const auto first = begin(1);
    EXPECT_NEAR(static_cast<double>(first.size()), 40, 1);
    // The births are scattered over an area of 500 by 500, so equal places mean that the state was
    // read and not played anew. Another speed doesn't fit the kept state and gives other places.
    EXPECT_EQ(begin(1), first);
    EXPECT_NE(begin(0.5f), first);
    Magic_StreamClose(stream);

    const std::string path = ::testing::TempDir() + "particle-state";
    // A state left by an earlier run would be used instead of a new one.
    std::filesystem::remove(path);
    Magic_EmitterToInterval1(emitter, path.c_str(), 1);
    const auto kept = draw(emitter);
    Magic_EmitterToInterval1(emitter, path.c_str(), 1);
    EXPECT_EQ(draw(emitter), kept);
    std::string state = Files::get().readBytes(path);
    // One flipped bit in the middle is enough to have the state made anew, with other random
    // places.
    state[state.size() / 2] ^= 1;
    Files::get().write(state, path);
    Magic_EmitterToInterval1(emitter, path.c_str(), 1);
    EXPECT_NE(draw(emitter), kept) << "a damaged state is not used";
    std::filesystem::remove(path);
}

TEST_F(Particles, aStartStateWithoutParticlesIsRestored) {
    const int emitter = load(R"({"picture": "a", "rate": 0, "life": 2})", R"("duration": 9, "looped": true, "start": 3)");
    const int stream = Magic_StreamOpenMemory(nullptr, 0, Magic_StreamWrite);
    for (int time = 0; time < 2; ++time) {
        // The first round writes a state with no particles, the second has to read it back as a
        // valid one and not take it for a failure.
        Magic_StreamRewind(stream);
        EXPECT_EQ(Magic_EmitterToInterval1_Stream(emitter, stream, 1), Magic_Done);
        EXPECT_TRUE(draw(emitter).empty());
    }
    Magic_StreamClose(stream);
}

TEST_F(Particles, boxesHoldAWholePlay) {
    const int emitter = load(R"({"picture": "a", "burst": 20, "life": 2, "speed": 100, "direction": 0, "size": 10})");
    MagicBox box;
    EXPECT_EQ(Magic_GetBBox(emitter, box), Magic_Nothing);
    Magic_SetEmitterPosition(emitter, {50, 0});
    Magic_RecalcBBox(emitter);
    ASSERT_EQ(Magic_GetBBox(emitter, box), Magic_Done);
    // 100 a second for 2 seconds leads from 50 to 250. The tolerance leaves room for the size of
    // the picture. No update is needed before, as the box is worked out for a whole play.
    EXPECT_NEAR(box.nearCorner.x, 50, 12);
    EXPECT_NEAR(box.farCorner.x, 250, 12);
    EXPECT_NEAR(box.farCorner.y, 0, 12);
}

// --- Atlases and drawing

TEST_F(Particles, picturesFindTheirPlacesInAtlases) {
    Magic_CreateAtlases(64, 30, 1, 0.1f); // rids the kit of those that other tests left
    for (MagicAtlasChange left; Magic_GetNextAtlasChange(left) == Magic_Done;) {}
    const int small = load(R"({"picture": "a"})"), both = load(R"({"picture": ["a", "b"]})");
    Magic_CreateAtlasesForEmitters(64, 30, 1, &small, 1, 0.1f);
    Magic_CreateAtlasesForEmitters(64, 30, 1, &both, 1, 0.1f);

    // What the changes make of the atlases: kind, atlas, rectangle.
    std::string changes;
    const auto follow = [&] {
        changes.clear();
        MagicAtlasChange c;
        while (Magic_GetNextAtlasChange(c) == Magic_Done) {
            const std::string picture(c.picture.begin(), c.picture.end());
            for (const int part : {c.kind, c.atlas, c.x, c.y, c.width, c.height}) changes += std::to_string(part) + " ";
            changes += picture + "|";
        }
        return changes;
    };
    // Each file's pictures are its own; one too wide shrinks by tenths, then by halves.
    EXPECT_EQ(follow(), "0 0 0 0 64 30 |2 0 0 0 40 20 AAA|0 1 0 0 64 30 |2 1 0 0 40 20 AAA|2 0 0 21 37 1 BB|");
    Magic_UnloadEmitter(small);
    EXPECT_EQ(follow(), "3 0 0 0 40 20 |");
    const int third = load(R"({"picture": "a"})");
    Magic_CreateAtlasesForEmitters(64, 30, 1, &third, 1, 0.1f);
    EXPECT_EQ(follow(), "2 0 0 0 40 20 AAA|") << "free space is used again";
    Magic_CreateAtlases(128, 128, 1, 0.1f);
    // New atlases for everybody first remove the old ones, the last one first. The first 32
    // characters hold these two removals and the start of the new atlas 0.
    EXPECT_EQ(follow().substr(0, 32), "1 1 0 0 0 0 |1 0 0 0 0 0 |0 0 0 ");
}

TEST_F(Particles, finishedAtlasesComeWithTheirFile) {
    const int file = open(fileOf(R"({"atlases": {"s": {"width": 100, "height": 50, "at": 0, "length": 3}},
        "pictures": {"p": {"atlas": "s", "part": [50, 0, 50, 25]}, "out": {"atlas": "s", "part": [60, 0, 50, 25]},
            "beside": {"width": 9, "height": 9, "at": 3, "length": 2}},
        "effects": {"e": {"emitters": [{"picture": "p", "burst": 1}]}, "other": {"emitters": [{"picture": "beside", "burst": 1}]}}})"));
    EXPECT_EQ(Magic_GetStaticAtlasCount(file), 1);
    const int emitter = keep(Magic_LoadEmitter(file, "e"));
    Magic_Update(emitter, 10);
    ASSERT_EQ(draw(emitter).size(), 1u);
    // The part starts at 50 of 100 across and covers 0 to 25 of 50 down. The first vertex is its
    // lower left corner, (0.5, 0.5), and the third its upper right one, (1, 0).
    EXPECT_EQ(vertices[0].u, 0.5f);
    EXPECT_EQ(vertices[0].v, 0.5f);
    EXPECT_EQ(vertices[2].u, 1);
    EXPECT_EQ(vertices[2].v, 0);
    MagicAtlasChange change;
    EXPECT_EQ(Magic_GetNextAtlasChange(change), Magic_Done);
    EXPECT_EQ(change.width, 100);
    EXPECT_EQ(Magic_GetNextAtlasChange(change), Magic_Done);
    EXPECT_EQ(change.picture.size(), 3u);
    // The file's atlas brings two changes, its creation and its picture. Drawing "e" has added
    // none, since its picture already has a place there.
    EXPECT_EQ(Magic_GetNextAtlasChange(change), Magic_Nothing);

    // Whoever sees the file's atlases makes none for its other pictures.
    const int other = keep(Magic_LoadEmitter(file, "other"));
    Magic_Update(other, 10);
    MagicRenderingStart start;
    // Called without making atlases first, and with true where draw passes false.
    EXPECT_EQ(Magic_PrepareRenderArrays(other, start, 0, 1, true), Magic_Done);
}

TEST_F(Particles, batchesTellWhatChanges) {
    std::array<bool, Magic_StateKinds> told{};
    // Only these three kinds are reported, which keeps the expected text short; the others stay
    // false.
    for (const int kind : {Magic_StateBlending, Magic_StateTexture, Magic_StateAddressU}) told[kind] = true;
    Magic_SetRenderStateFilter(told, true);
    const int emitter = load(R"({"picture": "a", "burst": 2}, {"picture": "a", "burst": 1}, {"picture": "a", "burst": 1, "blend": "add"},
        {"picture": "a", "burst": 1, "blend": "add", "light": 2})");
    Magic_Update(emitter, 10);
    ASSERT_EQ(draw(emitter).size(), 5u);
    // The second particle owns vertices 4 to 7, split into two triangles along the diagonal from 4
    // to 6.
    EXPECT_EQ(std::vector<uint16_t>(indices.begin() + 6, indices.begin() + 12), (std::vector<uint16_t>{4, 5, 6, 4, 6, 7}));

    std::string batches;
    MagicVertices batch;
    MagicRenderState state;
    // Relies on the draw above, as the batches are ranges of the index array it filled.
    while (Magic_GetVertices(emitter, batch) == Magic_Done) {
        while (Magic_GetNextRenderState(emitter, state) == Magic_Done)
            batches += std::to_string(state.kind) + "=" + std::to_string(state.value) + " ";
        batches += std::to_string(batch.firstIndex) + "+" + std::to_string(batch.indexCount) + " of " + std::to_string(batch.material) + "|";
    }
    // The first two emitters look alike and share a batch of 3 * 6 = 18 indices. Added blending
    // starts the next one and reports only that state. The last differs in its light, so it has
    // another material but no state to report.
    EXPECT_EQ(batches, "0=0 2=0 3=2 0+18 of 0|0=1 18+6 of 0|24+6 of 1|");
}

// --- The node

} // namespace
