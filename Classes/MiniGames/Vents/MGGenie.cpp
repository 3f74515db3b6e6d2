#include "Classes/MiniGames/Vents/MGGenie.h"

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Text.h"

using sessions::hud;

namespace {

constexpr int monkeyTag = 0;
const std::string ownID = "MG_GENIE"; // of the tutorial, and as the reason for a pause

} // namespace

MGGenie::MGGenie() { GuiManager::getInstance().addGuiManagerListener(this); }

MGGenie::~MGGenie() {
    for (const engine::WeakPtr<Node>& node : watched_)
        if (node) node->delNodeListener(this);
}

// --- Fans and doors

void MGGenie::onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) {
    constexpr std::string_view fan = "cr_vent_", door = "cr_dc_";
    const std::string& name = catcher->getName();
    if (isMGComplete()) return;
    if (name.starts_with(fan)) {
        tutorialCompleted.set();
        toggleFan(engine::toInt(name.substr(fan.size())));
    } else if (name.starts_with(door)) {
        toggleThrottle(engine::toInt(name.substr(door.size())));
    }
}

void MGGenie::toggleFan(int id) {
    if (!network_.isFan(id)) return;
    const VentNetwork::Ids group = network_.toggleFan(id);
    const bool on = network_.fan(id).isOn;
    fanClicks.set(fanClicks + 1);
    playSound(on ? "MG_GENIE_FAN" : "MG_GENIE_FAN_OFF");
    for (const int fan : group) updateFanState(fan, on ? FAN_TURNING_ON : FAN_OFF);
    updateVents();
    updateMonkey();
    updateWindNodes();
}

// At each tap all that stand still play "off" again, and those that run play "on" where that is over.
void MGGenie::updateVents() {
    for (int fan = 0; network_.isFan(fan); ++fan) {
        Node* node = vent(fan).ventNode;
        const bool on = network_.fan(fan).isOn;
        stop(node, "off");
        if (!on) stop(node, "on");
        if (!on || node->getNumberOfRunningActions() == 0) act(node, on ? "on" : "off");
    }
}

void MGGenie::toggleThrottle(int id) {
    if (!network_.getThrottleById(id)) return;
    lockTouches();
    float seconds = 0; // of the tapped door's track, which comes last
    if (!network_.canThrottleBeToggled(id)) {
        showIdleBBT("BB_34_MG_1");
        playSound("MG_GENIE_BLOCK");
        for (const int door : network_.getThrottleGroup(id)) seconds = act(doorName(door), "shake").seconds();
        return unlockTouches(seconds);
    }
    unlockTouches(tick_);
    setCatcherForThrottleGroup(id, false);
    doorClicks.set(doorClicks + 1);
    for (const int door : network_.toggleThrottle(id))
        seconds = act(doorName(door), network_.getThrottleById(door)->isVertical ? "v" : "h").seconds();
    playSound(network_.getThrottleById(id)->isVertical ? "MG_GENIE_DOOR_LEFT" : "MG_GENIE_DOOR_DOWN");
    updateWindNodes();
    runAfter(seconds, [this, id] {
        setCatcherForThrottleGroup(id, true);
        updateMonkey();
    });
}

void MGGenie::setCatcherForThrottleGroup(int id, bool enabled) {
    for (const int door : network_.getThrottleGroup(id)) setEnabled("cr_" + doorName(door), enabled);
}

// --- The monkey

float MGGenie::getMovementTime(float distance) const {
    const float width = monkeyNode_ ? monkeyNode_->getContentSize().width : 0;
    return width > 0 ? distance * tick_ / width : 0;
}

void MGGenie::moveMonkey(TimedAction action) {
    monkeyNode_->stopAllActionsByTag(monkeyTag);
    if (action) monkeyNode_->runAction(action)->setTag(monkeyTag);
}

void MGGenie::updateMonkey() {
    if (!monkeyNode_ || isMGComplete()) return;
    const VentNetwork::Push push = network_.pushMonkey();
    isMoving_ = push.kind != VentNetwork::Push::None;
    if (push.kind == VentNetwork::Push::Stuck) return holdMonkey(push.fan);
    // Her struggle is played to its end unless a wind takes her away.
    if (!isMoving_) return isStuck_ ? void() : moveMonkey(nullptr);
    isStuck_ = false;
    path_.push_back(network_.monkey.curGraphNode);
    const Vec2 next = network_.positionOf(network_.monkey.nextGraphNode);
    moveMonkey(engine::sequence(engine::moveTo(getMovementTime(next.distance(monkeyNode_->getPosition())), next),
                                engine::call([this] { onMonkeyFinishedMoving(); })));
}

void MGGenie::holdMonkey(int fan) {
    wasStuck.set();
    if (std::exchange(isStuck_, true)) return;
    const Vec2 apart = vent(fan).ventNode->getPosition() - vent(network_.fan(fan).oppositeFanId).ventNode->getPosition();
    const Vec2 middle = network_.positionOf(network_.monkey.curGraphNode);
    TimedAction struggle = engine::refCast<engine::FiniteTimeAction>(
        sessions::views().createActionTrack(monkeyNode_, std::abs(apart.x) > std::abs(apart.y) ? "horizontal_stuck" : "vertical_stuck"));
    if (!struggle) struggle = engine::delay(0);
    moveMonkey(engine::sequence(engine::moveTo(getMovementTime(middle.distance(monkeyNode_->getPosition())), middle), struggle, engine::call([this] {
        isMoving_ = isStuck_ = false;
        onMonkeyRested();
    })));
}

void MGGenie::onMonkeyFinishedMoving() {
    network_.monkey.curGraphNode = network_.monkey.nextGraphNode;
    if (network_.monkey.curGraphNode == exit_ && !isMGComplete()) {
        MGCompleteFinishCondition();
        sendMGFinishedMetrics();
        if (wasStuck) achieve("ACH_BLOWN");
        escape();
    }
    updateMonkey();
    onMonkeyRested();
}

void MGGenie::onMonkeyRested() {
    saveMGState();
    updateWindNodes();
    printDebugInfo();
}

// --- The end

void MGGenie::sendMGFinishedMetrics() const {
    reportCount(eMetricType::MG_GENIE_FAN_CLICKS, fanClicks);
    reportCount(eMetricType::MG_GENIE_DOOR_CLICKS, doorClicks);
}

void MGGenie::escape() {
    playSound("MG_GENIE_COMPLETE");
    act(monkeyNode_, "leave").then([this] { act(getContainer()->getContainerNode(), "action").then(leaving()); });
}

void MGGenie::runMGSkipBehavior() {
    sendMGFinishedMetrics();
    if (wasStuck) achieve("ACH_BLOWN");
    if (!monkeyNode_) return leaveMG();
    engine::Sequence::Actions flight;
    Vec2 from = monkeyNode_->getPosition();
    for (const int node : network_.searchPath(network_.monkey.curGraphNode, exit_)) {
        const Vec2 to = network_.positionOf(node);
        flight.push_back(engine::moveTo(getMovementTime(to.distance(std::exchange(from, to))), to));
    }
    flight.push_back(engine::call([this] { escape(); }));
    lockTouches();
    moveMonkey(engine::Sequence::create(flight));
}

// --- Windows and the tutorial

void MGGenie::onAnimateSceneAppearanceEnded() {
    MGSessionLogic::onAnimateSceneAppearanceEnded();
    if (!isMGComplete()) TutorialsSystem::getInstance().runTutorial(ownID);
}

void MGGenie::onLeaveCurrentScene(const std::string& nextSceneID) {
    MGSessionLogic::onLeaveCurrentScene(nextSceneID);
    // A window that closes from now on must neither find the next scene paused nor bring the tutorial there.
    GuiManager::getInstance().delGuiManagerListener(this);
    if (hud()) hud()->resumeCurrentSession(ownID);
    if (isMGSetUp()) saveMGState();
}

void MGGenie::onWindowStartOpen(const std::string& windowID) {
    if (!isOpenedByButtons(windowID)) return;
    if (hud()) hud()->pauseCurrentSession(ownID);
    TutorialsSystem::getInstance().interruptActiveTutorials();
}

void MGGenie::onWindowClosed(const std::string& windowID) {
    if (!isOpenedByButtons(windowID)) return;
    if (hud()) hud()->resumeCurrentSession(ownID);
    if (!isMGComplete()) TutorialsSystem::getInstance().runTutorial(ownID);
}

void MGGenie::runMainTutorialAction(float seconds) {
    showIdleBBT("BB_34_MG_3", seconds);
    tutorialVentHighlight(true);
    runAfter(seconds, [this] { tutorialVentHighlight(false); });
}

void MGGenie::tutorialVentHighlight(bool on) {
    Node *plain = nodeOf("vent_0/icon_off"), *lit = nodeOf("vent_0/icon_2");
    if (!plain || !lit) return;
    plain->setVisible(!on);
    lit->setVisible(on);
}

const SceneLogic<MGGenie> genie{"MG_GENIE", {"DEFAULT"}};
