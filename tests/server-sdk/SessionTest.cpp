/*
 * Plays whole sessions against a local server and compares what the game is told with what the
 * server has in its journal. The tests follow a session from its opening through sending,
 * repeating and reopening to the pause and the stop. For trouble on the way, a fault is injected
 * before the request it should hit, and then Until or Pass moves the game's frames on until the
 * outcome can be seen. Trouble in transport must be repeated without the game hearing of it, while
 * refusals and untrustworthy answers are reported to it once.
 */
#include "server-sdk/requests/VXNUserData.h"
#include "tests/server-sdk/Game.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <fstream>

using VXN::Json;
using testing::ElementsAre;
using testing::IsEmpty;
using State = Game::State;
using Code = Game::Code;
using Fault = Server::Fault;

namespace {

struct SessionTest : testing::Test {
    void Open() {
        ASSERT_TRUE(game.Start());
        ASSERT_TRUE(game.UntilConnected());
        ASSERT_TRUE(game.UntilQuiet());
    }

    Phone phone;
    Server server;
    Game game{phone, server.port()};
};

} // namespace

TEST(Session, bringsCommandsThereAndBackInEveryEncoding) {
    // Each encoding gets a phone and a server of its own, so nothing stored under one can help the
    // next.
    for (const int encoding : {0, 1, 4, 5}) {
        SCOPED_TRACE(encoding);
        Phone phone;
        Server server({.settings = {.encoding = encoding}});
        Game game(phone, server.port());
        std::vector<std::string> answers;
        game.save->GetOnSuccessDispatcher().Register([&](VXN::Utils::ResponseData* response) {
            const auto* noted = static_cast<const char*>(response->GetUserData());
            // Shows by the text which answer came with user data: "1" without, "2 noted" with it.
            answers.push_back(response->GetCCRData()["id"].dump() + (noted ? noted : ""));
        });

        game.Save(1); // waits for the session
        ASSERT_TRUE(game.Start());
        ASSERT_TRUE(game.UntilConnected());
        ASSERT_TRUE(game.Until([&] { return answers.size() == 1; }));

        char note[] = " noted";
        auto* waiting = new VXN::Utils::VXNUserData(game.manager.get(), note);
        // The future is fetched before the object is handed to Send; afterwards the test holds on
        // to the future alone.
        auto succeeded = waiting->GetPromise().get_future();
        game.save->Send(Json{{"id", 2}}, waiting, false);
        // Sends in 500 milliseconds. After 0.4 seconds of frames the server must still have seen
        // only the first save.
        game.Session().Send(500);
        game.Pass(0.4f);
        EXPECT_EQ(server.Asked("save_flag").size(), 1u) << "not before its time";
        ASSERT_TRUE(game.Until([&] { return answers.size() == 2; }));
        EXPECT_TRUE(succeeded.get());
        EXPECT_THAT(answers, ElementsAre("1", "2 noted"));

        const Json request = server.Asked("save_flag")[1].request;
        // Player and session id have to be those of the opening, which is the first exchange in
        // the journal.
        EXPECT_EQ(request["pid"], server.journal()[0].player);
        EXPECT_EQ(request["sess"]["sid"], server.journal()[0].answer["ccrd"][0]["sid"]);
        EXPECT_EQ(request["gv"], "1.2.3");
        EXPECT_EQ(request["ri"], 2);
    }
}

TEST(Session, opensOverTlsWithACertificateToTrust) {
    Phone phone;
    Server server({.secure = true});
    Game game(phone, server.port());
    game.Settings().GetServers()[0]->SetSecure(true);
    ASSERT_TRUE(game.Start());
    // The server's certificate isn't signed by anyone the game knows yet, so the opening has to
    // fail.
    ASSERT_TRUE(game.Until([&] { return game.Session().GetState() == State::Failed; })) << "a stranger's certificate";

    const std::string file = phone.folder + "server.pem";
    std::ofstream(file) << server.certificate();
    game.Settings().SetCertificateAuthorities(file);
    // With the certificate in place the failed session connects by itself, without another Start.
    EXPECT_TRUE(game.UntilConnected());
}

TEST_F(SessionTest, sendsFullBatchesByThemselves) {
    Open();
    // Numbers 0 to 18 are 19 commands, one short of a full batch, and a second of frames doesn't
    // send them. The twentieth does, though it doesn't ask to be sent either.
    for (int i = 0; i < 19; ++i) game.Save(i, false);
    game.Pass(1);
    EXPECT_THAT(server.Asked("save_flag"), IsEmpty());
    game.Save(19, false);
    ASSERT_TRUE(game.UntilQuiet());
    ASSERT_EQ(server.Asked("save_flag").size(), 1u);
    EXPECT_EQ(server.Asked("save_flag")[0].request["ccd"].size(), 20u);
}

// Whatever goes wrong on the way, the batch goes again under its old number, and counts once.
TEST_F(SessionTest, repeatsWhatFailedOnTheWay) {
    const struct {
        const char* name;
        Fault fault;
        Json detail;
    } cases[] = {
        {"unavailable", Fault::Unavailable, {}},
        {"answer lost", Fault::NoAnswer, {}},
        {"no answer in time", Fault::Silence, {}},
        {"answer stalls after its first byte", Fault::StalledAnswer, {}},
        {"server gone for a while", Fault::Offline, {{"milliseconds", 300}}},
    };
    Open();
    // Keeps the cases short in which no answer, or only a part of one, arrives.
    game.Settings().SetTimeout(1000);
    int number = 0;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        server.inject(c.fault, 1, c.detail);
        game.Save(++number);
        // The opening of the session counts as a success too, so after the first save there are 2.
        ASSERT_TRUE(game.Until([&] { return game.successes == number + 1; }));
        ASSERT_TRUE(game.UntilQuiet());
        EXPECT_EQ(game.Session().GetState(), State::Connected);
        EXPECT_EQ(server.Saved(), number);
        const auto asked = server.Asked("save_flag");
        // Repeats may be in the journal as well, but the requests that aren't repeats must be
        // exactly one for each save so far.
        EXPECT_EQ(std::count_if(asked.begin(), asked.end(), [](const auto& one) { return !one.repeated; }), number);
    }
    EXPECT_THAT(game.failures, IsEmpty());

    // The answer keeps coming in small pieces, so a limit on the silence between them would never
    // strike. The limit has to cover the whole answer; that the last request is a repeat shows
    // that it did.
    game.Settings().SetTimeout(100);
    server.inject(Fault::DrippingAnswer, 1);
    game.Save(++number);
    ASSERT_TRUE(game.Until([&] { return game.successes == number + 1; }));
    EXPECT_TRUE(server.journal().back().repeated) << "an answer that never ends";
}

// However long the pauses between the tries have grown.
TEST_F(SessionTest, goesOnAtOnceWhenThePhoneIsOnlineAgain) {
    Open();
    server.inject(Fault::ConnectionReset, -1);
    int tries = 0;
    // Counts the single tries. The game's own list of failures doesn't show them, as they are
    // repeated.
    game.Sender().GetOnFailDispatcher().Register([&](VXN::Utils::ResponseData*, VXN::Context::Error*) { ++tries; });
    game.Save(1);
    // Frames of a whole second let six tries go by, and the pauses between them grow.
    ASSERT_TRUE(game.Until([&] { return tries == 6; }, 1));
    phone.online = false;
    // The news says online while the phone isn't. It must not spoil the real return further down.
    game.manager->GetUtils()->UpdateNetworkStatus(true);
    game.Pass(1);
    server.clearFaults();
    phone.online = true;
    game.manager->GetUtils()->UpdateNetworkStatus(true);
    float seconds = 0;
    ASSERT_TRUE(game.Until([&] {
        // Only frames without a request under way count, so this measures the pause and not the
        // time the network takes: 10 such frames are half a second.
        if (!game.Sender().IsSendingRequest()) seconds += 0.05f;
        return game.successes == 2;
    }, 0.05f));
    EXPECT_LT(seconds, 3);
}

// What can't be trusted, or what the server refuses, isn't repeated. The game hears of it, and the session returns.
TEST_F(SessionTest, findsItsWayBackFromEveryRefusal) {
    const auto refusal = [](int code) { return Json{{"code", code}, {"domain", "basic"}, {"msg", "no"}}; };
    const struct {
        const char* name;
        Fault fault;
        Json detail;
        Code code;
        // True where the session is lost and has to be opened again. With false, the next save
        // simply follows.
        bool reopens;
    } cases[] = {
        {"wrong hash", Fault::WrongHash, {}, Code::ValidationFailed, true},
        {"no hash", Fault::MissingHash, {}, Code::ValidationFailed, true},
        {"broken text", Fault::BrokenJson, {}, Code::JsonMalformed, true},
        {"session over", Fault::Refusal, refusal(1003), Code(1003), true},
        {"player banned", Fault::Refusal, refusal(1009), Code::PlayerBanned, false},
        {"maintenance", Fault::Refusal, refusal(1029), Code(1029), true},
        {"no reward", Fault::CommandError, {{"code", 17}, {"domain", "reward"}}, Code(17), false},
    };
    Open();
    int number = 0;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        // Openings add up over the cases, so each case compares with the count before its fault.
        const size_t opened = server.Asked("open-session").size();
        game.failures.clear();
        server.inject(c.fault, 1, c.detail);
        game.Save(++number);
        ASSERT_TRUE(game.Until([&] { return !game.failures.empty(); }));
        EXPECT_THAT(game.failures, ElementsAre(c.code));
        if (c.reopens) {
            ASSERT_TRUE(game.Until([&] { return server.Asked("open-session").size() > opened; }));
            ASSERT_TRUE(game.UntilConnected());
            EXPECT_FALSE(server.Asked("open-session").back().request.contains("ri")) << "it counts anew";
        }
        ASSERT_TRUE(game.UntilQuiet());
        // Shows that the session really works again. Each case makes two saves: the first expects
        // 2 at its end, the second 4.
        game.Save(++number);
        ASSERT_TRUE(game.UntilQuiet());
        EXPECT_EQ(server.Saved(), number);
    }
}

TEST_F(SessionTest, waitsWhileThePlayerIsOnAnotherDevice) {
    Open();
    // The answer says that the other device's session ends in 60000 milliseconds. After 59 seconds
    // the game must still be waiting, and then it connects by itself.
    server.inject(Fault::Refusal, 1, {{"code", 1011}, {"domain", "basic"}, {"sessEndsIn", 60000}});
    game.Save(1);
    ASSERT_TRUE(game.Until([&] { return game.Session().GetState() == State::Failed; }));
    EXPECT_EQ(game.otherPlayers, 1);
    game.Pass(59);
    EXPECT_EQ(game.Session().GetState(), State::Failed);
    EXPECT_EQ(server.Asked("open-session").size(), 1u);
    EXPECT_TRUE(game.UntilConnected());
}

TEST_F(SessionTest, aQuietSessionIsRefreshedAndAnIdleOneReopened) {
    Open();
    // Nothing is refreshed during the first 119 seconds of quiet; the refresh comes after that.
    game.Pass(119);
    EXPECT_THAT(server.Asked("refresh"), IsEmpty());
    ASSERT_TRUE(game.Until([&] { return server.Asked("refresh").size() == 1; }));
    ASSERT_TRUE(game.UntilQuiet());

    game.Settings().SetSessionIdleTimeout(1);
    game.manager->OnPause();
    // The idle time runs by the real clock and not by frames, so the test has to sleep longer than
    // the limit of 1 set above.
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
    game.manager->OnResume();
    EXPECT_TRUE(game.Session().IsReopenPending());
    // Both taps come while the reopening is pending. They must wait for the new session and arrive
    // there in order.
    for (const char* message : {"first", "second"})
        game.manager->GetUtils()->GetHelper()->GetOnPushNotificationActionDispatcher().Invoke(message, "open", false);
    ASSERT_TRUE(game.Until([&] { return server.Asked("open-session").size() == 2; }));
    ASSERT_TRUE(game.UntilConnected() && game.UntilQuiet());
    std::vector<std::string> taps;
    // The taps may share a request or come in several, so the commands of all of them are
    // gathered.
    for (const auto& told : server.Asked("handle-msg"))
        for (const Json& tap : told.request["ccd"]) taps.push_back(tap["mid"]);
    EXPECT_THAT(taps, ElementsAre("first", "second")) << "the tap that brought the player back";
}

// The game stands still in the background; what the player did last leaves all the same.
TEST_F(SessionTest, theLastCommandsLeaveInTheBackground) {
    Open();
    game.Save(1);
    game.Frame();
    game.Save(2, false);
    game.manager->OnPause();
    // No frame is run from the pause on; the test waits on the server's side. Save 2 must leave
    // before the session is closed, though nothing had asked for it to be sent.
    ASSERT_TRUE(server.waitFor([](const auto& journal) { return journal.back().name.ends_with("close-session"); }));
    EXPECT_EQ(server.Saved(), 2);

    game.manager->OnResume();
    // The answers that came during the pause reach the game now: the opening and two saves make 3.
    EXPECT_TRUE(game.Until([&] { return game.successes == 3; }));
    EXPECT_THAT(game.failures, IsEmpty());
}

// Not every platform stops the frames of a paused game.
TEST_F(SessionTest, findsItsWayBackFromAFailureInTheBackground) {
    Open();
    server.inject(Fault::WrongHash, 1);
    // This save doesn't ask to be sent, so it is the pause that sends it, and the damaged answer
    // arrives while the game is paused.
    game.Save(1, false);
    game.manager->OnPause();
    // While paused, the session is only cleared; the way back to a connection begins with the
    // resume.
    ASSERT_TRUE(game.Until([&] { return game.Session().GetState() == State::Cleared; }));
    game.manager->OnResume();
    EXPECT_TRUE(game.UntilConnected());
}

// The answer to the first player's last request may come late, or never.
TEST_F(SessionTest, anotherPlayerDoesntWaitForTheFirst) {
    Open();
    game.Settings().SetTimeout(1000);
    int failed = 0;
    game.Session().GetOnStateChangeDispatcher().Register([&](State state) { failed += state == State::Failed; });
    for (const Fault fault : {Fault::Silence, Fault::CommandError}) {
        server.inject(fault, 1, {{"code", 1003}, {"domain", "basic"}});
        // The first fault takes the save, this one the opening for the next player. The delay
        // keeps the session in Connecting long enough to be seen.
        server.inject(Fault::LateAnswer, 1, {{"milliseconds", 100}});
        game.Save(1);
        ASSERT_TRUE(game.Until([&] { return game.Sender().IsSendingRequest(); }));
        EXPECT_TRUE(game.Session().Reopen(true));
        ASSERT_TRUE(game.Until([&] { return game.Session().GetState() == State::Connecting; }));
        EXPECT_TRUE(game.UntilConnected());
        // Neither a missing answer nor an error for the first player's request may fail the
        // session of the next one.
        EXPECT_EQ(failed, 0);
        ASSERT_TRUE(game.UntilQuiet());
    }
}

TEST_F(SessionTest, stopsAndStartsAgain) {
    EXPECT_FALSE(game.manager->Start(nullptr));
    Open();
    // A session that is already open refuses another start.
    EXPECT_FALSE(game.Start());
    EXPECT_TRUE(game.Session().Stop());
    // A second stop may come while the first is still under way. Once the session is idle, Stop
    // returns false, and only then can it start again.
    game.Session().Stop();
    ASSERT_TRUE(game.Until([&] { return game.Session().GetState() == State::Idle; }));
    EXPECT_FALSE(game.Session().Stop());
    EXPECT_TRUE(game.Session().Start(game.Settings().GetServers()[0].get()));
    EXPECT_TRUE(game.UntilConnected());
}

// Everything the SDK writes about a session, searched for what must not be in it.
TEST_F(SessionTest, secretsNeverReachTheLog) {
    game.Settings().SetRemoteNotificationsToken("push-token");
    Open();
    // Both the token known before the opening and the one that replaces it during the session have
    // to stay out of the log.
    game.Settings().SetRemoteNotificationsToken("other-push-token");
    game.Settings().SetSablewrightIdentifierToken("player.account-token", true);
    ASSERT_TRUE(game.Until([&] { return server.Asked("open-session").size() == 2; }));
    game.Settings().SetSablewrightIdentifierToken("", true); // the server doesn't know it
    ASSERT_TRUE(game.UntilConnected());
    game.save->Send(Json{{"token", "some-token"}, {"requestId", "exchange-id"}, {"code", "exchange-code"}}, true);
    ASSERT_TRUE(game.UntilQuiet());

    // Parts of words are enough: "push-token" also finds the other push token, and "exchange-"
    // finds both the id and the code.
    std::vector<std::string> secrets = {"account-token", "push-token", "some-token", "exchange-", "localserverkey"};
    for (const auto& opened : server.Asked("open-session"))
        if (opened.answer.contains("ccrd")) secrets.push_back(opened.answer["ccrd"][0]["sid"]);
    // An empty or short log would pass the search without proving anything.
    ASSERT_GT(game.log.size(), 50u);
    for (const std::string& line : game.log)
        for (const std::string& secret : secrets) EXPECT_EQ(line.find(secret), std::string::npos) << line;
}
