#include "server-sdk/context/Blob.h"
#include "server-sdk/context/ComplexEvent.h"
#include "server-sdk/context/DailyReward.h"
#include "server-sdk/context/LimitedLeaderboard.h"
#include "server-sdk/context/SaveFlag.h"
#include "server-sdk/modules/Event.h"
#include "server-sdk/modules/Leaderboard.h"
#include "server-sdk/modules/Message.h"
#include "server-sdk/modules/Offer.h"
#include "server-sdk/modules/Reward.h"
#include "server-sdk/modules/Warning.h"
#include "tests/server-sdk/Game.h"

#include <gmock/gmock.h>

using namespace VXN;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Data : testing::Test {
    void Begin() {
        game.emplace(phone, server.port());
        heard.clear();
        ASSERT_TRUE(game->manager->Init());
        Note(The<Modules::Offer>());
        Note(The<Modules::Reward>());
        The<Modules::Warning>().GetOnWarningDispatcher().Register([this](Context::Warning* warning) {
            heard.push_back("warned " + std::to_string(warning->GetWarningCode()) + ' ' + warning->GetMsg());
        });
        ASSERT_TRUE(game->Session().Start(game->Settings().GetServers()[0].get()));
        ASSERT_TRUE(game->UntilConnected());
        ASSERT_TRUE(game->UntilQuiet());
    }

    template <class Module> Module& The() { return *game->manager->FindModule<Module>(); }

    template <class Module> void Note(Module& module) {
        const auto note = [this](const char* what) {
            return [this, what](auto* object, bool fromCache) {
                heard.push_back(what + object->GetIdentifier() + (fromCache ? " from the cache" : ""));
            };
        };
        module.GetFactory().GetOnCreateDispatcher().Register(note("new "));
        module.GetFactory().GetOnUpdateDispatcher().Register(note("changed "));
        module.GetFactory().GetOnRemoveDispatcher().Register(note("gone "));
    }

    // What the game hears when the next answer has these members.
    std::vector<std::string> Answer(const Json& members) {
        heard.clear();
        for (const auto& [name, value] : members.items()) server.service().addToAnswers(name, value);
        game->Save(1);
        EXPECT_TRUE(game->UntilQuiet());
        game->Frame();
        for (const auto& [name, value] : members.items()) server.service().addToAnswers(name, nullptr);
        return heard;
    }
    Json LastRequest() const { return server.journal().back().request; }

    Phone phone;
    Server server;
    std::optional<Game> game;
    std::vector<std::string> heard;
};

Json Offered(const char* id, std::uint64_t end = 0) {
    return {{"oid", id}, {"code", 1}, {"end", end}, {"data", "text"}};
}

} // namespace

TEST_F(Data, theGameHearsWhatComesChangesAndGoes) {
    Begin();
    EXPECT_THAT(Answer({{"offers", {Offered("A"), Offered("C")}}, {"ocid", "1"}}), ElementsAre("new A", "new C"));
    EXPECT_THAT(Answer({{"offers", {Offered("A"), Offered("B")}}, {"ocid", "2"}}),
                ElementsAre("changed A", "new B", "gone C"));
    EXPECT_THAT(Answer({{"ocid", "3"}}), IsEmpty()) << "the list is still the same";
    EXPECT_EQ(LastRequest()["ocid"], "2");
    EXPECT_THAT(Answer({{"ocid", "3"}, {"rewards", {{{"rid", "R"}, {"code", 1}}}}}), ElementsAre("new R"));

    Begin();
    EXPECT_THAT(heard, ElementsAre("new A from the cache", "new B from the cache", "gone A", "gone B"));
    EXPECT_EQ(server.Asked("open-session").back().request["ocid"], "3");
    EXPECT_THAT(Answer({{"rewards", {{{"rid", "R"}, {"code", 1}}}}}), ElementsAre("new R"));
    EXPECT_THAT(Answer(Json::object()), ElementsAre("gone R")) << "rewards are named in every answer";
}

TEST_F(Data, entriesThatMakeNoSenseAreLeftOut) {
    Begin();
    const Json half = {{"oid", "half"}}, number = {{"oid", 5}};
    EXPECT_THAT(Answer({{"offers", {"?", number, half, Offered("A")}}, {"ocid", "1"}}), ElementsAre("new A"));
    EXPECT_THAT(Answer({{"offers", 5}, {"ocid", "1"}, {"rewards", "?"}, {"warn", 7}}), IsEmpty());
    const Json warnings = {{{"code", 10}, {"msg", "Update"}}, {{"code", 11}}};
    EXPECT_THAT(Answer({{"offers", Json::array()}, {"ocid", "1"}, {"warn", warnings}}),
                ElementsAre("gone A", "warned 10 Update", "warned 0 "));
}

TEST_F(Data, offersBeginAndEndByTheServersClock) {
    using State = Context::Offer::State;
    game.emplace(phone);
    const Utils::UtilsHelper& clock = *game->manager->GetUtils()->GetHelper();
    const auto stateOf = [&](std::int64_t start, std::int64_t end) {
        const auto now = static_cast<std::int64_t>(clock.GetCurrentServerTimeStampInMillis());
        return Context::Offer(game->manager.get(), {{"start", now + start}, {"end", end ? now + end : 0}}).GetState();
    };
    EXPECT_EQ(stateOf(0, 0), State::NoServerTime);
    game->manager->GetUtils()->GetHelper()->UpdateServerTime(1'700'000'000'000);
    EXPECT_EQ(stateOf(1000, 2000), State::NotStarted);
    EXPECT_EQ(stateOf(0, 0), State::Active);
    EXPECT_EQ(stateOf(-5, 1), State::Active);
    EXPECT_EQ(stateOf(-5, -1), State::Ended);
}

TEST_F(Data, objectsReportBackToTheServer) {
    Begin();
    const auto entry = [](const char* key, const char* id, Json more) {
        more[key] = id;
        return more;
    };
    Answer({
        {"rewards",
         {entry("rid", "A", {{"code", 2}}), entry("rid", "B", {{"code", 1}, {"tot", 3}}),
          entry("rid", "C", {{"code", 1}})}},
        {"events", {entry("eid", "E", {{"code", 1}}), entry("eid", "F", {{"code", 1}, {"action", 4}, {"value", {1}}})}},
        {"messages", {{{"mid", "M"}, {"title", "T"}, {"body", "B"}, {"buttons", {{{"bid", 7}, {"name", "OK"}}}}}}},
        {"lboards", {{{"lid", "L"}, {"name", "Open"}}, {{"lid", "N"}, {"name", "Limited"}, {"reg", 5}}}},
        {"lcid", "1"},
    });
    const auto& rewards = The<Modules::Reward>().GetFactory().GetObjects();
    EXPECT_EQ(dynamic_cast<Context::DailyReward&>(*rewards.at("B")).GetDay(), 3);
    EXPECT_EQ(dynamic_cast<Context::DailyReward&>(*rewards.at("C")).GetDay(), -1);
    const auto& events = The<Modules::Event>().GetFactory().GetObjects();
    EXPECT_EQ(dynamic_cast<Context::ComplexEvent&>(*events.at("F")).GetAction(), 4);
    const auto& message = The<Modules::Message>().GetFactory().GetObjects().at("M");
    const auto& leaderboards = The<Modules::Leaderboard>().GetFactory().GetObjects();
    auto* limited = dynamic_cast<Context::LimitedLeaderboard*>(leaderboards.at("N").get());

    // All of it in one batch: the next answer takes the objects away.
    game->Settings().SetForceSendDelay(100);
    Context::Reward& reward = *rewards.at("A");
    reward.Combine(rewards.at("B").get())->CombineWithData({{"x", 1}}, rewards.at("C").get());
    reward.ClaimWithData({{"y", 2}}, false);
    reward.Claim(false);
    events.at("E")->Combine(events.at("F").get())->Handle(false);
    message->Click(message->GetButtons().at(0));
    message->Close();
    ASSERT_NE(limited, nullptr);
    EXPECT_TRUE(limited->RegisterWith("Ann", false));
    server.service().addToAnswers("lcid", "1");
    ASSERT_TRUE(game->Until([&] { return limited->IsRegistered(); }));
    EXPECT_FALSE(limited->Register(false));

    EXPECT_EQ(ToText(LastRequest()["ccd"]),
              R"([{"rewards":[{"id":"B"},{"data":{"x":1},"id":"C"},{"data":{"y":2},"id":"A"}]},)"
              R"({"rewards":[{"id":"A"}]},)"
              R"({"events":["F","E"]},{"btn":7,"mid":"M","type":"in-app"},{"btn":-1,"mid":"M","type":"in-app"},)"
              R"({"lid":"N","nick":"Ann"}])");
}

// A blob lives on the server and in the phone's cache; what the server says last counts.
TEST_F(Data, blobsAndFlagsComeBackWithTheSession) {
    const std::string photo(50000, '\x80');
    std::vector<std::string> updates;
    const auto begin = [&] {
        game.emplace(phone, server.port());
        auto* blob = new Context::Blob(game->manager.get(), "photo", true, true);
        blob->GetOnDataUpdateDispatcher().Register([&updates](Context::Blob* changed, bool fromCache) {
            updates.push_back(std::to_string(changed->GetData().size()) + (fromCache ? " cached" : ""));
        });
        game->Settings().AddBlob(blob);
        auto* flag = new Context::SaveFlag("GLOBAL", Json::value_t::object);
        flag->GetOnDataUpdateDispatcher().Register([&updates](auto* command, const Json& value, bool changed) {
            updates.push_back(command->GetName() + ToText(value) + (changed ? " changed" : ""));
        });
        game->Settings().AddSaveFlag(flag);
        EXPECT_TRUE(game->Start());
        EXPECT_TRUE(game->UntilConnected());
        EXPECT_TRUE(game->UntilQuiet());
        return blob;
    };
    Context::Blob* blob = begin();
    updates.clear();
    bool accepted = false;
    blob->GetOnSuccessDispatcher().Register([&](Context::Blob*, bool) { accepted = true; });
    EXPECT_TRUE(blob->Update(photo));
    EXPECT_TRUE(blob->GetData().empty()) << "until the server sends it back";
    game->Save(4);
    ASSERT_TRUE(game->Until([&] { return accepted; }));

    blob = begin();
    EXPECT_THAT(updates, ElementsAre("50000 cached", "50000", R"(open-session{"n":4} changed)"));
    EXPECT_EQ(blob->GetData(), photo);
    EXPECT_FALSE(blob->Parse("no blob at all", false));
    EXPECT_EQ(blob->GetData(), photo);
    EXPECT_TRUE(blob->Remove());
    EXPECT_TRUE(blob->GetData().empty());
    game->Save(5);
    ASSERT_TRUE(game->UntilQuiet());
    EXPECT_EQ(LastRequest()["blobs"]["photo"], "null");
}
