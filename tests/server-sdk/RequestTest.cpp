/*
 * Plays a game against a local server and reads from the server's journal what the SDK put into
 * its requests: events, player data, attribution, blobs and commands. With the fixture, a test
 * opens the session, changes something in the game and then lets Next send one more save, whose
 * request shows what rode along. What the server has confirmed must be gone from the following
 * request, and what it refused must come again. The first test needs neither server nor session
 * and checks the container of a request's commands directly.
 */
#include "server-sdk/context/Blob.h"
#include "server-sdk/formats/Base64.h"
#include "server-sdk/requests/Codec.h"
#include "server-sdk/requests/RequestBatch.h"
#include "server-sdk/requests/RequestData.h"
#include "tests/server-sdk/Game.h"

#include <gmock/gmock.h>

#include <random>

using VXN::Json;
using namespace VXN::Commands;
using Fault = Server::Fault;

namespace {

struct RequestTest : testing::Test {
    void Open() {
        ASSERT_TRUE(game.Start());
        ASSERT_TRUE(game.UntilConnected());
        ASSERT_TRUE(game.UntilQuiet());
    }
    // What the next request carries.
    Json Next() {
        // A fresh number tells the saves apart. The newest save_flag request is returned, so the
        // game has to be quiet before it is read.
        game.Save(++number_);
        EXPECT_TRUE(game.UntilQuiet());
        return server.Asked("save_flag").back().request;
    }
    static Json Unpacked(const Json& text) {
        std::string events;
        // The events are compressed first and put into Base64 afterwards, so they are undone the
        // other way round.
        VXN::Utils::Uncompress(VXN::Utils::Base64::Decode(text.get<std::string>()), events);
        return Json::parse(events);
    }

    // The order matters: the game is built from the phone and the server's port, and is destroyed
    // before both.
    Phone phone;
    Server server;
    Game game{phone, server.port()};

private:
    int number_ = 0;
};

} // namespace

TEST(RequestData, keepsCommandsTheirDataAndTheirUserDataTogether) {
    VXN::Utils::RequestData data(nullptr);
    // The last argument decides what RemoveUnserializableCommands keeps: "unique" goes, "kept"
    // stays.
    BaseCommand unique(nullptr, "unique", BaseCommand::Type::Unique, false), kept(nullptr, "kept", true);
    int notes[4];
    const Json parameters[] = {{{"n", 0}}, {{"n", 1}}, {{"n", 2}}, Json::array()};
    data.AddCommand(&unique, &parameters[0], &notes[0]);
    data.AddCommand(&kept, &parameters[1], &notes[1]);
    // Adding the unique command again drops its first entry with parameters and notes, and the new
    // one takes its place in the row: entries 1, 2 and 3 remain. The ordinary command may stand
    // there twice.
    data.AddCommand(&unique, &parameters[2], &notes[2]);
    data.AddCommand(&kept, &parameters[3], &notes[3]);
    EXPECT_THAT(data.GetCommands(), testing::ElementsAre(&kept, &unique, &kept));
    EXPECT_THAT(data.GetUserData(), testing::ElementsAre(&notes[1], &notes[2], &notes[3]));
    // Parameters given as an empty array go out as an empty object.
    EXPECT_EQ(data.GetCCData(), Json::parse(R"([{"n": 1}, {"n": 2}, {}])"));

    data.RemoveUnserializableCommands();
    EXPECT_THAT(data.GetUserData(), testing::ElementsAre(&notes[1], &notes[3]));
    EXPECT_EQ(data.GetCCData(), Json::parse(R"([{"n": 1}, {}])"));
}

TEST_F(RequestTest, eventsAndPlayerDataRideAlongUntilTheyAreConfirmed) {
    Open();
    game.Settings().SetEventsVersion(2);
    game.Sender().PushEvent("a", "b", "c", "d", "e", -1);
    game.Sender().LogEvent(Json{{"shop", "open"}});
    game.Settings().SetNick("Ada");
    game.Settings().SetNick("Grace");
    // The refusal hits the first save only, so the events and the nick stay unconfirmed and ride
    // along again with the second.
    server.inject(Fault::Refusal, 1, {{"code", 17}, {"domain", "reward"}});
    const Json refused = Next();
    // Pushed after the refusal, this event doesn't join the two that are repeated. It goes one
    // request later: two events in "repeated", one in "next", none in "last".
    game.Sender().PushEvent("later", "", "", "", "", 0);
    const Json repeated = Next(), next = Next(), last = Next();

    const Json events = Unpacked(repeated["evnt"]);
    ASSERT_EQ(events.size(), 2u);
    // Each event is a JSON text of its own inside the array. Element 7 is the last argument of
    // PushEvent, element 2 the data of LogEvent.
    EXPECT_EQ(Json::parse(events[0].get<std::string>())[7], -1);
    EXPECT_EQ(Json::parse(events[1].get<std::string>())[2], Json({{"shop", "open"}}));
    EXPECT_EQ(repeated["upd"], Json({{"nick", "Grace"}}));
    EXPECT_EQ(Unpacked(next["evnt"]).size(), 1u);
    EXPECT_FALSE(next.contains("upd"));
    EXPECT_FALSE(last.contains("evnt"));
}

// Opening a session drops the player's data that is waiting, and its answer still has the old nick.
TEST_F(RequestTest, aNickChosenOfflineReachesTheServer) {
    server.service().answerWith("open-session", {{"nick", "Ada"}});
    // Init without Start makes the settings usable while there is no session yet, so the nick is
    // chosen offline.
    game.manager->Init();
    game.Settings().SetNick("Grace");
    game.Session().Start(game.Settings().GetServers()[0].get());
    ASSERT_TRUE(game.UntilConnected());
    EXPECT_EQ(game.Settings().GetNick(), "Grace");
    EXPECT_EQ(Next()["upd"], Json({{"nick", "Grace"}}));
}

TEST_F(RequestTest, tooManyEventsForOneRequestGoWithSeveral) {
    Open();
    // Random letters hardly shrink when compressed, so eight events of 100000 characters are too
    // much for one request. The fixed seed gives the same letters in each run.
    std::mt19937 random(1);
    std::string noise(100000, ' ');
    for (int i = 0; i < 8; ++i) {
        for (char& c : noise) c = static_cast<char>('a' + random() % 26);
        game.Sender().PushEvent(noise, "", "", "", "", i);
    }
    std::vector<int> arrived;
    int requests = 0;
    // Ends at the first request without events. Since the numbers are collected across requests, a
    // lost, doubled or reordered event shows in the list.
    for (Json request = Next(); request.contains("evnt"); request = Next(), ++requests)
        for (const Json& event : Unpacked(request["evnt"])) arrived.push_back(Json::parse(event.get<std::string>())[7]);
    EXPECT_GT(requests, 1);
    EXPECT_THAT(arrived, testing::ElementsAre(0, 1, 2, 3, 4, 5, 6, 7));
}

TEST_F(RequestTest, saysWhereThePlayerCameFromOnce) {
    // Counted from 0, field 2 is the network, 3 the campaign and 7 the id. The "x" in field 1 and
    // the empty fields are not passed on.
    phone.attribution = ",x,network,campaign,,,,id-1,,,";
    Open();
    EXPECT_EQ(server.journal()[0].request["adjust"],
              Json({{"network", "network"}, {"campaign", "campaign"}, {"adid", "id-1"}}));
    EXPECT_FALSE(Next().contains("adjust"));
    phone.attribution = "only,three,fields";
    EXPECT_FALSE(Next().contains("adjust"));
}

TEST_F(RequestTest, blobsTravelWithTheNextRequest) {
    Open();
    auto* blob = new VXN::Context::Blob(game.manager.get(), "notes", true, true);
    game.Settings().AddBlob(blob);
    int accepted = 0;
    blob->GetOnSuccessDispatcher().Register([&](VXN::Context::Blob*, bool) { ++accepted; });
    // Two updates before a request make one entry with the latest content, and one success.
    blob->Update("first");
    blob->Update("second");
    const Json request = Next();
    EXPECT_EQ(request["blobs"], Json({{"notes", blob->GetBuffer()}}));
    EXPECT_FALSE(Next().contains("blobs"));
    EXPECT_EQ(accepted, 1);

    blob->Update("third");
    game.Session().Reopen(false);
    ASSERT_TRUE(game.Until([&] { return server.Asked("open-session").size() == 2; }));
    ASSERT_TRUE(game.UntilConnected());
    EXPECT_EQ(Next()["blobs"], Json({{"notes", blob->GetBuffer()}})) << "the session has opened again in between";

    // A second game on the same phone, which never starts a session, has to find the last content
    // in what the phone stored.
    Game later(phone, server.port());
    later.manager->Init();
    auto* again = new VXN::Context::Blob(later.manager.get(), "notes", true, true);
    later.Settings().AddBlob(again);
    EXPECT_EQ(again->GetData(), "third");
}

TEST_F(RequestTest, aBatchOfItsOwnHoldsWhatIsSentInside) {
    Open();
    game.Sender().DisableExternalModule("a");
    game.Sender().DisableExternalModule("b");
    // Named twice, "a" still stands only once in "dm".
    game.Sender().DisableExternalModule("a");
    // This save waits in the open batch. The batch below must not take it in, so 100 travels
    // alone, and 101 and 102 together behind it.
    game.Save(100, false);
    VXN::Utils::RequestBatch batch(game.manager.get());
    EXPECT_TRUE(batch.Send([&] {
        game.Save(101);
        game.Save(102);
    }));
    EXPECT_FALSE(batch.Send(nullptr));
    ASSERT_TRUE(game.UntilQuiet());
    const auto asked = server.Asked("save_flag");
    ASSERT_EQ(asked.size(), 2u);
    EXPECT_EQ(asked[0].request["ccd"].size(), 1u);
    EXPECT_EQ(asked[1].request["ccd"].size(), 2u);
    EXPECT_EQ(asked[1].request["dm"], Json({"a", "b"}));
}

TEST_F(RequestTest, theAdRelayAnswersEachCallOnce) {
    Open();
    std::vector<std::string> answers;
    const auto ask = [&] {
        // The error is null when the call went well; otherwise it is the server's "msg", here
        // "bad".
        return game.manager->Adsystem("fp", R"({"x": 1})", [&](const char* error, const char*) {
            answers.push_back(error ? error : "good");
        }, true);
    };
    EXPECT_FALSE(game.manager->Adsystem("unknown", nullptr, nullptr, true));
    EXPECT_TRUE(ask());
    ASSERT_TRUE(game.UntilQuiet());
    EXPECT_EQ(server.Asked("ads-fp")[0].request["ccd"], Json::parse(R"([{"x": 1}])"));
    server.inject(Fault::CommandError, 1, {{"code", 17}, {"domain", "reward"}, {"msg", "bad"}});
    EXPECT_TRUE(ask());
    ASSERT_TRUE(game.UntilQuiet());
    game.Frame();
    EXPECT_THAT(answers, testing::ElementsAre("good", "bad"));
}
