#pragma once

#include "engine/input/EventListenerTouchesMaster.h"
#include "engine/input/Events.h"

#include <string_view>
#include <vector>

namespace engine {

class Node;

// Hears all touches and keys in place of everybody else.
class SoleListener {
public:
    virtual ~SoleListener() = default;
    virtual void onTouch(TouchPhase phase, long device, const Vec2& location) = 0;
    virtual void onKey(KeyCode key, bool pressed) = 0;
};

// Tells listeners of touches, keys, the mouse and custom events: first those with a negative priority,
// then those of nodes, the topmost first, then those with a positive priority.
// Listeners of nodes hear only while their node runs and isn't paused; whether it is visible doesn't matter.
class EventDispatcher {
public:
    EventDispatcher() = default;
    ~EventDispatcher();

    void add(RefPtr<EventListener> listener, Node& node);
    void add(RefPtr<EventListener> listener, int priority);
    void remove(EventListener* listener);
    void removeAll(Node& node);
    void setEnabled(bool enabled) { enabled_ = enabled; }
    bool isEnabled() const { return enabled_; }
    // Fingers that are down are taken off the screen first. Null lets the others hear again.
    void setSoleListener(SoleListener* listener);

    // The window hands fingers in here, by its own numbers, at positions in design points.
    // Moves wait for the frame, so that all fingers that are down make one event.
    void touch(TouchPhase phase, long device, const Vec2& location);
    void flushMoves();
    // Takes every finger off the screen, as when the program goes to the background.
    void cancelTouches();
    // The nodes whose listeners have claimed a finger that is down.
    std::vector<Node*> getTouchedNodes() const;
    void dispatchTouches(TouchPhase phase, const Touches& touches);
    // A tap that only listeners in the branch hear, whatever else lies over it there.
    void tap(const Node& branch, const Vec2& location);
    void dispatchKey(KeyCode key, bool pressed);
    void dispatchMouse(MouseEvent& event);
    void dispatchCustomEvent(std::string_view name, void* data = nullptr);

    // The whole application has room for one master; a new one takes the place of the old.
    void setEventListenerTouchesMaster(EventListenerTouchesMaster* master);
    void clearEventListenerTouchesMaster();

private:
    using Listeners = std::vector<RefPtr<EventListener>>;

    void enlist(RefPtr<EventListener> listener, Node* node, int priority);
    static void retire(EventListener& listener);
    void sort();
    bool isHearing(const EventListener& listener) const;
    // Calls the function for each listener of a kind, in order, until the event is stopped.
    template <class Kind, class Call> void tell(Event& event, Call&& call);
    void finish(TouchPhase phase, const Touch& touch);
    // Answers the touches that nobody swallowed.
    Touches dispatchOneByOne(TouchPhase phase, const Touches& touches, Event& event);
    // True when the touch is swallowed.
    bool offer(TouchListener& listener, TouchPhase phase, Touch& touch, Event& event);
    void forwardToMaster(TouchPhase phase, const Touches& touches, Touch& touch, Event& event);
    bool masterSkips(TouchPhase phase) const;

    Listeners listeners_;
    bool sorted_ = true;
    unsigned sortedFor_ = 0;
    static inline unsigned branchMark_ = 0;
    bool enabled_ = true;
    SoleListener* soleListener_ = nullptr;

    RefPtr<EventListenerTouchesMaster> master_;
    int activeTouch_ = -1; // ordinary listeners hear of this finger alone

    struct Finger {
        long device;
        Touch touch;
    };
    std::vector<Finger> fingers_;
    bool moved_ = false;
};

} // namespace engine
