#include "Classes/HiddenObjects/Modes/HONightLayer.h"

#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/render/Sprite.h"

using engine::Size;
using engine::Vec2;

bool HONightLayer::init(const Size& size) {
    const sResourceInfo* picture = BGameManager::getInstance()->getResourceManager()->getResInfo("IMAGES_HO_LIGHTER");
    const auto lighter = picture ? engine::Sprite::create(picture->path) : nullptr;
    if (!lighter) return false;
    setContentSize(size);
    lighter_ = lighter.get();
    lighterSize_ = lighter->getContentSize();
    lighter->setPosition(size.toVec() / 2);
    lighter->setTextureRect({-lighterSize_.toVec(), lighterSize_}, false, size);
    addChild(lighter, 0, "Lighter");

    const auto light = Node::create();
    lightNode_ = light.get();
    light->setPosition(lightPrevPosition_ = size.toVec() / 2);
    addChild(light);
    return true;
}

void HONightLayer::setLightPosition(const Vec2& position) {
    lightNode_->stopAllActions();
    lightNode_->setPosition(position);
}

void HONightLayer::runToPosition(float seconds, const Vec2& position) {
    lightPrevPosition_ = position;
    lightNode_->stopAllActions();
    lightNode_->runAction(engine::eased(engine::Ease::SineInOut, engine::moveTo(seconds, position)));
}

// The layer is a window that slides over the picture, whose dark edges go on for ever. It is twice as large as the room: a narrow screen
// also shows what lies above and below that.
void HONightLayer::draw(engine::Renderer&, const engine::Mat4&) {
    const Vec2 light = getLightPosition();
    if (light.distance(lastDrawnPosition_) <= 0.5f) return;
    lastDrawnPosition_ = light;
    const Size window = getContentSize() * 2;
    const Vec2 fromLight = getContentSize().toVec() / 2 - light; // a picture's rows run down
    const Vec2 middle(lighterSize_.width / 2 + fromLight.x, lighterSize_.height / 2 - fromLight.y);
    lighter_->setTextureRect({middle - window.toVec() / 2, window}, false, window);
}
