#include "engine/input/EventListenerTouchesMaster.h"

#include "engine/scene/Node.h"

namespace engine {

EventListenerTouchesMasterListener::~EventListenerTouchesMasterListener() {
    if (master_ && master_->listener_ == this) master_->listener_ = nullptr;
}

RefPtr<EventListenerTouchesMaster> EventListenerTouchesMaster::create(Node* node, EventListenerTouchesMasterListener* listener) {
    auto master = RefPtr<EventListenerTouchesMaster>::adopt(new EventListenerTouchesMaster);
    master->home_ = node;
    master->listener_ = listener;
    return master;
}

EventListenerTouchesMaster::~EventListenerTouchesMaster() {
    if (listener_ && listener_->master_ == this) listener_->master_ = nullptr;
}

void EventListenerTouchesMaster::propagadeTouchesMasterTouchesBegan(const Touches& touches, Touch* touch, Event* event) {
    propagating_ = true;
    if (listener_ && !touches.empty()) listener_->onEventListenerTouchesMasterTouchesBegan(this, touches, touch, event);
}

void EventListenerTouchesMaster::propagadeTouchesMasterTouchesMoved(const Touches& touches, Touch* touch, Event* event) {
    propagating_ = true;
    if (listener_ && !touches.empty()) listener_->onEventListenerTouchesMasterTouchesMoved(this, touches, touch, event);
}

void EventListenerTouchesMaster::propagadeTouchesMasterTouchesEnded(const Touches& touches, Touch* touch, Event* event) {
    propagating_ = true;
    if (listener_ && !touches.empty()) listener_->onEventListenerTouchesMasterTouchesEnded(this, touches, touch, event);
}

void EventListenerTouchesMaster::propagadeTouchesMasterTouchesCanceled(const Touches& touches, Touch* touch, Event* event) {
    propagating_ = true;
    if (listener_ && !touches.empty()) listener_->onEventListenerTouchesMasterTouchesCanceled(this, touches, touch, event);
}

} // namespace engine
