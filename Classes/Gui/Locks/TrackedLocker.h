#pragma once

#include "engine/core/ListenerList.h"

#include <map>
#include <set>
#include <string>
#include <vector>

class LockersTracker;

// The reasons why something may not be touched. It is locked while it holds any, and tells its trackers when that changes.
// Anonymous and named locks are counted; a unique one is held once, however often it is added.
// Giving back what isn't held does nothing.
class TrackedLocker {
public:
    TrackedLocker() = default;
    explicit TrackedLocker(LockersTracker* tracker) { addLockersTracker(tracker); }
    virtual ~TrackedLocker();

    void addLockersTracker(LockersTracker* tracker);
    void delLockersTracker(LockersTracker* tracker, bool notify = true);

    void addLock();
    void delLock();
    void addLock(const std::string& name);
    void delLock(const std::string& name);
    void addUniqueLock(const std::string& name);
    void delUniqueLock(const std::string& name);

    bool isLocksExist() const { return anonymous_ > 0 || !counted_.empty() || !unique_.empty(); }
    bool isLocksExist(const std::string& name) const { return counted_.contains(name) || unique_.contains(name); }
    // What is held, for people to read: "CUTSCENE_LOCK", "DRAG x2", "(unnamed)".
    std::vector<std::string> getLockNames() const;

private:
    void tellTrackers(bool wasLocked);

    engine::ListenerList<LockersTracker> trackers_;
    int anonymous_ = 0;
    std::map<std::string, int> counted_;
    std::set<std::string> unique_;
};
