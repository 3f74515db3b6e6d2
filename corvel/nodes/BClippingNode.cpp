/*
 * Clips children by the shape of the base class. init puts an engine clipping node below this one,
 * and from then on adding, removing and finding children is passed to it, while the shape's
 * renderer stays a direct child here and doubles as the stencil. Before init the same calls fall
 * back on the node itself. Clipping counts as enabled exactly while a stencil is set, so there is
 * no flag to keep in step.
 */
#include "corvel/nodes/BClippingNode.h"

#include "engine/render/ClippingNode.h"
#include "engine/render/DrawNode.h"

using engine::Node;
using engine::RefPtr;

BClippingNode::BClippingNode() = default;
BClippingNode::~BClippingNode() = default;

bool BClippingNode::init() {
    if (clipper_) return true;
    const bool sound = BDrawNode::init();
    auto clipper = engine::ClippingNode::create();
    clipper->setCascadeOpacity(true);
    clipper->setCascadeColor(true);
    clipper->setContentSize(getContentSize());
    // Node's own addChild hangs the clipper here; once clipper_ is set, this class's overrides
    // send children into the clipper instead.
    Node::addChild(clipper, 0, std::string());
    clipper_ = clipper.get();
    return sound;
}

void BClippingNode::setIsClippingEnabled(bool enabled) {
    if (!clipper_ || enabled == isClippingEnabled()) return;
    // The stencil is the renderer itself, not a copy, so redrawing the shape also changes the
    // mask.
    clipper_->setStencil(enabled ? RefPtr<Node>(getDrawRenderer()) : nullptr);
}

bool BClippingNode::isClippingEnabled() const { return clipper_ && clipper_->getStencil(); }

void BClippingNode::setIsInverted(bool inverted) {
    if (clipper_) clipper_->setInverted(inverted);
}

bool BClippingNode::isInverted() const { return clipper_ && clipper_->isInverted(); }

// Without clipping everything shows. Otherwise the two answers must differ: a point inside shows
// normally (true != false) and is hidden when inverted (true != true).
bool BClippingNode::showsChildrenAt(const engine::Vec2& world) const { return !isClippingEnabled() || checkTouchWorldPos(world) != isInverted(); }

void BClippingNode::setContentSize(const engine::Size& size) {
    BDrawNode::setContentSize(size);
    if (clipper_) clipper_->setContentSize(size);
}

void BClippingNode::addChild(RefPtr<Node> child) {
    if (clipper_) clipper_->addChild(std::move(child));
    else Node::addChild(std::move(child));
}

void BClippingNode::addChild(RefPtr<Node> child, int localZ) {
    if (clipper_) clipper_->addChild(std::move(child), localZ);
    else Node::addChild(std::move(child), localZ);
}

void BClippingNode::addChild(RefPtr<Node> child, int localZ, int tag) {
    if (clipper_) clipper_->addChild(std::move(child), localZ, tag);
    else Node::addChild(std::move(child), localZ, tag);
}

void BClippingNode::addChild(RefPtr<Node> child, int localZ, const std::string& name) {
    if (clipper_) clipper_->addChild(std::move(child), localZ, name);
    else Node::addChild(std::move(child), localZ, name);
}

void BClippingNode::removeChild(Node* child, bool cleanup) {
    if (clipper_) clipper_->removeChild(child, cleanup);
    else BDrawNode::removeChild(child, cleanup);
}

void BClippingNode::removeAllChildren(bool cleanup) {
    // Empties only the clipper, so the clipper and the shape's renderer stay in place.
    if (clipper_) clipper_->removeAllChildren(cleanup);
    else BDrawNode::removeAllChildren(cleanup);
}

Node* BClippingNode::getChildByTag(int tag) const { return clipper_ ? clipper_->getChildByTag(tag) : Node::getChildByTag(tag); }
Node* BClippingNode::getChildByName(const std::string& name) const { return clipper_ ? clipper_->getChildByName(name) : Node::getChildByName(name); }
Node::Children& BClippingNode::getChildren() { return clipper_ ? clipper_->getChildren() : Node::getChildren(); }
// as_const picks the const overload: a const method makes the pointer const, not the node behind
// it.
const Node::Children& BClippingNode::getChildren() const { return clipper_ ? std::as_const(*clipper_).getChildren() : Node::getChildren(); }
