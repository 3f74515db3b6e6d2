/*
 * Draws the target into a texture on every second visit and shows that texture through a sprite of
 * its own. Setting up copies the target's placement, resets the target to the origin, puts the
 * cloner in its place under the parent and moves the target below an invisible child. From then on
 * visit alone keeps the picture up to date.
 */
#include "Classes/SceneTools/NodeCloner.h"

#include "corvel/game/BCommonHelper.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Stage.h"

using engine::Node;
using engine::RefPtr;

NodeCloner::NodeCloner() = default;
NodeCloner::~NodeCloner() = default;

RefPtr<NodeCloner> NodeCloner::create(Node* target, bool takeChildren) { return engine::make<NodeCloner>(target, takeChildren); }

bool NodeCloner::init(Node* target, bool takeChildren) {
    if (!target) return false;
    target_ = target;
    setContentSize(target->getContentSize());
    setAnchorPoint(target->getAnchorPoint());
    setPosition(target->getPosition());
    setRotation(target->getRotation());
    setScaleX(target->getScaleX());
    setScaleY(target->getScaleY());
    setGlobalZ(target->getGlobalZ());
    setCascadeOpacity(true);

    // The target is drawn without its parent's transform, so it must lie unturned and unscaled at
    // the origin to fill the texture. The cloner has to copy the old values before this.
    target->setAnchorPoint({});
    target->setPosition({});
    target->setRotation(0);
    target->setScale(1);
    if (target->getParent()) takePlace(takeChildren);

    createTexture();
    createDisplayedSprite();
    // What was drawn into it may have been lost meanwhile.
    engine::Stage::get().events().add(engine::CustomListener::create("event_come_to_foreground", [this](engine::CustomEvent&) { due_ = true; }), *this);
    return true;
}

void NodeCloner::takePlace(bool takeChildren) {
    target_->getParent()->addChild(this, target_->getLocalZ());
    // The loop runs over a copy of the list, as each move takes a child out of the original.
    if (takeChildren)
        for (const auto& child : Children(target_->getChildren())) BCommonHelper::changeParentNode(child.get(), this);

    // There the target lives on and goes with the cloner, but is neither seen nor faded with it.
    const auto backstage = Node::create();
    backstage->setVisible(false);
    addProtectedChild(backstage);
    BCommonHelper::changeParentNode(target_.get(), backstage.get());
}

void NodeCloner::createTexture() {
    const engine::Size& size = target_->getContentSize();
    // The casts drop fractions, so 100.7 by 50.2 makes a texture of 100 by 50. A side below 1
    // would become 0, hence the check. Without a texture there is no sprite either, and visit
    // skips the drawing.
    if (size.width >= 1 && size.height >= 1) texture_ = engine::RenderTexture::create(static_cast<int>(size.width), static_cast<int>(size.height));
    if (texture_) texture_->getTexture()->setFilter(engine::Filter::Smooth);
}

void NodeCloner::createDisplayedSprite() {
    if (!texture_) return;
    sprite_ = engine::Sprite::createWithTexture(texture_->getTexture());
    // The texture's picture is upside down, so it is mirrored. From an anchor at the origin the
    // mirrored sprite reaches downwards, and is therefore raised by its own height: 50 high, it
    // starts at y 50 and ends at 0.
    sprite_->setScaleY(-1);
    sprite_->setAnchorPoint({});
    sprite_->setPosition(0, sprite_->getContentSize().height);
    sprite_->setGlobalZ(getGlobalZ());
    addChild(sprite_, target_->getLocalZ());
}

void NodeCloner::visit(engine::Renderer& renderer, const engine::Mat4& parentTransform) {
    // Nothing is drawn into the texture while the cloner can't be seen, and due_ stays set, so the
    // first visible frame gets a fresh picture. Otherwise due_ flips on each visit; on the visits
    // between, the sprite shows the last picture again.
    if (!isVisible() || !texture_ || getDisplayedOpacity() == 0) {
        due_ = true;
    } else if (std::exchange(due_, !due_)) {
        texture_->setGlobalZ(sprite_->getGlobalZ());
        texture_->begin({engine::Color4F(0, 0, 0, 0), 1.0f, 0});
        // Visited directly and not through its parent, the target is drawn although that parent is
        // invisible.
        target_->visit(renderer, {});
        texture_->end();
    }
    Node::visit(renderer, parentTransform);
}
