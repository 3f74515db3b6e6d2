#include "Classes/Director/GameDirector.h"
#include "Classes/Director/Scenes/GameScene.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/HiddenObjects/Modes/HOSessionModeBase.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/HOMemories.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Memories/MemorySessionTimer.h"
#include "Classes/Memories/SlotMachineSimulator.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "tests/game/GameTest.h"

using testing::ElementsAre;

namespace {

class MemoryRounds : public GameTest {
protected:
    static MemoriesManager& memories() { return MemoriesManager::getInstance(); }
    static MemoriesProgress& progress() { return memories().getMemoriesProgress(); }
    static InventorySystem& inventory() { return InventorySystem::getInstance(); }
    static HOMemories& round() { return *HOMemories::getCurrent(); }

    bool startRound(const std::string& mode, std::vector<eHOGameplayModifier> modifiers = {}) {
        if (!start()) return false;
        player().ignoring = {"memories-round"};
        TutorialsSystem::getInstance().setTutorialsEnabled(false);
        memories().setCurrentZoneTemplate({6, 7, 10, 11});
        memories().setCurrentHoModifiers(std::move(modifiers));
        return open("HO_MEMORIES", mode);
    }

    static MemoriesSpawner::Round spawn(const MemoryZone& zone, const std::string& seed) {
        std::vector<sMemoriesHOTemplateInfo> templates;
        for (const eHOTemplateID id : zone.templates()) templates.push_back(memories().getMemoriesHOTemplate("1_" + std::to_string(id)));
        memories().getSpawner().resetRandomizer(seed);
        return memories().getSpawner().spawnRound({&BGameManager::getInstance()->getBGDManager()->getViewInfo("HO_MEMORIES")->nodeInfo, templates});
    }
};

TEST(SeedRandom, aTextBringsItsNumbersBack) {
    SeedRandomHelper random;
    random.createMainSeed("abcdefghij");
    EXPECT_EQ(random.getRandomSeedFromString(), 979899100u);
    const auto draws = [&] { return std::array{random.generateInt(0, 1000), random.generateInt(5, 5), random.generateInt(0, -1), random.generateInt(0, 1000)}; };
    const auto first = draws();
    EXPECT_THAT(first, ElementsAre(testing::Ne(first[3]), 5, 0, testing::Lt(1000)));
    random.createMainSeed("too short");
    EXPECT_EQ(random.getMainSeed(), "abcdefghij");
    random.createMainSeed("abcdefghij");
    EXPECT_EQ(draws(), first);
}

TEST_F(MemoryRounds, everySeedStocksARoundInFullAndWithinReach) {
    ASSERT_TRUE(startRound("HO_MEM_WORDS"));
    memories().setDifficult("high");
    for (int seed = 0; seed < 1000; ++seed) {
        SCOPED_TRACE(seed);
        const bool inPairs = seed % 2;
        GameDirector::getInstance().setCurrentHOMode(inPairs ? HOM_MEM_PAIRS : HOM_MEM_WORDS);
        memories().setCurrentHoModifiers({HOGM_BLITZ, seed % 4 < 2 ? HOGM_MIRROR : HOGM_NONE});
        auto [items, decoys] = spawn(memoryZones[seed % memoryZones.size()], "");
        ASSERT_EQ(items.size(), 20u);
        ASSERT_GE(decoys.size(), 10u);
        for (size_t i = 0; i < items.size(); ++i) {
            const sHOSpawnInfo& item = items[i];
            ASSERT_EQ(std::ranges::count(items, item.name, &sHOSpawnInfo::name) + std::ranges::count(decoys, item.name, &sHOSpawnInfo::name), 1 + inPairs);
            ASSERT_TRUE(!inPairs || item.name == items[i ^ 1].name);
            ASSERT_TRUE(engine::Rect(0.11f, 0.2f, 0.78f, 0.64f).contains(item.zonePosition)) << item.id();
        }
        items.insert(items.end(), decoys.begin(), decoys.end());
        for (size_t i = 0; i < items.size(); ++i)
            for (size_t j = 0; j < i; ++j) {
                const engine::Vec2 apart = items[i].zonePosition - items[j].zonePosition;
                ASSERT_TRUE(std::abs(apart.x) * 3326 > 80 || std::abs(apart.y) * 1536 > 75) << items[i].id() << " covers " << items[j].id();
            }
    }
}

TEST_F(MemoryRounds, theSameSeedSpawnsTheSameAndSomeItemsComeAgain) {
    ASSERT_TRUE(startRound("HO_MEM_WORDS"));
    inventory().modifyLevel(1, eProgressLevelOperationType::NONE, false);
    progress().updateCurrentLevelInfo();
    const auto idsOf = [](const MemoriesSpawner::Round& round) {
        std::vector<std::string> ids;
        for (const SpawnPlaces* places : {&round.items, &round.decoys})
            for (const sHOSpawnInfo& place : *places) ids.push_back(place.id());
        return ids;
    };
    SpawnPool& pool = memories().getSpawner().getPool();
    const SpawnPool before = pool;
    const auto first = idsOf(spawn(memoryZones[4], "abcdefghij"));
    EXPECT_FALSE(memories().getMemoriesDebugInfo().at("repeated_items").getValueVector().empty());
    pool = before;
    EXPECT_EQ(idsOf(spawn(memoryZones[4], "abcdefghij")), first);
    pool = before;
    EXPECT_NE(idsOf(spawn(memoryZones[4], "jihgfedcba")), first);
}

TEST_F(MemoryRounds, levelsCostTheirExperienceOnceAndTheirRewardsWaitInOrder) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        EXPECT_EQ(inventory().getTickets(), 3);
        inventory().modifyExp(250, eProgressExperienceOperationType::RECEIVE_FROM_MEMORY_HO);
        EXPECT_EQ(std::pair(progress().getCurrentLevel(), progress().getCurrentXPCount()), std::pair(3, 50));
        progress().giveRewardsForLevelUp(2, false);
        inventory().addShards(100, eShardsOperationType::RECEIVED_FROM_PACK);
        pass(1);
    });
    ASSERT_TRUE(start());
    EXPECT_EQ(memories().getNotReceivedLevel(), 3);
    EXPECT_THAT(progress().getUnlockedModifiers(), ElementsAre(ElementsAre(HOGM_MIRROR)));
    EXPECT_THAT(progress().getUnlockedModes(), ElementsAre(HOM_MEM_WORDS, HOM_MEM_SILHOUETTES)) << "a start opens what its level brings, whether or not that was claimed";
    progress().giveRewardsForLevelUp(3, false);
    EXPECT_EQ(memories().getNotReceivedLevel(), 0);
    EXPECT_EQ(progress().getHighestUnlockedDifficultyID(), "easy");

    SlotMachineSimulator machine;
    std::set<std::string> drawn;
    for (int roll = 0; roll < 600; ++roll) drawn.insert(machine.getRandomSlotID(static_cast<eSlotBarId>(SBI_ZONE + roll % 3)));
    EXPECT_THAT(drawn, testing::IsSubsetOf({"6_7_10_11", "words", "silhouettes", "mirror", "regular"}));
    EXPECT_THAT(drawn, testing::IsSupersetOf({"6_7_10_11", "words", "silhouettes", "regular"}));

    inventory().modifyExp(1'000'000, eProgressExperienceOperationType::RECEIVE_FROM_MEMORY_HO);
    EXPECT_EQ(progress().getCurrentLevel(), progress().getMaxLevel());
}

TEST_F(MemoryRounds, levelsGivenByTheServerAreNotPaidAgainByTheirPopups) {
    ASSERT_TRUE(start());
    const auto owned = [] { return std::tuple(inventory().getEnergy(), inventory().getHintsAmount(), inventory().getKeys(), inventory().getTickets(), inventory().getShards()); };
    inventory().modifyExp(100, eProgressExperienceOperationType::RECEIVE_FROM_MEMORY_HO);
    const auto before = owned();
    inventory().addExpByPoint(1000);
    EXPECT_GT(progress().getCurrentLevel(), 3);
    EXPECT_EQ(memories().getNotReceivedLevel(), 2);
    EXPECT_EQ(owned(), before);
}

TEST_F(MemoryRounds, theClockStopsWithARoundThatIsBrokenOff) {
    ASSERT_TRUE(startRound("HO_MEM_WORDS"));
    MemorySessionTimer& clock = *GuiManager::getInstance().getMainGui()->getMemoryTimer();
    clock.setTimer(3);
    GameDirector::getInstance().getGameScene()->closeCurrentSession(); // as a jump that the server orders
    pass(5);
    EXPECT_GT(clock.getCurrentTimeLeft(), 0);
}

TEST_F(MemoryRounds, theClockStandsInAPauseAndGoesOnForABoosterOrAVideo) {
    ASSERT_TRUE(startRound("HO_MEM_SILHOUETTES"));
    picture("round-silhouettes");
    MemorySessionTimer& clock = *GuiManager::getInstance().getMainGui()->getMemoryTimer();
    clock.setTimer(5);
    inventory().addTimeBooster(1, eTimeBoosterOperationType::RECEIVED_FROM_PACK);
    round().pauseHOSession();
    round().pauseHOSession();
    pass(3);
    EXPECT_EQ(round().getSessionTimeLeft(), 5);
    round().resumeHOSession(false);
    EXPECT_EQ(inventory().getTimeBoosters(), 1);

    const auto runOut = [&] {
        clock.clearOnEndCallback(); // the popups have their own tests
        return game().passUntil([] { return round().getFinishStatus() == 0; }, 40);
    };
    ASSERT_TRUE(runOut());
    GuiManager::getInstance().addOpenWndAction("WND_NO_HINT");
    pass(1);
    player().pressBackKey();
    pass(1);
    EXPECT_EQ(inventory().getTimeBoosters(), 1) << "nobody has asked for it";
    round().pauseHOSession(); // as the store does
    round().resumeHOSession(false);
    round().resumeHOSession(false);
    pass(3.5);
    EXPECT_EQ(std::pair(inventory().getTimeBoosters(), round().getSessionTimeLeft()), std::pair(0, 28));
    ASSERT_TRUE(runOut());
    round().resumeHOSession(true);
    pass(2.5);
    EXPECT_EQ(round().getSessionTimeLeft(), 28);
}

TEST_F(MemoryRounds, theClockStandsForAsLongAsAnErrorShows) {
    ASSERT_TRUE(startRound("HO_MEM_WORDS"));
    GameScene& scene = *GameDirector::getInstance().getGameScene();
    scene.showError(SSE_NO_CONNECTION, "", 0);
    scene.showError(SSE_TIME_OUT, "", 0);
    MemorySessionTimer& clock = *GuiManager::getInstance().getMainGui()->getMemoryTimer();
    clock.setupStartState(); // as for a round that begins meanwhile
    clock.setTimer(20);
    clock.activateTimer();
    pass(3);
    EXPECT_EQ(round().getSessionTimeLeft(), 20);
    scene.hideError();
    pass(3);
    EXPECT_LT(round().getSessionTimeLeft(), 20);
}

struct Draw {
    const char *name, *mode;
    std::vector<eHOGameplayModifier> modifiers;
};

class MemoryRound : public MemoryRounds, public testing::WithParamInterface<Draw> {};

TEST_P(MemoryRound, isWonByTouches) {
    ASSERT_TRUE(startRound(GetParam().mode, GetParam().modifiers));
    picture(std::string("round-") + GetParam().name);
    const bool isPreset = GetParam().modifiers == std::vector{HOGM_NONE};
    EXPECT_EQ(memories().getMemoriesDebugInfo().contains("spawned_items"), !isPreset);
    player().isCalledAway = [] { return progress().getPendingHOResult() != HOR_NONE; };
    (void)play("search");
    EXPECT_EQ(progress().getPendingHOResult(), HOR_WON);
    EXPECT_EQ(progress().getTemplatePlayedTimes(6), 1);
}

INSTANTIATE_TEST_SUITE_P(, MemoryRound,
                         testing::Values(Draw{"firstOfAll", "HO_MEM_WORDS", {HOGM_NONE}}, Draw{"mirroredPairs", "HO_MEM_PAIRS", {HOGM_MIRROR}},
                                         Draw{"pairsInABlitz", "HO_MEM_PAIRS", {HOGM_BLITZ, HOGM_DOUBLE_TIME}},
                                         Draw{"silhouettesInSequence", "HO_MEM_SILHOUETTES", {HOGM_SEQUENCE, HOGM_BLITZ}}),
                         [](const auto& draw) { return draw.param.name; });

} // namespace
