/*
 * Shows a player's pictures as a sprite. load creates a texture of the video's size, update tells
 * the listeners and moves the player's time on, and draw copies a picture into the texture when
 * its number differs from shownFrame_. Setting that to -1 makes the next draw copy again.
 */
#include "corvel/effects/BVideo.h"

// Leaving ends what a node had scheduled.
void BVideo::onEnter() {
    scheduleUpdate();
    Sprite::onEnter();
}

bool BVideo::load(const std::string& path) {
    path_ = path;
    shownFrame_ = -1;
    if (!player_->load(path)) return false;
    // The size is known only after loading. The texture gets no pixels here; draw brings them.
    const int width = player_->GetFrameWidth(), height = player_->GetFrameHeight();
    setTexture(engine::Texture::create(nullptr, engine::PixelFormat::RGBA8888, width, height));
    setTextureRect({{}, getTexture()->getContentSize()});
    return true;
}

void BVideo::play(bool looped) {
    if (!player_->IsOpen()) return;
    player_->play(looped);
    shownFrame_ = -1;
    looped_ = looped;
    videoPaused_ = startTold_ = endTold_ = false;
}

void BVideo::stop() { player_->stop(); }

void BVideo::enableMultyThread() {
    player_->setMultiThreadingEncodeMode();
    player_->setSynchronizationFrameMode();
}

void BVideo::setSize(const engine::Size& size) {
    size_ = size;
    setContentSize(size);
}

void BVideo::setAnchorPoint(const engine::Vec2& anchor) {
    if (anchorFree_) Sprite::setAnchorPoint(anchor);
}

void BVideo::update(float seconds) {
    if (videoPaused_) return;
    // Without this reference, player_ could be gone by the time it is updated below.
    const engine::RefPtr<BVideo> alive(this); // listeners may let the node go
    if (player_->IsOpen()) {
        // The exchange sets the flag and answers its old value, so listeners hear it once until
        // play clears it.
        if (!std::exchange(startTold_, true)) videoListeners_.each([&](BVideoListener& listener) { listener.onVideoStart(path_); });
    } else if (!looped_ && !std::exchange(endTold_, true)) {
        videoListeners_.each([&](BVideoListener& listener) { listener.onVideoEnd(path_); });
    }
    player_->update(seconds);
}

void BVideo::draw(engine::Renderer& renderer, const engine::Mat4& transform) {
    // A picture that is just being written is shown the next time rather than waited for.
    if (player_->IsOpen() && shownFrame_ != player_->GetCurrentFrame() && !player_->IsWriteToFrameBuffer()) {
        // Number and pixels are read under one lock, so that they belong to the same picture.
        player_->LockFrameDataBuffer();
        shownFrame_ = player_->GetCurrentFrame();
        getTexture()->update(player_->GetFrameData(), 0, 0, player_->GetFrameWidth(), player_->GetFrameHeight());
        player_->UnlockFrameDataBuffer();
    }
    Sprite::draw(renderer, transform);
}
