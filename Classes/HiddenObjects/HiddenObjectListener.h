#pragma once

#include <string>

class HiddenObject;
namespace engine {
class Event;
struct Touch;
} // namespace engine

class HiddenObjectListener {
public:
    virtual ~HiddenObjectListener() = default;
    virtual void onHiddenObjectTouchBegan(HiddenObject* object, engine::Touch* touch, engine::Event* event) {}
    // On the object; anywhere else the touch counts as cancelled.
    virtual void onHiddenObjectTouchEnded(HiddenObject* object, engine::Touch* touch, engine::Event* event) {}
    virtual void onHiddenObjectTouchCancelled(HiddenObject* object, engine::Touch* touch, engine::Event* event) {}
    virtual void onHiddenObjectTaken(HiddenObject* object, const std::string& name) {}
};
