#include "server-sdk/commands/GetLeaderboard.h"

#include "server-sdk/context/Leaderboard.h"

namespace VXN::Commands {

namespace {

Json Question(const Context::Leaderboard& leaderboard, bool withName) {
    Json parameters = {{"lid", leaderboard.GetIdentifier()}};
    if (withName) parameters["name"] = leaderboard.GetName();
    return parameters;
}

Json Question(const Context::Leaderboard& leaderboard, bool withName, int start, bool symbolic, int count, bool acp) {
    Json parameters = Question(leaderboard, withName);
    parameters.update({{"start", start}, {"st", symbolic}, {"count", count}, {"acp", acp}});
    return parameters;
}

} // namespace

bool GetLeaderboard::SendWith(const Context::Leaderboard* leaderboard, bool force, bool withName) {
    return SendParameters(Question(*leaderboard, withName), nullptr, force);
}

bool GetLeaderboard::SendWith(const Context::Leaderboard* leaderboard, Start start, int count, bool acp, bool force,
                              bool withName) {
    return SendParameters(Question(*leaderboard, withName, static_cast<int>(start), true, count, acp), nullptr, force);
}

bool GetLeaderboard::SendWith(const Context::Leaderboard* leaderboard, int start, int count, bool acp, bool force,
                              bool withName) {
    return SendParameters(Question(*leaderboard, withName, start, false, count, acp), nullptr, force);
}

} // namespace VXN::Commands
