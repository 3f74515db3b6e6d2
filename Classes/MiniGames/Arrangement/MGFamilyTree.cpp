/*
 * Runs the game of fitting plates into a frame, from opening and restoring it to the win or the
 * skip. A touch lifts a plate from the frame or a box into heldPlate_, and its release places the
 * plate, sends it back or returns it to the rolodex. After a change in the frame the loose plates
 * settle, the cells are saved, and once the flights are over the placed plates are locked and the
 * win is tested. The cells in stack_ decide the game, while the nodes follow them, often later by
 * a flight.
 */
#include "Classes/MiniGames/Arrangement/MGFamilyTree.h"

#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"
#include "engine/input/Events.h"
#include "engine/ui/Button.h"

#include <algorithm>
#include <utility>

using namespace sessions;
using engine::Node;
using engine::Vec2;

namespace {

const SceneLogic<MGFamilyTree> familyTree{"MG_FAMILY_TREE", {"DEFAULT"}};

constexpr Flag gameInited{"GAME_INITED"};
constexpr Saved<int> movesCount{"MOVES_COUNT"}, resetsCount{"RESETS_COUNT"};

} // namespace

// --- Opening

void MGFamilyTree::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    root_ = getContainer()->getContainerNode();
    tapZone_ = nodeOf("cr_tap_zone");
    if (tapZone_) {
        initMGParams();
        initPlayfield();
    }
    // Without a tap zone or a valid table there are no plates, and no touch or button handler is
    // set up.
    if (stack_.plates.empty()) return engine::logError("[MGFamilyTree] there are no plates");

    // Touches are turned into the space of root_, where the plates and the grid origin lie.
    const auto inScene = [this](const Touch& touch) { return root_->convertToNodeSpace(touch.location); };
    listenToTouches(root_, {.began = [=, this](Touch& touch) { return onTouchBegan(inScene(touch)); },
                            .moved = [=, this](Touch& touch) { onTouchMoved(inScene(touch)); },
                            .ended = [=, this](Touch& touch) { onTouchEnded(inScene(touch)); }});
    if (auto* button = nodeOf<engine::Button>("reset_btn"))
        button->setTouchCallback([this](engine::Widget&, engine::TouchPhase phase) {
            if (phase == engine::TouchPhase::Ended) onResetBtnPressed();
        });
    // The flag is set when the scene has first appeared, so a first opening has nothing to load.
    if (gameInited) loadMGState();
    // Comes after loading, because the rolodex takes just the plates that have no cells.
    createRolodex();
}

void MGFamilyTree::onAnimateSceneAppearanceEnded() {
    MGSessionLogic::onAnimateSceneAppearanceEnded();
    if (stack_.plates.empty()) return;
    gameInited.set();
    runAfter(param("game_delay").valueOr(1.0f), [this] {
        // Until the delay is over, onTouchBegan refuses touches.
        ready_ = true;
        enable("cr_left_box", "cr_right_box", "cr_left_arrow", "cr_right_arrow");
    });
}

void MGFamilyTree::loadMGState() {
    std::map<int, Cells> saved;
    // Cells are gathered by plate in the order of targetCells, so that each piece gets its own
    // cell back. Empty cells collect under 0.
    for (int row = 0; row < rowsMax_; ++row)
        for (int col = 0; col < colsMax_; ++col) saved[profile().getSessionInt("NODE_NAME" + Square{row, col}.name(), 0)].push_back({row, col});
    for (auto& [id, plate] : stack_.plates) {
        // A plate with the wrong number of saved cells stays loose. That includes one that was in
        // the hand when the game was left, since lifting it saves its cells as empty.
        if (saved[id].size() != plate.targetCells.size()) continue;
        plate.currentCells = saved[id];
        plateNodes_[id].layers.setPosition(centerOf(plate.currentCells));
    }
    checkPlatesArePlaced(false);
}

void MGFamilyTree::setCellsOccupied(int id, const Cells& cells) {
    stack_.plates[id].currentCells = cells;
    saveCells();
}

void MGFamilyTree::saveCells() const {
    for (int row = 0; row < rowsMax_; ++row)
        for (int col = 0; col < colsMax_; ++col) {
            const std::string key = "NODE_NAME" + Square{row, col}.name();
            // Only cells whose plate has changed are written.
            if (const int id = stack_.occupant({row, col}); id != profile().getSessionInt(key, 0)) profile().setSessionInt(key, id);
        }
}

// --- Moves

bool MGFamilyTree::onTouchBegan(const Vec2& point) {
    if (!ready_) return false;
    touchStart_ = point;
    // A touch outside the frame is still accepted, because the drags and swipes that begin on a
    // box need its later moves.
    if (heldPlate_ || !tapZone_->getBoundingBox().contains(point)) return true;
    for (const auto& [id, plate] : stack_.plates) {
        if (plate.locked || plate.currentCells.empty() || !plateNodes_[id].pieces->getBoundingBox().contains(point)) continue;
        // Remembered before the cells are cleared. Clearing them lets the plate be put down over
        // its own old place.
        takenFromCells_ = plate.currentCells;
        setCellsOccupied(id, {});
        hold(id, point);
        updatePlateBorders();
        break;
    }
    return true;
}

void MGFamilyTree::onTouchMoved(const Vec2& point) {
    if (heldPlate_) return plateNodes_[heldPlate_].layers.setPosition(point + dragOffset_);
    if (!pressedBox_) return;
    const Rolodex::Side side = *pressedBox_;
    // Upwards past the threshold takes the plate out; sideways, a box turns when pulled towards
    // the other one. For the right box a way.x of -50 counts as 50.
    const Vec2 way = point - touchStart_;
    if (way.y > verticalDragThreshold_ && rolodex_.shown()[side]) {
        pressedBox_.reset();
        // An empty list tells onTouchEnded that the plate came from a box.
        takenFromCells_.clear();
        hold(rolodex_.take(side), point);
        showBox(side);
    } else if ((side == Rolodex::Left ? way.x : -way.x) > horizontalSwipeThreshold_) {
        swipeRolodex(side);
    }
}

void MGFamilyTree::hold(int id, const Vec2& point) {
    heldPlate_ = id;
    CompositeNode& layers = plateNodes_[id].layers;
    layers.setVisible(true);
    layers.setLocalZOrder(activeZOrder);
    layers.setPosition(point + dragOffset_);
    setPlateActive(id, true);
    playSound("MG_FAMILY_TREE_PIECE_UP");
}

void MGFamilyTree::onTouchEnded(const Vec2& point) {
    pressedBox_.reset();
    const int id = std::exchange(heldPlate_, 0);
    if (!id) return;
    // The plate's centre decides, not the finger. The list is tested here because
    // returnPlateToPlayfield empties it.
    const bool isOverFrame = tapZone_->getBoundingBox().contains(point + dragOffset_), cameFromFrame = !takenFromCells_.empty();

    // A plate that fits stays. One from the frame that doesn't fit goes back to its old cells if
    // it is over the frame or the shown pair is full; otherwise the plate goes to the rolodex.
    if (isOverFrame && tryPlacingPlateOnPlayfield(id)) {
        updatePlayfieldAfterMove();
    } else if (cameFromFrame && (isOverFrame || rolodex_.isShownPairFull())) {
        if (!isOverFrame && isOverBox(id)) showIdleBBT("BB_31_MG_01");
        returnPlateToPlayfield(id);
    } else {
        returnPlateToRolodex(id, true);
        // The gap it left may let other plates fall.
        if (cameFromFrame) updatePlayfieldAfterMove();
    }
    rolodex_.checkRolodexEndEmptyPairs();
}

// The first piece says where the plate lies, so that it can't come apart on the edge between two cells.
bool MGFamilyTree::tryPlacingPlateOnPlayfield(int id) {
    Cells cells = stack_.plates[id].targetCells;
    // One shift, rounded to whole cells, serves all the pieces. With cells of 100 by 100, a shift
    // of (130, -40) means one column on and the same row.
    const Vec2 shift = plateNodes_[id].pieces->getPosition() - centerOf(cells);
    for (Square& cell : cells) {
        cell = {cell.row + static_cast<int>(std::lround(shift.y / cellSize_.height)), cell.col + static_cast<int>(std::lround(shift.x / cellSize_.width))};
        // Only a copy has been changed so far, so a refusal leaves the plate without cells, as it
        // was in the hand.
        if (!cell.isWithin(rowsMax_, colsMax_) || stack_.occupant(cell)) return false;
    }
    placePlateOnPlayField(id, cells);
    return true;
}

void MGFamilyTree::placePlateOnPlayField(int id, const Cells& cells) {
    plateNodes_[id].layers.setPosition(centerOf(cells));
    plateNodes_[id].layers.setLocalZOrder(placedZOrder);
    playSound("MG_FAMILY_TREE_PIECE_DOWN");
    setCellsOccupied(id, cells);
}

void MGFamilyTree::returnPlateToPlayfield(int id) {
    // The flight keeps its own copy, as the member is used again by the next drag. The cells stay
    // empty until the plate lands.
    const Cells cells = std::exchange(takenFromCells_, {});
    fly(id, centerOf(cells), 0, travelTime(id, centerOf(cells), returnSpeed_), [this, id, cells] {
        placePlateOnPlayField(id, cells);
        updatePlateBorders();
    });
}

void MGFamilyTree::updatePlayfieldAfterMove() {
    // Plates that go back to their old cells don't come here, so they don't count as moves.
    movesCount.set(movesCount + 1);
    const float freezeTime = param("freeze_time").valueOr(0.0f), fallSpeed = param("template_decending_speed").valueOr(0.3f);
    float longest = 0;
    // After settle() currentCells already holds the new places, and the flights only bring the
    // nodes there.
    for (const int id : stack_.settle()) {
        const Vec2 target = centerOf(stack_.plates[id].currentCells);
        const float seconds = travelTime(id, target, fallSpeed);
        fly(id, target, freezeTime, seconds, [this] { playSound("MG_FAMILY_TREE_PIECE_PLACE"); });
        // With a freeze of 0.2 and flights of 0.3 and 0.5 seconds, the check below waits 0.7. If
        // nothing falls, it waits 0.
        longest = std::max(longest, freezeTime + seconds);
    }
    saveCells();
    if (longest > 0) playSound("MG_FAMILY_TREE_PIECE_FALL");
    addTouchLock();
    runAfter(longest, [this] {
        delTouchLock();
        checkPlatesArePlaced(true);
    });
}

void MGFamilyTree::checkPlatesArePlaced(bool animate) {
    if (isMGComplete()) return;
    for (const int id : stack_.lockPlacedPlates())
        if (animate) play(plateNodes_[id].highlight, "action");
    // Done before the test for the win, so that the finished picture has its borders updated too.
    updatePlateBorders();
    if (!stack_.isSolved()) return;
    lockTouches();
    MGCompleteFinishCondition();
    SendEndGameMetrics();
    winMG(1);
}

float MGFamilyTree::travelTime(int id, const Vec2& target, float speed) const {
    return speed * plateNodes_.at(id).pieces->getPosition().distance(target) / screenSize().height;
}

void MGFamilyTree::fly(int id, const Vec2& target, float wait, float seconds, Sequel landed) {
    addTouchLock();
    plateNodes_[id].layers.runAction(engine::sequence(engine::delay(wait), engine::moveTo(seconds, target)));
    // The end is timed on one layer alone, so that landed runs once and not for each layer. The
    // lock is released first, which pairs it with the one taken above.
    plateNodes_[id].pieces->runAction(engine::sequence(engine::delay(wait + seconds), engine::call([this, landed] {
        delTouchLock();
        landed();
    })));
}

// --- Reset, skip and the end

// The topmost plates go first, and so get the shown page.
void MGFamilyTree::onResetBtnPressed() {
    // Empty means that no plate went back, which a time of 0 could not tell apart from a plate
    // already at its box.
    std::optional<float> longest;
    for (int row = rowsMax_ - 1; row >= 0; --row)
        for (int col = 0; col < colsMax_; ++col)
            if (const int id = stack_.occupant({row, col}); id && !stack_.plates[id].locked) {
                // Clearing the cells at once keeps a plate that covers several of them from being
                // sent back twice.
                setCellsOccupied(id, {});
                longest = std::max(longest.value_or(0), returnPlateToRolodex(id, true));
            }
    if (!longest) return;
    rolodex_.checkRolodexEndEmptyPairs();
    resetsCount.set(resetsCount + 1);
    updatePlateBorders();
    lockMainGui();
    runAfter(*longest, [this] { unlockMainGui(); });
}

void MGFamilyTree::runMGSkipBehavior() {
    lockTouches();
    SendEndGameMetrics();
    // The plates are first put back without flights, so that skipMG() starts with a frame that
    // holds none of them.
    runSceneCurtain("SKIP_MG", [this] { resetGameBeforeSkip(); }, [this] { skipMG(); });
}

// Unlike a reset by the button, this takes the locked plates too.
void MGFamilyTree::resetGameBeforeSkip() {
    for (const auto& [id, plate] : stack_.plates)
        if (!plate.currentCells.empty()) {
            setCellsOccupied(id, {});
            returnPlateToRolodex(id, false);
        }
}

// From the bottom up, each flight quicker than the last.
void MGFamilyTree::skipMG() {
    constexpr float margin = 0.1f;
    // The solved copy is there only to give the order of the flights; the real plates get their
    // cells as they land.
    PlateStack solved = stack_;
    for (auto& [id, plate] : solved.plates) plate.currentCells = plate.targetCells;

    float speed = returnSpeed_ * 3, start = 0;
    for (const int id : solved.fromTheBottom()) {
        const Vec2 target = centerOf(stack_.plates[id].targetCells);
        // The factor is applied before each flight, so with a returnSpeed_ of 0.5 and a ratio of
        // 0.9 the speeds are 1.35, 1.215 and so on.
        const float seconds = travelTime(id, target, speed *= param("skip_acceleration_ratio").valueOr(0.9f));
        runAfter(start, [=, this] {
            CompositeNode& layers = plateNodes_[id].layers;
            layers.setVisible(true);
            layers.setLocalZOrder(hiddenZOrder);
            setPlateActive(id, true);
            // A plate in a shown box is taken out, so that it isn't seen both there and in flight,
            // and it flies in front. The others keep the hidden order.
            for (const Rolodex::Side side : {Rolodex::Left, Rolodex::Right})
                if (rolodex_.shown()[side] == id) {
                    rolodex_.take(side);
                    showBox(side);
                    layers.setLocalZOrder(activeZOrder);
                }
            fly(id, target, margin, seconds, [this, id] {
                placePlateOnPlayField(id, stack_.plates[id].targetCells);
                updatePlateBorders();
            });
        });
        // The next plate starts when this one lands, as its flight includes the margin as a wait.
        start += seconds + margin;
    }
    // No flight here leads to checkPlatesArePlaced(), so the win is started by this line alone,
    // 0.3 seconds after the last landing.
    winMG(start + 0.3f);
}

void MGFamilyTree::SendEndGameMetrics() const {
    reportCount(eMetricType::MG_FAMILY_TREE_LEVEL_FINISH, movesCount);
    reportCount(eMetricType::MG_FAMILY_TREE_LEVEL_RESTART, resetsCount);
}

void MGFamilyTree::winMG(float delay) {
    // The scene is left one second after the lines have finished playing.
    runAfter(delay, [this] { play("anim_lines", "action").then([this] { runAfter(1, leaving()); }); });
}
