#pragma once

#include "engine/core/Color.h"
#include "engine/core/Geometry.h"
#include "engine/core/RefCounted.h"
#include "engine/render/Program.h"
#include "engine/render/Texture.h"
#include "engine/scene/Protocols.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace engine {

// A corner, placed in the world. Its colour is multiplied by its alpha where the texture's is.
struct Vertex {
    Vec3 position;
    Color4 color;
    Vec2 texCoord;
};

// What neighbours must share to be drawn in one call.
struct Material {
    Texture* texture = nullptr;
    ProgramState* state = nullptr; // null: the built-in textured program, or the plain one without a texture
    BlendFunc blend;
    bool operator==(const Material&) const = default;
};

class MatrixStack {
public:
    const Mat4& top() const { return stack_.back(); }
    void load(const Mat4& matrix) { stack_.back() = matrix; }
    void multiply(const Mat4& matrix) { stack_.back() *= matrix; }
    void push() { stack_.push_back(Mat4(stack_.back())); }
    void pop() { if (stack_.size() > 1) stack_.pop_back(); }

private:
    std::vector<Mat4> stack_{1};
};

// Gathers what nodes want drawn while they are visited, then draws it: by global z, and where that is
// equal in the order of visiting. Groups are sorted by themselves.
class Renderer {
public:
    Renderer();
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    // --- While visiting
    struct Mesh {
        std::span<Vertex> vertices;
        std::span<uint16_t> indices; // from 0 for the mesh's first vertex
    };
    // Room for corners and triangles, to be filled at once: the next call may move it.
    Mesh triangles(float globalZ, const Material& material, size_t vertices, size_t indices);
    // Room for four corners a picture: bottom left, bottom right, top left, top right.
    std::span<Vertex> quads(float globalZ, const Material& material, size_t count = 1);

    // Runs a function in its turn. It finds no buffer bound and no vertex attribute enabled, and may leave any
    // of these and textures, programs and blending changed. The owner is kept alive until then.
    void call(float globalZ, RefPtr<RefCounted> owner, std::function<void()> function);

    void beginGroup(float globalZ);
    void endGroup();

    // Cuts what is queued until endClip off at an upright rectangle of the world, and at those around it.
    void beginClip(float globalZ, const Rect& world);
    void endClip();
    // Cuts to a shape: what is queued first is the shape, what follows beginClipped is cut to what the shape
    // covers, transparent or not, or to what it leaves free.
    void beginClipShape(float globalZ, bool inverted = false);
    void beginClipped();
    void endClipShape();

    // Called in its turn, a function finds the matrices here as they were when it was drawn last; whoever draws
    // elsewhere changes the projection for what comes between two calls.
    MatrixStack& modelView() { return modelView_; }
    MatrixStack& projection() { return projection_; }

    // --- While drawing
    void execute();
    // Forgets what is queued.
    void discard();
    void setBlendFunc(const BlendFunc& blend);
    void bindTexture(const Texture* texture, unsigned unit = 0);
    // Nothing that was set before counts any more.
    void forgetState();

    // What cuts drawing off, as beginClip and beginClipShape leave it.
    struct Clip {
        std::optional<Rect> scissor; // in pixels
        int shapes = 0;              // how many lie around what is drawn; the stencil buffer counts them
        enum class Use : uint8_t { Cut, MarkInside, MarkOutside, Ignore } use = Use::Cut;
    };
    // Where drawing goes.
    struct Target {
        unsigned frameBuffer = 0;
        Rect viewport; // in pixels, from the bottom left
        Rect area;     // the part of the world that the viewport shows
        Clip clip;
    };
    // Answers the old one, for setting it back.
    Target setTarget(const Target& target);
    const Target& target() const { return target_; }
    // Back to the target's own: the letterboxed design area of the window, or the whole of a texture.
    void setDefaultViewport();
    // The target's pixels that an upright rectangle of the world covers.
    Rect toPixels(const Rect& world) const;

    // What has been drawn since the frame began; call-backs add their own.
    struct Counters {
        unsigned drawCalls = 0, vertices = 0;
    };
    void count(unsigned drawCalls, unsigned vertices);
    const Counters& lastFrame() const { return lastFrame_; }

    // Sets the window up for a new frame and clears it.
    void beginFrame(const Color4& clearColor = {0, 0, 0, 255});
    void endFrame();

private:
    struct Queue;
    struct Step;

    void upload(const Queue& queue);
    void run(const Step& step);
    void draw(const Step& step);
    void useBuffers(bool use);
    void applyClip() const;
    void setStencil(int from, int to);
    void markShape(bool inverted);
    void cutToShape();
    void forgetShape();

    std::unique_ptr<Queue> queue_;
    std::vector<std::unique_ptr<Queue>> spareQueues_; // their room is used again and again

    MatrixStack modelView_, projection_;
    Target target_;
    std::vector<Clip> outerClips_;
    Counters counters_, lastFrame_;

    unsigned vertexBuffer_ = 0, indexBuffer_ = 0;
    const Queue* uploaded_ = nullptr; // whose corners the buffers hold
    BlendFunc blend_;
    const Texture* bound_[4] = {};
    bool blendKnown_ = false, buffersInUse_ = false;
};

} // namespace engine
