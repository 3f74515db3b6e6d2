/*
 * Fills the offers and the common timers from the server's data, then answers questions about
 * them. parseOffersInfo reads the settings and each offer out of the same map, restores the saved
 * state on top of them, and only then tells the listeners that all is loaded. Fields that are
 * missing or unusable keep the value they had, so the defaults of the structures hold.
 */
#include "Classes/Offers/SOffersManager.h"

#include "Classes/Data/ValueFields.h"
#include "Classes/Offers/OfferServices.h"

namespace {

// By eSOfferDiscountType.
constexpr struct DiscountNames {
    // The position in the table is the enum's number, so the rows must keep the enum's order.
    std::string_view name, textKey;
} discounts[] = {
    {"", ""},
    {"energy_bonus", "TT_DSC_ENERGY_BONUS_PLACEHOLDER"},
    {"save_percent", "TT_DSC_SAVE_PERCENT_PLACEHOLDER"},
    {"value_multiplier", "TT_DSC_VALUE_MULTIPLIER_X3_PLACEHOLDER"},
    {"energy_hint_bonus", ""},
};

// Of two keys for one field the later one counts.
void readOffer(const BValue& given, sSOfferInfo& offer) {
    // Leaves the field alone when the key is absent or holds a list or map. A number must lie
    // between 0 and largestReward, times included, and loses its fraction in a whole field: 2.9
    // becomes 2.
    const auto read = [&]<class Field>(const char* key, Field& field) {
        const BValue& value = given.at(key);
        if (value.checkType(BValue::NONE) || !value.isSimpleType()) return;
        if constexpr (std::is_same_v<Field, std::string>) field = value.getString();
        else if constexpr (std::is_same_v<Field, bool>) field = value.getBool();
        else if (const double number = value.getDouble(); number >= 0 && number <= offerServices::largestReward) field = static_cast<Field>(number);
        else engine::log("SOffersManager: \"%s\" of %s is out of range", key, offer.offerID.c_str());
    };
    read("view_id", offer.viewID);
    read("isEnable", offer.enabled);
    read("energy", offer.energyAmount);
    read("hints", offer.hintsAmount);
    // With "time" 3600 and "drink_time" 7200 the offer gets 7200; with "time" alone it keeps 3600.
    for (const char* key : {"time", "starter_time", "drink_time"}) read(key, offer.offerTime);
    for (const char* key : {"next_time", "starter_next_time", "drink_next_time"}) read(key, offer.nextOfferTimeDelay);
    read("skippable", offer.skipIncrement);
    read("ok_id", offer.okOfferID);
    read("deny_id", offer.denyOfferID);
    read("day", offer.day);

    sSOfferDiscountInfo& discount = offer.discount;
    if (const BValue& type = given.at("disc_type"); type.checkType(BValue::STRING)) discount.type = SOffersManager::getDiscountTypeFromStr(type.getString());
    for (const char* key : {"value", "amount_energy"}) read(key, discount.value);
    read("amount_hint", discount.hintAmount);
    read("energy_disc_str", discount.energyDiscountStr);
    read("hints_disc_str", discount.hintsDiscountStr);
}

// The three timers are looked up as text and the cycle's days as a whole number. A setting that
// isn't found under its type stays as it is.
void readSettings(const BValue::Map& given, sSOffersSettings& settings) {
    const auto read = [&](const char* key, BValue::Type type, float& setting) {
        if (const BValue* value = valueOf(given, key, type)) setting = value->getFloat();
    };
    read("spec_next_offer_timer", BValue::STRING, settings.nextOfferTimer);
    read("spec_offer_general_timer", BValue::STRING, settings.generalTimer);
    read("spec_offer_re_purchase_timer", BValue::STRING, settings.rePurchaseTimer);
    read("spec_offer_cycle_day", BValue::INT, settings.cycleDays);
}

} // namespace

void SOffersManager::parseOffersInfo(const BValue& offers) {
    if (const BValue& entries = offers.at("special_offers"); entries.isStringMap()) {
        readSettings(entries.getValueMap(), settings_);
        for (const auto& [id, entry] : entries.getValueMap()) {
            if (!entry.isStringMap()) continue;
            // Set before the reading, since the message about a number out of range names the
            // offer by it.
            offers_[id].offerID = id;
            readOffer(entry, offers_[id]);
        }
    }
    // Needs the filled list, because a saved offer is rebuilt from its entry there. The listeners
    // are told even when the list is empty.
    if (!offers_.empty()) restoreOffersState();
    tell(&SOffersManagerListener::onSOffersManagerLoaded);
}

std::vector<std::string> SOffersManager::getOffersId() const {
    std::vector<std::string> ids;
    for (const auto& [id, offer] : offers_) ids.push_back(id);
    return ids;
}

// Replaces the amount instead of adding to it: a pack of 100 energy whose offer gives 0 ends with
// 0. An id without an offer, or another currency, leaves the amount untouched.
void SOffersManager::modifyResourcesBySpecialOffer(const std::string& offerID, int& amount, eCurrencyType currency) const {
    const auto found = offers_.find(offerID);
    if (found == offers_.end()) return;
    if (currency == eCurrencyType::ENERGY) amount = found->second.energyAmount;
    if (currency == eCurrencyType::HINTS) amount = found->second.hintsAmount;
}

eSOfferDiscountType SOffersManager::getDiscountTypeFromStr(std::string_view name) {
    const auto* found = std::ranges::find(discounts, name, &DiscountNames::name);
    // The distance from the table's start is the type: "save_percent" stands at 2, which is
    // SODT_SAVE_PERCENT. An unknown name gives SODT_NONE.
    return found == std::end(discounts) ? SODT_NONE : static_cast<eSOfferDiscountType>(found - discounts);
}

// The type is used as an index without a check, so it must be one of the enum's values.
std::string SOffersManager::getStrFromDiscountType(eSOfferDiscountType type) { return std::string(discounts[type].name); }
std::string SOffersManager::getDiscountStrForDiscountType(eSOfferDiscountType type) { return std::string(discounts[type].textKey); }
