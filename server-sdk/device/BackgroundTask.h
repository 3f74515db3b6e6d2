#pragma once

#include "server-sdk/Object.h"

#include <cstdint>
#include <functional>

namespace VXN::Utils {

class BackgroudTaskListener {
public:
    virtual ~BackgroudTaskListener() = default;
    // Called on the platform's thread; whoever waits for the end is told through done.
    virtual void OnExecute(std::function<void()> done) = 0;
};

// Work that the platform runs after a while, also when the game is in the background.
class BackgroundTask : public Object {
public:
    using Object::Object;

    void SetWaitTime(std::uint64_t milliseconds) { waitTime_ = milliseconds; }
    std::uint64_t GetWaitTime() const { return waitTime_; }
    void SetListener(BackgroudTaskListener* listener) { listener_ = listener; }
    BackgroudTaskListener* GetListener() const { return listener_; }

private:
    std::uint64_t waitTime_ = 0;
    BackgroudTaskListener* listener_ = nullptr;
};

} // namespace VXN::Utils
