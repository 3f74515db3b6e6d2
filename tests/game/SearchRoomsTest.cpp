#include "Classes/Data/DataManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "tests/game/GameTest.h"

namespace {

// A line for each room.
const char* const rooms[] = {
    "RADOZ_BAGGAGE_HO",
    "FOYER_SHELF_HO",
    "TERRACE_HO",
    "PARLOR_HO",
    "HO_DINING_HALL",
    "HO_STARSHIP_SUITE",
    "HO_KITCHEN",
    "HO_CAVE_ROOM",
    "STUDY_HO",
    "HO_GREENHOUSE",
};

class SearchRooms : public GameTest, public testing::WithParamInterface<const char*> {};

TEST_P(SearchRooms, everyTemplateIsPlayedToItsReward) {
    const std::string scene = GetParam();
    options.energy = 50'000;
    ASSERT_TRUE(start());
    TutorialsSystem::getInstance().setTutorialsEnabled(false);
    const sHiddenInfo* room = DataManager::getInstance().getHiddenInfo(scene);
    ASSERT_TRUE(room && !room->templates.empty());

    for (const auto& [id, chosen] : room->templates) {
        SCOPED_TRACE(id);
        ASSERT_TRUE(open(scene, id));
        if (id == room->templates.begin()->first) picture(scene);
        ASSERT_TRUE(play("search\nwait"));
        EXPECT_TRUE(StoryLine::getInstance().isPointReached(scene + "@" + id + "@COMPLETE"));
        EXPECT_FALSE(PlayerProfile::getInstance().isSceneUnlock(scene));
        if (!chosen.rewardItemID.empty()) EXPECT_TRUE(play("expect item " + chosen.rewardItemID));
    }
}

INSTANTIATE_TEST_SUITE_P(Story, SearchRooms, testing::ValuesIn(rooms), [](const auto& room) { return std::string(room.param); });

} // namespace
