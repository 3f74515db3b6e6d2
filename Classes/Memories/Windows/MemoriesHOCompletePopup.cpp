/*
 * Shows the result of a hidden-object round and hands out its rewards. Opening works out the
 * amounts from the current level and the pending result and keeps them in fields, which the claim
 * then animates. A claim starts the flights first and settles the result with the progress
 * afterwards; if shards fly, their callbacks close the popup, otherwise claim() does. After a
 * watched video a second popup of the same class replaces this one, computes the same amounts anew
 * and draws the sum with the video's shards.
 */
#include "Classes/Memories/Windows/MemoriesHOCompletePopup.h"

#include "Classes/Inventory/ResourceAnimator.h"
#include "Classes/Memories/Windows/LevelButton.h"
#include "Classes/Memories/Windows/MemoriesMapWindow.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/ui/Layout.h"

using namespace memoryWindows;
using enum eMetricType;

namespace {

// Asked for in onWidgetClickUp() and compared in the reward callbacks, so that videos started
// elsewhere don't touch this popup.
const std::string shardAd = "VIDEO_REWARD";

} // namespace

// Repeats the removal of onStartClosing(), for a popup that is destroyed without having been
// closed.
MemoriesHOCompletePopup::~MemoriesHOCompletePopup() { AdsManager::getInstance().delAdsManagerListener(this); }

bool MemoriesHOCompletePopup::isWinPopup() const { return ResultPopup::named(getID())->won; }

// --- What it shows

void MemoriesHOCompletePopup::onStartOpening(const BValue& params) {
    AdsManager::getInstance().addAdsManagerListener(this);
    report(isWinPopup() ? MEMORY_WIN_POPUP_SHOW : MEMORY_LOSE_POPUP_SHOW);
    // Last of all, for the opening lets the blackout in.
    if (params.at("use_blackout") == BValue(false)) after(*this, 0, [this] { setBlackoutVisible(false, 0); });

    // Without level info a default-made level stands in, so the amounts below can be read without
    // further null checks.
    const sMemoryLevelInfo* known = progress().getCurrentLevelInfo();
    const sMemoryLevelInfo level = known ? *known : sMemoryLevelInfo();
    // The amounts follow the pending result, while isWinPopup() follows the window's ID.
    const bool won = progress().getPendingHOResult() == HOR_WON;
    claimed_ = false;
    // Must be set before the first getRewardsNode(), which picks "rewards_max" or "rewards" by it.
    atMaxLevel_ = progress().isMaxLevel();
    shards_ = won ? level.winShards : level.loseShards;
    // At the highest level experience counts as 0, which also keeps the flight to the level button
    // from starting.
    experience_ = atMaxLevel_ ? 0 : won ? level.winXP : level.loseXP;
    bonusShards_ = progress().isLuckyItemTaken() ? level.bonusReward : 0;
    adShards_ = won ? level.adRewardWin : level.adRewardLose;

    show(getContent(), "rewards", !atMaxLevel_);
    show(getContent(), "rewards_max", atMaxLevel_);
    setNumber(getContent(), "rewards|lbl_xp", experience_);
    setNumber(getRewardsNode(), "lbl_shards", shards_);
    setNumber(getRewardsNode(), "lbl_bonus_shards", bonusShards_);
    // The popup that follows a video makes no second offer, so its bonus label isn't filled.
    if (!ResultPopup::named(getID())->afterAd) setNumber(getContent(), "bonus|lbl", adShards_);
}

void MemoriesHOCompletePopup::onStartClosing(const BValue&) { AdsManager::getInstance().delAdsManagerListener(this); }

engine::Node* MemoriesHOCompletePopup::getShardsAmountLabel() const { return NodeHelper::getChild("lbl_shards", getRewardsNode()); }
engine::Vec2 MemoriesHOCompletePopup::iconPosition(const char* name) const { return worldMiddleOf(NodeHelper::getChild(name, getRewardsNode())); }
void MemoriesHOCompletePopup::runLabelZoomAction() { playTrack(getShardsAmountLabel(), "zoom"); }

// Builds the zoom track just to measure it, without running it. Answers 0 if the label is missing,
// so a caller that waits this long goes on at once.
float MemoriesHOCompletePopup::getLabelZoomActionDuration() const {
    Node* label = getShardsAmountLabel();
    return label ? sessions::durationOf(sessions::views().createActionTrack(label, "zoom").get()) : 0;
}

void MemoriesHOCompletePopup::setBlackoutVisible(bool visible, float seconds) {
    if (!getBlackout()) return;
    // An earlier fade that still runs would go on changing the opacity against the new one.
    getBlackout()->stopAllActions();
    getBlackout()->runAction(engine::fadeTo(seconds, static_cast<uint8_t>(visible ? getBlackoutOpacity() : 0)));
}

// --- Claiming

void MemoriesHOCompletePopup::onWidgetClickUp(engine::Widget* widget) {
    // Once claimed, both buttons are dead: no second payout, and no video for a popup that is
    // about to go.
    if (claimed_) return;
    if (widget->getName() == "btn_claim") return claim();
    if (widget->getName() != "btn_watch_ad") return;
    report(isWinPopup() ? MEMORY_WIN_POPUP_WATCH_AD_CLICK : MEMORY_LOSE_POPUP_WATCH_AD_CLICK);
    AdsManager::getInstance().showAd(shardAd, eGivenResourceType::SHARDS);
}

void MemoriesHOCompletePopup::claim() {
    // Set before anything else, so that a further click during the flights ends in
    // onWidgetClickUp().
    claimed_ = true;
    report(isWinPopup() ? MEMORY_WIN_POPUP_CLAIM_REWARD : MEMORY_LOSE_POPUP_CLAIM_REWARD);
    // The flights use the amounts stored at opening, so settling the result below can't change
    // what is seen flying. If the pending result is neither won nor lost, nothing is settled.
    if (!runClaimAnimation()) closeThisWindow();
    if (progress().getPendingHOResult() == HOR_WON) progress().onWinMemoriesSession();
    else if (progress().getPendingHOResult() == HOR_LOST) progress().onLoseMemoriesSession();
}

bool MemoriesHOCompletePopup::runClaimAnimation() {
    using enum eGivenResourceType;
    ResourceAnimator* animator = hud() ? hud()->getResourceAnimator() : nullptr;
    // False makes claim() close the popup itself, as no flight will call back to do it.
    if (!animator || !getContent()) return false;
    const engine::Vec2 counter = hud()->getShardsBtnWorldPos();
    if (shards_ > 0) animator->runAnimation(this, true, SHARDS_LEVEL, shards_ == 1, getContent(), counter);
    if (bonusShards_ > 0) animator->runAnimation(this, true, SHARDS_LEVEL, bonusShards_ == 1, getBonusShardIconWorldPos(), counter, getShardIconWorldPosition());
    // The level button takes the place that this popup has in the two calls above. The flight
    // needs the open map window and some experience to show.
    if (const MemoriesMapWindow* map = MemoriesMapWindow::find(); map && experience_ > 0)
        animator->runAnimation(map->getLevelButton(), true, XP, experience_ == 1, getContent(), worldMiddleOf(map->getLevelButton()));
    // Only the round's own shards count here: with 0 of them the popup closes at once, even if a
    // bonus or experience flies.
    return shards_ > 0;
}

// --- The video

void MemoriesHOCompletePopup::onAdStartShow(const std::string& adID) { report(isWinPopup() ? WATCH_AD_WIN_POPUP : WATCH_AD_LOSE_POPUP, {{"ad_unit", adID}}); }

// Replaces this popup by its counterpart for after the video. The exchange sets the flag in the
// copy and answers the old value: from false it goes on with an ID for after the video, from true
// it returns, as the change has already been made.
void MemoriesHOCompletePopup::onAdReadyForReceived(const std::string& adID) {
    ResultPopup next = *ResultPopup::named(getID());
    if (adID != shardAd || std::exchange(next.afterAd, true)) return;
    const float usual = getCloseTime();
    // With a close time of 0 this popup vanishes at once instead of fading beneath its successor.
    // The usual time is put back right after the call.
    setCloseTime(0);
    openWndsSimultaneouslyWithCloseTogetherAction({getID()}, {{next.id(), BValue::Map{{"use_blackout", false}}}});
    setCloseTime(usual);
}

// Acts in the successor only. With 10 shards from the round and 5 from the video the label shows
// 15, while shards_ stays 10.
void MemoriesHOCompletePopup::onAdReceived(const std::string& adID) {
    if (adID != shardAd || !ResultPopup::named(getID())->afterAd) return;
    setNumber(getRewardsNode(), "lbl_shards", shards_ + adShards_);
    playTrack(getShardsAmountLabel(), "zoom_out");
}

// Accepts just the IDs that ResultPopup::named() knows, which is why its result is dereferenced
// above without a check.
const WindowClass<MemoriesHOCompletePopup> completePopupClass{[](const std::string& id) { return ResultPopup::named(id).has_value(); }};
