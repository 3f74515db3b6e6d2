/*
 * Turns a store pack or special offer, named by its id, into resources in the player's inventory.
 * The base amounts are read once from the store's configuration; takePack then works out what the
 * id is worth today, tells the listeners, starts the flight, credits the inventory and notes the
 * time in the profile. The special offers are told before the crediting, so an offer that runs
 * under the same id ends on the way. Listeners are called both before and after all of this.
 */
#include "Classes/Offers/PackGrant.h"

#include "Classes/Data/JsonFields.h"
#include "Classes/Inventory/ResourceAnimator.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Offers/SeasonOffersManager.h"

using namespace offerServices;

namespace {

const JsonFields<sPackContents> packFields = {
    {"energy_amount", &sPackContents::energy}, {"hint_amount", &sPackContents::hints},     {"boost_amount", &sPackContents::boosters},
    {"shards_amount", &sPackContents::shards}, {"ticket_amount", &sPackContents::tickets},
};
const JsonFields<sPackBadges> badgeFields = {
    {"popular_card", &sPackBadges::popularCard}, {"popular", &sPackBadges::popular}, {"best_value", &sPackBadges::bestValue}};

// An amount of zero or less is skipped, so no empty operation reaches the inventory. The details
// carry the pack's id with each credit.
void credit(const sPackContents& pack, const BValue::Map& details) {
    if (pack.energy > 0) inventory().addEnergy(pack.energy, eEnergyOperationType::RECEIVED_FROM_PACK, details);
    if (pack.hints > 0) inventory().addHints(pack.hints, eHintsOperationType::RECEIVED_FROM_PACK, details);
    if (pack.boosters > 0) inventory().addTimeBooster(pack.boosters, eTimeBoosterOperationType::RECEIVED_FROM_PACK, details);
    if (pack.shards > 0) inventory().addShards(pack.shards, eShardsOperationType::RECEIVED_FROM_PACK, details);
    if (pack.tickets > 0) inventory().addMemoryTickets(pack.tickets, eMemoryTicketOperationType::RECEIVED_FROM_PACK, details);
}

// One flight stands for the whole pack, so the order of the checks decides. Energy 50 with hints 3
// gives ENERGY_AND_HINTS; energy 50 with boosters 2 gives ENERGY, though credit adds both.
eGivenResourceType flightOf(const sPackContents& pack) {
    using enum eGivenResourceType;
    if (pack.energy > 0) return pack.hints > 0 ? ENERGY_AND_HINTS : ENERGY;
    if (pack.boosters > 0) return pack.tickets > 0 ? BOOSTER_AND_TICKETS : BOOSTER;
    if (pack.hints > 0) return HINTS;
    return pack.shards > 0 ? SHARDS : pack.tickets > 0 ? TICKETS : NONE;
}

void notePackTaken() {
    profile().setStringToTag("PLAYER", "LAST_PURCHASE_TIME", std::to_string(serverTime()));
    // -1 means that no pack was taken yet. The day is written once and then stays, while the time
    // above moves with each pack.
    if (profile().getIntFromTag("PLAYER", "PLAYING_DAY_WITH_FIRST_PURCHASE", -1) == -1)
        setPlayerNumber("PLAYING_DAY_WITH_FIRST_PURCHASE", profile().getCurrentPlayedDay());
}

} // namespace

PackGrantListener::~PackGrantListener() { PackGrant::getInstance().delListener(this); }

PackGrant::PackGrant() {
    const rapidjson::Document config = readJsonFile("data/configs/store_packs.json");
    if (const rapidjson::Value* badges = memberOf(config, "badges")) readJson(*badges, badges_, badgeFields);
    if (const rapidjson::Value* packs = memberOf(config, "packs"); packs && packs->IsObject())
        for (const auto& pack : packs->GetObject()) readJson(pack.value, packs_[nameOf(pack)], packFields);
}

PackGrant& PackGrant::getInstance() {
    // Made on the first call and never destroyed, so a listener that dies late in the shutdown can
    // still leave it.
    static PackGrant& grant = *new PackGrant;
    return grant;
}

const sPackContents* PackGrant::getPack(const std::string& packID) const {
    const auto found = packs_.find(packID);
    return found == packs_.end() ? nullptr : &found->second;
}

// Works on a copy, so the configured amounts stay as they were read. The special offer comes first
// because it replaces the amounts, and the season then works on the result. An unknown id starts
// from zeros and can still get amounts from a special offer.
sPackContents PackGrant::contentsToday(const std::string& packID) const {
    sPackContents pack = getPack(packID) ? *getPack(packID) : sPackContents();
    SOffersManager::getInstance().modifyResourcesBySpecialOffer(packID, pack.energy, eCurrencyType::ENERGY);
    SOffersManager::getInstance().modifyResourcesBySpecialOffer(packID, pack.hints, eCurrencyType::HINTS);
    SeasonOffersManager::getInstance().modifyEnergyBySeason(packID, pack.energy);
    return pack;
}

// The id is taken by value: the calls below may end the offer or change the object that the
// caller's string belongs to.
void PackGrant::takePack(std::string packID, engine::Node* from) {
    // The listeners may destroy the node before the flight starts; the weak pointer then gives
    // null instead of a dangling address.
    const engine::WeakPtr<engine::Node> start = from;
    const sPackContents pack = contentsToday(packID);
    listeners_.each([&](PackGrantListener& listener) { listener.onPackCreditStarted(packID); });
    SOffersManager::getInstance().onPackTaken(packID);

    // First, so that the counters wait for it.
    ResourceAnimator* animator = hud() ? hud()->getResourceAnimator() : nullptr;
    if (animator && flightOf(pack) != eGivenResourceType::NONE) animator->runAnimation(nullptr, bool(start), flightOf(pack), false, start.get());
    credit(pack, {{"pack_id", packID}});
    notePackTaken();
    server().forceSendRequest({}, {});
    listeners_.each([&](PackGrantListener& listener) { listener.onPackCredited(packID); });
}
