#pragma once

#include "engine/input/Events.h"

#include <string>

class HiddenObjectListener;

// Makes a node findable: it knows whether a touch meets it and whether it has been taken, and tells one listener.
// The node must live as long as this does.
class HiddenObject {
public:
    explicit HiddenObject(engine::Node* node);
    HiddenObject(const HiddenObject&) = delete;
    virtual ~HiddenObject();

    // For those who arrange a scene: every object can be touched, and none is ever taken.
    static bool isInDebug();

    void setHiddenObjectListener(HiddenObjectListener* listener) { listener_ = listener; }
    void setIsTouchEnabled(bool enabled) { touchEnabled_ = enabled || isInDebug(); }
    bool isTouchEnabled() const { return touchEnabled_; }
    void setIsHOSwallowTouch(bool swallow);
    void setIsObjectTaken(bool taken, bool notify);
    bool isObjectTaken() const { return taken_; }
    void setIsObjectVisible(bool visible);
    bool isObjectVisible() const;

    std::string getObjectName() const;
    engine::Node* getVisualNode() const { return node_; }
    engine::Vec2 getWorldPosition() const;
    // Inside the node's polygon "POLY", or else its rectangle, and not clipped away.
    bool checkTouchPos(const engine::Vec2& world) const;
    void recalcPolies();

private:
    bool isHitBy(const engine::Touch& touch) const { return touchEnabled_ && !taken_ && checkTouchPos(touch.location); }
    void onTouchEnded(engine::Touch& touch, engine::Event& event);

    HiddenObjectListener* listener_ = nullptr;
    engine::Node* node_;
    engine::RefPtr<engine::TouchListener> touches_;
    bool touchEnabled_ = false, taken_ = false;
};
