/*
 * Decides when the darkness is worth redrawing. visit passes over the node while nothing would
 * show, and draw wipes to black at the node's current opacity before the base class draws. A count
 * may limit the redraws.
 */
#include "Classes/SceneTools/SpotlightSubstrate.h"

#include "engine/render/Sprite.h"

engine::RefPtr<SpotlightSubstrate> SpotlightSubstrate::create(int width, int height) {
    const auto substrate = engine::make<SpotlightSubstrate>(width, height, false);
    if (substrate) substrate->setAutoDraw(true);
    return substrate;
}

void SpotlightSubstrate::turnOnRenderOnceMode(int count) {
    rendersLeft_ = count;
    setAutoDraw(true);
}

void SpotlightSubstrate::turnOffRenderOnceMode() {
    rendersLeft_.reset();
    setAutoDraw(true);
}

engine::Size SpotlightSubstrate::getSubstrateSize() const { return getTexture()->getContentSize(); }

// A tutorial may wait for minutes with nothing to show; that needn't cost two passes over the screen.
void SpotlightSubstrate::visit(engine::Renderer& renderer, const engine::Mat4& parentTransform) {
    // The texture's own sprite is left out, or it could keep the passes running with no hole to
    // draw.
    const auto shows = [&](const auto& child) { return child != getSprite() && child->isVisible() && child->getOpacity() > 0; };
    if (getOpacity() > 0 || std::ranges::any_of(getChildren(), shows)) RenderTexture::visit(renderer, parentTransform);
}

void SpotlightSubstrate::draw(engine::Renderer& renderer, const engine::Mat4& transform) {
    if (!isAutoDraw()) return;
    setAutoWipe({engine::Color4F(0, 0, 0, getOpacity() / 255.0f), {}, {}});
    RenderTexture::draw(renderer, transform);
    // Lowered after drawing: from 2, the second draw is the last, and a count of 0 still gives
    // one.
    if (rendersLeft_ && --*rendersLeft_ <= 0) setAutoDraw(false);
}
