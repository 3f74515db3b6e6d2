#include "tests/game/GameTest.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Achievements/Collectibles/CollectibleHintsService.h"
#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Gui/Widgets/VerticalContentReplacementScrollview.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"

using namespace offerServices;

namespace {

AchievementsManager& achievements() { return AchievementsManager::getInstance(); }
CollectiblesManager& collections() { return CollectiblesManager::getInstance(); }

class Awards : public GameTest {
protected:
    Awards() { options.energy = 500; } // too much to grow by itself

    bool begin() {
        launch();
        player().ignoring = {"badges", "exploring", "WND_PAUSE", "WND_ACHIEVEMENTS", "WND_COLLECTIBLES", "WND_PACK_COLLECTED", "WND_EXPLORATION_WELCOME"};
        if (!start()) return false;
        TutorialsSystem::getInstance().setTutorialCompleted("MEMORIES_BEFORE_HO", true);
        if (options.storyJump.empty()) return true;
        // A jump brings the memories, whose popup comes first and asks for no next window.
        const auto isInvited = [] { return MemoriesManager::getInstance().getAvailableMemoryPopupIdToShow().empty(); };
        if (!player().await("the memories' popup", isInvited) || !player().settle()) return false;
        sessions::hud()->requestStartingWindowHandling();
        pass(1);
        return player().settle();
    }

    // As soon as it shows, and whatever else goes on.
    testing::AssertionResult press(const std::string& name, const std::string& pictureName = {}) {
        if (!shows(name)) return did(false) << name << " doesn't show";
        pass(1);
        if (!pictureName.empty()) picture(pictureName);
        return did(sight::find(name) && player().tapNode(*sight::find(name))) << name;
    }

    bool shows(const std::string& name) { return game().passUntil([&] { return sight::find(name) != nullptr; }, 10); }

    static void takeAllOf(const std::string& collection) {
        for (sCollectibleInfo& piece : collections().getCollectionInfo(collection)->collectibles) collections().takeCollectible(&piece);
    }

    static void takePack(const std::string& pack) {
        for (const sCollectionInfo* collection : collections().getCollectionsPackInfo(pack)->collections) takeAllOf(collection->id);
    }

    static void finishPack(const std::string& pack) {
        takePack(pack);
        collections().finalizeCurrentCollectedPack();
    }

    void skipTheWelcome() {
        TutorialsSystem::getInstance().terminateTutorial("COLLECTIBLES_TRACK");
        setPlayerFlag("EXPLORATION_WELCOME_SHOWN", true);
        ASSERT_TRUE(press("btn_yes") && press("btn_play"));
    }
};

TEST_F(Awards, eachStageIsPaidOnceEvenIfTheGameEndsDuringItsFlight) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(begin());
        for (int choice = 0; choice < 20; ++choice) achievements().achieve("ACH_CHOICE");
        ASSERT_TRUE(press("ach_badge_1", "achievement-badge"));
        ASSERT_TRUE(press("ACH_CHOICE_0/btn_take", "achievements"));
        EXPECT_EQ(inventory().getEnergy(), 500);
        pass(4);
        EXPECT_EQ(inventory().getEnergy(), 510);
        ASSERT_TRUE(press("ACH_CHOICE_1/btn_take"));
        ASSERT_TRUE(shows("ACH_CHOICE_2"));
        EXPECT_EQ(inventory().getEnergy(), 510);
    });
    ASSERT_TRUE(begin());
    EXPECT_EQ(inventory().getEnergy(), 530);
    achievements().accureClaimedRewards();
    EXPECT_EQ(inventory().getEnergy(), 530);
    EXPECT_FALSE(achievements().areThereFulfilledAchievements());
}

TEST_F(Awards, theStoryRevealsAndFulfilsAHiddenAchievement) {
    ASSERT_TRUE(begin());
    auto& hidden = dynamic_cast<HiddenAchievement&>(*achievements().getAchievementObject("ACH_RUFFLED"));
    EXPECT_FALSE(hidden.isRevealed());
    StoryLine::getInstance().notifyStoryPointReached("COURTYARD_GATE_OPENED");
    EXPECT_TRUE(hidden.isRevealed());
    achievements().accureReward("ACH_RUFFLED"); // not claimed
    StoryLine::getInstance().notifyStoryPointReached("BIRD_SCARES");
    ASSERT_TRUE(press("ach_badge_1"));
    ASSERT_TRUE(press("ACH_RUFFLED/btn_take"));
    pass(4);
    achievements().accureReward("ACH_RUFFLED"); // paid already
    EXPECT_EQ(inventory().getEnergy(), 520);
    EXPECT_TRUE(sight::find("ACH_RUFFLED/completed_bg"));
}

ListedAchievement achievementOf(const std::vector<int>& stages) {
    ListedAchievement made("ACH_TEST");
    for (const int steps : stages) made.addStage({.energyReward = steps * 100, .steps = steps, .actual = {}, .visible = {}, .ui = {}});
    return made;
}

TEST_F(Awards, flagsGoWithAResetAndABadgeKeepsItsMedalOverALoad) {
    ASSERT_TRUE(begin());
    ListedAchievement played = achievementOf({1, 2});
    for (int life = 1; life <= 2; ++life) {
        played.resetState();
        EXPECT_TRUE(played.achieve(0));
        played.complete();
        played.claimReward();
        played.accureReward();
        EXPECT_EQ(inventory().getEnergy(), 500 + life * 100);
    }
    EXPECT_TRUE(played.achieve(0));
    ListedAchievement loaded = achievementOf({1, 2});
    loaded.loadState();
    EXPECT_EQ(loaded.getStageIconType(), 2);
}

TEST_F(Awards, anUpdateOfTheStagesKeepsWhatWasAchievedAndPaid) {
    ASSERT_TRUE(begin());
    const struct { std::vector<int> stages; bool fulfils; int energy; } updates[] = {{{1}, true, 600}, {{1, 3}, false, 600}, {{1, 1}, false, 600}, {{1, 2}, true, 800}};
    for (const auto& update : updates) {
        ListedAchievement played = achievementOf(update.stages);
        played.loadState();
        EXPECT_EQ(played.achieve(0), update.fulfils);
        played.complete();
        if (update.fulfils) played.claimReward();
        played.accureReward();
        EXPECT_EQ(inventory().getEnergy(), update.energy);
    }
}

TEST_F(Awards, noMedalWaitsForNewsThatNeverComes) {
    ASSERT_TRUE(begin());
    SOffersManager::getInstance().runOfferManually("STARTER_PACK");
    SOffersManager::getInstance().notifyOfferShown();
    GuiManager::getInstance().openSpecialOfferWnd();
    ASSERT_TRUE(did(player().settle()));
    IMainSessionGui& hud = *sessions::hud();
    const struct { const char* name; std::function<void()> happen; } moments[] = {
        {"two pieces are taken with two fingers, and the offer makes room for one badge", [&] {
            for (const char* bird : {"CROW", "PEACOCK"}) {
                sCollectibleInfo* piece = collections().getCollectibleInfo("BIRDS", bird);
                hud.addInfoBadgeLock(piece->id);
                collections().takeCollectible(piece);
            }
            for (const char* bird : {"CROW", "PEACOCK"}) hud.showCollectibleBadge(collections().getCollectibleInfo("BIRDS", bird));
        }},
        {"an item can't be taken any more", [&] {
            inventory().addReceivedItemID("INV_KEY");
            hud.showPickUpReceivedItemAnim();
            pass(2);
            inventory().resetInventoryData();
            player().tapNode(*sight::find("received_item/btn_ok"));
        }},
    };
    for (const auto& moment : moments) {
        SCOPED_TRACE(moment.name);
        ASSERT_TRUE(open("COURTYARD", "CH3"));
        ASSERT_TRUE(shows("btn_soffer"));
        moment.happen();
        pass(8); // a piece's badge goes
        for (int choice = 0; choice < 20; ++choice) achievements().achieve("ACH_CHOICE");
        EXPECT_TRUE(shows("ach_badge_1"));
        pass(6);
    }
}

TEST_F(Awards, aTapWhileAPieceFliesToTheMenuStillLeavesTheRoom) {
    ASSERT_TRUE(begin());
    const struct { const char *room, *piece, *way; double seconds; } taps[] = {{"CORRIDOR", "sport_tennis", "cr_to_foyer", 0.1}, {"BEACH", "sport_volley", "cr_to_docks", 1}};
    for (const auto& tap : taps) {
        SCOPED_TRACE(tap.room);
        ASSERT_TRUE(open(tap.room) && did(player().tap(tap.piece)));
        pass(tap.seconds);
        ASSERT_TRUE(sight::find(tap.way));
        player().tapNode(*sight::find(tap.way));
        EXPECT_TRUE(game().passUntil([&] { return sight::sceneID() != tap.room; }, 5));
    }
}

TEST_F(Awards, whoLeavesWithTheLastPieceOfAPackMeetsTheNextPackInTheNextRoom) {
    options.storyJump = "EXPLORATION_1";
    ASSERT_TRUE(begin());
    skipTheWelcome();
    finishPack("STORY_PACK_1");
    takeAllOf("AID");
    for (const char* piece : {"MAHAL", "FUJI"}) collections().takeCollectible(collections().getCollectibleInfo("WORLD", piece));
    ASSERT_TRUE(open("OVERLOOK", "EXPLORATION") && did(player().tap("world_moai")));
    pass(0.1);
    ASSERT_TRUE(sight::find("cr_to_lighthouse"));
    player().tapNode(*sight::find("cr_to_lighthouse"));
    ASSERT_TRUE(game().passUntil([] { return sight::sceneID() == "LIGHTHOUSE"; }, 5));
    ASSERT_TRUE(press("exploration_pack_1/btn_yes") && press("btn_open_ch") && press("btn_close_ch") && press("btn_play"));
    EXPECT_TRUE(shows("shore_coral"));
}

TEST_F(Awards, aCollectionIsFoundAndPaidOnce) {
    ASSERT_TRUE(begin());
    ASSERT_TRUE(open("COURTYARD", "CH3") && play("tap birds_crow\n" "wait 6"));
    EXPECT_EQ(collections().getCollectibleInfo("BIRDS", "CROW")->state, COLLECTIBLE_TAKEN);
    EXPECT_FALSE(sight::find("birds_crow"));
    ASSERT_TRUE(open("CORRIDOR") && did(player().tap("sport_tennis")) && did(player().settle()));
    ASSERT_TRUE(open("BEACH") && did(player().tap("sport_volley")) && did(player().settle()));
    ASSERT_TRUE(open("GAME_ROOM") && play("tap cr_cu_game_room_ball sport_ball"));
    ASSERT_TRUE(press("collectible_badge", "collectible-badge"));
    EXPECT_FALSE(sight::isInCloseup());
    ASSERT_TRUE(press("SPORT/btn_collect", "collections"));

    // Away and back while the energy flies.
    auto& list = dynamic_cast<VerticalContentReplacementScrollview&>(*sight::find("scroll_panel"));
    list.jumpToBottom();
    list.jumpToTop();
    player().tapAt(sight::middleOf(*sight::find("SPORT/btn_collect")));
    pass(4);
    collections().claimRewardForCollection("SPORT");
    EXPECT_EQ(inventory().getEnergy(), 540);
    EXPECT_TRUE(sight::find("SPORT/back_claimed") && !sight::find("SPORT/back_collected"));

    player().tapAt(sight::middleOf(*sight::find("tab_memories")));
    pass(1);
    EXPECT_FALSE(sight::find("SPORT"));
    player().tapAt(sight::middleOf(*sight::find("tab_story")));
    EXPECT_TRUE(shows("TREASURES"));
    ASSERT_TRUE(press("btn_close"));
    EXPECT_TRUE(game().passUntil([] { return !windows().isWindowOpen("WND_COLLECTIBLES"); }, 3));
}

TEST_F(Awards, theTutorialsLeadToATrackedCollectibleWithEverCloserHints) {
    options.storyJump = "EXPLORATION_1";
    ASSERT_TRUE(begin());
    TutorialsSystem& tutorials = TutorialsSystem::getInstance();
    tutorials.setTutorialsEnabled(true);
    const auto level = [] { return collections().getHintsService().getCurrentHintType(); };
    ASSERT_TRUE(press("btn_yes"));
    ASSERT_TRUE(shows("hand_anim"));
    ASSERT_TRUE(press("btn_close"));
    ASSERT_TRUE(press("TREASURES/btn_track", "track-tutorial"));
    const sCollectibleInfo* nearest = collections().getTrackedCollectibleInfo();
    ASSERT_TRUE(nearest);
    EXPECT_EQ(nearest->id, "AMPHORA");

    const int hints = inventory().getHintsAmount();
    ASSERT_TRUE(did(player().await("the way", [&] { return level() == CollectibleHintsService::CHT_WAY; })));
    EXPECT_TRUE(tutorials.isTutorialCompleted("COLLECTIBLES_X1"));
    ASSERT_TRUE(did(player().go("UNDERWATER")));
    pass(1.5);
    picture("collectible-hint");
    std::vector<int> levels;
    ASSERT_TRUE(did(player().await("the last tutorial", [&] {
        if (levels.empty() || levels.back() != level()) levels.push_back(level());
        return collections().getHintsTutorialState() == CHTS_ALL_DONE && level() == CollectibleHintsService::CHT_SPOT;
    })));
    EXPECT_EQ(levels, (std::vector{2, 3, 4}));
    EXPECT_EQ(inventory().getHintsAmount(), hints);
    EXPECT_TRUE(shows("hint_treasures_amphora_3x"));

    ASSERT_TRUE(play("wait 4\ntap treasures_amphora"));
    EXPECT_EQ(GameSession::getCurrent()->getSessionLogic()->getCasualSoundState("COLLECTIBLES", "TREASURES_AMPHORA"), AudioProvider::SS_PLAYING);
    ASSERT_TRUE(play("tap btn_hint"));
    EXPECT_EQ(collections().getTrackedCollectibleInfo()->id, "COIN");
    EXPECT_EQ(level(), CollectibleHintsService::CHT_WAY);
    EXPECT_EQ(inventory().getHintsAmount(), hints - 1);
}

TEST_F(Awards, aCompletePackIsAnnouncedOnceInARoomAndOneWithoutAPageNever) {
    ASSERT_TRUE(begin());
    StoryLine::getInstance().addStoryPoint("CS_SEAPLANE_INTRO@END");
    const auto isAnnounced = [&] {
        sessions::hud()->checkAvailableStartingWindows();
        return game().passUntil([] { return windows().isWindowOpen("WND_PACK_COLLECTED"); }, 3);
    };
    takePack("STORY_PACK_1");
    EXPECT_TRUE(isAnnounced());
    ASSERT_TRUE(press("btn_finish")) << "later";
    pass(2);
    EXPECT_FALSE(isAnnounced());
    ASSERT_TRUE(open("TEST_HALL"));
    EXPECT_TRUE(isAnnounced());
    ASSERT_TRUE(press("btn_finish"));
    collections().finalizeCurrentCollectedPack();

    takePack("MEM_PACK_1");
    windows().addOpenWndAction("WND_PACK_COLLECTED", BValue::Map{{"pack_id", "MEM_PACK_0"}});
    pass(3);
    EXPECT_FALSE(collections().getNotFinalizedCollectedPack());
}

TEST_F(Awards, piecesThatTheirRoomsGuardCanBeTakenAndTheLastEndsThePack) {
    options.storyJump = "EXPLORATION_1";
    options.window = {1024, 768};
    options.device = {"language=ru"};
    ASSERT_TRUE(begin());
    skipTheWelcome();
    const std::pair<const char*, const char*> finds[] = {
        {"JUNGLE", "tap cr_flowers_strelitzia\nwait 1\ntap flowers_strelitzia"},
        {"CAVERN", "tap cr_collectible_show treasures_statuette"},
        {"AQUA_ROOM", "tap cr_wardrobe_door1 cr_cu_aquarium_peacock birds_peacock"},
        {"FOYER", "tap cr_cu_fire_extinguisher patriot_sticker"},
        {"ABANDONED_HOUSE", "tap cr_cu_patriot_statuette patriot_statuette"},
        {"RUINS", "tap cr_cu_animal_collectable bugs_firefly"},
        {"ENTRANCE_HALL", "tap cr_cu_entrance_hall_book books_ocean"},
        {"FOREST", "tap cr_cu_forest_syrup\nswipe cr_right_door\ntap aid_syrup"},
        {"CREATIVE_HUB", "tap cr_projector\nwait 1\ntap cr_projector\nwait 1\ntap world_mahal"},
    };
    player().ignoring.erase("badges");
    StoryLine::getInstance().addStoryPoint("ELECTRIC_LANTERN_COMPLETED");
    for (const auto& [scene, lines] : finds) {
        if (scene == std::string("FOREST")) finishPack("STORY_PACK_1");
        const int taken = profile().getTakenCollectiblesCount();
        EXPECT_TRUE(open(scene, "EXPLORATION") && play(std::string(lines) + "\nwait")) << scene;
        EXPECT_EQ(profile().getTakenCollectiblesCount(), taken + 1) << scene;
    }

    takeAllOf("WORLD");
    collections().takeCollectible(collections().getCollectibleInfo("AID", "PLASTER"));
    ASSERT_TRUE(open("LABORATORY", "EXPLORATION") && did(player().tap("aid_stethoscope")));
    ASSERT_TRUE(press("exploration_pack_1/btn_yes") && press("btn_open_ch"));
    pass(1);
    const engine::Vec2 tab = sight::middleOf(*sight::find("tab_exploration"));
    player().slide(std::array{tab, tab - engine::Vec2(900, 0)});
    pass(1);
    EXPECT_FALSE(sight::find("AID") || sight::find("BIRDS")) << "a swipe goes one tab on, however long it is";
    player().tapAt(sight::middleOf(*sight::find("tab_story")));
    ASSERT_TRUE(press("btn_close_ch", "collections-square"));
    pass(1.5);
    EXPECT_TRUE(sight::find("header_ch2") && !sight::find("tab_story"));
    ASSERT_TRUE(press("btn_achievements") && press("btn_play", "achievements-square") && did(player().settle()));
}

TEST_F(Awards, aFinishedPackBringsTheNextWhichStaysAfterARestart) {
    inAnEarlierLife([&] {
        options.storyJump = "EXPLORATION_1";
        ASSERT_TRUE(begin());
        skipTheWelcome();
        finishPack("STORY_PACK_1");
        ASSERT_TRUE(press("btn_hint") && press("try_track/btn_finish"));

        takePack("EXPLORATION_PACK_1");
        EXPECT_FALSE(sight::find("shore_shell"));
        ASSERT_TRUE(press("btn_hint") && press("exploration_pack_1/btn_yes", "pack-collected"));
        ASSERT_TRUE(press("btn_open_ch"));
        pass(1);
        ASSERT_TRUE(press("slider"));
        ASSERT_TRUE(press("SHORE/btn_track", "collections-exploring"));
        EXPECT_TRUE(shows("shore_shell"));
        pass(2);
    });
    ASSERT_TRUE(begin());
    EXPECT_TRUE(sight::find("shore_shell"));
    ASSERT_TRUE(collections().getTrackedCollectibleInfo());
    EXPECT_EQ(collections().getTrackedCollectibleInfo()->id, "SHELL");

    // A save that holds the pack as done, though it isn't, is repaired.
    profile().setStringToTag("COLLECTIBLES", "EXPLORATION_PACK_2@PACK", "END");
    profile().setValueToTag("STR_LN", "EXPLORATION", BValue::Map{{"EXPLORATION_PACK_2", "END"}});
    collections().loadProgress();
    EXPECT_EQ(profile().getStringFromTag("COLLECTIBLES", "EXPLORATION_PACK_2@PACK", "?"), "");
    EXPECT_EQ(profile().getCurrentCollectionsPack(), "EXPLORATION_PACK_2");
}

} // namespace
