#include "Classes/Gui/Locks/TrackedLocker.h"

#include "Classes/Gui/Locks/LockersTracker.h"

TrackedLocker::~TrackedLocker() {
    trackers_.each([this](LockersTracker& tracker) { tracker.delLocker(this, true); });
}

void TrackedLocker::addLockersTracker(LockersTracker* tracker) {
    if (!trackers_.add(tracker)) return;
    tracker->addLocker(this);
    if (isLocksExist()) tracker->lockerLocked(this);
}

void TrackedLocker::delLockersTracker(LockersTracker* tracker, bool notify) {
    if (!tracker) return;
    if (trackers_.remove(tracker)) tracker->delLocker(this, true);
    if (notify && !isLocksExist()) tracker->lockerUnlocked(this);
}

void TrackedLocker::addLock() {
    const bool wasLocked = isLocksExist();
    ++anonymous_;
    tellTrackers(wasLocked);
}

void TrackedLocker::delLock() {
    if (anonymous_ == 0) return;
    --anonymous_;
    tellTrackers(true);
}

void TrackedLocker::addLock(const std::string& name) {
    const bool wasLocked = isLocksExist();
    ++counted_[name];
    tellTrackers(wasLocked);
}

void TrackedLocker::delLock(const std::string& name) {
    const auto found = counted_.find(name);
    if (found == counted_.end()) return;
    if (--found->second == 0) counted_.erase(found);
    tellTrackers(true);
}

void TrackedLocker::addUniqueLock(const std::string& name) {
    const bool wasLocked = isLocksExist();
    unique_.insert(name);
    tellTrackers(wasLocked);
}

void TrackedLocker::delUniqueLock(const std::string& name) {
    if (unique_.erase(name) > 0) tellTrackers(true);
}

std::vector<std::string> TrackedLocker::getLockNames() const {
    std::vector<std::string> names(unique_.begin(), unique_.end());
    const auto add = [&](const std::string& name, int count) { names.push_back(count == 1 ? name : name + " x" + std::to_string(count)); };
    for (const auto& [name, count] : counted_) add(name, count);
    if (anonymous_ > 0) add("(unnamed)", anonymous_);
    return names;
}

void TrackedLocker::tellTrackers(bool wasLocked) {
    if (isLocksExist() == wasLocked) return;
    // Asked anew for each: one tracker's answer to a lock may be to give it back.
    trackers_.each([this](LockersTracker& tracker) { isLocksExist() ? tracker.lockerLocked(this) : tracker.lockerUnlocked(this); });
}
