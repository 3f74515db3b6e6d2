#pragma once

#include "engine/input/Events.h"

namespace engine {

class EventListenerTouchesMaster;

// Sees every finger of every touch event.
class EventListenerTouchesMasterListener {
public:
    virtual void onEventListenerTouchesMasterTouchesBegan(EventListenerTouchesMaster*, const Touches&, Touch*, Event*) {}
    virtual void onEventListenerTouchesMasterTouchesMoved(EventListenerTouchesMaster*, const Touches&, Touch*, Event*) {}
    virtual void onEventListenerTouchesMasterTouchesEnded(EventListenerTouchesMaster*, const Touches&, Touch*, Event*) {}
    virtual void onEventListenerTouchesMasterTouchesCanceled(EventListenerTouchesMaster*, const Touches&, Touch*, Event*) {}
    virtual void onEventListenerTouchesMasterEventProccessed(EventListenerTouchesMaster*, Event*) {} // never told
    virtual ~EventListenerTouchesMasterListener();

    void setEventListenerTouchesMaster(EventListenerTouchesMaster* master) { master_ = master; }

private:
    friend class EventListenerTouchesMaster;
    EventListenerTouchesMaster* master_ = nullptr;
};

// The one listener of the application that watches all fingers, and can withhold the phases of a gesture
// from the listeners drawn below its node.
class EventListenerTouchesMaster : public EventListener {
public:
    static RefPtr<EventListenerTouchesMaster> create(Node* node, EventListenerTouchesMasterListener* listener);

    // Known before the master is registered.
    Node* getNode() const { return home_.get(); }
    void setEventListenerTouchesMasterListener(EventListenerTouchesMasterListener* listener) { listener_ = listener; }
    bool checkAvailable() const { return listener_; }

    void setSkipTouchesBegan(bool skip) { skipBegan_ = skip; }
    void setSkipTouchesMoved(bool skip) { skipMoved_ = skip; }
    void setSkipTouchesEnded(bool skip) { skipEnded_ = skip; }
    void setSkipTouchesCanceled(bool skip) { skipCancelled_ = skip; }
    // The flags count only once the master has seen the event, hence for listeners below it.
    bool skipTouchesBegan() const { return skipBegan_ && propagating_; }
    bool skipTouchesMoved() const { return skipMoved_ && propagating_; }
    bool skipTouchesEnded() const { return skipEnded_ && propagating_; }
    bool skipTouchesCanceled() const { return skipCancelled_ && propagating_; }

    void propagadeTouchesMasterTouchesBegan(const Touches& touches, Touch* touch, Event* event);
    void propagadeTouchesMasterTouchesMoved(const Touches& touches, Touch* touch, Event* event);
    void propagadeTouchesMasterTouchesEnded(const Touches& touches, Touch* touch, Event* event);
    void propagadeTouchesMasterTouchesCanceled(const Touches& touches, Touch* touch, Event* event);
    void onEventBeforePropagadeToListeners(Event*) { propagating_ = false; }
    void onEventAfterPropagadeToListeners(Event*) { propagating_ = false; }

private:
    friend class EventListenerTouchesMasterListener;
    ~EventListenerTouchesMaster() override;

    WeakPtr<Node> home_;
    EventListenerTouchesMasterListener* listener_ = nullptr;
    bool skipBegan_ = false, skipMoved_ = false, skipEnded_ = false, skipCancelled_ = false;
    bool propagating_ = false;
};

} // namespace engine
