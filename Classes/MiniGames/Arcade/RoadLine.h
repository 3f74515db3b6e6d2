#pragma once

#include "engine/actions/Action.h"

#include <functional>
#include <map>
#include <vector>

// A row of units that move from one position to the next, ever faster, and so seem to come towards the driver.
// They are the children "unit_N" and "pos_N" of one node of the view, which outlives the line.
class RoadLine {
public:
    // A move lasts its duration at speed 1, and the speed grows by the acceleration at every tick.
    // After a bump both begin at their start values, and reach their limits in a hundred steps.
    struct Pace {
        float startDuration, minDuration, startAcceleration, maxAcceleration;
    };
    struct Unit {
        engine::Node* node;
        int index;
        bool isFence = false;
        engine::RefPtr<engine::Action> action = {};
    };

    RoadLine() = default;
    RoadLine(engine::Node* node, const Pace& pace);

    // Null where there is none.
    Unit* farUnit() { return unitAt(0); }
    Unit* nearUnit() { return unitAt(static_cast<int>(units_.size()) - 1); }
    const std::vector<Unit>& units() const { return units_; }

    // Each unit goes on to its next position; the call comes when the nearest has arrived.
    void run(const std::function<void()>& arrived);
    // The nearest unit becomes the farthest. False where the line lacks what that takes.
    bool recycle(float speed);
    // Every unit stands at its position again.
    void rewind();

    void setSpeed(float speed) { speed_ = speed; }
    void accelerate();
    void pickUpPace();
    void dropSpeed();
    void stop();

private:
    Unit* unitAt(int index);
    bool putInPlace(Unit& unit) const;

    std::vector<Unit> units_;
    std::map<int, const engine::Node*> positions_;
    Pace pace_{};
    float speed_ = 1, acceleration_ = 1, duration_ = 0;
    bool stopped_ = false;
};
