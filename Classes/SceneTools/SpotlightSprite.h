#pragma once

#include "engine/render/Scale9Sprite.h"

class BValue;

// A hole in the darkness of a SpotlightSubstrate. Its picture is clear where the hole is and half opaque at its rim.
class SpotlightSprite : public engine::Scale9Sprite {
public:
    static engine::RefPtr<SpotlightSprite> create() { return engine::make<SpotlightSprite>(); }
    static engine::RefPtr<SpotlightSprite> createWithFile(std::string_view path);
    static engine::RefPtr<SpotlightSprite> createWithTexture(engine::RefPtr<engine::Texture> texture);
    // From the creation value of a view's node.
    static engine::RefPtr<SpotlightSprite> create(const BValue& creation);

    void applyShaderToSprite();
    void setupBlendign();
    // How far the hole is open.
    void setOpacity(uint8_t opacity) override;
    uint8_t getOpacity() const override { return openness_; }

private:
    uint8_t openness_ = 255;
};
