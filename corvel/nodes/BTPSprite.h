/*
 * Ties a sprite to one texture pack, fixed at creation, and tells a listener when another frame is
 * shown.
 */
#pragma once

#include "engine/render/Sprite.h"

class BTPSprite;

class BTPSpriteListener {
public:
    virtual ~BTPSpriteListener() = default;
    virtual void onBTPSpriteFrameChanged(BTPSprite* sprite, const std::string& frame) = 0;
};

// Shows frames of one texture pack only.
class BTPSprite : public engine::Sprite {
public:
    static engine::RefPtr<BTPSprite> create(const std::string& packPath) { return engine::make<BTPSprite>(packPath); }
    static engine::RefPtr<BTPSprite> create(const std::string& packPath, const std::string& frame);
    bool init(const std::string& packPath);

    using Sprite::setSpriteFrame;
    // Without the using line above, this override would hide the other overloads of Sprite.
    void setSpriteFrame(const std::string& name) override;
    const std::string& getCurrentFrameID() const { return currentFrame_; }
    const std::string& getTextureFilePath() const { return packPath_; }
    void setBTPSpriteListener(BTPSpriteListener* listener) { listener_ = listener; }

private:
    std::string packPath_, currentFrame_;
    // Not owned; it must outlive the sprite or be reset to null.
    BTPSpriteListener* listener_ = nullptr;
};
