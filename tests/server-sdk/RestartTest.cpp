/*
 * Ends a game while batches are still undelivered and checks that the next game on the same phone
 * brings them to the server. The phone and the server outlive the inner scope in which the first
 * game plays; leaving that scope destroys the game, and whatever the phone has stored is all the
 * second game can know. CarriedOut then reads from the server's journal which saves took effect,
 * and in which order. Around this the tests vary how the first game ends, what the server answers,
 * and whether a batch has to be kept, given up or dropped.
 */
#include "tests/server-sdk/Game.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <random>
#include <set>

using VXN::Json;
using State = Game::State;
using Fault = Server::Fault;

namespace {

// The commands' own numbers, as often as the server carried them out.
std::vector<int> CarriedOut(const Server& server) {
    std::vector<int> numbers;
    for (const auto& exchange : server.Asked("save_flag")) {
        // A repeated request isn't carried out again, and an answer without "ccrd" carried out
        // nothing. Without these, a number would count more often than it took effect.
        if (exchange.repeated || !exchange.answer.contains("ccrd")) continue;
        for (const Json& command : exchange.request["ccd"])
            if (command.contains("id")) numbers.push_back(command["id"]);
    }
    return numbers;
}

} // namespace

// The game dies with an answer on its way and more batches waiting. The next one brings them all, each once.
TEST(Restart, bringsWhatTheServerHasNotSeen) {
    for (const Fault fault : {Fault::Unavailable, Fault::Silence}) {
        SCOPED_TRACE(static_cast<int>(fault));
        Phone phone;
        Server server;
        {
            Game game(phone, server.port());
            ASSERT_TRUE(game.Start());
            ASSERT_TRUE(game.UntilConnected());
            ASSERT_TRUE(game.UntilQuiet());
            // Injected only after the game is quiet, so that it hits the first save and not the
            // opening of the session.
            server.inject(fault, 1);
            // Each save closes its own batch: 1 is on its way when the game ends, 2 and 3 wait
            // behind it.
            for (int number = 1; number <= 3; ++number) game.Save(number);
            ASSERT_TRUE(game.Until([&] { return game.Sender().IsSendingRequest(); }));
            game.Pass(0.2f);
        }
        Game game(phone, server.port());
        game.Settings().SetTimeout(1000);
        ASSERT_TRUE(game.Start());
        // The stored batches are brought first, in a state of their own, before the session opens.
        EXPECT_EQ(game.Session().GetState(), State::Restoring);
        ASSERT_TRUE(game.UntilConnected());
        EXPECT_THAT(CarriedOut(server), testing::ElementsAre(1, 2, 3));
        // The newest exchange is the opening of the session. Its answer already has n = 3, so the
        // three saves were carried out earlier.
        EXPECT_EQ(server.journal().back().answer["ccrd"][0]["ud"]["GLOBAL"]["n"], 3) << "before the session opens";
        // Both keys have to be empty, or the next start would bring the same batches again.
        EXPECT_EQ(phone.Load("VXN::STATE") + phone.Load("VXN::STATE::0"), "");
    }
}

TEST(Restart, bringsEqualBatchesAsOftenAsTheyWereSent) {
    Phone phone;
    Server server;
    {
        Game game(phone, server.port());
        ASSERT_TRUE(game.Start());
        ASSERT_TRUE(game.UntilConnected());
        ASSERT_TRUE(game.UntilQuiet());
        server.stop();
        // The three batches have the same content, so content alone must not be taken as the sign
        // of a repeat.
        for (int time = 0; time < 3; ++time) game.Save(7);
        game.Frame();
    }
    ASSERT_TRUE(server.start());
    Game game(phone, server.port());
    ASSERT_TRUE(game.Start());
    ASSERT_TRUE(game.UntilConnected());
    EXPECT_THAT(CarriedOut(server), testing::ElementsAre(7, 7, 7));
}

// Offline, the game has to say so; what was saved waits until the server can be reached.
TEST(Restart, keepsWhatItCantDeliverYet) {
    Phone phone;
    Server server;
    {
        Game game(phone, server.port());
        ASSERT_TRUE(game.Start());
        ASSERT_TRUE(game.UntilConnected());
        ASSERT_TRUE(game.UntilQuiet());
        // This one is delivered and confirmed before the server stops. It must not come again with
        // 2, 3 and 4.
        game.Save(1);
        ASSERT_TRUE(game.UntilQuiet());
        server.stop();
        for (int number = 2; number <= 4; ++number) game.Save(number);
        game.Frame();
    }
    phone.online = false;
    // Starting twice shows that a failed start leaves the stored batches as they were for the one
    // after it.
    for (int start = 0; start < 2; ++start) {
        Game game(phone, server.port());
        ASSERT_TRUE(game.Start());
        ASSERT_TRUE(game.Until([&] { return game.Session().GetState() == State::Failed; }));
        EXPECT_THAT(game.failures, testing::ElementsAre(Game::Code::NoInternetConnection));
        game.Pass(1);
    }

    Game game(phone, server.port());
    ASSERT_TRUE(game.Start());
    ASSERT_TRUE(game.Until([&] { return game.Session().GetState() == State::Failed; }));
    phone.online = true;
    ASSERT_TRUE(server.start());
    // The failed game connects on this news alone; Start isn't called again.
    game.manager->GetUtils()->UpdateNetworkStatus(true);
    ASSERT_TRUE(game.UntilConnected());
    EXPECT_THAT(CarriedOut(server), testing::ElementsAre(1, 2, 3, 4));
    // By these two alone, a server may take a batch for one that it has answered.
    std::set<std::pair<Json, Json>> numbers;
    // emplace reports false for a pair that is already in the set, so two batches with the same
    // session id and request number fail here.
    for (const auto& exchange : server.Asked("save_flag"))
        EXPECT_TRUE(numbers.emplace(exchange.request["sess"]["sid"], exchange.request["ri"]).second) << exchange.request;
}

namespace {

Json Refusal(int code, const char* domain = "basic") {
    return {{"code", code}, {"domain", domain}, {"msg", "no"}};
}

// Plays once without a server, so that the next start has something to bring.
void PlayOffline(Phone& phone, Server& server) {
    {
        Game game(phone, server.port());
        // A failed assertion leaves only this function, and the test that called it goes on.
        ASSERT_TRUE(game.Start() && game.UntilConnected() && game.UntilQuiet());
        server.stop();
        game.Save(1);
        game.Frame();
    }
    ASSERT_TRUE(server.start());
}

} // namespace

// Whoever answers in the server's place, and a server that refuses everybody for now, say nothing about the batch.
TEST(Restart, keepsWhatTheServerHasNotJudged) {
    const struct {
        const char* name;
        Fault fault;
        Json detail;
    } cases[] = {
        {"a hotel's page", Fault::Unavailable, {{"status", 200}}},
        {"sent elsewhere", Fault::Unavailable, {{"status", 302}}},
        {"too many requests", Fault::Unavailable, {{"status", 429}}},
        {"server error", Fault::Unavailable, {{"status", 500}}},
        {"connection reset", Fault::ConnectionReset, {}},
        {"answer from a stranger", Fault::WrongHash, {}},
        {"answer damaged", Fault::BrokenJson, {}},
        {"maintenance", Fault::Refusal, Refusal(1029)},
        {"maintenance for the player", Fault::Refusal, Refusal(5006, "player")},
        {"update needed", Fault::Refusal, Refusal(1006)},
        {"playing elsewhere", Fault::Refusal, Refusal(1010)},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Phone phone;
        Server server;
        PlayOffline(phone, server);
        // With -1 the fault stays until clearFaults, so the first game can't get anything through,
        // however often it tries.
        server.inject(c.fault, -1, c.detail);
        {
            Game game(phone, server.port());
            ASSERT_TRUE(game.Start());
            ASSERT_TRUE(game.Until([&] { return game.Session().GetState() == State::Failed; }));
            EXPECT_EQ(game.failures.size(), 1u) << "the player has to hear of it";
            // A minute of further frames must neither deliver the batch nor make the game give it
            // up.
            game.Pass(60);
        }
        server.clearFaults();
        Game game(phone, server.port());
        ASSERT_TRUE(game.Start());
        ASSERT_TRUE(game.UntilConnected());
        EXPECT_THAT(CarriedOut(server), testing::ElementsAre(1));
        // The batch came once, and its save is what the server now holds.
        EXPECT_EQ(server.Saved(), 1);
    }
}

// Or the player could never play again.
TEST(Restart, givesUpWhatAServerThatIsThereNeverTakes) {
    for (const Fault fault : {Fault::Unavailable, Fault::BrokenJson, Fault::Refusal}) {
        SCOPED_TRACE(static_cast<int>(fault));
        Phone phone;
        Server server;
        PlayOffline(phone, server);
        // The fault is tied to save_flag, so the session itself can open and only the stored batch
        // is turned down each time. One detail serves the three faults: the status belongs to
        // Unavailable, code and domain to Refusal.
        server.inject(fault, -1, {{"command", "save_flag"}, {"status", 500}, {"code", 17}, {"domain", "reward"}});
        Game game(phone, server.port());
        ASSERT_TRUE(game.Start());
        // The game gets its session although the batch was never accepted, and the next line shows
        // that the batch has been let go.
        ASSERT_TRUE(game.UntilConnected());
        EXPECT_EQ(phone.Load("VXN::STATE"), "");
        // The requests that ask whether the server is there at all must name no player, session or
        // request number.
        for (const auto& probe : server.Asked("refresh"))
            for (const char* unknown : {"pid", "sess", "ri"}) EXPECT_FALSE(probe.request.contains(unknown)) << unknown;
    }
}

// The game hears of a failure and sends again what it still knows, if it lives so long.
TEST(Restart, bringsWhatFailedForGoodBeforeTheGameCouldSendItAgain) {
    const struct {
        const char* name;
        Fault fault;
        Json detail;
    } cases[] = {
        {"a hotel's page", Fault::Unavailable, {{"status", 200}}},
        {"maintenance", Fault::Refusal, Refusal(1029)},
        {"session over", Fault::Refusal, Refusal(1003)},
        {"session opening again", Fault::Offline, {{"milliseconds", 100}}},
    };
    // Without sentAgain the game ends as soon as it hears of the failure, and the next one has to
    // bring 1 and 2. With it, the game lives on and saves 3 first.
    for (const bool sentAgain : {false, true})
        for (const auto& c : cases) {
            SCOPED_TRACE(c.name);
            Phone phone;
            Server server;
            {
                Game game(phone, server.port());
                ASSERT_TRUE(game.Start() && game.UntilConnected() && game.UntilQuiet());
                // Only one request is hit: save 1 meets the fault while save 2 is behind it.
                server.inject(c.fault, 1, c.detail);
                game.Save(1);
                game.Save(2);
                // A server that is gone for a while only leads to another try. Reopening the
                // session meanwhile turns it into a failure that the game hears of.
                if (c.fault == Fault::Offline) game.Session().Reopen(false);
                ASSERT_TRUE(game.Until([&] { return !game.failures.empty(); }));
                if (sentAgain) {
                    ASSERT_TRUE(game.UntilConnected() && game.UntilQuiet());
                    game.Save(3);
                    ASSERT_TRUE(game.UntilQuiet());
                }
            }
            Game game(phone, server.port());
            ASSERT_TRUE(game.Start());
            ASSERT_TRUE(game.UntilConnected());
            // After save 3, neither 1 nor 2 may be carried out any more, as an older state would
            // replace the newer one.
            if (sentAgain) EXPECT_EQ(CarriedOut(server).back(), 3);
            else EXPECT_THAT(CarriedOut(server), testing::ElementsAre(1, 2));
        }
}

// The session stays open, so that the game sends it again there.
TEST(Restart, whatWaitedForAnUpdateDoesntUndoWhatWasPlayedLater) {
    Phone phone;
    Server server;
    {
        Game game(phone, server.port());
        ASSERT_TRUE(game.Start() && game.UntilConnected() && game.UntilQuiet());
        // The refusal hits save 1 only, and save 2 then goes through in the same session.
        server.inject(Fault::Refusal, 1, Refusal(1006));
        game.Save(1);
        ASSERT_TRUE(game.Until([&] { return !game.failures.empty(); }));
        game.Save(2);
        ASSERT_TRUE(game.UntilQuiet());
    }
    Game game(phone, server.port());
    ASSERT_TRUE(game.Start() && game.UntilConnected());
    // If the new game brought save 1 now, the server would end with 1 instead of 2.
    EXPECT_EQ(server.Saved(), 2);
}

// Whoever plays next has nothing to say about what the player before him did.
TEST(Restart, bringsWhatThePlayerBeforeLeft) {
    Phone phone;
    Server server;
    {
        Game game(phone, server.port());
        ASSERT_TRUE(game.Start() && game.UntilConnected() && game.UntilQuiet());
        server.inject(Fault::Unavailable);
        game.Save(1);
        // Save 1 has to be under way before the player changes, so that it is left without a good
        // answer.
        ASSERT_TRUE(game.Until([&] { return game.Sender().IsSendingRequest(); }));
        // Tied to open-session, so it is the next opening that brings in another player.
        server.inject(Fault::OtherPlayer, 1, {{"command", "open-session"}});
        EXPECT_TRUE(game.Session().Reopen(true));
        ASSERT_TRUE(game.UntilConnected());
        game.Save(2);
        ASSERT_TRUE(game.UntilQuiet());
        // The second player's session must not deliver what the first one did; save 1 waits for
        // the next start.
        EXPECT_THAT(CarriedOut(server), testing::ElementsAre(2));
    }
    Game game(phone, server.port());
    ASSERT_TRUE(game.Start() && game.UntilConnected());
    EXPECT_THAT(CarriedOut(server), testing::ElementsAre(2, 1));
    const auto saved = server.Asked("save_flag");
    // Save 1 comes last, yet still in the name of the player who made it.
    EXPECT_NE(saved.front().player, saved.back().player);
}

// Killed at any moment, even between two writes: what had been handed over arrives, and nothing arrives twice.
TEST(Restart, losesAndDoublesNothing) {
    Phone phone;
    Server server;
    // Shuffled runs (--gtest_shuffle) differ.
    std::mt19937 random(static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed()));
    std::set<int> handedOver;
    int number = 0;
    for (int round = 0; round < 100; ++round) {
        // Lifts the kill of the round before. It comes only here, after that round's game has been
        // destroyed, so a killed game can't be revived for its last steps.
        phone.KillAfter(-1);
        Game game(phone, server.port());
        // In rounds 0, 3, 6 and so on the kill is set before Start, after 1 to 60 writes, so it
        // can also strike while stored batches are being brought.
        if (round % 3 == 0) phone.KillAfter(static_cast<int>(random() % 60) + 1);
        ASSERT_TRUE(game.Start());
        for (int frame = 0; frame < 60 && !phone.IsKilled(); ++frame) {
            if (game.Session().GetState() == State::Connected && random() % 3 == 0) {
                game.Save(++number);
                // A save cut off by the kill may arrive or not. Only those after which the phone
                // still lives are promised, which is why the check below asks for a subset and not
                // for equality.
                if (!phone.IsKilled()) handedOver.insert(number);
                // About one save in twenty is followed by a kill within the next 1 to 8 writes.
                if (random() % 20 == 0) phone.KillAfter(static_cast<int>(random() % 8) + 1);
            }
            game.Frame();
            // Real time passes between frames, up to 999 microseconds, so answers arrive at
            // varying moments of the game.
            std::this_thread::sleep_for(std::chrono::microseconds(random() % 1000));
        }
    }
    phone.KillAfter(-1);
    Game game(phone, server.port());
    ASSERT_TRUE(game.Start());
    ASSERT_TRUE(game.UntilConnected());
    const std::vector<int> arrived = CarriedOut(server);
    const std::set<int> different(arrived.begin(), arrived.end());
    EXPECT_EQ(different.size(), arrived.size()) << "some came twice";
    EXPECT_TRUE(std::includes(different.begin(), different.end(), handedOver.begin(), handedOver.end())) << "some are lost";
    // The numbers only grow, so batches brought by a later game must still arrive before that
    // game's own.
    EXPECT_TRUE(std::is_sorted(arrived.begin(), arrived.end()));
    // Keeps the test from passing when hardly anything was played.
    EXPECT_GT(handedOver.size(), 100u);
}

// Whoever stops the session lets go of what the player did there, but for commands that have to arrive in any case.
TEST(Restart, aStoppedSessionLeavesWhatIsSerializable) {
    Phone phone;
    Server server;
    {
        Game game(phone, server.port());
        // Declared after the game, so it is destroyed while the game's manager still exists.
        VXN::Commands::BaseCommand lasting(game.manager.get(), "save_flag", true);
        ASSERT_TRUE(game.Start());
        ASSERT_TRUE(game.UntilConnected());
        ASSERT_TRUE(game.UntilQuiet());
        // Sending is held back, so that the three commands are still waiting when the session
        // stops.
        game.Sender().Suspend();
        game.Save(1, false);
        // Neither 1 nor 2 closes the batch, so 1, 2 and 3 lie in the same one. Stopping has to
        // take 1 and 3 out and leave 2 between them.
        lasting.Send(Json{{"id", 2}}, false);
        game.Save(3);
        EXPECT_TRUE(game.Session().Stop());
        ASSERT_TRUE(game.Until([&] { return game.Session().GetState() == State::Idle; }));
    }
    Game game(phone, server.port());
    ASSERT_TRUE(game.Start());
    ASSERT_TRUE(game.UntilConnected());
    EXPECT_THAT(CarriedOut(server), testing::ElementsAre(2));
}

TEST(Restart, manyBatchesLieInARow) {
    Phone phone;
    Server server;
    {
        Game game(phone, server.port());
        ASSERT_TRUE(game.Start());
        ASSERT_TRUE(game.UntilConnected());
        ASSERT_TRUE(game.UntilQuiet());
        game.Sender().Suspend();
        for (int i = 0; i < 20; ++i) game.Save(i, false);
        EXPECT_NE(phone.Load("VXN::STATE"), "");
        // Twenty commands fill a batch, so 45 saves make 20, 20 and 5, one under each numbered
        // key. Only the last save closes its batch itself.
        for (int i = 20; i < 45; ++i) game.Save(i, i == 44);
        EXPECT_EQ(phone.Load("VXN::STATE"), "");
        for (const char* key : {"VXN::STATE::0", "VXN::STATE::1", "VXN::STATE::2"}) EXPECT_NE(phone.Load(key), "");
        EXPECT_EQ(phone.Load("VXN::STATE::3"), "");
    }
    // Killed between two writes, the same batch lies there twice.
    phone.Save("VXN::STATE", phone.Load("VXN::STATE::0"));
    Game game(phone, server.port());
    ASSERT_TRUE(game.Start());
    ASSERT_TRUE(game.UntilConnected());
    // If the copied batch of 20 weren't recognised, 65 saves would be carried out.
    EXPECT_EQ(CarriedOut(server).size(), 45u);
}
