#include "Classes/MiniGames/Circuits/MGManualLinking.h"

#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/input/Events.h"

#include <algorithm>

using namespace sessions;
using engine::Node;
using engine::Vec2;

namespace {

const SceneLogic<MGManualLinking> manualLinking{"MG_MANUAL_LINKING", {"DEFAULT", "TPL_2"}};

constexpr Flag loadingShown{"MG_MANUAL_LOADING"}, wasReset{"GAME_RESETED"};
constexpr eMetricType movesSinceReset = eMetricType::MG_MANUAL_LINKING_LEVEL_RESTART, movesInLevel = eMetricType::MG_MANUAL_LINKING_LEVEL_FINISH;

std::string levelEndPoint(int level) { return "MG_MANUAL_LINKING" + std::to_string(level) + "@END"; }

bool covers(const Node* node, const Vec2& world) { return node && node->getBoundingBox().contains(node->getParent()->convertToNodeSpace(world)); }

} // namespace

// --- Levels

void MGManualLinking::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    boardNode_ = nodeOf("container");
    if (const Setting maps = setting("maps"); maps.is<BValue::Map>()) {
        maxLevel_ = std::max(1, static_cast<int>(maps.value().getValueMap().size()));
        for (const auto& [name, level] : maps.value().getValueMap())
            if (level.isStringMap()) levels_.emplace_back(level);
    }
    updateCurrentLevel();
    listenToTouches("background", {.began = [this](Touch& touch) { return isTouchInFieldBounds(touch); },
                                   .ended = [this](Touch& touch) { onTouchEnded(touch); },
                                   .swallows = false});
    prepearLevel();
    enable("cr_reset");
}

void MGManualLinking::updateCurrentLevel() {
    currentLevel_ = 1;
    for (int level = 1; level <= maxLevel_; ++level)
        if (after(levelEndPoint(level))) currentLevel_ = level + 1;
}

void MGManualLinking::prepearLevel() {
    if (once(loadingShown)) {
        if (Node* button = nodeOf("reset_button")) button->setOpacity(0);
        return startTransition(0, "action_0");
    }
    // An update may have taken away the levels that were left.
    if (currentLevel_ > maxLevel_) {
        MGCompleteFinishCondition();
        return leaveMG();
    }
    initLevel();
    lockTouches();
    lockMainGui();
    fadeBoardIn();
}

void MGManualLinking::startTransition(int index, Name track) {
    lockTouches();
    lockMainGui();
    const auto interlude = [this, track, transition = "transition_" + std::to_string(index)] {
        act(transition, track).then([this, transition] { onTransitionActionFinish(transition); });
    };
    if (boardNode_ && boardNode_->getOpacity() == 0) return interlude();
    act("reset_button", "hide");
    act(boardNode_, "action_fade_out").then(interlude);
}

void MGManualLinking::onTransitionActionFinish(Name transition) {
    if (currentLevel_ > maxLevel_ || isMGSkipping()) return runAfter(0.7f, leaving());
    initLevel();
    act(transition, "fade_out").then([this] {
        act("reset_button", "show");
        fadeBoardIn();
    });
}

void MGManualLinking::fadeBoardIn() {
    act(boardNode_, "action_fade_in").then([this] {
        unlockTouches();
        unlockMainGui();
        checkLevel(); // it may have been left during its last move
    });
}

void MGManualLinking::checkLevel() {
    if (isMGSkipping() || getPlaces(&sChip::position) != getPlaces(&sChip::destination)) return;
    if (currentLevel_ == maxLevel_) MGFinishStates();
    endLevel();
}

void MGManualLinking::endLevel() {
    if (before(levelEndPoint(currentLevel_))) {
        reportMoves(movesInLevel);
        story().addStoryPoint(levelEndPoint(currentLevel_));
        updateCurrentLevel();
    }
    startTransition(currentLevel_ - 1, "action_" + std::to_string(currentLevel_ - 1));
}

void MGManualLinking::MGFinishStates() {
    if (isMGSkipping()) reportMoves(movesInLevel);
    else if (!wasReset) achieve("ACH_HAVEN_ENG");
    MGCompleteFinishCondition();

    // With the energy for the comic, the way out leads through it to the laboratory.
    if (!InventorySystem::getInstance().isEnoughEnergyForCutscene()) return;
    TranstionCSManager::getInstance().addTransitionCS("LABORATORY", "CH29", "CS_SYSTEM_GOES_BEEP", TranstionCSManager::TT_MANDATORY);
    profile().setSceneUnlock("LABORATORY", true);
    profile().saveLastVisitScene("LABORATORY");
}

std::string MGManualLinking::getMovesCountSaveString(eMetricType counter) const {
    return "MG_MANUAL_" + std::to_string(currentLevel_) + "_MVS_" + (counter == movesSinceReset ? "R" : "F");
}

void MGManualLinking::reportMoves(eMetricType counter) const {
    reportMetric(counter, {{"number", std::to_string(currentLevel_)}, {"count", profile().getSessionInt(getMovesCountSaveString(counter), 0)}});
}

// --- Moves

bool MGManualLinking::isTouchInFieldBounds(const Touch& touch) const {
    const Node *first = getCellNode({0, 0}), *last = getCellNode({board_.rows - 1, board_.cols - 1});
    return first && last && first->getBoundingBox().unionWith(last->getBoundingBox()).contains(boardNode_->convertToNodeSpace(touch.location));
}

void MGManualLinking::onTouchEnded(const Touch& touch) {
    const Vec2 swipe = touch.location - touch.start;
    const float threshold = setting("swipe_threshold").value().getFloat() * screenSize().height;
    if (std::max(std::abs(swipe.x), std::abs(swipe.y)) > threshold) return startMoveSequence(squares::wayOf(swipe));

    if (std::ranges::any_of(chips_, [&](const sChip& chip) { return covers(chip.node->getChildByName("circle"), touch.location); })) showIdleBBT("BB_29_MG_1");
    else if (std::ranges::any_of(chips_, [&](const sChip& chip) { return covers(chip.destinationNode, touch.location); })) showIdleBBT("BB_29_MG_2");
}

void MGManualLinking::onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) {
    if (catcher->getName() == "cr_reset") return startGameReset();
    for (const Way way : squares::ways)
        if (catcher->getName() == "cr_arrow_" + squares::sideName(way)) startMoveSequence(way);
}

void MGManualLinking::startMoveSequence(Way way) {
    if (isChipsMoving() || isMGComplete()) return;
    addUniqueTouchLock("ARROW_HIGHLIGHT");
    const auto deselect = [this](sArrow& arrow) { switchArrowVisualState(arrow, "deselect", [this, &arrow] { switchArrowVisualState(arrow, "idle"); }); };
    for (auto& [itsWay, arrow] : arrows_)
        if (itsWay != way && arrow.track == "start") deselect(arrow);
    switchArrowVisualState(arrows_[way], "select", [this, deselect, way] {
        delUniqueTouchLock("ARROW_HIGHLIGHT");
        deselect(arrows_[way]);
    });

    const ChipBoard::Chips places = board_.pushed(getPlaces(&sChip::position), way);
    for (size_t i = 0; i < chips_.size(); ++i) {
        if (places[i] == chips_[i].position) {
            act(chips_[i].node, "bump_" + squares::sideName(way));
            continue;
        }
        moveChipToCell(chips_[i], places[i]);
        playSoundSparingly("MG_MANUAL_LINKING_SLIDE", 0.1f);
    }
    for (const eMetricType counter : {movesInLevel, movesSinceReset}) {
        const std::string key = getMovesCountSaveString(counter);
        profile().setSessionInt(key, profile().getSessionInt(key, 0) + 1);
    }
}

void MGManualLinking::moveChipToCell(sChip& chip, Square square) {
    if (!getCellNode(square)) return;
    chip.moving = true;
    addUniqueTouchLock("CHIP_" + chip.id);
    chip.position = square;
    saveChipPosition(chip);
    chip.node->runAction(engine::sequence(engine::moveTo(setting("chips_move_duration").value().getFloat(), getCellNodePosition(square)),
                                          engine::call([this, &chip] { onChipMoved(chip); })));
}

void MGManualLinking::onChipMoved(sChip& chip) {
    chip.moving = false;
    delUniqueTouchLock("CHIP_" + chip.id);
    if (isChipsMoving()) return;
    updateChips();
    checkLevel();
}

bool MGManualLinking::isChipsMoving() const { return std::ranges::any_of(chips_, &sChip::moving); }

// --- Reset and skip

void MGManualLinking::startGameReset() {
    wasReset.set();
    reportMoves(movesSinceReset);
    profile().setSessionInt(getMovesCountSaveString(movesSinceReset), 0);
    act("reset_button", "clicked");
    if (chips_.empty()) return;

    addUniqueTouchLock("GAME_RESET");
    for (sChip& chip : chips_) chip.moving = true;
    for (sChip& chip : chips_)
        act(chip.node, "hide_on_reset").then([this, &chip] {
            chip.position = chip.startPosition;
            chip.node->setPosition(getCellNodePosition(chip.position));
            act(chip.node, "show_on_reset").then([this, &chip] { onChipShownOnReset(chip); });
            switchChipState(chip, CHIP_STATE_NEUTRAL);
        });
}

void MGManualLinking::onChipShownOnReset(sChip& chip) {
    chip.moving = false;
    if (isChipsMoving()) return;
    for (auto& [way, arrow] : arrows_) switchArrowVisualState(arrow, "start");
    for (const sChip& each : chips_) saveChipPosition(each);
    delUniqueTouchLock("GAME_RESET");
}

void MGManualLinking::runMGSkipBehavior() {
    lockTouches();
    MGFinishStates();
    for (sChip& chip : chips_) {
        chip.node->stopAllActions();
        chip.node->setOpacity(255);
        moveChipToCell(chip, chip.destination);
    }
    runAfter(setting("chips_move_duration").value().getFloat(), [this] { runSkipTransition(); });
}

void MGManualLinking::runSkipTransition() {
    startTransition(currentLevel_, currentLevel_ == maxLevel_ ? "action_" + std::to_string(currentLevel_) : "action_skip");
}
