#pragma once

#include "Classes/SceneTools/GestureWatcher.h"
#include "engine/scene/Node.h"

class ZoomEventListenerNodeListener {
public:
    virtual ~ZoomEventListenerNodeListener() = default;
    // Around a place in the world; an amount above 0 means nearer.
    virtual void onZoomEventCatched(const engine::Vec2& focus, float amount) {}
};

// Tells of pinches and turns of the wheel over its area, and moves nothing itself. Off at first.
class ZoomEventListenerNode : public engine::Node, public GestureWatcher {
public:
    static engine::RefPtr<ZoomEventListenerNode> create() { return engine::make<ZoomEventListenerNode>(); }

    void setZoomEventListenerNodeListener(ZoomEventListenerNodeListener* listener) { listener_ = listener; }
    void setZoomEventListenerNodeEnable(bool enabled);
    // Inactive, it keeps its place as the watcher of fingers but tells nothing.
    void setZoomEventListenerNodeActive(bool active) { active_ = active; }
    bool isPointInZoomEventListenerNode(const engine::Vec2& world) const;

private:
    void onEventListenerTouchesMasterTouchesBegan(Master*, const engine::Touches& touches, engine::Touch*, engine::Event*) override;
    void onEventListenerTouchesMasterTouchesMoved(Master*, const engine::Touches& touches, engine::Touch*, engine::Event*) override;
    void onEventListenerTouchesMasterTouchesEnded(Master*, const engine::Touches& touches, engine::Touch*, engine::Event*) override { lift(touches); }
    void onEventListenerTouchesMasterTouchesCanceled(Master*, const engine::Touches& touches, engine::Touch*, engine::Event*) override { lift(touches); }
    void onMouseScroll(engine::MouseEvent& event);
    void lift(const engine::Touches& touches);

    ZoomEventListenerNodeListener* listener_ = nullptr;
    bool active_ = true;
    int touchesDown_ = 0;
};
