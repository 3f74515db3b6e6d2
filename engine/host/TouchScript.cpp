/*
 * Replays scripted input against the running game. load() turns lines into timed events, splitting
 * taps and drags into steps of a single finger, and sorts them. play() adds the seconds to a clock
 * of its own and performs what has come due, each event once. Touches go to the stage's
 * dispatcher, text and keys to the text input, keys to the dispatcher as well, and platform events
 * to the application. load() belongs before play(), which walks the sorted list by index.
 */
#include "engine/host/TouchScript.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/host/Application.h"
#include "engine/host/KeyMap.h"
#include "engine/input/EventDispatcher.h"
#include "engine/input/TextInput.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <fstream>
#include <sstream>

namespace engine {

namespace {

constexpr double fingerStep = 1.0 / 60;

// addLine() checks the number of arguments against this table, which lets perform() index them
// unchecked. A new kind also needs its branch in perform(), or it is taken for a key.
constexpr struct { std::string_view kind; size_t arguments; } kinds[] = {
    {"tap", 2}, {"down", 3}, {"move", 3}, {"up", 3}, {"drag", 5}, {"key", 1}, {"text", 1},
    {"link", 1}, {"token", 1}, {"registered", 0}, {"background", 0}, {"foreground", 0}, {"memory", 0},
};

Vec2 place(const std::vector<std::string>& arguments, size_t first) {
    return {static_cast<float>(toDouble(arguments[first])), static_cast<float>(toDouble(arguments[first + 1]))};
}

std::vector<std::string> fingerAt(const Vec2& place) { return {"0", toText(place.x), toText(place.y)}; }

} // namespace

bool TouchScript::load(const std::string& path) {
    std::ifstream file(path);
    if (!file) {
        logError("[TouchScript::load] can't read \"%s\"", path.c_str());
        return false;
    }
    std::string line;
    for (int number = 1; std::getline(file, line); ++number) {
        // Blank lines and comments are sorted out before addLine() sees them, but they count for
        // the line number.
        if (trimmed(line).empty() || trimmed(line).starts_with('#') || addLine(line, number)) continue;
        logError("[TouchScript::load] \"%s\" line %d makes no sense", path.c_str(), number);
        return false;
    }
    // Stable, so that events of the same time keep the order of the script.
    std::stable_sort(events_.begin(), events_.end(), [](const Event& a, const Event& b) { return a.time < b.time; });
    return true;
}

bool TouchScript::addLine(const std::string& line, int number) {
    std::istringstream words(line);
    std::string time, kind, word;
    // Words are split at white space, so "text" takes one word; a second makes the line invalid.
    words >> time >> kind;
    std::vector<std::string> arguments;
    while (words >> word) arguments.push_back(word);

    const auto known = std::find_if(std::begin(kinds), std::end(kinds), [&](const auto& k) { return k.kind == kind; });
    if (known == std::end(kinds) || arguments.size() != known->arguments || !leadingNumber(time)) return false;
    const double at = toDouble(time);

    if (kind == "tap") {
        events_.push_back({at, "down", fingerAt(place(arguments, 0)), number});
        // The finger rests for three steps, 0.05 s: a tap at 0.5 is lifted at 0.55.
        events_.push_back({at + 3 * fingerStep, "up", fingerAt(place(arguments, 0)), number});
        return true;
    }
    if (kind != "drag") {
        events_.push_back({at, kind, arguments, number});
        return true;
    }
    const Vec2 from = place(arguments, 0), to = place(arguments, 2);
    // A drag of 0.4 s makes 24 moves. At least one is made however short the time, which also
    // keeps the division below from being by zero.
    const int steps = std::max(1, static_cast<int>(toDouble(arguments[4]) / fingerStep));
    events_.push_back({at, "down", fingerAt(from), number});
    for (int i = 1; i <= steps; ++i)
        events_.push_back({at + i * fingerStep, "move", fingerAt(from.lerp(to, float(i) / float(steps))), number});
    // Lifted one step after the last move, when the finger has already arrived.
    events_.push_back({at + (steps + 1) * fingerStep, "up", fingerAt(to), number});
    return true;
}

void TouchScript::play(double seconds, Application& application) {
    // After a long frame several events may be due; they are then performed in order within this
    // one call.
    time_ += seconds;
    while (next_ < events_.size() && events_[next_].time <= time_) perform(events_[next_++], application);
}

void TouchScript::perform(const Event& event, Application& application) {
    Stage& stage = Stage::get();
    EventDispatcher& input = stage.events();
    // Kinds without arguments fall back to their own name, so the reference is valid for them too.
    const std::string& first = event.arguments.empty() ? event.kind : event.arguments[0];
    if (event.kind == "down") return input.touch(TouchPhase::Began, toInt(first), place(event.arguments, 1));
    if (event.kind == "move") return input.touch(TouchPhase::Moved, toInt(first), place(event.arguments, 1));
    if (event.kind == "up") return input.touch(TouchPhase::Ended, toInt(first), place(event.arguments, 1));
    if (event.kind == "text") return TextInput::get().insert(first);
    if (event.kind == "link") return application.onDeepLink(first);
    if (event.kind == "token") return application.onPushToken(first);
    if (event.kind == "memory") return application.onLowMemory();
    if (event.kind == "registered") return application.onNotificationSettingsRegistered();
    if (event.kind == "background") return application.goToBackground();
    if (event.kind == "foreground") return application.comeToForeground();
    const KeyCode key = keyFromName(first);
    // What is left is a key. The text input is asked first, and the dispatcher gets the press only
    // if that answers false; the release it gets in either case.
    if (!TextInput::get().key(key)) input.dispatchKey(key, true);
    input.dispatchKey(key, false);
}

} // namespace engine
