#include "Classes/Hud/Buttons/InfoBadge.h"

#include "Classes/Achievements/Collectibles/CollectibleInfo.h"
#include "Classes/Achievements/HiddenAchievement.h"
#include "Classes/Achievements/ListedAchievement.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/render/Sprite.h"

#include <algorithm>

namespace {

constexpr char takesTapsKey[] = "TAKES_TAPS";

BGDManager& badgeTracks() { return *BGameManager::getInstance()->getBGDManager(); }

} // namespace

InfoBadge::~InfoBadge() {
    if (IMainSessionGui* gui = GuiManager::getInstance().getMainGui()) gui->delMainGuiListener(this);
}

void InfoBadge::onNodeSetup() {
    for (const auto& child : getChildren()) {
        auto* badge = dynamic_cast<Widget*>(child.get());
        if (!badge) continue;
        badge->setClickCallback([this](Widget& clicked) { onBadgeClick(clicked); });
        badge->setEnabled(true);
        badge->setTouchEnabled(true);
        badge->setSwallowingTouches(false);
        badge->setNodeExtListener(this);
        badgeTracks().playActionTrack(badge, "set_hide");
    }
    if (const Widget* badge = getCollectibleBadge()) collectibleBadgeX_ = badge->getPositionX();
}

void InfoBadge::onEnter() {
    Layout::onEnter();
    if (IMainSessionGui* gui = GuiManager::getInstance().getMainGui()) gui->addMainGuiListener(this);
}

engine::Widget* InfoBadge::getSlotBadge(int slot) const { return dynamic_cast<Widget*>(getChildByName("ach_badge_" + std::to_string(slot + 1))); }

engine::Widget* InfoBadge::getCollectibleBadge() const { return dynamic_cast<Widget*>(getChildByName("collectible_badge")); }

void InfoBadge::setBadgesTouchEnabled(bool enabled) {
    for (const auto& child : getChildren())
        if (auto* badge = dynamic_cast<Widget*>(child.get())) badge->setTouchEnabled(enabled);
}

void InfoBadge::onBadgeClick(Widget& badge) {
    if (listener_ && badge.getOpacity() == 255) listener_->onBadgeClicked(&badge == getCollectibleBadge() ? eBadgeType::COLLECTIBLE : eBadgeType::ACHIEVEMENT);
}

// --- Showing

int InfoBadge::takeSlot(eBadgeType type) {
    const auto free = std::ranges::find(slots_, eBadgeType::NONE);
    if (free == slots_.end()) return -1;
    *free = type;
    return static_cast<int>(free - slots_.begin());
}

std::string InfoBadge::getAchievementBadgeIcon(const AchievementObject* achievement) {
    const auto frame = [](int number, std::array<const char*, 4> words) {
        return number >= 1 && number <= 4 ? "achievements/" + std::string(words[number - 1]) + ".png" : "";
    };
    if (auto* hidden = dynamic_cast<const HiddenAchievement*>(achievement)) return frame(hidden->getHiddenSubtype(), {"location", "mini_game", "choice", "memory_icon"});
    if (auto* listed = dynamic_cast<const ListedAchievement*>(achievement)) return frame(listed->getStageIconType(), {"bronze", "silver", "golden", "platinum"});
    return {};
}

void InfoBadge::showAchievementBadge(const AchievementObject* achievement) {
    Widget* badge = getSlotBadge(takeSlot(eBadgeType::ACHIEVEMENT));
    if (!badge) return;
    auto* icon = NodeHelper::getChild<engine::Sprite>("icon", badge);
    if (const std::string frame = getAchievementBadgeIcon(achievement); icon && !frame.empty()) icon->setSpriteFrame(frame);
    Node *listedLabel = badge->getChildByName("lbl_ach"), *hiddenLabel = badge->getChildByName("lbl_ach_2");
    if (listedLabel && hiddenLabel) {
        listedLabel->setVisible(dynamic_cast<const ListedAchievement*>(achievement));
        hiddenLabel->setVisible(!listedLabel->isVisible());
    }
    badge->setAnchorPoint({0, 0.5f});
    badge->setOpacity(0);
    showBadge(*badge);
}

void InfoBadge::showCollectibleBadge(const sCollectibleInfo* collectible) {
    Widget* badge = getCollectibleBadge();
    if (!badge || !collectible) return;
    // There is only one: a second collectible takes the place of the first.
    const Widget* place = std::exchange(collectibleShowing_, true) ? nullptr : getSlotBadge(takeSlot(eBadgeType::COLLECTIBLE));
    if (place) badge->setPosition(place->getPosition());
    updateCollectibleBadgePanelOffset();
    collectionID_ = collectible->collectionID;
    showBadge(*badge);

    Node* container = badge->getChildByName("container");
    if (!container) return;
    container->removeAllChildren();
    if (const auto picture = SceneHelper::createCollectibleUINode(*collectible, container, true))
        picture->setScale(BCommonHelper::getAdjustScaleToSizeProportionally(picture->getContentSize(), container->getContentSize(), false));
}

void InfoBadge::showBadge(Widget& badge) {
    // A tap that comes while it slides in was meant for what lies below.
    badge.setTouchEnabled(false);
    badge.setSwallowingTouches(true);
    badge.scheduleOnce(takesTapsKey, 0.5, [&badge](float) { badge.setTouchEnabled(true); });
    appearing_.insert(&badge);
    for (const char* track : {"show", "hide"}) badgeTracks().stopActionTrack(&badge, track);
    badgeTracks().playActionTrack(&badge, "show");
}

void InfoBadge::updateCollectibleBadgePanelOffset() {
    const GameDirector& director = GameDirector::getInstance();
    const int cutout = director.getCurrentOrientation() == DO_LANDSCAPE_RIGHT ? director.getCutoutSize() : 0;
    if (Widget* badge = getCollectibleBadge()) badge->setPositionX(collectibleBadgeX_ - static_cast<float>(cutout));
}

void InfoBadge::onDeviceOrientationChanged(bool) {
    if (collectibleShowing_) updateCollectibleBadgePanelOffset();
}

// --- Hiding

void InfoBadge::onNodeExtActionTrackCompleted(engine::NodeExt* node, const std::string& track) {
    if (track == "show" && appearing_.erase(node) && appearing_.empty()) hideCurrentlyShownBadges(eBadgeType::ACHIEVEMENT); // and so all
    if (track != "hide") return;
    if (listener_) listener_->onCurrentlyShownBadgeFinishHide();
    updateCollectibleBadgePanelOffset();
}

void InfoBadge::hideCurrentlyShownBadges(eBadgeType type) {
    if (type == eBadgeType::NONE) return;
    for (int slot = 0; slot < std::ssize(slots_); ++slot) {
        if (slots_[slot] != type) continue;
        slots_[slot] = eBadgeType::NONE;
        if (type == eBadgeType::ACHIEVEMENT) hideBadge(getSlotBadge(slot));
    }
    // It may have found no slot.
    if (type == eBadgeType::COLLECTIBLE && std::exchange(collectibleShowing_, false)) hideBadge(getCollectibleBadge());

    // Those that have only waited for these leave with them.
    const auto other = type == eBadgeType::ACHIEVEMENT ? eBadgeType::COLLECTIBLE : eBadgeType::ACHIEVEMENT;
    if (appearing_.empty() && (collectibleShowing_ || std::ranges::count(slots_, other))) hideCurrentlyShownBadges(other);
}

void InfoBadge::hideBadge(Widget* badge) {
    if (!badge) return;
    appearing_.erase(badge);
    badgeTracks().stopActionTrack(badge, "show");
    badgeTracks().playActionTrack(badge, "hide");
    badge->unschedule(takesTapsKey);
    badge->setTouchEnabled(false);
    badge->setSwallowingTouches(false);
    if (listener_) listener_->onCurrentlyShownBadgeStartHide();
}
