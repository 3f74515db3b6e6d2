#pragma once

#include "engine/input/EventListenerTouchesMaster.h"

// How a sheet of paper is handled: the first finger takes it, moves it and lets it go, and a second one helps to turn it.
class PaperGestures : public engine::EventListenerTouchesMasterListener {
protected:
    virtual void onFingerDown(const engine::Touch& finger) = 0;
    virtual void onFingerMoved(const engine::Touch& finger) = 0;
    // The angle is clockwise, since the last call.
    virtual void onTwoFingersMoved(const engine::Touch& first, const engine::Touch& second, float degrees) = 0;
    virtual void onFingerUp() = 0;

    // How far the finger has just moved, in that node's space.
    static engine::Vec2 stepIn(const engine::Node& space, const engine::Touch& finger);

private:
    using Master = engine::EventListenerTouchesMaster;
    void onEventListenerTouchesMasterTouchesBegan(Master*, const engine::Touches& touches, engine::Touch*, engine::Event*) final;
    void onEventListenerTouchesMasterTouchesMoved(Master*, const engine::Touches& touches, engine::Touch* touch, engine::Event*) final;
    void onEventListenerTouchesMasterTouchesEnded(Master*, const engine::Touches& touches, engine::Touch*, engine::Event*) final;
    void onEventListenerTouchesMasterTouchesCanceled(Master* master, const engine::Touches& touches, engine::Touch* touch, engine::Event* event) final {
        onEventListenerTouchesMasterTouchesEnded(master, touches, touch, event);
    }
};
