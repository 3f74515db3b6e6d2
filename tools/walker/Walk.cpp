#include "tools/walker/Walk.h"

#include "tools/walker/Album.h"
#include "tools/walker/Guidance.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"
#include "tools/walker/Wanderer.h"

#include <sys/mman.h>
#include <unistd.h>

namespace walker {

namespace {

// One life of the game: each line is done in its turn, and none leaves an error in the log.
Ending live(const Walkthrough& walkthrough, const WalkOptions& options, Progress& progress) {
    GameRun game(options.game);
    Player player(game);
    player.answers = walkthrough.answers();
    if (!options.pictures.empty()) player.habits.emplace_back(Album(player, options.pictures));
    const auto fail = [&](const std::string& complaint) { return report(game, options, complaint), Failed; };
    const bool hasManners = options.restless || options.hasty || options.poor || options.comparesLooks;
    player.insists = hasManners;
    const auto wanderer = hasManners ? std::make_unique<Wanderer>(player, walkthrough, options, progress) : nullptr;

    if (!player.await("the first scene", [] { return !sight::sceneID().empty(); })) return fail(player.complaint());
    if (wanderer) wanderer->takeUp();
    for (; progress.line < walkthrough.lines.size(); ++progress.line) {
        const Walkthrough::Line& line = walkthrough.lines[progress.line];
        if (const std::string fault = options.guided ? findFaultOfGuidance(player, line) : ""; !fault.empty()) return fail("before " + line.place + ": " + line.text + "\n  " + fault);
        const Ending ending = wanderer ? wanderer->perform(progress.line) : line.perform(player) ? Through : Failed;
        const std::vector<std::string> errors = game.takeErrors();
        if (ending == Failed || !errors.empty()) return fail(line.place + ": " + line.text + "\n  " + (ending == Failed ? player.complaint() : errors[0]));
        if (ending == Restarts) return Restarts;
        if (options.pictures.empty()) continue;
        game.passUntil(sight::isSceneOpen);
        game.savePicture(options.pictures / (options.name + "-" + std::to_string(1001 + progress.line).substr(1) + ".png"));
    }
    if (!player.settle()) return fail("at the end: " + player.complaint());
    const std::vector<std::string> errors = game.takeErrors();
    return errors.empty() ? Through : fail("at the end: " + errors[0]);
}

std::filesystem::path makeFolder() {
    std::string name = std::filesystem::temp_directory_path() / "tollmere-XXXXXX";
    return mkdtemp(name.data());
}

} // namespace

Home::Home() : path(makeFolder()) {}

Home::~Home() { std::filesystem::remove_all(path); }

void report(GameRun& game, const WalkOptions& options, const std::string& complaint) {
    const auto picture = std::filesystem::read_symlink("/proc/self/exe").replace_filename("failed-" + options.name + ".png");
    game.savePicture(picture);
    std::printf("FAILED %s\n  %s\n%s  picture: %s\n", options.name.c_str(), complaint.c_str(), sight::describe().c_str(), picture.c_str());
}

bool walk(const Walkthrough& walkthrough, const WalkOptions& asked) {
    const Home home;
    WalkOptions options = asked;
    options.game.home = home.path;
    options.game.storyJump = walkthrough.start;
    void* shared = mmap(nullptr, sizeof(Progress), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    Progress& progress = *new (shared) Progress;
    int ending = Restarts;
    for (; ending == Restarts; options.game.storyJump.clear()) ending = inAnotherProcess([&] { return live(walkthrough, options, progress); });
    if (ending != Through && progress.line < walkthrough.lines.size())
        std::printf("  %s ended with code %d at %s, in life %u\n", options.name.c_str(), ending, walkthrough.lines[progress.line].place.c_str(), progress.lives);
    if (options.kills) std::printf("%s: killed %u times\n", options.name.c_str(), progress.lives - 1);
    munmap(shared, sizeof(Progress));
    const std::string notes = Looks::notesIn(home.path);
    std::fputs(notes.c_str(), stdout);
    return ending == Through && notes.empty();
}

} // namespace walker
