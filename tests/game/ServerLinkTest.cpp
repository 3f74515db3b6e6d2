#include "Classes/Data/DataManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Metrics/ReportingEventsManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/files/Files.h"
#include "engine/host/Platform.h"
#include "server-sdk/Manager.h"
#include "server-sdk/account/JavascriptHook.h"
#include "server-sdk/account/Login.h"
#include "server-sdk/account/Views.h"
#include "server-sdk/commands/BaseCommand.h"
#include "tests/game/OnlineTest.h"

#include <fstream>

using gameserver::Fault;
using gameserver::Json;
using testing::HasSubstr;
using testing::Not;

namespace {

struct ServerLink : OnlineTest {
    static PlayerProfile& profile() { return PlayerProfile::getInstance(); }
    static InventorySystem& inventory() { return InventorySystem::getInstance(); }
    // What the game has asked of the platform.
    static std::string recording() { return engine::Files::get().readText(engine::Files::get().writableFolder() + "recording.txt"); }

    int timesAsked(const std::string& command) {
        const auto journal = game().server().journal();
        return static_cast<int>(std::ranges::count_if(journal, [&](const auto& exchange) { return exchange.name.find(command) != std::string::npos; }));
    }
    Json onServer() { return playerFile(playerId); }
    bool begin() { return start() && !(playerId = link().getPlayerID()).empty(); }

    std::string playerId;
};

} // namespace

TEST_F(ServerLink, nothingIsSentWhileThePlayerOnlyReadsThePolicy) {
    options.device = {"alerts=1"};
    launch();
    // The question comes back after each reading.
    ASSERT_TRUE(game().passUntil([] { return engine::platform::openedUrls().size() == 2; }));
    EXPECT_EQ(engine::platform::openedUrls()[0], DataManager::getInstance().getGameMainInfo().privacyPolicyUrl);
    EXPECT_THAT(game().server().journal(), testing::IsEmpty());
}

TEST_F(ServerLink, consentIsAskedOnce) {
    inAnEarlierLife([this] {
        ASSERT_TRUE(start());
        EXPECT_THAT(recording(), HasSubstr("I agree|Privacy policy"));
    });
    options.device = {"alerts=1"};
    EXPECT_TRUE(start());
}

TEST_F(ServerLink, metricsReachTheServerAndMilestonesTheAnalytics) {
    ASSERT_TRUE(begin());
    ASSERT_TRUE(sends());
    const std::string metrics = engine::Files::get().readText((options.home / "players/metrics.txt").string());
    EXPECT_THAT(metrics, HasSubstr(R"("session","start","ANDROID")"));
    EXPECT_THAT(metrics, HasSubstr(R"("section":"Auto-Play-Comics|disabled")"));

    ReportingEventsManager::getInstance().sendExternalProvidersEvent(EPET_SHOP_VISIT);
    EXPECT_THAT(recording(), HasSubstr(R"(FirebaseController.sendEvent ["Shop_Visit","shop_visit",""])"));
}

// One without a rule in the content is lost without a word.
TEST_F(ServerLink, everyMetricOfTheGameHasAFormInWhichItIsSent) {
    struct Metrics : MetricEventsManager {
        void sendMetricEvent(const std::string&, const std::string&, const std::string&, const std::string&, const std::string&, int) override { ++sent; }
        void sendMetricEventNew(const BValue::Map&) override { ++sent; }
        int sent = 0;
    } metrics;
    ASSERT_TRUE(begin());
    metrics.loadConfig(BGameManager::getInstance()->getResourceManager()->getResInfo("METRIC_EVENTS_CONFIG")->path);
    metrics.releaseFirstSessionMetrics();
    for (const char* name : {
#define METRIC_TYPE(number, name) #name,
#include "Classes/Metrics/MetricTypes.inl"
#undef METRIC_TYPE
         }) {
        metrics.sent = 0;
        metrics.reportEvent(MetricEventsManager::getMetricTypeFromString(name));
        EXPECT_EQ(metrics.sent, 1) << name;
    }
}

TEST_F(ServerLink, energyWhoseBatchFailedIsSentAgainWithoutARollback) {
    ASSERT_TRUE(begin());
    const int left = inventory().getEnergy() - 7;
    inventory().useEnergy(7, eEnergyOperationType::PAY_FOR_CUTSCENE);
    profile().setIntToTag("GLOBAL", "n", 7);
    game().server().inject(Fault::Refusal, 1, {{"command", "monitoring_variable_op"}, {"code", 77}, {"msg", "Timeout 5000ms while executing"}});
    link().forceSendRequest({}, {});
    ASSERT_TRUE(game().passUntil([] { return link().isErrorExist(); }));

    ASSERT_TRUE(game().passUntil([] { return !link().isErrorExist(); }, 200));
    ASSERT_TRUE(sends());
    EXPECT_EQ(profile().getIntFromTag("GLOBAL", "n", 0), 7);
    EXPECT_EQ(onServer()["tags"]["GLOBAL"]["n"], 7);
    EXPECT_EQ(onServer()["variables"]["ENERGY"], left);
}

TEST_F(ServerLink, energyThatTheServerRefusesRollsThePlayerBack) {
    ASSERT_TRUE(begin() && sends());
    const int before = inventory().getEnergy();
    inventory().useEnergy(7, eEnergyOperationType::PAY_FOR_CUTSCENE);
    game().server().inject(Fault::CommandRejected, 1, {{"command", "monitoring_variable_op"}});
    link().forceSendRequest({}, {});

    ASSERT_TRUE(game().passUntil([&] { return timesAsked("open-session") == 2; }));
    ASSERT_TRUE(start());
    EXPECT_EQ(inventory().getEnergy(), before);
}

// It is told whoever asked, and the game goes on saving: where the account refuses, at once, otherwise after the next answer.
TEST_F(ServerLink, aRefusedCommandDoesntKeepTheGameFromSaving) {
    ASSERT_TRUE(begin() && sends());
    for (const char* domain : {"Sablewright ID", "reward"}) {
        SCOPED_TRACE(domain);
        game().server().inject(Fault::CommandError, 1, {{"command", "handle-event"}, {"code", 102}, {"domain", domain}});
        std::optional<bool> stopped;
        VXN::Commands::BaseCommand command(link().getVXNManager(), "handle-event", false);
        command.GetOnFailDispatcher().Register([&](auto*, auto*) { stopped = link().isErrorExist(); });
        command.Send(VXN::Json::object(), true);
        ASSERT_TRUE(game().passUntil([&] { return stopped.has_value(); }));
        EXPECT_EQ(*stopped, std::string(domain) == "reward");
        pass(10);
        EXPECT_FALSE(link().isErrorExist());
    }
}

TEST_F(ServerLink, anAmountBeyondAllMeasureDoesntOverflow) {
    ASSERT_TRUE(begin());
    link().setMonitoringVariable("ENERGY", std::numeric_limits<int>::max(), BValue::Null);
    inventory().loadFromProfile(true, false);
    inventory().addEnergy(5, eEnergyOperationType::SET_BY_DEBUG);
    EXPECT_GT(inventory().getEnergy(), 0);
}

TEST_F(ServerLink, aWantedReloadSendsTheProgressFirst) {
    ASSERT_TRUE(begin());
    profile().setIntToTag("GLOBAL", "n", 7);
    link().reloadPlayer();
    ASSERT_TRUE(game().passUntil([&] { return timesAsked("open-session") == 2; }));
    ASSERT_TRUE(start());
    EXPECT_EQ(profile().getIntFromTag("GLOBAL", "n", 0), 7);
}

TEST_F(ServerLink, progressIsNotSentIntoAnotherPlayersSession) {
    ASSERT_TRUE(begin());
    game().server().service().answerWith("open-session", {{"pid", "somebody-else"}});
    link().getVXNManager()->GetSession()->Reopen(false);
    profile().setIntToTag("GLOBAL", "mine", 7);
    ASSERT_TRUE(game().passUntil([&] { return timesAsked("open-session") == 3; })) << "the other player's data is fetched";
    ASSERT_TRUE(start() && sends());
    EXPECT_EQ(profile().getIntFromTag("GLOBAL", "mine", 0), 0);
    EXPECT_THAT(onServer().dump(), Not(HasSubstr("mine")));
}

TEST_F(ServerLink, aStoryJumpHappensOnlyWhenTheServerHasReset) {
    ASSERT_TRUE(begin());
    profile().setIntToTag("GLOBAL", "n", 7);
    const std::string chapter = profile().getCurrentChapterID();
    const auto jumps = [this] {
        std::optional<bool> done;
        link().applyStoryJump(*DataManager::getInstance().getStoryJumpInfo("TEST_LATER"), [&](bool result) { done = result; });
        EXPECT_TRUE(game().passUntil([&] { return done.has_value(); }));
        return done.value_or(false);
    };

    game().server().inject(Fault::CommandRejected, 1, {{"command", "reset_for_sj"}});
    EXPECT_FALSE(jumps());
    EXPECT_EQ(profile().getCurrentChapterID(), chapter);
    EXPECT_EQ(profile().getIntFromTag("GLOBAL", "n", 0), 7);

    ASSERT_TRUE(jumps());
    pass(0.5);
    EXPECT_EQ(profile().getIntFromTag("GLOBAL", "n", 0), 0);
    EXPECT_NE(profile().getCurrentChapterID(), chapter);
    EXPECT_EQ(onServer()["tags"]["PLAYER"]["CURRENT_CHAPTER"], profile().getCurrentChapterID());
}

TEST_F(ServerLink, eachMemoryHasItsOwnScenes) {
    ASSERT_TRUE(begin());
    link().setInt("TELEPORTS", "n", 1);
    link().setString("MEMORIES", "CUR_MEM", "MEM_ZOD");
    link().setString("PLAYER", "CURRENT_GAME_PART", "MEMORIES");
    EXPECT_EQ(link().getInt("TELEPORTS", "n", 0), 0);
    link().setInt("TELEPORTS", "n", 2);
    EXPECT_EQ(link().getTag("TP_ZOD").at("n").getInt(), 2);
    EXPECT_EQ(link().getTag("TELEPORTS").at("n").getInt(), 1);
}

namespace {

// Takes the director's place, and removes each point that it gets.
struct PointTaker : ServerCommunicatorListener {
    explicit PointTaker(VXNCommunicator& communicator) : link(communicator) { link.setServerCommunicatorListener(this); }
    ~PointTaker() override { link.setServerCommunicatorListener(&GameDirector::getInstance()); }

    void processPoint(const sPoint& point) override {
        taken.push_back(point.type + '=' + point.value.getString());
        link.removePoint(static_cast<unsigned>(point.id));
    }

    VXNCommunicator& link;
    std::vector<std::string> taken;
};

} // namespace

TEST_F(ServerLink, pointsComeInOrderAndAVideosRewardOnceTheServerHasCountedIt) {
    ASSERT_TRUE(begin() && sends());
    PointTaker taker(link());
    profile().saveLastViewedAdResourceType(eGivenResourceType::HINTS);
    game().server().service().addPoint("video_reward:1");
    game().server().service().addPoint("gift:a:b");
    game().server().inject(Fault::CommandRejected, 1, {{"command", "update_monitoring_vars"}});
    for (int i = 0; i < 3; ++i) ASSERT_TRUE(sends());
    EXPECT_THAT(taker.taken, testing::IsEmpty());

    game().server().service().answerWith("update_monitoring_vars", {{"HINTS_AMOUNT", inventory().getHintsAmount() + 1}});
    for (int i = 0; i < 4; ++i) ASSERT_TRUE(sends());
    EXPECT_THAT(taker.taken, testing::ElementsAre("video_reward=1", "gift=a:b"));
    EXPECT_EQ(onServer()["points"], Json::array());
}

// The game hears of a failure while the point still waits to be removed, or doesn't know whether it was.
TEST_F(ServerLink, aPointIsPaidOnceWhateverBecomesOfItsRemoval) {
    ASSERT_TRUE(begin() && sends());
    int given = 0;
    constexpr struct { const char* command; Fault fault; int times; } troubles[] = {
        {"rm_older_point", Fault::BrokenJson, 1}, {"rm_older_point", Fault::BrokenJson, 2}, {"rm_older_point", Fault::Refusal, 1},
        {"rm_older_point", Fault::Refusal, 2}, {"rm_older_point", Fault::CommandError, 2}, {"custom_refresh", Fault::CommandError, 1},
    };
    for (const auto& [command, fault, times] : troubles) {
        SCOPED_TRACE(std::string(command) + ' ' + std::to_string(static_cast<int>(fault)) + " x" + std::to_string(times));
        game().server().inject(fault, times, {{"command", command}, {"code", 1029}});
        const auto give = [&] { game().server().service().addPoint("add_time_booster:1"); };
        give();
        give();
        EXPECT_TRUE(game().passUntil([&] { return inventory().getTimeBoosters() > given; }, 600));
        give(); // before the server has been heard again
        given += 3;
        EXPECT_TRUE(game().passUntil([&] { return onServer()["points"].empty(); }, 600));
        pass(60);
        EXPECT_EQ(inventory().getTimeBoosters(), given);
    }
}

TEST_F(ServerLink, anAccountPageGetsOneAnswerToEachCall) {
    namespace Account = VXN::Plugins::SablewrightId;
    struct Echo : Account::JavascriptHook {
        void Call(std::unique_ptr<Account::JavascriptHookInvocation> call) override {
            if (call->GetArgs().contains("say")) call->Reply(call->GetArgs());
        }
    };
    ASSERT_TRUE(begin());
    std::ofstream(engine::Files::get().writableFolder() + "pages.json") << R"({"login": [{"hook": "echo", "arguments": {"say": 1}}, {"hook": "echo"}]})";
    Account::Login login(link().getVXNManager());
    Account::Views views(login);
    views.RegisterHook("echo", std::make_unique<Echo>());
    std::vector<bool> openings;
    views.GetOnOpenStateChangeDispatcher().Register([&](bool open) { openings.push_back(open); });

    views.ShowDefault(true);
    ASSERT_TRUE(game().passUntil([&] { return openings.size() == 2; }));
    EXPECT_THAT(openings, testing::ElementsAre(true, false));
    EXPECT_THAT(recording(), HasSubstr("showView [\"login\",null,true,\"EN\"]\n"
                                       "SablewrightIdViews.javascriptReply [\"1\",\"{\\\"say\\\":1}\"]\n"
                                       "SablewrightIdViews.javascriptFinish [\"2\",null]\n"));
}
