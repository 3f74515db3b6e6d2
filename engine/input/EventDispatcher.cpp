#include "engine/input/EventDispatcher.h"

#include "engine/core/TakeOut.h"
#include "engine/scene/Node.h"
#include "engine/scene/Stage.h"

#include <algorithm>

namespace engine {

EventDispatcher::~EventDispatcher() {
    for (const auto& listener : listeners_) retire(*listener);
}

void EventDispatcher::add(RefPtr<EventListener> listener, Node& node) { enlist(std::move(listener), &node, 0); }

void EventDispatcher::add(RefPtr<EventListener> listener, int priority) { enlist(std::move(listener), nullptr, priority); }

void EventDispatcher::enlist(RefPtr<EventListener> listener, Node* node, int priority) {
    if (!listener || listener->registered_) return;
    listener->node_ = node;
    listener->priority_ = priority;
    listener->registered_ = true;
    if (node) node->hasEventListeners_ = true;
    // A dispatch walks a copy of the list, so what is added during one waits for the next.
    listeners_.push_back(std::move(listener));
    sorted_ = false;
}

void EventDispatcher::remove(EventListener* listener) {
    if (!listener || !listener->registered_) return;
    const RefPtr<EventListener> leaving(listener);
    retire(*listener);
    std::erase_if(listeners_, [&](const auto& l) { return l == listener; });
}

void EventDispatcher::retire(EventListener& listener) {
    listener.registered_ = false;
    // Whoever comes back later must not go on with a finger that it stopped watching.
    if (auto* touches = dynamic_cast<TouchListener*>(&listener)) touches->claimed_.clear();
}

void EventDispatcher::removeAll(Node& node) {
    if (master_ && master_->node_ == &node) master_ = nullptr;
    for (const auto& listener : takeOut(listeners_, [&](const auto& l) { return l->node_ == &node; })) {
        retire(*listener);
        listener->node_ = nullptr;
    }
}

void EventDispatcher::sort() {
    if (sorted_ && sortedFor_ == Node::treeVersion()) return;
    // A scene holds thousands of nodes and few listeners: only the branches that lead to them are walked. Those of
    // every tree, since another scene may begin to run without any tree changing.
    ++branchMark_;
    std::vector<Node*> roots;
    for (const auto& listener : listeners_) {
        for (Node* node = listener->node_; node && node->branchMark_ != branchMark_; node = node->parent_) {
            node->branchMark_ = branchMark_;
            if (!node->parent_) roots.push_back(node);
        }
    }
    const Node* overlay = Stage::get().overlay(); // above all scenes
    std::stable_partition(roots.begin(), roots.end(), [&](const Node* root) { return root != overlay; });
    int places = 0;
    for (Node* root : roots) root->numberBranch(branchMark_, places);

    std::stable_sort(listeners_.begin(), listeners_.end(), [&](const auto& a, const auto& b) {
        if (a->priority_ != b->priority_) return a->priority_ < b->priority_;
        if (!a->node_ || !b->node_ || a->node_ == b->node_) return false;
        const float za = a->node_->getGlobalZ(), zb = b->node_->getGlobalZ();
        return za != zb ? za > zb : a->node_->place_ > b->node_->place_;
    });
    sorted_ = true;
    sortedFor_ = Node::treeVersion();
}

bool EventDispatcher::isHearing(const EventListener& listener) const {
    if (!listener.registered_ || !listener.enabled_) return false;
    return !listener.node_ || (listener.node_->running_ && !listener.node_->paused_);
}

template <class Kind, class Call> void EventDispatcher::tell(Event& event, Call&& call) {
    if (!enabled_) return;
    sort();
    const Listeners hearing = listeners_;
    for (const auto& listener : hearing) {
        if (event.isStopped()) return;
        auto* fitting = dynamic_cast<Kind*>(listener.get());
        if (!fitting || !isHearing(*listener)) continue;
        const RefPtr<Node> alive(listener->node_);
        event.target_ = listener->node_;
        call(*fitting);
    }
}

void EventDispatcher::setSoleListener(SoleListener* listener) {
    if (listener) cancelTouches();
    soleListener_ = listener;
}

// --- Touches

void EventDispatcher::touch(TouchPhase phase, long device, const Vec2& location) {
    if (soleListener_) return soleListener_->onTouch(phase, device, location);
    const auto finger = std::find_if(fingers_.begin(), fingers_.end(), [&](const Finger& f) { return f.device == device; });
    const bool known = finger != fingers_.end();
    if (phase != TouchPhase::Began && !known) return;
    // Nobody told us that the finger was lifted before.
    if (phase == TouchPhase::Began && known) touch(TouchPhase::Cancelled, device, finger->touch.location);
    if (phase == TouchPhase::Moved) {
        finger->touch.location = location;
        moved_ = true;
        return;
    }

    flushMoves();
    Touch touch;
    if (phase == TouchPhase::Began) {
        while (std::any_of(fingers_.begin(), fingers_.end(), [&](const Finger& f) { return f.touch.id == touch.id; })) ++touch.id;
        touch.location = touch.previous = touch.start = location;
        fingers_.push_back({device, touch});
    } else {
        // Looked up again: flushing called out.
        const auto lifted = std::find_if(fingers_.begin(), fingers_.end(), [&](const Finger& f) { return f.device == device; });
        if (lifted == fingers_.end()) return;
        touch = lifted->touch;
        touch.previous = std::exchange(touch.location, location);
        fingers_.erase(lifted);
    }
    dispatchTouches(phase, {&touch});
}

void EventDispatcher::flushMoves() {
    if (!std::exchange(moved_, false)) return;
    // Call-backs may hand in further fingers, so they get copies.
    std::vector<Touch> moving;
    Touches touches;
    for (Finger& finger : fingers_) {
        moving.push_back(finger.touch);
        finger.touch.previous = finger.touch.location;
    }
    for (Touch& touch : moving) touches.push_back(&touch);
    dispatchTouches(TouchPhase::Moved, touches);
}

void EventDispatcher::cancelTouches() {
    while (!fingers_.empty()) {
        const Finger finger = fingers_.back();
        touch(TouchPhase::Cancelled, finger.device, finger.touch.location);
    }
}

void EventDispatcher::dispatchTouches(TouchPhase phase, const Touches& touches) {
    if (touches.empty()) return;
    if (!enabled_) {
        for (const Touch* touch : touches) finish(phase, *touch);
        return;
    }
    Event event;
    const Touches left = dispatchOneByOne(phase, touches, event);
    if (left.empty()) return;
    tell<AllTouchesListener>(event, [&](AllTouchesListener& listener) {
        const auto& callback = phase == TouchPhase::Began   ? listener.onBegan
                               : phase == TouchPhase::Moved ? listener.onMoved
                               : phase == TouchPhase::Ended ? listener.onEnded
                                                            : listener.onCancelled;
        if (callback) callback(left, event);
    });
}

void EventDispatcher::tap(const Node& branch, const Vec2& location) {
    const auto isInBranch = [&](const Node* node) {
        while (node && node != &branch) node = node->parent_;
        return node != nullptr;
    };
    Touch touch;
    touch.location = touch.previous = touch.start = location;
    Event event;
    tell<TouchListener>(event, [&](TouchListener& listener) {
        if (!isInBranch(listener.node_) || !listener.onBegan || !listener.onBegan(touch, event)) return;
        if (listener.onEnded && isHearing(listener)) listener.onEnded(touch, event);
        if (listener.isSwallowing()) event.stop();
    });
}

std::vector<Node*> EventDispatcher::getTouchedNodes() const {
    std::vector<Node*> nodes;
    for (const auto& listener : listeners_) {
        const auto* ordinary = dynamic_cast<const TouchListener*>(listener.get());
        if (ordinary && ordinary->getNode() && !ordinary->claimed_.empty()) nodes.push_back(ordinary->getNode());
    }
    return nodes;
}

Touches EventDispatcher::dispatchOneByOne(TouchPhase phase, const Touches& touches, Event& event) {
    Touches left;
    if (master_) master_->onEventBeforePropagadeToListeners(&event);
    for (Touch* touch : touches) {
        if (phase == TouchPhase::Began) {
            if (activeTouch_ < 0) activeTouch_ = touch->id;
            // Numbers are used again; a listener that never heard the end of the last one must not go on with this.
            for (const auto& listener : listeners_)
                if (auto* ordinary = dynamic_cast<TouchListener*>(listener.get())) std::erase(ordinary->claimed_, touch->id);
        }
        bool swallowed = false;
        tell<EventListener>(event, [&](EventListener& listener) {
            if (swallowed) return;
            if (&listener == master_.get()) return forwardToMaster(phase, touches, *touch, event);
            auto* ordinary = dynamic_cast<TouchListener*>(&listener);
            if (ordinary && touch->id == activeTouch_) swallowed = offer(*ordinary, phase, *touch, event);
        });
        if (!swallowed) left.push_back(touch);
        finish(phase, *touch);
    }
    if (master_) master_->onEventAfterPropagadeToListeners(&event);
    return left;
}

// Also when the event was stopped on its way: otherwise no later touch would reach anyone.
void EventDispatcher::finish(TouchPhase phase, const Touch& touch) {
    const bool lifted = phase == TouchPhase::Ended || phase == TouchPhase::Cancelled;
    if (lifted && touch.id == activeTouch_) activeTouch_ = -1;
}

bool EventDispatcher::offer(TouchListener& listener, TouchPhase phase, Touch& touch, Event& event) {
    const bool skipped = masterSkips(phase);
    if (phase == TouchPhase::Began) {
        if (skipped || !listener.onBegan || !listener.onBegan(touch, event)) return false;
        listener.claimed_.push_back(touch.id);
        // Whoever opens something else over the game takes all fingers off the screen in this very call.
        const bool lifted = std::none_of(fingers_.begin(), fingers_.end(), [&](const Finger& f) { return f.touch.id == touch.id; });
        if (lifted) offer(listener, TouchPhase::Cancelled, touch, event);
        return listener.isSwallowing();
    }
    const auto claim = std::find(listener.claimed_.begin(), listener.claimed_.end(), touch.id);
    if (claim == listener.claimed_.end()) return false;
    if (phase != TouchPhase::Moved) listener.claimed_.erase(claim);
    const auto& callback = phase == TouchPhase::Moved   ? listener.onMoved
                           : phase == TouchPhase::Ended ? listener.onEnded
                                                        : listener.onCancelled;
    if (!skipped && callback) callback(touch, event);
    return listener.isSwallowing();
}

void EventDispatcher::forwardToMaster(TouchPhase phase, const Touches& touches, Touch& touch, Event& event) {
    const RefPtr<EventListenerTouchesMaster> master = master_;
    switch (phase) {
    case TouchPhase::Began: return master->propagadeTouchesMasterTouchesBegan(touches, &touch, &event);
    case TouchPhase::Moved: return master->propagadeTouchesMasterTouchesMoved(touches, &touch, &event);
    case TouchPhase::Ended: return master->propagadeTouchesMasterTouchesEnded(touches, &touch, &event);
    case TouchPhase::Cancelled: return master->propagadeTouchesMasterTouchesCanceled(touches, &touch, &event);
    }
}

bool EventDispatcher::masterSkips(TouchPhase phase) const {
    if (!master_) return false;
    switch (phase) {
    case TouchPhase::Began: return master_->skipTouchesBegan();
    case TouchPhase::Moved: return master_->skipTouchesMoved();
    case TouchPhase::Ended: return master_->skipTouchesEnded();
    case TouchPhase::Cancelled: return master_->skipTouchesCanceled();
    }
    return false;
}

void EventDispatcher::setEventListenerTouchesMaster(EventListenerTouchesMaster* master) {
    if (!master || master_ == master || !master->getNode()) return;
    clearEventListenerTouchesMaster();
    master_ = RefPtr<EventListenerTouchesMaster>(master);
    if (master->checkAvailable()) add(master_, *master->getNode());
}

void EventDispatcher::clearEventListenerTouchesMaster() {
    const RefPtr<EventListenerTouchesMaster> leaving = std::exchange(master_, nullptr);
    remove(leaving.get());
}

// --- The rest

void EventDispatcher::dispatchKey(KeyCode key, bool pressed) {
    if (soleListener_) return soleListener_->onKey(key, pressed);
    Event event;
    tell<KeyListener>(event, [&](KeyListener& listener) {
        const auto& callback = pressed ? listener.onPressed : listener.onReleased;
        if (callback) callback(key, event);
    });
}

void EventDispatcher::dispatchMouse(MouseEvent& event) {
    if (soleListener_) return;
    tell<MouseListener>(event, [&](MouseListener& listener) {
        const auto& callback = event.kind == MouseEvent::Kind::Down ? listener.onDown
                               : event.kind == MouseEvent::Kind::Up ? listener.onUp
                               : event.kind == MouseEvent::Kind::Move ? listener.onMove
                                                                      : listener.onScroll;
        if (callback) callback(event);
    });
}

void EventDispatcher::dispatchCustomEvent(std::string_view name, void* data) {
    CustomEvent event(name, data);
    tell<CustomListener>(event, [&](CustomListener& listener) {
        if (listener.name == name && listener.callback) listener.callback(event);
    });
}

} // namespace engine
