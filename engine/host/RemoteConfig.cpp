/*
 * Loads named values from a JSON file in two steps: fetch() reads them into fetched_ by way of the
 * stage's scheduler, and the getters see them only once activate() has copied them to current_.
 */
#include "engine/host/RemoteConfig.h"

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

#include <chrono>

namespace engine {

namespace {

constexpr double answerSeconds = 0.1;

double now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

} // namespace

RemoteConfig& RemoteConfig::get() {
    static RemoteConfig config;
    return config;
}

void RemoteConfig::fetch(double cacheSeconds, std::function<void(bool)> done) {
    // Each fetch has its answer, also when several are under way.
    static unsigned fetches = 0;
    const auto answer = [this, cacheSeconds, done = std::move(done)](float) {
        // The age is checked when the timer fires, so the later of two overlapping fetches can use
        // what the first has just read.
        const bool success = now() - fetchedAt_ < cacheSeconds || read();
        if (done) done(success);
    };
    Stage::get().scheduler().schedule(this, std::to_string(++fetches), answer, {.interval = answerSeconds, .times = 1});
}

bool RemoteConfig::read() {
    const Files& files = Files::get();
    const std::string path = files.writableFolder() + "remote-config.json";
    // A file that doesn't exist counts as an empty map and a success. A damaged one leaves the
    // earlier values and their time untouched.
    const auto values = files.exists(path) ? valueFromJson(files.readText(path)) : Value(Value::Map());
    if (!values || !values->isMap()) {
        logError("[RemoteConfig] \"%s\" is damaged", path.c_str());
        return false;
    }
    fetched_ = *values;
    fetchedAt_ = now();
    return true;
}

bool RemoteConfig::activate() {
    if (current_ == fetched_) return false;
    current_ = fetched_;
    return true;
}

std::vector<std::string> RemoteConfig::getKeysByPrefix(std::string_view prefix) const {
    std::vector<std::string> keys;
    // Sorted keys with the same prefix stand together, so the first that differs ends the search.
    for (auto next = current_.asMap().lower_bound(prefix); next != current_.asMap().end() && next->first.starts_with(prefix); ++next)
        keys.push_back(next->first);
    return keys;
}

} // namespace engine
