#include "Classes/SceneTools/SpotlightSubstrate.h"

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

void SpotlightSubstrate::draw(engine::Renderer& renderer, const engine::Mat4& transform) {
    if (!isAutoDraw()) return;
    setAutoWipe({engine::Color4F(0, 0, 0, getOpacity() / 255.0f), {}, {}});
    RenderTexture::draw(renderer, transform);
    if (rendersLeft_ && --*rendersLeft_ <= 0) setAutoDraw(false);
}
