#include "Classes/Director/GameDirector.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/Lessons/IdlingTutorial.h"
#include "corvel/scenes/BScene.h"

namespace {

// Shows a player who hasn't given Diruzo her gum or water within five seconds how to drag it out of the bar.
// The hand and what it carries lie in the scene, so that they aren't darkened, and are built anew for each showing.
class InventoryItemUseTutorial : public IdlingTutorial {
public:
    InventoryItemUseTutorial() : IdlingTutorial(5) {}

private:
    enum Step { FreePlay = 1, Aligning, Showing };

    struct sTutorialHandElement {
        const sBGDNodeInfo* info;
        Vec2 startPosition;
        engine::WeakPtr<Node> node = {};
    };

    void onTutorialStart() override {
        setupTutorialNodesStartState();
        if (Node* spotlight = getTutorialElement("spotlight_inventory")) adjustableNodes_.emplace_back(spotlight, spotlight->getPosition());
    }

    void onTutorialStepStart(int step) override {
        if (step == FreePlay) {
            unlockAllInteractions();
            startIdleTimer();
        } else if (step == Aligning) {
            lockAllInteractions();
            const float shift = calculateSceneAlignmentShift();
            std::abs(shift) > FLT_EPSILON ? getGameSession().alignSessionParallaxer(shift) : showNextStep();
        } else if (step == Showing) {
            getMainGui().setGuiElelmentLocked(MGE_BAR_INVENTORY, false);
            getMainGui().setIBItemDragTutorialModeEnabled(true);
            getGameSession().unlockTouches();
            updateSpotlightOffset();
            runHandAnim();
        }
    }

    float calculateSceneAlignmentShift() {
        const Node* scene = getGameSession().getContainerNode();
        return scene ? getGameSession().getSceneVisibleRect().midX() - scene->getContentSize().width / 2 : 0;
    }

    void onTimerCountdownFinish(SimpleTimer*) override {
        sendMetric(1);
        showNextStep();
    }

    void onCleanup() override {
        getMainGui().setIBItemDragTutorialModeEnabled(false);
        stopHandAnim();
        for (const auto& node : positionNodes_)
            if (node) node->removeFromParent();
    }

    bool handleBackButtonReleaseEvent() override { return getCurrentStep() == Showing; }

    // --- The hand

    void setupTutorialNodesStartState() {
        const std::vector<std::string> viewPath{"TL_INVENTORY_ITEM_USE", "ui_inventory"};
        for (const char* name : {"hand_anim", "bottle", "gum", "hand"}) {
            Node* node = moveNodeToCurrentScene(name);
            const sBGDNodeInfo* info = sessions::views().getNodeInfo(viewPath, name, GuiManager::getUISkinAdaptive());
            if (node && info) handElements_[name] = {info, node->getPosition()};
            if (node) node->removeFromParent();
        }
        for (const std::string name : {"hand_move", "item_move", "hand_place", "item_place"}) {
            Node* node = positionNodes_.emplace_back(moveNodeToCurrentScene(name)).get();
            if (node && name.ends_with("_place")) adjustableNodes_.emplace_back(node, node->getPosition());
        }
    }

    Node* moveNodeToCurrentScene(const std::string& name) {
        Node* node = getTutorialElement(name);
        if (node) SceneHelper::changeParentNodeWithPositionRecalc(node, SceneHelper::getCurrentScene());
        return node;
    }

    // The bar keeps clear of a display's cut-out.
    static Vec2 getCutoutOffset() {
        const GameDirector& director = GameDirector::getInstance();
        return {director.getCurrentOrientation() == DO_LANDSCAPE_LEFT ? static_cast<float>(std::max(director.getCutoutSize(), 0)) : 0, 0};
    }

    void updateSpotlightOffset() {
        for (const auto& [node, position] : adjustableNodes_)
            if (node) node->setPosition(position + getCutoutOffset());
    }

    void runHandAnim() {
        stopHandAnim();
        if (isEnding() || getGameSession().isSessionPaused() || !handElements_.contains("hand_anim")) return;
        for (auto& [name, element] : handElements_) {
            element.node = SceneHelper::createNodeWithInfo(*element.info, SceneHelper::getCurrentScene());
            if (!element.node) continue;
            element.node->setPosition(element.startPosition + getCutoutOffset());
            element.node->setLocalZ(element.node->getLocalZ() + getTutorialLayer()->getLocalZ());
            element.node->setVisible(name == "hand_anim"); // its tracks show what they move
        }
        Node* hand = handElements_["hand_anim"].node.get();
        playTrack(hand, sessions::story().isPointReached("CHEWING_GUM@TAKEN") ? "use_gum" : "use_water");
    }

    void stopHandAnim() {
        for (auto& [name, element] : handElements_)
            if (element.node) element.node->removeFromParent();
    }

    // --- What the player does

    void onStartDragItem() override {
        resetAndLockTimer("ITEM_DRAG");
        if (getCurrentStep() != Showing) return;
        sendMetric(2);
        getGameSession().unlockAllCatchers();
        stopHandAnim();
    }

    void onFinishDragItem() override {
        removeTimerLock("ITEM_DRAG");
        if (getCurrentStep() != Showing || isEnding()) return;
        getGameSession().lockAllCatchers();
        getDialogElementsContainer().setDialogHistoryButtonEnable(false);
        runHandAnim();
    }

    void onInventoryItemConsumed(const std::string& item) override {
        if (item != "WATER_BOTTLE" && item != "CHEWING_GUM") return;
        stopIdleTimer();
        stopHandAnim();
        sendMetric(getCurrentStep() == FreePlay ? 0 : 3);
        finishTutorial();
    }

    void onSessionPaused() override {
        IdlingTutorial::onSessionPaused();
        stopHandAnim();
    }

    void onSessionResumed() override {
        IdlingTutorial::onSessionResumed();
        if (getCurrentStep() == Showing) runHandAnim();
    }

    void onLostFocus() override { focusLost_ = true; }

    void onDeviceOrientationChanged(eDeviceOrientation) override {
        if (std::exchange(focusLost_, false)) stopHandAnim();
        if (getCurrentStep() != Showing) return;
        updateSpotlightOffset();
        runAfter(0.4f, [this] { runHandAnim(); });
    }

    std::map<std::string, sTutorialHandElement> handElements_;
    std::vector<engine::WeakPtr<Node>> positionNodes_;
    std::vector<std::pair<engine::WeakPtr<Node>, Vec2>> adjustableNodes_; // with their places where there is no cut-out
    bool focusLost_ = false;
};

const TutorialClass<InventoryItemUseTutorial> itemUseClass{"INVENTORY_ITEM_USE"};

} // namespace
