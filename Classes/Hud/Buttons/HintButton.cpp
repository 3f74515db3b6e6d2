/*
 * Runs the hint button: it judges presses, follows the reload reported by the inventory and shows
 * the number of hints. onNodeSetup attaches the visual and the badge, and initHintButton then
 * registers the listeners and the touch callback. The reload goes from the start call through the
 * percent reports to hintReloadFinish, with reloading_ blocking presses meanwhile. A press is
 * judged when the finger comes down, and that answer is kept in pressAllowed_ until it lifts.
 */
#include "Classes/Hud/Buttons/HintButton.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Gui/SessionWidgetsActionsController.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"

HintButton::HintButton() : AudioProvider(AudioManager::getInstance()) {}

HintButton::~HintButton() {
    // Takes back what initHintButton registered, as neither source may go on calling a destroyed
    // button.
    InventorySystem::getInstance().delInventorySystemListener(this);
    if (IMainSessionGui* gui = GuiManager::getInstance().getMainGui()) gui->delMainGuiListener(this);
}

void HintButton::onNodeSetup() {
    visual_.attach(*this, "bulb_shine");
    badge_.attach(getChildByName("hint_count"));
    updateHintsCount(InventorySystem::getInstance().getHintsAmount());
}

void HintButton::initHintButton() {
    InventorySystem::getInstance().addInventorySystemListener(this);
    if (IMainSessionGui* gui = GuiManager::getInstance().getMainGui()) gui->addMainGuiListener(this);
    visual_.setPartVisible("bulb_full", true);
    setTouchCallback([this](Widget&, engine::TouchPhase phase) { onTouch(phase); });
    setEnabled(true);
    restingZ_ = getLocalZ();
}

// --- Presses

// Over the store and the map there is no scene to finish anything in.
bool HintButton::hasUnfinishedStoryActions() const {
    const GuiManager& gui = GuiManager::getInstance();
    return actionsController_ && actionsController_->checkNotFinishedStoryActions() && !gui.isWindowOpen("WND_STORE") && !gui.isWindowOpen("WND_MEMORIES_MAP");
}

bool HintButton::isEnableInteract() const { return !visual_.isShining() && !reloading_ && !frozen_ && !isLocked() && !hasUnfinishedStoryActions(); }

void HintButton::onTouch(engine::TouchPhase phase) {
    if (phase == engine::TouchPhase::Began) {
        pressAllowed_ = isEnableInteract();
        if (*pressAllowed_) playSpecSound(SSG_GUI, "GUI_TAP");
    }
    if (phase == engine::TouchPhase::Began || phase == engine::TouchPhase::Moved) return;

    // Emptied on release and on cancel alike, so that the next press is judged afresh.
    const bool allowed = std::exchange(pressAllowed_, std::nullopt).value_or(false);
    if (phase == engine::TouchPhase::Cancelled) return;
    // Comes before the check of the press, because unfinished actions are themselves a reason for
    // refusing it; the tap then goes to them instead of asking for a hint.
    if (hasUnfinishedStoryActions()) return actionsController_->processNotFinishedStoryActions();
    if (IMainSessionGui* gui = GuiManager::getInstance().getMainGui(); gui && allowed) gui->onHintButtonPressed();
}

// The look changes before the touch is told.
void HintButton::onPressStateChangedToPressed() {
    // Empty before the touch has begun, and then the button's state is asked directly; later the
    // stored answer counts.
    if (pressAllowed_.value_or(isEnableInteract())) visual_.tapAction();
}

void HintButton::onLocked() {
    // Takes back a press under way. With none, the value has to stay empty, or the next press
    // would look refused before it is judged.
    if (pressAllowed_) pressAllowed_ = false;
    visual_.untapAction();
}

// --- The reload

void HintButton::onInventorySystemHintReloadStart() {
    reloading_ = true;
    visual_.setPartVisible("bulb_full", false);
    // Where there is no gauge, "bulb" keeps the visibility it had.
    if (visual_.find("clip")) visual_.setPartVisible("bulb", true);
    visual_.showGauge();
}

void HintButton::onInventorySystemHintReloadRemainPercent(float percent) {
    if (const auto fill = ButtonVisual::fillAt(percent)) return visual_.setFillPercent(*fill);
    // Cleared before the finish, which reads it to decide about the full bulb and the gauge.
    reloading_ = false;
    hintReloadFinish();
}

void HintButton::hintReloadFinish() {
    const sGameMainInfo& info = DataManager::getInstance().getGameMainInfo();
    const float show = info.guiButtonHintActivationShowTime, fadeIn = info.guiButtonHintActivationFadeInTime;
    // Reads reloading_ when it runs, not when it is made, so a reload begun during the shine keeps
    // the full bulb hidden.
    const auto light = [this] { visual_.setPartVisible("bulb_full", !reloading_); };
    // The full bulb appears once the shine has held and starts to fade. Without a shine its
    // callbacks would never run, so the bulb is lit directly.
    if (visual_.getShine()) visual_.shine(show, fadeIn, info.guiButtonHintActivationFadeOutTime, [this, show] { animateBulbQuestionMark(show, 1.1f); }, light);
    else light();
    // Hints that fly in light the bulb too, maybe in the middle of a reload.
    if (!reloading_) visual_.hideGauge(fadeIn);
}

void HintButton::animateBulbQuestionMark(float show, float scale) {
    Node* mark = NodeHelper::getChild("question_mark", visual_.getShine());
    if (!mark) return;
    // The steps take 1 + 1 + 4.5 + 1.5 + 2 = 10 beats, which is just the show time: for 2 seconds,
    // 0.2, 0.2, 0.9, 0.3 and 0.4.
    const float beat = show / 10;
    mark->stopAllActions();
    mark->runAction(engine::sequence(engine::fadeIn(beat), engine::scaleTo(beat, scale), engine::delay(4.5f * beat), engine::scaleTo(1.5f * beat, 1),
                                     engine::fadeOut(2 * beat)));
}

// --- The count

void HintButton::updateHintsCount(int count) {
    // Stops a count still running, which could otherwise write over the number set here.
    stopCounting(badge_.getLabel());
    badge_.show(count);
}

// The second number is the amount after the gain: 3 added to make 12 counts up from 9 over half a
// second.
void HintButton::onInventorySystemAddHints(int added, int hints) { countPointsFromToForTime(badge_.getLabel(), hints - added, added, 0.5f); }

void HintButton::switchHintLabel(bool forceNormal) {
    // In the memories a sign takes the place of the count, unless the caller forces the normal
    // look.
    const bool free = MemoriesManager::getInstance().isCurrentlyInMemories() && !forceNormal;
    if (Node* count = getChildByName("hint_count")) count->setVisible(!free);
    if (Node* sign = getChildByName("hint_count_mem")) sign->setVisible(free);
}
