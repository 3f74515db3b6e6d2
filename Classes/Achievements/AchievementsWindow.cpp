#include "Classes/Achievements/AchievementsWindow.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Gui/Widgets/VerticalContentReplacementScrollview.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Gui/Views.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/actions/Composites.h"
#include "engine/render/Sprite.h"
#include "engine/ui/LoadingBar.h"

#include <climits>
#include <cmath>

using namespace gui;
using engine::Node;

namespace {

constexpr int switchingTag = 100; // of a panel that is turning into its next stage
constexpr const char* takeButton = "clipper|fulfilled_bg|btn_take";

constexpr struct {
    eAchievementState state;
    const char *name, *sign;
} backgrounds[] = {{ACH_IN_PROGRESS, "progressive_bg", "gray_sign"}, {ACH_FULFILLED, "fulfilled_bg", "gold_sign"}, {ACH_COMPLETED, "completed_bg", "gold_sign"}};

void showProgress(Node* bar, int progress, int steps) {
    if (!bar) return;
    bar->setVisible(steps >= 1);
    if (steps < 1) return;
    setText(bar, "lbl_progress", std::to_string(progress) + "/" + std::to_string(steps));
    auto* fill = NodeHelper::getChild<engine::LoadingBar>("pbr_progress", bar);
    if (!fill) return;
    fill->setVisible(progress > 0);
    fill->setPercent(std::round(static_cast<float>(progress) * 100 / static_cast<float>(steps)));
}

} // namespace

AchievementsWindow::AchievementsWindow(const sWindowInfo& info) : RewardListWindow(info, "achieve_panel") {
    AchievementsManager::getInstance().addListener(this);
    getStringVectorFromWndParams("panels_order", kindsOrder_);
}

AchievementsWindow::~AchievementsWindow() { AchievementsManager::getInstance().delListener(this); }

void AchievementsWindow::onSetupStartState() {
    BaseWindow::onSetupStartState();
    initPanelsInfo();
    initCustomWidgets("scroll_panel");
    initBlankPanel();
    updateScrollViewContent();
}

void AchievementsWindow::onStartOpening(const BValue&) {
    MetricEventsManager::getInstance().reportEvent(eMetricType::ACHIEVEMENTS_OPEN);
    AchievementsManager& achievements = AchievementsManager::getInstance();
    // A memory ends where no badge can tell of it.
    for (AchievementObject* achievement : achievements.getCompletedDirtyList()) {
        auto* hidden = dynamic_cast<HiddenAchievement*>(achievement);
        if (hidden && hidden->getHiddenSubtype() == HAS_MEMORY && hidden->getActualState() == ACH_FULFILLED) hidden->flushProgress();
    }
    achievements.updateDirtyList();

    initPanelsInfo(); // nobody tells of a reset or a reload
    updateScrollViewContent();
    if (list_) list_->jumpToTop();
}

void AchievementsWindow::onWidgetClickDown(engine::Widget* widget) {
    BaseWindow::onWidgetClickDown(widget);
    if (widget->getName() == "btn_take") playSpecSound(SSG_GUI, "GUI_TAP");
}

void AchievementsWindow::onWidgetClickUp(engine::Widget* widget) {
    BaseWindow::onWidgetClickUp(widget);
    if (widget->getName() == "btn_take") onClaimBtnPressed(*widget);
    else if (widget->getName() == "btn_close") closeThisWindow();
}

// --- Panels

engine::RefPtr<Node> AchievementsWindow::createBlankPanel() {
    const auto panel = RewardListWindow::createBlankPanel();
    registerWidget(NodeHelper::getChild<engine::Widget>(takeButton, panel.get()));
    return panel;
}

void AchievementsWindow::onPanelNodeSetup(Node* node, int index, float) {
    if (!node || index >= static_cast<int>(panels_.size())) return;
    const sPanelInfo& info = *panels_[index];
    if (node->getTag() == switchingTag && node->getName() == buildPanelID(info)) return;
    finishSwitchingToNextStage(*node);
    updateAchievementPanel(*node, info);
}

void AchievementsWindow::onBeforePanelNodeHide(Node* node) {
    if (node) finishSwitchingToNextStage(*node);
}

std::string AchievementsWindow::getIconName(const sPanelInfo& info, eAchievementState state) {
    constexpr const char* stages[] = {"bronze", "silver", "golden", "platinum"};
    constexpr const char* subtypes[] = {"", "location", "mini_game", "choice", "memory_icon"};
    if (info.listed) return state == ACH_IN_PROGRESS ? "gray" : info.stageIndex < std::ssize(stages) ? stages[info.stageIndex] : "";
    return info.subtype == HAS_MEMORY && state == ACH_IN_PROGRESS ? "memory_icon_dark" : subtypes[info.subtype];
}

void AchievementsWindow::updateAchievementPanel(Node& panel, const sPanelInfo& info) {
    SceneHelper::recursiveApplyFuncForNodes(&panel, &Node::stopAllActions, INT_MAX);
    panel.setName(buildPanelID(info));
    Node* clipper = panel.getChildByName("clipper");
    for (const auto& [state, name, signName] : backgrounds) {
        Node* background = NodeHelper::getChild(name, clipper);
        if (!background) continue;
        if (auto* sign = NodeHelper::getChild<engine::Sprite>(signName, background)) {
            const std::string icon = getIconName(info, state);
            sign->setVisible(!icon.empty());
            if (!icon.empty()) sign->setSpriteFrame("achievements/" + icon + ".png");
        }
        setText(background, "lbl_achieve_title", translated(info.ui.headerStrID));
        setText(background, "lbl_achieve_desc", translated(info.ui.descriptionStrID));
        setNumber(background, "lbl_reward_count", info.reward);
        showProgress(background->getChildByName("progress_bar"), info.progress, info.steps);

        background->setVisible(state == info.state);
        background->setOpacity(255);
        if (state != info.state) continue; // a track may bring it out from where it lies
        background->setScale(1);
        background->setAnchorPoint({0, 0.5f});
        background->setPosition(0, getPanelHeight() / 2);
    }
    if (info.state != ACH_FULFILLED) return;
    gui::setEnabled(&panel, takeButton, true);
    setTouchable(&panel, takeButton, true);
    playTrack(NodeHelper::getChild("fulfilled_bg", clipper), "energy_show");
}

// --- Claiming

void AchievementsWindow::onClaimBtnPressed(engine::Widget& button) {
    Node* panel = getPanelOf(&button);
    if (!panel) return;
    list_->stopAutoScroll();
    button.setTouchEnabled(false);

    if (sPanelInfo* claimed = findById(records_, panel->getName()); claimed && claimed->state == ACH_FULFILLED) {
        const std::string id = claimed->id;
        AchievementsManager::getInstance().complete(id);
        runEnergyFlyAnim(&button, [id] { AchievementsManager::getInstance().accureReward(id); });
        sPanelInfo* next = claimed->listed ? findById(records_, buildPanelID({.id = id, .listed = true, .stageIndex = claimed->stageIndex + 1})) : nullptr;
        if (next && switchToNextStage(*panel, *claimed, *next)) return;
    }
    playTrack(button.getParent(), "switch_to_completed");
}

// The panel gets a second face, "next", which the tracks of its "clipper" bring out.
bool AchievementsWindow::switchToNextStage(Node& panel, sPanelInfo& claimed, sPanelInfo& next) {
    Node* oldFace = panel.getChildByName("clipper");
    const auto fresh = oldFace ? createBlankPanel() : nullptr;
    if (!fresh) return false;
    updateAchievementPanel(*fresh, next);
    setTouchable(fresh.get(), takeButton, false);
    Node* newFace = fresh->getChildByName("clipper");
    newFace->setName("next");
    newFace->setVisible(false);
    BCommonHelper::changeParentNode(newFace, &panel);
    panel.setName(fresh->getName());
    panel.setTag(switchingTag);
    fresh->removeFromParent();

    engine::Sequence::Actions tracks;
    for (const char* name : {"switch_to_progress", next.state == ACH_FULFILLED ? "switch_stage_to_fulf" : "switch_stage_to_prog"})
        if (auto track = engine::refCast<engine::FiniteTimeAction>(sessions::views().createActionTrack(oldFace, name))) tracks.push_back(std::move(track));
    const auto turn = engine::Sequence::create(tracks);
    oldFace->runAction(turn);
    after(panel, turn->getDuration(), [this, &panel] { finishSwitchingToNextStage(panel); });

    addCompletedPanel(next, claimed);
    return true;
}

void AchievementsWindow::finishSwitchingToNextStage(Node& panel) {
    if (panel.getTag() != switchingTag) return;
    panel.setTag(Node::noTag);
    panel.stopAllActions();
    Node* face = panel.getChildByName("next");
    if (!face) return;
    gui::remove(&panel, "clipper");
    face->stopAllActions();
    face->setName("clipper");
    face->setVisible(true);
    face->setOpacity(255);
    setTouchable(&panel, takeButton, true);
}

const WindowClass<AchievementsWindow> achievementsWindowClass{"WND_ACHIEVEMENTS"};
