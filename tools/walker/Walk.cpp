#include "tools/walker/Walk.h"

#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/TeleportsController.h"
#include "Classes/Story/StoryLine.h"
#include "tools/walker/Haste.h"
#include "tools/walker/Player.h"
#include "tools/walker/Poverty.h"
#include "tools/walker/Search.h"
#include "tools/walker/Sight.h"

#include <sys/mman.h>
#include <unistd.h>

#include <random>

namespace walker {

namespace {

enum Ending { Through, Failed, Restarts = 10 };

// What outlasts a restart of the game.
struct Progress {
    size_t line = 0, lastInPlainView = 0;
    size_t lastDisturbed = SIZE_MAX;
    unsigned lives = 0;
};

// One life of the game.
class Life {
public:
    Life(const Walkthrough& walkthrough, const WalkOptions& options, Progress& progress)
        : lines_(walkthrough.lines), options_(options), progress_(progress), game_(options.game), player_(game_),
          chance_(options.game.seed * 1000 + progress.lives), isLost_(progress.lives++ > 0) {
        if (options.hasty) player_.habits.emplace_back([this] { return haste_(); });
        if (options.poor) player_.habits.emplace_back([this] { return poverty_(); });
        for (size_t i = 0; i < lines_.size(); ++i) {
            if (lines_[i].verb == "choose" || lines_[i].verb == "reply") player_.answers.insert(lines_[i].words[0]);
            if (i < progress.line && (lines_[i].verb == "mind" || lines_[i].verb == "forget")) perform(i);
            if (i < progress.line && lines_[i].verb == "memory") player_.memory = lines_[i].words[0];
        }
    }

    Ending live() {
        if (!player_.await("the first scene", [] { return !sight::sceneID().empty(); })) return fail(player_.complaint());
        if (options_.kills && isLost_) turnBackToBookmark();
        while (progress_.line < lines_.size()) {
            const size_t line = progress_.line;
            if (!isLost_ && !sight::isInCloseup()) progress_.lastInPlainView = line;
            if (options_.kills && !isLost_) putBookmark();
            haste_.setCalm(isLost_);
            const bool wasLost = isLost_, isExpectation = lines_[line].verb == "expect";
            const bool isDone = isLost_ ? findBack() : isLeftUnread(line) || hasMemoryRunOut(line) || performRestlessly(line) || hasStoryRunAhead(line);
            if (restarts_) return Restarts;
            if (wasLost && !isLost_) isUnsure_ = true;
            else if (isDone && isExpectation) isUnsure_ = hasPassedOver_ = false;
            if (isLost_ && !isDone && progress_.lastDisturbed == line && !std::exchange(triedAgain_, true)) continue;
            // Whoever has left a room and come back may find that people have gone, and that the hints have moved on.
            // And a tap that was found again may do something else now, as where a lid has shut meanwhile.
            if (!isDone && !isLost_ && (options_.hasty || options_.poor || wasDisturbedInThisRoom(line) || std::exchange(isUnsure_, false))) {
                isLost_ = true;
                continue;
            }
            const std::vector<std::string> errors = game_.takeErrors();
            // Whoever is ahead of a text may never read it, nor what follows from it at once. Whether the story goes on shows at the next lines.
            const bool mayPassOver = options_.hasty && isExpectation && lines_[line].words.size() == 1 && line + 1 < lines_.size();
            if (!isDone && errors.empty() && mayPassOver && (!std::exchange(hasPassedOver_, true) || lines_[line - 1].verb == "expect")) {
                ++progress_.line;
                continue;
            }
            if (!isDone || !errors.empty()) return fail(lines_[line].place + ": " + lines_[line].text + "\n  " + (isDone ? errors[0] : player_.complaint()));
            if (!options_.pictures.empty()) game_.savePicture(options_.pictures / (options_.name + "-" + std::to_string(1001 + line).substr(1) + ".png"));
            ++progress_.line;
        }
        if (!player_.settle()) return fail("at the end: " + player_.complaint());
        const std::vector<std::string> errors = game_.takeErrors();
        return errors.empty() ? Through : fail("at the end: " + errors[0]);
    }

private:
    Ending fail(const std::string& complaint) {
        report(game_, options_, complaint);
        return Failed;
    }

    // It is saved with the game's progress, and so tells after a kill how much has to be played again.
    void putBookmark() const {
        PlayerProfile::getInstance().setIntToTag("PLAYER", "WALKER_LINE", static_cast<int>(progress_.line));
        PlayerProfile::getInstance().setIntToTag("PLAYER", "WALKER_PLAIN_VIEW", static_cast<int>(progress_.lastInPlainView));
    }

    void turnBackToBookmark() {
        progress_.line = PlayerProfile::getInstance().getIntFromTag("PLAYER", "WALKER_LINE", 0);
        progress_.lastInPlainView = PlayerProfile::getInstance().getIntFromTag("PLAYER", "WALKER_PLAIN_VIEW", 0);
    }

    bool wasDisturbedInThisRoom(size_t line) const {
        const size_t disturbed = progress_.lastDisturbed;
        if (disturbed >= line || lines_[line].verb == "expect") return false;
        return std::none_of(&lines_[disturbed + 1], &lines_[line] + 1, [](const auto& later) { return later.verb == "go"; });
    }

    // Who waits until the deed is paid may have seen the memory end, and its points with it.
    bool hasMemoryRunOut(size_t line) const {
        return options_.poor && lines_[line].verb == "expect" && lines_[line].words.size() == 1 && isBackFromMemory() && MemoriesManager::getInstance().checkIsMemoryCompleted(player_.memory);
    }

    // A detour may have led through the next rooms' dialogs already; the hints go on from there.
    bool hasStoryRunAhead(size_t line) const { return progress_.lastDisturbed != SIZE_MAX && lines_[line].verb == "hint" && isNextPointReached(line); }

    bool isNextPointReached(size_t line) const {
        const auto next = std::find_if(lines_.begin() + line, lines_.end(), [](const auto& later) { return later.verb == "expect" && later.words.size() == 1; });
        return next != lines_.end() && StoryLine::getInstance().isPointReached(next->words[0]);
    }

    // In haste, the next deed doesn't always wait for a text to end.
    bool isLeftUnread(size_t line) { return options_.hasty && lines_[line].verb == "expect" && lines_[line].words[0].starts_with("BB_") && chance_() % 2; }

    // What was refused for lack of energy is done again once there is some.
    bool perform(size_t line) {
        const bool tells = options_.restless || options_.hasty || options_.poor;
        if (tells) std::printf("%.1f %s: %s\n", game_.time(), lines_[line].place.c_str(), lines_[line].text.c_str());
        const double patience = player_.patience;
        bool isDone = false;
        for (int refusals = -1; refusals != poverty_.refusals(); player_.patience = 3) {
            refusals = poverty_.refusals();
            isDone |= lines_[line].perform(player_);
            // The refusal may come a moment after the deed.
            if (options_.poor && Poverty::isNear()) player_.settle();
        }
        player_.patience = patience;
        if (tells && !isDone) std::printf("  %s\n%s", player_.complaint().c_str(), isLost_ ? "" : sight::describe().c_str());
        return isDone;
    }

    // Now and then, a moment after the last deed and in the middle of whatever that began; in haste, as soon as there is something to read.
    bool performRestlessly(size_t line) {
        if ((!options_.restless && !options_.hasty) || (progress_.lastDisturbed != SIZE_MAX && line <= progress_.lastDisturbed) || chance_() % 5 != 0) return perform(line);
        const double moment = game_.time() + std::exponential_distribution(1.2)(chance_);
        bool isCalled = false;
        player_.isCalledAway = [&] { return isCalled = game_.time() > moment || (options_.hasty && sight::hud() && sight::hud()->getBlackBar()); };
        const bool isDone = perform(line);
        player_.isCalledAway = nullptr;
        if (isDone || !isCalled) return isDone;

        progress_.lastDisturbed = line;
        isLost_ = true;
        triedAgain_ = false;
        restarts_ = options_.restless && chance_() % 2 == 0;
        std::printf("  %s at %s: %s\n", restarts_ ? "restarted" : "went away", lines_[line].place.c_str(), lines_[line].text.c_str());
        std::fflush(stdout);
        if (restarts_ && options_.kills) std::_Exit(Restarts);
        if (!restarts_) leaveAndReturn();
        return false;
    }

    // Whoever is back from a memory stays where that is, for the story may shut the ways behind him.
    bool isBackFromMemory() const { return !player_.memory.empty() && !MemoriesManager::getInstance().isCurrentlyInMemories(); }

    // In haste, perhaps from several rooms away.
    void leaveAndReturn() {
        const std::string here = sight::sceneID();
        if (here.empty() || isBackFromMemory()) return;
        do leave();
        while (options_.hasty && chance_() % 2);
        player_.go(here);
    }

    void leave() {
        if (sight::sceneID().empty()) return;
        engine::Node* way = sight::find("btn_back");
        for (QVSceneTeleport* exit : sight::session()->getTeleportsController()->getTeleports())
            if (exit->isTeleportEnabled() && exit->getTeleportSceneType() == ST_LOCATION && (!way || chance_() % 2)) way = exit;
        if (!way || !sight::locks().empty() || !sight::takesTouches(*way) || !player_.tapNode(*way)) return;
        player_.settle();
    }

    // The line as it is; else after those since the last plain view, or since the room or the one before it was entered.
    // What is gone or done is passed over.
    bool findBack() {
        const size_t line = progress_.line;
        // A hint shows from anywhere, and so doesn't tell that the player is back.
        if (lines_[line].verb == "hint") return true;
        // Nor does a line that is passed over.
        if (!lines_[line].onlyAfter.empty() && player_.settle() && !lines_[line].applies()) return true;
        // Nor what the story has left behind.
        if (lines_[line].verb != "mind" && lines_[line].verb != "forget" && player_.settle() && isNextPointReached(line)) return true;
        const auto enteredBefore = [this](size_t at) {
            while (at > 0 && (lines_[at].verb != "go" || !lines_[at].applies())) --at;
            return at;
        };
        const size_t entered = enteredBefore(line - (line > 0 && lines_[line].verb == "go")), enteredEarlier = enteredBefore(entered - (entered > 0));
        const auto hasLedOn = [&] { return lines_[line].verb != "expect" && isNextPointReached(line); };
        const double patience = std::exchange(player_.patience, 6);
        player_.isExploring = true;
        if (lines_[line].verb == "expect" && lines_[line].words.front() == "scene") player_.go(lines_[line].words.back());
        for (const size_t from : {line, progress_.lastInPlainView, entered, enteredEarlier}) {
            repeat(from, line, {"hint"}, from == enteredEarlier);
            isLost_ = !perform(line);
            if (!isLost_ || hasLedOn()) break;
        }
        if (isLost_ && !hasLedOn()) isLost_ = !performInACloseup(line);
        for (int hints = 0; isLost_ && !hasLedOn() && !isBackFromMemory() && hints < 12 && player_.followHint(); ++hints) {
            if (hints % 2) player_.followHint(); // before a lid falls shut again
            if (player_.settle() && isInSearch()) search(player_); // it may be the only way out
            isLost_ = !perform(line);
        }
        player_.patience = patience;
        player_.isExploring = false;
        // Nor does what is expected.
        return lines_[line].verb != "expect" || !std::exchange(isLost_, true) || perform(line);
    }

    void repeat(size_t from, size_t line, const std::set<std::string>& butFor, bool looksAround = false) {
        for (; from < line; ++from)
            if (!butFor.contains(lines_[from].verb) && !perform(from) && looksAround) inEachCloseup([&] { return perform(from); });
    }

    static bool isInSearch() { return sight::session() && sight::session()->getSessionLogic()->getSceneType() == ST_HIDDEN; }

    // An item that has opened a close-up is used up: the player looks into those of the room, and goes on there as before.
    bool performInACloseup(size_t line) {
        return inEachCloseup([&] {
            if (perform(line)) return true;
            repeat(progress_.lastInPlainView, line, {"hint", "close", "back", "go"});
            return perform(line);
        });
    }

    // Until the deed is done in one, which stays open then.
    bool inEachCloseup(const std::function<bool()>& deed) {
        if (!player_.settle() || sight::isInCloseup() || !sight::session()) return false;
        // One of them may lead out of the room.
        for (const std::string& name : std::vector(sight::session()->getCatcherNodesNames())) {
            engine::Node* opener = name.starts_with("cr_cu_") ? sight::find(name) : nullptr;
            if (!opener || !sight::takesTouches(*opener) || !player_.tap(name)) continue;
            if (deed()) return true;
            if (sight::isInCloseup()) player_.closeCloseup();
            player_.settle();
        }
        return false;
    }

    const std::vector<Walkthrough::Line>& lines_;
    const WalkOptions& options_;
    Progress& progress_;
    GameRun game_;
    Player player_;
    std::mt19937 chance_;
    Haste haste_{player_, static_cast<unsigned>(chance_())};
    Poverty poverty_{player_, static_cast<unsigned>(chance_())};
    bool isLost_, isUnsure_ = false, hasPassedOver_ = false, restarts_ = false, triedAgain_ = true;
};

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
    for (; ending == Restarts; options.game.storyJump.clear()) ending = inAnotherProcess([&] { return Life(walkthrough, options, progress).live(); });
    if (ending != Through && progress.line < walkthrough.lines.size())
        std::printf("  %s ended with code %d at %s, in life %u\n", options.name.c_str(), ending, walkthrough.lines[progress.line].place.c_str(), progress.lives);
    if (options.kills) std::printf("%s: killed %u times\n", options.name.c_str(), progress.lives - 1);
    munmap(shared, sizeof(Progress));
    return ending == Through;
}

} // namespace walker
