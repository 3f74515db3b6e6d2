#include "Classes/HiddenObjects/HiddenObject.h"

#include "Classes/HiddenObjects/HiddenObjectListener.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Node.h"
#include "engine/scene/Plane.h"
#include "engine/scene/Stage.h"

using engine::Event;
using engine::Node;
using engine::Touch;
using engine::Vec2;

HiddenObject::HiddenObject(Node* node) : node_(node) {
    if (!node) return;
    touches_ = engine::TouchListener::create();
    touches_->setSwallowing(true);
    touches_->onBegan = [this](Touch& touch, Event& event) {
        if (!isHitBy(touch)) return false;
        if (listener_) listener_->onHiddenObjectTouchBegan(this, &touch, &event);
        return true;
    };
    touches_->onEnded = [this](Touch& touch, Event& event) { onTouchEnded(touch, event); };
    touches_->onCancelled = [this](Touch& touch, Event& event) {
        if (listener_) listener_->onHiddenObjectTouchCancelled(this, &touch, &event);
    };
    engine::Stage::get().events().add(touches_, *node);
}

HiddenObject::~HiddenObject() {
    if (touches_ && engine::Stage::exists()) engine::Stage::get().events().remove(touches_.get());
}

bool HiddenObject::isInDebug() { return BGameManager::getInstance()->getProfileManager()->getBool("is_ho_in_debug", false); }

void HiddenObject::onTouchEnded(Touch& touch, Event& event) {
    const engine::RefPtr<Node> alive(node_);
    const bool hit = isHitBy(touch);
    if (listener_ && hit) listener_->onHiddenObjectTouchEnded(this, &touch, &event);
    else if (listener_) listener_->onHiddenObjectTouchCancelled(this, &touch, &event);
    if (hit) event.stop();
}

void HiddenObject::setIsHOSwallowTouch(bool swallow) {
    if (touches_) touches_->setSwallowing(swallow);
}

void HiddenObject::setIsObjectTaken(bool taken, bool notify) {
    if (taken_ == taken) return;
    if (!isInDebug()) taken_ = taken;
    if (taken && notify && listener_) listener_->onHiddenObjectTaken(this, getObjectName());
}

void HiddenObject::setIsObjectVisible(bool visible) {
    if (node_) node_->setVisible(visible);
}

bool HiddenObject::isObjectVisible() const { return node_ && node_->isVisible(); }

std::string HiddenObject::getObjectName() const { return node_ ? node_->getName() : std::string(); }

Vec2 HiddenObject::getWorldPosition() const { return node_ && node_->getParent() ? node_->getParent()->convertToWorldSpace(node_->getPosition()) : Vec2(); }

bool HiddenObject::checkTouchPos(const Vec2& world) const {
    const std::optional<Vec2> place = node_ ? engine::placeOn(*node_, world) : std::nullopt;
    if (!place) return false;
    for (const Node* outer = node_->getParent(); outer; outer = outer->getParent())
        if (!outer->showsChildrenAt(world)) return false;
    const NModulePolygons* polygons = BGDHelper::getModulePolygons(node_, false);
    if (polygons && polygons->isPolyExists("POLY")) return polygons->isPointInPoly("POLY", *place);
    return engine::Rect({}, node_->getContentSize()).contains(*place);
}

void HiddenObject::recalcPolies() {
    if (NModulePolygons* polygons = BGDHelper::getModulePolygons(node_, false)) polygons->convertPercentToOriginalPolyMap(true);
}
