#include "Classes/Gui/Locks/LockersTracker.h"

#include "Classes/Gui/Locks/TrackedLocker.h"

#include <algorithm>
#include <utility>

LockersTracker::~LockersTracker() {
    for (TrackedLocker* locker : std::exchange(lockers_, {})) locker->delLockersTracker(this, false);
}

std::vector<std::string> LockersTracker::getHeldLockNames() const {
    std::vector<std::string> names;
    for (const TrackedLocker* locker : lockers_)
        for (std::string& name : locker->getLockNames()) names.push_back(std::move(name));
    return names;
}

void LockersTracker::addLocker(TrackedLocker* locker) {
    if (locker && std::ranges::find(lockers_, locker) == lockers_.end()) lockers_.push_back(locker);
}

void LockersTracker::delLocker(TrackedLocker* locker, bool notify) {
    std::erase(lockers_, locker);
    if (notify) unlockIfFree();
}

void LockersTracker::lockerLocked(TrackedLocker* locker) {
    onLockerLocked(locker);
    if (!std::exchange(locked_, true)) onLocked();
}

void LockersTracker::lockerUnlocked(TrackedLocker* locker) {
    onLockerUnlocked(locker);
    unlockIfFree();
}

void LockersTracker::unlockIfFree() {
    if (!locked_ || std::ranges::any_of(lockers_, [](const TrackedLocker* locker) { return locker->isLocksExist(); })) return;
    locked_ = false;
    onUnlocked();
}
