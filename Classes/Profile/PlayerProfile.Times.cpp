#include "Classes/Profile/PlayerProfile.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/Server/ServerCommunicator.h"

#include <charconv>
#include <utility>

namespace {

constexpr int64_t secondsPerDay = 86400;
constexpr int sessionBalanceGroup = 117; // metric event

// The digits that a text begins with.
template <class Number> Number numberFrom(const std::string& text) {
    Number number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

constexpr std::pair<eGivenResourceType, const char*> adResources[] = {
    {eGivenResourceType::NONE, "NONE"},     {eGivenResourceType::ENERGY, "ENERGY"},           {eGivenResourceType::TOKEN, "TOKEN"},
    {eGivenResourceType::HINTS, "HINTS"},   {eGivenResourceType::TOKEN_BOOST, "TOKEN_BOOST"}, {eGivenResourceType::BOOSTER, "TIME_BOOSTER"},
    {eGivenResourceType::SHARDS, "SHARDS"},
};

} // namespace

// --- The first play

void PlayerProfile::firstPlayInit() {
    // Anything read too early looks like a new player's, and would throw an old one back to the beginning.
    if (!isProgressLoaded()) return;
    const int64_t now = communicator().getCurrentTime();
    if (getFirstPlayedTime() > now && now > 0) setIntToTag("STATIC_VAR", "FIRST_PLAY_TIME", static_cast<int>(now)); // the clock was ahead
    if (getFirstPlayedTime() == 0 && now > 0) {
        setIntToTag("STATIC_VAR", "FIRST_PLAY_TIME", static_cast<int>(now));
        switchGamePart("STORY_1", false, false);
    }
    const std::string group = communicator().getPlayerSpecialOffersTestGroup();
    if (group == playerText("SAVED_SOFFER_GROUP")) return;
    surroundings_->reportEvent(sessionBalanceGroup, {{"test_group", group}});
    setStringToTag("PLAYER", "SAVED_SOFFER_GROUP", group);
}

int64_t PlayerProfile::getFirstPlayedTime() const {
    const int time = getIntFromTag("STATIC_VAR", "FIRST_PLAY_TIME", 0);
    return static_cast<uint32_t>(time ? time : playerNumber("FIRST_PLAY_TIME")); // stored in 32 bits, which would end in 2038
}

int PlayerProfile::getCurrentPlayedDay() const {
    const int64_t first = getFirstPlayedTime();
    return first ? static_cast<int>((communicator().getCurrentTime() - first) / secondsPerDay) + 1 : 1;
}

// --- Times and counters

int64_t PlayerProfile::playerTime(const std::string& key) const { return numberFrom<int64_t>(playerText(key)); }

void PlayerProfile::savePlayerTime(const std::string& key, int64_t time) {
    if (isProgressLoaded()) setStringToTag("PLAYER", key, std::to_string(time));
}

void PlayerProfile::savePlayerLastSessionStartTime(int64_t time) {
    // A start without an end, such as one that was interrupted while the game loaded, was no session.
    const int64_t before = getPlayerLastSessionStartTime();
    if (getPlayerLastSessionFinishTime() >= before) savePlayerTime("SESSION_START_TIME_BEFORE", before);
    sessionStartBefore_ = playerTime("SESSION_START_TIME_BEFORE");
    savePlayerTime("LAST_SESSION_START_TIME", time);
}

void PlayerProfile::savePlayerLastSessionFinishTime(int64_t time) {
    if (surroundings_->isInventoryDataLoaded()) savePlayerTime("LAST_SESSION_FINISH_TIME", time);
}

void PlayerProfile::incrementSessionNum() {
    if (isProgressLoaded()) incrementPlayerNumber("SESSION_NUM");
}

void PlayerProfile::setTakenBonusEnergyPeriod(int period) {
    if (isProgressLoaded()) setIntToTag("PLAYER", "TAKEN_BONUS_ENERGY_PERIOD", period);
}

void PlayerProfile::savePushNotificationMessageIndex(const std::string& notificationID, int index) {
    if (isProgressLoaded()) setIntToTag("PLAYER", notificationID + "_MESSAGE_INDEX", index);
}

// --- The sibling game

uint64_t PlayerProfile::getZUQLastPlayedTs() const { return numberFrom<uint64_t>(getStringFromTag("ZUQ", "ts", "0")) / 1000; }

void PlayerProfile::setPlayerIDToDeeplink(std::string& link) const {
    constexpr std::string_view place = "{pid}";
    const size_t at = link.find(place);
    if (at != std::string::npos && surroundings_->getServerCommunicator())
        link.replace(at, place.size(), dataHelper::percentEncoded(communicator().getPlayerID()));
}

// --- Ads that were watched and wait for their reward

std::string PlayerProfile::getStringFromAdResourceType(eGivenResourceType type) {
    for (const auto& [resource, name] : adResources)
        if (resource == type) return name;
    return {};
}

eGivenResourceType PlayerProfile::getAdResourceTypeFromString(const std::string& name) {
    for (const auto& [resource, known] : adResources)
        if (name == known) return resource;
    return eGivenResourceType::NONE;
}

eGivenResourceType PlayerProfile::getLastViewedAdResourceType() const { return getAdResourceTypeFromString(playerText("LAST_AD_TYPE")); }

void PlayerProfile::saveLastViewedAdResourceType(eGivenResourceType type) {
    const std::string name = getStringFromAdResourceType(type);
    setStringToTag("PLAYER", "LAST_AD_TYPE", name);
    BValue queue = getValueFromTag("PLAYER", "AD_QUEUE", BValue::Null);
    if (!queue.checkType(BValue::VECTOR)) queue = BValue::Vector();
    queue.getValueVector().push_back(BValue::Map{{"name", name}, {"timestamp", std::to_string(communicator().getCurrentTime())}});
    setValueToTag("PLAYER", "AD_QUEUE", queue);
    communicator().forceSendRequest(nullptr, nullptr); // the reward must not depend on when the next request goes out
}

void PlayerProfile::removeFirstFromAdQueue() {
    BValue queue = getValueFromTag("PLAYER", "AD_QUEUE", BValue::Vector());
    if (!queue.checkType(BValue::VECTOR)) return setValueToTag("PLAYER", "AD_QUEUE", BValue::Vector());
    BValue::Vector& ads = queue.getValueVector();
    if (ads.empty()) return;
    ads.erase(ads.begin());
    setValueToTag("PLAYER", "AD_QUEUE", queue);
}
