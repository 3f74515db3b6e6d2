#include "Classes/Achievements/Collectibles/CollectiblesWindow.h"

#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Gui/Widgets/SliderWithMoveLimiter.h"
#include "Classes/Gui/Widgets/VerticalContentReplacementScrollview.h"
#include "Classes/Gui/Views.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <cmath>

using engine::Node;
using engine::Touch;
using gui::after;
using gui::playTrack;

namespace {

constexpr float scrollSeconds = 1;
constexpr const char* switcherMoves = "switcher_moves";

double fade(Node* panel, const std::string& track) {
    if (!panel) return 0;
    for (const char* running : {"fade_in", "fade_out"}) sessions::views().stopActionTrack(panel, running);
    if (track == "fade_in") panel->setOpacity(0);
    return playTrack(panel, track);
}

bool isTouchInNodePoly(const Touch& touch, Node& node) {
    NModulePolygons* polygons = BGDHelper::getModulePolygons(&node, false);
    if (!polygons) return false;
    polygons->convertPercentToOriginalPolyMap(true);
    return polygons->isPointInPoly("POLY", node.convertToNodeSpace(touch.location));
}

} // namespace

// --- Tabs

void CollectiblesWindow::switchCollectionsTab(eSwitcherState tab) {
    tab == tab_ ? scrollToStartCollection() : switchCollections(tab, [this] { scrollToStartCollection(); });
}

void CollectiblesWindow::switchCollections(eSwitcherState tab, const std::function<void()>& then) {
    if (tab == tab_) return;
    lockMainGui(); // nothing else may change the list meanwhile
    list_->stopAutoScroll();
    savedInnerPosition_ = list_->getInnerContainerRealPosition();
    playSwitchAnimation(tab);
    after(*this, runTransitionTrack(packFirstPanel_, "fade_out"), [this, tab, then] {
        removePanelNodes(packFirstPanel_, packEndPanel_ - packFirstPanel_);
        tab_ = tab;
        CollectiblesManager::getInstance().sortCollections(packs_[tab_]);
        replacePackPanels();
        unlockMainGui();
        runTransitionTrack(packFirstPanel_, "fade_in");
        if (then) then();
    });
}

void CollectiblesWindow::playSwitchAnimation(eSwitcherState tab) {
    if (!switcher_) return;
    constexpr const char* fromAndTo[3][3] = {{"", "enable_mem_story", "move_story_to_exp"},
                                             {"enable_story", "", "enable_exploration"},
                                             {"move_exp_to_story", "enable_mem_exp", ""}};
    const char* track = explorationLayout_ ? fromAndTo[tab_][tab] : tab > tab_ ? "enable_exploration" : "enable_story";
    scheduleOnce(switcherMoves, playTrack(switcher_.get(), track), [](float) {});
}

double CollectiblesWindow::runTransitionTrack(int index, const std::string& track) {
    double longest = 0;
    for (; index < getPanelCount(); ++index) longest = std::max(longest, fade(panelNodes_[index].get(), track));
    return longest;
}

// --- The first header drops down, and closes up

void CollectiblesWindow::updateHeaderButtons() {
    for (const auto& [name, shown] : {std::pair("header|btn_open_ch", !firstPartOpen_), std::pair("header|btn_close_ch", firstPartOpen_)}) {
        auto* button = NodeHelper::getChild<engine::Widget>(name, firstHeader_.get());
        if (!button) continue;
        button->setVisible(shown);
        button->setTouchEnabled(shown && !trackTutorial_);
        button->setSwallowingTouches(false); // it is the header that acts
    }
}

void CollectiblesWindow::switchChapterOneScrollPart() {
    const auto header = std::find(panelNodes_.begin(), panelNodes_.end(), firstHeader_.get());
    if (!firstHeader_ || !switcher_ || header == panelNodes_.end()) return;
    lockMainGui();
    savedInnerPosition_ = list_->getInnerContainerRealPosition();
    packFirstPanel_ = static_cast<int>(header - panelNodes_.begin()) + 2;
    firstPartOpen_ = !firstPartOpen_;
    updateHeaderButtons();
    processDropDownAnim(firstPartOpen_ ? DD_MAKE_ROOM : DD_FADE_PART_OUT);
}

void CollectiblesWindow::processDropDownAnim(eDropDownAnimState step) {
    const int underHeader = packFirstPanel_ - 1;
    switch (step) {
    case DD_MAKE_ROOM:
        return after(*this, runTransitionTrack(underHeader, "fade_out"), [this] { processDropDownAnim(DD_INSERT_PART); });
    case DD_INSERT_PART:
        addUniqueNode(underHeader, switcher_.get());
        addPanelNodes(packFirstPanel_, getCurrentPackSize());
        updateInnerContainerPosition();
        for (int i = underHeader; i < getPanelCount(); ++i)
            if (panelNodes_[i]) panelNodes_[i]->setOpacity(0);
        return runDropDownTrack(underHeader, getPanelCount(), false);
    case DD_FADE_PART_OUT: {
        const auto unseen = std::find(panelNodes_.begin() + underHeader, panelNodes_.end(), nullptr);
        enableScroller(false);
        return runDropDownTrack(static_cast<int>(unseen - panelNodes_.begin()) - 1, underHeader - 1, true);
    }
    case DD_REMOVE_PART:
        removePanelNodes(underHeader, packEndPanel_ - underHeader);
        updateInnerContainerPosition();
        return after(*this, runTransitionTrack(underHeader, "fade_in"), [this] { processDropDownAnim(DD_END); });
    case DD_END:
        if (firstPartOpen_) switchToStartCollection();
        return unlockMainGui();
    }
}

// One panel after the other.
void CollectiblesWindow::runDropDownTrack(int index, int stop, bool closing) {
    if (index == stop || index < 0 || index >= getPanelCount()) {
        if (!closing) enableScroller(true);
        return processDropDownAnim(closing ? DD_REMOVE_PART : DD_END);
    }
    fade(panelNodes_[index].get(), closing ? "fade_out" : "fade_in");
    after(*this, getFloatValueFromWndParams("drop_down_delay"), [=, this] { runDropDownTrack(closing ? index - 1 : index + 1, stop, closing); });
}

void CollectiblesWindow::enableScroller(bool enabled) {
    playTrack(slider_.get(), enabled ? "fade_in" : "fade_out");
    slider_->setTouchEnabled(enabled && !trackTutorial_);
}

// --- Scrolling to a collection

void CollectiblesWindow::switchToStartCollection() {
    sCollectionInfo* start = CollectiblesManager::getInstance().getCollectionInfo(startCollectionID_);
    if (!start) return;
    for (const eSwitcherState tab : {TAB_STORY, TAB_EXPLORATION, TAB_MEMORIES})
        if (tab <= getLastTab() && std::ranges::count(packs_[tab], start) > 0) return switchCollectionsTab(tab);
    switchCollectionsTab(TAB_STORY);
}

void CollectiblesWindow::scrollToStartCollection() {
    const auto start = std::ranges::find(getCurrentPack(), std::exchange(startCollectionID_, {}), &sCollectionInfo::id);
    const float innerHeight = list_->getInnerContainerSize().height, count = static_cast<float>(getPanelCount());
    if (count == 0 || innerHeight <= 0) return;
    const float position = start == getCurrentPack().end() ? 0 : static_cast<float>(start - getCurrentPack().begin());
    const float inView = std::floor(list_->getContentSize().height * count / innerHeight);
    list_->scrollToPercentVertical(position < inView ? 0 : std::min((position + inView) / count, 1.0f) * 100, scrollSeconds, false);
}

void CollectiblesWindow::scrollToFirstUntrackedCollection() {
    const auto first = std::ranges::find(getCurrentPack(), COLLECTION_COLLECTING, &sCollectionInfo::state);
    if (first == getCurrentPack().end() || getPanelCount() == 0) return;
    list_->scrollToPercentVertical(static_cast<float>(first - getCurrentPack().begin()) / static_cast<float>(getPanelCount()) * 100, scrollSeconds, false);
}

// --- Touches on the first header and the switcher

void CollectiblesWindow::registerCustomTouchListeners() {
    for (Node* target : {firstHeader_.get(), switcher_.get()}) {
        if (!target) continue;
        const auto listener = engine::TouchListener::create();
        listener->setSwallowing(true);
        listener->onBegan = [this, target](Touch& touch, engine::Event&) { return onTouchBegan(touch, *target); };
        listener->onMoved = [this, target](Touch& touch, engine::Event&) { onTouchMoved(touch, *target); };
        listener->onEnded = listener->onCancelled = [this, target](Touch& touch, engine::Event&) { onTouchEnded(touch, *target); };
        engine::Stage::get().events().add(listener, *target);
    }
}

void CollectiblesWindow::deregisterCustomTouchListeners() {
    for (Node* target : {firstHeader_.get(), switcher_.get()})
        if (target) engine::Stage::get().events().removeAll(*target);
}

bool CollectiblesWindow::onTouchBegan(const Touch& touch, Node& target) {
    if (trackTutorial_ || getLockingAmount() > 0 || isScheduled(switcherMoves)) return false;
    swipeSwitching_ = false;
    return target.isVisibleWithAncestors() && list_->hitTest(touch.location) && isTouchInNodePoly(touch, target);
}

bool CollectiblesWindow::autoCompleteScrollIfNeeded() {
    const float beyond = list_->getHowMuchOutOfBoundaryVertical();
    if (list_->isOutOfBoundary() && beyond < getFloatValueFromWndParams("auto_scroll_cutoff_margin")) {
        savedInnerPosition_ = list_->getInnerContainerPosition() + engine::Vec2(0, beyond);
        updateInnerContainerPosition();
    }
    return !list_->isOutOfBoundary();
}

void CollectiblesWindow::onTouchMoved(const Touch& touch, Node& target) {
    constexpr float shortestSwipe = 0.05f; // of the screen's width
    const float swipe = touch.location.x - touch.start.x;
    if (!autoCompleteScrollIfNeeded() || switcher_ != &target || swipeSwitching_ || std::abs(swipe) <= shortestSwipe * sessions::screenSize().width) return;
    const auto tab = static_cast<eSwitcherState>(std::clamp<int>(swipe < 0 ? tab_ - 1 : tab_ + 1, TAB_STORY, getLastTab()));
    swipeSwitching_ = tab != tab_;
    switchCollections(tab);
}

void CollectiblesWindow::onTouchEnded(const Touch& touch, Node& target) {
    if (!autoCompleteScrollIfNeeded() || swipeSwitching_ || !target.isVisible() || !isTouchInNodePoly(touch, target)) return;
    if (firstHeader_ == &target) return switchChapterOneScrollPart();
    const float last = static_cast<float>(getLastTab()), share = target.convertToNodeSpace(touch.location).x / std::max(target.getContentSize().width, 1.0f);
    switchCollections(static_cast<eSwitcherState>(std::clamp(share * (last + 1), 0.0f, last)));
}
