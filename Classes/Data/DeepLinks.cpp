#include "Classes/Data/DataHelper.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Data/DataSurroundings.h"
#include "corvel/files/AppSettings.h"
#include "corvel/game/BCommonHelper.h"

#include <cctype>
#include <cstdio>

namespace {

// The longer ones first: "shop" is part of them.
constexpr std::string_view shopLinks[] = {"shop_offer", "shop_hint", "shop"};
constexpr std::string_view shopParameters[] = {"offer_id", "adj_t", "adj_campaign", "adj_adgroup"};

bool isHex(char c) { return std::isxdigit(static_cast<unsigned char>(c)); }
bool isPlain(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '-' || c == '.' || c == '_' || c == '~'; }

} // namespace

std::string DataManager::getZUQDeeplink(eZUQDeeplinkType type) const {
    const std::string* links[] = {nullptr, &mainInfo_.zuqEgiDownloadDeeplink, &mainInfo_.zuqEgiPlayRewardDeeplink, &mainInfo_.zuqEgiPlayNoRewardDeeplink,
                                  &mainInfo_.zuqEbDownloadRewardDeeplink, &mainInfo_.zuqEbClaimDeeplink};
    const bool known = type >= ZDT_EGI_DOWNLOAD && type <= ZDT_EB_CLAIM;
    return surroundings_->withPlayerID(known ? *links[type] : std::string());
}

std::string DataManager::getCrossPromoString(eCrossPromoType type) const {
    if (type == CPT_ENERGY_BANK) return mainInfo_.adjSettings.adjCreativeEb;
    return type == CPT_END_GAME_INVITATION ? mainInfo_.adjSettings.adjCreativeEgi : std::string();
}

void DataManager::setAdjustSettingsToDeeplink(std::string& link, eCrossPromoType type) const {
    const sAdjSettings& settings = mainInfo_.adjSettings;
    link = appSetting("attribution_link") + link;
    const std::pair<const char*, std::string> parameters[] = {{"&adj_t=", settings.adjToken}, {"&adj_campaign=", settings.adjCampaign},
                                                              {"&adj_adgroup=", settings.adjAdgroup}, {"&adj_creative=", getCrossPromoString(type)}};
    for (const auto& [name, value] : parameters) link += name + dataHelper::percentEncoded(value);
}

void DataManager::makeDeeplinkRedirectedToStore(std::string& link, eCrossPromoType type) const {
    const size_t scheme = link.find("://");
    if (scheme == std::string::npos) return;
    link.erase(0, scheme + 3);
    setAdjustSettingsToDeeplink(link, type);
}

BValue::Map DataManager::parseIngameDeeplink(const std::string& link) const {
    for (const std::string_view id : shopLinks) {
        const size_t found = link.find(id);
        if (found == std::string::npos) continue;
        BValue::Map result{{"link_id", id}};
        const size_t rest = found + id.size() + 1;
        if (rest >= link.size()) return result;
        for (const std::string& pair : BCommonHelper::getSplitStringsVecWithSeparator(link.substr(rest), "&")) {
            const size_t equals = pair.find('=');
            if (equals == std::string::npos) continue;
            // A path may come first: "shop_offer/?offer_id=12".
            const std::string_view key = std::string_view(pair).substr(0, equals);
            for (const std::string_view name : shopParameters)
                if (key.substr(key.find_last_of("/?") + 1) == name) result.try_emplace(std::string(name), pair.substr(equals + 1));
        }
        return result;
    }
    return {};
}

namespace dataHelper {

std::string percentEncoded(const std::string& text) {
    std::string encoded;
    for (size_t i = 0; i < text.size(); ++i) {
        const bool isEncoded = text[i] == '%' && i + 2 < text.size() && isHex(text[i + 1]) && isHex(text[i + 2]);
        if (isEncoded || isPlain(text[i])) {
            encoded += text[i];
            continue;
        }
        char code[4];
        std::snprintf(code, sizeof code, "%%%02X", static_cast<unsigned char>(text[i]));
        encoded += code;
    }
    return encoded;
}

std::string getElementFromDeeplink(const std::string& link, const std::string& name) {
    const size_t found = link.find(name + "=");
    if (found == std::string::npos) return {};
    const size_t start = found + name.size() + 1, end = link.find('&', start);
    if (end != std::string::npos) return link.substr(start, end - start);
    return name == "zuq_pid" ? link.substr(start) : std::string();
}

std::vector<std::string> parseDeeplink(const std::string& link) {
    const size_t slashes = link.find("//");
    const size_t start = slashes == std::string::npos ? 1 : slashes + 2;
    return BCommonHelper::getSplitStringsVecWithSeparator(start < link.size() ? link.substr(start) : std::string(), "/");
}

} // namespace dataHelper
