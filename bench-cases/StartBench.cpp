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

// The CPU time that another program takes on all its threads, from its start to its end. What it says is left out.
double secondsOf(std::vector<std::string> command) {
    std::vector<char*> arguments;
    for (auto& word : command) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    posix_spawn_file_actions_t silence;
    posix_spawn_file_actions_init(&silence);
    for (const int output : {STDOUT_FILENO, STDERR_FILENO}) posix_spawn_file_actions_addopen(&silence, output, "/dev/null", 1, 0);
    pid_t child = 0;
    const bool started = posix_spawn(&child, arguments[0], &silence, nullptr, arguments.data(), environ) == 0;
    posix_spawn_file_actions_destroy(&silence);

    int status = 0;
    rusage usage{};
    if (!started || wait4(child, &status, 0, &usage) != child || status != 0) return 1e9;
    const auto seconds = [](const timeval& time) { return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) * 1e-6; };
    return seconds(usage.ru_utime) + seconds(usage.ru_stime);
}

const bench::Case start([] {
    constexpr std::string_view name = "from start to the first picture, beside Java's own start";
    if (!bench::isAsked(name)) return;
    const auto home = std::filesystem::temp_directory_path() / ("bench-" + std::to_string(getpid()));
    const std::string game = std::filesystem::read_symlink("/proc/self/exe").replace_filename("tollmere");
    double best = 1e9, java = 1e9;
    for (int i = 0; i < 7; ++i) {
        best = std::min(best, secondsOf({game, "--headless", "--frames", "1", "--home", home}));
        java = std::min(java, secondsOf({JAVA_ROOT "/bin/java", "-XX:+UseSerialGC", "-XX:TieredStopAtLevel=1", "-version"}));
    }
    std::filesystem::remove_all(home);
    // Beside half a second.
    bench::report(name, best - java, (best - java) / 0.5, 1);
});

// With Java, the local server, the packs and the whole content; on all threads, and without drawing.
const bench::GameCase toTheFirstRoom([] {
    constexpr std::string_view name = "from start to the first room, beside three seconds";
    if (!bench::isAsked(name)) return;
    const walker::Home home;
    walker::GameRun game({.home = home.path, .draw = false});
    walker::Player(game).await("a room", [] { return !walker::sight::sceneID().empty(); });
    const double seconds = static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
    bench::report(name, seconds, seconds / 3, 1);
});

} // namespace
