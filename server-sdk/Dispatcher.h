#pragma once

#include <functional>
#include <list>
#include <memory>
#include <mutex>
#include <utility>

namespace VXN::Utils {

// An event and who listens to it. Anyone may register at any time, from any thread and from inside a call:
// registering never waits for handlers, and a new handler joins at the next Invoke.
template <class... Arguments> class Dispatcher {
public:
    using Handler = std::function<void(Arguments...)>;
    using Registration = std::shared_ptr<Handler>;

    Dispatcher() = default;
    Dispatcher(const Dispatcher&) = delete;
    Dispatcher& operator=(const Dispatcher&) = delete;

    // Stays for good, or for one call.
    void Register(Handler handler, bool once = false) {
        auto owned = std::make_shared<Handler>(std::move(handler));
        const std::lock_guard registering(registerLock_);
        pendingEntries_.push_back({owned, owned, once});
    }

    // Stays as long as the caller keeps the result.
    [[nodiscard]] Registration RegisterSafe(Handler handler, bool once = false) {
        auto owned = std::make_shared<Handler>(std::move(handler));
        const std::lock_guard registering(registerLock_);
        pendingSafeEntries_.push_back({nullptr, owned, once});
        return owned;
    }

    // Safe handlers first, then the others, each in the order of registering.
    void Invoke(Arguments... arguments) {
        const std::lock_guard calling(callLock_);
        Switch();
        {
            const Run run(running_);
            Call(safeEntries_, arguments...);
            Call(entries_, arguments...);
        }
        DropSpent();
    }

    // Takes in what was registered since the last call. A call from inside a handler leaves that to the next one.
    void Switch() {
        const std::lock_guard calling(callLock_);
        if (running_) return;
        const std::lock_guard registering(registerLock_);
        safeEntries_.splice(safeEntries_.end(), pendingSafeEntries_);
        entries_.splice(entries_.end(), pendingEntries_);
    }

    void Clear() {
        const std::lock_guard calling(callLock_);
        for (auto* entries : {&safeEntries_, &entries_})
            for (auto& entry : *entries) entry.spent = true;
        DropSpent();
        const std::lock_guard registering(registerLock_);
        pendingSafeEntries_.clear();
        pendingEntries_.clear();
    }

private:
    struct Entry {
        Registration kept;
        std::weak_ptr<Handler> handler;
        bool once = false;
        bool spent = false;
    };

    // Also ends when a handler throws.
    struct Run {
        explicit Run(int& count) : running(count) { ++running; }
        ~Run() { --running; }
        int& running;
    };

    void Call(std::list<Entry>& entries, Arguments&... arguments) {
        for (auto& entry : entries) {
            if (entry.spent) continue;
            const auto handler = entry.handler.lock();
            entry.spent = entry.once || !handler;
            if (handler) (*handler)(arguments...);
        }
    }

    void DropSpent() {
        if (running_) return;
        // Handlers may hold the last reference to something that registers or clears when it goes.
        std::list<Entry> spent;
        for (auto* entries : {&safeEntries_, &entries_})
            for (auto entry = entries->begin(); entry != entries->end();) {
                const auto next = std::next(entry);
                if (entry->spent) spent.splice(spent.end(), *entries, entry);
                entry = next;
            }
    }

    std::list<Entry> entries_, pendingEntries_, safeEntries_, pendingSafeEntries_;
    int running_ = 0;
    std::recursive_mutex callLock_; // always taken before registerLock_
    std::mutex registerLock_;
};

} // namespace VXN::Utils
