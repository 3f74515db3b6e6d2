#pragma once

#include "tools/game-server/Json.h"

#include <string>
#include <vector>

namespace gameserver {

// One request that was answered, kept so that its repeat is answered alike and nothing counts twice.
struct AnsweredBatch {
    std::string session;
    uint64_t index = 0;
    std::string commands; // digest of the commands and their parameters
    Json results;
};

// Everything the server knows of a player, as it stands in the player's file.
struct Player {
    std::string id;
    std::string account;              // the platform account that opens it, if any
    std::string makerAccount;         // the maker's own account, without which it doesn't open any more
    std::vector<std::string> devices; // the devices it was played on, the last one last
    uint64_t lastOpened = 0;          // milliseconds since 1970
    std::vector<std::string> sessions;
    std::vector<AnsweredBatch> answered;
    std::string deactivationToken;

    Json tags = Json::object();      // tag name -> {key: value}
    Json variables = Json::object(); // monitored resources by name
    Json blobs = Json::object();
    std::vector<std::string> points; // "type:value", oldest first: what the game has yet to carry out

    // The progress as the client loads it.
    Json playInfo() const;

    Json listedPoints() const;
    // Takes over changed keys of a tag. "map.entry" keys together replace the map.
    void saveTag(const std::string& tag, const Json& changes);
    void clearProgress();

    bool playedOn(const std::string& device) const;
    void openSession(const std::string& session);
    bool hasSession(const std::string& session) const;
    const AnsweredBatch* answerTo(const AnsweredBatch& batch) const;
    void remember(AnsweredBatch batch);
};

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(AnsweredBatch, session, index, commands, results)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Player, id, account, makerAccount, devices, lastOpened, sessions, answered,
                                                deactivationToken, tags, variables, blobs, points)

} // namespace gameserver
