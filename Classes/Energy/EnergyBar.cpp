/*
 * Keeps the energy number and the bar behind it in step, and handles the press effect and the mail
 * button. A direct set writes both at once; a gain or a loss goes through count, and the
 * animator's label updates then move the bar. onNodeSetup must run first, since the label, bar and
 * press effect are all reached through visual_.
 */
#include "Classes/Energy/EnergyBar.h"

#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/SceneTools/NodeCloner.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"
#include "engine/ui/LoadingBar.h"

namespace {

constexpr float pressedScale = 0.925f;
constexpr uint8_t pressedOpacity = 200;
constexpr double pressTime = 0.02;

} // namespace

void EnergyBar::onNodeSetup() {
    visual_ = getChildByName("visual");
    if (visual_) visualCopy_ = NodeCloner::create(visual_.get(), false);
    if (auto* mail = NodeHelper::getChild<engine::Widget>("btn_mail", this)) mail->setClickCallback([this](engine::Widget&) { onMailButtonPressed(); });
}

// --- The number

engine::Label* EnergyBar::label() const {
    return NodeHelper::getChild<engine::Label>("lbl_energy", visual_.get());
}

// The maximum is held at 1 or more so that the division can't be by zero. With 30 energy of 120
// the bar stands at 25 percent.
void EnergyBar::fill(int energy) {
    const int maximum = std::max(1, InventorySystem::getInstance().getMaxEnergyAmount());
    if (auto* bar = NodeHelper::getChild<engine::LoadingBar>("progress_bar", visual_.get()))
        bar->setPercent(100 * static_cast<float>(energy) / static_cast<float>(maximum));
}

void EnergyBar::setEnergy(int energy) {
    fill(energy);
    if (!label()) return;
    // A count still running would go on writing over the new number.
    stopCounting(label());
    label()->setString(std::to_string(energy));
}

void EnergyBar::setTimeForNextAction(float seconds) {
    if (seconds >= 0) nextCountTime_ = seconds;
}

// The preset time is taken out as it is read, so it serves one count and later ones use the
// default pace. Adding 10 for a total of 50 arrives here as from 40, difference 10.
void EnergyBar::count(int from, int difference) {
    if (!label()) return;
    if (const auto seconds = std::exchange(nextCountTime_, std::nullopt)) countPointsFromToForTime(label(), from, difference, *seconds);
    else countPointsFromTo(label(), from, difference);
}

// Base 40 with progress 5 fills the bar to 45.
std::string EnergyBar::onLabelUpdate(engine::Label*, int base, int progress) {
    fill(base + progress);
    return {};
}

void EnergyBar::runRestoreAnim() {
    if (engine::Node* icon = getChildByName("lightning_icon")) BGameManager::getInstance()->getBGDManager()->playActionTrack(icon, "restore");
}

// --- Touches

void EnergyBar::press(bool down) {
    // A repeated state is dropped because the move below is relative: two presses in a row would
    // push the node off its place.
    if (!visual_ || std::exchange(pressed_, down) == down) return;
    // It shrinks around its middle.
    const engine::Size size = visual_->getContentSize();
    // Half of the lost size, back again on release. A node 200 wide shrinks to 185 and moves by
    // 7.5.
    const float shift = (1 - pressedScale) / (down ? 2 : -2);
    visual_->runAction(engine::moveBy(pressTime, {size.width * shift, size.height * shift}));
    visual_->runAction(engine::scaleTo(pressTime, down ? pressedScale : 1));
    if (engine::Node* shown = visualCopy_ ? visualCopy_->getDisplayedSprite() : nullptr) shown->runAction(engine::fadeTo(pressTime, down ? pressedOpacity : 255));
}

// The lock may end while the player is in the memories, where the bar must stay untouchable.
void EnergyBar::onUnlocked() {
    if (!MemoriesManager::getInstance().isCurrentlyInMemories()) setTouchEnabled(true);
}

void EnergyBar::setMailButtonEnabled(bool enabled) {
    engine::Node* mail = getChildByName("btn_mail");
    if (!mail) return;
    // Enabling is only a request: the reward must be unlocked and the offer already shown to the
    // player.
    const bool shown = enabled && AdsManager::getInstance().getServerOfferState(SOI_ENERGY_BANK) == SOS_UNLOCKED &&
                       PlayerProfile::getInstance().getBoolFromTag("PLAYER", "EB_OFFER_SHOWN", false);
    mail->setVisible(shown);
    BGameManager::getInstance()->getBGDManager()->playActionTrack(mail, shown ? "show" : "hide");
}

void EnergyBar::onMailButtonPressed() {
    GuiManager::getInstance().addOpenWndAction("WND_ENERGY_BANK_CLAIM");
    setMailButtonEnabled(false);
}
