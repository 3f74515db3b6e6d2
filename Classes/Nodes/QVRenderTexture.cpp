#include "Classes/Nodes/QVRenderTexture.h"

#include "engine/render/Sprite.h"

void QVRenderTexture::draw(engine::Renderer& renderer, const engine::Mat4& transform) {
    if (!isAutoDraw()) return;
    getTexture()->setFilter(engine::Filter::Smooth);
    begin({engine::Color4F(0, 0, 0, 0), 1.0f, 0});
    sortChildren();
    for (const auto& child : getChildren())
        if (child != getSprite()) child->visit(renderer, transform);
    if (target_) target_->visit(renderer, transform);
    end();
    if (listener_) listener_->onQVRenderTextureDrawn();
}
