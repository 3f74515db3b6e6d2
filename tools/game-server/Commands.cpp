#include "tools/game-server/Commands.h"

#include "tools/game-server/Wire.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

namespace gameserver {

namespace {

Json refused(const char* reason) {
    return {{"error", {{"code", 1}, {"domain", "validation"}, {"msg", reason}}}};
}

Json saveFlag(const Call& call) {
    const std::string tag = text(call.parameters, "@FLAG@");
    if (!tag.empty()) call.player.saveTag(tag, call.parameters);
    return Json::object();
}

// Null where the record doesn't say. What the energy bank counts travels in the records of the energy that was spent.
Json amountAfter(const std::string& variable, const Json& record) {
    if (member(record, "reset_value") == true) return 0;
    return member(record, variable == "ENERGY_SPENT" ? "energy_spent_new" : "new_val");
}

// Who missed the answer says it all again, before what has happened since.
bool beginWith(Json records, const Json& earlier) {
    const Json given = records;
    records.update(earlier);
    return records == given;
}

// The records are numbered, oldest first; the last one says what the player has now, but for what the server has added
// and the records don't count with yet.
Json recordOperations(const Call& call) {
    const std::string name = text(call.parameters, "@FLAG@");
    Json earlier = call.player.recorded.value(name, Json::object());
    if (!beginWith(call.parameters, earlier)) earlier.clear();
    call.player.recorded[name] = call.parameters;
    int credited = number(call.player.credited, name.c_str(), 0);
    for (int place = 0; call.parameters.contains(std::to_string(place)); ++place) {
        const Json& record = member(call.parameters, std::to_string(place).c_str());
        const Json amount = amountAfter(name, record);
        if (amount.is_null() || earlier.contains(std::to_string(place))) continue;
        const int missing = number(call.player.variables, name.c_str(), 0) - number(record, "prev_val", 0);
        credited = amount.is_number_integer() ? std::clamp(missing, 0, credited) : 0;
        call.player.variables[name] = credited ? Json(amount.get<int>() + credited) : amount;
    }
    if (credited) {
        call.player.credited[name] = credited;
    } else {
        call.player.credited.erase(name);
        call.player.toldOf.erase(name);
    }
    return Json::object();
}

Json readVariable(const Call& call) {
    const std::string variable = text(call.parameters, "updated_var");
    return {{variable, call.player.variables.value(variable, Json(0))}};
}

Json listPoints(const Call& call) {
    return call.player.listedPoints();
}

Json removeOldestPoint(const Call& call) {
    if (!call.player.points.empty()) call.player.points.erase(call.player.points.begin());
    return Json::object();
}

// Two tags outlive a jump in the story. The client holds newer values of them, so they aren't sent back.
// Two more say what was given and bought, and go as the resources do.
Json resetForStoryJump(const Call& call) {
    const auto tagsOf = [&, tags = call.player.tags](std::initializer_list<const char*> names) {
        Json kept = Json::object();
        for (const char* tag : names)
            if (const Json& values = member(tags, tag); !values.is_null()) kept[tag] = values;
        return kept;
    };
    const bool all = member(call.parameters, "reset_monitoring_var") == true;
    if (all) call.player.variables = call.player.credited = call.player.toldOf = call.player.recorded = Json::object();
    call.player.tags = all ? Json::object() : tagsOf({"MONITOR_DATA", "MEMORIES"});
    const Json document = call.player.playInfo();
    call.player.tags.update(tagsOf({"STATIC_VAR", "MEM_P"}));
    return {{"result_document", document}};
}

Json resetProgress(const Call& call) {
    call.player.clearProgress();
    return Json::object();
}

// First asks for a token, then confirms with it. From then on the account and its devices begin anew.
Json deactivate(const Call& call) {
    Player& player = call.player;
    const std::string token = text(call.parameters, "token");
    if (token.empty()) {
        player.deactivationToken = randomIdentifier();
        return {{"token", player.deactivationToken}};
    }
    if (token != player.deactivationToken) return refused("Wrong token");
    player.deactivationToken.clear();
    player.account.clear();
    player.makerAccount.clear();
    player.devices.clear();
    return Json::object();
}

Json registerInLeaderboard(const Call& call) {
    return {{"lid", text(call.parameters, "lid")}};
}

Json subscribe(const Call& call) {
    const std::string id = text(call.parameters, "id");
    if (call.peer) call.subscriptions.add(id, text(call.parameters, "channel"), call.player.id, call.peer);
    return Json::object();
}

Json unsubscribe(const Call& call) {
    call.subscriptions.remove(text(call.parameters, "id"));
    return Json::object();
}

Json requestImpersonation(const Call& call) {
    const std::string asked = text(call.parameters, "player");
    return {{"requestId", call.subscriptions.requestImpersonation(asked, text(call.parameters, "responseChannel"))}};
}

Json answerImpersonation(const Call& call) {
    const bool accepted = call.subscriptions.answerImpersonation(call.player.id, call.parameters);
    return accepted ? Json::object() : refused("Unknown request");
}

const std::unordered_map<std::string, Json (*)(const Call&)> commands = {
    {"save_flag", saveFlag},
    {"monitoring_variable_op", recordOperations},
    {"update_monitoring_vars", readVariable},
    {"update_points", listPoints},
    {"rm_older_point", removeOldestPoint},
    {"reset_for_sj", resetForStoryJump},
    {"reset", resetProgress},
    {"deactivate", deactivate},
    {"reg-lboard", registerInLeaderboard},
    {"subscribe", subscribe},
    {"unsubscribe", unsubscribe},
    {"impersonation-request", requestImpersonation},
    {"impersonation-response", answerImpersonation},
};

} // namespace

Json execute(const std::string& command, const Call& call) {
    const auto found = commands.find(command);
    return found == commands.end() ? Json::object() : found->second(call);
}

} // namespace gameserver
