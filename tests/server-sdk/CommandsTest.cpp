#include "server-sdk/commands/ClaimReward.h"
#include "server-sdk/commands/Deactivate.h"
#include "server-sdk/commands/GetFriends.h"
#include "server-sdk/commands/GetLeaderboard.h"
#include "server-sdk/commands/GetTokens.h"
#include "server-sdk/commands/HandleEvent.h"
#include "server-sdk/commands/ReportCrash.h"
#include "server-sdk/commands/ReportLogs.h"
#include "server-sdk/commands/RevokeToken.h"
#include "server-sdk/commands/SendRewardTo.h"
#include "server-sdk/commands/Subscribe.h"
#include "server-sdk/commands/SyncFirebaseConfig.h"
#include "server-sdk/context/Blob.h"
#include "server-sdk/context/Leaderboard.h"
#include "server-sdk/requests/RequestBuilder.h"
#include "server-sdk/requests/RequestData.h"
#include "tests/server-sdk/Game.h"

#include <gmock/gmock.h>

using namespace VXN;
using namespace VXN::Commands;
using Kind = Context::Settings::Identifier;

namespace {

struct CommandsTest : testing::Test {
    template <class Command> Command& The() { return *game.manager->FindCommand<Command>(); }

    // What the function sends, as the server gets to see it.
    std::string Sent(const std::function<void()>& send) {
        Utils::RequestBuilder batch(game.manager.get(), 0);
        game.manager->PrepareBatch(&batch, send);
        std::string text;
        for (size_t i = 0; i < batch.GetData()->GetCommands().size(); ++i)
            text += batch.GetData()->GetCommands()[i]->GetName() + ToText(batch.GetData()->GetCCData()[i]);
        return text;
    }

    Phone phone;
    Game game{phone};
};

} // namespace

TEST_F(CommandsTest, saysWhatTheServerExpects) {
    const Context::Leaderboard best(game.manager.get(), {{"lid", "L1"}, {"name", "Best"}});
    GetTokens getTokens(game.manager.get());
    RevokeToken revokeToken(game.manager.get());
    const std::vector<std::string> friends = {"a", "b"};
    const struct {
        std::function<void()> send;
        const char* expected;
    } cases[] = {
        {[&] { The<GetLeaderboard>().SendWith(&best, false, true); }, R"(get-lboard{"lid":"L1","name":"Best"})"},
        {[&] { The<GetLeaderboard>().SendWith(&best, 5, 10, true, false, false); },
         R"(get-lboard{"acp":true,"count":10,"lid":"L1","st":false,"start":5})"},
        {[&] { The<GetLeaderboard>().SendWith(&best, GetLeaderboard::Start::Top, 10, false, false, false); },
         R"(get-lboard{"acp":false,"count":10,"lid":"L1","st":true,"start":0})"},
        {[&] { The<GetFriends>().SendWith(Kind::FBID, friends, false); }, R"(get-friends{"fb":["a","b"]})"},
        {[&] { The<GetFriends>().SendWith(Kind::HID, friends, {"x"}, false); }, R"(get-friends{"flags":["x"]})"},
        {[&] { The<SendRewardTo>().SendWith(Kind::FBID, "me", {{"n", 1}}, false); },
         R"(send-reward-to{"fbid":"me","reward":{"n":1}})"},
        {[&] { The<SendRewardTo>().SendWith(Kind::DID, "me", nullptr, false); }, R"(send-reward-to{"reward":null})"},
        {[&] { The<ClaimReward>().SendWith({}, false); }, R"(claim-reward{"rewards":[]})"},
        {[&] { The<HandleEvent>().SendWith({"e1"}, false), The<HandleEvent>().Send(false); },
         R"(handle-event{"events":["e1"]}handle-event{"events":["e1"]})"},
        {[&] { The<Deactivate>().VerifyDeactivation("t", false), The<Deactivate>().Send(false); },
         R"(deactivate{"token":"t"}deactivate{})"},
        {[&] { The<SyncFirebaseConfig>().SendWith({"a", 1}, false); }, R"(sync-firebase-config{"tags":["a",1]})"},
        {[&] { The<Subscribe>().SendWith("1", "c", nullptr, nullptr, false); },
         R"(subscribe{"args":null,"channel":"c","id":"1"})"},
        {[&] { revokeToken.SendWith("", false, nullptr, false); }, R"(revoke-token{"closeSessions":false,"token":""})"},
        {[&] { getTokens.SendWith("web", nullptr, false), getTokens.SendWith(false); },
         R"(get-tokens{"type":"web"}get-tokens{})"},
    };
    for (const auto& c : cases) EXPECT_EQ(Sent(c.send), c.expected);
}

TEST_F(CommandsTest, aCrashIsReportedOnce) {
    auto& command = The<ReportCrash>();
    EXPECT_EQ(Sent([&] {
                  CrashReportData* crash = command.CreateData("Lost", "game", 5);
                  crash->SetFatal(true);
                  crash->SetStack("main");
                  crash->AddBlob("log", false, false)->Update("foo");
                  crash->AddBlob("empty", false, false);
                  command.Send(false);
                  command.Send(false);
              }),
              R"(report-crash{"code":5,"data":{"log":"Zm9v"},"domain":"game","fatal":true,"message":"Lost",)"
              R"("stack":"main"})"
              "report-crash{}");
}

// The SDK's own state goes along, but only where the settings allow it.
TEST(Commands, logsCarryTheStateOfTheConnection) {
    Phone phone;
    Server server;
    Game game(phone, server.port());
    ASSERT_TRUE(game.Start());
    ASSERT_TRUE(game.UntilConnected());
    for (const bool collect : {false, true}) {
        SCOPED_TRACE(collect);
        game.Settings().CollectVXNDiagnostics(collect);
        auto& command = *game.manager->FindCommand<ReportLogs>();
        command.CreateBlob("game", false, false)->Update("foo");
        EXPECT_EQ(command.Send(true), !collect);
        ASSERT_TRUE(game.Until([&] { return server.Asked("report-logs").size() == size_t(1 + collect); }));
        const Json logs = server.Asked("report-logs").back().request["ccd"][0];
        EXPECT_EQ(logs["game"], "Zm9v");
        EXPECT_EQ(logs.size(), size_t(1 + collect));
        if (!collect) continue;
        Context::Blob state(game.manager.get(), "vxn", true, false);
        ASSERT_TRUE(state.Parse(logs["vxn"], false));
        const Json diagnostics = FromText(state.GetData());
        EXPECT_EQ(diagnostics["inet"]["state"], static_cast<int>(Utils::InternetConnectionState::Online));
        EXPECT_EQ(diagnostics["sess"]["state"], static_cast<int>(Game::State::Connected));
    }
}
