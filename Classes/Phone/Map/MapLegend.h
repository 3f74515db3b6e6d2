#pragma once

#include "engine/input/Events.h"

class AudioProvider;
namespace engine {
class Widget;
}

// The key to the map's signs, which slides out from behind its button.
class MapLegend {
public:
    explicit MapLegend(AudioProvider& audio) : audio_(audio) {}

    void setup(engine::Node& mapUI);
    // Each only where it is open.
    void close();
    void closeWithoutAnim();

private:
    enum class State { Open, Closed, Moving };
    enum eBtnInfoState { NORMAL, LIGHT, DARK };

    void alignLegendNodes();
    void switchBtnInfoState(eBtnInfoState look);
    void onBtnInfoTouchEvent(const engine::Widget& button, engine::TouchPhase phase);
    void slide(bool open);

    AudioProvider& audio_;
    engine::Node *legend_ = nullptr, *panel_ = nullptr;
    engine::Vec2 closedPosition_;
    State state_ = State::Closed;
};
