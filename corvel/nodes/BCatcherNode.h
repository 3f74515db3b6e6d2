/*
 * Declares a node that takes touches inside its drawn shape, and the interface through which one
 * listener hears of them. When a touch begins inside the shape, the hook onTouchBegan decides
 * whether to take it, and only then does the listener hear. The engine listener made by init
 * drives all this, so the touch settings matter only from then on. The catcher type plays no part
 * in it: it is stored and compared for callers.
 */
#pragma once

#include "corvel/nodes/BDrawNode.h"
#include "engine/input/Events.h"

enum eCatcherNodeType : int { CNT_CLICK, CNT_TELEPORT, CNT_CLOSEUP, CNT_ITEM, CNT_OBJECT, CNT_INTERACTION, CNT_DIALOG, CNT_UNDEFINED };

class BCatcherNode;

// Began and ended must be implemented, while moved and cancelled do nothing unless overridden. The
// catcher passes itself and its id, so one listener can serve several nodes.
class BCatcherNodeListener {
public:
    virtual ~BCatcherNodeListener() = default;
    virtual void onCatcherNodeTouchBegan(BCatcherNode* catcher, const std::string& id, engine::Touch* touch, engine::Event* event) = 0;
    virtual void onCatcherNodeTouchMoved(BCatcherNode* catcher, const std::string& id, engine::Touch* touch, engine::Event* event) {}
    virtual void onCatcherNodeTouchEnded(BCatcherNode* catcher, const std::string& id, engine::Touch* touch, engine::Event* event) = 0;
    virtual void onCatcherNodeTouchCancelled(BCatcherNode* catcher, const std::string& id, engine::Touch* touch, engine::Event* event) {}
};

// Catches touches inside its shape and tells one listener of them.
class BCatcherNode : public BDrawNode {
public:
    bool init() override;

    // For subclasses; each runs before the listener hears.
    virtual bool onTouchBegan(engine::Touch* touch, engine::Event* event) { return true; }
    virtual void onTouchMoved(engine::Touch* touch, engine::Event* event) {}
    virtual void onTouchEnded(engine::Touch* touch, engine::Event* event) {}
    virtual void onTouchCancelled(engine::Touch* touch, engine::Event* event) {}
    // Held as a plain pointer and not owned: clear it with null before the listener dies. A second
    // call displaces the first listener.
    virtual void setCatcherNodeListener(BCatcherNodeListener* listener) { listener_ = listener; }

    void setIsTouchEnabled(bool enabled);
    bool isTouchEnabled() const { return touchEnabled_; }
    void setIsSwallowTouches(bool swallow);
    // False until init has made the engine listener, which starts out swallowing.
    bool isSwallowTouches() const { return touches_ && touches_->isSwallowing(); }
    // How far a touch may travel before its end no longer counts, as parts of the content size.
    void setIsTouchEndAreaShiftEnabled(bool enabled) { shiftEnabled_ = enabled; }
    bool isTouchEndAreaShiftEnabled() const { return shiftEnabled_; }
    // x is a part of the width and y of the height: 0.25 on a width of 200 allows 50 to either
    // side.
    void setTouchEndAreaShift(const engine::Vec2& shift) { shift_ = shift; }
    const engine::Vec2& getTouchEndAreaShift() const { return shift_; }

    void setCatcherNodeType(eCatcherNodeType type) { catcherType_ = type; }
    eCatcherNodeType getCatcherNodeType() const { return catcherType_; }
    bool checkCatcherNodeType(eCatcherNodeType type) const { return catcherType_ == type; }
    bool checkCatcherName(const std::string& name) const { return getName() == name; }
    bool checkCatcherID(const std::string& id) const { return getCustomID() == id; }

private:
    using Heard = void (BCatcherNodeListener::*)(BCatcherNode*, const std::string&, engine::Touch*, engine::Event*);
    // Heard picks the listener method, which keeps the null check and the reading of the id in one
    // place.
    void tell(Heard heard, engine::Touch& touch, engine::Event& event);
    bool began(engine::Touch& touch, engine::Event& event);
    void ended(engine::Touch& touch, engine::Event& event);
    void cancelled(engine::Touch& touch, engine::Event& event);

    BCatcherNodeListener* listener_ = nullptr;
    engine::RefPtr<engine::TouchListener> touches_;
    // touchEnabled_ is kept apart from the engine listener because it may be set before that
    // exists.
    bool touchEnabled_ = false, shiftEnabled_ = false;
    // One whole width and height, for when the limit is switched on without a shift of its own.
    engine::Vec2 shift_{1, 1};
    eCatcherNodeType catcherType_ = CNT_CLICK;
};
