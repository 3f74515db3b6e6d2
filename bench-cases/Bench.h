#pragma once

#include <functional>
#include <string_view>

// Measures work beside the unavoidable part of it, in one run.
namespace bench {

// Runs both in turn, several times, and prints a line ending in "ratio 2.8, at most 4".
// Only the calling thread's own time counts, and of each the best round.
void compare(std::string_view name, double limit, const std::function<void()>& work, const std::function<void()>& plain);

// For what can't be measured that way: the calling thread's seconds, whether the run was asked for this, and its line.
double timeOf(const std::function<void()>& work);
bool isAsked(std::string_view name);
void report(std::string_view name, double seconds, double ratio, double limit);

// Adds a function to the run: `static const bench::Case sprites([] { ... bench::compare(...); });`
struct Case {
    explicit Case(std::function<void()> run);
};

// The same for a case that starts the whole game, which gets a process of its own.
struct GameCase {
    explicit GameCase(std::function<void()> run);
};

// Keeps the compiler from leaving a computation out.
template <class T> void use(const T& value) { asm volatile("" : : "r,m"(value) : "memory"); }

} // namespace bench
