/*
 * Runs the crawl on two screens that take turns: one in front, the other filled behind it. A
 * tapped arrow goes through moveToDirection to moveToPosition, which locks input, moves the stand
 * and fills the hidden screen; two animation tracks then bring that screen forward, and
 * finishSwitchingScreens swaps the pointers and unlocks. Each turn's stand is saved under its turn
 * number, so going back reloads an earlier one. Skipping jumps to the exit behind a curtain
 * instead, and the curtain callbacks do the switch.
 */
#include "Classes/MiniGames/Vents/MGVentNavigation.h"

#include "Classes/Gui/Helper.h"
#include "Classes/MiniGames/ChapterEnd.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/SceneTools/SceneCurtainListener.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

using sessions::profile;
using std::to_string;

namespace {

constexpr int frontZ = 30, backZ = 20;
const std::string skipCurtain = "MG_SKIP";

// Answers a shared empty map for a setting that is no map, so callers can loop over the result
// without a check.
const BValue::Map& membersOf(Setting object) {
    static const BValue::Map none;
    return object.is<BValue::Map>() ? object.value().getValueMap() : none;
}

} // namespace

// --- Opening

void MGVentNavigation::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    initMGParams();
    initPhone();
    for (const eDirections direction : {LEFT, TOP, RIGHT}) Helper::cloneActions(nodeOf(arrowOf(BOTTOM)), nodeOf(arrowOf(direction)));
    currentScreen_ = createScreen("screen1", frontZ);
    nextScreen_ = createScreen("screen2", backZ);
    // The second screen starts unseen; it first appears when a move or a skip brings it forward.
    if (nextScreen_) nextScreen_->setOpacity(0);
    // Without a grid currentCell_ stays null, and that null is what makes taps and the skip back
    // off later.
    if (!grids_.empty()) loadMGState();
    if (!currentCell_) engine::logError("[MGVentNavigation] %s has no vents to start in", sceneID.c_str());
}

void MGVentNavigation::initMGParams() {
    setting("zoom_level").into(zoomLevel_);
    setting("gps_move_duration_before_rotation").into(gpsMoveDurationBeforeRotation_);
    setting("gps_rotation_duration").into(gpsRotationDuration_);
    setting("gps_move_duration_after_rotation").into(gpsMoveDurationAfterRotation_);
    setting("gps_fade_duration").into(gpsFadeDuration_);
    setting("skip_fade_in_duration").into(skipFadeInDuration_);
    setting("skip_fade_out_duration").into(skipFadeOutDuration_);
    setting("bbt_delay").into(bbtDelay_);
    for (const auto& [id, gate] : membersOf(setting("gates_info"))) {
        const auto text = [&gate](const char* key) { return Setting(gate)[key].valueOr(std::string()); };
        gates_[id] = {text("left_unlocker"), text("right_unlocker"), engine::split(text("patches"), '_'), text("gate_type")};
    }
    // The order of this loop gives the layouts their numbers, which the saved choice refers to. An
    // entry that is no vector takes up no number.
    for (const auto& [name, grid] : membersOf(setting("ventilation_grids")))
        if (grid.checkType(BValue::VECTOR)) grids_.emplace_back(setting("rows_max").valueOr(11), setting("cols_max").valueOr(11), Setting(grid).table());
}

void MGVentNavigation::loadMGState() {
    // A saved choice outside the list is pulled in: with two grids, 5 becomes 1 and -1 becomes 0.
    // The caller must have checked that there is a grid, as clamp needs an upper bound not below
    // the lower one.
    layoutIndex_ = static_cast<size_t>(std::clamp<int>(choice, 0, static_cast<int>(grids_.size()) - 1));
    // A saved position that is no vent in this layout sends the player back to turn 0.
    if (!getGrid().getVentData(loadStand(currentTurn).position)) currentTurn.set(0);
    stand_ = loadStand(currentTurn);
    currentCell_ = getGrid().getVentData(stand_.position);
    if (!currentCell_) return;
    initVentScreen(currentScreen_);
    if (currentCell_->type == VentGrid::FAN) playSound("MG_VENT_NAVIGATION_FAN");
    showArrows();
    initGPS();
    placeGPS();
}

// Starts from the start cell facing TOP and replaces each part that has a usable save. "3_4" under
// POSITION5 puts turn 5 in column 3, row 4. A missing rotation reads as -1, fails the range check
// and leaves TOP.
VentGrid::Stand MGVentNavigation::loadStand(int turn) const {
    VentGrid::Stand stand{getGrid().findPosition(VentGrid::START)};
    if (const Texts place = engine::split(profile().getSessionString("POSITION" + to_string(turn), ""), '_'); place.size() >= 2)
        stand.position = {engine::toInt(place[0]), engine::toInt(place[1])};
    if (const int facing = profile().getSessionInt("ROTATION" + to_string(turn), -1); facing >= TOP && facing <= LEFT)
        stand.rotation = static_cast<eDirections>(facing);
    return stand;
}

// Writes the stand as it is now, so stand_ must already hold the target. After going back from
// turn 5 to 4, the next step forward overwrites the old entry of turn 5.
void MGVentNavigation::saveStand(int turn) const {
    profile().setSessionString("POSITION" + to_string(turn), stand_.position.key());
    profile().setSessionInt("ROTATION" + to_string(turn), stand_.rotation);
    currentTurn.set(turn);
}

// --- Gates

bool MGVentNavigation::isThrown(Name switchID) { return switchID.empty() || !profile().getSessionBool("GATE_SWITCH_" + switchID, true); }

const MGVentNavigation::sGateInfo* MGVentNavigation::gateOf(const Cell& cell) const {
    return cell.type == VentGrid::GATE && gates_.contains(cell.id) ? &gates_.at(cell.id) : nullptr;
}

// Both locks must be thrown, and an empty unlocker counts as thrown. A gate cell whose id has no
// entry in gates_ is not locked.
bool MGVentNavigation::isGateLocked(const Cell& cell) const {
    const sGateInfo* gate = gateOf(cell);
    return gate && !(isThrown(gate->leftUnlocker) && isThrown(gate->rightUnlocker));
}

void MGVentNavigation::throwSwitch() {
    Node* cable = getChildByPath(currentScreen_, "gate_switch/anim_cable");
    if (!cable) return;
    const std::string& id = currentCell_->id;
    // False means thrown: isThrown takes a missing flag for true, a switch not yet used.
    profile().setSessionBool("GATE_SWITCH_" + id, false);
    play(cable, "action_1").thenLoop("idle_2");
    // With the catcher off, another tap can't count the same gates again.
    disable("cr_gate_switch");

    // The switch is saved by now, so isGateLocked below sees its new state. A gate with two locks
    // is counted at the second switch, since after the first it is still locked.
    const auto isItsGate = [&](const Cell& cell) { return gateOf(cell) && (gateOf(cell)->leftUnlocker == id || gateOf(cell)->rightUnlocker == id); };
    for (const std::vector<Cell>& row : getGrid().getRows())
        if (const auto gate = std::ranges::find_if(row, isItsGate); gate != row.end() && !isGateLocked(*gate)) gatesOpenCount.set(gatesOpenCount + 1);
}

// --- Taps

std::string MGVentNavigation::arrowOf(eDirections direction) { return std::array{"arrow_top", "arrow_right", "arrow_bottom", "arrow_left"}[direction]; }

void MGVentNavigation::showArrows() {
    for (const eDirections direction : VentGrid::allDirections) {
        if (currentCell_->directions[direction]) act(arrowOf(direction), "show");
        // The arrow towards a locked gate is shown, but its catcher stays off, so it can't be
        // tapped.
        setEnabled("cr_" + arrowOf(direction), currentCell_->directions[direction] && !(direction == TOP && isGateLocked(*currentCell_)));
    }
}

// Reads the ways of the cell being left, so it has to run before currentCell_ changes.
void MGVentNavigation::hideArrows(eDirections tapped) {
    for (const eDirections direction : VentGrid::allDirections) {
        if (!currentCell_->directions[direction]) continue;
        stop(arrowOf(direction), "show");
        act(arrowOf(direction), direction == tapped ? "tap" : "hide");
        disable("cr_" + arrowOf(direction));
    }
}

void MGVentNavigation::onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) {
    if (!currentCell_ || isMGComplete()) return;
    const std::string& name = catcher->getName();
    for (const eDirections direction : VentGrid::allDirections)
        if (name == "cr_" + arrowOf(direction)) return moveToDirection(direction);
    if (name == "cr_gate_switch") {
        throwSwitch();
    } else if (name == "cr_exit") {
        disable("cr_exit");
        // Once the game is complete, the check at the top turns further taps away.
        MGCompleteFinishCondition();
        lockTouches();
        finishGame();
        act(currentScreen_, "move_exit").then(leaving());
    } else if (name.find("bbt") != std::string::npos && !isTimerRunning("HINT_PAUSE")) {
        showHint(firstOf({{name == "cr_dead_end_bbt", "BB_MG_37_08"}, {name.starts_with("cr_genie_bbt"), "BB_MG_37_01"}, {name == "cr_gate_bbt", "BB_MG_37_02"}}));
    }
}

void MGVentNavigation::showHint(Name textID) {
    // The timer does nothing when it ends. While it runs, onCatcherClickUp ignores taps on the
    // hint catchers.
    onceAfter("HINT_PAUSE", bbtDelay_, [] {});
    if (!textID.empty()) showIdleBBT(textID);
}

// --- Crawling

void MGVentNavigation::moveToDirection(eDirections direction) {
    // The first turn at the marked junction settles the layout.
    if (currentCell_->type == VentGrid::REGULAR && currentCell_->id == "1" && once(choiceMade) && direction == RIGHT && grids_.size() > 1) {
        // Any other direction has used up the flag too, so a right turn on a later visit leaves
        // layout 0 in place. From here getGrid() answers the new layout, and the step below is
        // taken in it from the same position.
        layoutIndex_ = 1;
        choice.set(1);
        initGPS();
    }
    // Going back on turn 5 loads the stand of turn 4, with the facing held then; the other
    // directions make turn 6.
    const int turn = currentTurn + (direction == BOTTOM ? -1 : 1);
    if (!moveToPosition(direction == BOTTOM ? loadStand(turn) : getGrid().step(stand_, direction), direction)) return;
    saveStand(turn);
    updateGPS(direction);
    // The track is copied into the callbacks because they run after this method has returned.
    const std::string track = trackOfMove(direction);
    act(currentScreen_, track).then([this, track] {
        startSwitchingScreens();
        act(nextScreen_, track + "_end").then([this] { finishSwitchingScreens(); });
    });
}

// Changes nothing when the target is no vent, so a caller can still turn to something else. On
// success input stays locked until finishSwitchingScreens.
bool MGVentNavigation::moveToPosition(const VentGrid::Stand& target, eDirections direction) {
    const Cell* cell = getGrid().getVentData(target.position);
    if (!cell) {
        engine::logError("[MGVentNavigation] a way leads out of the vents, to %s", target.position.key().c_str());
        return false;
    }
    lockTouches();
    lockMainGui();
    hideArrows(direction);
    savedMoves.set(savedMoves + 1);
    // Stores the target and keeps the old facing in one step; trackOfMove needs both.
    previousRotation_ = std::exchange(stand_, target).rotation;
    currentCell_ = cell;
    initVentScreen(nextScreen_);
    playAnySound("MG_VENT_NAVIGATION_CRAWL", 1, 3);
    return true;
}

std::string MGVentNavigation::trackOfMove(eDirections direction) const {
    if (direction != BOTTOM) return direction == TOP ? "move_forward" : direction == RIGHT ? "move_right" : "move_left";
    // Going back undoes the turn that led here. If the player faced TOP and had turned left, they
    // now go from LEFT to TOP; LEFT turned right is TOP, so the track is "move_back_left".
    if (stand_.rotation == previousRotation_) return "move_back";
    return stand_.rotation == VentGrid::getRotatedDirection(previousRotation_, RIGHT) ? "move_back_left" : "move_back_right";
}

void MGVentNavigation::startSwitchingScreens() {
    if (!currentScreen_ || !nextScreen_) return;
    nextScreen_->setLocalZ(frontZ);
    currentScreen_->setLocalZ(backZ);
    act(currentScreen_, "reset");
    // A skip plays no "_end" track on the new screen, so its opacity is set here.
    if (isMGSkipping()) nextScreen_->setOpacity(255);
    // The current cell is already the new one, though its screen is only now coming forward.
    if (currentCell_->type == VentGrid::FAN) playSound("MG_VENT_NAVIGATION_FAN");
    else stopSound("MG_VENT_NAVIGATION_FAN");
}

void MGVentNavigation::finishSwitchingScreens() {
    updateGPSVisualNodes();
    std::swap(currentScreen_, nextScreen_);
    // The order of the conditions matters: the first arrival marks the gate as discovered even if
    // no switch has been, and later arrivals then bring no hint.
    if (currentCell_->type == VentGrid::GATE && currentCell_->id == "0" && once(firstGateDiscovered) && firstSwitchDiscovered) showHint("BB_MG_37_04");
    unlockTouches();
    unlockMainGui();
    showArrows();
}

// --- The end

void MGVentNavigation::finishGame() {
    reportCount(eMetricType::MG_VENT_NAVIGATION_MOVE_DONE, savedMoves);
    reportCount(eMetricType::MG_VENT_NAVIGATION_GATE_OPENED, gatesOpenCount);
    endChapterWith("CS_FRESH_AIR", "CH38", "DOCKS", "STORM_DAY");
}

void MGVentNavigation::runMGSkipBehavior() {
    finishGame();
    // The move comes last in the condition because it locks input and changes the stand. The
    // counts were reported before it, so the jump is not among the reported moves.
    if (!currentCell_ || !sessions::hud() || !moveToPosition({getGrid().findPosition(VentGrid::EXIT), LEFT}, TOP)) return leaveMG();
    // Keeps the turn number, so the exit replaces the stand saved for this turn.
    saveStand(currentTurn);
    sessions::hud()->runSceneCurtain({.curtainID = skipCurtain, .fadeInTime = skipFadeInDuration_, .holdTime = 0, .fadeOutTime = skipFadeOutDuration_});
}

void MGVentNavigation::onSceneCurtainFadeInFinish(const std::string& curtainID) {
    if (curtainID != skipCurtain) return;
    // The curtain covers the scene now, so the map and the screens can jump without being seen.
    placeGPS();
    startSwitchingScreens();
}

void MGVentNavigation::onSceneCurtainFadeOutFinish(const std::string& curtainID) {
    if (curtainID != skipCurtain) return;
    // Does the swap that finishSwitchingScreens does after a normal move, but leaves input locked
    // while the exit track plays.
    std::swap(currentScreen_, nextScreen_);
    act(currentScreen_, "move_exit").then(leaving());
}

const SceneLogic<MGVentNavigation> ventNavigation{"MG_VENT_NAVIGATION", {"DEFAULT", "NO_GPS"}};
