#pragma once

#include "tools/game-server/AccountBook.h"
#include "tools/game-server/ContentPacks.h"
#include "tools/game-server/Faults.h"
#include "tools/game-server/PlayerStore.h"
#include "tools/game-server/Subscriptions.h"

#include <optional>

namespace gameserver {

// One request taken apart.
struct Batch {
    explicit Batch(Json request);

    const Json& parametersOf(size_t command) const;
    // What tells a repeat from a new request.
    AnsweredBatch identity() const;

    std::string names; // as they were sent, with colons between them
    std::vector<std::string> commands;
    Json data;
};

// What the server does with requests, however they reached it.
class Service {
public:
    struct Settings {
        int encoding = 0;                   // in which clients are told to write
        Json playInfo = Json::object();     // sent beside the player's progress, such as "ei", the energy costs
        Json serverSettings = Json::object();
        Json playerSettings = Json::object(); // the answer to "request_player_settings"
        Json offers = Json::array();          // each with "oid", "code", "end" and its "data"
        AccountBook::Mail mail;

        // Takes the four above from a file; false where it holds no JSON object.
        bool read(const std::filesystem::path& path);
    };

    Service(std::filesystem::path players, Settings settings, ContentPacks& packs, Faults& faults);

    bool hasAllPlayers() const { return players_.isComplete() && accounts_.isComplete(); }

    struct Answer {
        Json json;             // empty when the player's file could not be written: the client has to come again
        std::string player;
        bool repeated = false; // the request had been answered before
    };
    // The peer is the websocket connection it came over, if any.
    Answer answer(const Batch& batch, WebSocketPeer* peer);
    void forget(const WebSocketPeer* peer) { subscriptions_.forget(peer); }

    // Where clients find content files; known once the port is.
    void setContentAddress(std::string address) { contentAddress_ = std::move(address); }

    // Something for the game to carry out, such as "chp:CH3@AAA". Without a player's id, for all that there are.
    void addPoint(const std::string& point, const std::string& player = {});

    // The ad network says that the player has watched a video to its end. False where none was begun.
    bool rewardVideo(const std::string& player);

    // Changes the offer with the given "code". It is another offer from then on if an "oid" is given too.
    void changeOffer(const Json& changes);

    // For tests: replaces a command's result (open-session's is added to), or adds a member to every answer;
    // null takes it back.
    void answerWith(const std::string& command, Json result);
    void addToAnswers(const std::string& name, Json value);
    void push(const std::string& subscription, const Json& event) { subscriptions_.push(subscription, event); }

private:
    Json run(const std::string& command, const Json& sent, const std::string& session, Player& player, WebSocketPeer* peer);
    Json openSession(Player& player, const Json& client);
    void giveReward(Player& player, const std::string& type) const;
    void keepMetrics(const Batch& batch, const Player& player) const;
    Json accepted(const Batch& batch, const Json& results);

    std::mutex mutex_;
    const std::filesystem::path folder_;
    PlayerStore players_;
    AccountBook accounts_;
    Settings settings_;
    ContentPacks& packs_;
    Faults& faults_;
    Subscriptions subscriptions_;
    std::string contentAddress_;
    std::map<std::string, std::string> lateRewards_; // their type, by player
    std::map<std::string, Json> results_;
    Json additions_ = Json::object();
};

} // namespace gameserver
