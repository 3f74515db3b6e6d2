#include "server-sdk/account/WebLogin.h"
#include "server-sdk/network/WebSocket.h"
#include "tests/server-sdk/Game.h"

#include <gmock/gmock.h>

#include <fstream>

using namespace VXN;
using testing::ElementsAre;
using testing::IsEmpty;
using Fault = Server::Fault;
using State = Game::State;

namespace {

// A game that talks to its server over the channel.
struct Player {
    explicit Player(Server& server, const char* device = "device-1") : game(phone, server.port()) {
        game.Settings().UseWebSocket(true);
        game.Settings().SetDeviceIdentifier(device, false);
    }
    bool Begin() { return game.Start() && game.UntilConnected() && game.UntilQuiet(); }
    Utils::WebSocket& Channel() { return *game.Session().GetWebSocket(); }

    Phone phone;
    Game game;
};

} // namespace

TEST(WebSocket, carriesCommandsInEveryEncodingAndOverTls) {
    for (const int encoding : {0, 1, 4, 5}) {
        SCOPED_TRACE(encoding);
        Server server({.secure = encoding == 5, .settings = {.encoding = encoding}});
        Player player(server);
        if (encoding == 5) {
            std::ofstream(player.phone.folder + "server.pem") << server.certificate();
            player.game.Settings().GetServers()[0]->SetSecure(true);
            player.game.Settings().SetCertificateAuthorities(player.phone.folder + "server.pem");
        }
        ASSERT_TRUE(player.Begin());
        EXPECT_TRUE(player.Channel().IsReady());
        player.game.Save(3);
        ASSERT_TRUE(player.game.UntilQuiet());
        EXPECT_EQ(server.Saved(), 3);
    }
}

// Whatever happens to the channel, the batch arrives, and once.
TEST(WebSocket, findsItsWayBack) {
    const struct {
        const char* name;
        Fault fault;
        Json detail;
    } cases[] = {
        {"server restarts", Fault::ChannelClosed, {{"code", 1001}}},
        {"server has had enough for a while", Fault::ChannelClosed, {{"code", 1008}}},
        {"reply too short to be one", Fault::ShortReply, {}},
        {"reply to somebody else", Fault::UnknownReply, {}},
        {"no reply", Fault::Silence, {}},
        {"unavailable", Fault::Unavailable, {}},
        {"server gone for a while", Fault::Offline, {{"milliseconds", 300}}},
    };
    Server server;
    Player player(server);
    ASSERT_TRUE(player.Begin());
    int number = 0;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        server.inject(c.fault, 1, c.detail);
        player.game.Save(++number);
        ASSERT_TRUE(player.game.Until([&] { return player.game.successes == number + 1; }, 0.1f));
        EXPECT_EQ(server.Saved(), number);
        const auto asked = server.Asked("save_flag");
        EXPECT_EQ(std::count_if(asked.begin(), asked.end(), [](const auto& one) { return !one.repeated; }), number);
        EXPECT_EQ(player.game.Session().GetState(), State::Connected);
    }
    EXPECT_THAT(player.game.failures, IsEmpty());
}

TEST(WebSocket, aSilentServerBlocksNothing) {
    Server server;
    Player player(server);
    server.inject(Fault::SilentUpgrade);
    ASSERT_TRUE(player.game.Start());
    EXPECT_TRUE(player.game.Until([&] { return player.game.Session().GetState() == State::Connected; }, 0.1f));

    int closed = 0;
    player.Channel().GetOnCloseDispatcher().Register([&] { ++closed; });
    EXPECT_TRUE(player.Channel().Stop());
    EXPECT_FALSE(player.Channel().Stop());
    EXPECT_FALSE(player.Channel().IsStopped());
    EXPECT_TRUE(player.game.Until([&] { return player.Channel().IsStopped(); }, 0.1f));
    EXPECT_EQ(closed, 1);
}

TEST(WebSocket, closesInTheBackgroundAndOpensAgain) {
    Server server;
    Player player(server);
    ASSERT_TRUE(player.Begin());
    player.game.Save(1, false);
    player.game.manager->OnPause();
    ASSERT_TRUE(server.waitFor([](const auto& journal) { return journal.back().name.ends_with("close-session"); }));
    EXPECT_EQ(server.Saved(), 1);
    {
        const std::lock_guard untilTheBackgroundIsDone(player.game.manager->GetDrivingLock());
        EXPECT_TRUE(player.Channel().IsStopped());
    }

    player.game.manager->OnResume();
    player.game.Save(2);
    ASSERT_TRUE(player.game.Until([&] { return server.Saved() == 2; }, 0.05f));
    EXPECT_TRUE(player.Channel().IsReady());
    EXPECT_THAT(player.game.failures, IsEmpty());
}

TEST(WebSocket, givesUpOnANameNobodyKnows) {
    Server server;
    Player player(server);
    player.game.Settings().GetServers()[0]->SetAddress("no-such-host.invalid");
    int closed = 0;
    player.Channel().GetOnCloseDispatcher().Register([&] { ++closed; });
    ASSERT_TRUE(player.game.Start());
    EXPECT_TRUE(player.game.Until([&] { return closed > 0; }, 0.1f));
    EXPECT_TRUE(player.Channel().IsStopped());
}

// One device asks to act as the player of another, which shows the request and allows it.
TEST(WebLogin, oneDeviceLetsAnotherIn) {
    Server server;
    Player owner(server, "phone"), guest(server, "tablet");
    ASSERT_TRUE(owner.Begin());
    ASSERT_TRUE(guest.Begin());
    const auto until = [&](auto condition) {
        const auto both = [&] {
            guest.game.Frame();
            return condition();
        };
        return owner.game.Until(both, 0.1f);
    };

    const auto isKnown = [](const std::future<std::string>& id) {
        return id.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    };

    std::vector<std::string> heard;
    Utils::WebLogin& asked = *owner.game.manager->GetWebLoginManager();
    asked.GetImpersonationRequestListenerStatusDispatcher().Register(
        [&](bool listening) { heard.push_back(listening ? "listening" : "deaf"); });
    bool allow = false;
    asked.GetImpersonationRequestDispatcher().Register([&](const Utils::WebLogin::Request& request) {
        asked.ImpersonationResponse(request.requestId, request.code, allow);
    });
    asked.WatchRequests();
    ASSERT_TRUE(until([&] { return !heard.empty(); }));

    Utils::WebLogin& asking = *guest.game.manager->GetWebLoginManager();
    const std::string player = owner.game.Session().GetPlayerIdentifier(false);
    EXPECT_EQ(asking.RequestImpersonation(player).get(), "") << "nobody would hear the answer";
    std::string replyTo, token;
    asking.GetImpersonationStatusDispatcher().Register([&](const Utils::WebLogin::Status& status) {
        if (status.GetType() == Utils::WebLogin::Status::Type::Init) return;
        replyTo = status.GetReplyEvent().requestId;
        token = status.GetReplyEvent().token;
        EXPECT_ANY_THROW(status.GetInitEvent());
    });
    asking.WatchStatusChanges();
    for (const bool allowed : {false, true}) {
        allow = allowed;
        replyTo.clear();
        auto request = asking.RequestImpersonation(player); // the first one waits for the channel
        ASSERT_TRUE(until([&] { return !replyTo.empty() && isKnown(request); }));
        EXPECT_EQ(request.get(), replyTo);
        EXPECT_EQ(!token.empty(), allowed);
    }

    // After a break the owner's device listens again, by itself.
    ASSERT_TRUE(guest.game.UntilQuiet() && owner.game.UntilQuiet());
    server.inject(Fault::ChannelClosed, 1, {{"code", 1001}});
    owner.game.Save(1);
    ASSERT_TRUE(until([&] { return heard.size() == 3; }));
    EXPECT_THAT(heard, ElementsAre("listening", "deaf", "listening"));

    auto queued = asking.RequestImpersonation(player);
    asking.UnwatchStatusChanges();
    asked.UnwatchRequests();
    ASSERT_TRUE(until([&] { return isKnown(queued); }));
    ASSERT_TRUE(until([&] { return !server.Asked("unsubscribe").empty(); }));
    for (const Game* game : {&owner.game, &guest.game})
        for (const std::string& line : game->log) EXPECT_EQ(line.find(token), std::string::npos) << line;
}

// A watch goes over to the next player, and may end in the middle of what it tells.
TEST(WebLogin, watchesFollowThePlayerUntilTheyEnd) {
    Server server;
    Player guest(server);
    ASSERT_TRUE(guest.Begin());
    Utils::WebLogin& login = *guest.game.manager->GetWebLoginManager();
    int channels = 0;
    login.GetImpersonationStatusDispatcher().Register([&](const Utils::WebLogin::Status&) {
        if (++channels == 2) login.UnwatchStatusChanges();
    });
    login.WatchStatusChanges();
    ASSERT_TRUE(guest.game.Until([&] { return channels == 1; }, 0.1f));

    guest.game.Settings().SetGooglePlayIdentifier("somebody else", true);
    ASSERT_TRUE(guest.game.Until([&] { return channels == 2; }, 0.1f));
    EXPECT_EQ(login.RequestImpersonation("anybody").get(), "") << "nobody listens any more";

    // The game may end in the middle of it, with its own commands still waiting.
    login.WatchStatusChanges();
    guest.game.Save(1, false);
}
