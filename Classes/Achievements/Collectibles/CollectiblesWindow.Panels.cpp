#include "Classes/Achievements/Collectibles/CollectiblesWindow.h"

#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Gui/Widgets/VerticalContentReplacementScrollview.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Gui/Views.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleActionTracks.h"

#include <algorithm>

using namespace gui;
using engine::Node;
using sessions::views;

namespace {

void hideNodesByFilter(Node& node, std::initializer_list<std::string_view> filters) {
    for (const auto& child : node.getChildren())
        if (std::ranges::any_of(filters, [&](std::string_view filter) { return child->getName().find(filter) != std::string::npos; })) child->setVisible(false);
}

Node* showChildNode(Node& node, const std::string& name) {
    Node* child = node.getChildByName(name);
    if (child) child->setVisible(true);
    return child;
}

// A background has the same content twice, as "story" and as "explore".
Node* showGroup(Node& background, bool explore) {
    hideNodesByFilter(background, {"story", "explore"});
    return showChildNode(background, explore ? "explore" : "story");
}

void updateBackgroundNodeLabels(Node* node, const sCollectionInfo& collection) {
    setText(node, "lbl_title", translated(collection.titleStrID));
    setText(node, "lbl_description", translated(collection.descriptionStrID));
}

const char* backgroundNameOf(const sCollectionInfo& collection) {
    if (!collection.memoryID.empty() && !MemoriesManager::getInstance().isMemoryActive(collection.memoryID)) return "back_locked";
    if (collection.state == COLLECTION_COLLECTING) return collection.tracked ? "back_tracked" : "back_not_collected";
    return collection.state == COLLECTION_CLAIMED ? "back_claimed" : collection.state == COLLECTION_READY_FOR_CLAIM ? "back_collected" : "";
}

} // namespace

// Headers and the switcher fade as the collections do.
void CollectiblesWindow::initFade() {
    const NModuleActionTracks* model = BGDHelper::getModuleActionTracks(blankPanel_.get(), false);
    if (!model || !list_) return;
    for (const auto& child : list_->getChildren()) {
        NModuleActionTracks* own = BGDHelper::getModuleActionTracks(child.get(), true);
        for (const char* name : {"fade_in", "fade_out"})
            if (const BGDTrack* track = model->getTrackActions(name); track && !own->isActionTrackExists(name)) own->addActionTrack(name, *track);
    }
}

// --- Changing the list

void CollectiblesWindow::addPanelNodes(int index, int count) {
    if (index > getPanelCount()) return;
    packEndPanel_ = index + count;
    panelNodes_.insert(panelNodes_.begin() + index, static_cast<size_t>(count), nullptr);
    savedInnerPosition_.y -= static_cast<float>(count) * getPanelHeight();
    list_->insertPanelsAt(index, count, getPanelHeight());
}

void CollectiblesWindow::removePanelNodes(int index, int count) {
    if (count <= 0 || index + count > getPanelCount()) return;
    const auto first = panelNodes_.begin() + index;
    std::for_each(first, first + count, [this](const auto& node) { savedInnerPosition_.y += node ? node->getContentSize().height : getPanelHeight(); });
    panelNodes_.erase(first, first + count);
    packEndPanel_ = packFirstPanel_;
    list_->removePanelsInRange(index, index + count);
}

void CollectiblesWindow::addUniqueNode(int index, Node* node) {
    if (!node || index > getPanelCount()) return;
    panelNodes_.insert(panelNodes_.begin() + index, node);
    savedInnerPosition_.y -= node->getContentSize().height;
    list_->insertUniquePanelAt(index, node);
}

void CollectiblesWindow::replacePackPanels() {
    removePanelNodes(packFirstPanel_, packEndPanel_ - packFirstPanel_);
    addPanelNodes(packFirstPanel_, getCurrentPackSize());
    updateInnerContainerPosition();
}

void CollectiblesWindow::updateInnerContainerPosition() { list_->setInnerContainerPosition(savedInnerPosition_.y < 0 ? savedInnerPosition_ : engine::Vec2()); }

// --- Filling a panel

void CollectiblesWindow::onPanelNodeSetup(Node* node, int index, float) {
    const int position = index - packFirstPanel_;
    if (!node || position < 0 || position >= getCurrentPackSize()) return;
    const sCollectionInfo& collection = *getCurrentPack()[position];
    views().stopActionTrack(node, "fade_out");
    node->setName(collection.id);
    node->setVisible(true);
    node->setOpacity(255);
    updateCollectionPanelBackground(*node, collection);

    for (size_t i = 0; Node* cell = node->getChildByName("cell_" + std::to_string(i + 1)); ++i) {
        cell->removeAllChildren(false);
        if (i < collection.collectibles.size()) updateCollectibleNode(*cell, collection.collectibles[i], position);
    }
    for (auto& shown : panelNodes_)
        if (shown == node) shown = nullptr;
    if (index < getPanelCount()) panelNodes_[index] = node;
}

void CollectiblesWindow::updateCollectionPanelBackground(Node& panel, const sCollectionInfo& collection) {
    Node *claimed = panel.getChildByName("back_claimed"), *collected = panel.getChildByName("back_collected");
    if (claimed) views().stopActionTrack(claimed, "show");
    if (collected) views().stopActionTrack(collected, "hide");
    hideNodesByFilter(panel, {"back"});

    // The face that it turns to when its reward is paid.
    if (claimed && collection.state == COLLECTION_READY_FOR_CLAIM) updateBackgroundNodeLabels(showGroup(*claimed, tab_ == TAB_EXPLORATION && isExploring()), collection);

    Node* background = showChildNode(panel, backgroundNameOf(collection));
    if (!background) return;
    playTrack(background, "set_shown");
    Node* content = showContentOf(*background, collection);
    if (!content) return;
    setNumber(content, "lbl_reward_count", InventorySystem::getInstance().getEnergyConsumptionByType(eEnergyOperationType::COLLECTIBLE_REWARD));
    updateButtons(*content, collection);
    updateBackgroundNodeLabels(content, collection);
}

Node* CollectiblesWindow::showContentOf(Node& background, const sCollectionInfo& collection) const {
    if (isExploring() && !collection.tracked) return showGroup(background, tab_ == TAB_EXPLORATION || (tab_ == TAB_STORY && collection.state == COLLECTION_COLLECTING));
    if (!CollectiblesManager::getInstance().isExplorationModeOn()) return showGroup(background, false);
    hideNodesByFilter(background, {"story", "explore"});
    return &background;
}

void CollectiblesWindow::updateButtons(Node& content, const sCollectionInfo& collection) {
    if (auto* collect = NodeHelper::getChild<engine::Widget>("btn_collect", &content); collect && collection.state == COLLECTION_READY_FOR_CLAIM) {
        registerWidget(collect);
        collect->setTouchEnabled(!trackTutorial_ && !claiming_.contains(collection.id));
    }
    if (!isExploring() || collection.state != COLLECTION_COLLECTING) return;

    gui::show(&content, "tracked", collection.tracked);
    auto* track = NodeHelper::getChild<engine::Widget>("btn_track", &content);
    if (!track) return;
    const bool offered = !collection.tracked && !MemoriesManager::getInstance().isCurrentlyInMemories();
    if (trackTutorial_ && offered && !tutorialTrackButton_) tutorialTrackButton_ = track;
    registerWidget(track);
    track->setVisible(offered);
    track->setTouchEnabled(offered && (!trackTutorial_ || tutorialTrackButton_ == track));
}

void CollectiblesWindow::updateCollectibleNode(Node& cell, const sCollectibleInfo& collectible, int collectionIndex) {
    const std::string key = collectible.collectionID + "|" + collectible.id;
    const sCachedCollectibleInfo* cached = findById(cachedCollectibles_, key);
    if (!cached || !cached->node || cached->state != collectible.state) {
        cachedCollectibles_[key] = {collectionIndex, collectible.state, SceneHelper::createCollectibleUINode(collectible, &cell, false)};
        return;
    }
    cached->node->removeFromParent(false);
    cell.addChild(cached->node);
}
