#pragma once

#include "engine/scene/Node.h"

// The time until the next energy, under the bar.
class EnergyTimer : public engine::Node {
public:
    void setRemainTime(int seconds);
    void show() { setShown(true); }
    void hide() { setShown(false); }
    bool isShown() const { return shown_; }

private:
    void setShown(bool shown);

    bool shown_ = false;
};
