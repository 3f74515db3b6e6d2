/*
 * Runs the window around the reels: it builds the bars, answers taps, takes payment for rerolls
 * and hands the chosen mode to the scene transition. On opening, a finished last session leads to
 * a new draw and a roll, while an unfinished one brings back the saved results at once.
 * isRolling_, isResultReady_ and isStarting_ are shared with the reel code and decide which taps
 * count. The window also lowers its z order while the store, the info window or the curtain has to
 * lie above it, and raises it again afterwards.
 */
#include "Classes/Memories/Windows/MemHOSlotMachineWindow.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/SceneTools/SceneCurtain.h"
#include "engine/core/Text.h"
#include "engine/scene/Stage.h"

using namespace memoryWindows;

namespace {

constexpr auto rerollOperation = eEnergyOperationType::PAY_FOR_SLOT_MACHINE_REROLL;

std::string getModeNameFromId(eHOMode mode) { return mode == HOM_MEM_PAIRS ? "PAIRS" : mode == HOM_MEM_SILHOUETTES ? "SILHOUETTES" : "WORDS"; }
// An empty or unknown name gives HO_MEM_WORDS, which openHOScene relies on when there is no mode
// bar.
std::string getModeNameFromMachineName(const std::string& name) { return name == "PAIRS" || name == "SILHOUETTES" ? "HO_MEM_" + name : "HO_MEM_WORDS"; }
std::string getStrNameForMetric(eSlotBarId bar, const std::string& name) { return (bar == SBI_MODIFIER ? "modifier-" : bar == SBI_MODE ? "mode-" : "") + name; }

} // namespace

MemHOSlotMachineWindow::MemHOSlotMachineWindow(const sWindowInfo& info) : BaseWindow(info) {
    if (hud()) hud()->addMainGuiListener(this);
}

MemHOSlotMachineWindow::~MemHOSlotMachineWindow() {
    if (hud()) hud()->delMainGuiListener(this);
}

// --- Names

std::string MemHOSlotMachineWindow::getSlotBarNameFromId(eSlotBarId id) { return id == SBI_ZONE ? "ZONE" : id == SBI_MODE ? "MODE" : id == SBI_MODIFIER ? "MODIFIER" : ""; }

// Null for a widget that is no bar, and for a bar that was left out of bars_ because it had
// nothing to show.
MemHOSlotMachineWindow::Bar* MemHOSlotMachineWindow::findBar(Name name) {
    for (auto& [id, bar] : bars_)
        if (getSlotBarNameFromId(id) == NodeHelper::idFromName(name)) return &bar;
    return nullptr;
}

std::vector<std::string> MemHOSlotMachineWindow::parseModifierName(Name name) { return engine::split(NodeHelper::idFromName(name), '_'); }

MemHOSlotMachineWindow::Modifiers MemHOSlotMachineWindow::getModifiers(Name name) {
    // The answer holds one element and is not empty, so isAvailable accepts "regular" whatever the
    // player has unlocked.
    if (name == "regular") return {HOGM_NONE};
    const std::vector<std::string> parts = parseModifierName(name);
    for (const Modifiers& unlocked : progress().getUnlockedModifiers())
        if (std::ranges::is_permutation(unlocked, parts, {}, DataManager::getModifierNameFromId)) return unlocked;
    return {};
}

bool MemHOSlotMachineWindow::isAvailable(eSlotBarId id, Name name) {
    if (id == SBI_ZONE) return memories().areTemplatesPurchased(MemoriesManager::parseZoneTemplate(name), false);
    if (id == SBI_MODIFIER) return !getModifiers(name).empty();
    return std::ranges::count(progress().getUnlockedModes(), NodeHelper::idFromName(name), getModeNameFromId) > 0;
}

// Answers a copy, so a change to it has to be written back to the profile, as storeResult does.
BValue::Map MemHOSlotMachineWindow::loadShared(Name key) { return membersOf(profile().getValueFromTag("MEMORIES", key, BValue::Null)); }

// --- Opening and closing

void MemHOSlotMachineWindow::onStartOpening(const BValue&) {
    playSpecSound(SSG_GUI, "SLOTS_MACHINE_START");
    simulator_.reinit(); // the player may have more to draw from than last time
    startButton_ = NodeHelper::getChild<engine::Widget>("btn_start", findPart("frame"));
    const bool needsRoll = MemoriesManager::isLastMemoriesHOSessionCompleted();
    // The mode comes first because buildBar measures the reel on it, and the other bars need those
    // bounds for their copies and their centre. isRolling_ is still false here, so each bar shows
    // a single picture.
    for (const eSlotBarId id : {SBI_MODE, SBI_MODIFIER, SBI_ZONE}) buildBar(id, needsRoll);

    isStarting_ = false;
    isRolling_ = needsRoll;
    isResultReady_ = !needsRoll;
    setButtonsEnabled(isResultReady_);
    if (needsRoll) {
        // The draw that buildBar made just fills the bar during the delay. The result that counts
        // is drawn and saved here, before anything moves, and isResultReady_ is already false so
        // that it does not count towards the streak.
        for (auto& [id, bar] : bars_) storeResult(bar);
        engine::Stage::get().setOverlay(nullptr);
        return after(*this, DataManager::getInstance().getSlotMachineParams().delayBeforeStart, [this] { startRollAnimation(SBI_NONE); });
    }
    for (const auto& [id, bar] : bars_) applyResult(bar);
    giveTutorialTime();
}

// A bar's widget, its inner node and its reel all have its name.
void MemHOSlotMachineWindow::buildBar(eSlotBarId id, bool needsRoll) {
    const std::string name = engine::lowerCase(getSlotBarNameFromId(id));
    auto* widget = NodeHelper::getChild<engine::Widget>(name, findPart("frame"));
    Node* reel = NodeHelper::getChild(name + "|" + name, widget);
    if (!reel) return;
    widget->setTouchEnabled(true);
    registerWidget(widget);
    if (id == SBI_MODE) std::tie(reelBottom_, reelTop_) = std::pair(reel->getBoundingBox().minY(), reel->getBoundingBox().maxY());

    Bar bar{.id = id, .spacing = DataManager::getInstance().getSingleSlotParams(id).distanceBetweenPics,
            .rerollButton = NodeHelper::getChild<engine::Widget>(name + "|btn_reroll", widget)};
    for (const auto& node : reel->getChildren()) {
        node->setVisible(false);
        if (isAvailable(id, node->getName())) bar.nodes.push_back(node.get());
    }
    // A bar without nodes stays out of bars_: it could neither be filled with copies nor have a
    // result drawn.
    if (bar.nodes.empty()) return;
    // Counted before the copies are added, so a bar with a single choice cannot be rerolled
    // however many nodes it rolls.
    bar.isRerollable = bar.nodes.size() > 1;
    readText(loadShared("SM_RESULT")[getSlotBarNameFromId(id)], bar.result);
    // A saved result may be none that the player has.
    if (needsRoll || !std::ranges::count(bar.nodes, bar.result, &Node::getName)) bar.result = drawResult(bar);
    bar.shown = bar.result;
    addDuplicateNodes(bar, *reel, getMinAmountOfNodesToRoll(bar));
    enableBlurOnSlot(bar, false);
    randomizeNodesPosition(bars_[id] = bar);
}

void MemHOSlotMachineWindow::onStartClosing(const BValue&) {
    isResultReady_ = isRolling_ = false;
    // Has to come before bars_ is cleared, as it finds the nodes through the bars.
    removeDuplicateNodes();
    bars_.clear();
    engine::Stage::get().setOverlay(nullptr);
}

// The transition to the round leaves the window under the curtain, and opening does not raise it,
// so its place is restored here.
void MemHOSlotMachineWindow::onFinishClosing() { setLocalZ(topZ); }

void MemHOSlotMachineWindow::applyResult(const Bar& bar) {
    if (bar.id == SBI_ZONE) memories().setCurrentZoneTemplate(MemoriesManager::parseZoneTemplate(bar.result));
    if (bar.id == SBI_MODIFIER) memories().setCurrentHoModifiers(getModifiers(bar.result));
}

void MemHOSlotMachineWindow::setButtonsEnabled(bool enabled) {
    for (const auto& [id, bar] : bars_)
        if (bar.rerollButton) bar.rerollButton->setEnabled(enabled && bar.isRerollable);
    if (startButton_) startButton_->setEnabled(enabled);
}

// For its hand to come to the start button first.
void MemHOSlotMachineWindow::giveTutorialTime() {
    if (tutorials().isTutorialCompleted(roundTutorial) || !startButton_) return;
    startButton_->setEnabled(false);
    // The zone may land before the other bars. The start button then stays disabled, and
    // finalizeSlotAnimation enables it after the last landing.
    after(*this, 1, [this] { startButton_->setEnabled(!isRolling_); });
    tutorials().notifyTutorial(TutorialsSystem::TN_SLOT_MACHINE);
}

// --- Taps

void MemHOSlotMachineWindow::onWidgetClickDown(engine::Widget* widget) {
    BaseWindow::onWidgetClickDown(widget);
    if (!isRolling_ && findBar(widget->getName())) playSpecSound(SSG_GUI, "GUI_TAP");
}

void MemHOSlotMachineWindow::onWidgetClickUp(engine::Widget* widget) {
    BaseWindow::onWidgetClickUp(widget);
    if (isStarting_) return; // a second finger may lie on a reroll
    if (widget == startButton_) {
        runTransitionToHO();
        if (isTutorialRunning(roundTutorial)) tutorials().onPlayerAction();
    } else if (Bar* owner = widget->getName() == "btn_reroll" ? findBar(widget->getParent()->getName()) : nullptr) {
        rerollSlot(*owner);
    } else if (const Bar* bar = findBar(widget->getName()); bar && !isRolling_) {
        openSlotInfoWindow(bar->id);
    }
}

void MemHOSlotMachineWindow::rerollSlot(Bar& bar) {
    // Paying comes first, so a refusal leaves the bar, its result and the buttons as they were.
    // The window steps back below the store until onWindowClosed raises it.
    if (!inventory().payForInteraction(rerollOperation)) return setLocalZ(underStoreZ);
    if (startButton_) startButton_->setEnabled(false);
    bar.rerollButton->setEnabled(false);
    ++bar.rerollAttempts;
    // Kept for the metric before storeResult overwrites the result. The attempt is counted before
    // that call too, as storeResult reports a reroll just when the count is above zero.
    bar.resultBeforeReroll = bar.result;
    storeResult(bar);
    startRollAnimation(bar.id);
}

void MemHOSlotMachineWindow::sendRerollMetric(const Bar& bar, Name result) {
    report(eMetricType::SLOT_MACHINE_REROLL, {{"amount", "-" + std::to_string(inventory().getEnergyConsumptionByType(rerollOperation))},
                                              {"slot_id", getStrNameForMetric(bar.id, result)},
                                              {"reroll_attempt", bar.rerollAttempts},
                                              {"slot_id_before", getStrNameForMetric(bar.id, bar.resultBeforeReroll)}});
}

void MemHOSlotMachineWindow::openSlotInfoWindow(eSlotBarId id) {
    setLocalZ(underInfoZ);
    windows().openMemoriesInfoWindow(id == SBI_MODE ? STE_MODES : id == SBI_MODIFIER ? STE_MODIFIERS : STE_ZONES, true);
}

// --- Into the round

void MemHOSlotMachineWindow::runTransitionToHO() {
    // Stays set until the next opening, so no further tap gets through while the scene changes.
    isStarting_ = true;
    setLocalZ(underCurtainZ);
    openHOScene();
}

void MemHOSlotMachineWindow::openHOScene() {
    windows().runMemMapToHOTransition(getModeNameFromMachineName(bars_.contains(SBI_MODE) ? NodeHelper::idFromName(bars_.at(SBI_MODE).result) : ""));
    stopSpecSound(SSG_HO_ITEMS, "HOS_SPARKLE");
}

void MemHOSlotMachineWindow::onSceneCurtainFadeOutBegin(Name curtainID) {
    // The curtain is held back just for this transition, and just while the map window has not
    // closed yet.
    if (curtainID != "OPEN_HO_MEMORIES" || windows().checkWindowState(mapWindow, WS_CLOSED)) return;
    if (auto* curtain = dynamic_cast<SceneCurtain*>(hud()->getSessionSceneCurtain())) curtain->setFadeOutDelayed();
}

// --- Other windows

void MemHOSlotMachineWindow::onWindowOpened(Name windowID) {
    if (windowID == storeWindow) setLocalZ(underStoreZ);
}

void MemHOSlotMachineWindow::onWindowClosed(Name windowID) {
    // Of the windows that a reroll without energy brings, one may hand over to the next.
    static const std::vector<std::string> forEnergy = {"WND_SPECIAL_OFFER", "WND_NO_ENERGY", storeWindow};
    // If the special offer closes while the window about missing energy is open, this is false and
    // the slot machine stays below. It rises when the last of the three has closed.
    const bool isEnergyOver = std::ranges::count(forEnergy, windowID) && std::ranges::all_of(forEnergy, [](Name id) { return windows().checkWindowState(id, WS_CLOSED); });
    if (isEnergyOver || windowID == infoWindow) setLocalZ(topZ);
}

const WindowClass<MemHOSlotMachineWindow> slotMachineClass{"MEM_HO_POPUP_SLOT_MACHINE"};
