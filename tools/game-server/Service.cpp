#include "tools/game-server/Service.h"

#include "tools/game-server/Commands.h"
#include "tools/game-server/Wire.h"

#include <algorithm>
#include <chrono>
#include <fstream>
#include <sstream>

namespace gameserver {

namespace {

uint64_t now() {
    using namespace std::chrono;
    return static_cast<uint64_t>(duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count());
}

Json refused(const Json& error) {
    return {{"status", "fail"}, {"data", {{"error", error}}}};
}

Json sessionOver() {
    return refused({{"code", 1003}, {"domain", "basic"}, {"msg", "The session is over"}});
}

// Who only opens the game says again what is known, counts one more start and day, and gets what time has brought.
bool isPlay(const std::string& command, const Json& parameters, const Player& player) {
    const auto oneOf = [](const std::string& name, std::initializer_list<const char*> names) { return std::ranges::count(names, name) > 0; };
    if (command == "save_flag") {
        const std::string tag = text(parameters, "@FLAG@");
        const Json& known = member(player.tags, tag.c_str());
        Player after{.tags = {{tag, known}}};
        after.saveTag(tag, parameters);
        return after.tags[tag] != known && !oneOf(tag, {"PLAYER", "ACHIEVEMENTS", "STATIC_VAR"});
    }
    if (command != "monitoring_variable_op") return oneOf(command, {"reset", "reset_for_sj"});
    return std::ranges::any_of(parameters, [&](const Json& record) { return record.is_object() && !oneOf(text(record, "op_type"), {"RESTORE_FOR_TIME", "RECEIVED_BONUS"}); });
}

// Who holds a player's progress already says so, and keeps to it.
bool goesOn(const Player& player, const Json& client) { return text(member(client, "cf"), "goes_on") == player.id; }

// An emptied blob travels as this text.
void saveBlobs(Player& player, const Json& updates) {
    for (const auto& [name, content] : updates.items()) {
        if (content == "null") player.blobs.erase(name);
        else player.blobs[name] = content;
    }
}

// An offer's data travels as a text.
Json asSent(Json offers) {
    for (Json& offer : offers)
        if (member(offer, "data").is_object()) offer["data"] = offer["data"].dump();
    return offers;
}

} // namespace

Batch::Batch(Json request) : names(text(request, "cmd")), data(member(request, "data")) {
    std::istringstream list(names);
    for (std::string name; std::getline(list, name, ':');) commands.push_back(name);
}

const Json& Batch::parametersOf(size_t command) const {
    static const Json none = Json::object();
    const Json& all = member(data, "ccd");
    return all.is_array() && command < all.size() ? all[command] : none;
}

AnsweredBatch Batch::identity() const {
    const Json& index = member(data, "ri");
    return {text(member(data, "sess"), "sid"), index.is_number_unsigned() ? index.get<uint64_t>() : 0,
            digest(names + encode(member(data, "ccd"), 0)), {}};
}

bool Service::Settings::read(const std::filesystem::path& path) {
    std::ifstream file(path);
    const Json json = Json::parse(file, nullptr, false);
    if (!json.is_object()) return false;
    playInfo = json.value("playInfo", Json::object());
    serverSettings = json.value("serverSettings", Json::object());
    playerSettings = json.value("playerSettings", Json::object());
    offers = json.value("offers", Json::array());
    return true;
}

Service::Service(std::filesystem::path players, Settings settings, ContentPacks& packs, Faults& faults)
    : folder_(std::move(players)), players_(folder_), accounts_(folder_ / "accounts", settings.mail),
      settings_(std::move(settings)), packs_(packs), faults_(faults) {}

Service::Answer Service::answer(const Batch& batch, WebSocketPeer* peer) {
    std::lock_guard lock(mutex_);
    if (const auto error = faults_.take(Fault::Refusal, batch.commands)) return {refused(*error), {}};

    AnsweredBatch identity = batch.identity();
    const auto opening = std::find(batch.commands.begin(), batch.commands.end(), "open-session");
    std::optional<Json> other = faults_.take(Fault::OtherPlayer, batch.commands);
    if (other && opening == batch.commands.end()) {
        (*other)["command"] = "open-session";
        faults_.inject(Fault::OtherPlayer, 1, std::move(*other));
        return {sessionOver(), {}};
    }

    Player player;
    if (other) {
        const Player* named = players_.find(text(*other, "player"));
        player = named ? *named : Player{.id = randomIdentifier()};
    } else if (opening != batch.commands.end()) {
        const Json& client = batch.parametersOf(static_cast<size_t>(opening - batch.commands.begin()));
        const std::string token = text(client, "nidt"), makerAccount = accounts_.accountOf(token);
        if (makerAccount.empty() && !token.empty()) return {refused({{"code", 1045}, {"domain", "basic"}, {"msg", "Unknown account"}}), {}};
        player = players_.opening(text(client, "gid"), text(client, "did"), makerAccount);
        if (const uint64_t wait = player.waitingTime(text(client, "did"), now()))
            return {refused({{"code", 1011}, {"domain", "basic"}, {"msg", "The player is playing on another device"}, {"sessEndsIn", wait}}), player.id};
        if (goesOn(player, client) && player.wentOnWithout(text(client, "did"))) return {sessionOver(), player.id};
        player.makerAccount = makerAccount;
    } else {
        const Player* known = players_.inSession(identity.session);
        if (!known) return {sessionOver(), {}};
        if (const AnsweredBatch* earlier = known->answerTo(identity))
            return {accepted(batch, earlier->results), known->id, true};
        if (known->findSession(identity.session)->ended) return {sessionOver(), known->id};
        player = *known;
        const bool leaves = std::ranges::count(batch.commands, "close-session") > 0;
        player.heardFrom(identity.session, leaves ? 0 : now());
    }

    // Who has counted a video's reward may well spend the same once more: earlier records are forgotten. This batch can still come again.
    const bool countsVideo = std::ranges::count(batch.commands, "rm_older_point") && !player.points.empty() && player.points.front().starts_with("video_reward");
    const Json recorded = countsVideo ? player.recorded : Json::object();
    Json results = Json::array();
    for (size_t i = 0; i < batch.commands.size(); ++i)
        results.push_back(run(batch.commands[i], batch.parametersOf(i), identity.session, player, peer));
    saveBlobs(player, member(batch.data, "blobs"));
    for (const auto& [name, records] : recorded.items())
        if (player.recorded.value(name, Json()) == records) player.recorded.erase(name);

    // A session is new every time it opens, so that request has no repeats.
    if (opening == batch.commands.end()) {
        identity.results = results;
        player.remember(std::move(identity));
    }
    if (!players_.save(player)) return {};
    keepMetrics(batch, player);
    return {accepted(batch, results), player.id};
}

// A line for each event, in "metrics.txt" beside the players.
void Service::keepMetrics(const Batch& batch, const Player& player) const {
    const std::optional<Json> events = decode(fromBase64(text(batch.data, "evnt")), Compressed);
    if (!events || !events->is_array()) return;
    std::ofstream file(folder_ / "metrics.txt", std::ios::app);
    for (const Json& event : *events)
        if (event.is_string()) file << player.id << ' ' << event.get_ref<const std::string&>() << '\n';
}

Json Service::accepted(const Batch& batch, const Json& results) {
    Json data = additions_;
    data["stamp"] = now();
    data["server"] = 0;
    data["ccrd"] = results;
    for (const auto& [name, content] : member(batch.data, "blobs").items()) data["ub"].push_back(name);

    if (!settings_.offers.empty() && !data.contains("offers")) {
        data["ocid"] = digest(settings_.offers.dump());
        if (member(batch.data, "ocid") != data["ocid"]) data["offers"] = asSent(settings_.offers);
    }
    if (text(batch.data, "cid") != packs_.identifier()) {
        Json addresses = {contentAddress_};
        if (faults_.take(Fault::FirstAddressGone)) addresses.insert(addresses.begin(), contentAddress_ + "/gone");
        data["dlc"] = packs_.list(addresses);
    }
    return {{"status", "ok"}, {"data", data}};
}

Json Service::run(const std::string& command, const Json& sent, const std::string& session, Player& player, WebSocketPeer* peer) {
    if (const auto error = faults_.take(Fault::CommandError, {command})) return {{"error", *error}};
    if (command == "open-session") return openSession(player, sent);

    // The game's own commands number themselves, and expect a verdict beside the result.
    const Json& number = member(sent, "id");
    const bool fromGame = number.is_number_integer();
    if (const auto detail = fromGame ? faults_.take(Fault::CommandRejected, {command}) : std::nullopt) {
        const Json& reason = member(*detail, "data");
        return {{"id", number}, {"ret", false}, {"data", reason.is_null() ? Json::object() : reason}};
    }

    const Json& parameters = fromGame ? member(sent, "data") : sent;
    if (isPlay(command, parameters, player)) player.endOtherSessions(session, now());
    Json result = execute(command, {player, parameters, subscriptions_, peer});
    if (command == "request_player_settings") result = settings_.playerSettings;
    if (const std::optional<Json> ofAccount = accounts_.execute(command, sent, now())) result = *ofAccount;
    if (const auto scripted = results_.find(command); scripted != results_.end()) result = scripted->second;
    if (!fromGame) return result;
    return {{"id", number}, {"ret", true}, {"data", result}};
}

Json Service::openSession(Player& player, const Json& client) {
    const std::string session = randomIdentifier();
    player.openSession(session, text(client, "did"), goesOn(player, client), now());
    if (const std::string account = text(client, "gid"); !account.empty()) player.account = account;

    Json info = player.playInfo();
    info.update(settings_.playInfo);
    if (!player.blobs.empty()) info["blobs"] = player.blobs;
    if (const auto late = lateRewards_.extract(player.id)) giveReward(player, late.mapped());
    Json result = {{"sid", session}, {"pid", player.id}, {"co", {settings_.encoding}}, {"ss", settings_.serverSettings},
                   {"ud", info}};
    if (const auto scripted = results_.find("open-session"); scripted != results_.end()) result.update(scripted->second);
    if (faults_.take(Fault::NoSession)) result.erase("sid");
    return result;
}

void Service::addPoint(const std::string& point, const std::string& id) {
    std::lock_guard lock(mutex_);
    for (const std::string& known : players_.identifiers()) {
        if (!id.empty() && known != id) continue;
        Player player = *players_.find(known);
        player.points.push_back(point);
        players_.save(player);
    }
}

// The game reports no such reward: it waits until the amount here has grown by it.
bool Service::rewardVideo(const std::string& id) {
    std::lock_guard lock(mutex_);
    const Player* known = players_.find(id);
    const std::string type = known ? text(member(known->tags, "PLAYER"), "LAST_AD_TYPE") : "";
    if (type.empty()) return false;

    if (faults_.take(Fault::LateReward)) return lateRewards_.emplace(id, type).second;
    Player player = *known;
    giveReward(player, type);
    return players_.save(player);
}

void Service::giveReward(Player& player, const std::string& type) const {
    static const std::map<std::string, std::string> variables = {
        {"ENERGY", "ENERGY"}, {"HINTS", "HINTS_AMOUNT"}, {"TIME_BOOSTER", "TIME_BOOSTER"}, {"SHARDS", "SHARDS"}};
    if (const auto variable = variables.find(type); variable != variables.end()) {
        const int reward = type == "ENERGY" ? number(member(settings_.playInfo, "ei"), "ad_reward", 0) : 1;
        const char* name = variable->second.c_str();
        player.variables[name] = number(player.variables, name, 0) + reward;
        player.credited[name] = number(player.credited, name, 0) + reward;
    }
    player.points.push_back("video_reward:1");
}

void Service::changeOffer(const Json& changes) {
    std::lock_guard lock(mutex_);
    for (Json& offer : settings_.offers)
        if (member(offer, "code") == member(changes, "code")) offer.update(changes);
}

void Service::answerWith(const std::string& command, Json result) {
    std::lock_guard lock(mutex_);
    if (result.is_null()) results_.erase(command);
    else results_[command] = std::move(result);
}

void Service::addToAnswers(const std::string& name, Json value) {
    std::lock_guard lock(mutex_);
    if (value.is_null()) additions_.erase(name);
    else additions_[name] = std::move(value);
}

} // namespace gameserver
