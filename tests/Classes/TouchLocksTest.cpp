/*
 * Checks how lockers pass named, unnamed and unique locks on to their trackers. Door writes "["
 * when it becomes locked and "]" when it is unlocked, so one string shows both the order of the
 * changes and that further locks in between are not announced again.
 */
#include "Classes/Gui/Locks/LockersTracker.h"
#include "Classes/Gui/Locks/TrackedLocker.h"

#include <gmock/gmock.h>

#include <functional>
#include <optional>

namespace {

struct Door : LockersTracker {
    void onLocked() override {
        heard += "[";
        if (whenLocked) whenLocked();
    }
    void onUnlocked() override { heard += "]"; }

    std::string heard;
    std::function<void()> whenLocked;
};

TEST(TouchLocks, eachKindOfReasonIsGivenBackOnlyByItsOwnKind) {
    Door door;
    TrackedLocker locker(&door);
    locker.delLock();
    locker.delLock("DRAG");
    // Two rounds bring the counted locks to x2, while the unique one, though added twice, is gone
    // after a single delUniqueLock.
    for (int twice = 0; twice < 2; ++twice) {
        locker.addLock();
        locker.addLock("DRAG");
        locker.addUniqueLock("COMIC");
    }
    locker.delUniqueLock("DRAG");
    locker.delLock("COMIC");
    EXPECT_THAT(door.getHeldLockNames(), testing::ElementsAre("COMIC", "DRAG x2", "(unnamed) x2"));

    locker.delUniqueLock("COMIC");
    locker.delLock("DRAG");
    EXPECT_FALSE(locker.isLocksExist("COMIC"));
    EXPECT_TRUE(locker.isLocksExist("DRAG"));
    locker.delLock("DRAG");
    locker.delLock();
    EXPECT_EQ(door.heard, "[");
    locker.delLock();
    EXPECT_EQ(door.heard, "[]");
}

TEST(TouchLocks, aTrackerIsLockedWhileAnyOfItsLockersIsAndTheyMayGoInAnyOrder) {
    std::optional<Door> door(std::in_place);
    std::optional<TrackedLocker> early(std::in_place);
    early->addLock();
    early->addLockersTracker(&*door);
    TrackedLocker late(&*door);
    late.addLock();
    late.delLock();
    EXPECT_EQ(door->heard, "[");
    early.reset();
    EXPECT_EQ(door->heard, "[]");

    door.reset();
    // late outlives its tracker here, so this lock must not reach the destroyed door.
    late.addLock();
}

TEST(TouchLocks, aLockThatOneTrackerGivesBackAtOnceLeavesNoOtherLocked) {
    Door first, second;
    TrackedLocker locker(&first);
    locker.addLockersTracker(&second);
    // The lock is given back from inside first's own onLocked, while addLock is still running.
    first.whenLocked = [&] { locker.delLock(); };
    locker.addLock();
    EXPECT_FALSE(first.isLocked() || second.isLocked());
}

} // namespace
