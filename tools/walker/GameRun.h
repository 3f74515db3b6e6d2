#pragma once

#include "engine/core/Geometry.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <random>
#include <string>
#include <vector>

namespace engine { class Application; class Host; }
namespace gameserver { class GameServer; }

namespace walker {

// The real game and its server in this process, from the launch until the window closes. Time moves only when it is stepped.
// One for a process: the game's managers live as long as that. See inAnotherProcess for more.
class GameRun {
public:
    struct Options {
        std::filesystem::path home;            // the phone's files and the server's players, which outlast the run
        std::string data = "data";             // a folder beside the program, or elsewhere by its whole path
        std::string storyJump;                 // where the player begins; empty: where the last run ended
        engine::Size window{1280, 591};
        std::vector<std::string> device;       // "language=fr", "inset.left=80": see Setting.java
        int energy = 0;                        // a new player's, in place of what the server gives
        unsigned seed = 1;
        bool show = false;                     // in a window, at a person's pace
        bool threads = false;                  // the phone answers and sounds on threads of its own, in real time
        bool stutters = false;                 // as a slow phone does: some frames take up to half a second
        bool draw = true;                      // now and then; else only for a picture
        bool paint = true;                     // else such frames leave no pixels, and a picture lacks what is drawn only once
        std::function<void(gameserver::GameServer&)> beforeLaunch;
    };
    static constexpr double frameTime = 1.0 / 60;

    explicit GameRun(const Options& options);
    ~GameRun();

    // A frame. Whatever the server or a thread is at takes next to none of the game's time.
    void step();
    void pass(double seconds);
    // False when it hasn't come true within so many of the game's seconds.
    bool passUntil(const std::function<bool()>& isTrue, double seconds = 30);
    // Without the time spent waiting for what runs beside the game.
    double time() const { return time_; }
    bool hasEnded() const { return ended_; }

    void savePicture(const std::filesystem::path& file);
    // The error lines of the log since this was last asked.
    std::vector<std::string> takeErrors();

    gameserver::GameServer& server() { return *server_; }
    engine::Application& application();
    // For a server that is told not to answer.
    void setWaitsForServer(bool waits) { waitsForServer_ = waits; }

private:
    void frame(double seconds, bool draw);

    std::unique_ptr<gameserver::GameServer> server_;
    std::unique_ptr<engine::Host> host_;
    std::minstd_rand chance_;
    double time_ = 0;
    int frames_ = 0, framesWaited_ = 0;
    bool show_, stutters_, draws_, paints_, waitsForServer_ = true, ended_ = false;
};

// Runs the work in a copy of this process, which must not have run the game, and answers its exit code; above 128 for a crash.
int inAnotherProcess(const std::function<int()>& work);

} // namespace walker
