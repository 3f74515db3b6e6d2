#include "Classes/Resources/DoubleBufferTexturesRenderTexture.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/scene/Stage.h"

#include <limits>
#include <utility>

using engine::RefPtr;
using engine::Stage;

RefPtr<DoubleBufferTexturesRenderTexture> DoubleBufferTexturesRenderTexture::create(int width, int height, bool withDepthAndStencil) {
    auto texture = engine::make<DoubleBufferTexturesRenderTexture>();
    return texture->initWithWidthAndHeight(width, height, withDepthAndStencil) ? texture : nullptr;
}

bool DoubleBufferTexturesRenderTexture::initWithWidthAndHeight(int width, int height, bool withDepthAndStencil) {
    for (auto& picture : pictures_) {
        picture = engine::RenderTexture::create(width, height, withDepthAndStencil);
        if (!picture) return false;
    }
    return true;
}

void DoubleBufferTexturesRenderTexture::setVirtualViewport(const engine::Vec2& begin, const engine::Rect& fullRect, const engine::Rect& fullViewport) {
    if (fullRect.size.width <= 0 || fullRect.size.height <= 0) return;
    const engine::Vec2 offset = fullRect.origin - begin;
    const engine::Size& pixels = fullViewport.size;
    viewport_ = engine::Rect({offset.x * pixels.width / fullRect.size.width, offset.y * pixels.height / fullRect.size.height}, pixels);
}

// --- Passes

void DoubleBufferTexturesRenderTexture::begin() { beginPass({}); }

void DoubleBufferTexturesRenderTexture::beginWithClear(float r, float g, float b, float a, std::optional<float> depth, std::optional<int> stencil) {
    wipe_ = {engine::Color4F(r, g, b, a), depth, stencil};
    beginPass(wipe_);
}

void DoubleBufferTexturesRenderTexture::beginPass(const engine::RenderTexture::Wipe& wipe) {
    engine::Renderer& renderer = Stage::get().renderer();
    renderer.beginGroup(getGlobalZ());
    renderer.call(0, this, [this] { outerProjection_ = Stage::get().renderer().projection().top(); });
    pictures_[queued_]->begin(wipe);
    renderer.call(std::numeric_limits<float>::lowest(), this, [this] { onBegin(); });
}

void DoubleBufferTexturesRenderTexture::onBegin() {
    engine::Renderer& renderer = Stage::get().renderer();
    if (keepMatrix_) renderer.projection().load(outerProjection_);
    if (!viewport_) return;
    engine::Renderer::Target target = renderer.target();
    target.viewport = *viewport_;
    renderer.setTarget(target);
}

void DoubleBufferTexturesRenderTexture::end() {
    engine::Renderer& renderer = Stage::get().renderer();
    pictures_[queued_]->end();
    queued_ = 1 - queued_;
    renderer.call(0, this, [this, next = queued_] {
        next_ = next;
        onEnd();
    });
    renderer.endGroup();
}

void DoubleBufferTexturesRenderTexture::onEnd() {
    if (listener_) listener_->onTargetRenderEnd();
}

void DoubleBufferTexturesRenderTexture::clear(float r, float g, float b, float a) {
    beginWithClear(r, g, b, a);
    end();
}

void DoubleBufferTexturesRenderTexture::clearDepth(float depth) {
    beginPass({{}, depth, {}});
    end();
}

void DoubleBufferTexturesRenderTexture::clearStencil(int stencil) {
    for (const auto& picture : pictures_) {
        picture->begin({{}, {}, stencil});
        picture->end();
    }
}

void DoubleBufferTexturesRenderTexture::visit(engine::Renderer& renderer, const engine::Mat4& parentTransform) {
    if (isVisible()) draw(renderer, parentTransform.placing(getNodeToParentTransform()));
}

void DoubleBufferTexturesRenderTexture::draw(engine::Renderer& renderer, const engine::Mat4& transform) {
    // The target may hold this very node.
    if (!autoDraw_ || std::exchange(drawing_, true)) return;
    // Shapes that clip count on an empty stencil.
    beginPass({wipe_.color, wipe_.depth, wipe_.stencil.value_or(0)});
    if (target_) target_->visit(renderer, transform);
    end();
    drawing_ = false;
}

// --- Reading it back

engine::Image DoubleBufferTexturesRenderTexture::newImage(bool flip) const {
    engine::Image image = pictures_[1 - next_]->newImage();
    if (!flip) image.flipRows();
    return image;
}

bool DoubleBufferTexturesRenderTexture::saveToFile(const std::string& name, bool withAlpha, Saved saved) {
    const std::string lowerName = engine::lowerCase(name);
    const bool png = lowerName.find(".png") != std::string::npos;
    if (!png && lowerName.find(".jpg") == std::string::npos) engine::log("Only PNG and JPG format are supported now!");
    else if (!png && withAlpha) engine::log("RGBA is not supported for JPG format.");

    const std::string path = engine::Files::get().writableFolder() + name;
    Stage::get().renderer().call(getGlobalZ(), this, [=, this] {
        const engine::Image image = newImage();
        const bool written = engine::Files::get().write(png ? image.encodePng(withAlpha) : image.encodeJpg(), path);
        if (saved) saved(*this, written ? path : std::string());
    });
    return true;
}
