#include "Classes/Gui/GuiManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Story/StoryLine.h"
#include "engine/files/Files.h"
#include "server-sdk/Manager.h"
#include "server-sdk/context/Settings.h"
#include "tests/engine/JavaMachineForTests.h"
#include "tests/game/OnlineTest.h"
#include "tests/game/OtherPhone.h"

#include <fstream>
#include <random>
#include <thread>

using gameserver::Fault;
using gameserver::Json;

namespace {

// Several people on one phone: each finds what the server has of him, and nothing of the others.
class Players : public OnlineTest {
protected:
    static GameDirector& director() { return GameDirector::getInstance(); }
    static PlayerProfile& profile() { return PlayerProfile::getInstance(); }
    static InventorySystem& inventory() { return InventorySystem::getInstance(); }

    // The platform names another account while the game runs.
    [[nodiscard]] bool takesOver(const std::string& account) {
        link().setPlayerGCInfo(account, account);
        return game().passUntil([] { return director().isLoadingSceneOpened(); }) && start();
    }
};

TEST_F(Players, whoTakesOverThePhoneFindsHisOwnEnergyAndTheBonusForHisAbsence) {
    options.energy = 300;
    ASSERT_TRUE(start());
    link().setPlayerGCInfo("ada", "Ada"); // the first to sign in keeps what was played before
    ASSERT_TRUE(sends());
    EXPECT_FALSE(director().isLoadingSceneOpened());
    inventory().setEnergy(3000, eEnergyOperationType::SET_BY_DEBUG);
    StoryLine::getInstance().addStoryPoint("TEST_ADA@END");
    director().onSessionEnd(director().getCurrentTime() - 5 * 24 * 60 * 60);

    ASSERT_TRUE(takesOver("bob"));
    EXPECT_EQ(inventory().getEnergy(), 300);
    EXPECT_FALSE(StoryLine::getInstance().isPointReached("TEST_ADA@END"));
    ASSERT_TRUE(inventory().useEnergy(290, eEnergyOperationType::PAY_FOR_CUTSCENE));
    profile().saveLastEnergyRestoreTime(director().getCurrentTime() - 419); // the next point is due in a second

    ASSERT_TRUE(takesOver("ada"));
    EXPECT_EQ(inventory().getEnergy(), 3040);
    EXPECT_TRUE(StoryLine::getInstance().isPointReached("TEST_ADA@END"));
    ASSERT_TRUE(takesOver("bob"));
    EXPECT_NEAR(inventory().getEnergy(), 11, 1);
}

TEST_F(Players, whoseSettingsAreAwaitedSeesThatTheGameIsLoading) {
    ASSERT_TRUE(start());
    link().setPlayerGCInfo("ada", "Ada");
    ASSERT_TRUE(sends());
    game().server().inject(Fault::LateAnswer, 1, {{"command", "request_player_settings"}, {"milliseconds", 3000}});
    game().setWaitsForServer(false);
    link().setPlayerGCInfo("bob", "Bob");
    ASSERT_TRUE(game().passUntil([] { return !sight::session(); }, 3000));
    pass(1);
    EXPECT_TRUE(director().isLoadingSceneOpened());
    game().setWaitsForServer(true);
    EXPECT_TRUE(start());
}

// --- By chance

// Two accounts and a guest on one phone with a bad network, and now and then on another phone. Whatever a player does bears a number of its own, so that it
// is known wherever it turns up.
class Strangers : public Players, public testing::WithParamInterface<unsigned> {
protected:
    // The number of the player's last deed, and his amounts after it, but for the gift that an account brings once and for what videos have paid.
    using State = std::array<int, 5>;

    int random(int choices) { return std::uniform_int_distribution(0, choices - 1)(chance_); }
    template <class List> const auto& oneOf(const List& list) { return *std::next(std::begin(list), random(static_cast<int>(std::size(list)))); }

    static bool isPlaying() { return !sight::sceneID().empty() && !director().isLoadingSceneOpened(); }
    static std::string pointOf(int deed) { return "DEED_" + std::to_string(deed) + "@END"; }

    static State inTheGame() {
        const bool welcomed = profile().getBoolFromTag("STATIC_VAR", "SWID_reward", false);
        return {profile().getIntFromTag("GLOBAL", "deed", 0), inventory().getEnergy() - welcomed * welcomeGift, inventory().getHintsAmount(), inventory().getShards(), inventory().getItemCount(candle)};
    }

    static State onTheServer(const Json& player) {
        const auto number = [&](const char* place) { return player.value(Json::json_pointer(place), 0); };
        const std::string items = player.value(Json::json_pointer("/tags/PLAYER/ITEMS"), Json()).dump(), count = candle + std::string(":");
        const size_t place = items.find(count);
        const bool welcomed = player.value(Json::json_pointer("/tags/STATIC_VAR/SWID_reward"), false);
        return {number("/tags/GLOBAL/deed"), number("/variables/ENERGY") - welcomed * welcomeGift, number("/variables/HINTS_AMOUNT"), number("/variables/SHARDS"),
                place == std::string::npos ? 0 : std::atoi(items.c_str() + place + count.size())};
    }

    // Null where the deed is nobody's.
    const std::string* doerOf(int deed) const {
        for (const auto& [id, states] : states_)
            if (std::ranges::any_of(states, [&](const State& state) { return state[0] == deed; })) return &id;
        return nullptr;
    }

    // --- What happens

    void play() {
        const std::string* player = isPlaying() ? doerOf(inTheGame()[0]) : nullptr;
        if (!player) return;
        const int deed = ++deeds_, energy = 1 + random(9);
        const int left = std::ranges::find(states_[*player], inTheGame()[0], [](const State& state) { return state[0]; })->at(1) - energy;
        profile().setIntToTag("GLOBAL", "deed", deed);
        StoryLine::getInstance().addStoryPoint(pointOf(deed));
        ASSERT_TRUE(inventory().useEnergy(energy, eEnergyOperationType::PAY_FOR_CUTSCENE));
        if (random(2)) inventory().addHints(1, eHintsOperationType::RECEIVED_FROM_PACK);
        if (random(2)) inventory().addShards(1 + random(5), eShardsOperationType::RECEIVED_FROM_PACK, {}, "", "", false);
        if (inventory().getItemCount(candle) < 3) inventory().addItemForStoryJump(candle, {}, false);
        else inventory().removeItem(candle);
        states_[*player].push_back(inTheGame());
        states_[*player].back()[1] = left;
    }

    // He signs in there too, and leaves that phone before he comes back to this one.
    void playElsewhere() {
        const std::string id = link().getPlayerID(), account = link().getVXNManager()->GetSettings()->GetSablewrightIdentifierToken();
        if (account.empty() || !states_.contains(id)) return;
        OtherPhone tablet(game().server().service());
        const Json opened = tablet.says("open-session", {{"did", "tablet"}, {"nidt", account}});
        if (tablet.session().empty()) return;
        if (opened["data"]["ccrd"][0]["pid"] == id && random(2)) { // the phone may have been handed over to somebody else
            expectKnown(id, onTheServer(playerFile(id)), true);
            State state = states_[id].front();
            state[0] = ++deeds_;
            tablet.says("save_flag", {{"id", 1}, {"data", {{"@FLAG@", "GLOBAL"}, {"deed", state[0]}}}});
            states_[id] = {state};
            isOvertaken_ = true;
        }
        tablet.says("close-session", Json::object());
    }

    void watchVideo() {
        if (!isPlaying() || !doerOf(inTheGame()[0])) return;
        AdsManager::getInstance().showAd(AdsManager::rewardedVideo, eGivenResourceType::ENERGY);
        watchers_.push_back(link().getPlayerID());
    }

    // Perhaps only now, though the video was seen in an earlier life.
    void confirmVideo() {
        if (watchers_.empty()) return;
        const std::string player = watchers_.front();
        watchers_.erase(watchers_.begin());
        videos_[player] += game().server().service().rewardVideo(player);
    }

    // The phone may know of it, or take a while to notice.
    void goOffline() {
        game().server().inject(Fault::ConnectionReset, -1);
        if (random(2)) setJava("network", "offline");
    }
    void goOnline() {
        game().server().clearFaults();
        setJava("network", "online");
    }

    void logOutWhileReopening() {
        if (!isPlaying()) return;
        game().server().inject(Fault::LateAnswer, 1, {{"command", "open-session"}, {"milliseconds", 100}});
        game().setWaitsForServer(false);
        link().getVXNManager()->GetSession()->Reopen(false);
        std::ofstream(engine::Files::get().writableFolder() + "pages.json") << R"({"login": [], "faq": [{"hook": "logout"}]})";
        link().showSablewrightFaq();
    }

    void visitAccount() {
        if (!isPlaying()) return;
        const std::string login = R"([{"hook": "login-with", "arguments": {"email": ")" + std::string(oneOf(std::array{"ada", "bob"})) +
                                  R"(@example.org"}}, {"hook": "verify", "arguments": {"code": "@code"}}])";
        // Logging out leads to the page for logging in.
        std::ofstream(engine::Files::get().writableFolder() + "pages.json") << R"({"login": )" << (random(3) ? login : "[]") << R"(, "faq": [{"hook": "logout"}]})";
        if (random(2)) link().showSablewrightFaq();
        else link().showSablewrightIdView();
    }

    void spoilAnswers() {
        const Fault fault = oneOf(std::array{Fault::ConnectionReset, Fault::NoAnswer, Fault::Unavailable, Fault::BrokenJson, Fault::WrongHash, Fault::LateAnswer, Fault::Refusal});
        game().server().inject(fault, 1 + random(3), {{"milliseconds", 1 + random(100)}, {"code", 1029}, {"domain", "basic"}});
    }

    void handOverTo(const Json& player) {
        isOvertaken_ = true;
        game().server().inject(Fault::OtherPlayer, 1, player);
    }

    void giveBooster() {
        const std::string player = oneOf(states_).first;
        game().server().service().addPoint("add_time_booster:1", player);
        ++boosters_[player];
    }

    void leaveForAMoment() {
        director().onBeforeLostFocus();
        director().onLostFocus();
        if (random(2)) std::this_thread::sleep_for(std::chrono::milliseconds(random(50)));
        director().onGainFocus();
    }

    void happen() {
        const struct { const char* what; int chances; std::function<void()> happen; } events[] = {
            {"plays", 6, [this] { play(); }},
            {"sends", 2, [] { link().forceSendRequest({}, {}); }},
            {"account", 3, [this] { visitAccount(); }},
            {"bad answers", 3, [this] { spoilAnswers(); }},
            {"handed over", 1, [this] { handOverTo({{"player", oneOf(states_).first}}); }},
            {"a gift", 2, [this] { giveBooster(); }},
            {"away", 1, [this] { leaveForAMoment(); }},
            {"a video", 1, [this] { watchVideo(); }},
            {"video confirmed", 2, [this] { confirmVideo(); }},
            {"another phone", 1, [this] { playElsewhere(); }},
            {"offline", 1, [this] { goOffline(); }},
            {"online", 1, [this] { goOnline(); }},
            {"logs out in a hurry", 1, [this] { logOutWhileReopening(); }},
            {"impatient", 1, [this] { game().setWaitsForServer(random(2)); }},
        };
        std::vector<size_t> hat;
        for (size_t i = 0; i < std::size(events); ++i) hat.insert(hat.end(), static_cast<size_t>(events[i].chances), i);
        const auto& event = events[oneOf(hat)];
        story_ += std::string(", ") + event.what;
        event.happen();
        pass(std::array{0.0, 0.1, 1.0, 20.0, 70.0}[static_cast<size_t>(random(5))]);
    }

    // --- What must hold

    // A state that is known by its number must be whole. What the server has once had doesn't come back to an earlier one.
    void expectKnown(const std::string& player, const State& found, bool confirmed) {
        std::vector<State>& states = states_[player];
        const auto known = std::ranges::find_if(states, [&](const State& state) { return isSame(player, state, found); });
        EXPECT_TRUE(known != states.end()) << player << " has " << testing::PrintToString(found) << ", and not one of " << testing::PrintToString(states);
        if (confirmed && known != states.end()) states.erase(states.begin(), known);
    }

    // Each side hears of a video's reward in its own time.
    bool isSame(const std::string& player, const State& state, State found) {
        const int more = found[1] - state[1];
        found[1] = state[1];
        if (found != state) return false;
        for (int paid = 0; paid <= videos_[player]; ++paid)
            if (more == paid * inventory().getAdReward()) return true;
        return false;
    }

    void expectEverybodyHasHisOwn() {
        SCOPED_TRACE(story_);
        for (const auto& [id, states] : std::map(states_))
            if (const State found = onTheServer(playerFile(id)); found[0] != 0 || states.front()[0] != 0) expectKnown(id, found, true);
        if (!isPlaying()) return;
        const State found = inTheGame();
        if (const std::string* player = doerOf(found[0])) expectKnown(*player, found, false);
        for (const auto& [id, states] : states_)
            for (const State& state : states)
                if (doerOf(found[0]) && id != *doerOf(found[0])) EXPECT_FALSE(StoryLine::getInstance().isPointReached(pointOf(state[0])));
    }

    std::string whatWasAsked() {
        std::string all = link().getPlayerID() + (link().isErrorExist() ? " has an error" : "") + (link().isWaitingToReload() ? " waits to reload" : "");
        for (const auto& exchange : game().server().journal()) all += '\n' + exchange.player.substr(0, 4) + ' ' + exchange.name;
        return all;
    }

    // The network is good again, and nobody touches anything.
    void expectCalm() {
        SCOPED_TRACE(story_);
        goOnline();
        game().setWaitsForServer(true);
        if (isOvertaken_ && isPlaying()) link().forceSendRequest({}, {}); // or it would take a while to hear of it
        const auto isCalm = [] { return isPlaying() && !link().isErrorExist() && !link().isWaitingToReload() && GuiManager::getInstance().getSWIDState() == SWIDS_NONE; };
        for (int i = 0; i < 3; ++i) {
            ASSERT_TRUE(did(player().await("a game that goes on", isCalm))) << whatWasAsked();
            pass(1);
        }
        isOvertaken_ = false;
        const std::string id = link().getPlayerID();
        ASSERT_FALSE(id.empty());
        if (!states_.contains(id)) {
            const State found = inTheGame();
            if (states_.empty()) newcomer_ = found;
            EXPECT_EQ(found, newcomer_) << "a new player begins with nothing of the others";
            states_[id] = {found};
            ++deeds_;
            profile().setIntToTag("GLOBAL", "deed", deeds_);
            StoryLine::getInstance().addStoryPoint(pointOf(deeds_));
            states_[id].push_back(inTheGame());
        }
        expectKnown(id, inTheGame(), false);
        ASSERT_TRUE(sends()) << whatWasAsked();
        EXPECT_EQ(onTheServer(playerFile(id))[0], inTheGame()[0]);
        EXPECT_TRUE(game().passUntil([&] { return inventory().getTimeBoosters() == boosters_[id] && playerFile(id)["points"].empty(); }, 300))
            << inventory().getTimeBoosters() << " time boosters in place of " << boosters_[id] << whatWasAsked();
        AdsManager::getInstance().receiveAd(AdsManager::rewardedVideo);
        ASSERT_TRUE(sends()) << whatWasAsked();
        expectEverybodyHasHisOwn();
        EXPECT_EQ(onTheServer(playerFile(id))[1] - states_[id].front()[1], videos_[id] * inventory().getAdReward()) << "for " << videos_[id] << " videos";
    }

    // Whoever leaves the game finds all of it again, even if he can't come back to it. Where another player, or phone, has taken over, the last deeds are void.
    void leave() {
        const int deed = isPlaying() ? inTheGame()[0] : 0;
        const std::string* player = doerOf(deed);
        if (player && !isOvertaken_ && !link().isWaitingToReload() && GuiManager::getInstance().getSWIDState() == SWIDS_NONE &&
            link().getVXNManager()->GetSession()->GetPlayerIdentifier(true) == *player)
            promise_ = {*player, deed};
        director().onBeforeLostFocus();
        director().onLostFocus();
    }

    void expectPromiseKept() {
        SCOPED_TRACE(story_);
        const auto [player, deed] = std::exchange(promise_, {});
        if (deed) EXPECT_EQ(onTheServer(playerFile(player))[0], deed) << "his last deed is lost";
    }

    // --- From one life of the game to the next

    std::filesystem::path notes() const { return options.home / "notes.json"; }
    void takeUpNotes() {
        const Json notes = Json::parse(std::ifstream(this->notes()), nullptr, false);
        if (!notes.is_object()) return;
        notes["states"].get_to(states_);
        notes["boosters"].get_to(boosters_);
        notes["newcomer"].get_to(newcomer_);
        notes["deeds"].get_to(deeds_);
        notes["story"].get_to(story_);
        notes["videos"].get_to(videos_);
        notes["watchers"].get_to(watchers_);
        notes["promise"].get_to(promise_);
    }
    void leaveNotes() const {
        std::ofstream(notes()) << Json{{"states", states_}, {"boosters", boosters_}, {"newcomer", newcomer_}, {"deeds", deeds_}, {"story", story_},
                                       {"videos", videos_}, {"watchers", watchers_}, {"promise", promise_}};
    }

    // Else most lives would pass with nobody to mistake for somebody.
    void meetAnother() {
        handOverTo({});
        link().forceSendRequest({}, {});
        ASSERT_TRUE(game().passUntil([] { return director().isLoadingSceneOpened(); }));
        expectCalm();
    }

    // Answers whether it is ended on the spot.
    bool live(unsigned seed) {
        chance_.seed(seed);
        takeUpNotes();
        if (!states_.empty() && random(2))
            options.beforeLaunch = [this](gameserver::GameServer& server) { server.inject(oneOf(std::array{Fault::ConnectionReset, Fault::NoAnswer, Fault::BrokenJson}), 1 + random(2)); };
        launch();
        expectCalm();
        if (states_.size() == 1) meetAnother();
        expectPromiseKept();
        for (int i = 0; i < 8 && !HasFailure(); ++i) {
            happen();
            expectEverybodyHasHisOwn();
        }
        const int end = HasFailure() ? 0 : random(3);
        if (end == 1) expectCalm();
        if (end == 2) leave();
        story_ += std::array{", killed\n", ", closed\n", ", left\n"}[static_cast<size_t>(end)];
        leaveNotes();
        return end != 1;
    }

    static constexpr const char* candle = "INV_CANDLE";
    static constexpr int welcomeGift = 100;

private:
    std::mt19937 chance_;
    std::map<std::string, std::vector<State>> states_; // by player; from the newest that the server is known to have had
    std::map<std::string, int> boosters_; // that the server has given
    std::map<std::string, int> videos_;   // that it has paid for
    std::vector<std::string> watchers_;   // who wait for the server's word on a video
    std::pair<std::string, int> promise_; // the player who has left the game, and his last deed
    bool isOvertaken_ = false;            // by another player, or by this one on another phone, of which the game may not have heard
    State newcomer_{};
    int deeds_ = 0;
    std::string story_;
};

TEST_P(Strangers, neverGetWhatIsAnothers) {
    options.energy = 5000; // too much to grow by itself
    options.draw = false;
    options.device = {"mailbox=" + (options.home / "players/mailbox").string(), "ads.reward.server="};
    std::filesystem::create_directories(options.home / "players");
    std::ofstream(options.home / "players/mailbox") << 0; // where no code has arrived yet
    for (unsigned life = 0; life < 3 && !HasFailure(); ++life) {
        const int result = walker::inAnotherProcess([&] {
            const bool killed = live(GetParam() * 10 + life);
            if (killed && !HasFailure()) std::_Exit(0);
            TearDown();
            return HasFailure() ? 1 : 0;
        });
        EXPECT_EQ(result, 0) << "in life " << life + 1;
    }
}

// "SEEDS=1000 ./check '*Strangers*'" plays a thousand.
INSTANTIATE_TEST_SUITE_P(Seeds, Strangers, testing::Range(1u, 1u + static_cast<unsigned>(std::atoi(std::getenv("SEEDS") ? std::getenv("SEEDS") : "4"))));

} // namespace
