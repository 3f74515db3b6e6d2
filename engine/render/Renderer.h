#pragma once

#include "engine/core/Color.h"
#include "engine/core/Geometry.h"
#include "engine/core/RefCounted.h"
#include "engine/render/Program.h"
#include "engine/render/Texture.h"
#include "engine/scene/Protocols.h"

#include <cstdint>
#include <functional>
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
    ProgramState* state = nullptr; // null: the built-in textured program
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

    // Runs a function in its turn. It finds no buffer bound and may leave any GL state behind,
    // but changes blending through setBlendFunc. The owner is kept alive until then.
    void call(float globalZ, RefPtr<RefCounted> owner, std::function<void()> function);

    void beginGroup(float globalZ);
    void endGroup();

    MatrixStack& modelView() { return modelView_; }
    MatrixStack& projection() { return projection_; }

    // --- While drawing
    void execute();
    void setBlendFunc(const BlendFunc& blend);
    void bindTexture(const Texture* texture, unsigned unit = 0);
    // Nothing that was set before counts any more.
    void forgetState();

    // The letterboxed design area of the window, or the whole of the render target in use.
    void setDefaultViewport();
    // The window's pixels that a rectangle of the design area covers, for scissors, wherever drawing goes now.
    Rect toPixels(const Rect& world) const;
    // Switches where drawing goes: a frame buffer of a size in points and pixels, bottom up. Returns the old one.
    struct Target {
        unsigned frameBuffer = 0;
        Rect viewport;     // in pixels
        Rect area;         // the part of the world that the viewport shows
        bool operator==(const Target&) const = default;
    };
    Target setTarget(const Target& target);
    const Target& target() const { return target_; }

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
    struct Command {
        enum class Kind : uint8_t { Mesh, Call, Group } kind;
        float globalZ;
        uint32_t first;                    // Mesh: its material; else the place of the call or group
        uint32_t firstVertex, vertexCount;
        uint32_t firstIndex, indexCount;   // none: quads
    };
    struct KeptMaterial {
        Material material;
        RefPtr<Texture> texture;
        RefPtr<ProgramState> state;
    };
    struct Call {
        RefPtr<RefCounted> owner;
        std::function<void()> function;
    };
    // One draw call or one function.
    struct Step {
        const KeptMaterial* material;
        const Call* call;
        uint32_t baseVertex, vertexCount, firstIndex, indexCount;
    };
    // All that was queued since the last execution. Its room is used again and again.
    struct Queue {
        std::vector<Vertex> vertices;
        std::vector<uint16_t> indices, drawnIndices;
        std::vector<KeptMaterial> materials;
        std::vector<Call> calls;
        std::vector<std::vector<Command>> groups{1};
        size_t groupCount = 1;
        std::vector<Step> steps;

        void plan(size_t group);
        void planMesh(const Command& command);
        void clear();
    };

    Command& command(Command::Kind kind, float globalZ);
    uint32_t keep(const Material& material);
    void draw(const Step& step);
    void bindBuffers();

    Queue queue_;
    std::vector<size_t> openGroups_{0};

    MatrixStack modelView_, projection_;
    Target target_;
    Counters counters_, lastFrame_;

    unsigned vertexBuffer_ = 0, indexBuffer_ = 0;
    BlendFunc blend_;
    const Texture* bound_[4] = {};
    bool blendKnown_ = false;
};

} // namespace engine
