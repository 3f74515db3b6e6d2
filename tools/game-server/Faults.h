#pragma once

#include "tools/game-server/Json.h"

#include <initializer_list>
#include <mutex>
#include <optional>
#include <string_view>
#include <vector>

namespace gameserver {

// Ways in which the server misbehaves when told to.
enum class Fault {
    // A request is turned away untouched.
    Unavailable,     // HTTP status 503, or the detail's "status"
    Refusal,         // status "fail" with the detail's "code", "domain", "msg" and what else it holds
    ConnectionReset,
    OtherPlayer,     // the session is over, and the next one belongs to the detail's "player", or to a new one
    // A request is carried out, but its answer ...
    NoAnswer,        // ... never leaves: the connection ends
    Silence,         // ... never leaves: the connection stays open
    StalledAnswer,   // ... stops after the first byte
    DrippingAnswer,  // ... comes byte by byte, fifty a second
    LateAnswer,      // ... leaves after ten minutes (or the detail's "milliseconds"), or when told to go on
    WrongHash,
    MissingHash,
    BrokenJson,
    HugeAnswer,      // ... inflates to more than a client accepts
    NoSession,       // ... to open-session lacks the session
    // A single command is not carried out.
    CommandRejected, // a game command's "ret" is false, with the detail's "data"
    CommandError,    // its result is the detail as an "error"
    // A watched video's reward comes after the player has next opened a session.
    LateReward,
    // The websocket channel, on the next request.
    ChannelClosed,   // closes with the detail's "code"
    ShortReply,      // one byte too short to carry a hash
    UnknownReply,    // answers a request that nobody sent
    SilentUpgrade,   // the channel never opens
    // Content files.
    PackMissing,
    PackCutShort,
    PackPaused,      // stops half way until the packs are told to go on
    PackChanged,     // whole, but not what the list promised
    PackDamaged,
    PackEscaping,    // its entry is named "../x"
    FirstAddressGone, // the next content list names a dead address before the good one
    // The whole server, for the detail's "milliseconds": connections end and new ones are refused.
    Offline,
};

// The faults still to come, each with how often and with what details.
// A detail "command" limits a fault to requests that carry that command.
class Faults {
public:
    static std::optional<Fault> named(std::string_view name);

    // A negative number of times lasts until cleared.
    void inject(Fault fault, int times, Json detail);
    void clear();

    // Uses up one turn of the fault and gives its details, if it is due.
    std::optional<Json> take(Fault fault, const std::vector<std::string>& commands = {});
    std::optional<Fault> takeOneOf(std::initializer_list<Fault> faults, const std::vector<std::string>& commands = {});

private:
    struct Planned {
        Fault fault;
        int times;
        Json detail;
    };

    std::mutex mutex_;
    std::vector<Planned> planned_;
};

} // namespace gameserver
