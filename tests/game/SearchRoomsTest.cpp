#include "Classes/Data/DataManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "tests/game/GameTest.h"
#include "tools/walker/Search.h"

namespace {

// Whatever has a script is played: a new search needs no line here.
std::vector<const char*> everySearch() {
    std::vector<const char*> searches;
    for (const SceneLogicRegistration& script : SceneLogicRegistration::all())
        if (script.sceneID.ends_with("_HO") || (script.sceneID.starts_with("HO_") && script.sceneID != "HO_MEMORIES")) searches.push_back(script.sceneID.data());
    return searches;
}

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
        const std::string chapter = PlayerProfile::getInstance().getCurrentChapterID();
        ASSERT_TRUE(open(scene, id));
        if (id == room->templates.begin()->first) picture(scene);
        ASSERT_TRUE(play("search\nwait"));
        if (PlayerProfile::getInstance().getCurrentChapterID() != chapter) continue; // some end their chapter
        EXPECT_TRUE(StoryLine::getInstance().isPointReached(scene + "@" + id + "@COMPLETE"));
        EXPECT_FALSE(PlayerProfile::getInstance().isSceneUnlock(scene));
        if (!chosen.rewardItemID.empty()) EXPECT_TRUE(play("expect item " + chosen.rewardItemID));
    }
}

INSTANTIATE_TEST_SUITE_P(Story, SearchRooms, testing::ValuesIn(everySearch()), [](const auto& room) { return std::string(room.param); });

// The rooms whose first template, which has the most to do, is also played by somebody who never stays.
const char* const restlessRooms[] = {
    "HO_CASTLE_SUITE",
    "HO_OVERLOOK",
    "HO_LIGHTHOUSE",
    "HO_FOREST_SUITE",
    "HO_BOATHOUSE",
    "HO_GOTHIC_SUITE",
    "HO_RAVODAVU_KEEP",
    "HO_CREATIVE_HUB",
    "HO_LABORATORY",
    "HO_VAULT",
    "HO_FRIDGE",
    "HO_WORKSHOP",
    "HO_SECURITY",
    "HO_WINE_CELLAR",
    "HO_UNDERWATER",
    "HO_RUINS",
    "HO_RAZORES_ROOM",
    "HO_CAVERN",
    "HO_BEACH",
    "HO_SAFARI",
};

class RestlessSearch : public SearchRooms {
protected:
    // Until the room is finished or the time is up, in the middle of whatever is going on.
    void searchFor(double seconds) {
        ASSERT_TRUE(open(GetParam(), "TPL_1"));
        const double end = game().time() + seconds;
        player().isCalledAway = [this, end] { return game().time() > end; };
        EXPECT_TRUE(did(walker::search(player()) || game().time() > end));
        player().isCalledAway = nullptr;
    }
};

TEST_P(RestlessSearch, isFinishedThroughARestartAndManyVisits) {
    options.energy = 50'000;
    const auto begin = [this] {
        ASSERT_TRUE(start());
        TutorialsSystem::getInstance().setTutorialsEnabled(false);
    };
    inAnEarlierLife([&] {
        begin();
        searchFor(20);
    });
    begin();
    const auto isFinished = [] { return StoryLine::getInstance().isPointReached(std::string(GetParam()) + "@TPL_1@COMPLETE"); };
    for (double stay = 3; stay < 30 && !isFinished() && !HasFailure(); stay += 1.3) {
        ASSERT_TRUE(open("TEST_START"));
        searchFor(stay);
    }
    EXPECT_TRUE(isFinished());
}

INSTANTIATE_TEST_SUITE_P(Story, RestlessSearch, testing::ValuesIn(restlessRooms), [](const auto& room) { return std::string(room.param); });

} // namespace
