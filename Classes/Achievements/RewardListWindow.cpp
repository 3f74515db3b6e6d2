#include "Classes/Achievements/RewardListWindow.h"

#include "Classes/Gui/NodeHelper.h"
#include "Classes/Gui/Widgets/SliderWithMoveLimiter.h"
#include "Classes/Gui/Widgets/VerticalContentReplacementScrollview.h"
#include "Classes/Inventory/ResourceAnimator.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/SessionServices.h"

using engine::Node;
using sessions::hud;
using sessions::views;

namespace {

// The memories have no use for energy, so there its counter comes out only for a reward. Null elsewhere.
Node* getVisitingEnergyButton() { return hud() && MemoriesManager::getInstance().isCurrentlyInMemories() ? hud()->getEnergyBtnNode() : nullptr; }

void playOnly(Node& button, const std::string& track) {
    for (const char* other : {"collectible_start", "collectible_finish"}) views().stopActionTrack(&button, other);
    views().playActionTrack(&button, track);
}

} // namespace

RewardListWindow::RewardListWindow(const sWindowInfo& info, std::string panelName) : BaseWindow(info), panelName_(std::move(panelName)) {}

RewardListWindow::~RewardListWindow() {
    if (!std::exchange(pendingClaims_, {}).empty() && animator_) animator_->stopAllRunningAnimations();
}

// --- The list

bool RewardListWindow::onNodeSkipped(const Path& parents, sBGDNodeInfo& info, const std::string& skin) {
    BaseWindow::onNodeSkipped(parents, info, skin);
    if (info.name != panelName_) return true;
    panelTemplate_ = info;
    return false;
}

void RewardListWindow::initCustomWidgets(const std::string& listName) {
    Node* background = findPart("background");
    list_ = NodeHelper::getChild<VerticalContentReplacementScrollview>(listName, background);
    slider_ = NodeHelper::getChild<SliderWithMoveLimiter>("slider", background);
    if (!list_ || !slider_) {
        list_ = nullptr;
        slider_ = nullptr;
        return;
    }
    const BValue& shading = getWindowParams().at("shading_distance_coef");
    list_->setVisible(true);
    list_->setScrollBarEnabled(false);
    list_->setListener(this);
    list_->setSlider(slider_.get());
    list_->setShadingDistanceCoef(shading.checkType(BValue::NONE) ? 1 : shading.getFloat());
    list_->setUpperShadow(background->getChildByName("upper_shadow"));
    list_->setBottomShadow(background->getChildByName("bottom_shadow"));
    slider_->setScrollView(list_.get());
    list_->setAsScrollMaster(true);
}

engine::RefPtr<Node> RewardListWindow::createBlankPanel() {
    return panelTemplate_ && list_ ? SceneHelper::createNodeWithInfo(*panelTemplate_, list_.get()) : nullptr;
}

void RewardListWindow::initBlankPanel() {
    blankPanel_ = createBlankPanel();
    if (blankPanel_) blankPanel_->setVisible(false);
}

Node* RewardListWindow::getPanelOf(Node* node) const {
    if (!list_) return nullptr;
    while (node && node->getParent() != list_->getInnerContainer()) node = node->getParent();
    return node;
}

// --- Rewards

void RewardListWindow::runEnergyFlyAnim(Node* from, std::function<void()> pay) {
    animator_ = hud() ? hud()->getResourceAnimator() : nullptr;
    if (!animator_) return pay();
    if (Node* button = pendingClaims_.empty() ? getVisitingEnergyButton() : nullptr) {
        button->setVisible(true);
        playOnly(*button, "collectible_start");
    }
    pendingClaims_.push_back(std::move(pay));
    animator_->runAnimation(this, true, eGivenResourceType::ENERGY_BURST, false, from);
}

void RewardListWindow::onResAnimFinished(eGivenResourceType type) {
    if (type != eGivenResourceType::ENERGY_BURST || pendingClaims_.empty()) return;
    const std::function<void()> pay = std::move(pendingClaims_.front());
    pendingClaims_.pop_front();
    pay();
    if (Node* button = checkState(WS_OPENED) && pendingClaims_.empty() ? getVisitingEnergyButton() : nullptr) views().playActionTrack(button, "collectible_finish");
}

void RewardListWindow::onStartClosing(const BValue&) {
    if (list_) list_->setAsScrollMaster(true); // the slider may have been it, and would stay where it is
    if (hud()) hud()->updateNotificationMarks();
    if (pendingClaims_.empty() || !MemoriesManager::getInstance().isCurrentlyInMemories()) return;
    if (Node* button = getVisitingEnergyButton()) playOnly(*button, "collectible_exit");
    if (animator_) animator_->stopAllRunningAnimations(); // which pays them all
}
