#include "Classes/Hud/Buttons/TimeBoostButton.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Hud/Buttons/StoreShortcut.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/HOMemories.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Offers/StoreWindow.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/actions/Changes.h"

namespace {

constexpr float boosterReloadTime = 5;
constexpr std::string_view boosterReloadTimer = "decrementReloadTime";

uint8_t boosterFillOpacity() { return static_cast<uint8_t>(DataManager::getInstance().getGameMainInfo().guiButtonTimeBoosterFillOpacity); }

} // namespace

TimeBoostButton::TimeBoostButton() : AudioProvider(AudioManager::getInstance()) { InventorySystem::getInstance().addInventorySystemListener(this); }

TimeBoostButton::~TimeBoostButton() {
    InventorySystem::getInstance().delInventorySystemListener(this);
    if (IMainSessionGui* gui = GuiManager::getInstance().getMainGui()) gui->delMainGuiListener(this);
}

void TimeBoostButton::onNodeSetup() {
    Node* visual = getChildByName("visual");
    if (!visual) return;
    visual->setCascadeOpacity(true);
    visual->setCascadeColor(true);
}

void TimeBoostButton::initTimeBoostButton() {
    if (IMainSessionGui* gui = GuiManager::getInstance().getMainGui()) gui->addMainGuiListener(this);
    visual_.attach(*this, "time_shine");
    badge_.attach(getChildByName("boost_count"));
    updateLabel();
    setEnabled(true);
    setTouchCallback([this](Widget&, engine::TouchPhase phase) { onTouch(phase); });
}

void TimeBoostButton::updateLabel() {
    stopCounting(badge_.getLabel());
    badge_.show(InventorySystem::getInstance().getTimeBoosters());
}

void TimeBoostButton::onInventorySystemAddTimeBooster(int change, int timeBoosters) {
    countPointsFromToForTime(badge_.getLabel(), timeBoosters - change, change, 0.5f);
}

// --- Presses

void TimeBoostButton::onTouch(engine::TouchPhase phase) {
    if (phase == engine::TouchPhase::Began) {
        pressAllowed_ = isEnableInteract();
        if (*pressAllowed_) playSpecSound(SSG_GUI, "GUI_TAP");
    }
    if (phase == engine::TouchPhase::Began || phase == engine::TouchPhase::Moved) return;

    if (!std::exchange(pressAllowed_, std::nullopt).value_or(false) || phase == engine::TouchPhase::Cancelled) return;
    if (StoreWindow* store = storeShortcut::findOpenStore()) store->scrollToBoosterOffers();
    else if (storeShortcut::isMenuOpen()) openStore();
    else useBooster();
}

// The look changes before the touch is told.
void TimeBoostButton::onPressStateChangedToPressed() {
    if (pressAllowed_.value_or(isEnableInteract())) visual_.tapAction();
}

void TimeBoostButton::openStore() {
    if (HOMemories* round = HOMemories::getCurrent()) round->pauseHOSession();
    storeShortcut::open("time_boosters", {});
}

void TimeBoostButton::useBooster() {
    const bool free = TutorialsSystem::getInstance().getRunningTutorialID() == "MEMORIES_HO_TIME_BOOST";
    if (!InventorySystem::getInstance().useTimeBooster(free)) return;
    BValue::Map params = MemoriesManager::getInstance().getDefaultMetricParams();
    params["amount"] = -1;
    MetricEventsManager::getInstance().reportEvent(eMetricType::MEMORY_HO_USE_TIME_BOOSTER, params);
}

// --- The reload

void TimeBoostButton::onInventorySystemTimeBoosterUsed(int) {
    playSpecSound(SSG_GUI, "TIME_BOOSTER");
    updateLabel();
    reloading_ = true;
    reloadTimeLeft_ = boosterReloadTime;
    setActive(false);
    visual_.setPartVisible("clip", true);
    visual_.showGauge();
    if (Node* fill = visual_.find("clip|fill_clip")) fill->setOpacity(boosterFillOpacity());
    decrementReloadTime(0);
    schedule(boosterReloadTimer, [this](float seconds) { decrementReloadTime(seconds); }, 0.03);
}

void TimeBoostButton::decrementReloadTime(float seconds) {
    reloadTimeLeft_ -= seconds;
    if (const auto fill = ButtonVisual::fillAt(reloadTimeLeft_ * 100 / boosterReloadTime)) visual_.setFillPercent(*fill);
    else reloadFinish();
}

void TimeBoostButton::reloadFinish() {
    reloading_ = false;
    unschedule(boosterReloadTimer);
    const sGameMainInfo& info = DataManager::getInstance().getGameMainInfo();
    const float seconds = visual_.shine(info.guiButtonHintActivationShowTime, info.guiButtonHintActivationFadeInTime, info.guiButtonHintActivationFadeOutTime);
    visual_.hideGauge(info.guiButtonHintActivationFadeInTime);
    Node* full = visual_.find("time_full");
    if (!full) return;
    full->setVisible(true);
    full->setOpacity(boosterFillOpacity());
    full->runAction(engine::fadeIn(seconds));
}
