#pragma once

#include <climits>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

// Calls functions at their times. Every entry belongs to a target, any object at all, and has a name there.
// Targets may remove entries, and themselves, inside a call.
class Scheduler {
public:
    using Callback = std::function<void(float seconds)>;
    static constexpr unsigned forever = UINT_MAX;

    struct Timing {
        double interval = 0; // 0: every frame, with the frame's time
        unsigned times = forever;
        double delay = 0;    // before the first call, in place of the interval
        bool paused = false;
    };

    // A name that the target already uses starts anew with the new function and timing.
    void schedule(const void* target, std::string_view name, Callback callback, const Timing& timing);
    void schedule(const void* target, std::string_view name, Callback callback) { schedule(target, name, std::move(callback), Timing()); }
    void unschedule(const void* target, std::string_view name);
    void unscheduleAll(const void* target);
    bool isScheduled(const void* target, std::string_view name) const;
    void pause(const void* target) { setPaused(target, true); }
    void resume(const void* target) { setPaused(target, false); }

    // Runs a function on the main thread at the next tick. Callable from any thread.
    void post(std::function<void()> function);

    // What was posted comes first; what is posted meanwhile waits for the next tick.
    void tick(double seconds);

private:
    struct Entry {
        const void* target;
        std::string name;
        Callback callback;
        Timing timing;
        double gathered = 0;
        unsigned calls = 0;
        bool removed = false;
    };

    void runPosted();
    void run(Entry& entry, double seconds);
    void setPaused(const void* target, bool paused);
    Entry* find(const void* target, std::string_view name) const;
    void drop(Entry& entry);

    std::vector<std::shared_ptr<Entry>> entries_;
    std::unordered_map<const void*, std::vector<Entry*>> byTarget_;
    bool removedSome_ = false;

    std::mutex postedLock_;
    std::vector<std::function<void()>> posted_;
};

} // namespace engine
