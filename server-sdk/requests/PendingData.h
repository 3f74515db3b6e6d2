#pragma once

#include "server-sdk/Json.h"
#include "server-sdk/Object.h"

#include <mutex>
#include <string>

namespace VXN::Utils {

// Records that go along with every request until the server has confirmed them, restarts included.
// Each is {"key": text, "val": text}. Callable from any thread.
class PendingData {
public:
    // A player who never goes online drops the oldest.
    static constexpr size_t Capacity = 1000;

    PendingData(const Object* owner, std::string name);

    void Add(const std::string& key, const std::string& value);
    // What the next request carries: the same records again until they are confirmed.
    Json Get();
    // The server has the first of what Get returned.
    void Confirm(size_t count);
    void Clear();

private:
    void Load();
    void Save() const;

    const Object* owner_;
    std::string name_;
    Json pending_ = Json::array();
    Json inFlight_ = Json::array();
    std::mutex lock_;
};

} // namespace VXN::Utils
