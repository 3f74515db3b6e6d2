/*
 * Loads a skeleton from JSON or binary data and draws its slots as textured triangles. Every load
 * ends either in loadData, which makes a fresh Skeleton and calls initialize, or in fail, which
 * drops the skeleton and keeps the reason. A null skeleton_ therefore marks the empty node, and
 * update, onEnter and draw test for it. Drawing walks the slots in draw order, and drawSlot asks
 * the virtual slot methods for vertices, colour and shader before it fills a mesh.
 */
#include "engine/skeleton/SkeletonRenderer.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/render/Gl.h"

#include <limits>

namespace engine {
namespace {

// For colours multiplied by their alpha.
BlendFunc blendOf(SlotBlend blend, const BlendFunc& normal) {
    switch (blend) {
    case SlotBlend::Additive: return {GL_ONE, GL_ONE};
    // Gives source * target + target * (1 - alpha): a source of 0.25 with alpha 0.5 over 0.8 gives
    // 0.2 + 0.4 = 0.6.
    case SlotBlend::Multiply: return {GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA};
    case SlotBlend::Screen: return {GL_ONE, GL_ONE_MINUS_SRC_COLOR};
    case SlotBlend::Normal: break;
    }
    return normal;
}

Color4F operator*(const Color4F& a, const Color4F& b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

} // namespace

bool SkeletonRenderer::init() {
    if (!Node::init()) return false;
    setOpacityModifiesColor(true);
    return true;
}

// --- Loading

bool SkeletonRenderer::loadData(RefPtr<const SkeletonData> data) {
    if (!data) return fail("", "there is no skeleton data");
    error_.clear();
    // Replaces an earlier skeleton, so pointers from getSkeleton() end here. It has to stand
    // before initialize(), whose overrides may want to reach it.
    skeleton_ = std::make_unique<Skeleton>(std::move(data));
    initialize();
    return true;
}

bool SkeletonRenderer::loadJson(std::string_view path, RefPtr<SkeletonAtlas> atlas, float scale) {
    return take(path, readSkeletonJson(Files::get().readBytes(path), std::move(atlas), scale));
}

bool SkeletonRenderer::loadBinary(std::string_view path, RefPtr<SkeletonAtlas> atlas, float scale) {
    return take(path, readSkeletonBinary(Files::get().readBytes(path), std::move(atlas), scale));
}

bool SkeletonRenderer::loadJson(std::string_view path, std::string_view atlasPath, float scale) {
    auto atlas = loadAtlas(atlasPath);
    // loadAtlas has already recorded its failure, so the skeleton file isn't even read then.
    return atlas && loadJson(path, std::move(atlas), scale);
}

bool SkeletonRenderer::loadBinary(std::string_view path, std::string_view atlasPath, float scale) {
    auto atlas = loadAtlas(atlasPath);
    return atlas && loadBinary(path, std::move(atlas), scale);
}

RefPtr<SkeletonAtlas> SkeletonRenderer::loadAtlas(std::string_view path) {
    std::string error;
    auto atlas = SkeletonAtlas::load(path, error);
    if (!atlas) fail(path, error);
    return atlas;
}

bool SkeletonRenderer::take(std::string_view path, SkeletonFile file) {
    return file.skeleton ? loadData(std::move(file.skeleton)) : fail(path, file.error);
}

// Also drops a skeleton from an earlier load. The result is always false, so that callers can
// return it directly.
bool SkeletonRenderer::fail(std::string_view path, const std::string& reason) {
    skeleton_.reset();
    error_ = "Error reading skeleton data file. " + std::string(path) + ": " + reason;
    logError("[SkeletonRenderer] %s", error_.c_str());
    return false;
}

void SkeletonRenderer::update(float seconds) {
    if (skeleton_) skeleton_->time += seconds * timeScale_;
}

// Leaving may have ended all that the node had scheduled.
void SkeletonRenderer::onEnter() {
    if (skeleton_) scheduleUpdate();
    Node::onEnter();
}

// --- Drawing

bool SkeletonRenderer::isSlotVisible(const std::string& slotName) {
    const SkeletonSlot* slot = skeleton_ ? skeleton_->findSlot(slotName) : nullptr;
    // Looks at the slot's own alpha only; a node or skeleton that is faded out is caught in
    // drawSlot.
    return slot && std::abs(slot->getColor().a) >= std::numeric_limits<float>::epsilon();
}

// The slot must hold an attachment. drawSlot makes sure of that before it asks.
const AttachmentVertices* SkeletonRenderer::getSlotAttachmentVertices(const SkeletonSlot* slot) { return &slot->getAttachment()->vertices; }
void SkeletonRenderer::fillSlotColor4F(const SkeletonSlot* slot, Color4F& color) { color = slot->getColor(); }
ProgramState* SkeletonRenderer::getSlotGLProgramState(const SkeletonSlot* slot) { return getProgramState(); }

void SkeletonRenderer::draw(Renderer& renderer, const Mat4& transform) {
    if (!skeleton_) return;
    for (const uint16_t place : skeleton_->getDrawOrder()) {
        const SkeletonSlot& slot = skeleton_->getSlots()[place];
        if (isSlotVisible(slot.getName())) drawSlot(renderer, transform, slot);
    }
}

void SkeletonRenderer::drawSlot(Renderer& renderer, const Mat4& transform, const SkeletonSlot& slot) {
    const SkeletonAttachment* attachment = slot.getAttachment();
    if (!attachment || !attachment->isPicture()) return;
    const AttachmentVertices* shown = getSlotAttachmentVertices(&slot);
    const size_t count = attachment->vertices.vertices.size();
    // Positions are worked out for the attachment's own vertices, so a replacement must match them
    // one to one. With 4 vertices offered for a mesh of 10, the attachment's own are drawn.
    if (!shown || shown->vertices.size() != count) shown = &attachment->vertices;

    Color4F slotColor;
    fillSlotColor4F(&slot, slotColor);
    Color4 color(slotColor * skeleton_->color * Color4F(Color4(getDisplayedColor(), getDisplayedOpacity())));
    if (color.a == 0) return;
    if (isOpacityModifiesColor()) color = color.premultiplied();

    BlendFunc blend = blendOf(slot.getBlend(), blend_);
    ProgramState* const shader = getSlotGLProgramState(&slot);
    if (slot.getBlend() == SlotBlend::Additive && blend_ == BlendFunc::premultiplied() && !shader) {
        // Light that covers nothing adds up in ordinary blending too, and then stays in one batch with its neighbours.
        // But a shader of the content may ask for the alpha.
        blend = blend_;
        // This must come after the test for zero alpha and after the multiplication, which would
        // otherwise drop the slot or turn it black. With alpha 0 the blending becomes source +
        // target * (1 - 0), a plain sum.
        color.a = 0;
    }
    const auto mesh = renderer.triangles(getGlobalZ(), {shown->texture.get(), shader, blend}, count, shown->indices.size());
    if (mesh.vertices.empty()) return;
    // Writes the positions that the loop below reads and moves by the node's transform, so it has
    // to run first. They come from the attachment even where texture, texture coordinates and
    // indices come from a replacement.
    attachment->place(skeleton_->getWorldTransforms(), skeleton_->pose, mesh.vertices);
    for (size_t i = 0; i < count; ++i) {
        Vertex& vertex = mesh.vertices[i];
        vertex = {transform.apply(vertex.position), color, shown->vertices[i].texCoord};
    }
    // A replacement may have its own number of indices, as the mesh was requested with that
    // number, but they must refer to the same count vertices.
    std::copy(shown->indices.begin(), shown->indices.end(), mesh.indices.begin());
}

} // namespace engine
