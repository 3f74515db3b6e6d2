/*
 * Renders nodes into a texture through a framebuffer of its own and shows the result with a sprite
 * child. begin() and end() only queue functions in the Renderer; the switch to the picture, the
 * wipes and the switch back happen when the queue is executed, so the two must be called as a
 * pair. visit() queues the children into the picture, if that is switched on, and then the sprite.
 * newImage() talks to GL at once and sees only what has been executed.
 */
#include "engine/render/RenderTexture.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/render/Gl.h"
#include "engine/render/GlCapabilities.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Stage.h"

#include <utility>

namespace engine {

namespace {

void wipeColor(const Color4F& color) {
    glClearColor(color.r, color.g, color.b, color.a);
    glClear(GL_COLOR_BUFFER_BIT);
}

// Sets the clear value back to 1, since Renderer::beginFrame clears the depth without naming a
// value.
void wipeDepth(float depth) {
    glClearDepthf(depth);
    glClear(GL_DEPTH_BUFFER_BIT);
    glClearDepthf(1);
}

void wipeStencil(int stencil) {
    glClearStencil(stencil);
    glClear(GL_STENCIL_BUFFER_BIT);
    glClearStencil(0);
}

unsigned attachBuffer(GLenum format, int width, int height) {
    unsigned buffer = 0;
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorage(GL_RENDERBUFFER, format, width, height);
    return buffer;
}

} // namespace

RefPtr<RenderTexture> RenderTexture::create(int width, int height, bool withDepthAndStencil) {
    return make<RenderTexture>(width, height, withDepthAndStencil);
}

bool RenderTexture::init(int width, int height, bool withDepthAndStencil) {
    if (!Node::init()) return false;
    const int largest = GlCapabilities::get().largestTexture;
    if (width <= largest && height <= largest) texture_ = Texture::create(nullptr, PixelFormat::RGBA8888, width, height);
    if (!texture_ || !attach(withDepthAndStencil)) {
        logError("[RenderTexture::create] can't draw into a texture of %d x %d", width, height);
        return false;
    }
    sprite_ = Sprite::createWithTexture(texture_);
    sprite_->setFlippedY(true);
    addChild(sprite_);
    return true;
}

// Works at once, not through the queue. setTarget() binds the new framebuffer for the calls below,
// and the former target returns on failure too; names made so far stay in the members for the
// destructor.
bool RenderTexture::attach(bool withDepthAndStencil) {
    const int width = texture_->getPixelsWide(), height = texture_->getPixelsHigh();
    Renderer& renderer = Stage::get().renderer();
    glGenFramebuffers(1, &frameBuffer_);
    const Renderer::Target before = renderer.setTarget({frameBuffer_, {{}, texture_->getContentSizeInPixels()}, {{}, texture_->getContentSize()}, {}});
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_->getName(), 0);
    if (withDepthAndStencil) {
        // A packed buffer holds both kinds and is attached twice, while stencilBuffer_ stays 0, so
        // that the destructor deletes it once.
        const bool packed = GlCapabilities::get().packedDepthStencil;
        depthBuffer_ = attachBuffer(packed ? GL_DEPTH24_STENCIL8_OES : GL_DEPTH_COMPONENT16, width, height);
        if (!packed) stencilBuffer_ = attachBuffer(GL_STENCIL_INDEX8, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depthBuffer_);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, packed ? depthBuffer_ : stencilBuffer_);
    }
    const bool complete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    // New textures hold whatever was in the memory.
    if (complete) {
        wipeColor({0, 0, 0, 0});
        wipeDepth(1);
        wipeStencil(0);
    }
    renderer.setTarget(before);
    return complete;
}

RenderTexture::~RenderTexture() {
    if (!Stage::exists()) return;
    for (const unsigned buffer : {depthBuffer_, stencilBuffer_})
        if (buffer) glDeleteRenderbuffers(1, &buffer);
    if (frameBuffer_) glDeleteFramebuffers(1, &frameBuffer_);
}

// --- Drawing into it

void RenderTexture::begin(const Wipe& wipe) {
    Renderer& renderer = Stage::get().renderer();
    // This outer group sorts as one command among its neighbours. Inside it everything has z 0,
    // and the stable sort keeps it in the order queued: target, wipes, drawing, restoring.
    renderer.beginGroup(getGlobalZ());
    renderer.call(0, this, [this, &renderer] {
        const Size size = texture_->getContentSize();
        const float depth = 2 * std::max(size.width, size.height);
        renderer.projection().push();
        renderer.projection().load(Mat4::orthographic(0, size.width, 0, size.height, -depth, depth));
        // outer_ is filled when the function runs and has room for one target, so this picture's
        // end must run before it begins again. The empty clip keeps clipping around the node out
        // of the picture.
        outer_ = renderer.setTarget({frameBuffer_, {{}, texture_->getContentSizeInPixels()}, {{}, size}, {}});
    });
    // One by one these are small enough to be kept without taking memory.
    if (wipe.color) renderer.call(0, nullptr, [color = *wipe.color] { wipeColor(color); });
    if (wipe.depth) renderer.call(0, nullptr, [depth = *wipe.depth] { wipeDepth(depth); });
    if (wipe.stencil) renderer.call(0, nullptr, [stencil = *wipe.stencil] { wipeStencil(stencil); });
    // What is drawn keeps between the two calls whatever its global z.
    renderer.beginGroup(0);
}

void RenderTexture::end() {
    Renderer& renderer = Stage::get().renderer();
    renderer.endGroup();
    renderer.call(0, this, [this, &renderer] {
        renderer.setTarget(outer_);
        renderer.projection().pop();
    });
    renderer.endGroup();
}

void RenderTexture::clear(const Color4F& color) {
    begin({color, std::nullopt, std::nullopt});
    end();
}

// An invisible node returns before visiting_ is touched; a nested visit finds it true and leaves
// it so for the outer one to reset.
void RenderTexture::visit(Renderer& renderer, const Mat4& parentTransform) {
    // A picture may hold the scene that shows it, but not itself in itself.
    if (!isVisible() || std::exchange(visiting_, true)) return;
    const Mat4 transform = parentTransform.placing(getNodeToParentTransform());
    draw(renderer, transform);
    if (sprite_->getParent() == this) sprite_->visit(renderer, transform);
    visiting_ = false;
}

void RenderTexture::draw(Renderer& renderer, const Mat4& transform) {
    if (!autoDraw_) return;
    begin(autoWipe_);
    sortChildren();
    // Children keep their world places: one at world (310, 10) falls outside a picture of 100 x
    // 100, wherever this node stands.
    for (size_t i = 0; i < getChildren().size(); ++i)
        if (getChildren()[i] != sprite_) getChildren()[i]->visit(renderer, transform);
    end();
}

// --- Reading it back

Image RenderTexture::newImage() const {
    Image image(texture_->getPixelsWide(), texture_->getPixelsHigh());
    int before = 0;
    // Asks GL itself for the binding, as this may run inside a queued function while another
    // target is set, and puts it back so that it still matches the Renderer's target.
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer_);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, image.width(), image.height(), GL_RGBA, GL_UNSIGNED_BYTE, image.pixels());
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<unsigned>(before));
    image.flipRows();
    image.unpremultiply();
    return image;
}

void RenderTexture::saveToFile(const std::string& name, bool withAlpha, Saved saved) {
    const std::string path = Files::get().writableFolder() + name;
    // The path is settled now, the writing waits for execution. Passing this as owner keeps the
    // node alive until then. Commands sorted after this global z are not yet in the saved picture.
    Stage::get().renderer().call(getGlobalZ(), this, [this, path, withAlpha, saved = std::move(saved)] {
        const bool done = newImage().save(path, withAlpha);
        if (saved) saved(*this, done ? path : std::string());
    });
}

} // namespace engine
