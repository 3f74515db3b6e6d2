/*
 * Loads a texture pack and shows its frames by name, turning down names that the pack doesn't
 * list.
 */
#include "corvel/nodes/BTPSprite.h"

#include "corvel/files/BTCacheWrapper.h"
#include "engine/host/MessageBox.h"

#include <algorithm>

engine::RefPtr<BTPSprite> BTPSprite::create(const std::string& packPath, const std::string& frame) {
    auto sprite = create(packPath);
    // An unknown frame is reported, but the sprite is still returned.
    if (sprite) sprite->setSpriteFrame(frame);
    return sprite;
}

bool BTPSprite::init(const std::string& packPath) {
    if (!Sprite::init()) return false;
    packPath_ = packPath;
    // Has to come before any setSpriteFrame, which looks names up in this pack.
    BTCacheWrapper::getInstance()->loadTexturePackFile(packPath_);
    return true;
}

void BTPSprite::setSpriteFrame(const std::string& name) {
    if (name == currentFrame_) return;
    const std::vector<std::string>& frames = BTCacheWrapper::getInstance()->getFramesNamesForFile(packPath_);
    if (std::find(frames.begin(), frames.end(), name) == frames.end())
        return engine::showMessageBox("[" + name + "] not found at [" + packPath_ + "]", "BTPSprite::setSpriteFrame ERROR");
    Sprite::setSpriteFrame(name);
    // Told before currentFrame_ changes, so getCurrentFrameID still gives the former name during
    // the call.
    if (listener_) listener_->onBTPSpriteFrameChanged(this, name);
    currentFrame_ = name;
}
