// Faults of chapters 26 to 28 that a walkthrough meets only by chance.

#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Sessions/CharactersManager.h"
#include "tests/game/GameTest.h"

namespace {

struct HavenChaptersTest : GameTest {
    bool startChapter(const char* chapter) {
        options.storyJump = chapter;
        return start();
    }
};

TEST_F(HavenChaptersTest, theCellarRepeatsATextThatWasCutShort) {
    ASSERT_TRUE(startChapter("CH26"));
    ASSERT_TRUE(play("go WINE_CELLAR"));
    PlayerProfile::getInstance().setSessionInt("STATE", 3);
    reach({"DLG_CH26_D16@END"});
    ASSERT_TRUE(open("WINE_CELLAR", "CH26"));
    EXPECT_TRUE(play("expect BB_26_03@END"));
}

TEST_F(HavenChaptersTest, nobodyStaysInTheHallAfterAStopBeforeTheCurtain) {
    ASSERT_TRUE(startChapter("CH26"));
    ASSERT_TRUE(play("expect DLG_CH26_D01@END"));
    reach({"DLG_CH26_D14@END", "DLG_CH26_D15@END", "CS_SEARCHING_KAT@END", "DLG_CH26_D16@END"});
    ASSERT_TRUE(open("ENTRANCE_HALL", "CH26"));
    EXPECT_TRUE(CharactersManager::getInstance().enumerateCharsForScene("ENTRANCE_HALL", "CH26").empty());
}

TEST_F(HavenChaptersTest, aStickThatWasTakenIsNotHandedOverAgain) {
    ASSERT_TRUE(startChapter("CH27"));
    ASSERT_TRUE(open("GAME_ROOM", "CH27"));
    PlayerProfile::getInstance().setSessionInt("STATE", 16);
    reach({"CS_WHATS_ON_THE_USB@END", "GREEN_USB_NEW@TAKEN"});
    ASSERT_TRUE(open("GAME_ROOM", "CH27"));
    EXPECT_TRUE(play("expect DLG_CH27_D01@END"));
    EXPECT_EQ(InventorySystem::getInstance().getItemCount("GREEN_USB_NEW"), 0);
}

TEST_F(HavenChaptersTest, noWayOutWaitsForWhatWillNotCome) {
    ASSERT_TRUE(startChapter("CH28"));
    ASSERT_TRUE(play("expect DLG_CH28_D01@END"));

    // The memory's popup has been seen already.
    MemoriesManager::getInstance().addShownMemoryPopupID("MEM_ZOD");
    reach({"CS_CONFESSION_A@END", "DLG_CH28_D06@END", "DLG_CH28_D08@END"});
    ASSERT_TRUE(open("FOREST", "CH28"));
    ASSERT_TRUE(play("expect DLG_CH28_D08_1@END\ngo GARDEN\nexpect CH28_MESSAGES_END"));

    // The game was closed while the panel read the card.
    ASSERT_TRUE(open("ENTRANCE_HALL", "CH28"));
    PlayerProfile::getInstance().setSessionBool("CARD_USED", true);
    reach({"HAVEN_CARD@USED"});
    ASSERT_TRUE(open("ENTRANCE_HALL", "CH28"));
    EXPECT_TRUE(play("expect chapter CH29"));
}

} // namespace
