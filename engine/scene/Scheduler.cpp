/*
 * Runs timed callbacks and functions posted from other threads, both from tick. entries_ owns the
 * entries in calling order, while byTarget_ points into them for lookup. Removal takes an entry
 * out of the index at once but only marks it in entries_, which tick sweeps after its loop. The
 * lock covers posted_ alone, so everything else belongs to one thread.
 */
#include "engine/scene/Scheduler.h"

#include "engine/core/TakeOut.h"

#include <algorithm>

namespace engine {

// With zero times this only removes the entry of that name.
void Scheduler::schedule(const void* target, std::string_view name, Callback callback, const Timing& timing) {
    unschedule(target, name);
    if (timing.times == 0) return;
    auto entry = std::make_shared<Entry>(Entry{target, std::string(name), std::move(callback), timing});
    byTarget_[target].push_back(entry.get());
    entries_.push_back(std::move(entry));
}

void Scheduler::unschedule(const void* target, std::string_view name) {
    if (Entry* entry = find(target, name)) drop(*entry);
}

void Scheduler::unscheduleAll(const void* target) {
    const auto found = byTarget_.find(target);
    if (found == byTarget_.end()) return;
    for (Entry* entry : found->second) entry->removed = true;
    byTarget_.erase(found);
    removedSome_ = true;
}

bool Scheduler::isScheduled(const void* target, std::string_view name) const { return find(target, name); }

// Reaches existing entries only; one scheduled later follows its own timing.
void Scheduler::setPaused(const void* target, bool paused) {
    const auto found = byTarget_.find(target);
    if (found == byTarget_.end()) return;
    for (Entry* entry : found->second) entry->timing.paused = paused;
}

Scheduler::Entry* Scheduler::find(const void* target, std::string_view name) const {
    const auto found = byTarget_.find(target);
    if (found == byTarget_.end()) return nullptr;
    for (Entry* entry : found->second)
        if (entry->name == name) return entry;
    return nullptr;
}

void Scheduler::drop(Entry& entry) {
    entry.removed = removedSome_ = true;
    const auto found = byTarget_.find(entry.target);
    std::erase(found->second, &entry);
    if (found->second.empty()) byTarget_.erase(found);
}

void Scheduler::post(std::function<void()> function) {
    const std::lock_guard guard(postedLock_);
    posted_.push_back(std::move(function));
}

void Scheduler::runPosted() {
    std::vector<std::function<void()>> batch;
    {
        const std::lock_guard guard(postedLock_);
        if (posted_.empty()) return;
        // Swapped out under the lock but called without it, so a posted function can post again
        // without deadlock.
        batch.swap(posted_);
    }
    for (const auto& function : batch) function();
}

void Scheduler::tick(double seconds) {
    runPosted();
    // Entries added meanwhile wait for the next tick.
    const size_t count = entries_.size();
    // Goes by index because a callback may schedule and so reallocate the vector.
    for (size_t i = 0; i < count; ++i) {
        if (entries_[i]->removed || entries_[i]->timing.paused) continue;
        const auto entry = entries_[i]; // its function lives on if it unschedules itself
        run(*entry, seconds);
    }
    if (!removedSome_) return;
    removedSome_ = false;
    takeOut(entries_, [](const auto& entry) { return entry->removed; });
}

// Pausing or removing the entry inside its callback ends the catching up; time already gathered
// stays for after a resume.
void Scheduler::run(Entry& entry, double seconds) {
    const double interval = entry.timing.interval;
    entry.gathered += seconds;

    // A timer shorter than a frame is called as often as the frame holds it, each time with its own interval.
    while (!entry.removed && !entry.timing.paused) {
        // Delay 2 with interval 0.5 calls at 2, 2.5 and 3; without a delay the first call comes
        // after one interval.
        const double wait = entry.calls == 0 && entry.timing.delay > 0 ? entry.timing.delay : interval;
        // Sums of intervals fall short of the exact time by rounding.
        if (entry.gathered < wait - 1e-9) return;
        // The remainder carries over: interval 0.1 in a frame of 0.25 makes two calls and leaves
        // 0.05.
        entry.gathered -= wait;
        ++entry.calls;
        // Dropped before its last call, so the callback can schedule the same name again and keep
        // the new entry.
        if (entry.calls >= entry.timing.times) drop(entry);
        entry.callback(static_cast<float>(interval > 0 ? interval : seconds));
        if (interval <= 0) {
            entry.gathered = 0;
            return;
        }
    }
}

} // namespace engine
