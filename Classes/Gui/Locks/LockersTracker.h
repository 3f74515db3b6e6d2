#pragma once

#include <string>
#include <vector>

class TrackedLocker;

// Watches any number of lockers and is locked while one of them is. What that blocks is up to onLocked and onUnlocked,
// which come strictly in turn. Lockers and trackers may go in any order.
class LockersTracker {
public:
    LockersTracker() = default;
    LockersTracker(const LockersTracker&) = delete;
    LockersTracker& operator=(const LockersTracker&) = delete;
    virtual ~LockersTracker();

    virtual void onLockerLocked(TrackedLocker* locker) {}
    virtual void onLockerUnlocked(TrackedLocker* locker) {}
    virtual void onLocked() {}
    virtual void onUnlocked() {}

    bool isLocked() const { return locked_; }
    // What all its lockers hold, for people to read.
    std::vector<std::string> getHeldLockNames() const;

    // For the lockers; everybody else calls TrackedLocker::addLockersTracker.
    void addLocker(TrackedLocker* locker);
    void delLocker(TrackedLocker* locker, bool notify);
    void lockerLocked(TrackedLocker* locker);
    void lockerUnlocked(TrackedLocker* locker);

private:
    void unlockIfFree();

    std::vector<TrackedLocker*> lockers_;
    bool locked_ = false;
};
