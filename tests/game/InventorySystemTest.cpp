#include "Classes/Director/GameDirector.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "tests/game/GameTest.h"
#include "tools/game-server/GameServer.h"

#include <nlohmann/json.hpp>

using enum eEnergyOperationType;
using testing::ElementsAre;
using testing::Pair;

namespace {

// The server's costs: comics 5, a mini-game 10, its skip 30, a choice 5, a freeze 10, using 5, taking 3, an interaction 2.
class InventorySystemTest : public GameTest {
protected:
    static InventorySystem& inventory() { return InventorySystem::getInstance(); }
    static PlayerProfile& profile() { return PlayerProfile::getInstance(); }
    static int64_t now() { return GameDirector::getInstance().getCurrentTime(); }
    static int reported(const char* variable) { return profile().getMonitoringVariable(variable, -1).getInt(); }

    // What happens while the progress isn't loaded.
    static void beforeLoading(const std::function<void()>& changes) {
        inventory().resetInventoryData();
        changes();
        inventory().loadFromProfile(true, false);
    }
};

TEST_F(InventorySystemTest, whatThePlayerOwnsOutlastsARestartAndEnergyRefillsMeanwhile) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        EXPECT_EQ(inventory().getEnergy(), 650);
        EXPECT_EQ(inventory().getHintsAmount(), 3);
        for (const char* item : {"INV_KEY", "INV_CANDLE", "INV_CANDLE", "INV_KEY"}) inventory().addItem(item, {});
        inventory().useHint();
        inventory().setEnergy(10, SET_BY_DEBUG);
        profile().saveLastEnergyRestoreTime(now() - 1000);
    });
    ASSERT_TRUE(start());
    EXPECT_THAT(inventory().getItemsVec(), ElementsAre(Pair("INV_KEY", 1), Pair("INV_CANDLE", 2)));
    EXPECT_EQ(inventory().getHintsAmount(), 2);
    EXPECT_EQ(inventory().getEnergy(), 12);
    EXPECT_NEAR(now() - profile().getLastEnergyRestoreTime(), 160, 100) << "the period under way carries over";

    profile().saveLastEnergyRestoreTime(now() - 1'000'000);
    inventory().loadFromProfile(false, false);
    EXPECT_EQ(reported("ENERGY"), 200);
    EXPECT_FALSE(inventory().isEnergyRestoreActive());
}

TEST_F(InventorySystemTest, theServerSaysWithHowManyHintsANewPlayerBegins) {
    options.beforeLaunch = [](gameserver::GameServer& server) {
        server.service().answerWith("request_player_settings", {{"tparams", {{"starting_hints_amount", 5}}}});
    };
    ASSERT_TRUE(start());
    EXPECT_EQ(inventory().getHintsAmount(), 5);
}

TEST_F(InventorySystemTest, theNextStartKnowsNothingOfAClockThatWasAhead) {
    ASSERT_TRUE(start());
    inventory().setEnergy(10, SET_BY_DEBUG);
    profile().saveLastEnergyRestoreTime(now() + 86400);
    inventory().loadFromProfile(false, false);
    pass(2);
    EXPECT_LE(profile().getLastEnergyRestoreTime(), now());
}

TEST_F(InventorySystemTest, spendingWithoutAClockDoesNotFillTheEnergyWhenTheTimeArrives) {
    launch();
    ASSERT_TRUE(game().passUntil([] { return GameDirector::getInstance().getServerCommunicator(); }));
    ASSERT_EQ(now(), 0);
    InventorySystem early;
    early.parseEnergyConfig("energy.json");
    early.loadFromProfile(false, false);
    ASSERT_TRUE(early.useEnergy(640, PAY_FOR_PHOTO));
    ASSERT_TRUE(start());
    pass(3);
    EXPECT_EQ(early.getEnergy(), 10);
}

TEST_F(InventorySystemTest, eachPaymentIsTakenOnceAndARefusalTakesNothing) {
    ASSERT_TRUE(start());
    const struct { const char* what; std::function<bool()> pay; int cost; } cases[] = {
        {"cutscene", [] { return inventory().payForCutScene("CS_A"); }, 5},
        {"mini-game", [] { return inventory().payForMiniGame("MG_A"); }, 10},
        {"skip", [] { return inventory().payForMiniGameSkip("MG_A"); }, 30},
        {"choice", [] { return inventory().payForDialogChoice("DLG_A", "YES"); }, 5},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        inventory().setEnergy(c.cost - 1, SET_BY_DEBUG);
        EXPECT_FALSE(c.pay());
        EXPECT_EQ(inventory().getEnergy(), c.cost - 1);
        EXPECT_EQ(inventory().getLastNotPaidCSInfo().id, &c == cases ? "CS_A" : "");
        inventory().setEnergy(100, SET_BY_DEBUG);
        EXPECT_TRUE(c.pay() && c.pay());
        EXPECT_EQ(reported("ENERGY"), 100 - c.cost);
    }

    inventory().setEnergy(2, SET_BY_DEBUG);
    EXPECT_FALSE(inventory().addItem("INV_KEY", {}));
    EXPECT_FALSE(StoryLine::getInstance().isPointReached("INV_KEY@TAKEN"));
    EXPECT_TRUE(inventory().addItem("INV_SHELL", {})) << "it is free";
    EXPECT_TRUE(inventory().payForHoFreeze());
    EXPECT_EQ(inventory().getEnergy(), 0);
    EXPECT_FALSE(inventory().checkEnergyForHoCombination());
    profile().setCurrentGamePart("MEMORIES");
    EXPECT_TRUE(inventory().checkEnergyForHoCombination() && inventory().checkEnergy({PAY_FOR_CUTSCENE})) << "nothing will be charged";
    EXPECT_TRUE(inventory().payForLocationInteraction());
    EXPECT_FALSE(inventory().payForMemoriesInteraction(PAY_FOR_ENTER_HO));
}

TEST_F(InventorySystemTest, anItemIsPaidWithAllThatItLeadsToOrNotAtAll) {
    ASSERT_TRUE(start());
    inventory().setEnergy(26, SET_BY_DEBUG); // 22 are charged, and 5 must be left for the cutscene to come
    EXPECT_FALSE(inventory().payForUseItem("INV_FUSE"));
    EXPECT_EQ(inventory().getEnergy(), 26);
    EXPECT_FALSE(inventory().isMiniGamePayed("MG_FUSE"));

    inventory().setEnergy(27, SET_BY_DEBUG);
    EXPECT_TRUE(inventory().payForUseItem("INV_FUSE"));
    EXPECT_EQ(inventory().getEnergy(), 5);
    EXPECT_TRUE(inventory().isMiniGamePayed("MG_FUSE") && inventory().isCutSceneViewPayed("CS_BANG"));

    StoryLine::getInstance().notifyStoryPointReached("FUSE_DRY");
    inventory().setEnergy(10, SET_BY_DEBUG);
    EXPECT_TRUE(inventory().payForUseItem("INV_FUSE"));
    EXPECT_EQ(inventory().getEnergy(), 5);
}

TEST_F(InventorySystemTest, gainsBeforeLoadingAreAddedToWhatWasSaved) {
    ASSERT_TRUE(start());
    profile().setMonitoringVariable("SHARDS", 100, BValue::Map());
    profile().setMonitoringVariable("HINTS_AMOUNT", 40, BValue::Map());
    beforeLoading([] {
        inventory().addShards(5, eShardsOperationType::RECEIVED_AS_BONUS_HO);
        inventory().addHints(2, eHintsOperationType::MEMORIES_PROGRES_LEVEL_UP);
        inventory().addTimeBooster(2, eTimeBoosterOperationType::MEMORIES_PROGRES_LEVEL_UP);
        inventory().addEnergy(7, ACHIEVEMENT_REWARD);
        inventory().modifyExp(9, eProgressExperienceOperationType::RECEIVE_FROM_MEMORY_HO);
        EXPECT_EQ(inventory().getEnergy(), 650);
    });
    EXPECT_EQ(reported("SHARDS"), 105);
    EXPECT_EQ(reported("HINTS_AMOUNT"), 42);
    EXPECT_EQ(reported("TIME_BOOSTER"), 2);
    EXPECT_EQ(reported("ENERGY"), 657);
    EXPECT_EQ(inventory().getProgressExp(), 0);

    beforeLoading([] { inventory().setHintsAmount(0, eHintsOperationType::SETUP_START_VALUE_FOR_STORY_JUMP); });
    EXPECT_EQ(reported("HINTS_AMOUNT"), 0);

    profile().setIsHintsStartValueInited(false);
    beforeLoading([] { inventory().addHints(2, eHintsOperationType::MEMORIES_PROGRES_LEVEL_UP); });
    EXPECT_EQ(reported("HINTS_AMOUNT"), 5) << "a new player keeps the gift";
}

// The server counts it by itself, so the saved amounts lack it.
TEST_F(InventorySystemTest, whatVideosPaidStaysWhenAMemoryIsEntered) {
    ASSERT_TRUE(start());
    inventory().addEnergy(20, NONE);
    inventory().addHints(1, eHintsOperationType::AD_REWARD);
    inventory().addTimeBooster(1, eTimeBoosterOperationType::AD_REWARD);
    GameDirector::getInstance().reloadProgress(true);
    EXPECT_EQ(std::tuple(inventory().getEnergy(), inventory().getHintsAmount(), inventory().getTimeBoosters()), std::tuple(670, 4, 1));
}

TEST_F(InventorySystemTest, energyThatChangesDuringAnAdCountsAtOnceAndFillsTheBank) {
    ASSERT_TRUE(start());
    profile().setBoolToTag("STATIC_VAR", "ENERGY_BANK_UNLOCK", true);
    inventory().notifyAdStartShow();
    inventory().addEnergy(20, NONE);
    inventory().addEnergy(1, ACHIEVEMENT_REWARD);
    EXPECT_TRUE(inventory().useEnergy(8, PAY_FOR_PHOTO));
    EXPECT_EQ(reported("ENERGY"), 663);
    EXPECT_FLOAT_EQ(inventory().getEnergySpent(), 8 * inventory().getEBConversionRatio());
}

TEST_F(InventorySystemTest, theServersTuningIsCheckedAndASecondDeliveryReplacesTheFirst) {
    ASSERT_TRUE(start());
    const size_t listed = inventory().getEnergyInfoMapSorted().size();
    inventory().updateEnergyInfo(nlohmann::json::parse(R"({"max_energy_amount": -5, "ad_reward": 1e30, "energy_restore_time": 0,
        "energy_consumption": {"view_comics": 99.9, "take_item": "free", "use_hint": 4}})"));
    EXPECT_EQ(inventory().getMaxEnergyAmount(), 200);
    EXPECT_EQ(inventory().getAdReward(), 20);
    EXPECT_EQ(inventory().getEnergyConsumptionByType(PAY_FOR_TAKE_ITEM), 3);
    EXPECT_EQ(inventory().getEnergyConsumptionByType(PAY_FOR_HINT), 4);
    EXPECT_EQ(inventory().getEnergyInfoMapSorted().size(), listed);
    EXPECT_THAT(inventory().getEnergyInfoMapSorted().front(), Pair("view_comics", 99));

    inventory().setEnergy(1, SET_BY_DEBUG);
    profile().savePlayerLastSessionStartTime(1000);
    profile().savePlayerLastSessionFinishTime(1500);
    EXPECT_EQ(inventory().getFirstEnergyRestorePushTime(), 1000 + 2 * 86400) << "it never fills without a period";
}

TEST_F(InventorySystemTest, onlyTheHighestBonusForStayingAwayIsGivenAndOnlyOnce) {
    ASSERT_TRUE(start());
    const auto rewards = nlohmann::json::parse(R"([{"id": "FIRST_BONUS", "energy_period": 1, "amount_energy": 10},
        {"id": "SECOND_BONUS", "energy_period": 2, "amount_energy": 20}, {"id": "THIRD_BONUS", "energy_period": 30, "amount_energy": 90}])");
    for (int delivery = 0; delivery < 2; ++delivery) inventory().parseEnergyAbsenceReward(rewards);
    profile().savePlayerLastSessionStartTime(now() - 5 * 86400);
    profile().savePlayerLastSessionFinishTime(now() - 5 * 86400 + 600);
    for (int check = 0; check < 2; ++check) inventory().updateBonusEnergy();
    EXPECT_EQ(inventory().getEnergy(), 670);
    EXPECT_EQ(profile().getTakenBonusEnergyPeriod(), 2);
}

TEST_F(InventorySystemTest, aBonusOfferThatHadToWaitBeginsInTheFuture) {
    ASSERT_TRUE(start());
    BProfileManager& device = *BGameManager::getInstance()->getProfileManager();
    device.setBool("enable_bonus_offer", false);
    inventory().onCheckCanNotifyPlayer(true);
    device.setBool("enable_bonus_offer", true);
    device.setInt("send_time_delay", 60);
    device.setInt("free_energy_time", 3600);
    device.setInt("bonus_offer_reset_time", 82800);
    inventory().onCheckCanNotifyPlayer(true);
    EXPECT_NEAR(std::stoll(device.getString("push_bonus_energy_time", "0")) - now(), 82800, 60);
}

TEST_F(InventorySystemTest, ticketsComeBackUpToTheFreeMaximum) {
    ASSERT_TRUE(start());
    rapidjson::Document settings;
    inventory().updateTicketsInfo(settings.Parse(R"({"max_free_tickets": 5, "restore_time": 600})"));
    const struct { int tickets, secondsAgo, expected; } cases[] = {{1, 1900, 4}, {2, 100'000, 5}, {2, 500, 2}, {7, 1900, 7}};
    for (const auto& c : cases) {
        inventory().setMemoryTickets(c.tickets, eMemoryTicketOperationType::NONE, {}, false);
        inventory().setMemoryTicketsRestoreTime(now() - c.secondsAgo);
        inventory().checkTicketsRestoreTime();
        EXPECT_EQ(inventory().getTickets(), c.expected) << c.tickets << " tickets, " << c.secondsAgo << " s";
    }
}

TEST_F(InventorySystemTest, damagedItemListsAreReadAsFarAsTheyMakeSense) {
    ASSERT_TRUE(start());
    profile().setValueToTag("PLAYER", "ITEMS", BValue::Map{{"0", "NO_COUNT"}, {"1", "INV_KEY:x"}, {"2", 7}, {"3", "INV_CANDLE:3"}});
    inventory().loadFromProfile(false, true);
    EXPECT_THAT(inventory().getItemsVec(), ElementsAre(Pair("INV_KEY", 0), Pair("INV_CANDLE", 3)));
}

} // namespace
