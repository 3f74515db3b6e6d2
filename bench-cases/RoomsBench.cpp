/*
 * Goes round five rooms to measure two things: the time to open them, beside reading, parsing and
 * decoding their files, and whether the heap grows after many changes. The files are found by
 * searching each room's view for its resources. The memory part comes last and goes on with the
 * same running game.
 */
#include "bench-cases/Bench.h"

#include "Classes/Director/GameDirector.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"
#include "tools/walker/Walk.h"

#include <malloc.h>
#include <rapidjson/document.h>

#include <regex>

namespace {

// No room follows itself, not even from the last back to the first, so each opening is a real
// change of room.
const std::string rooms[] = {"FOYER", "TERRACE", "PARLOR", "GARDEN", "KITCHEN"};

void open(walker::GameRun& game, const std::string& room) {
    GameDirector& director = GameDirector::getInstance();
    director.openGameScene(room, "DEFAULT", false);
    // The new scene's name alone is not enough: the director must also be ready for the next
    // request, or the following opening would come too early.
    game.passUntil([&] { return walker::sight::sceneID() == room && director.isGameSceneReadyToOpenNewScene(); });
}

// The view, and the pictures that it shows.
std::vector<std::string> filesOf(std::string room) {
    // The room was taken by value, so it can be changed in place: FOYER leads to
    // data/views/foyer_default.json.
    std::ranges::transform(room, room.begin(), [](char letter) { return std::tolower(letter); });
    std::vector<std::string> files{"data/views/" + room + "_default.json"};
    const std::string view = engine::Files::get().readText(files[0]);
    const std::regex resource("\"res_id\": \"(\\w+)\"");
    for (std::sregex_iterator found(view.begin(), view.end(), resource), end; found != end; ++found) {
        // The view names resources by ID, and the database turns these into paths; only pictures
        // are kept, each once for a room.
        const std::string path = BGameManager::getInstance()->getResourceManager()->getResPath((*found)[1].str());
        if (path.ends_with(".png") && std::ranges::count(files, path) == 0) files.push_back(path);
    }
    return files;
}

double bytesHeld() {
    // Counts what is in use in the heap and in separately mapped blocks; freed memory that the
    // allocator keeps is left out. The fields of mallinfo2 are wide enough for more than 2 GB.
    const auto heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd);
}

// From the request until the room has faded in, with every frame between but without drawing them.
const bench::GameCase changingRooms([] {
    constexpr std::string_view opening = "opening five rooms, beside parsing and decoding their files", memory = "memory after 500 changes of room, beside that after 50";
    if (!bench::isAsked(opening) && !bench::isAsked(memory)) return;
    const walker::Home home;
    walker::GameRun game({.home = home.path, .draw = false});
    walker::Player(game).settle();
    const auto goRound = [&](int times) {
        for (int round = 0; round < times; ++round)
            for (const std::string& room : rooms) open(game, room);
    };

    std::vector<std::string> files;
    for (const std::string& room : rooms) std::ranges::copy(filesOf(room), std::back_inserter(files));
    bench::compare(opening, 3, [&] { goRound(1); }, [&] {
        for (const std::string& file : files) {
            const std::string bytes = engine::Files::get().readBytes(file);
            if (file.ends_with(".png")) bench::use(engine::Image::decode(bytes).get());
            else bench::use(rapidjson::Document().Parse(bytes.c_str()).HasParseError());
        }
    });

    if (!bench::isAsked(memory)) return;
    // Ten rounds of five rooms are 50 changes, enough to fill what is loaded once and kept. The 90
    // rounds after them make it 500.
    goRound(10);
    const double early = bytesHeld();
    goRound(90);
    // Growth from 200 MB to 210 MB would give just 1.05.
    bench::report(memory, 0, bytesHeld() / early, 1.05);
});

} // namespace
