/*
 * Draws a translucent red box with a red outline and the node's name fitted inside, and redraws it
 * on each change of size or name. It also remembers the type that was asked for, so that it can
 * take that type's default parameters. The type has to be set before the defaults are applied.
 */
#include "corvel/view/BGDErrorNode.h"

#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/render/DrawNode.h"
#include "engine/text/Label.h"

// Defined here, where DrawNode and Label are complete; the header only declares them.
BGDErrorNode::BGDErrorNode() = default;
BGDErrorNode::~BGDErrorNode() = default;

bool BGDErrorNode::init() {
    if (!Node::init()) return false;
    // A second init must not add the box and the label again.
    if (frame_) return true;
    frame_ = engine::DrawNode::create(2);
    message_ = engine::Label::create("BGDERROR NODE!!!", engine::SystemFont{"Helvetica", 30});
    message_->setHorizontalAlignment(engine::HorizontalAlign::Center);
    message_->setColor({255, 0, 0});
    addChild(frame_);
    addChild(message_);
    return true;
}

void BGDErrorNode::setContentSize(const engine::Size& size) {
    Node::setContentSize(size);
    updateErrorDraw();
}

void BGDErrorNode::setName(const std::string& name) {
    Node::setName(name);
    // Needs init to have run, since the label is used without a check.
    message_->setString("\"" + name + "\"\nERROR!!!");
    updateErrorDraw();
}

void BGDErrorNode::updateErrorDraw() {
    const engine::Size& size = getContentSize();
    const engine::Vec2 corner(size.width, size.height);
    frame_->clear();
    frame_->drawSolidRect({}, corner, {1, 0, 0, 0.15f});
    frame_->drawRect({}, corner, {1, 0, 0, 1});

    message_->setPosition(corner * 0.5f);
    // As wide as its longest line, for the lines to be centred in.
    message_->setDimensions({0, message_->getDimensions().height});
    // The width was reset to 0 first, so what is measured here is the new text and not the width
    // kept for an earlier name.
    message_->setDimensions({message_->getContentSize().width, message_->getDimensions().height});
    BCommonHelper::adjustNodeToSizeProportionally(message_.get(), size, false);
}

void BGDErrorNode::setOriginalTypeID(int typeId, int intTypeId, const std::string& stringTypeId) {
    typeId_ = static_cast<eNodeType>(typeId);
    intTypeId_ = intTypeId;
    stringTypeId_ = stringTypeId;
}

void BGDErrorNode::applyOriginalTypeDefaults() {
    // Without a type from setOriginalTypeID there are no defaults to look up.
    if (typeId_ == NT_UNDEFINED) return;
    const BGDManager& views = *BGameManager::getInstance()->getBGDManager();
    NAdapter* original = views.getAdapter(typeId_, intTypeId_);
    NAdapter* node = views.getAdapter(NT_NODE, -1);
    ParamIds ids;
    node->fillParamsVecForSave(ids, original, this);
    for (const int id : ids) {
        BValue value;
        if (node->prefillParamDefaultValue(id, value, original)) node->setParam(id, value, this);
    }
}
