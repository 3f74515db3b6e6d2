#pragma once

#include "engine/core/Value.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Values that the game's makers can change from afar. On the desktop they are those of remote-config.json in the
// writable folder, a map of names to values; without that file there are none.
class RemoteConfig {
public:
    static RemoteConfig& get();

    // Calls back a little later, on the main thread, and tells whether there is an answer. What was fetched less than so
    // many seconds ago is not fetched again.
    void fetch(double cacheSeconds, std::function<void(bool success)> done);
    // Makes the values fetched last the current ones; false where they are already.
    bool activate();

    // In ascending order.
    std::vector<std::string> getKeysByPrefix(std::string_view prefix) const;
    // Empty where there is no such value.
    std::string getString(std::string_view key) const { return current_[key].asText(); }

private:
    bool read();

    Value fetched_, current_;
    double fetchedAt_ = -1e18; // seconds of a steady clock
};

} // namespace engine
