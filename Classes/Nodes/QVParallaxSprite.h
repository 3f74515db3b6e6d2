#pragma once

#include "Classes/Nodes/QVParallaxUnit.h"
#include "engine/render/Sprite.h"

class QVParallaxSprite : public engine::Sprite, public QVParallaxUnit {
public:
    static engine::RefPtr<QVParallaxSprite> create() { return engine::make<QVParallaxSprite>(); }
    // Null where there is no such picture.
    static engine::RefPtr<QVParallaxSprite> create(const std::string& path);
    static engine::RefPtr<QVParallaxSprite> createWithSpriteFrame(engine::RefPtr<engine::SpriteFrame> frame);
    QVParallaxSprite() : QVParallaxUnit(static_cast<engine::Node&>(*this)) {}
};
