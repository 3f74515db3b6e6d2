/*
 * Turns touches on the elements of a list into drags. A move beyond the threshold makes the copy
 * and its line, further moves carry them along, and the end of the touch reports the drop and
 * takes them away. Whether a drag is under way is held in dropObjectNode_ alone; the line is made
 * and removed with it.
 */
#include "corvel/toolkit/HTEdDADSelectorView.h"

#include "corvel/toolkit/HTEditHelper.h"
#include "engine/render/DrawNode.h"

using engine::TouchPhase;
using engine::Vec2;

namespace {

// Scales with the design height: 0.02 of 720 is 14.4, and a touch must move further than that to
// become a drag.
float dragThreshold() { return 0.02f * HTEditHelper::designSize().height; }

} // namespace

std::string HTEdDADSelectorView::checkZone(const Vec2& position) const {
    for (const auto& [name, area] : dropZones_)
        if (area.contains(position)) return name;
    return {};
}

void HTEdDADSelectorView::onExit() {
    // The copy and the line hang over the scene, not under this view, so they would stay on the
    // screen without it.
    removeDropObject();
    HTEdSelectorView::onExit();
}

// A finger that is lifted away from its widget counts as cancelled, which here is the usual drop.
void HTEdDADSelectorView::onElementTouch(Element& element, TouchPhase phase) {
    if (phase == TouchPhase::Moved && checkCreateDropObject(element)) onObjectMove(element);
    // The base class gets only the end of a touch that finished near its start, so the end of a
    // long drag isn't handled as a tap too.
    if (phase == TouchPhase::Ended && element.getTouchBeganPosition().distance(element.getTouchEndPosition()) < dragThreshold())
        HTEdSelectorView::onElementTouch(element, phase);
    if (phase == TouchPhase::Ended || phase == TouchPhase::Cancelled) dropObject(element);
}

bool HTEdDADSelectorView::checkCreateDropObject(Element& element) {
    // The distance matters only for the start; once there is a copy, the drag goes on even if the
    // finger comes back.
    if (!dropObjectNode_ && element.getTouchBeganPosition().distance(element.getTouchMovePosition()) > dragThreshold()) createDropObject(element);
    // Read again rather than assumed, since the listener told of the new copy may have ended the
    // drag by taking the view off the stage.
    return bool(dropObjectNode_);
}

void HTEdDADSelectorView::createDropObject(Element& element) {
    const Vec2 position = element.convertToWorldSpaceFromAnchor({});
    dropObjectNode_ = engine::refCast<Element>(element.clone());
    // The copy follows the finger and must not catch touches itself.
    dropObjectNode_->setTouchEnabled(false);
    dropObjectNode_->setColor({85, 85, 85});
    dropObjectNode_->setAnchorPoint(dropObjectAnchorPoint_);
    dropObjectNode_->setPosition(position);
    lineNode_ = engine::DrawNode::create(2);
    HTEditHelper::addOverScene(dropObjectNode_, 0);
    HTEditHelper::addOverScene(lineNode_, -1);
    if (dadListener_) dadListener_->onHTEdDADSelectorViewCreateDropElement(this, element.getName(), dropObjectNode_.get(), position, checkZone(position));
}

void HTEdDADSelectorView::onObjectMove(Element& element) {
    const Vec2 finger = element.getTouchMovePosition();
    const std::string zone = checkZone(finger);
    dropObjectNode_->setPosition(finger);
    if (lineToDropObjectEnabled_) {
        // The line starts at the middle of the element's left edge.
        const Vec2 source = element.convertToWorldSpace({0, element.getContentSize().height / 2});
        const engine::Color4F color = zone.empty() ? engine::Color4F(1, 0, 0, 0.5f) : engine::Color4F(0, 1, 0, 0.5f);
        auto& line = static_cast<engine::DrawNode&>(*lineNode_);
        line.clear();
        line.drawDot(source, 0.1f * dropObjectNode_->getContentSize().height, color);
        line.drawLine(source, finger, color);
    }
    if (dadListener_) dadListener_->onHTEdDADSelectorViewDragDropElement(this, element.getName(), dropObjectNode_.get(), finger, zone);
}

void HTEdDADSelectorView::dropObject(Element& element) {
    // Held for the whole call: a listener may cause removeDropObject to run, and the copy is still
    // handed to the next one.
    const engine::RefPtr<Element> dropped = dropObjectNode_;
    if (!dropped) return;
    const Vec2 position = element.getTouchEndPosition();
    const std::string zone = checkZone(position);
    // A drop is reported only over a zone, the end of the copy in either case, so a listener can
    // tidy up in the second call.
    if (dadListener_ && !zone.empty()) dadListener_->onHTEdDADSelectorViewDropElement(this, element.getName(), position, zone);
    if (dadListener_) dadListener_->onHTEdDADSelectorViewDestroyDropElement(this, element.getName(), dropped.get(), position, zone);
    removeDropObject();
}

void HTEdDADSelectorView::removeDropObject() {
    if (!dropObjectNode_) return;
    std::exchange(dropObjectNode_, nullptr)->removeFromParent();
    std::exchange(lineNode_, nullptr)->removeFromParent();
}
