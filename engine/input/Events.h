#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/RefCounted.h"
#include "engine/input/KeyCode.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {

class Node;

// What is being told to listeners.
class Event {
public:
    // Listeners that come later hear nothing of it.
    void stop() { stopped_ = true; }
    bool isStopped() const { return stopped_; }
    // The node whose listener is being told; null for listeners with a fixed priority.
    Node* getTarget() const { return target_; }

private:
    friend class EventDispatcher;
    Node* target_ = nullptr;
    bool stopped_ = false;
};

// One finger, in design points.
struct Touch {
    int id = 0; // 0 for the first finger, then the smallest free number
    Vec2 location, previous, start;
    Vec2 delta() const { return location - previous; }
};
using Touches = std::vector<Touch*>;
enum class TouchPhase { Began, Moved, Ended, Cancelled };

class MouseEvent : public Event {
public:
    enum class Kind { Down, Up, Move, Scroll };
    Kind kind = Kind::Move;
    int button = 0; // 0 left, 1 middle, 2 right
    Vec2 location;
    Vec2 scroll; // y above 0 scrolls up
};

class CustomEvent : public Event {
public:
    CustomEvent(std::string_view name, void* data) : name_(name), data_(data) {}
    const std::string& getName() const { return name_; }
    void* getData() const { return data_; }

private:
    std::string name_;
    void* data_;
};

// Told of events while it is registered: with its node, or under a fixed priority.
class EventListener : public RefCounted {
public:
    bool isEnabled() const { return enabled_; }
    void setEnabled(bool enabled) { enabled_ = enabled; }
    Node* getNode() const { return node_; }
    bool isRegistered() const { return registered_; }

private:
    friend class EventDispatcher;
    friend class EventListenerTouchesMaster;
    Node* node_ = nullptr;
    int priority_ = 0;
    bool enabled_ = true, registered_ = false;
};

// Takes fingers one by one. The listener whose onBegan answers true has claimed the finger and hears the rest of it.
class TouchListener : public EventListener {
public:
    static RefPtr<TouchListener> create() { return RefPtr<TouchListener>::adopt(new TouchListener); }

    std::function<bool(Touch&, Event&)> onBegan;
    std::function<void(Touch&, Event&)> onMoved, onEnded, onCancelled;

    // A claimed finger reaches no listener further down. Read after onBegan, which may just have changed it.
    bool isSwallowing() const { return swallows_; }
    void setSwallowing(bool swallows) { swallows_ = swallows; }

private:
    friend class EventDispatcher;
    std::vector<int> claimed_;
    bool swallows_ = false;
};

// Hears of all fingers together.
class AllTouchesListener : public EventListener {
public:
    static RefPtr<AllTouchesListener> create() { return RefPtr<AllTouchesListener>::adopt(new AllTouchesListener); }
    std::function<void(const Touches&, Event&)> onBegan, onMoved, onEnded, onCancelled;
};

class KeyListener : public EventListener {
public:
    static RefPtr<KeyListener> create() { return RefPtr<KeyListener>::adopt(new KeyListener); }
    std::function<void(KeyCode, Event&)> onPressed, onReleased;
};

class MouseListener : public EventListener {
public:
    static RefPtr<MouseListener> create() { return RefPtr<MouseListener>::adopt(new MouseListener); }
    std::function<void(MouseEvent&)> onDown, onUp, onMove, onScroll;
};

class CustomListener : public EventListener {
public:
    static RefPtr<CustomListener> create(std::string_view name, std::function<void(CustomEvent&)> callback) {
        auto listener = RefPtr<CustomListener>::adopt(new CustomListener);
        listener->name = name;
        listener->callback = std::move(callback);
        return listener;
    }
    std::string name;
    std::function<void(CustomEvent&)> callback;
};

} // namespace engine
