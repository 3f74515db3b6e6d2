#include "tests/Classes/ServerLink.h"

#include <gmock/gmock.h>

#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <fstream>
#include <random>

using VXN::Json;
using Fault = Server::Fault;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct ServerLinkTest : testing::Test {
    engine::Stage stage;
    Phone phone;
    Server server;

    // The progress that the server was sent, in order.
    std::vector<Json> received() const {
        std::vector<Json> all;
        for (const auto& exchange : server.journal()) {
            for (const Json& sent : VXN::MemberOf(exchange.request, "ccd"))
                if (const Json& data = VXN::MemberOf(sent, "data"); data.contains("@FLAG@")) all.push_back(data);
        }
        return all;
    }
};

} // namespace

// Whatever happens between the change and the end of the game, the next start finds the change.
TEST(Progress, isThereAgainAfterTheGameWasKilled) {
    using Trouble = std::function<void(Phone&, Server&, ServerLink&)>;
    const struct {
        const char* name;
        Server::Options options;
        Trouble trouble;
    } cases[] = {
        {"plain text", {}, {}},
        {"compressed", {.settings = {.encoding = 1}}, {}},
        {"MessagePack", {.settings = {.encoding = 4}}, {}},
        {"both", {.settings = {.encoding = 5}}, {}},
        {"TLS", {.secure = true}, {}},
        {"server restarted", {}, [](Phone&, Server& server, ServerLink& link) {
             server.stop();
             link.Pass(50);
             ASSERT_TRUE(server.start());
         }},
        {"no network for a while", {}, [](Phone& phone, Server& server, ServerLink& link) {
             phone.online = false;
             server.inject(Fault::Offline, 1, {{"milliseconds", 300}});
             link.Pass(50);
             phone.online = true;
         }},
        {"session reopening", {}, [](Phone&, Server&, ServerLink& link) { link.Session().Reopen(false); }},
        {"answer lost", {}, [](Phone&, Server& server, ServerLink&) { server.inject(Fault::NoAnswer, 2, {{"command", "save_flag"}}); }},
        {"answer damaged", {}, [](Phone&, Server& server, ServerLink&) { server.inject(Fault::WrongHash, 1, {{"command", "save_flag"}}); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        engine::Stage stage;
        Phone phone;
        Server server(c.options);
        const auto trust = [&](ServerLink& link) {
            if (!c.options.secure) return;
            const std::string file = phone.folder + "server.pem";
            std::ofstream(file) << server.certificate();
            link.Settings().GetServers()[0]->SetSecure(true);
            link.Settings().SetCertificateAuthorities(file);
        };
        const BValue list = BValue::Vector{1, {}, "three"}, map = BValue::Map{{"in", BValue::Map{{"deep", true}}}, {"half", 0.5f}};
        {
            ServerLink link(phone, server.port());
            trust(link);
            ASSERT_TRUE(link.open());
            link.storage.setInt("GLOBAL", "n", 7);
            link.storage.setFloat("PLAYER", "whole", 2);
            link.storage.setValue("PLAYER", "list", list);
            link.storage.setValue("PLAYER", "map", map);
            link.storage.setOperationsMonitoringFlagVal("ENERGY", 40, BValue::Map{{"new_val", 40}});
            if (c.trouble) c.trouble(phone, server, link);
            link.commands.sendForcedCommand("custom_refresh", {});
            ASSERT_TRUE(link.Until([&] { return server.Saved() == 7; }, 0.1f));
        }
        ServerLink link(phone, server.port());
        trust(link);
        ASSERT_TRUE(link.open());
        EXPECT_EQ(link.storage.getInt("GLOBAL", "n", 0), 7);
        EXPECT_EQ(link.storage.getFloat("PLAYER", "whole", 0), 2);
        EXPECT_EQ(link.storage.getValue("PLAYER", "list", 0), list);
        EXPECT_EQ(link.storage.getValue("PLAYER", "map", 0), map);
        EXPECT_EQ(link.storage.getOpeationsMonitoringFlagVal("ENERGY", 0), BValue(40));
    }
}

// The same with a process of its own, killed at any moment: what it said was saved is there at the next start.
TEST_F(ServerLinkTest, nothingConfirmedIsLostWhenTheProcessDies) {
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "progress-client";
    const std::string port = std::to_string(server.port());
    std::mt19937 random(1);
    int confirmed = 0;
    const char* rounds = std::getenv("KILLS"); // for a long run by hand
    for (int round = 0; round < (rounds ? std::atoi(rounds) : 3); ++round) {
        SCOPED_TRACE(round);
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t child = fork();
        if (child == 0) {
            dup2(ends[1], STDOUT_FILENO);
            execl(program.c_str(), program.c_str(), port.c_str(), phone.folder.c_str(), nullptr);
            _exit(127);
        }
        close(ends[1]);
        std::FILE* output = fdopen(ends[0], "r");
        int number = 0, energy = 0;
        char line[1000];
        for (auto left = 1 + random() % 10; left > 0 && std::fgets(line, sizeof line, output);) {
            if (std::sscanf(line, "%d %d", &number, &energy) != 2) continue;
            EXPECT_EQ(number, energy);
            EXPECT_GE(number, confirmed);
            confirmed = number;
            --left;
        }
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 10000));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        std::fclose(output);
    }
    EXPECT_GT(confirmed, 0);
}

TEST_F(ServerLinkTest, sendsOnlyWhatChangedAndEachChangeOnce) {
    ServerLink link(phone, server.port());
    ASSERT_TRUE(link.open());
    VXNStorage& storage = link.storage;
    const auto send = [&] {
        link.commands.sendForcedCommand("custom_refresh", {});
        ASSERT_TRUE(link.UntilQuiet());
    };
    const auto change = [&] {
        storage.setInt("GLOBAL", "A", 3);
        storage.setValue("GLOBAL", "B", BValue::Map{{"x", true}});
        storage.setValue("DLC", "emptied", BValue::Vector());
        storage.setInt("Q_ACT_4", "no", 1);
        storage.setInt("TP_DIRUZO", "yes", 1);
        storage.setFloat("PLAYER", "near", 1);
    };
    change();
    for (const int value : {4, 5}) storage.setOperationsMonitoringFlagVal("ENERGY", value, BValue::Map{{"new_val", value}});
    storage.addSaveFlagToClearOnServer("GLOBAL");
    storage.addSaveFlagToClearOnServer("ANIM");
    send();
    EXPECT_THAT(received(), ElementsAre(Json{{"@FLAG@", "ENERGY"}, {"0", {{"new_val", 4}}}, {"1", {{"new_val", 5}}}},
                                        Json{{"@FLAG@", "DLC"}, {"emptied", nullptr}},
                                        Json{{"@FLAG@", "GLOBAL"}, {"@CLEAR_FLAG@", true}, {"A", 3}, {"B.x", true}},
                                        Json{{"@FLAG@", "PLAYER"}, {"near", 1.0}}, Json{{"@FLAG@", "TP_DIRUZO"}, {"yes", 1}}));

    change();
    storage.setFloat("PLAYER", "near", 1.0000001f);
    send();
    EXPECT_EQ(received().size(), 5u);
    storage.setInt("PLAYER", "near", 1);
    storage.setInt("ANIM", "first", 1);
    link.Pass(44);
    EXPECT_EQ(received().size(), 5u);
    ASSERT_TRUE(link.Until([&] { return received().size() == 7; }, 0.1f)) << "by itself, after 45 seconds";
    EXPECT_EQ(received()[5], (Json{{"@FLAG@", "ANIM"}, {"@CLEAR_FLAG@", true}, {"first", 1}}));

    storage.addSaveFlagToClearOnServer("GLOBAL");
    storage.setInt("GLOBAL", "A", 4);
    send();
    EXPECT_EQ(received().back(), (Json{{"@FLAG@", "GLOBAL"}, {"@CLEAR_FLAG@", true}, {"A", 4}, {"B.x", true}})) << "B would be gone";
    storage.setValue("GLOBAL", "B", BValue::Map{{"inner", BValue::Map()}});
    send();
    EXPECT_EQ(received().back(), (Json{{"@FLAG@", "GLOBAL"}, {"@CLEAR_FLAG@", true}, {"A", 4}})) << "x would stay";
}

// Played on after the server could not take it in: the change leaves again. What the server refuses, it gets only once.
TEST_F(ServerLinkTest, bringsBackWhatNeverArrived) {
    const Json unavailable = {{"code", 1029}, {"domain", "basic"}, {"command", "save_flag"}};
    ServerLink link(phone, server.port());
    ASSERT_TRUE(link.open());
    server.inject(Fault::Refusal, 1, unavailable);
    link.storage.setInt("GLOBAL", "n", 1);
    link.storage.setOperationsMonitoringFlagVal("ENERGY", 40, BValue::Map{{"new_val", 40}});
    ASSERT_TRUE(link.Until([&] { return server.Saved() == 1; }, 0.1f));
    EXPECT_THAT(link.progress.failedCommands, testing::Contains("save_flag"));
    ASSERT_TRUE(link.UntilQuiet());
    EXPECT_THAT(received(), testing::Contains(Json{{"@FLAG@", "ENERGY"}, {"0", {{"new_val", 40}}}}).Times(2));

    link.progress.failedCommands.clear();
    server.inject(Fault::CommandError, 1, {{"code", 17}, {"domain", "validation"}, {"command", "save_flag"}});
    link.storage.setInt("GLOBAL", "n", 2);
    link.storage.setOperationsMonitoringFlagVal("SHARDS", 5, BValue::Map{{"new_val", 5}});
    ASSERT_TRUE(link.Until([&] { return !link.progress.failedCommands.empty(); }, 0.1f));
    link.Pass(100);
    EXPECT_THAT(link.progress.failedCommands, ElementsAre("save_flag")) << "the resource in the same batch was counted";
    EXPECT_EQ(server.Saved(), 1);

    link.progress.failedCommands.clear();
    server.inject(Fault::CommandRejected, 1, {{"command", "save_flag"}, {"data", {{"error", {{"msg", "no"}}}}}});
    link.storage.setInt("GLOBAL", "n", 3);
    ASSERT_TRUE(link.Until([&] { return !link.progress.failedCommands.empty(); }, 0.1f));
    link.Pass(100);
    EXPECT_EQ(server.Saved(), 1) << "whatever it calls its reason";
}

TEST_F(ServerLinkTest, bringsBackAllThatWasUnderWayInItsOrder) {
    ServerLink link(phone, server.port());
    ASSERT_TRUE(link.open());
    server.inject(Fault::Refusal, 1, {{"code", 1029}, {"domain", "basic"}, {"command", "monitoring_variable_op"}});
    for (const int value : {41, 42}) {
        link.storage.setOperationsMonitoringFlagVal("ENERGY", value, BValue::Map{{"new_val", value}});
        link.commands.sendForcedCommand("custom_refresh", {});
    }
    ASSERT_TRUE(link.Until([&] { return received().size() == 2; }, 0.1f));
    EXPECT_EQ(received()[1], (Json{{"@FLAG@", "ENERGY"}, {"0", {{"new_val", 41}}}, {"1", {{"new_val", 42}}}}));
}

TEST_F(ServerLinkTest, progressTravelsInOnePieceHoweverOftenItWasHurried) {
    ServerLink link(phone, server.port());
    ASSERT_TRUE(link.open());
    link.commands.setupEnableSendCommnads(false);
    for (int i = 0; i < 19; ++i) link.commands.sendForcedCommand("custom_refresh", {});
    link.storage.setOperationsMonitoringFlagVal("ENERGY", 41, BValue::Map{{"new_val", 41}});
    link.storage.setInt("GLOBAL", "n", 3);
    link.commands.setupEnableSendCommnads(true);
    ASSERT_TRUE(link.Until([&] { return !received().empty(); }, 0.1f));
    EXPECT_THAT(server.journal().back().name, testing::AllOf(testing::HasSubstr("monitoring_variable_op"), testing::HasSubstr("save_flag")));
}

TEST_F(ServerLinkTest, answersReachWhoeverSentTheCommand) {
    ServerLink link(phone, server.port());
    std::vector<std::string> answers;
    const auto ask = [&](const std::string& name) {
        const auto note = [&answers, name](const char* how) {
            return [&answers, name, how](const BValue&, const BValue& response) {
                answers.push_back(name + how + (response.at("error").isStringMap() ? " error" : ""));
            };
        };
        link.commands.sendCommand("update_points", BValue::Map{{"name", name}}, note(" yes"), note(" no"));
    };
    ask("early");
    ASSERT_TRUE(link.open());
    EXPECT_THAT(answers, IsEmpty()) << "the player's data came after it: nobody waits for it any more";

    server.inject(Fault::CommandRejected, 1, {{"command", "update_points"}});
    ask("a");
    ask("b");
    link.commands.sendForcedCommand("custom_refresh", {});
    ASSERT_TRUE(link.Until([&] { return answers.size() == 2; }));
    EXPECT_THAT(answers, ElementsAre("a no", "b yes"));

    // A batch that is tried again has not failed; one that is refused has, and each command in it once.
    answers.clear();
    server.inject(Fault::Unavailable, 1);
    server.inject(Fault::Refusal, 1, {{"code", 1029}, {"domain", "basic"}, {"command", "update_points"}});
    ask("c");
    ask("d");
    link.commands.setupEnableSendCommnads(false);
    ask("held");
    link.commands.sendSingleForcedCommand("save_device_id", {});
    ASSERT_TRUE(link.Until([&] { return answers.size() == 2; }, 0.1f));
    EXPECT_THAT(answers, ElementsAre("c no error", "d no error"));
    link.commands.setupEnableSendCommnads(true);
    ASSERT_TRUE(link.Until([&] { return answers.size() == 3; }, 0.1f));
    EXPECT_EQ(answers.back(), "held yes");
}

TEST_F(ServerLinkTest, aStoryJumpKeepsWhatIsLockedAndAllOfItIfItFails) {
    ServerLink link(phone, server.port());
    ASSERT_TRUE(link.open());
    VXNStorage& storage = link.storage;
    storage.setInt("PLAYER", "FIRST_PLAY_TIME", 5);
    storage.setInt("GLOBAL", "n", 1);
    const auto jump = [&](const char* name) {
        SCOPED_TRACE(name);
        std::optional<bool> jumped;
        storage.saveStaticFields();
        storage.addLockToSaveFlagReset("STATIC_VAR");
        storage.resetProgressForStoryJump([&](bool done) { jumped = done; }, false);
        storage.sendSaveProgressCmds();
        EXPECT_TRUE(link.Until([&] { return jumped.has_value(); }, 0.1f));
        EXPECT_EQ(storage.getInt("STATIC_VAR", "FIRST_PLAY_TIME", 0), 5);
        return jumped.value_or(false);
    };
    server.inject(Fault::CommandRejected, 1, {{"command", "reset_for_sj"}});
    EXPECT_FALSE(jump("refused"));
    EXPECT_EQ(storage.getInt("GLOBAL", "n", 0), 1);

    server.inject(Fault::WrongHash, 1, {{"command", "reset_for_sj"}});
    EXPECT_FALSE(jump("carried out, but the answer is damaged"));
    EXPECT_EQ(server.Saved(), 0);
    ASSERT_TRUE(link.Until([&] { return server.Saved() == 1; }, 0.1f)) << "the server gets all of it again";

    server.service().answerWith("reset_for_sj", Json::object());
    EXPECT_FALSE(jump("nothing left to load"));
    const size_t sent = received().size();
    ASSERT_TRUE(link.Until([&] { return received().size() > sent; }, 0.1f)) << "the server gets all of it again";

    server.service().answerWith("reset_for_sj", nullptr);
    storage.setOperationsMonitoringFlagVal("ENERGY", 40, BValue::Map{{"new_val", 40}});
    storage.setBool("MONITOR_DATA", "inited", true);
    storage.addLockToSaveFlagReset("MONITOR_DATA");
    EXPECT_TRUE(jump("done"));
    const size_t sentBefore = received().size();
    ASSERT_TRUE(link.Until([&] { return received().size() > sentBefore; }, 0.1f)) << "the server has emptied its own";
    EXPECT_EQ(received()[sentBefore], (Json{{"@FLAG@", "MONITOR_DATA"}, {"inited", true}}));
    EXPECT_EQ(storage.getInt("GLOBAL", "n", 0), 0);
    EXPECT_EQ(storage.getOpeationsMonitoringFlagVal("ENERGY", 0), BValue(40)) << "bought just before";
    EXPECT_TRUE(storage.isProgressLoaded());

    link.Session().Reopen(false);
    storage.setOperationsMonitoringFlagVal("ENERGY", 50, BValue::Map{{"new_val", 50}});
    EXPECT_TRUE(jump("while the session reopens"));
    EXPECT_EQ(storage.getOpeationsMonitoringFlagVal("ENERGY", 0), BValue(50)) << "the server hadn't heard of it";
}

// Spending energy is one record for two resources: what is left, and what the energy bank has counted.
TEST_F(ServerLinkTest, theEnergyBankIsAsFullAsItWas) {
    const auto afterRestart = [&](const BValue& energy, const BValue& bank) {
        ServerLink link(phone, server.port());
        ASSERT_TRUE(link.open());
        EXPECT_EQ(link.storage.getOpeationsMonitoringFlagVal("ENERGY", 0), energy);
        EXPECT_EQ(link.storage.getOpeationsMonitoringFlagVal("ENERGY_SPENT", 0), bank);
    };
    const auto play = [&](const std::vector<std::pair<std::string, BValue::Map>>& records) {
        ServerLink link(phone, server.port());
        ASSERT_TRUE(link.open());
        for (const auto& [name, record] : records) link.storage.setOperationsMonitoringFlagVal(name, 1, record);
        link.commands.sendForcedCommand("custom_refresh", {});
        ASSERT_TRUE(link.UntilQuiet());
    };
    const BValue::Map spent = {{"prev_val", 30}, {"new_val", 28}, {"energy_spent_new", 41.5f}};
    play({{"ENERGY", spent}, {"ENERGY_SPENT", {}}, {"ENERGY_SPENT", spent}});
    afterRestart(28, 41.5f);
    play({{"ENERGY_SPENT", {{"reset_value", true}}}});
    afterRestart(28, 0);
}

TEST_F(ServerLinkTest, twoStoryJumpsAtOnceComeOneAfterTheOther) {
    ServerLink link(phone, server.port());
    ASSERT_TRUE(link.open());
    VXNStorage& storage = link.storage;
    storage.setInt("STATIC_VAR", "FIRST_PLAY_TIME", 5);
    std::vector<std::string> jumps;
    for (const char* name : {"first", "second"}) {
        storage.addLockToSaveFlagReset("STATIC_VAR");
        storage.resetProgressForStoryJump([&, name](bool) {
            jumps.push_back(name);
            if (jumps.size() == 1) storage.setInt("GLOBAL", "n", 1);
            storage.sendSaveProgressCmds();
        }, false);
    }
    ASSERT_TRUE(link.Until([&] { return jumps.size() == 2; }, 0.1f));
    EXPECT_THAT(jumps, ElementsAre("first", "second"));
    EXPECT_EQ(storage.getInt("GLOBAL", "n", 0), 0);
    EXPECT_EQ(storage.getInt("STATIC_VAR", "FIRST_PLAY_TIME", 0), 5);
    link.Pass(50);
    EXPECT_EQ(server.Saved(), 0) << "the first jump's beginning would be mixed into the second's";
}

TEST_F(ServerLinkTest, aResetEmptiesBothSidesOrNeither) {
    ServerLink link(phone, server.port());
    ASSERT_TRUE(link.open());
    const auto reset = [&] {
        std::optional<bool> done;
        link.storage.resetProgress([&](bool worked) { done = worked; });
        EXPECT_TRUE(link.Until([&] { return done.has_value(); }, 0.1f));
        return done.value_or(false);
    };
    server.inject(Fault::CommandError, 1, {{"code", 17}, {"domain", "validation"}, {"command", "reset"}});
    EXPECT_FALSE(reset());
    link.storage.setInt("GLOBAL", "n", 1);
    ASSERT_TRUE(link.Until([&] { return server.Saved() == 1; }, 0.1f)) << "sending goes on";
    server.inject(Fault::WrongHash, 1, {{"command", "reset"}});
    EXPECT_FALSE(reset());
    ASSERT_TRUE(link.Until([&] { return server.Saved() == 1; }, 0.1f)) << "the server gets all of it again";
    EXPECT_TRUE(reset());
    EXPECT_FALSE(link.storage.isProgressLoaded());
    EXPECT_EQ(server.Saved(), 0);
}

TEST(VXNStorage, readsWhatTheServerKeeps) {
    VXNStorage storage;
    storage.setInt("GLOBAL", "early", 1);
    EXPECT_EQ(storage.getTag("GLOBAL"), BValue::Null);
    const BValue huge = BValue::Map{{"@VECTOR@", 2000000000}}, negative = BValue::Map{{"@VECTOR@", -1}};
    const BValue::Map info = {
        {"GLOBAL", BValue::Map{{"list", BValue::Map{{"@VECTOR@", 3}, {"0", 5}, {"2", 7}}}, {"huge", huge}, {"negative", negative}}},
        {"PLAYER", 3}, {"ENERGY", 40}, {"SHARDS", BValue::Map()}, {"POINTS", 1}};
    storage.initWithPlayInfo(info);
    EXPECT_EQ(storage.getTag("GLOBAL"), (BValue::Map{{"list", BValue::Vector{5, {}, 7}}, {"huge", huge}, {"negative", negative}}));
    EXPECT_EQ(storage.getOpeationsMonitoringFlagVal("ENERGY", 0), BValue(40));
    EXPECT_EQ(storage.getFloat("GLOBAL", "list", 2), 2) << "another kind";

    storage.setInt("PLAYER", "kept", 1);
    for (const char* name : {"PLAYER", "ENERGY"}) storage.addLockToSaveFlagReset(name);
    storage.initWithPlayInfo({});
    EXPECT_EQ(storage.getInt("PLAYER", "kept", 0), 1);
    EXPECT_EQ(storage.getFloat("PLAYER", "kept", 0), 1) << "as 1.0 may come back";
    EXPECT_EQ(storage.getOpeationsMonitoringFlagVal("ENERGY", 0), BValue(40));
    EXPECT_EQ(storage.getTag("GLOBAL"), BValue(BValue::Map()));
}
