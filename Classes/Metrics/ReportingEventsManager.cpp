/*
 * Turns a milestone into a text id and hands it to Adjust and Firebase by different routes: the
 * advertising system's events for the first, the controller that init creates for the second. The
 * configuration gives each provider its own token or name for an id. Call init before sending
 * anything, since sending does nothing without the controller. A milestone that the configuration
 * leaves out is still handed on, only without that token or name.
 */
#include "Classes/Metrics/ReportingEventsManager.h"

#include "Classes/Data/JsonFields.h"
#include "Classes/Offers/Advertisment.h"
#include "adsystem/Events.h"
#include "engine/core/Log.h"

#include <rapidjson/document.h>

namespace {

// Read in both directions: from the keys of the configuration to events, and from events to the
// ids that are sent. A text changed here no longer matches its entry in the configuration, and an
// event without a row gets an empty id.
constexpr std::pair<eExternalProviderEventType, std::string_view> milestoneIds[] = {
    {EPET_SHOP_VISIT, "Shop_Visit"},
    {EPET_ATT_PREPOPUP, "ATT_Prepopup"},
    {EPET_ATT_AUTHORIZATION, "ATTAuthorization"},
    {EPET_EPISODE_START, "episode_start"},
    {EPET_DIALOGUE_3_FIRST_END, "dialogue_3_first_end"},
    {EPET_DIALOGUE_4_FIRST_END, "dialogue_4_first_end"},
    {EPET_DIALOGUE_5_FIRST_END, "dialogue_5_first_end"},
    {EPET_DIALOGUE_6_FIRST_END, "dialogue_6_first_end"},
    {EPET_DIALOGUE_7_FIRST_END, "dialogue_7_first_end"},
    {EPET_DIALOGUE_8_FIRST_END, "dialogue_8_first_end"},
    {EPET_DIALOGUE_9_FIRST_END, "dialogue_9_first_end"},
    {EPET_METABASE_EVENT, "metabase_event"},
};

} // namespace

ReportingEventsManager& ReportingEventsManager::getInstance() {
    static ReportingEventsManager manager;
    return manager;
}

eExternalProviderEventType ReportingEventsManager::getExternalProviderEventTypeById(std::string_view id) {
    for (const auto& [event, known] : milestoneIds)
        if (known == id) return event;
    return EPET_NONE;
}

std::string ReportingEventsManager::getStringIdByExternalProviderEventType(eExternalProviderEventType event) {
    for (const auto& [known, id] : milestoneIds)
        if (known == event) return std::string(id);
    return {};
}

void ReportingEventsManager::init() {
    parseExternalProvidersEventSettings();
    // A second call reads the settings again but keeps the controller.
    if (!controller_) controller_ = std::make_unique<ExternalProvidersReportingController>();
}

void ReportingEventsManager::parseExternalProvidersEventSettings() {
    const rapidjson::Document config = readJsonFile("data/configs/external_providers_events_config.json");
    // The pairs point at the members themselves, so the loop fills both maps in place.
    for (const auto& [provider, names] : {std::pair("adjust", &adjustTokens_), std::pair("firebase", &firebaseNames_)}) {
        const rapidjson::Value* platforms = memberOf(config, provider);
        const rapidjson::Value* table = platforms ? memberOf(*platforms, "android") : nullptr;
        if (!table || !table->IsObject()) continue;
        for (const auto& entry : table->GetObject()) {
            const eExternalProviderEventType event = getExternalProviderEventTypeById(nameOf(entry));
            // Unknown ids and values that aren't text are skipped one by one, and the other
            // entries still load.
            if (event != EPET_NONE && entry.value.IsString()) (*names)[event] = BJsonHelper::getText(entry.value);
        }
    }
}

void ReportingEventsManager::sendExternalProvidersEvent(eExternalProviderEventType event, const std::string& value,
                                                        const std::vector<eExternalProviderType>& providers) {
    if (!controller_) return;
    for (const eExternalProviderType provider : providers) {
        if (provider == EPT_ADJUST) sendEventToAdjust(event, value);
        if (provider == EPT_FIREBASE) sendEventToFireBase(event, value);
    }
}

void ReportingEventsManager::sendEventToAdjust(eExternalProviderEventType event, const std::string& value) {
    const std::string id = getStringIdByExternalProviderEventType(event);
    adsystem::Events* events = Advertisment::getInstance().getEvents();
    if (id.empty() || !events) return;

    const auto adjust = static_cast<adsystem::EProviders>(EPT_ADJUST);
    const auto token = adjustTokens_.find(event);
    // Without a token only the id goes out and value is left behind; with one, value travels
    // paired with the token.
    if (token == adjustTokens_.end()) return events->SendEvent(id, adjust);
    events->SendEvent(adjust, id, {{token->second, value}}, {});
}

void ReportingEventsManager::sendEventToFireBase(eExternalProviderEventType event, const std::string& value) {
    const std::string id = getStringIdByExternalProviderEventType(event);
    const auto name = firebaseNames_.find(event);
    engine::log("ReportingEventsManager::sendExternalProvidersEvent %s", id.c_str());
    // A missing name goes on as empty text and doesn't hold the event back. The controller isn't
    // checked here because sendExternalProvidersEvent has already done so.
    controller_->sendEvent(EPT_FIREBASE, id, name == firebaseNames_.end() ? "" : name->second, value);
}
