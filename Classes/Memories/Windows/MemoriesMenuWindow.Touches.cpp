#include "Classes/Memories/Windows/MemoriesMenuWindow.h"

#include "Classes/Director/Scenes/LoadingScreen.h"
#include "Classes/Gui/Widgets/SliderWithMoveLimiter.h"
#include "Classes/Gui/Widgets/StatesReplacementButton.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Nodes/QVScrollView.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/SceneTools/SceneCurtainListener.h"

using namespace memoryWindows;
using engine::Node;
using engine::TouchPhase;

namespace {

const std::string infoButton = "bttn_i_memories", infoCatcher = "cr_info_button";
constexpr float longestTap = 50;
constexpr int loadingScreenZ = 1400;

// On whichever of a sign's two looks shows.
void playTap(Node* face, std::initializer_list<const char*> looks, bool pressed) {
    for (const char* name : looks) {
        Node* look = NodeHelper::getChild(name, face);
        if (!look || !look->isVisible()) continue;
        if (!pressed) stopTrack(look, "tap_in");
        playTrack(look, pressed ? "tap_in" : "tap_out");
        return;
    }
}

bool isHeld(const StatesReplacementButton* button) { return button && button->getCurrentState() == StatesReplacementButton::CLICKED; }

} // namespace

// --- What takes touches

void MemoriesMenuWindow::enableMemoryNodes(bool enabled) {
    if (playButton_) playButton_->setAnimationEnabled(enabled);
    if (!list_) return;
    for (const auto& memory : list_->getChildren())
        if (getMemoryNodeType(memory->getName()) == MT_AVAILABLE) setTouchable(memory.get(), enabled);
}

void MemoriesMenuWindow::enableMemoryInfoButtons(bool enabled) {
    infoButtonsDisabled_ = !enabled;
    if (!list_) return;
    for (const auto& memory : list_->getChildren()) {
        setTouchable(getCurrentMemoryActiveNode(memory.get(), infoButton), enabled);
        auto* catcher = dynamic_cast<QVCatcherNode*>(getCurrentMemoryActiveNode(memory.get(), infoCatcher));
        if (!catcher) continue;
        catcher->setIsTouchEnabled(enabled);
        catcher->setIsEnableAllGestures(enabled);
        catcher->setVisible(enabled);
    }
}

// Catchers aren't cut off at the edges of the list.
void MemoriesMenuWindow::setCatcherEnabled(bool allOff) {
    if (!list_) return;
    for (const auto& memory : list_->getChildren())
        if (auto* catcher = dynamic_cast<QVCatcherNode*>(getCurrentMemoryActiveNode(memory.get(), infoCatcher)))
            catcher->setIsTouchEnabled(!allOff && std::abs(list_->getInnerContainerPosition().x) < memory->getBoundingBox().maxX());
}

void MemoriesMenuWindow::setTouchEnabled(Node* memory, bool enabled) {
    enabled = enabled && !firstTutorialPending_;
    for (const sMemoriesActInfo& act : memories().getMemoryActs(memory->getName())) {
        const eMemActState state = getMemoryActState(memory->getName(), act.id);
        Node* node = actNodeOf(memory, act.id);
        setTouchable(node, enabled && state >= MAS_PLAYABLE);
        setTouchable(node, getActStringFromType(state) + "|btn_buy", enabled && isPreviousActPurchased(memory->getName(), act.id));
    }
}

void MemoriesMenuWindow::setScrollLocked(bool locked) {
    setTouchable(slider_, !locked);
    setTouchable(list_, !locked);
}

// --- Memories and acts

void MemoriesMenuWindow::beginTouch(const Widget& widget) {
    playSpecSound(SSG_GUI, "GUI_TAP");
    drag_ = {.began = true, .startX = widget.getTouchBeganPosition().x};
    hideInfo();
}

void MemoriesMenuWindow::playOnMemoryTapActionTrack(Node* memory, bool pressed) {
    playTap(getCurrentMemoryActiveNode(memory), {"pct_arrow_closed", "pct_arrow_opened"}, pressed);
}

void MemoriesMenuWindow::playOnActTapActionTrack(Node& act, bool pressed) { playTap(act.getChildByName("playable_act"), {"pct_play", "pct_replay"}, pressed); }

void MemoriesMenuWindow::onMemoryWidgetEvent(Widget& node, TouchPhase phase) {
    if (animationRunning_ || phase == TouchPhase::Moved) return;
    playOnMemoryTapActionTrack(&node, phase == TouchPhase::Began);
    if (phase == TouchPhase::Began) return beginTouch(node);
    if (phase == TouchPhase::Ended) switchOpenMemory(node);
    resetScrollMove();
}

void MemoriesMenuWindow::onActWidgetEvent(Widget& node, TouchPhase phase) {
    if (animationRunning_ || !openMemory_ || phase == TouchPhase::Moved) return;
    playOnActTapActionTrack(node, phase == TouchPhase::Began);
    if (phase == TouchPhase::Began) return beginTouch(node);
    const bool isTap = phase == TouchPhase::Ended && !drag_.movedList && drag_.startX - node.getTouchEndPosition().x <= longestTap;
    if (isTap && !takesNoActs_) startAct(openMemory_->getName(), NodeHelper::idFromName(node.getName()));
    resetScrollMove();
}

void MemoriesMenuWindow::startAct(Name memory, Name act) {
    takesNoActs_ = true;
    windows().putPhoneAway();
    if (hud()) hud()->runSceneCurtain({.curtainID = "OPEN_MEM_ACT", .fadeInTime = 0.3f, .holdTime = 0.6f, .fadeOutTime = 0.3f});
    after(*this, 0.4, [this, memory, act] {
        const engine::RefPtr<Node> alive(this);
        closeOverWindowsTogether("WND_PAUSE");
        closeOverWindowsTogether(getID()); // which is no longer among the open ones, so that this closes the rest
        takesNoActs_ = false;
        GameDirector::getInstance().closeCurrentScene(); // while what it saves still goes to the story
        memories().playMemoryAct(memory, act, false);
    });
}

// --- Buttons

std::string MemoriesMenuWindow::actSoldBy(const Widget& button) const {
    if (button.getName() != "btn_buy" || !openMemory_) return {};
    const std::string act = NodeHelper::idFromName(button.getParent()->getParent()->getName());
    return memories().isMemActPurchased(openMemory_->getName(), act) ? "" : act;
}

void MemoriesMenuWindow::onWidgetClickDown(Widget* widget) {
    if (animationRunning_) return;
    if (widget->getName() == infoButton || widget == playButton_ || !actSoldBy(*widget).empty()) playSpecSound(SSG_GUI, "GUI_TAP");
    if (widget->getName() != infoButton) hideInfo();
    else if (!isHeld(dynamic_cast<StatesReplacementButton*>(widget))) switchInfoButtonState(widget);
}

void MemoriesMenuWindow::onWidgetClickUp(Widget* widget) {
    if (animationRunning_) return;
    if (const std::string act = actSoldBy(*widget); !act.empty()) {
        if (!inventory().purchaseMemoryAct(openMemory_->getName(), act, false)) return;
        takesNoActs_ = true; // a second tap would begin it
        after(*this, 0.5, [this] { takesNoActs_ = false; });
        if (isTutorialRunning(actsTutorial)) tutorials().onPlayerAction();
    } else if (widget->getName() == infoButton) {
        Node* layer = widget->getParent()->getChildByName("pct_info_layer");
        const bool wasShown = layer == shownInfo_;
        hideInfo();
        if (layer && !wasShown) showInfo(*layer);
    } else if (widget == playButton_ && checkMemoriesDLC()) {
        openMap();
    }
}

void MemoriesMenuWindow::onWidgetClickCanceled(Widget* widget) {
    const bool isShown = shownInfo_ && shownInfo_->getParent() == widget->getParent();
    if (widget->getName() == infoButton && !isShown && isHeld(dynamic_cast<StatesReplacementButton*>(widget))) switchInfoButtonState(widget);
}

// --- What a memory is about

void MemoriesMenuWindow::switchInfoButtonState(Node* node) {
    auto* button = dynamic_cast<StatesReplacementButton*>(node);
    if (button) button->switchButtonState(isHeld(button) ? StatesReplacementButton::RELEASING : StatesReplacementButton::PRESSING);
}

void MemoriesMenuWindow::showInfo(Node& layer) {
    stopTrack(&layer, "hide");
    playTrack(shownInfo_ = &layer, "show");
}

void MemoriesMenuWindow::hideInfo() {
    Node* layer = std::exchange(shownInfo_, nullptr);
    if (!layer) return;
    if (auto* button = NodeHelper::getChild<StatesReplacementButton>(infoButton, layer->getParent()); isHeld(button)) switchInfoButtonState(button);
    stopTrack(layer, "show");
    playTrack(layer, "hide");
}

// Without a touch, wherever it is.
engine::Widget* MemoriesMenuWindow::infoButtonAt(QVCatcherNode& catcher, const engine::Touch* touch) const {
    if (touch && !(list_->isVisibleWithAncestors() && list_->hitTest(touch->location))) return nullptr;
    return NodeHelper::getChild<Widget>(infoButton, catcher.getParent());
}

void MemoriesMenuWindow::onQVCatcherNodeTouchBegan(QVCatcherNode* catcher, eQVCatcherType, engine::Touch* touch, engine::Event*) {
    if (Widget* button = infoButtonAt(*catcher, touch); button && isThisWindowOpened()) onWidgetClickDown(button);
}

void MemoriesMenuWindow::onQVCatcherNodeTouchEnded(QVCatcherNode* catcher, eQVCatcherType, engine::Touch* touch, engine::Event*) {
    if (Widget* button = infoButtonAt(*catcher, touch)) onWidgetClickUp(button);
}

void MemoriesMenuWindow::onQVCatcherNodeTouchCancelled(QVCatcherNode* catcher, eQVCatcherType, engine::Touch*, engine::Event*) {
    if (Widget* button = infoButtonAt(*catcher, nullptr)) onWidgetClickCanceled(button);
}

// --- To the map

bool MemoriesMenuWindow::checkMemoriesDLC() {
    const std::string pack = memories().getMemoryInfoByPriority(0).second.dlcPackId;
    if (DlcGroupsManager::getInstance().isDLCGroupReady(pack)) return true;
    const auto screen = engine::refCast<LoadingScreen>(ViewsLoader::getInstance().createGUIView("LOADING_SCREEN"));
    if (!screen) return true;

    loadingScreen_ = screen;
    screen->getDLCLoadViewer().addDlcLoadViewerListener(this);
    screen->setContentSize(getContentSize());
    gui::centreIn(*screen, *this);
    screen->removeAfterFinishLoad();
    if (hud()) hud()->switchGuiViewToCustomState({});
    addChild(screen, loadingScreenZ);
    createTouchLockOverlay();
    screen->getDLCLoadViewer().runWithDLCGroups({pack});
    return false;
}

void MemoriesMenuWindow::onDLCLoadViewDlcGroupsFinishloading() {
    LoadingScreen* screen = std::exchange(loadingScreen_, nullptr).get();
    if (!screen) return;
    screen->getDLCLoadViewer().delDlcLoadViewerListener(this);
    clearTouchLockOverlay();
    openMap(); // the HUD stays reduced: back in the menu's state it would call for the menu's lesson
}

void MemoriesMenuWindow::openMap() {
    windows().openMemoriesMap();
    stopSpecSound(SSG_HO_ITEMS, "HOS_SPARKLE");
}

// --- Tutorials

void MemoriesMenuWindow::onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState) {
    if (current != MGVS_MEMORIES_MENU || !tutorials().isTutorialEnabled() || isTutorialRunning()) return;
    if (!tutorials().isTutorialCompleted(menuTutorial) || tutorials().isTutorialCompleted(actsTutorial) || !inventory().isEnoughShardsForMemoryAct()) return;
    tutorials().runTutorial(actsTutorial);
    if (isTutorialRunning(actsTutorial)) lockMainGui();
}

void MemoriesMenuWindow::onTutorialStepStart(Name id, int step) {
    if (id == actsTutorial && step == 1 && playButton_) playButton_->setEnabled(false);
    if (id != menuTutorial || !list_) return;
    if (step == 2 || step == 3) enableMemoryNodes(false);
    if (playButton_ && (step == 2 || step == 4)) playButton_->setEnabled(step == 4);
    if (step != 2) return;
    enableMemoryInfoButtons(false);
    setScrollLocked(true);
    setTouchable(list_->getChildByName(memories().getMemoryInfoByPriority(0).first), true);
}

void MemoriesMenuWindow::onTutorialComplete(Name id) {
    if (id == menuTutorial) memories().addShownMemoryPopupID(MemoriesManager::getPopupNameFromType(MPT_Q));
}

void MemoriesMenuWindow::onTutorialRemoved(Name id) {
    if (id != menuTutorial && id != actsTutorial) return;
    if (playButton_) playButton_->setEnabled(true);
    if (id == actsTutorial) return unlockMainGui();
    firstTutorialPending_ = false;
    setScrollLocked(false);
    enableMemoryNodes(true);
    enableMemoryInfoButtons(checkState(WS_OPENED));
}
