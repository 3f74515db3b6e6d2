/*
 * Turns the ad SDK's callbacks into queued work for the game. Most reports are logged on arrival
 * and then handed to post, which passes them to the listeners later, while an ad impression
 * becomes a metric event and reaches no listener. Data that arrives by reference is converted or
 * copied before it is queued. Points are the exception to the queue, because their callback has to
 * return an answer.
 */
#include "Classes/Offers/AdSdkRelay.h"

#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "corvel/scenes/BScene.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

namespace {

// Divides by a million and keeps six decimals, so no micro is lost in the text: "12500" becomes
// "0.012500".
std::string inCurrencyUnits(const std::string& micros) {
    BValue text;
    text.initWithFormat("%.6f", engine::toDouble(micros) / 1'000'000);
    return text.getString();
}

// Cuts the placement id out of the credentials by plain text search, so the key must be written
// without spaces. Text without the key is returned whole. If nothing follows the id in the
// expected form, all the rest is returned.
std::string placementIn(const std::string& credentials) {
    constexpr std::string_view opening = R"("placementid":")", closing = R"(",")";
    const size_t found = credentials.find(opening);
    if (found == std::string::npos) return credentials;
    const std::string rest = credentials.substr(found + opening.size());
    return rest.substr(0, rest.find(closing));
}

// Maps a fact of the SDK to a parameter of the metric. A null convert means that the text is
// passed on as it is.
const struct {
    const char *fact, *parameter;
    std::string (*convert)(const std::string&) = nullptr;
} impressionFacts[] = {
    {"mediatedProvider", "ad_mediator"}, {"valueInMicros", "amount", inCurrencyUnits}, {"currencyCode", "currency"},
    {"precision", "ad_revenue_precision"}, {"adUnitId", "ad_unit_id"}, {"adSourceId", "ad_source_id"},
    {"credentials", "ad_placement", placementIn}, {"responseId", "transaction_id"},
};

} // namespace

BValue::Map AdSdkRelay::impressionMetric(const adsystem::StringMap& impression) {
    BValue::Map params;
    // A fact that the SDK did not give is left out, so the metric has no empty parameters.
    for (const auto& [fact, parameter, convert] : impressionFacts)
        if (const auto found = impression.find(fact); found != impression.end()) params[parameter] = convert ? convert(found->second) : found->second;
    return params;
}

void AdSdkRelay::OnVideoImpression(Provider, Text, Facts impression) {
    // The parameters are built now, while the impression's reference is valid, and the closure
    // carries its own copy.
    postbox_.post([params = impressionMetric(impression)] { MetricEventsManager::getInstance().reportEvent(eMetricType::RECEIVE_AD_IMPRESSION, params); });
}

// What the modules report that the game runs can be followed in the log.

void AdSdkRelay::OnVideoProviderInitialized(Provider provider, Facts) {
    engine::log("Advertisment:: OnVideoProviderInitialized(provider:%d).", provider);
    post(&Heard::OnVideoProviderInitialized, provider);
}

void AdSdkRelay::OnVideoLoad(Text unit, Facts) {
    engine::log("Advertisment:: OnVideoLoad().");
    post(&Heard::OnVideoLoad, unit);
}

void AdSdkRelay::OnVideoOpen(Text unit, Facts) {
    engine::log("Advertisment:: OnVideoOpen().");
    post(&Heard::OnVideoOpen, unit);
}

void AdSdkRelay::OnVideoReward(Text currency, int points, Text unit, Facts) {
    engine::log("Advertisment:: OnVideoReward(currency:%s, points:%d).", currency.c_str(), points);
    post(&Heard::OnVideoReward, currency, points, unit);
}

void AdSdkRelay::OnVideoClose(Text unit, Facts) {
    engine::log("Advertisment:: OnVideoClose().");
    post(&Heard::OnVideoClose, unit);
}

void AdSdkRelay::OnCommunicatorResponseReceived() {
    engine::log("Advertisment:: OnCommunicatorResponseReceived().");
    post(&Heard::onAdsCommunicatorResponseReceived);
}

// Queues the removal of the lock layer ahead of the event. The scene is looked up when the task
// runs, since another one may be current by then, and it may have no such layer.
void AdSdkRelay::postClose(void (Heard::*event)(Button), Button button) {
    postbox_.post([] {
        BScene* scene = SceneHelper::getCurrentScene();
        if (engine::Node* lock = scene ? scene->getChildByName("AdSysLockLayer") : nullptr) lock->removeFromParent();
    });
    post(event, button);
}

void AdSdkRelay::OnFriendsProgressReceived(int request, const std::map<std::string, adsystem::Bytes>& progress) {
    std::map<std::string, std::string> copies;
    // A player whose progress is empty still gets an entry, with an empty string.
    for (const auto& [player, bytes] : progress) copies[player].assign(bytes.begin(), bytes.end());
    post(&Heard::onAdsFriendsProgressReceived, request, copies);
}

bool AdSdkRelay::OnPointsReceived(Text name, int count, int type) {
    bool taken = false;
    // The listeners are asked directly because the SDK needs the result. Once one has taken the
    // points the others are not called, so the points are credited to one listener at most.
    listeners_.each([&](Heard& listener) { taken = taken || listener.onAdsPointsReceived(name, count, type); });
    return taken;
}
