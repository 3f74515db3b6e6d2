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

// A device's way to the player, from when it opened.
struct DeviceSession {
    std::string id, device;
    uint64_t lastHeard = 0; // milliseconds since 1970; 0 once the game was left
    bool ended = false;     // the player has gone on elsewhere, and what this device still holds is older
};

// Everything the server knows of a player, as it stands in the player's file.
struct Player {
    std::string id;
    std::string account;              // the platform account that opens it, if any
    std::string makerAccount;         // the maker's own account, without which it doesn't open any more
    std::vector<std::string> devices; // the devices it was played on
    uint64_t lastOpened = 0;          // milliseconds since 1970
    std::vector<DeviceSession> deviceSessions;
    std::string waitingDevice;        // it lay open while the player went on elsewhere
    std::vector<AnsweredBatch> answered;
    std::string deactivationToken;

    Json tags = Json::object();      // tag name -> {key: value}
    Json variables = Json::object(); // monitored resources by name
    Json credited = Json::object();  // what the server has added to them, and no client has counted yet
    Json toldOf = Json::object();    // the part of that which the latest opening has told, until it is known to have arrived
    Json recorded = Json::object();  // their latest records: who missed the answer sends them again, in another batch
    Json blobs = Json::object();
    std::vector<std::string> points; // "type:value", oldest first: what the game has yet to carry out

    // The progress as the client loads it.
    Json playInfo() const;

    Json listedPoints() const;
    // Takes over changed keys of a tag. "map.entry" keys together replace the map.
    void saveTag(const std::string& tag, const Json& changes);
    void clearProgress();

    bool playedOn(const std::string& device) const;
    // Whoever doesn't go on with what he holds takes over the amounts that are here.
    void openSession(const std::string& session, const std::string& device, bool goesOn, uint64_t now);
    const DeviceSession* findSession(const std::string& session) const;
    void heardFrom(const std::string& session, uint64_t now);
    // Whoever plays has the say from then on.
    void endOtherSessions(const std::string& session, uint64_t now);
    // Whether what the device last played has been overtaken on another one.
    bool wentOnWithout(const std::string& device) const;
    // Milliseconds until the device may open a session. Two that lie open would end each other's for ever.
    uint64_t waitingTime(const std::string& device, uint64_t now) const;
    const AnsweredBatch* answerTo(const AnsweredBatch& batch) const;
    void remember(AnsweredBatch batch);

private:
    void countWhatWasTold();
};

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(AnsweredBatch, session, index, commands, results)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(DeviceSession, id, device, lastHeard, ended)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Player, id, account, makerAccount, devices, lastOpened, deviceSessions, waitingDevice, answered,
                                                deactivationToken, tags, variables, credited, toldOf, recorded, blobs, points)

} // namespace gameserver
