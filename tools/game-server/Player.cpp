/*
 * Keeps one player's progress, sessions, credited amounts and latest answers, and decides which
 * device may play. Opening a session notes what the client is told of its credits; these are
 * subtracted only once the client is heard to go on from there. When one device plays, the
 * sessions of the others are ended, and one that was active a moment ago may have to wait its
 * turn. Times are milliseconds handed in by the caller.
 */
#include "tools/game-server/Player.h"

#include <algorithm>
#include <utility>

namespace gameserver {

namespace {

// The client sends one request at a time and brings unsent ones back at its next start: a few are plenty.
constexpr size_t RememberedSessions = 32;
constexpr size_t RememberedAnswers = 16;

// A game that lies open says something every 45 seconds.
constexpr uint64_t LongestSilence = 60'000;

template <class T>
void keepNewest(std::vector<T>& items, size_t count) {
    // The newest stand at the end, so the surplus goes from the front: of 33 sessions, the first
    // is dropped.
    if (items.size() > count) items.erase(items.begin(), items.end() - static_cast<std::ptrdiff_t>(count));
}

// Clients read lists back as numbered maps, and send an empty one as null.
Json asStored(const Json& value) {
    if (value.is_null()) return {{"@VECTOR@", 0}};
    if (!value.is_array()) return value;
    // ["a", "b"] becomes {"@VECTOR@": 2, "0": "a", "1": "b"}.
    Json numbered = {{"@VECTOR@", value.size()}};
    for (size_t i = 0; i < value.size(); ++i) numbered[std::to_string(i)] = value[i];
    return numbered;
}

// Follows "map.entry.inner" down. What lies inside a map is read back unchanged, lists included.
void putInMaps(Json& maps, std::string_view path, const Json& value) {
    // "bag.sword.count" with 3 gives {"bag": {"sword": {"count": 3}}}. A plain value in the way is
    // replaced by a map.
    Json* place = &maps;
    for (size_t dot; (dot = path.find('.')) != std::string_view::npos; path.remove_prefix(dot + 1)) {
        place = &(*place)[std::string(path.substr(0, dot))];
        if (!place->is_object()) *place = Json::object();
    }
    (*place)[std::string(path)] = value.is_null() ? Json::array() : value;
}

} // namespace

Json Player::playInfo() const {
    Json info = tags;
    // Variables win over tags of the same name, and the points over both.
    info.update(variables);
    if (!points.empty()) info["POINTS"] = listedPoints();
    return info;
}

Json Player::listedPoints() const {
    Json list = {{"POINTS_COUNT", points.size()}};
    for (size_t i = 0; i < points.size(); ++i) list[std::to_string(i)] = points[i];
    return list;
}

void Player::saveTag(const std::string& tag, const Json& changes) {
    Json& values = tags[tag];
    if (!values.is_object() || member(changes, "@CLEAR_FLAG@") == true) values = Json::object();

    Json maps = Json::object();
    for (const auto& [key, value] : changes.items()) {
        if (key.starts_with('@')) continue;
        if (key.find('.') == std::string::npos) values[key] = asStored(value);
        else putInMaps(maps, key, value);
    }
    // Replaces each map as a whole: after "bag.a", a later save with only "bag.b" leaves no "a".
    // Paths of one save are gathered first, so they end up together.
    values.update(maps);
}

// Devices, sessions, points and remembered answers stay.
void Player::clearProgress() {
    tags = Json::object();
    variables = credited = toldOf = recorded = Json::object();
}

bool Player::playedOn(const std::string& device) const {
    return std::find(devices.begin(), devices.end(), device) != devices.end();
}

void Player::openSession(const std::string& session, const std::string& device, bool goesOn, uint64_t now) {
    if (!playedOn(device)) devices.push_back(device);
    // Has to come before toldOf is overwritten and the new session is added, as it looks at the
    // former one.
    if (goesOn && !deviceSessions.empty() && deviceSessions.back().device == device) countWhatWasTold();
    toldOf = goesOn ? Json::object() : credited;
    if (!goesOn) recorded.clear();
    if (waitingDevice == device) waitingDevice.clear();
    lastOpened = now;
    deviceSessions.push_back({session, device, now});
    keepNewest(deviceSessions, RememberedSessions);
}

// The pointer holds only until the list of sessions changes.
const DeviceSession* Player::findSession(const std::string& session) const {
    const auto found = std::ranges::find(deviceSessions, session, &DeviceSession::id);
    return found == deviceSessions.end() ? nullptr : &*found;
}

void Player::heardFrom(const std::string& session, uint64_t now) {
    const auto found = std::ranges::find(deviceSessions, session, &DeviceSession::id);
    if (found != deviceSessions.end()) found->lastHeard = now;
}

void Player::countWhatWasTold() {
    // Emptied at once, so a second call subtracts nothing. With 5 told and 7 credited by now, 2
    // remain for the next time.
    const Json told = std::exchange(toldOf, Json::object());
    for (const auto& [name, amount] : told.items())
        credited[name] = std::max(0, number(credited, name.c_str(), 0) - amount.get<int>());
}

void Player::endOtherSessions(const std::string& session, uint64_t now) {
    const DeviceSession* playing = findSession(session);
    if (playing && playing == &deviceSessions.back()) countWhatWasTold();
    for (DeviceSession& other : deviceSessions) {
        // An unknown session ends nobody. The exchange stands last, so it marks only other
        // devices' sessions, and each just once.
        if (!playing || other.device == playing->device || std::exchange(other.ended, true)) continue;
        // Last heard at 100'000, a session still counts as active at 150'000, but not at 160'000.
        if (other.lastHeard + LongestSilence > now) waitingDevice = other.device;
    }
}

bool Player::wentOnWithout(const std::string& device) const {
    // Searched from the back, so the device's newest session decides.
    const auto last = std::find_if(deviceSessions.rbegin(), deviceSessions.rend(), [&](const DeviceSession& session) { return session.device == device; });
    return last == deviceSessions.rend() || last->ended; // one that is forgotten is long past
}

uint64_t Player::waitingTime(const std::string& device, uint64_t now) const {
    uint64_t end = now;
    // Another device heard at 100'000 leaves 30'000 to wait at 130'000. As end starts at now, the
    // unsigned difference can't wrap around.
    for (const DeviceSession& other : deviceSessions)
        if (device == waitingDevice && other.device != device && !other.ended) end = std::max(end, other.lastHeard + LongestSilence);
    return end - now;
}

const AnsweredBatch* Player::answerTo(const AnsweredBatch& batch) const {
    const auto found = std::find_if(answered.begin(), answered.end(), [&](const AnsweredBatch& earlier) {
        // The commands are compared too, so an index used again for something else is not taken
        // for a repetition.
        return earlier.session == batch.session && earlier.index == batch.index && earlier.commands == batch.commands;
    });
    return found == answered.end() ? nullptr : &*found;
}

void Player::remember(AnsweredBatch batch) {
    answered.push_back(std::move(batch));
    keepNewest(answered, RememberedAnswers);
}

} // namespace gameserver
