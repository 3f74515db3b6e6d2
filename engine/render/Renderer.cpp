#include "engine/render/Renderer.h"

#include "engine/render/Gl.h"
#include "engine/scene/Screen.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <cstddef>

namespace engine {

namespace {
// As many corners as 16-bit indices reach.
constexpr uint32_t batchLimit = 65536;

Renderer::Target windowTarget() {
    const Screen& screen = Stage::get().screen();
    return {0, screen.getViewport(), {{}, screen.getDesignSize()}};
}
} // namespace

Renderer::Renderer() = default;

Renderer::~Renderer() {
    if (vertexBuffer_) glDeleteBuffers(1, &vertexBuffer_);
    if (indexBuffer_) glDeleteBuffers(1, &indexBuffer_);
}

// --- Visiting

uint32_t Renderer::keep(const Material& material) {
    auto& kept = queue_.materials;
    if (kept.empty() || kept.back().material != material)
        kept.push_back({material, RefPtr<Texture>(material.texture), RefPtr<ProgramState>(material.state)});
    return static_cast<uint32_t>(kept.size() - 1);
}

Renderer::Command& Renderer::command(Command::Kind kind, float globalZ) {
    return queue_.groups[openGroups_.back()].emplace_back(Command{kind, globalZ, 0, 0, 0, 0, 0});
}

Renderer::Mesh Renderer::triangles(float globalZ, const Material& material, size_t vertices, size_t indices) {
    if (vertices == 0 || indices == 0 || vertices > batchLimit) return {};
    Command& mesh = command(Command::Kind::Mesh, globalZ);
    mesh.first = keep(material);
    mesh.firstVertex = static_cast<uint32_t>(queue_.vertices.size());
    mesh.vertexCount = static_cast<uint32_t>(vertices);
    mesh.firstIndex = static_cast<uint32_t>(queue_.indices.size());
    mesh.indexCount = static_cast<uint32_t>(indices);
    queue_.vertices.resize(queue_.vertices.size() + vertices);
    queue_.indices.resize(queue_.indices.size() + indices);
    return {std::span(queue_.vertices).last(vertices), std::span(queue_.indices).last(indices)};
}

std::span<Vertex> Renderer::quads(float globalZ, const Material& material, size_t count) {
    const size_t vertices = count * 4;
    const uint32_t kept = keep(material);
    const auto first = static_cast<uint32_t>(queue_.vertices.size());
    queue_.vertices.resize(queue_.vertices.size() + vertices);

    // Neighbours that look alike grow one command instead of making thousands.
    auto& group = queue_.groups[openGroups_.back()];
    Command* last = group.empty() ? nullptr : &group.back();
    const bool joins = last && last->kind == Command::Kind::Mesh && last->indexCount == 0 && last->first == kept &&
                       last->globalZ == globalZ && last->firstVertex + last->vertexCount == first &&
                       last->vertexCount + vertices <= batchLimit;
    if (joins) {
        last->vertexCount += static_cast<uint32_t>(vertices);
    } else {
        Command& mesh = command(Command::Kind::Mesh, globalZ);
        mesh.first = kept;
        mesh.firstVertex = first;
        mesh.vertexCount = static_cast<uint32_t>(vertices);
    }
    return std::span(queue_.vertices).last(vertices);
}

void Renderer::call(float globalZ, RefPtr<RefCounted> owner, std::function<void()> function) {
    command(Command::Kind::Call, globalZ).first = static_cast<uint32_t>(queue_.calls.size());
    queue_.calls.push_back({std::move(owner), std::move(function)});
}

void Renderer::beginGroup(float globalZ) {
    const size_t group = queue_.groupCount++;
    if (queue_.groups.size() < queue_.groupCount) queue_.groups.emplace_back();
    command(Command::Kind::Group, globalZ).first = static_cast<uint32_t>(group);
    openGroups_.push_back(group);
}

void Renderer::endGroup() {
    if (openGroups_.size() > 1) openGroups_.pop_back();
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
    steps.clear();
}

void Renderer::Queue::plan(size_t group) {
    auto& commands = groups[group];
    const auto byZ = [](const Command& a, const Command& b) { return a.globalZ < b.globalZ; };
    if (!std::is_sorted(commands.begin(), commands.end(), byZ)) std::stable_sort(commands.begin(), commands.end(), byZ);
    for (size_t i = 0; i < commands.size(); ++i) {
        const Command& command = commands[i];
        if (command.kind == Command::Kind::Mesh) planMesh(command);
        else if (command.kind == Command::Kind::Call) steps.push_back({nullptr, &calls[command.first], 0, 0, 0, 0});
        else plan(command.first);
    }
}

void Renderer::Queue::planMesh(const Command& command) {
    const KeptMaterial& material = materials[command.first];
    const uint32_t end = command.firstVertex + command.vertexCount;
    Step* step = steps.empty() ? nullptr : &steps.back();
    const bool joins = step && step->material && step->material->material == material.material &&
                       command.firstVertex >= step->baseVertex && end - step->baseVertex <= batchLimit;
    if (!joins) {
        steps.push_back({&material, nullptr, command.firstVertex, 0, static_cast<uint32_t>(drawnIndices.size()), 0});
        step = &steps.back();
    }

    const uint32_t shift = command.firstVertex - step->baseVertex;
    if (command.indexCount > 0) {
        for (uint32_t i = 0; i < command.indexCount; ++i)
            drawnIndices.push_back(static_cast<uint16_t>(indices[command.firstIndex + i] + shift));
    } else {
        const size_t begin = drawnIndices.size();
        drawnIndices.resize(begin + command.vertexCount / 4 * 6);
        uint16_t* index = &drawnIndices[begin];
        for (uint32_t corner = shift; corner < shift + command.vertexCount; corner += 4) {
            const auto c = static_cast<uint16_t>(corner);
            *index++ = c;
            *index++ = static_cast<uint16_t>(c + 1);
            *index++ = static_cast<uint16_t>(c + 2);
            *index++ = static_cast<uint16_t>(c + 3);
            *index++ = static_cast<uint16_t>(c + 2);
            *index++ = static_cast<uint16_t>(c + 1);
        }
    }
    step->vertexCount += command.vertexCount;
    step->indexCount = static_cast<uint32_t>(drawnIndices.size()) - step->firstIndex;
}

// --- Drawing

void Renderer::execute() {
    // Functions called below may queue and execute more.
    Queue queue = std::exchange(queue_, {});
    const auto groups = std::exchange(openGroups_, {0});
    queue.plan(0);

    if (!queue.drawnIndices.empty()) {
        if (!vertexBuffer_) glGenBuffers(1, &vertexBuffer_);
        if (!indexBuffer_) glGenBuffers(1, &indexBuffer_);
        bindBuffers();
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(queue.vertices.size() * sizeof(Vertex)), queue.vertices.data(), GL_STREAM_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(queue.drawnIndices.size() * sizeof(uint16_t)), queue.drawnIndices.data(), GL_STREAM_DRAW);
    }

    bool buffersBound = !queue.drawnIndices.empty();
    for (const Step& step : queue.steps) {
        if (step.call) {
            if (buffersBound) {
                glBindBuffer(GL_ARRAY_BUFFER, 0);
                glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
                buffersBound = false;
            }
            step.call->function();
            forgetState();
            continue;
        }
        if (!buffersBound) {
            bindBuffers();
            buffersBound = true;
        }
        draw(step);
    }
    queue.clear();
    openGroups_ = groups;
    if (queue_.groups[0].empty() && queue_.groupCount == 1) queue_ = std::move(queue);
}

void Renderer::bindBuffers() {
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer_);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_);
}

void Renderer::draw(const Step& step) {
    const Material& material = step.material->material;
    const ProgramState* state = material.state;
    if (!state) state = ProgramCache::get().builtInState(material.texture ? BuiltInProgram::Textured : BuiltInProgram::Plain);
    if (!state || !state->getProgram().isSound()) return;

    state->apply(projection_.top());
    bindTexture(material.texture);
    setBlendFunc(material.blend);

    const auto offset = [&](size_t member) {
        return reinterpret_cast<const void*>(step.baseVertex * sizeof(Vertex) + member);
    };
    for (unsigned attribute = 0; attribute < 3; ++attribute) glEnableVertexAttribArray(attribute);
    glVertexAttribPointer(Program::Position, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), offset(offsetof(Vertex, position)));
    glVertexAttribPointer(Program::ColorAttribute, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), offset(offsetof(Vertex, color)));
    glVertexAttribPointer(Program::TexCoord, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), offset(offsetof(Vertex, texCoord)));
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(step.indexCount), GL_UNSIGNED_SHORT,
                   reinterpret_cast<const void*>(step.firstIndex * sizeof(uint16_t)));
    count(1, step.vertexCount);
}

void Renderer::setBlendFunc(const BlendFunc& blend) {
    if (blendKnown_ && blend_ == blend) return;
    blend_ = blend;
    blendKnown_ = true;
    glEnable(GL_BLEND);
    glBlendFunc(blend.source, blend.destination);
}

void Renderer::bindTexture(const Texture* texture, unsigned unit) {
    if (unit < std::size(bound_)) {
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
    const Target before = std::exchange(target_, target);
    if (before.frameBuffer != target.frameBuffer) glBindFramebuffer(GL_FRAMEBUFFER, target.frameBuffer);
    setDefaultViewport();
    return before;
}

void Renderer::setDefaultViewport() {
    const Rect& v = target_.viewport;
    glViewport(static_cast<GLint>(v.minX()), static_cast<GLint>(v.minY()), static_cast<GLsizei>(v.size.width), static_cast<GLsizei>(v.size.height));
}

Rect Renderer::toPixels(const Rect& world) const {
    const Rect &area = target_.area, &viewport = target_.viewport;
    const float x = viewport.size.width / area.size.width, y = viewport.size.height / area.size.height;
    return {viewport.minX() + (world.minX() - area.minX()) * x, viewport.minY() + (world.minY() - area.minY()) * y,
            world.size.width * x, world.size.height * y};
}

void Renderer::beginFrame(const Color4& clearColor) {
    counters_ = {};
    forgetState();
    const Screen& screen = Stage::get().screen();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    target_ = windowTarget();

    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_STENCIL_TEST);
    glStencilMask(~0u);
    // Bars beside the design area stay black.
    const Size& frame = screen.getFrameSize();
    glViewport(0, 0, static_cast<GLsizei>(frame.width), static_cast<GLsizei>(frame.height));
    const Color4F c = clearColor;
    glClearColor(c.r, c.g, c.b, c.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    setDefaultViewport();

    const Size& design = screen.getDesignSize();
    // Deep enough for panels that tip over.
    const float depth = 2 * std::max(design.width, design.height);
    projection_.load(Mat4::orthographic(0, design.width, 0, design.height, -depth, depth));
    modelView_.load({});
}

void Renderer::endFrame() { lastFrame_ = counters_; }

} // namespace engine
