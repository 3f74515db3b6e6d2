#pragma once

#include "engine/render/Image.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"

#include <functional>
#include <optional>
#include <string>

namespace engine {

class Sprite;

// A picture that nodes are drawn into, and a sprite in the node's place that shows it.
// Its texture's rows lie bottom up, as drawing leaves them: other sprites that show it turn it over with a scale y
// of -1.
class RenderTexture : public Node {
public:
    // What is wiped before drawing, and with what.
    struct Wipe {
        std::optional<Color4F> color;
        std::optional<float> depth;
        std::optional<int> stencil;
    };

    // In points. Without a stencil, clipping by shapes does nothing inside. Null where the device refuses.
    static RefPtr<RenderTexture> create(int width, int height, bool withDepthAndStencil = true);
    bool init(int width, int height, bool withDepthAndStencil);

    // What is visited between the two is drawn into the picture, which shows the world from its origin on.
    // Works inside the visit of a scene, and inside that of another render texture.
    virtual void begin(const Wipe& wipe = {});
    virtual void end();
    void clear(const Color4F& color);

    // Draws the children into the picture in each frame, wiped before with these values.
    void setAutoDraw(bool autoDraw) { autoDraw_ = autoDraw; }
    bool isAutoDraw() const { return autoDraw_; }
    void setAutoWipe(const Wipe& wipe) { autoWipe_ = wipe; }

    Texture* getTexture() const { return texture_.get(); }
    // A child like others, but never drawn into the picture.
    Sprite* getSprite() const { return sprite_.get(); }

    // What has been drawn by now, upright, as files hold it. What is still queued waits for Renderer::execute.
    Image newImage() const;
    // Saves, once all that is queued is drawn, a .png or .jpg in the writable folder; then calls with the full path,
    // or with an empty one where the file can't be written.
    using Saved = std::function<void(RenderTexture& texture, const std::string& path)>;
    void saveToFile(const std::string& name, bool withAlpha = true, Saved saved = nullptr);

    void visit(Renderer& renderer, const Mat4& parentTransform) override;
    void draw(Renderer& renderer, const Mat4& transform) override;

protected:
    ~RenderTexture() override;

private:
    using Node::init;
    bool attach(bool withDepthAndStencil);

    RefPtr<Texture> texture_;
    RefPtr<Sprite> sprite_;
    unsigned frameBuffer_ = 0, depthBuffer_ = 0, stencilBuffer_ = 0;
    Renderer::Target outer_; // where drawing went before
    Wipe autoWipe_{Color4F(0, 0, 0, 0), 1.0f, 0};
    bool autoDraw_ = false, visiting_ = false;
};

} // namespace engine
