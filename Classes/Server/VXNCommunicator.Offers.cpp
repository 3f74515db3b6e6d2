// What the server sends unasked: offers, rewards, warnings.
#include "Classes/Server/VXNCommunicator.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Server/ServerOfferInfo.h"
#include "corvel/value/BJsonHelper.h"
#include "engine/core/Log.h"
#include "server-sdk/Manager.h"
#include "server-sdk/modules/Offer.h"
#include "server-sdk/modules/Reward.h"
#include "server-sdk/modules/Warning.h"

#include <rapidjson/document.h>

using VXN::Context::Offer;
using VXN::Context::Reward;
using VXN::Context::Warning;

namespace {

constexpr int setSpecialOfferState = 51;

} // namespace

void VXNCommunicator::listenToServerData() {
    auto& offers = manager_->FindModule<VXN::Modules::Offer>()->GetFactory();
    for (auto* given : {&offers.GetOnCreateDispatcher(), &offers.GetOnUpdateDispatcher()})
        given->Register([this](Offer* offer, bool) { tell(&ServerCommunicatorListener::onServerOfferAdd, parseServerOfferRawData(true, offer)); });
    offers.GetOnRemoveDispatcher().Register(
        [this](Offer* offer, bool) { tell(&ServerCommunicatorListener::onServerOfferDel, parseServerOfferRawData(false, offer)); });

    // One that has to wait is listed again with every answer.
    auto& rewards = manager_->FindModule<VXN::Modules::Reward>()->GetFactory();
    for (auto* given : {&rewards.GetOnCreateDispatcher(), &rewards.GetOnUpdateDispatcher()})
        given->Register([this](Reward* reward, bool) { onVXNRewardCreate(*reward); });

    manager_->FindModule<VXN::Modules::Warning>()->GetOnWarningDispatcher().Register([this](Warning* warning) {
        if (warning->GetCode() == Warning::UpdateAvailable) tell(&ServerCommunicatorListener::onReceivedWarning, SW_SOFT_UPDATE);
    });
}

// --- Offers

BValue::Map VXNCommunicator::parseBValueMapFromString(const std::string& text) {
    // Without recursion, however deep the server nests it; what is deeper than any offer is none.
    rapidjson::Document json;
    json.Parse<rapidjson::kParseIterativeFlag>(text.c_str());
    if (json.HasParseError() || !json.IsObject() || std::ranges::count(text, '{') + std::ranges::count(text, '[') > 500) return {};
    BValue value;
    BJsonHelper::parseBValueFromJsonValue(json, value);
    return value.isStringMap() ? value.getValueMap() : BValue::Map();
}

sServerOfferInfo VXNCommunicator::parseServerOfferRawData(bool added, const Offer* offer) {
    if (!offer) return {};
    sServerOfferInfo info = {
        .id = offer->GetCode(),
        .enabled = added,
        .startTime = static_cast<int>(offer->GetStartTimeStamp() / 1000),
        .endTime = static_cast<int>(offer->GetEndTimeStamp() / 1000),
        .identifier = offer->GetIdentifier(),
        .params = parseBValueMapFromString(offer->GetData()),
    };
    if (const BValue* type = valueOf(info.params, "reward_type", BValue::STRING); type && type->getString() == "energy") info.rewardType = SORT_ENERGY;
    if (const BValue* amount = valueOf(info.params, "reward_amount", BValue::INT)) info.rewardAmount = amount->getInt();
    if (const BValue* id = valueOf(info.params, "unique_id", BValue::INT)) info.id = id->getInt();
    return info;
}

std::vector<Offer*> VXNCommunicator::getActiveServerOffers() {
    std::vector<Offer*> offers;
    if (!manager_) return offers;
    for (const auto& [id, offer] : manager_->FindModule<VXN::Modules::Offer>()->GetFactory().GetObjects()) offers.push_back(offer.get());
    return offers;
}

// --- Rewards

void VXNCommunicator::onVXNRewardCreate(const Reward& reward) {
    if (reward.GetCode() != setSpecialOfferState || !isProgressCurrent() || !DlcGroupsManager::getInstance().isDLCGroupReady("DLC1")) return;
    if (!claimedRewards_.insert(reward.GetIdentifier()).second) return; // an answer that was on its way already
    BValue::Map state;
    dataHelper::VXNJsonToBValue(reward.GetData(), state);
    if (state.empty()) engine::log("Reward 'SET_SPECIAL_OFFER_STATE' received. But no data inside.");
    else SOffersManager::getInstance().restoreOffersStateFromCmd(state);
    claimRewardById(reward.GetIdentifier(), false);
}

bool VXNCommunicator::claimRewardById(const std::string& id, bool force) {
    if (!manager_) return false;
    const auto& rewards = manager_->FindModule<VXN::Modules::Reward>()->GetFactory().GetObjects();
    const auto reward = rewards.find(id);
    return reward != rewards.end() && (reward->second->Claim(force) || !force);
}
