#include "Classes/Sessions/Scripts/Room.h"
#include "tests/game/GameTest.h"

class LC_Boatshed : public RoomLogic {};
#include "model-room.h" // the very text of Classes/Rooms/README.md

namespace {

class ModelRoom : public GameTest {
protected:
    bool openTheLocker() {
        if (!start()) return false;
        reach({"INVENTORY_BAR_UNLOCK", "HINT_BTN_UNLOCK"});
        return open("BOATSHED", "CH9") && play("expect DLG_CH9_D1@END\n" "hint cr_key\n" "tap cr_key\n" "hint LOCKER_KEY\n" "use LOCKER_KEY on cr_locker");
    }
};

TEST_F(ModelRoom, isPlayedToItsEnd) {
    ASSERT_TRUE(openTheLocker());
    EXPECT_TRUE(play("hint cr_oars\n" "tap cr_oars\n" "expect BB_9_OARS@END"));
}

TEST_F(ModelRoom, goesOnWhereThePlayerLeftWhileTheLockerOpened) {
    inAnEarlierLife([this] {
        ASSERT_TRUE(openTheLocker());
        pass(0.3);
        EXPECT_THAT(sight::locks(), testing::Not(testing::IsEmpty()));
    });
    ASSERT_TRUE(start());
    EXPECT_TRUE(play("hint cr_oars\n" "tap cr_oars\n" "expect BB_9_OARS@END"));
}

} // namespace
