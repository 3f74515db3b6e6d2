#include "Classes/Hud/MainSessionGui.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Hud/Buttons/ShardsButton.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Memories/Windows/MemoriesHOCompletePopup.h"
#include "corvel/game/BCommonHelper.h"

#include <algorithm>

using engine::Node;

namespace {

eMainGuiElementID panelOf(eHOMode mode) {
    switch (mode) {
    case HOM_MEM_WORDS: return MGE_CLASSICAL_MODE;
    case HOM_MEM_SILHOUETTES: return MGE_SILHOUETTES_MODE;
    case HOM_MEM_PAIRS: return MGE_PAIRS_MODE;
    default: return MGE_BAR_HO;
    }
}

} // namespace

// --- The lists of what is to be found

Node* MainSessionGui::getHidenListBar() const {
    const eHOMode mode = GameDirector::getInstance().getCurrentHOMode();
    return mode == HOM_WORDS ? getGuiElement(MGE_BAR_HO) : getHOMemoriesUI(mode, getUINodeIDForHOModifier());
}

Node* MainSessionGui::getHOMemoriesUI(eHOMode mode, const std::string& childName) const {
    if (mode > HOM_MEM_PAIRS) return nullptr;
    Node* panel = getGuiElement(panelOf(std::max(mode, HOM_MEM_WORDS)));
    return childName.empty() ? panel : NodeHelper::getChild(childName, panel);
}

std::string MainSessionGui::getUINodeIDForHOModifier() const {
    const auto modifiers = MemoriesManager::getInstance().getCurrentHoModifiers();
    return std::ranges::count(modifiers, HOGM_DOUBLE_TIME) > 0 ? "two_at_time_modifire" : "all_modifiers";
}

void MainSessionGui::putNodeToHiddenListBar(Node* node, eHOMode mode) {
    Node* panel = getGuiElement(panelOf(mode));
    const Node* parent = node ? node->getParent() : nullptr;
    if (!panel || !parent) return;
    node->setPosition(panel->convertToNodeSpace(parent->convertToWorldSpace(node->getPosition())));
    // It looks as it did, whatever it lay in.
    for (const Node* outer = parent; outer; outer = outer->getParent()) {
        const float sense = outer->getScaleX() * outer->getScaleY() < 0 ? -1 : 1; // a mirrored turn goes the other way round
        node->setRotationAngles(sense * node->getRotationX() + outer->getRotationX(), sense * node->getRotationY() + outer->getRotationY());
        node->setScaleX(node->getScaleX() * outer->getScaleX());
        node->setScaleY(node->getScaleY() * outer->getScaleY());
    }
    BCommonHelper::changeParentNode(node, panel);
}

void MainSessionGui::hideAllHOPanels() {
    for (const eMainGuiElementID id : {MGE_CLASSICAL_MODE, MGE_SILHOUETTES_MODE, MGE_PAIRS_MODE}) {
        Node* panel = getGuiElement(id);
        if (!panel) continue;
        panel->setVisible(false);
        for (const auto& child : panel->getChildren()) child->setVisible(false);
    }
}

void MainSessionGui::runLuckyAnimation(const engine::Vec2& worldPosition) {
    Node* list = getHidenListBar();
    Node* animation = NodeHelper::getChild("lucky_collect_anim", list);
    if (!animation || worldPosition == engine::Vec2()) return;
    animation->setVisible(true);
    animation->setPosition(list->convertToNodeSpace(worldPosition));
    playNodeActionTrack(animation, "action");
}

// --- The memories

void MainSessionGui::showAnimMemoriesMapUI(bool fast) {
    if (!fast) return switcher_.switchViewStateTo(MGVS_MEMORIES_MAP);
    switcher_.updateElementsVisibilityForState(MGVS_MEMORIES_MAP);
    switcher_.switchViewStateTo(MGVS_MEMORIES_MAP, {"show_fast", "hide_fast", "show_fast", "hide_fast"});
}

MemoriesHOCompletePopup* MainSessionGui::openCompletePopup() {
    for (BaseWindow* window : GuiManager::getInstance().getOpennedWindows())
        if (auto* popup = dynamic_cast<MemoriesHOCompletePopup*>(window)) return popup;
    return nullptr;
}

float MainSessionGui::getMemCompletePopupScale() const {
    auto* popup = openCompletePopup();
    return popup ? popup->getCompletePopupScale() : 1;
}

void MainSessionGui::setMemCompletePopupBlackoutVisible(bool visible, float duration) {
    if (auto* popup = openCompletePopup()) popup->setBlackoutVisible(visible, duration);
}

engine::Vec2 MainSessionGui::getBigShardFinalDestPosition() const {
    auto* popup = openCompletePopup();
    return popup ? popup->getShardIconWorldPosition() : getShardsBtnWorldPos();
}

void MainSessionGui::runShardAmountLabelAnimation() {
    if (auto* popup = openCompletePopup()) popup->runLabelZoomAction();
    else if (auto* counter = getElement<ShardsButton>(MGE_BTN_SHARDS)) counter->updateLabel();
}

float MainSessionGui::getShardAmountLabelAnimationDuration() const {
    auto* popup = openCompletePopup();
    return popup ? popup->getLabelZoomActionDuration() : 0;
}
