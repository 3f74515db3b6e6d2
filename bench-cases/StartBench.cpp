/*
 * Measures whole runs of the game. Two cases start it as a separate program through costOf, which
 * waits for its end and asks the system for its processor time and peak memory. The third brings
 * the game up in this very process and reads the process's own clock at the first room. All of
 * them count processor time, so waiting costs nothing.
 */
#include "bench-cases/Bench.h"

#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"
#include "tools/walker/Walk.h"

#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <ctime>
#include <filesystem>
#include <string>
#include <vector>

namespace {

// What another program takes from its start to its end, on all its threads. What it says is left out.
struct Cost {
    // Also the answer for a failed run: far too large to become a minimum or to stay within a
    // limit.
    double seconds = 1e9, megabytes = 1e9;
};

Cost costOf(std::vector<std::string> command) {
    // The pointers lead into the strings of command, which was taken by value and lives until the
    // child has ended.
    std::vector<char*> arguments;
    for (auto& word : command) arguments.push_back(word.data());
    // The list of arguments must end with a null pointer.
    arguments.push_back(nullptr);
    posix_spawn_file_actions_t silence;
    posix_spawn_file_actions_init(&silence);
    for (const int output : {STDOUT_FILENO, STDERR_FILENO}) posix_spawn_file_actions_addopen(&silence, output, "/dev/null", 1, 0);
    pid_t child = 0;
    // The search path isn't used, so the first word has to be the path of a program.
    const bool started = posix_spawn(&child, arguments[0], &silence, nullptr, arguments.data(), environ) == 0;
    posix_spawn_file_actions_destroy(&silence);

    int status = 0;
    rusage usage{};
    // A child that never started isn't waited for, and one that ended with an error or by a signal
    // doesn't count.
    if (!started || wait4(child, &status, 0, &usage) != child || status != 0) return {};
    const auto seconds = [](const timeval& time) { return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) * 1e-6; };
    // Linux gives the peak in kilobytes, hence the division.
    return {seconds(usage.ru_utime) + seconds(usage.ru_stime), static_cast<double>(usage.ru_maxrss) / 1024};
}

std::string gameBesideThis() { return std::filesystem::read_symlink("/proc/self/exe").replace_filename("tollmere"); }

const bench::Case start([] {
    constexpr std::string_view name = "from start to the first picture, beside Java's own start";
    if (!bench::isAsked(name)) return;
    const walker::Home home;
    double best = 1e9, java = 1e9;
    // Both programs take turns and the fastest run of each counts, so a passing load on the
    // machine hardly matters.
    for (int i = 0; i < 7; ++i) {
        best = std::min(best, costOf({gameBesideThis(), "--headless", "--frames", "1", "--home", home.path}).seconds);
        java = std::min(java, costOf({JAVA_ROOT "/bin/java", "-XX:+UseSerialGC", "-XX:TieredStopAtLevel=1", "-version"}).seconds);
    }
    // Beside half a second.
    bench::report(name, best - java, (best - java) / 0.5, 1);
});

// Nobody takes the frames away that are drawn into memory.
const bench::Case frames([] {
    constexpr std::string_view name = "memory of a run without a display after 6000 frames, beside 400 MB";
    if (!bench::isAsked(name)) return;
    const walker::Home home;
    const Cost cost = costOf({gameBesideThis(), "--headless", "--frames", "6000", "--size", "320x148", "--home", home.path});
    // This is the highest level during the run, not that at its end: a peak of 300 MB gives 0.75.
    bench::report(name, cost.seconds, cost.megabytes / 400, 1);
});

// With Java, the local server, the packs and the whole content; on all threads, and without drawing.
const bench::GameCase toTheFirstRoom([] {
    constexpr std::string_view name = "from start to the first room, beside three seconds";
    if (!bench::isAsked(name)) return;
    const walker::Home home;
    walker::GameRun game({.home = home.path, .draw = false});
    walker::Player(game).await("a room", [] { return !walker::sight::sceneID().empty(); });
    // The clock runs from the start of the process and adds up all threads, so anything done here
    // before this case would count as well.
    const double seconds = static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
    bench::report(name, seconds, seconds / 3, 1);
});

} // namespace
