#include "Classes/Memories/Windows/MemoriesMapWindow.h"

#include "Classes/Audio/FadeSoundTo.h"
#include "Classes/Audio/MusicTriggersManager.h"
#include "Classes/Hud/Buttons/ShardsButton.h"
#include "Classes/Hud/Buttons/TicketButton.h"
#include "Classes/Hud/Buttons/TimeBoostButton.h"
#include "Classes/Hud/Windows/PauseWindow.h"
#include "Classes/Memories/Windows/KeyButton.h"
#include "Classes/Memories/Windows/LevelButton.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/SceneTools/SessionVisualModifier.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/view/BGDInfo.h"

using namespace memoryWindows;
using engine::Node;

namespace {

const std::string mapCurtain = "OPEN_MEM_MAP";

} // namespace

MemoriesMapWindow::MemoriesMapWindow(const sWindowInfo& info) : BaseWindow(info) {
    inventory().addInventorySystemListener(this);
    tutorials().addTutorialSystemListener(this);
    if (hud()) hud()->addMainGuiListener(this);
}

MemoriesMapWindow::~MemoriesMapWindow() {
    inventory().delInventorySystemListener(this);
    if (hud()) hud()->delMainGuiListener(this);
}

MemoriesMapWindow* MemoriesMapWindow::find() { return dynamic_cast<MemoriesMapWindow*>(windows().findWindow(mapWindow)); }

// --- Being built

Node* MemoriesMapWindow::part(std::string_view path) { return NodeHelper::getChild(path, this); }

engine::RefPtr<Node> MemoriesMapWindow::onCreateNodeHook(const Path&, sBGDNodeInfo& info, Name) {
    if (info.name == "btn_key") return engine::make<KeyButton>();
    if (info.name == "btn_level") return engine::make<LevelButton>();
    if (info.name == "btn_ticket") return engine::make<TicketButton>();
    if (info.name == "btn_shards") return engine::make<ShardsButton>();
    if (info.name == "btn_time_boost") return engine::make<TimeBoostButton>();
    return nullptr;
}

void MemoriesMapWindow::onSetupCompleted() {
    firstEntryPending_ = profile().getBoolFromTag("STATIC_VAR", "show_cloud_action", true);
    parseZones();
    setupUI();
    checkAvailableZones();
    for (const auto& [name, zone] : zones_)
        if (isZoneBought(name)) runUnlockZoneAnimation(name, false);
    if (!firstEntryPending_) playTrack(part("main_scene|clouds_back_anim"), "action_center");
}

void MemoriesMapWindow::setupUI() {
    const auto setting = [this](Name key) { return getFloatValueFromWndParams(key); };
    // Taken in first, as that would take their touches from them.
    checkAndRegisterWidgets(this);
    if ((keyButton_ = NodeHelper::getChild<KeyButton>("btn_key", this))) keyButton_->initKeyButton();
    if ((levelButton_ = NodeHelper::getChild<LevelButton>("btn_level", this)))
        levelButton_->initLevelButton(setting("max_level_anim_speed"), setting("min_level_anim_speed"), setting("level_anim_speed_decrease"),
                                      setting("level_anim_offset_angle"));
    // Counters of the map's own, beside the HUD's.
    if (auto* button = NodeHelper::getChild<TicketButton>("btn_ticket", this)) button->initTicketButton();
    if (auto* button = NodeHelper::getChild<ShardsButton>("btn_shards", this)) button->initShardsButton();
    if (auto* button = NodeHelper::getChild<TimeBoostButton>("btn_time_boost", this)) button->initTimeBoostButton();
    updatePlayButton();
    updateUnlockZoneBtnLabels();
    onDeviceOrientationChanged(false);
}

void MemoriesMapWindow::onDeviceOrientationChanged(bool delayed) {
    const GameDirector& director = GameDirector::getInstance();
    const eDeviceOrientation orientation = director.getCurrentOrientation();
    if (!keyButton_ || director.getCutoutSize() <= 0 || (orientation != DO_LANDSCAPE_LEFT && orientation != DO_LANDSCAPE_RIGHT)) return;
    const auto move = [this, offset = orientation == DO_LANDSCAPE_LEFT ? director.getCutoutSize() : 0] { keyButton_->setHorizontalOffset(static_cast<float>(offset)); };
    if (delayed) after(*this, 0.4, move);
    else move();
}

// --- Opening and closing

void MemoriesMapWindow::onStartOpening(const BValue&) {
    selectedZoneId_.clear();
    createVisualModifier();
    updateUnlockZoneButtons();
    centerMainScene();
    updateKeyBtnNotification();
    setUIVisible(!firstEntryPending_);
    if (!firstEntryPending_) {
        if (hud()) hud()->showAnimMemoriesMapUI(false);
        updatePlayButtons("");
    }
    if (!tutorials().isTutorialCompleted(roundTutorial)) return;
    show(this, "btn_action_ticket_tl", false);
    lockForTutorial(false);
}

// The store blurs the map as it blurs a scene.
void MemoriesMapWindow::createVisualModifier() {
    Node* substrate = hud() ? hud()->getSubstrate() : nullptr;
    if (visualModifier_ || !substrate) return;
    BCommonHelper::changeParentNode(this, substrate);
    const auto modifier = SessionVisualModifier::create(this);
    modifier->setAnchorPoint(getAnchorPoint());
    modifier->setContentSize(getContentSize());
    modifier->setPosition(getPosition());
    substrate->addChild(modifier, 1000);
    visualModifier_ = modifier;
}

void MemoriesMapWindow::onFinishOpening() {
    firstEnterActions();
    setupCloudsFloatingAnim();
    playMusicCollage("LOOP_MEM_MAP");
    cacheAmbient("HO_MENU_AMB");
    playAmbient("HO_MENU_AMB");
    setAmbientVolume(0);
    runAmbientAction(FadeSoundTo::create(getAmbientFadeInDuration(), getAmbientStartVolume(), FadeSoundTo::LINEAR).get());
    if (hud()) hud()->hideDelayedCurtain(mapCurtain);
}

void MemoriesMapWindow::onSceneCurtainFadeOutFinish(Name curtainID) {
    if (curtainID != mapCurtain || checkState(WS_CLOSED)) return;
    holdUI();
    after(*this, 0, [this] {
        tryRunTicketsOrHOTutorial();
        tryUnlockUI();
    });
    openHOResultPopup();
    checkSlotMachineWindow();
}

void MemoriesMapWindow::onStartClosing(const BValue&) {
    stopAllActions();
    stopAllCloudAnimations();
    releaseUI();
    if (Node* modifier = std::exchange(visualModifier_, nullptr).get()) modifier->removeFromParent();
    // A round that has been drawn is on its way, and brings its own music.
    if (memories().isCurrentlyInMemoriesHO() || !windows().checkWindowState(slotMachineWindow, WS_CLOSED)) {
        setAmbientVolume(getAmbientStartVolume());
        return runAmbientFadeStop(getAmbientFadeOutDuration());
    }
    stopMusicCollage();
    MusicTriggersManager::getInstance().runActiveTrigger();
    stopAmbient();
}

// --- Taps

void MemoriesMapWindow::onWidgetClickDown(engine::Widget* widget) {
    if (!clicksEnabled_) return;
    playSpecSound(SSG_GUI, "GUI_TAP");
    playTrack(widget, "tap");
}

void MemoriesMapWindow::onWidgetClickCanceled(engine::Widget* widget) {
    if (clicksEnabled_) playTrack(widget, "untap");
}

void MemoriesMapWindow::onWidgetClickUp(engine::Widget* widget) {
    if (!clicksEnabled_) return;
    const std::string name = widget->getName();
    if (name == "btn_action_ticket_tl" || name == "btn_action_ticket" || name == "btn_action_energy") openSlotMachineWindow(name);
    else if (name == "btn_back") onPressedBackBtn();
    else if (name == "btn_info") windows().openMemoriesInfoWindow(STE_NONE, false);
    else if (trySelectZone(name)) openZoneUnlockPopup();
    else if (name == "btn_close" || name == "btn_confirm") purchaseSelectedZone();
    else if (name == "btn_energy") openStore();
    playTrack(widget, "untap");
}

void MemoriesMapWindow::onKeyBtnAction() {
    if (mapState_ == ZOOMED_OUT) notifyZoneUnlockTutorialAction();
    zoomMap(mapState_ == ZOOMED_OUT ? ZOOMED_IN : ZOOMED_OUT);
}

void MemoriesMapWindow::onPressedBackBtn() {
    if (mapState_ == ZOOMED_IN) {
        selectedZoneId_.clear();
        return zoomMap(ZOOMED_OUT);
    }
    setCloseTime(0);
    // Inside an act every memory is locked in the menu, so there the way back ends at the pause menu itself.
    const BValue::Map withMenu{{"open_memories", true}, {"show_labels_near_buttons", false}};
    windows().saveWindowsForReopen({{"WND_PAUSE", memories().isCurrentlyInMemories() ? BValue::Map() : withMenu}});
    windows().closeMemoriesMap();
    if (isTutorialRunning(actsTutorial)) lockForTutorial(false);
}

// Behind a curtain the map is being entered or left already.
bool MemoriesMapWindow::handleBackButtonReleaseEvent() {
    if (!isWindowOpen(slotMachineWindow) && !(hud() && hud()->getSessionSceneCurtain())) onPressedBackBtn();
    return true;
}

void MemoriesMapWindow::openStore() {
    if (auto* pause = isWindowOpen("WND_PAUSE") ? windows().getWindowAs<PauseWindow>("WND_PAUSE") : nullptr) pause->hideMenuUI();
    openWindow(storeWindow, BValue::Map{{"metric_type", "OPEN"}});
    setButtonsVisible(false);
    createTouchLockOverlay();
}

// --- Other windows

void MemoriesMapWindow::onWindowStartOpen(Name windowID) {
    if (windowID != storeWindow) return;
    if (visualModifier_) visualModifier_->runDynamicBlurEffect();
    setUIVisible(false);
}

void MemoriesMapWindow::onWindowOpened(Name windowID) {
    if (windowID == storeWindow && visualModifier_) visualModifier_->stopDynamicBlurEffect();
    if (isLevelUpPopup(windowID)) levelUpPending_ = false;
}

void MemoriesMapWindow::onWindowStartClose(Name windowID) {
    if (windowID.starts_with("WND_MEMORIES_MAP_KEY_SCREEN")) purchaseSelectedZone();
    if (windowID != storeWindow) return;
    if (visualModifier_) visualModifier_->hideBlurEffect(0.3f);
    setUIVisible(true);
}

void MemoriesMapWindow::onWindowClosed(Name windowID) {
    if (windowID == infoWindow) return;
    if (windowID == slotMachineWindow) ticketsPaid_ = false;
    if (windowID == storeWindow) {
        clearTouchLockOverlay();
        setButtonsVisible(true);
    }
    if (isLevelUpPopup(windowID)) {
        updateKeyBtnNotification();
        holdUI();
    }
    if (isLevelUpPopup(windowID) || ResultPopup::named(windowID)) tryRunTicketsTutorial();
    tryRunZoneUnlockTutorial();
    tryUnlockUI();
}

void MemoriesMapWindow::onInventorySystemMemoriesLevelChanged(int level) {
    if (isResultPopupUp() && memories().isLevelRewardWaiting(level)) levelUpPending_ = true;
}

// --- Locks

void MemoriesMapWindow::holdUI() {
    if (getLockingAmount() == 0) lockMainGui();
}

void MemoriesMapWindow::releaseUI() {
    unlockMainGui();
    clicksEnabled_ = true;
}

void MemoriesMapWindow::tryUnlockUI() {
    if (!isTutorialRunning() && !levelUpPending_) releaseUI();
}

void MemoriesMapWindow::setMainGuiNodesLocked(bool locked) {
    for (const char* button : {"btn_action_energy", "btn_action_ticket", "btn_info", "btn_level", "btn_level_1", "btn_level_5", "btn_level_10"})
        setTouchable(this, button, !locked);
    if (!hud()) return;
    for (const eMainGuiElementID element :
         {MGE_BTN_SHARDS, MGE_BTN_TICKET, MGE_BTN_TIME_BOOST, MGE_BTN_HINT, MGE_BTN_ENERGY, MGE_BTN_HO_MEM_TIME_BOOST, MGE_BTN_SOFFER, MGE_BTN_BACK})
        locked ? hud()->lockGuiElement(element) : hud()->unlockGuiElement(element);
}

void MemoriesMapWindow::setZoomControlsLocked(bool locked) {
    setTouchable(keyButton_, !locked);
    if (hud()) locked ? hud()->lockGuiElement(MGE_BTN_BACK) : hud()->unlockGuiElement(MGE_BTN_BACK);
}

// --- Buttons

std::vector<std::string> MemoriesMapWindow::getUIGroup(eMemMapState state) {
    if (state == ZOOMED_IN) return {"btn_back", "btn_key"};
    return {"btn_info", "btn_key", "btn_level", "btn_time"};
}

void MemoriesMapWindow::setUIVisible(bool visible) {
    for (Name button : getUIGroup(ZOOMED_OUT)) show(this, button, visible);
    for (const char* button : {"btn_action_ticket", "btn_action_energy"}) show(this, button, false);
    if (visible) updatePlayButton();
    if (!firstEntryPending_ || !hud()) return;
    for (const eMainGuiElementID id : {MGE_BTN_HINT, MGE_BTN_ENERGY, MGE_BTN_SOFFER})
        if (Node* element = hud()->getGuiElement(id)) element->setOpacity(0);
}

void MemoriesMapWindow::setButtonsVisible(bool visible) {
    for (Name button : getUIGroup(mapState_)) show(this, button, visible);
}

void MemoriesMapWindow::updateUINodesVisibility(Name track) {
    for (Name button : getUIGroup(ZOOMED_OUT)) playTrack(part(button), track);
    playTrack(part("btn_back"), track);
}

// --- Tutorials

void MemoriesMapWindow::lockForTutorial(bool locked) {
    setMainGuiNodesLocked(locked);
    setTouchable(keyButton_, !locked);
}

// At once: its first step takes a moment to come.
void MemoriesMapWindow::onTutorialStart(Name id) {
    if (!checkState(WS_CLOSED) && (id == actsTutorial || id == roundTutorial || id == ticketsTutorial || id == zoneTutorial)) lockForTutorial(true);
}

void MemoriesMapWindow::onTutorialStepStart(Name id, int step) {
    if (checkState(WS_CLOSED)) return;
    after(*this, tutorials().getFadeActionTime(), [this] { releaseUI(); });
    if (id == roundTutorial) lockForTutorial(true);
    if (id == ticketsTutorial && step == 1) holdUI();
    if (id != zoneTutorial) return;
    if (step == 1 || step == 3) {
        setTouchable(keyButton_, step == 1);
        releaseUI();
    }
    if (step == 2 || step == 3) lockZoneButtonsForTutor(true);
}

void MemoriesMapWindow::onTutorialComplete(Name id) {
    if (id == zoneTutorial) {
        setZoomControlsLocked(false);
        lockZoneButtonsForTutor(false);
    }
    if (hud() && (id == ticketsTutorial || id == roundTutorial || id == infoTutorial)) hud()->unlockGuiElements();
    if (id == ticketsTutorial) lockForTutorial(false);
}

// One that ends between two steps would leave the HUD held.
void MemoriesMapWindow::onTutorialRemoved(Name id) {
    if (!checkState(WS_OPENED) || id == menuTutorial) return;
    after(*this, 0, [this] {
        tryRunZoneUnlockTutorial();
        tryUnlockUI();
    });
}

void MemoriesMapWindow::onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState) {
    if (current == MGVS_MEMORIES_MAP && checkState(WS_OPENED)) tryRunZoneUnlockTutorial();
}

const WindowClass<MemoriesMapWindow> memoriesMapClass{"WND_MEMORIES_MAP"};
