/*
 * Collects meshes and functions in a queue while nodes are visited; execute() then sorts them by
 * global z, merges neighbours of equal material and sends them to GL. Commands live in nested
 * groups, and each group sorts as one command of its parent, which holds clips and render targets
 * around their contents. Queued functions run between the draw calls, so clips and targets change
 * at execution, not during the visit. GL state is remembered to save calls and must be forgotten
 * when other code may have changed it.
 */
#include "engine/render/Renderer.h"

#include "engine/render/Gl.h"
#include "engine/scene/Screen.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <cmath>
#include <cstddef>

namespace engine {

namespace {

// As many corners as 16-bit indices reach.
constexpr uint32_t batchLimit = 65536;
// As many vertex attributes as every device has.
constexpr unsigned attributesCleared = 8;

Renderer::Target windowTarget() {
    const Screen& screen = Stage::get().screen();
    return {0, screen.getViewport(), {{}, screen.getDesignSize()}, {}};
}

// A vector that never writes twice: its elements are the caller's to fill.
template <class T> class Room {
public:
    // Returns elements that may still hold old values, at an address good only until the next
    // add(). count must not be 0. Growth at least doubles: with 90 of 100 elements used, 20 more
    // give a store of 200.
    T* add(size_t count) {
        const size_t first = size_;
        size_ += count;
        if (size_ > store_.size()) store_.resize(std::max(size_, store_.size() * 2));
        return &store_[first];
    }
    void clear() { size_ = 0; }
    size_t size() const { return size_; }
    const T* data() const { return store_.data(); }
    const T& operator[](size_t i) const { return store_[i]; }

private:
    std::vector<T> store_;
    size_t size_ = 0;
};

// Points at its data by number, not by address, since the vectors move while the queue grows.
struct Command {
    enum class Kind : uint8_t { Quads, Triangles, Call, Group } kind;
    float globalZ;
    uint32_t first;                    // its material, or the place of the call or group
    uint32_t firstVertex, vertexCount;
    uint32_t firstIndex, indexCount;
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

} // namespace

// One draw call or one function.
struct Renderer::Step {
    // Just one of these two is set, and run() chooses by material. They point into the queue, so
    // nothing may be added to it once it is planned.
    const Material* material;
    const Call* call;
    uint32_t baseVertex, vertexCount, firstIndex, indexCount;
};

// All that was queued since the last execution.
struct Renderer::Queue {
    Room<Vertex> vertices;
    // The first as callers wrote them, counted from their own mesh; the second in drawing order,
    // counted from the step's base vertex.
    Room<uint16_t> indices, drawnIndices;
    std::vector<KeptMaterial> materials;
    std::vector<Call> calls;
    std::vector<std::vector<Command>> groups{1};
    size_t groupCount = 1;
    std::vector<size_t> openGroups{0};
    std::vector<Step> steps;

    std::vector<Command>& group() { return groups[openGroups.back()]; }
    uint32_t keep(const Material& material);
    void plan(size_t group);
    void planMesh(const Command& command);
    void clear();
};

Renderer::Renderer() : queue_(std::make_unique<Queue>()) {}

Renderer::~Renderer() {
    if (vertexBuffer_) glDeleteBuffers(1, &vertexBuffer_);
    if (indexBuffer_) glDeleteBuffers(1, &indexBuffer_);
}

// --- Visiting

uint32_t Renderer::Queue::keep(const Material& material) {
    if (materials.empty() || materials.back().material != material)
        materials.push_back({material, RefPtr<Texture>(material.texture), RefPtr<ProgramState>(material.state)});
    return static_cast<uint32_t>(materials.size() - 1);
}

Renderer::Mesh Renderer::triangles(float globalZ, const Material& material, size_t vertices, size_t indices) {
    // Indices count from 0 within the mesh and have 16 bits, so 65536 corners, numbers 0 to 65535,
    // are the most. A refused mesh gives empty spans.
    if (vertices == 0 || indices == 0 || vertices > batchLimit) return {};
    Queue& queue = *queue_;
    queue.group().push_back({Command::Kind::Triangles, globalZ, queue.keep(material),
                             static_cast<uint32_t>(queue.vertices.size()), static_cast<uint32_t>(vertices),
                             static_cast<uint32_t>(queue.indices.size()), static_cast<uint32_t>(indices)});
    // The spans must be filled before another mesh is queued, which may move both stores.
    return {{queue.vertices.add(vertices), vertices}, {queue.indices.add(indices), indices}};
}

std::span<Vertex> Renderer::quads(float globalZ, const Material& material, size_t count) {
    Queue& queue = *queue_;
    const size_t vertices = count * 4;
    if (vertices == 0 || vertices > batchLimit) return {};
    const uint32_t kept = queue.keep(material);
    const auto first = static_cast<uint32_t>(queue.vertices.size());

    // Neighbours that look alike grow one command instead of making thousands.
    auto& group = queue.group();
    Command* last = group.empty() ? nullptr : &group.back();
    // Grows only if the new corners follow directly on the old: a mesh queued in another group may
    // have taken the place between. The limit is kept here because planMesh() can't split a
    // command.
    const bool joins = last && last->kind == Command::Kind::Quads && last->first == kept && last->globalZ == globalZ &&
                       last->firstVertex + last->vertexCount == first && last->vertexCount + vertices <= batchLimit;
    if (joins) last->vertexCount += static_cast<uint32_t>(vertices);
    else group.push_back({Command::Kind::Quads, globalZ, kept, first, static_cast<uint32_t>(vertices), 0, 0});
    return {queue.vertices.add(vertices), vertices};
}

void Renderer::call(float globalZ, RefPtr<RefCounted> owner, std::function<void()> function) {
    queue_->group().push_back({Command::Kind::Call, globalZ, static_cast<uint32_t>(queue_->calls.size()), 0, 0, 0, 0});
    queue_->calls.push_back({std::move(owner), std::move(function)});
}

void Renderer::beginGroup(float globalZ) {
    Queue& queue = *queue_;
    const size_t group = queue.groupCount++;
    // Goes into the parent, so it must come before the new group is opened. In a fresh queue the
    // first group gets number 1, one nested in it 2.
    queue.group().push_back({Command::Kind::Group, globalZ, static_cast<uint32_t>(group), 0, 0, 0, 0});
    if (queue.groups.size() < queue.groupCount) queue.groups.emplace_back();
    queue.openGroups.push_back(group);
}

void Renderer::endGroup() {
    if (queue_->openGroups.size() > 1) queue_->openGroups.pop_back();
}

// --- Clipping. Each phase is a group of its own, so that no global z among the nodes can carry one out of it.
// The functions hold so little that keeping them takes no memory.

void Renderer::beginClip(float globalZ, const Rect& world) {
    beginGroup(globalZ);
    call(0, nullptr, [world] {
        Renderer& renderer = Stage::get().renderer();
        Clip& clip = renderer.target_.clip;
        renderer.outerClips_.push_back(clip);
        // Converted at execution, when it is known which target and viewport apply.
        const Rect pixels = renderer.toPixels(world);
        clip.scissor = clip.scissor ? clip.scissor->intersection(pixels) : pixels;
        renderer.applyClip();
    });
    beginGroup(0);
}

void Renderer::endClip() {
    endGroup();
    call(0, nullptr, [this] {
        target_.clip = outerClips_.back();
        outerClips_.pop_back();
        applyClip();
    });
    endGroup();
}

// The order is beginClipShape(), the shape, beginClipped(), the nodes, endClipShape(). Shape and
// nodes get an inner group each, with the stencil changes around them in the outer one, all at z
// 0.
void Renderer::beginClipShape(float globalZ, bool inverted) {
    beginGroup(globalZ);
    call(0, nullptr, [this, inverted] { markShape(inverted); });
    beginGroup(0);
}

void Renderer::beginClipped() {
    endGroup();
    call(0, nullptr, [this] { cutToShape(); });
    beginGroup(0);
}

void Renderer::endClipShape() {
    endGroup();
    call(0, nullptr, [this] { forgetShape(); });
    endGroup();
}

// The stencil buffer counts, for every pixel, the shapes around it that let it through. Only pixels that all outer
// shapes let through are counted on, and each once however often the shape covers it.
void Renderer::markShape(bool inverted) {
    Clip& clip = target_.clip;
    outerClips_.push_back(clip);
    if (clip.use != Clip::Use::Cut) {
        // A shape inside a shape: the outer one counts as if uncut.
        clip.use = Clip::Use::Ignore;
    } else {
        // With one shape around, pixels let through count 1. A shape drawn now raises those it
        // covers to 2. Inverted, all of them are first raised to 2 and the shape lowers what it
        // covers back to 1. Either way 2 then means let through by both.
        clip.use = inverted ? Clip::Use::MarkOutside : Clip::Use::MarkInside;
        if (inverted) setStencil(clip.shapes, clip.shapes + 1);
    }
    applyClip();
}

void Renderer::cutToShape() {
    Clip& clip = target_.clip;
    // Inside the drawing of another shape this brings back what that one was doing, so the nodes
    // here mark it uncut. Otherwise use is Cut, and the nodes draw only where the raised count
    // stands.
    clip.use = outerClips_.back().use;
    if (clip.use == Clip::Use::Cut) ++clip.shapes;
    applyClip();
}

void Renderer::forgetShape() {
    Clip& clip = target_.clip;
    // Lowers 2 to 1, say, so that a following shape finds its pixels at the outer count again. The
    // restore below would lose the number.
    if (clip.use == Clip::Use::Cut) setStencil(clip.shapes, clip.shapes - 1);
    clip = outerClips_.back();
    outerClips_.pop_back();
    applyClip();
}

void Renderer::applyClip() const {
    const Clip& clip = target_.clip;
    if (clip.scissor) {
        // GL would refuse what is too large, and go on with the clip before.
        const auto round = [](float edge) { return static_cast<GLint>(std::lround(std::clamp(edge, -1e6f, 1e6f))); };
        // Rounds edges, not sizes, so that neighbours meet: 10.4 to 20.6 gives 10 to 21, and a
        // clip from 20.6 on starts at 21.
        const GLint left = round(clip.scissor->minX()), bottom = round(clip.scissor->minY());
        glEnable(GL_SCISSOR_TEST);
        glScissor(left, bottom, round(clip.scissor->maxX()) - left, round(clip.scissor->maxY()) - bottom);
    } else {
        glDisable(GL_SCISSOR_TEST);
    }

    const GLboolean visible = clip.use == Clip::Use::Cut;
    glColorMask(visible, visible, visible, visible);
    if (visible && clip.shapes == 0) return glDisable(GL_STENCIL_TEST);
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_EQUAL, clip.use == Clip::Use::MarkOutside ? clip.shapes + 1 : clip.shapes, ~0u);
    glStencilOp(GL_KEEP, GL_KEEP, clip.use == Clip::Use::MarkInside ? GL_INCR : clip.use == Clip::Use::MarkOutside ? GL_DECR : GL_KEEP);
}

// Gives all pixels that count one number another.
void Renderer::setStencil(int from, int to) {
    if (from == 0 || to == 0) {
        // Nothing lies around, so all pixels may change.
        glClearStencil(to);
        glClear(GL_STENCIL_BUFFER_BIT);
        return glClearStencil(0);
    }
    glEnable(GL_STENCIL_TEST);
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    glStencilFunc(GL_EQUAL, from, ~0u);
    // Moves by one step, so from and to must be neighbours.
    glStencilOp(GL_KEEP, GL_KEEP, from < to ? GL_INCR : GL_DECR);

    // Without a projection these four corners cover the whole target, and the stencil test picks
    // the pixels that change.
    constexpr float corners[] = {-1, -1, 1, -1, -1, 1, 1, 1};
    ProgramCache::get().builtInState(BuiltInProgram::Plain)->apply({});
    glEnableVertexAttribArray(Program::Position);
    glVertexAttribPointer(Program::Position, 2, GL_FLOAT, GL_FALSE, 0, corners);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    glDisableVertexAttribArray(Program::Position);
}

// --- Planning

void Renderer::Queue::clear() {
    vertices.clear();
    indices.clear();
    drawnIndices.clear();
    materials.clear();
    calls.clear();
    for (size_t i = 0; i < groupCount; ++i) groups[i].clear();
    groupCount = 1;
    openGroups.resize(1);
    steps.clear();
}

void Renderer::Queue::plan(size_t group) {
    auto& commands = groups[group];
    const auto byZ = [](const Command& a, const Command& b) { return a.globalZ < b.globalZ; };
    // Stable, so equal z keeps the order of the visit. With z 0, a group of z 1 and z 2, what is
    // in the group comes second even if it has z -5.
    if (!std::is_sorted(commands.begin(), commands.end(), byZ)) std::stable_sort(commands.begin(), commands.end(), byZ);
    for (const Command& command : commands) {
        if (command.kind == Command::Kind::Group) plan(command.first);
        else if (command.kind == Command::Kind::Call) steps.push_back({nullptr, &calls[command.first], 0, 0, 0, 0});
        else planMesh(command);
    }
}

void Renderer::Queue::planMesh(const Command& command) {
    const Material& material = materials[command.first].material;
    const uint32_t end = command.firstVertex + command.vertexCount;
    Step* step = steps.empty() ? nullptr : &steps.back();
    // The last step also has to start no later than this command, since shift can't be negative,
    // and its indices must stay within 16 bits. Corners of other steps may lie between; they are
    // just not indexed.
    const bool joins = step && step->material && *step->material == material &&
                       command.firstVertex >= step->baseVertex && end - step->baseVertex <= batchLimit;
    if (!joins) {
        steps.push_back({&material, nullptr, command.firstVertex, 0, static_cast<uint32_t>(drawnIndices.size()), 0});
        step = &steps.back();
    }

    // A step based at corner 100 and a mesh starting at 104 give a shift of 4, so the mesh's index
    // 0 becomes 4. A quad there becomes 4, 5, 6 and 7, 6, 5.
    const uint32_t shift = command.firstVertex - step->baseVertex;
    if (command.kind == Command::Kind::Triangles) {
        const uint16_t* from = &indices[command.firstIndex];
        uint16_t* to = drawnIndices.add(command.indexCount);
        for (uint32_t i = 0; i < command.indexCount; ++i) to[i] = static_cast<uint16_t>(from[i] + shift);
    } else {
        uint16_t* index = drawnIndices.add(command.vertexCount / 4 * 6);
        for (uint32_t corner = shift; corner < shift + command.vertexCount; corner += 4)
            for (const uint32_t of : {0, 1, 2, 3, 2, 1}) *index++ = static_cast<uint16_t>(corner + of);
    }
    step->vertexCount += command.vertexCount;
    step->indexCount = static_cast<uint32_t>(drawnIndices.size()) - step->firstIndex;
}

// --- Drawing

void Renderer::discard() { queue_->clear(); }

void Renderer::execute() {
    // Functions called below may queue and execute more.
    if (spareQueues_.empty()) spareQueues_.push_back(std::make_unique<Queue>());
    // Another queue takes the place first, so that functions can queue without touching the steps
    // being run. What they queue and don't execute waits for the next execute().
    std::unique_ptr<Queue> queue = std::exchange(queue_, std::move(spareQueues_.back()));
    spareQueues_.pop_back();

    queue->plan(0);
    for (const Step& step : queue->steps) {
        // Uploads only when a mesh is due, and again after a function that executed a queue of its
        // own, since that may have replaced the contents and set uploaded_ to null.
        if (step.material && uploaded_ != queue.get()) upload(*queue);
        run(step);
    }
    useBuffers(false);
    uploaded_ = nullptr;

    queue->clear();
    spareQueues_.push_back(std::move(queue));
}

void Renderer::upload(const Queue& queue) {
    uploaded_ = &queue;
    if (!vertexBuffer_) glGenBuffers(1, &vertexBuffer_);
    if (!indexBuffer_) glGenBuffers(1, &indexBuffer_);
    useBuffers(true);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(queue.vertices.size() * sizeof(Vertex)), queue.vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(queue.drawnIndices.size() * sizeof(uint16_t)), queue.drawnIndices.data(), GL_STREAM_DRAW);
}

void Renderer::run(const Step& step) {
    // Functions start with no buffer bound, so they can pass arrays from memory, as setStencil()
    // does.
    useBuffers(step.material);
    if (step.material) return draw(step);
    step.call->function();
    forgetState();
    glDisable(GL_DEPTH_TEST);
    // Arrays in memory may be gone by the next call.
    for (unsigned attribute = 0; attribute < attributesCleared; ++attribute) glDisableVertexAttribArray(attribute);
}

void Renderer::useBuffers(bool use) {
    if (buffersInUse_ == use) return;
    buffersInUse_ = use;
    glBindBuffer(GL_ARRAY_BUFFER, use ? vertexBuffer_ : 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, use ? indexBuffer_ : 0);
    for (const unsigned attribute : {Program::Position, Program::ColorAttribute, Program::TexCoord}) {
        if (use) glEnableVertexAttribArray(attribute);
        else glDisableVertexAttribArray(attribute);
    }
}

void Renderer::draw(const Step& step) {
    const Material& material = *step.material;
    const ProgramState* state = material.state;
    if (!state) state = ProgramCache::get().builtInState(material.texture ? BuiltInProgram::Textured : BuiltInProgram::Plain);
    if (!state) return;
    state->apply(projection_.top());
    bindTexture(material.texture);
    setBlendFunc(material.blend);

    // Shifts the arrays by the step's base, so that index 0 reads corner baseVertex and 16 bits
    // suffice however large the buffer is.
    const auto offset = [&](size_t member) {
        return reinterpret_cast<const void*>(step.baseVertex * sizeof(Vertex) + member);
    };
    glVertexAttribPointer(Program::Position, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), offset(offsetof(Vertex, position)));
    glVertexAttribPointer(Program::ColorAttribute, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), offset(offsetof(Vertex, color)));
    glVertexAttribPointer(Program::TexCoord, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), offset(offsetof(Vertex, texCoord)));
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(step.indexCount), GL_UNSIGNED_SHORT,
                   reinterpret_cast<const void*>(step.firstIndex * sizeof(uint16_t)));
    count(1, step.vertexCount);
}

// Alpha gets factors of its own in two of the cases. With a destination factor of one minus source
// alpha, 0.5 laid over 1 gives 0.5 * 1 + 1 * 0.5 = 1; with source alpha as its source factor it
// would be 0.75.
void Renderer::setBlendFunc(const BlendFunc& blend) {
    if (blendKnown_ && blend_ == blend) return;
    blend_ = blend;
    blendKnown_ = true;
    glEnable(GL_BLEND);
    // In pictures of nodes, what lies over something opaque leaves it opaque.
    if (blend == BlendFunc::straight()) glBlendFuncSeparate(blend.source, blend.destination, GL_ONE, blend.destination);
    // Light covers nothing: what such a picture is laid over shines through.
    else if (blend.destination == GL_ONE) glBlendFuncSeparate(blend.source, GL_ONE, GL_ZERO, GL_ONE);
    else glBlendFunc(blend.source, blend.destination);
}

void Renderer::bindTexture(const Texture* texture, unsigned unit) {
    if (unit < std::size(bound_)) {
        // Null in bound_ can mean unknown as well as none, so a null texture is bound every time.
        if (texture && bound_[unit] == texture) return;
        bound_[unit] = texture;
    }
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, texture ? texture->getName() : 0);
    if (unit != 0) glActiveTexture(GL_TEXTURE0); // whoever changes a texture expects its own unit
}

void Renderer::forgetState() {
    blendKnown_ = false;
    std::fill(std::begin(bound_), std::end(bound_), nullptr);
}

void Renderer::count(unsigned drawCalls, unsigned vertices) {
    counters_.drawCalls += drawCalls;
    counters_.vertices += vertices;
}

// --- Targets

Renderer::Target Renderer::setTarget(const Target& target) {
    // The clip is part of the target, so setting the former one later brings back framebuffer,
    // viewport and clip together.
    const Target before = std::exchange(target_, target);
    glBindFramebuffer(GL_FRAMEBUFFER, target.frameBuffer);
    setDefaultViewport();
    applyClip();
    return before;
}

void Renderer::setDefaultViewport() {
    const Rect& v = target_.viewport;
    glViewport(static_cast<GLint>(v.minX()), static_cast<GLint>(v.minY()), static_cast<GLsizei>(v.size.width), static_cast<GLsizei>(v.size.height));
}

Rect Renderer::toPixels(const Rect& world) const {
    const Rect &area = target_.area, &viewport = target_.viewport;
    // An area of 480 x 320 from the origin, shown in a viewport of 960 x 640 at (0, 40), gives a
    // scale of 2: world (100, 50) becomes pixel (200, 140).
    const float x = viewport.size.width / area.size.width, y = viewport.size.height / area.size.height;
    return {viewport.minX() + (world.minX() - area.minX()) * x, viewport.minY() + (world.minY() - area.minY()) * y,
            world.size.width * x, world.size.height * y};
}

void Renderer::beginFrame(const Color4& clearColor) {
    counters_ = {};
    forgetState();
    // The window's target has an empty clip, which matters for the clear below: GL limits clearing
    // by scissor and masks, though not by the viewport.
    setTarget(windowTarget());
    outerClips_.clear();
    glDisable(GL_DEPTH_TEST);
    glStencilMask(~0u);

    // The bars beside the design area are cleared too.
    const Color4F c = clearColor;
    glClearColor(c.r, c.g, c.b, c.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);

    const Size& design = Stage::get().screen().getDesignSize();
    // Deep enough for panels that tip over.
    const float depth = 2 * std::max(design.width, design.height);
    projection_.load(Mat4::orthographic(0, design.width, 0, design.height, -depth, depth));
    modelView_.load({});
}

void Renderer::endFrame() {
    lastFrame_ = counters_;
    glFlush(); // where no window shows the frames, the driver would gather them all
}

} // namespace engine
