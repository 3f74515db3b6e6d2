#pragma once

#include "Classes/Resources/DoubleBufferTexturesRenderTextureListener.h"
#include "engine/render/RenderTexture.h"

#include <array>
#include <optional>

// Draws nodes into two pictures in turn, so that a pass can show the one before it: a blur that deepens with every frame.
// It shows nothing itself. The rows of its textures lie bottom up: sprites turn them over with a scale y of -1.
class DoubleBufferTexturesRenderTexture : public engine::Node {
public:
    using Listener = DoubleBufferTexturesRenderTextureListener;
    using Saved = std::function<void(DoubleBufferTexturesRenderTexture& texture, const std::string& path)>;

    // In points. Without a stencil, clipping by shapes does nothing inside. Null where the device refuses.
    static engine::RefPtr<DoubleBufferTexturesRenderTexture> create(int width, int height, bool withDepthAndStencil = false);
    bool initWithWidthAndHeight(int width, int height, bool withDepthAndStencil = false);

    // The last finished pass.
    engine::Texture* getRETTexture() const { return pictures_[1 - next_]->getTexture(); }
    void setDoubleBufferTexturesRenderTextureListener(Listener* listener) { listener_ = listener; }

    // --- A pass in every frame, of a node that isn't kept alive for it
    void setAutoDraw(bool autoDraw) { autoDraw_ = autoDraw; }
    bool isAutoDraw() const { return autoDraw_; }
    void setRenderTarget(engine::Node* target) { target_ = target; }

    // --- A pass by hand: what is visited between begin and end
    void begin();
    void beginWithClear(float r, float g, float b, float a, std::optional<float> depth = {}, std::optional<int> stencil = {});
    void end();
    void clear(float r, float g, float b, float a);
    void clearDepth(float depth);
    void clearStencil(int stencil);

    // Draws as the screen is projected, squeezed into the picture, instead of showing the world from its origin on.
    void setKeepMatrix(bool keep) { keepMatrix_ = keep; }
    // The picture is the piece, from a point on, of a larger one: a rectangle in points, seen in so many pixels.
    void setVirtualViewport(const engine::Vec2& begin, const engine::Rect& fullRect, const engine::Rect& fullViewport);

    // The last finished pass; flipped, it is upright.
    engine::Image newImage(bool flip = true) const;
    // Into the writable folder, once what is queued is drawn: a name with ".png" as PNG, any other as JPG.
    bool saveToFile(const std::string& name, bool withAlpha = true, Saved saved = nullptr);

    void visit(engine::Renderer& renderer, const engine::Mat4& parentTransform) override;
    void draw(engine::Renderer& renderer, const engine::Mat4& transform) override;

private:
    void beginPass(const engine::RenderTexture::Wipe& wipe);
    void onBegin();
    void onEnd();

    std::array<engine::RefPtr<engine::RenderTexture>, 2> pictures_;
    size_t next_ = 0;   // the one that isn't the result
    size_t queued_ = 0; // the one that the next pass to be queued is drawn into
    engine::RenderTexture::Wipe wipe_;
    engine::Mat4 outerProjection_;
    std::optional<engine::Rect> viewport_;
    engine::WeakPtr<engine::Node> target_;
    Listener* listener_ = nullptr;
    bool autoDraw_ = false, keepMatrix_ = false, drawing_ = false;
};
