#include "Classes/Offers/SeasonOffersManager.h"

#include "Classes/Data/ValueFields.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/Story/StoryLine.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

#include <nlohmann/json.hpp>

using namespace offerServices;

namespace {

constexpr std::string_view seasonWindows[] = {"SOF_CHRISTMAS_PACK", "SOF_EASTER_PACK", "SOF_SUMMER_PACK", "SOF_VALENTINES_DAY",
                                              "SOF_HALLOWEEN_PACK", "SOF_BLACK_FRIDAY_PACK", "WND_SEASON_OFFER"};

bool isNow(const sSeasonOfferInfo::Timing& timing) { return timing.start < serverTime() && serverTime() < timing.end; }
bool isOn(const sSeasonOfferInfo& offer) { return std::ranges::any_of(offer.timings, isNow); }

} // namespace

SeasonOffersManagerListener::~SeasonOffersManagerListener() { SeasonOffersManager::getInstance().delListener(this); }

SeasonOffersManager& SeasonOffersManager::getInstance() {
    static SeasonOffersManager& manager = *new SeasonOffersManager;
    return manager;
}

void SeasonOffersManager::setServerOfferEnabled(bool enabled) {
    serverOfferEnabled_ = enabled;
    postbox_.post([this, enabled] {
        const sSeasonOfferInfo* offer = getActiveSeasonOffer();
        const std::string view = offer ? offer->popupViewID : "";
        if (std::exchange(announcedView_, view) == view) return; // the server may list its offers with every answer
        listeners_.each([&](SeasonOffersManagerListener& listener) { listener.onSeasonOfferStateChanged(enabled); });
    });
    engine::Stage::get().scheduler().schedule(this, "season_update_time", [this](float) { updateSeasonOffertime(); }, {.interval = 1});
}

void SeasonOffersManager::parseSeasonOffers(const BValue::Map& params, int64_t start, int64_t end) {
    if (const BValue* season = valueOf(params, "season", BValue::MAP)) {
        std::erase_if(offers_, [](const sSeasonOfferInfo& offer) { return offer.id == "season"; }); // the server has changed it
        offers_.push_back({"season", season->at("pu_id").getString(), {{start, end}}});
    }
    readValue(params, "point_to_activate", pointToActivate_);
    readValue(params, "active_holiday", activeHoliday_);
}

void SeasonOffersManager::parseSeasonEnergyModifiers(const nlohmann::json& modifiers) {
    if (!modifiers.is_object()) return;
    for (const auto& [packID, pack] : modifiers.items()) {
        const auto found = pack.find("energy_amount");
        const double energy = found != pack.end() && found->is_number() ? found->get<double>() : 0;
        if (energy >= 0 && energy <= largestReward) energyModifications_[packID] = static_cast<int>(energy);
        else engine::log("SeasonOffersManager: the energy of %s is out of range", packID.c_str());
    }
}

void SeasonOffersManager::checkSeasonOfferSystemEnabled() {
    if (systemEnabled_) return;
    systemEnabled_ = playerFlag("seasons_enabled") || (!pointToActivate_.empty() && StoryLine::getInstance().isPointReached(pointToActivate_));
    if (systemEnabled_) setPlayerFlag("seasons_enabled", true);
}

const sSeasonOfferInfo* SeasonOffersManager::getActiveSeasonOffer() const {
    if (!systemEnabled_ || !serverOfferEnabled_) return nullptr;
    const auto found = activeHoliday_.empty() ? std::ranges::find_if(offers_, isOn) : std::ranges::find(offers_, activeHoliday_, &sSeasonOfferInfo::id);
    return found == offers_.end() ? nullptr : &*found;
}

sSeasonOfferInfo::Timing SeasonOffersManager::getActiveTiming() const {
    const sSeasonOfferInfo* offer = getActiveSeasonOffer();
    if (!offer) return {};
    const auto found = std::ranges::find_if(offer->timings, isNow);
    return found == offer->timings.end() ? sSeasonOfferInfo::Timing() : *found;
}

int64_t SeasonOffersManager::getOfferEndTime() const { return std::min(getActiveTiming().end, endTime_); }
uint64_t SeasonOffersManager::getOfferLeftTime() const { return static_cast<uint64_t>(std::max<int64_t>(0, getOfferEndTime() - serverTime())); }

void SeasonOffersManager::updateSeasonOffertime() {
    const uint64_t left = getOfferLeftTime();
    const bool hasEnded = std::exchange(timeWasLeft_, left > 0) && left == 0;
    if (hasEnded) {
        announcedView_.clear();
        listeners_.each([](SeasonOffersManagerListener& listener) { listener.onSeasonOfferStateChanged(false); });
    }
    if (left > 0) listeners_.each([&](SeasonOffersManagerListener& listener) { listener.onSeasonOfferTimeChanged(left); });
}

void SeasonOffersManager::modifyEnergyBySeason(const std::string& packID, int& energy) const {
    if (getActiveSeasonOffer() && energyModifications_.contains(packID)) energy = energyModifications_.at(packID);
}

void SeasonOffersManager::preloadSeasonWindow() const {
    if (const sSeasonOfferInfo* offer = getActiveSeasonOffer()) ViewsLoader::getInstance().loadRequiredView(offer->popupViewID);
}

void SeasonOffersManager::unloadSeasonWindow() const {
    if (const sSeasonOfferInfo* offer = getActiveSeasonOffer()) ViewsLoader::getInstance().unloadRequiredView(offer->popupViewID);
}

bool SeasonOffersManager::checkIfSeasonWindow(const std::string& windowID) const { return std::ranges::count(seasonWindows, windowID) > 0; }
