#pragma once

#include "engine/render/RenderTexture.h"

class QVRenderTextureListener {
public:
    virtual ~QVRenderTextureListener() = default;
    virtual void onQVRenderTextureDrawn() = 0;
};

// A live picture of a node that lies elsewhere: while it draws by itself, that node is drawn over its children.
class QVRenderTexture : public engine::RenderTexture {
public:
    static engine::RefPtr<QVRenderTexture> create(int width, int height) { return engine::make<QVRenderTexture>(width, height, true); }

    void setRenderTarget(engine::Node* target) { target_ = target; }
    void setListener(QVRenderTextureListener* listener) { listener_ = listener; }

    void draw(engine::Renderer& renderer, const engine::Mat4& transform) override;

private:
    engine::WeakPtr<engine::Node> target_;
    QVRenderTextureListener* listener_ = nullptr;
};
