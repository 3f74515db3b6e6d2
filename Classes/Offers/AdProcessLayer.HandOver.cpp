#include "Classes/Offers/AdProcessLayer.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Inventory/ResourceAnimator.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "Classes/Offers/OffersPanel.h"
#include "Classes/Offers/StoreWindow.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

using namespace offerServices;
using namespace gui;
using engine::Node;
using enum eGivenResourceType;

namespace {

engine::RefPtr<engine::IntervalAction> easedAs(const std::string& type, float rate, engine::RefPtr<engine::IntervalAction> action) {
    return engine::eased({type == "in" ? engine::Ease::PowerIn : type == "inout" ? engine::Ease::PowerInOut : engine::Ease::PowerOut, rate}, std::move(action));
}

// The store's sand clock books the booster that it flies to the HUD.
bool isBoosterOnItsWay() {
    const auto* store = dynamic_cast<StoreWindow*>(windows().findWindow("WND_STORE"));
    return store && store->getOffersPanel() && store->getOffersPanel()->isSandClockBusy();
}

} // namespace

void AdProcessLayer::onAdReceivedBtnPressed() {
    if (process_ == Process::None || std::exchange(handingOver_, true)) return;
    setTouchable(popup(), "complete_btn", false);
    if (process_ == Process::PushReward) return onResAnimFinished(reward_); // the inventory has paid it
    if (reward_ == SHARDS) return runBigShardSequence();
    if (!runTokenAnimation()) runResFlyAnim();
}

bool AdProcessLayer::runTokenAnimation() {
    auto* token = NodeHelper::getChild<BSpineAnimation>("anim", tokenGroup());
    if (!token || !token->playTrack("action_1", SLM_ONCE)) return false;
    token->setVisible(true);
    token->setBSpineAnimationListener(this);
    playSpecSound(SSG_GUI, reward_ == HINTS || reward_ == BOOSTER ? "UI_HINT_AD_2" : "UI_HINT_AD_1");
    playTrack(tokenGroup()->getChildByName("0"), "stop");
    return true;
}

void AdProcessLayer::onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) {
    if (track == "action_1" && handingOver_) runResFlyAnim();
}

void AdProcessLayer::runResFlyAnim() {
    ResourceAnimator* animator = hud() ? hud()->getResourceAnimator() : nullptr;
    if (!animator || reward_ == NONE) return onResAnimFinished(reward_);

    const bool video = process_ == Process::Video, fromLetter = offer_ == SOI_ENERGY_BANK && windows().isWindowOpen("WND_ENERGY_BANK_CLAIM");
    Node* letter = fromLetter ? NodeHelper::getChild("letter|energy", windows().findWindow("WND_ENERGY_BANK_CLAIM")->findPart("letter")) : nullptr;
    if (video || letter) hideCompletePopUpAnim();
    const eGivenResourceType shown = reward_ == HINTS ? TOKEN : reward_ == BOOSTER ? TOKEN_BOOST : reward_;
    animator->runAnimation(this, true, shown, video, letter ? letter : popup(), {}, video ? nullptr : this);
}

void AdProcessLayer::hideCompletePopUpAnim() {
    for (Node* node : {getChildByName("back"), popup()})
        if (node) node->runAction(engine::fadeOut(fadeTime));
    if (hud()) hud()->resumeSession("AD_REWARD_WINDOWS");
}

void AdProcessLayer::bookReward() {
    if (!handingOver_ || std::exchange(booked_, true)) return;
    AdsManager& ads = AdsManager::getInstance();
    if (process_ == Process::Video && !(reward_ == BOOSTER && isBoosterOnItsWay())) ads.receiveAd(adID_);
    if (process_ == Process::ServerOffer) ads.receiveServerOfferReward(offer_);
    if (process_ == Process::PushReward) ads.setPushRewardAvailable(false);
    if (process_ == Process::AccountReward && !staticFlag("SWID_reward")) {
        inventory().addEnergy(accountReward, eEnergyOperationType::SWID_WELCOME_REWARD);
        setStaticFlag("SWID_reward", true);
        report(eMetricType::SWID_REWARD);
    }
}

// Also of a flight that was cut short, or never began.
void AdProcessLayer::onResAnimFinished(eGivenResourceType) {
    if (!handingOver_) return;
    bookReward();
    const bool video = process_ == Process::Video;
    const auto end = [this, video] {
        if (!std::exchange(handingOver_, false)) return;
        if (video) adID_.clear();
        process_ = Process::None;
        setVisible(false);
        onPopUpHandled();
    };
    if (video) return end();
    hideCompletePopUpAnim();
    after(*this, fadeTime, end);
}

// --- The big shard, whose appearance a tap cuts short

void AdProcessLayer::runBigShardSequence() {
    Node *stage = getChildByName("shards_animation"), *shard = NodeHelper::getChild("shard_icon", stage);
    if (!shard || !hud()) return onResAnimFinished(SHARDS);
    showOnly("shards_animation");
    centreIn(*shard, *stage);
    playSpecSound(SSG_GUI, "SHARD_APPEAR");
    after(*stage, playTrack(stage, "action"), [this] { moveShardToIcon(); });

    shardTouches_ = engine::TouchListener::create();
    shardTouches_->setSwallowing(true);
    shardTouches_->onBegan = [](engine::Touch&, engine::Event&) { return true; };
    shardTouches_->onEnded = [this, stage, shard](engine::Touch& touch, engine::Event&) {
        if (!shard->getBoundingBox().contains(stage->convertToNodeSpace(touch.location))) return;
        shardTouches_->setEnabled(false);
        stage->stopAllActions();
        stopSpecSound(SSG_GUI, "SHARD_APPEAR");
        playSpecSound(SSG_GUI, "SHARD_SKIP");
        after(*stage, playTrack(shard, "fade"), [this] { moveShardToIcon(); });
    };
    engine::Stage::get().events().add(shardTouches_, *shard);
}

void AdProcessLayer::moveShardToIcon() {
    engine::Stage::get().events().remove(std::exchange(shardTouches_, nullptr).get());
    if (!hud()) return onResAnimFinished(SHARDS);
    const sGameMainInfo& tuning = DataManager::getInstance().getGameMainInfo();
    if (Node* back = getChildByName("back")) back->runAction(engine::fadeOut(tuning.memShardBlackoutDuration));
    hud()->setMemCompletePopupBlackoutVisible(true, tuning.memShardBlackoutDuration);

    Node* shard = NodeHelper::getChild("shards_animation|shard_icon", this);
    const engine::Vec2 target = shard->getParent()->convertToNodeSpace(hud()->getBigShardFinalDestPosition());
    const auto way = engine::sequence(engine::delay(0.3), easedAs(tuning.memShardEaseTypeScaleIn, tuning.memShardEaseRateScaleIn, engine::scaleTo(1, 1.17f)),
                                      easedAs(tuning.memShardEaseTypeScaleOut, tuning.memShardEaseRateScaleOut,
                                              engine::spawn(engine::moveTo(1, target), engine::scaleTo(1, hud()->getMemCompletePopupScale() / 4))),
                                      engine::fadeOut(0.1), engine::call([this] { onResAnimFinished(SHARDS); }));
    shard->runAction(way);
    after(*this, std::max(0.0, way->getDuration() - hud()->getShardAmountLabelAnimationDuration()), [] {
        if (hud()) hud()->runShardAmountLabelAnimation();
    });
    playSpecSound(SSG_GUI, "SHARD_TO_REWARD");
}
