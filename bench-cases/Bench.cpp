/*
 * Collects the cases that other files register before main, then runs each in a process of its
 * own, game cases first. The ordinary ones get a headless window, a stage and the test data; game
 * cases get none of these here. A case calls compare, which times both sides and prints a line; a
 * ratio above the limit is marked there and changes nothing else.
 */
#include "bench-cases/Bench.h"

#include "engine/files/Files.h"
#include "engine/host/Window.h"
#include "engine/scene/Stage.h"
#include "tools/walker/GameRun.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <limits>
#include <string>
#include <vector>

namespace bench {

namespace {

std::string asked; // a word that the names of what is measured must hold

// A static inside a function is built on first use. Cases register from static objects of other
// files, whose order among files isn't fixed, so a plain global might not exist yet.
std::vector<std::function<void()>>& cases() {
    static std::vector<std::function<void()>> all;
    return all;
}

std::vector<std::function<void()>>& gameCases() {
    static std::vector<std::function<void()>> all;
    return all;
}

// Processor time, so waiting and the work of other threads don't count.
double threadSeconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

} // namespace

double timeOf(const std::function<void()>& work) {
    const double begin = threadSeconds();
    work();
    return threadSeconds() - begin;
}

Case::Case(std::function<void()> run) { cases().push_back(std::move(run)); }

GameCase::GameCase(std::function<void()> run) { gameCases().push_back(std::move(run)); }

// With no word given asked is empty, and an empty string is found in every name.
bool isAsked(std::string_view name) { return name.find(asked) != std::string_view::npos; }

void report(std::string_view name, double seconds, double ratio, double limit) {
    std::printf("%-64s %9.3f ms  ratio %.2f, at most %g%s\n", std::string(name).c_str(), seconds * 1000, ratio, limit, ratio > limit ? "  <- above" : "");
    // Flushed at once, so the line isn't lost if the case breaks off later.
    std::fflush(stdout);
}

void compare(std::string_view name, double limit, const std::function<void()>& work, const std::function<void()>& plain) {
    // The name is first tested here, so a case's own preparations run even when it wasn't asked
    // for.
    if (!isAsked(name)) return;
    constexpr int rounds = 15;
    double best = std::numeric_limits<double>::max(), bestPlain = best;
    // One unmeasured round of each fills caches and does what happens only once.
    work();
    plain();
    for (int i = 0; i < rounds; ++i) {
        best = std::min(best, timeOf(work));
        bestPlain = std::min(bestPlain, timeOf(plain));
    }
    // The floor keeps a plain side of no measurable time from dividing by zero. 3 ms against 1.5
    // ms gives 2.00.
    report(name, best, best / std::max(bestPlain, 1e-9), limit);
}

} // namespace bench

int main(int argc, char** argv) {
    if (argc > 1) bench::asked = argv[1];
    (void)std::freopen("/dev/null", "w", stderr); // where the game logs
    // Each finds the memory as a new program does.
    const auto runAlone = [](const std::function<void()>& run) {
        // The comma makes the result 0 when run returns, so another code means that it didn't get
        // that far; the next case still runs.
        const int result = walker::inAnotherProcess([&] { return run(), 0; });
        if (result != 0) std::printf("A case broke off, code %d\n", result);
    };
    for (const auto& run : bench::gameCases()) runAlone(run);
    for (const auto& run : bench::cases())
        runAlone([&] {
            engine::Window::setHeadless(true);
            engine::Files::get().setPackageFolder((std::filesystem::read_symlink("/proc/self/exe").parent_path() / "test-data").string());
            {
                // The block destroys the stage before the window closes.
                engine::Stage stage;
                engine::Window::create("bench", {1280, 720});
                stage.screen().setDesignSize({1280, 720}, engine::ResolutionPolicy::ShowAll);
                run();
            }
            engine::Window::close();
        });
}
