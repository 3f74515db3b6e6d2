#include "Classes/MiniGames/Arcade/MGFreddieGame.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Random.h"
#include "engine/input/Events.h"

using engine::Node;
using engine::randomInt;
using engine::Vec2;

namespace {

constexpr RoadLine::Pace roadPace{16, 4, 1.1f, 1.5f}, obstaclePace{144, 36, 1.1f, 1.5f}, desertPace{4, 2, 1, 1}, cloudPace{60, 60, 1, 1};
constexpr std::pair<const char*, RoadLine::Pace> scenery[] = {{"desert_r", desertPace}, {"desert_l", desertPace}, {"trees_l", roadPace}, {"trees_r", roadPace},
                                                              {"clouds_up", cloudPace}, {"clouds_down", cloudPace}, {"road_cp", roadPace}, {"road", roadPace}};
const std::string sideNames[] = {"left", "middle", "right"};
// By the number of a pattern, the sides that may carry obstacles.
constexpr std::string_view sidePatterns[] = {"...", "X..", ".X.", "..X", "X.X", ".XX", "XX."};
constexpr float blockTime = 0.2f, swerveTime = 0.2f;

bool isNamed(const Node& node, std::string_view part) { return node.getName().find(part) != std::string::npos; }

// Every other time none; else some, and at least one.
void plantTrees(Node& unit) {
    const bool isWooded = randomInt(0, 1) == 1;
    bool any = false;
    for (const auto& tree : unit.getChildren()) {
        tree->setVisible(isWooded && (randomInt(0, 1) == 1 || (!any && tree == unit.getChildren().back())));
        any |= tree->isVisible();
    }
}

void chooseObstacle(RoadLine::Unit& unit) {
    const Node::Children& variants = unit.node->getChildren();
    const std::string number = std::to_string(randomInt(0, std::max(static_cast<int>(variants.size()) - 1, 0)));
    for (const auto& variant : variants) {
        variant->setVisible(isNamed(*variant, number));
        if (!variant->isVisible()) continue;
        unit.isFence = isNamed(*variant, "fence");
        if (Node* fence = variant->getChildByName("fence")) {
            fence->setOpacity(255);
            fence->setVisible(true);
        }
    }
}

} // namespace

// --- The scenery

void MGFreddieGame::initLines() {
    hide("clipper_screen/finish_flags");
    const auto line = [this](Name name) { return nodeOf("clipper_screen/" + name); };
    for (size_t type = 0; type < AP_COUNT; ++type) appearances_[type] = RoadLine(line(scenery[type].first), scenery[type].second);
    for (size_t side = 0; side < roadSides_.size(); ++side) roadSides_[side].blockers = RoadLine(line("blockers_" + sideNames[side]), obstaclePace);
    if (Node* progress = nodeOf("hp_mini_map/hp_mini_map_car")) {
        miniMapCarStart_ = progress->getPosition();
        progress->setPosition(miniMapPlace(stepsCount_));
    }
}

void MGFreddieGame::eachLine(void (RoadLine::*deed)()) {
    for (RoadLine& line : appearances_) (line.*deed)();
    for (sRoadSideInfo& side : roadSides_) (side.blockers.*deed)();
}

void MGFreddieGame::runAppearance(eAppearanceType type) { appearances_[type].run([this, type] { resetAppearance(type); }); }

void MGFreddieGame::resetAppearance(eAppearanceType type) {
    RoadLine& line = appearances_[type];
    if (!line.recycle(1.85f)) return;
    if (type == AP_TREES_L || type == AP_TREES_R) {
        plantTrees(*line.farUnit()->node);
        line.farUnit()->node->setVisible(!finishLineStarted_);
    }
    runAppearance(type);
}

void MGFreddieGame::runFinishLine() {
    gameOver_ = finishLineStarted_ = true;
    appearances_[AP_ROAD_CP].setSpeed(8);
    appearances_[AP_ROAD_CP].run([this] {
        onceAfter("FINISH_PASSED", 0.5f, [this] { hide("clipper_screen/road_cp"); });
        if (hp_ > 0 && !isMGComplete()) finishGame();
    });
    eachLine(&RoadLine::dropSpeed);
    onceAfter("STOP_SPEED", 1.5f, [this] { stopSpeed(); });
}

// For the run after one that was lost on the last yards.
void MGFreddieGame::undoFinishLine() {
    finishLineStarted_ = false;
    if (!isTimerRunning("STOP_SPEED")) playSound("GAME_ENGINE_LOOP");
    stopTimer("STOP_SPEED");
    stopTimer("FINISH_PASSED");
    appearances_[AP_ROAD_CP].rewind();
    show("clipper_screen/road_cp");
    eachLine(&RoadLine::dropSpeed);
}

void MGFreddieGame::stopSpeed() {
    stopSound("GAME_ENGINE_LOOP");
    eachLine(&RoadLine::stop);
}

// --- Obstacles

// A step takes two passes of the obstacle lines.
void MGFreddieGame::generateBlockers() {
    if (!std::exchange(generationArmed_, true) || gameOver_) return;
    if (stepsCount_ >= std::ssize(steps_)) return runFinishLine();
    generationArmed_ = false;
    stepBlockersLimit_ = steps_[static_cast<size_t>(stepsCount_)];
    const auto number = static_cast<size_t>(sides_[static_cast<size_t>(stepsCount_)]);
    const std::string_view pattern = sidePatterns[stepBlockersLimit_ != 0 && number < std::size(sidePatterns) ? number : 0];
    save(); // a step that is left is driven again
    ++stepsCount_;

    if (Node* progress = nodeOf("hp_mini_map/hp_mini_map_car")) {
        progress->stopAllActions();
        progress->runAction(engine::moveTo(2.5, miniMapPlace(stepsCount_)));
    }
    if (stepBlockersLimit_ > 0) playSound("GAME_CAR_PASS" + std::to_string(randomInt(1, 2)));
    for (size_t side = 0; side < roadSides_.size(); ++side) {
        roadSides_[side].active = pattern[side] == 'X';
        if (roadSides_[side].active) act("clipper_screen/flares/" + std::to_string(side + 1) + "_flare", "show");
    }
}

Vec2 MGFreddieGame::miniMapPlace(int steps) const {
    const float notch = nodeOf("hp_mini_map")->getContentSize().height / static_cast<float>(steps_.size() + 3);
    return miniMapCarStart_ + Vec2(0, notch * static_cast<float>(steps));
}

void MGFreddieGame::runBlockers(eRoadSideType side) { roadSides_[side].blockers.run([this, side] { resetBlockers(side); }); }

void MGFreddieGame::resetBlockers(eRoadSideType side) {
    if (side == RS_LEFT) generateBlockers();
    sRoadSideInfo& road = roadSides_[side];
    if (!road.blockers.recycle(1)) return;

    RoadLine::Unit &coming = *road.blockers.farUnit(), &atCar = *road.blockers.nearUnit();
    coming.node->setVisible(activeBlockers_ < stepBlockersLimit_ && road.active && !gameOver_);
    if (coming.node->isVisible()) {
        ++activeBlockers_;
        chooseObstacle(coming);
    }
    if (atCar.node->isVisible()) {
        road.blocked = true;
        road.byFence = atCar.isFence;
        runAfter(blockTime, [this, side] { unblockRoadBlocker(side); });
    }
    runBlockers(side);
}

void MGFreddieGame::unblockRoadBlocker(eRoadSideType side) {
    roadSides_[side].blocked = hitFlag_ = false;
    --activeBlockers_;
}

bool MGFreddieGame::isThreatened(eRoadSideType side) const {
    const auto isComing = [](const RoadLine::Unit& unit) { return unit.index == 0 && unit.node->isVisible(); };
    return roadSides_[side].blocked || std::ranges::any_of(roadSides_[side].blockers.units(), isComing);
}

// --- The car

// A swipe tells the direction; a tap, by the side of the car that it falls on.
void MGFreddieGame::steer(const QVCatcherNode& controls, const Touch& touch) {
    constexpr float carShares[] = {1 / 3.0f, 0.5f, 2 / 3.0f};
    float way = touch.location.x - touch.start.x;
    if (std::abs(way) <= static_cast<float>(param("min_swipe").valueOr(0)))
        way = controls.convertToNodeSpace(touch.location).x - controls.getContentSize().width * carShares[side_];
    if (way == 0 || side_ == (way < 0 ? RS_LEFT : RS_RIGHT)) return;
    playSound(way < 0 ? "GAME_TURN_LEFT" : "GAME_TURN_RIGHT");
    moveCar(static_cast<eRoadSideType>(way < 0 ? side_ - 1 : side_ + 1));
}

void MGFreddieGame::moveCar(eRoadSideType side) {
    Node *car = nodeOf("car"), *place = nodeOf("car_pos_" + sideNames[side]);
    if (!car || !place) return;
    // The picture for the left side is that of a car heading right.
    showCarImage(side > side_ ? "left" : "right");
    prevSide_ = std::exchange(side_, side);
    controlsLocked_ = true;
    const auto arrived = [this] {
        controlsLocked_ = false;
        showCarImage(sideNames[side_]);
    };
    car->stopAllActions();
    car->runAction(engine::sequence(engine::moveTo(swerveTime, place->getPosition()), engine::call(arrived)));
    act(car, "run");
}

void MGFreddieGame::showCarImage(Name image) {
    for (const auto& child : nodeOf("car")->getChildren())
        if (child->getName() != "bonus") child->setVisible(child->getName() == image);
}

// A fence breaks and costs one point; a car costs one at every tick, but pushes the player aside.
void MGFreddieGame::updateCollision() {
    sRoadSideInfo& road = roadSides_[side_];
    if (!road.blocked || hp_ < 1 || isMGComplete()) return;
    eachLine(&RoadLine::dropSpeed);
    if (std::exchange(hitFlag_, true) && road.byFence) return;
    playSound(road.byFence ? "GAME_HIT_WOOD" : "GAME_HIT_CAR");
    decreaseHP();
    act(road.blockers.nearUnit()->node, "crash");
    if (!road.byFence) dropCarMove();
}

void MGFreddieGame::dropCarMove() {
    for (const eRoadSideType side : {prevSide_, RS_MIDDLE, RS_RIGHT, RS_LEFT})
        if (!roadSides_[side].blocked) return moveCar(side);
}
