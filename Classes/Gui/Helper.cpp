#include "Classes/Gui/Helper.h"

#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleActionTracks.h"
#include "engine/render/Sprite.h"

engine::RefPtr<engine::Sprite> Helper::cloneSprite(engine::Sprite* sprite) {
    if (!sprite) return nullptr;
    const auto copy = engine::Sprite::create();
    copy->setSpriteFrame(sprite->getSpriteFrame());
    copy->setLocalZ(sprite->getLocalZ());
    copy->setColor(sprite->getColor());
    copy->setAnchorPoint(sprite->getAnchorPoint());
    copy->setContentSize(sprite->getContentSize());
    copy->setPosition(sprite->getPosition());
    copy->setScaleX(sprite->getScaleX());
    copy->setScaleY(sprite->getScaleY());
    copy->setOpacity(sprite->getOpacity());
    copy->setVisible(false);
    cloneActions(sprite, copy.get());

    for (const auto& child : sprite->getChildren()) {
        const auto childCopy = cloneSprite(dynamic_cast<engine::Sprite*>(child.get()));
        if (!childCopy) continue;
        childCopy->setVisible(true);
        childCopy->setName(child->getName());
        copy->addChild(childCopy);
    }
    return copy;
}

void Helper::cloneActions(engine::Node* source, engine::Node* target) {
    if (!source || !target) return;
    if (const auto* tracks = BGDHelper::getModuleActionTracks(source, false))
        BGDHelper::getModuleActionTracks(target, true)->setActionsTracksMap(tracks->getActionsTracksMap());
}
