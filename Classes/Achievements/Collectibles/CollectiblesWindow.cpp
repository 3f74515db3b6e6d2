#include "Classes/Achievements/Collectibles/CollectiblesWindow.h"

#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Gui/Widgets/SliderWithMoveLimiter.h"
#include "Classes/Gui/Widgets/VerticalContentReplacementScrollview.h"
#include "Classes/Hud/Windows/PauseWindow.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Gui/Views.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/TutorialGuiManagerProxy.h"
#include "Classes/Tutorials/TutorialsSystem.h"

#include <algorithm>

using engine::Node;
using gui::playTrack;
using sessions::profile;

namespace {

CollectiblesManager& collections() { return CollectiblesManager::getInstance(); }

void updateMark(Node* mark, bool due) {
    if (mark && (due || mark->isVisible())) playTrack(mark, due ? "show" : "hide");
}

} // namespace

// --- Content

bool CollectiblesWindow::wasInExploration() {
    return MemoriesManager::getInstance().isCurrentlyInMemories() && profile().getPreviousGamePart().find("EXPLORATION") != std::string::npos;
}

bool CollectiblesWindow::isExploring() { return collections().isExplorationModeOn() || wasInExploration(); }

bool CollectiblesWindow::isExprorationTabEnable() { return isExploring() && sessions::story().isPointReached("STORY_PACK_1@END"); }

void CollectiblesWindow::onSetupStartState() {
    BaseWindow::onSetupStartState();
    initContent();
}

void CollectiblesWindow::initContent() {
    if (list_) list_->setVisible(false);
    explorationLayout_ = isExprorationTabEnable();
    initCustomWidgets(getListName());
    if (!blankPanel_) initBlankPanel();
    initFade();
    initChapterCollectionsPacks();
    initScrollViewContent();
}

// The first pack of the story's order is the story's tab, and those after it are the exploration's.
void CollectiblesWindow::initChapterCollectionsPacks() {
    const DataManager& data = DataManager::getInstance();
    const std::string part = profile().getCurrentGamePart();
    const sGamePartInfo* story = data.getGamePartInfo(part == "MEMORIES" ? profile().getPreviousGamePart() : part);
    if (const auto packs = story ? CollectiblesManager::getUnlockedPacks(story->storyCollectionsPacksOrder) : std::vector<std::string>(); !packs.empty()) {
        packs_[TAB_STORY] = collections().getSortedCollections({packs.front()});
        packs_[TAB_EXPLORATION] = collections().getSortedCollections({packs.begin() + 1, packs.end()});
    }
    if (const sGamePartInfo* memories = data.getGamePartInfo("MEMORIES"))
        packs_[TAB_MEMORIES] = collections().getSortedCollections(CollectiblesManager::getUnlockedPacks(memories->memoriesCollectionsPacksOrder));
}

void CollectiblesWindow::initScrollViewContent() {
    if (!list_) return;
    list_->clearContent(false);
    panelNodes_.clear();
    packFirstPanel_ = packEndPanel_ = 0;
    savedInnerPosition_ = {};
    firstPartOpen_ = false;
    tab_ = explorationLayout_ ? TAB_EXPLORATION : TAB_STORY;
    firstHeader_ = list_->getChildByName("header_ch1");
    switcher_ = list_->getChildByName("switcher");
    Node* secondHeader = list_->getChildByName("header_ch2");
    for (Node* fixed : {firstHeader_.get(), secondHeader, switcher_.get()}) {
        if (!fixed) continue;
        fixed->setVisible(false); // until it is a panel
        fixed->setOpacity(255);
    }
    updateHeaderButtons();
    constexpr float atOnce = 100;
    if (engine::Action* track = switcher_ ? sessions::views().playActionTrack(switcher_.get(), explorationLayout_ ? "enable_exploration" : "enable_story") : nullptr)
        track->setTimeScale(atOnce);

    slider_->setOpacity(explorationLayout_ ? 0 : 255);
    if (explorationLayout_) {
        for (Node* header : {firstHeader_.get(), secondHeader}) addUniqueNode(getPanelCount(), header);
    } else {
        addUniqueNode(0, switcher_.get());
        packFirstPanel_ = getPanelCount();
        addPanelNodes(packFirstPanel_, getCurrentPackSize());
    }
    list_->jumpToTop();
}

// --- Opening and closing

void CollectiblesWindow::onStartOpening(const BValue& params) {
    if (params.at("run_track_tutorial").getBool()) {
        trackTutorial_ = true;
        TutorialsSystem::getInstance().runTutorial("COLLECTIBLES_TRACK");
    }
    if (const BValue& start = params.at("start_collection_id"); start.checkType(BValue::STRING)) startCollectionID_ = start.getString();
    MetricEventsManager::getInstance().reportEvent(eMetricType::COLLECTIBLES_OPEN);
    profile().setBoolToTag("PLAYER", "NEW_COLLECTIBLES_MENU", true);

    // The tutorial begins with the first tab, since there is nothing to track among the memories' collections.
    trackTutorial_ || explorationLayout_ != isExprorationTabEnable() ? initContent() : initChapterCollectionsPacks();
    // What is tracked already is now the first, but has no button to point at.
    if (trackTutorial_) collections().setCollectionTracked({});
    updateNotificationMarks();
    if (!list_) return;

    const bool isClosedUp = explorationLayout_ && !firstPartOpen_;
    if (!isClosedUp && packEndPanel_ - packFirstPanel_ != getCurrentPackSize()) replacePackPanels();
    list_->jumpToTop();
    tutorialTrackButton_ = nullptr; // the topmost, of those filled now
    list_->updateAllVisibleContent();
    list_->setTouchEnabled(!trackTutorial_);
    slider_->setTouchEnabled(!trackTutorial_ && !isClosedUp);
    updateHeaderButtons();

    if (isClosedUp && (trackTutorial_ || !startCollectionID_.empty())) switchChapterOneScrollPart();
    else if (!trackTutorial_) switchToStartCollection();
    if (trackTutorial_) scrollToFirstUntrackedCollection();
    registerCustomTouchListeners();
}

void CollectiblesWindow::onStartClosing(const BValue& params) {
    deregisterCustomTouchListeners();
    trackTutorial_ = false;
    RewardListWindow::onStartClosing(params);
}

void CollectiblesWindow::onFinishClosing() {
    collections().onCollectibleWndClosed();
    constexpr int keptRows = 3; // they are the first to be seen again
    std::erase_if(cachedCollectibles_, [](const auto& entry) { return entry.second.collectionIndex >= keptRows; });
}

void CollectiblesWindow::updateNotificationMarks() {
    const bool anyIsReady = collections().isThereAnyCollectionsReadyForClaim();
    updateMark(NodeHelper::getChild("header|notification", firstHeader_.get()), anyIsReady);

    constexpr std::pair<eSwitcherState, const char*> tabMarks[] = {
        {TAB_STORY, "switcher|notification_story"}, {TAB_MEMORIES, "switcher|notification_memories"}, {TAB_EXPLORATION, "switcher|notification_exploration"}};
    for (const auto& [tab, mark] : tabMarks)
        updateMark(NodeHelper::getChild(mark, switcher_.get()), std::ranges::count(packs_[tab], COLLECTION_READY_FOR_CLAIM, &sCollectionInfo::state) > 0);

    const BaseWindow* menu = anyIsReady ? nullptr : GuiManager::getInstance().findWindow("WND_PAUSE");
    if (menu) updateMark(NodeHelper::getChild("notification", menu->getRegisteredWidgetByName("btn_collectibles_light")), false);
}

// --- Buttons

void CollectiblesWindow::onWidgetClickDown(engine::Widget* widget) {
    BaseWindow::onWidgetClickDown(widget);
    const std::string& name = widget->getName();
    if (name == "btn_track" || name == "btn_collect" || name == "btn_open_ch" || name == "btn_close_ch") playSpecSound(SSG_GUI, "GUI_TAP");
}

void CollectiblesWindow::onWidgetClickUp(engine::Widget* widget) {
    BaseWindow::onWidgetClickUp(widget);
    if (widget->getName() == "btn_collect") onClaimBtnPressed(*widget);
    else if (widget->getName() == "btn_track") onTrackBtnPressed(*widget);
    // The lesson on tracking waits for its button.
    else if (widget->getName() == "btn_close" && TutorialsSystem::getInstance().getRunningTutorialID() != "COLLECTIBLES_TRACK") closeThisWindow();
}

engine::Vec2 CollectiblesWindow::getTrackBtnWorldPositionForTutorial() const {
    const Node* parent = trackTutorial_ && tutorialTrackButton_ ? tutorialTrackButton_->getParent() : nullptr;
    return parent ? parent->convertToWorldSpace(tutorialTrackButton_->getPosition()) : engine::Vec2();
}

void CollectiblesWindow::onTrackBtnPressed(engine::Widget& button) {
    if (const Node* panel = getPanelOf(&button)) collections().setCollectionTracked(panel->getName());
    TutorialGuiManagerProxy* tutorial = std::exchange(trackTutorial_, false) && getNotifier() ? getNotifier()->getGuiManagerProxy() : nullptr;
    if (tutorial) tutorial->onTrackBtnOnCollectiblesWndPresssed();
    openWndWithCloseWindowsTogetherAction({"WND_PAUSE", getID()}, "");
}

void CollectiblesWindow::onClaimBtnPressed(engine::Widget& button) {
    button.setTouchEnabled(false);
    const Node* panel = getPanelOf(&button);
    if (!panel || !claiming_.insert(panel->getName()).second) return;
    playTrack(button.getParent(), "energy_hide");
    runEnergyFlyAnim(&button, [this, id = panel->getName()] {
        claiming_.erase(id);
        collections().claimRewardForCollection(id);
        // By now another node may show it, or none.
        for (const auto& node : panelNodes_)
            if (node && node->getName() == id) runPanelClaimAnimation(*node);
        updateNotificationMarks();
        if (checkState(WS_OPENED)) return;
        if (sessions::hud()) sessions::hud()->updateNotificationMarks();
        if (auto* menu = dynamic_cast<PauseWindow*>(GuiManager::getInstance().findWindow("WND_PAUSE"))) menu->updateCollectiblesNotificationMark();
    });
}

void CollectiblesWindow::runPanelClaimAnimation(Node& panel) {
    Node *claimed = panel.getChildByName("back_claimed"), *collected = panel.getChildByName("back_collected");
    if (!claimed || !collected) return;
    playTrack(claimed, "show");
    playTrack(collected, "hide");
}

const WindowClass<CollectiblesWindow> collectiblesWindowClass{"WND_COLLECTIBLES"};
