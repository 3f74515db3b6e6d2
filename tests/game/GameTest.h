#pragma once

#include "tools/walker/GameRun.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"
#include "tools/walker/Walk.h"

#include <gmock/gmock.h>

#include <optional>

namespace sight = walker::sight;

// Plays the real game against its server, on the game's own content with tests/game/data laid over it.
// The game starts once in a process, so ./check gives each of these tests its own. An error line in the log fails the test.
class GameTest : public testing::Test {
protected:
    GameTest();
    void TearDown() override;

    // Launches the game, and nothing more.
    void launch();
    // Launches it unless that is done, goes past the loading screen, and lets the scene come to rest. False, with a failure, if it doesn't.
    // A new player begins in a bare room, TEST_START, unless the options name a story jump.
    [[nodiscard]] bool start();
    [[nodiscard]] bool start(const std::string& scene, const std::string& mode = "DEFAULT");
    [[nodiscard]] bool open(const std::string& scene, const std::string& mode = "DEFAULT");
    // A life of the game before the test's own, on the same phone: the steps launch it, and the window is closed after them.
    void inAnEarlierLife(const std::function<void()>& steps);

    walker::GameRun& game() { return *game_; }
    walker::Player& player() { return *player_; }
    void pass(double seconds) { game_->pass(seconds); }
    // For EXPECT_TRUE(did(player().tap("cr_box"))): says what went wrong, and what is on the screen.
    testing::AssertionResult did(bool succeeded);
    // Lines of a walkthrough.
    testing::AssertionResult play(const std::string& lines);
    // As if the story had come to these points by itself.
    static void reach(std::initializer_list<const char*> points);
    // The error lines so far, which then no longer fail the test.
    std::vector<std::string> takeErrors() { return game_->takeErrors(); }
    // Leaves pictures/SUITE/TEST/NAME.png beside the program, to be looked at. The folders keep tests that run side by side out of each other's files.
    std::filesystem::path picture(const std::string& name);

    walker::GameRun::Options options; // to be changed before the launch

private:
    walker::Home home_;
    std::optional<walker::GameRun> game_;
    std::optional<walker::Player> player_;
};
