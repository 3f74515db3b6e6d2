#include "Classes/Offers/AdProcessLayer.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/Inventory/ResourceAnimator.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "Classes/Resources/SessionCreators.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleGraphs.h"
#include "engine/actions/Changes.h"

using namespace offerServices;
using namespace gui;
using engine::Node;
using enum eGivenResourceType;

AdProcessLayer::AdProcessLayer() : ServerErrorViewer(9), AudioProvider(AudioManager::getInstance()) {
    AdsManager::getInstance().addAdsManagerListener(this);
    GameDirector::getInstance().addListener(this);
}

AdProcessLayer::~AdProcessLayer() {
    AdsManager::getInstance().delAdsManagerListener(this);
    GameDirector::getInstance().delErrorViewer(this);
    if (std::exchange(handingOver_, false) && hud() && hud()->getResourceAnimator()) hud()->getResourceAnimator()->stopAllRunningAnimations();
}

void AdProcessLayer::onNodeSetup() {
    onTap(popup(), "complete_btn", [this] { onAdReceivedBtnPressed(); });
    onTap(this, "fail_pop_up|confirm_btn", [this] { onVideoLost(); });
    setVisible(false);
    setStartingWindowsController(&windows());
    checkNotReceivedPopUps();
}

void AdProcessLayer::setVisible(bool visible) {
    BGDView::setVisible(visible);
    GameDirector::getInstance().delErrorViewer(this);
    KeyboardManager::getInstance().delHandlerFromChain(this);
    if (hud()) hud()->delGuiElementUniqueLock(MGE_BAR_INVENTORY, "AD_PROCESS_LAYER");
    if (!visible) return;
    if (hud()) hud()->addGuiElementUniqueLock(MGE_BAR_INVENTORY, "AD_PROCESS_LAYER"); // it takes touches over whatever lies on it
    GameDirector::getInstance().addErrorViewer(this);
    KeyboardManager::getInstance().addHandlerToChain(this);
}

void AdProcessLayer::showOnly(const std::string& name) {
    for (const char* part : {"back", "loading_bar", "fail_pop_up", "complete_pop_up", "big_shard_pop_up", "shards_animation"}) {
        Node* node = getChildByName(part);
        if (!node) continue;
        node->stopAllActions();
        if (node->getName() != "back") node->setVisible(node->getName() == name);
    }
    for (Node* faded : {getChildByName("back"), popup()})
        if (faded) faded->setOpacity(255);
    setVisible(true);
}

// --- Videos

void AdProcessLayer::onAdStartShow(const std::string& adID) {
    adID_ = adID;
    showOnly("loading_bar");
    playTrack(getChildByName("loading_bar"), "action");
}

void AdProcessLayer::onAdMissing(const std::string&) {
    if (process_ == Process::None) showFailPopUp();
}

void AdProcessLayer::onVideoLost() {
    if (process_ != Process::None) return;
    setVisible(false);
    adID_.clear();
    onServerOfferReadyForReceived(0);
}

void AdProcessLayer::onAdReadyForReceived(const std::string& adID) {
    if (profile().getLastViewedAdResourceType() == NONE) {
        AdsManager::getInstance().receiveAd(adID);
        return onVideoLost();
    }
    adID_ = adID;
    pushStartingWindowToQueue(SWT_AD_REWARD);
    if (process_ != Process::None) return;
    setVisible(false); // or a window that goes first would open beneath
    windows().handleNextWindow(); // also over the phone, where the video may have begun
}

void AdProcessLayer::onAdMngReset() {
    process_ = Process::None;
    handingOver_ = false;
    releaseHandledStartingWindows();
    // The server has counted it already.
    if (!adID_.empty()) AdsManager::getInstance().receiveAd(std::exchange(adID_, {}));
    setVisible(false);
    if (hud()) hud()->resumeSession("AD_REWARD_WINDOWS");
    // A bonus may be announced while the progress still loads. It is told of in the room that follows.
    if (AdsManager::getInstance().isPushRewardAvailable()) pushStartingWindowToQueue(SWT_AD_REWARD, {{"push_reward", true}});
}

// --- Waiting for their turn

void AdProcessLayer::onServerOfferReadyForReceived(float delay) {
    if (process_ != Process::None || !adID_.empty()) return;
    if (delay > 0) return after(*this, delay, [this] { onServerOfferReadyForReceived(0); });
    checkNotReceivedPopUps();
    if (areThereStartingWindowsForHandle()) requestNextStartingWindowHandling();
}

void AdProcessLayer::checkNotReceivedPopUps() {
    const AdsManager& ads = AdsManager::getInstance();
    if (const int offer = ads.getNotReceivedServerOfferReward()) pushStartingWindowToQueue(SWT_AD_REWARD, {{"server_offer", offer}});
    if (const int offer = ads.getNotReceivedDeepLinkOfferReward(); offer != -1) pushStartingWindowToQueue(SWT_AD_REWARD, {{"server_offer", offer}});
    if (ads.isPushRewardAvailable()) pushStartingWindowToQueue(SWT_AD_REWARD, {{"push_reward", true}});
    if (server().isSablewrightIDInited() && !staticFlag("SWID_reward")) pushStartingWindowToQueue(SWT_ACCOUNT_REWARD);
}

void AdProcessLayer::onPopUpHandled() {
    releaseHandledStartingWindows();
    checkNotReceivedPopUps();
    if (!adID_.empty() && areThereStartingWindowsForHandle()) windows().handleNextWindow();
    else requestNextStartingWindowHandling();
}

// --- The popups

// One at a time. The reward of a video comes wherever that was watched, even in the phone or a memory's round. And a text stands still
// under the windows that lead to gifts.
bool AdProcessLayer::mayShowStartingWindow(const sStartingWindowShowData& due) const {
    const bool isVideo = due.type == SWT_AD_REWARD && due.params.empty();
    return process_ == Process::None && (isVideo || !windows().getOpennedWindows().empty() || mayInterrupt());
}

void AdProcessLayer::handleStartingWindowShowInternal(const StartingWindow& entry) {
    offer_ = SOI_NONE;
    if (entry->type == SWT_ACCOUNT_REWARD) {
        openPopUp(Process::AccountReward, ENERGY, {"text_lbl_2"});
        showEnergy(accountReward);
    } else if (const auto offer = entry->params.find("server_offer"); offer != entry->params.end()) {
        showCompletePopUpForServerOffer(static_cast<eServerOfferId>(offer->second.getInt()));
    } else if (entry->params.contains("push_reward")) {
        if (hud()) hud()->pauseSession("AD_REWARD_WINDOWS");
        openPopUp(Process::PushReward, ENERGY, {"text_lbl_push_1", "text_lbl_push_2"});
        showEnergy(inventory().getPushReward());
    } else {
        showCompletePopUpForAd();
    }
}

void AdProcessLayer::openPopUp(Process process, eGivenResourceType reward, std::initializer_list<const char*> parts) {
    process_ = process;
    reward_ = reward;
    booked_ = false;
    showOnly("complete_pop_up");
    if (!popup()) return;
    for (const auto& child : popup()->getChildren()) child->setVisible(child->getName() == "complete_btn");
    for (const char* part : parts) show(popup(), part);
    setTouchable(popup(), "complete_btn", true);

    NModuleGraphs* graphs = BGDHelper::getModuleGraphs(popup(), true);
    if (const sGraphInfo* start = graphs->getGraphInfo(offer_ == SOI_ENERGY_BANK ? "START_FLY_POINT_EB" : "START_FLY_POINT_DEF"))
        (graphs->getGraphsMap()["ENG_START_FLY_POINT"] = *start).name = "ENG_START_FLY_POINT";
}

// Icon and amount are centred together, and keep their gap.
void AdProcessLayer::showEnergy(int amount, const std::string& suffix) {
    Node *icon = NodeHelper::getChild("energy_icon" + suffix, popup()), *text = NodeHelper::getChild("text_lbl" + suffix, popup());
    if (!icon || !text) return;
    setText(popup(), text->getName(), filled(translated("TT_COMPLETE_AD_TEXT"), amount));
    const float shift = (popup()->getContentSize().width - icon->getBoundingBox().minX() - text->getBoundingBox().maxX()) / 2;
    for (Node* node : {icon, text}) {
        node->setVisible(true);
        node->setPositionX(node->getPositionX() + shift);
    }
}

Node* AdProcessLayer::tokenGroup() const {
    if (reward_ == TOKEN || reward_ == HINTS) return NodeHelper::getChild("hint_token_need_new", popup());
    return reward_ == TOKEN_BOOST || reward_ == BOOSTER ? NodeHelper::getChild("booster_token_need", popup()) : nullptr;
}

void AdProcessLayer::showCompletePopUpForAd() {
    openPopUp(Process::Video, profile().getLastViewedAdResourceType(), {});
    if (reward_ == ENERGY) {
        show(popup(), "text_lbl_2");
        showEnergy(inventory().getAdReward());
    } else if (reward_ == SHARDS) {
        for (const char* part : {"shard_icon", "text_lbl_count_shard", "text_lbl_shard", "text_lbl_shard_2"}) show(popup(), part);
        setNumber(popup(), "text_lbl_count_shard", MemoriesManager::getInstance().getShardAdCount());
        if (popup()) popup()->setOpacity(0);
        if (popup()) popup()->runAction(engine::fadeIn(fadeTime));
    } else if (Node* group = tokenGroup()) {
        group->setVisible(true);
        show(group, "ref", false);
        if (auto* token = NodeHelper::getChild<BSpineAnimation>("anim", group)) token->playTrack("idle_1");
        playTrack(group->getChildByName("0"), "shine");
    }
}

void AdProcessLayer::showCompletePopUpForServerOffer(eServerOfferId offer) {
    offer_ = offer;
    const bool bank = offer == SOI_ENERGY_BANK;
    const int amount = AdsManager::getInstance().getServerOfferRewardAmount(offer);
    openPopUp(Process::ServerOffer, amount > 0 ? ENERGY : NONE, {bank ? "text_lbl_2_eb" : "text_lbl_2"});
    if (amount > 0) showEnergy(amount, bank ? "_eb" : "");
}

const SessionView<AdProcessLayer> adProcessLayerView{ViewKey::RootName, "AD_PROCESS_LAYER"};
