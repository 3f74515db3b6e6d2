/*
 * Measures opening rooms and saving early and late in the story, and reports the late times as
 * multiples of the early ones. Each chapter is played in a process of its own, because the
 * director, the profile and the story line are single instances that would carry one player's
 * progress into the next measurement. The results come back through memory that the processes
 * share.
 */
#include "bench-cases/Bench.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Server/ServerCommunicator.h"
#include "Classes/Story/StoryLine.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"
#include "tools/walker/Walk.h"

#include <sys/mman.h>

namespace {

struct Costs {
    // High enough that the first measured time replaces them; after that the smallest of the ten
    // rounds stays.
    double opening = 1e9, saving = 1e9;
};

// The same rooms and the same changes, for a player who has so much of the story behind them.
void measure(const std::string& jump, const std::string& chapter, Costs& costs) {
    const walker::Home home;
    walker::GameRun game({.home = home.path, .storyJump = jump, .draw = false});
    walker::Player(game).settle();
    // A jump counts all that came before to the chapter it leads to; whoever plays on has each chapter's own behind them.
    if (chapter != jump) PlayerProfile::getInstance().switchChapter(chapter, false, false, false, true);
    walker::Player(game).settle();
    GameDirector& director = GameDirector::getInstance();
    for (int round = 0; round < 10; ++round) {
        costs.opening = std::min(costs.opening, bench::timeOf([&] {
            for (const char* room : {"PARLOR", "GARDEN", "KITCHEN"}) {
                director.openGameScene(room, "DEFAULT", false);
                game.passUntil([&] { return walker::sight::sceneID() == room && director.isGameSceneReadyToOpenNewScene(); });
            }
        }));
        costs.saving = std::min(costs.saving, bench::timeOf([&] {
            // The round is part of the name, so every round adds a new point instead of repeating
            // a known one.
            StoryLine::getInstance().notifyStoryPointReached("BENCH_" + std::to_string(round) + "@TAKEN");
            PlayerProfile::getInstance().setSessionInt("BENCH", round);
            director.getServerCommunicator()->forceSendRequest({}, {});
        }));
        // Outside both timings, so what this frame does counts for neither.
        game.pass(1);
    }
}

const bench::GameCase lateInTheStory([] {
    constexpr std::string_view opening = "opening rooms in chapter 40, beside chapter 1", saving = "saving in chapter 40, beside chapter 1";
    if (!bench::isAsked(opening) && !bench::isAsked(saving)) return;
    // Ordinary memory would be copied for the other process and its results lost; a shared mapping
    // shows them here too.
    void* shared = mmap(nullptr, 2 * sizeof(Costs), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    // The names refer straight into the mapping, and the starting values must be there before a
    // process takes its first minimum.
    auto& [early, late] = *new (shared) std::array<Costs, 2>;
    walker::inAnotherProcess([&] { return measure("CH1", "CH1", early), 0; });
    walker::inAnotherProcess([&] { return measure("CH39", "CH40", late), 0; });
    bench::report(opening, late.opening, late.opening / early.opening, 1.5);
    bench::report(saving, late.saving, late.saving / early.saving, 1.5);
});

} // namespace
