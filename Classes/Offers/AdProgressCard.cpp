#include "Classes/Offers/AdProgressCard.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

using namespace offerServices;
using namespace gui;
using engine::Node;
using enum eGivenResourceType;

namespace {

constexpr int fullGauge = 3;

} // namespace

void AdProgressCard::attach(Node& card) {
    card_ = &card;
    gauge_ = NodeHelper::getChild<BSpineAnimation>(isHint_ ? "lamp" : "sand_clock", &card);
    if (gauge_) gauge_->setBSpineAnimationListener(this);
    for (const char* part : {"full_boost", "full_boost_final", "full_boost_fly"}) show(card.getChildByName("ad_progress_screen"), part, false);
}

bool AdProgressCard::isAvailable() const { return isHint_ ? AdsManager::getInstance().isHintAdAvailable() : AdsManager::getInstance().isTimeBoosterAdAvailable(); }

int AdProgressCard::getWatchedAmount() const {
    return isHint_ ? AdsManager::getInstance().getWatchedHintAdsAmount() : AdsManager::getInstance().getWatchedTimeBoosterAdsAmount();
}

eGivenResourceType AdProgressCard::getNextReward() const {
    const int needed = isHint_ ? DataManager::getInstance().getGameMainInfo().adsAmountToReceiveHint : AdsManager::adsForTimeBooster;
    if (getWatchedAmount() < needed - 1) return isHint_ ? TOKEN : TOKEN_BOOST;
    return isHint_ ? HINTS : BOOSTER;
}

void AdProgressCard::update(bool animated) {
    if (!card_ || busy_) return;
    const int watched = std::clamp(getWatchedAmount(), 0, fullGauge);
    if (gauge_ && (animated || isAvailable())) gauge_->resumeAnimation();
    busy_ = gauge_ && animated && watched > 0 && card_->isVisibleWithAncestors() && gauge_->playTrack("action_" + std::to_string(watched), SLM_ONCE);
    if (busy_) return lock_.emplace().lockMainGui();

    // Only now: a card that is out of use may hold its gauge still.
    playTrack(card_.get(), isAvailable() ? "set_enabled" : "set_disabled");
    setEnabled(card_.get(), "btn_action", isAvailable());
    if (gauge_ && (watched < fullGauge || animated)) gauge_->playTrack("idle_" + std::to_string(watched % fullGauge + 1));
}

// The last track has let the reward go by now; if its skeleton has no such event, the reward leaves at the end.
void AdProgressCard::onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) {
    if (track == "action_3") return flyReward();
    if (track != "action_1" && track != "action_2") return;
    lock_.reset();
    busy_ = false;
    update(false);
}

void AdProgressCard::onBSpineAnimationTrackEvent(const std::string& track, engine::TrackEntry*, const std::string& name, const engine::SkeletonEvent*) {
    if (track == "action_3" && name == "lamp_off") flyReward();
}

// The card's own flies, above the store, and is back unseen for the next time.
void AdProgressCard::flyReward() {
    if (!busy_ || std::exchange(rewardFlies_, true)) return;
    Node* reward = NodeHelper::getChild(isHint_ ? "ad_progress_screen|hint_lamp" : "ad_progress_screen|full_boost_fly", card_.get());
    Node* sky = hud() ? windows().getWindow("WND_STORE")->getParent() : nullptr;
    if (!reward || !sky || !hud()->getHintBtnNode()) return onRewardLanded();

    const engine::WeakPtr<Node> screen = reward->getParent();
    const engine::Vec2 place = reward->getPosition(), scale(reward->getScaleX(), reward->getScaleY());
    const engine::Vec2 from = sky->convertToNodeSpace(reward->convertToWorldSpaceFromAnchor({}));
    const engine::Vec2 to = sky->convertToNodeSpace(isHint_ ? hud()->getHintBtnWorldPos() : hud()->getTimeBoosterCenterWorldPos());
    BCommonHelper::changeParentNode(reward, sky);
    reward->setLocalZ(hud()->getHintBtnNode()->getLocalZ() + 1);
    reward->setVisible(true);
    reward->setPosition(from);
    const auto flight = curvedFlight(1, from, to, isHint_ ? scaleLamp(*reward) : scaleBooster(*reward), 3);
    reward->runAction(engine::sequence(flight, engine::call([=, this] {
        if (!screen) return reward->removeFromParent(); // the store has gone meanwhile
        BCommonHelper::changeParentNode(reward, screen.get());
        reward->setVisible(false);
        reward->setPosition(place);
        reward->setScaleX(scale.x);
        reward->setScaleY(scale.y);
        onRewardLanded();
    })));
}

// Both set the scale to leave with, and answer the one to arrive with.
engine::Vec2 AdProgressCard::scaleLamp(Node& lamp) const {
    const bool wide = GuiManager::getUISkinAdaptive() == "LONG";
    lamp.setScale(wide ? 1.26f : 1);
    return wide ? engine::Vec2(0.8f, 0.8f) : engine::Vec2(0.585f, 0.585f);
}

// It ends as large as the card's "full_boost_final".
engine::Vec2 AdProgressCard::scaleBooster(Node& booster) const {
    const Node& panel = *card_->getParent();
    booster.setScaleX(booster.getScaleX() * panel.getScaleX());
    booster.setScaleY(booster.getScaleY() * panel.getScaleY());
    const Node* last = NodeHelper::getChild("ad_progress_screen|full_boost_final", card_.get());
    const engine::Size from = booster.getBoundingBox().size, to = last ? last->getBoundingBox().size : engine::Size();
    return from.width > 0 && from.height > 0 && last ? engine::Vec2(to.width / from.width * panel.getScaleX(), to.height / from.height * panel.getScaleY())
                                                     : engine::Vec2(0.75f, 0.75f);
}

void AdProgressCard::onRewardLanded() {
    if (hud() && isHint_) hud()->lightHintButton();
    if (hud() && !isHint_) hud()->lightTimeBoosterButton(false);
    AdsManager::getInstance().receiveAd(AdsManager::rewardedVideo);
    lock_.reset();
    busy_ = rewardFlies_ = false;
    update(false);
    if (isHint_) resetProgressScreen();
}

void AdProgressCard::resetProgressScreen() {
    setTouchable(card_.get(), "btn_action", false);
    after(*card_, playTrack(card_.get(), "reset_prog_screen"), [this] {
        setTouchable(card_.get(), "btn_action", true);
        AdsManager::getInstance().recheckHintsAdAvailability(true);
    });
}
