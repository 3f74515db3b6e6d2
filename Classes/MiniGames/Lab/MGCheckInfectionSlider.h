#pragma once

#include "engine/core/RefCounted.h"

#include <string>

namespace engine {
class Node;
class TouchListener;
struct Touch;
}

class MGCheckInfectionSliderListener {
public:
    virtual void onSliderValueChanged(const std::string& name) = 0;
    virtual void onSliderTouchBegan(const std::string& name) = 0;
    virtual void onSliderTouchEnded(const std::string& name) = 0;
    // At the end of setValueAnimated.
    virtual void onSliderAnimFinished(const std::string& name) = 0;

protected:
    ~MGCheckInfectionSliderListener() = default;
};

// Makes a slider of a node with a handle, "manip". Its value, from 0 to 1, is how high the handle stands; without one it stays 0.
class MGCheckInfectionSlider {
public:
    MGCheckInfectionSlider(engine::Node* node, std::string name, MGCheckInfectionSliderListener& listener);
    ~MGCheckInfectionSlider();

    float getValue() const;
    // Both ignore a value beyond the ends.
    void setValue(float value);
    void setValueAnimated(float value);
    void setEnabled(bool enabled) { enabled_ = enabled; }

private:
    bool onTouchBegan(const engine::Touch& touch);
    bool accepts(float value) const { return handle_ && value >= 0 && value <= 1; }

    std::string name_;
    MGCheckInfectionSliderListener& listener_;
    engine::WeakPtr<engine::Node> handle_;
    engine::RefPtr<engine::TouchListener> touches_;
    float travel_ = 1;
    bool enabled_ = true;
};
