/*
 * Animates numbered nodes from one marked place to the next. The constructor collects units and
 * positions by name; run starts the moves, and its callback tells the caller that the nearest unit
 * has arrived, so that recycle and another run can follow. accelerate and stop steer moves already
 * under way through their time scale, while a changed duration_ counts only from the next run.
 */
#include "Classes/MiniGames/Arcade/RoadLine.h"

#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/scene/Node.h"

#include <algorithm>

using namespace engine;

RoadLine::RoadLine(Node* node, const Pace& pace) : pace_(pace), acceleration_(pace.startAcceleration), duration_(pace.startDuration) {
    if (!node) return;
    for (const auto& child : node->getChildren()) {
        const std::string& name = child->getName();
        // Only the last character gives the number, so indices must stay within 0 to 9.
        if (name.find("unit") != name.npos) units_.push_back({child.get(), name.back() - '0'});
        else if (name.find("pos") != name.npos) positions_[name.back() - '0'] = child.get();
    }
    for (const Unit& unit : units_)
        if (Node* patch = unit.node->getChildByName("gap_patch")) patch->setLocalZ(-10);
}

RoadLine::Unit* RoadLine::unitAt(int index) {
    const auto unit = std::ranges::find(units_, index, &Unit::index);
    return unit == units_.end() ? nullptr : &*unit;
}

bool RoadLine::putInPlace(Unit& unit) const {
    const auto place = positions_.find(unit.index);
    if (place == positions_.end()) return false;
    // A move still running would overwrite the position set below. The exchange also clears the
    // pointer, so accelerate and stop pass this unit by.
    if (unit.action) unit.node->stopAction(std::exchange(unit.action, nullptr).get());
    unit.node->setPosition(place->second->getPosition());
    unit.node->setScale(place->second->getScale());
    return true;
}

void RoadLine::run(const std::function<void()>& arrived) {
    for (Unit& unit : units_) {
        const auto next = positions_.find(unit.index + 1);
        if (next == positions_.end()) continue;
        const auto move = spawn(moveTo(duration_, next->second->getPosition()), scaleTo(duration_, next->second->getScale()));
        // Only the nearest unit carries the call, so it comes once for a run, not once for each
        // unit.
        unit.action = &unit == nearUnit() ? sequence(move, call(arrived)) : sequence(move);
        unit.action->setTimeScale(stopped_ ? 0 : speed_);
        unit.node->runAction(unit.action);
    }
}

bool RoadLine::recycle(float speed) {
    speed_ = speed;
    Unit *coming = farUnit(), *gone = nearUnit();
    if (!coming || !gone) return false;
    std::swap(coming->index, gone->index);
    return putInPlace(*gone) && putInPlace(*coming);
}

void RoadLine::rewind() {
    for (Unit& unit : units_) putInPlace(unit);
}

void RoadLine::accelerate() {
    constexpr float passInAFrame = 10000;
    if (stopped_) return;
    // Growth compounds: at an acceleration of 1.1, speed 1 becomes 1.1 and then 1.21. The cap
    // keeps it finite.
    speed_ = std::min(speed_ * acceleration_, passInAFrame);
    for (const Unit& unit : units_)
        if (unit.action) unit.action->setTimeScale(speed_);
}

void RoadLine::pickUpPace() {
    constexpr float steps = 100;
    acceleration_ = std::min(acceleration_ + (pace_.maxAcceleration - pace_.startAcceleration) / steps, pace_.maxAcceleration);
    // The step is negative, hence max: from 2 towards 1 seconds, the first call gives 1.99.
    duration_ = std::max(duration_ + (pace_.minDuration - pace_.startDuration) / steps, pace_.minDuration);
}

// A stopped line moves again.
void RoadLine::dropSpeed() {
    // Frozen moves start again at the next accelerate, which sets their time scale from the kept
    // speed_.
    stopped_ = false;
    acceleration_ = pace_.startAcceleration;
    duration_ = pace_.startDuration;
}

void RoadLine::stop() {
    stopped_ = true;
    for (const Unit& unit : units_)
        if (unit.action) unit.action->setTimeScale(0);
}
