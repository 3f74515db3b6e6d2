#include "corvel/nodes/BCatcherNode.h"

#include "corvel/game/BCommonHelper.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

#include <cmath>

using engine::Event;
using engine::Touch;
using engine::Vec2;
using Listener = BCatcherNodeListener;

bool BCatcherNode::init() {
    const bool sound = BDrawNode::init();
    if (touches_) return sound;
    touches_ = engine::TouchListener::create();
    touches_->setSwallowing(true);
    touches_->setEnabled(touchEnabled_);
    touches_->onBegan = [this](Touch& touch, Event& event) { return began(touch, event); };
    touches_->onMoved = [this](Touch& touch, Event& event) {
        onTouchMoved(&touch, &event);
        tell(&Listener::onCatcherNodeTouchMoved, touch, event);
    };
    touches_->onEnded = [this](Touch& touch, Event& event) { ended(touch, event); };
    touches_->onCancelled = [this](Touch& touch, Event& event) { cancelled(touch, event); };
    engine::Stage::get().events().add(touches_, *this);
    return sound;
}

void BCatcherNode::setIsTouchEnabled(bool enabled) {
    touchEnabled_ = enabled;
    if (touches_) touches_->setEnabled(enabled);
}

void BCatcherNode::setIsSwallowTouches(bool swallow) {
    if (touches_) touches_->setSwallowing(swallow);
}

// --- Touches

void BCatcherNode::tell(Heard heard, Touch& touch, Event& event) {
    const std::string id = getCustomID();
    if (listener_) (listener_->*heard)(this, id, &touch, &event);
}

bool BCatcherNode::began(Touch& touch, Event& event) {
    if (!checkTouchWorldPos(touch.location) || !onTouchBegan(&touch, &event)) return false;
    tell(&Listener::onCatcherNodeTouchBegan, touch, event);
    return true;
}

void BCatcherNode::ended(Touch& touch, Event& event) {
    if (!checkTouchWorldPos(touch.location)) return cancelled(touch, event);
    const Vec2 travelled = touch.location - touch.start;
    const engine::Size& size = getContentSize();
    if (shiftEnabled_ && (std::fabs(travelled.x) > size.width * shift_.x || std::fabs(travelled.y) > size.height * shift_.y)) return;
    onTouchEnded(&touch, &event);
    tell(&Listener::onCatcherNodeTouchEnded, touch, event);
}

void BCatcherNode::cancelled(Touch& touch, Event& event) {
    onTouchCancelled(&touch, &event);
    tell(&Listener::onCatcherNodeTouchCancelled, touch, event);
}

// --- Shapes

namespace {
// The numbers under some keys of an int map; false where one is missing.
bool read(const BValue& info, std::initializer_list<int> keys, float* numbers) {
    if (!info.checkType(BValue::INT_MAP)) return false;
    for (const int key : keys) {
        const auto found = info.getValueIntMap().find(key);
        if (found == info.getValueIntMap().end()) return false;
        *numbers++ = found->second.getFloat();
    }
    return true;
}
} // namespace

bool BCatcherNode::checkTouchPos(const Vec2& point) const {
    switch (getDrawType()) {
    case DNT_RECT: return checkTouchInRect(point);
    case DNT_CIRCLE: return checkTouchInCircle(point);
    case DNT_POLY: return checkTouchInPoly(point);
    default: return false;
    }
}

bool BCatcherNode::checkTouchInRect(const Vec2& point) const {
    float n[4];
    if (!read(getDrawInfo(), {0, 1, 2, 3}, n)) return false;
    return engine::Rect(std::min(n[0], n[2]), std::min(n[1], n[3]), std::fabs(n[0] - n[2]), std::fabs(n[1] - n[3])).contains(point);
}

bool BCatcherNode::checkTouchInCircle(const Vec2& point) const {
    float n[3];
    return read(getDrawInfo(), {0, 1, 4}, n) && point.distance({n[0], n[1]}) < n[2];
}

bool BCatcherNode::checkTouchInPoly(const Vec2& point) const {
    const BValue& info = getDrawInfo();
    if (!info.checkType(BValue::VECTOR) || info.getValueVector().size() % 2 != 0) return false;
    BCommonHelper::Poly poly;
    const auto& numbers = info.getValueVector();
    for (size_t i = 0; i < numbers.size(); i += 2) poly.emplace_back(numbers[i].getFloat(), numbers[i + 1].getFloat());
    return BCommonHelper::pnpoly(poly, point);
}
