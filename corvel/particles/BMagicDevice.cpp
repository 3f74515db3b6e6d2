/*
 * Turns the kit's batches into GL draw calls and holds the programs, arrays and texture unit
 * states that these need. BeginScene comes before any emitter draws and rebuilds what GL has lost;
 * RefreshMaterials must have learned a material before SetRenderMaterial can use its number. For
 * each emitter, BeginDrawEmitter clears the table of stages, and the state setters then fill it
 * batch by batch. Wrap modes belong to textures in GL, so they pass through both that table and
 * the atlas.
 */
#include "corvel/particles/BMagicDevice.h"

#include "corvel/particles/BMagicManager.h"
#include "engine/render/Gl.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Stage.h"

using engine::MagicRenderArray, engine::MagicRenderState;

namespace {

engine::Renderer& renderer() { return engine::Stage::get().renderer(); }

} // namespace

void BMagicDevice::Destroy() {
    for (const auto& atlas : manager_.getAtlases()) atlas->Destroy();
    // With this list empty, RefreshMaterials starts again at 0 and builds each technique anew.
    materials_.clear();
    techniques_.clear();
    vertexShaders_.clear();
    pixelShaders_.clear();
}

bool BMagicDevice::IsLost() const {
    // The first atlas stands for all. Without one nothing counts as lost, while a destroyed one
    // has the name 0, which GL never takes for a texture.
    const BMagicAtlas* atlas = manager_.getAtlas(0);
    return atlas && !glIsTexture(atlas->getName());
}

void BMagicDevice::BeginScene() {
    if (!IsLost()) return;
    // The old materials have to go first: restoreAtlas ends in RefreshMaterials, which adds only
    // what the list lacks. Without emitters restoreAtlas does nothing.
    Destroy();
    manager_.restoreAtlas();
}

MP_MATERIAL BMagicDevice::NewMaterial(const engine::MagicMaterial& description) {
    return {description, techniques_.Select(description, *this)};
}

const MP_VERTEX_SHADER& BMagicDevice::selectVertexShader(const engine::MagicMaterial& material) {
    return vertexShaders_[vertexShaders_.Select(material, *this)];
}

const MP_PIXEL_SHADER& BMagicDevice::selectPixelShader(const engine::MagicMaterial& material) {
    return pixelShaders_[pixelShaders_.Select(material, *this)];
}

void BMagicDevice::RefreshMaterials() {
    engine::MagicMaterial material;
    // Begins after those already held: with 3 in the list and 5 in the kit, it asks for 3 and 4.
    for (int i = static_cast<int>(materials_.size()); i < engine::Magic_GetMaterialCount(); ++i)
        if (engine::Magic_GetMaterial(i, material) == engine::Magic_Done) materials_.push_back(NewMaterial(material));
}

// --- An emitter's way

void BMagicDevice::RestoreAttributes() {
    if (saved_) saved_->restore();
    // Emptied, so that a second call restores nothing.
    saved_.reset();
}

void BMagicDevice::BeginDrawEmitter() {
    // Sets atlas and addresses back to -1, for not told. Otherwise SetRenderTexture would put the
    // last emitter's wrap modes on this one's textures.
    stages_.fill({});
    picture_ = renderer().target().area.size; // not always the window
}

int BMagicDevice::MapBuffers(const MagicRenderArray& vertices, const MagicRenderArray& indices, engine::MagicVertexFormat format) {
    format_ = format;
    // In bytes, widened before multiplying: 400 vertices of 24 bytes need 9600.
    const auto size = [](const MagicRenderArray& array) { return static_cast<size_t>(array.length) * array.elementSize; };
    // Vertices come first and indices second, by the numbers the kit gives its arrays. SetBuffers
    // and the emitter's render rely on the vertices being at 0.
    arrays_ = {{{0, vertices_.Map(size(vertices)), 0, vertices.elementSize}, {1, indices_.Map(size(indices)), 0, indices.elementSize}}};
    return vertices.length;
}

// Not every format has what these were used for before.
void BMagicDevice::SetVertexFormat() {
    glDisableVertexAttribArray(0);
    glDisableVertexAttribArray(1);
}

bool BMagicDevice::SetRenderMaterial(int material) const {
    // The caller leaves out the batch on false, so an unknown number never reaches the list.
    if (material < 0 || material >= static_cast<int>(materials_.size())) return false;
    const auto& [description, technique] = materials_[material];
    return techniques_[technique].use(picture_, description.stageCount);
}

void BMagicDevice::DrawVertices(int firstIndex, int indexCount, int vertexCount) const {
    const auto* indices = static_cast<const uint16_t*>(indices_.get());
    // Adding to a uint16_t pointer counts in indices, not bytes: a firstIndex of 6 lies 12 bytes
    // in.
    glDrawElements(GL_TRIANGLES, indexCount, GL_UNSIGNED_SHORT, indices + firstIndex);
    renderer().count(1, vertexCount);
}

void BMagicDevice::SetViewport(const engine::Rect& pixels) const {
    glViewport(static_cast<int>(pixels.minX()), static_cast<int>(pixels.minY()), static_cast<int>(pixels.size.width), static_cast<int>(pixels.size.height));
}

// --- States

void BMagicDevice::SetRenderState(const MagicRenderState& state) {
    // Checked here once for the setters below, which index stages_ without looking; 0 to 15 are
    // valid.
    if (state.stage < 0 || state.stage >= static_cast<int>(stages_.size())) return;
    switch (state.kind) {
    case engine::Magic_StateBlending: return SetRenderBlending(state.value);
    case engine::Magic_StateTexture: return SetRenderTexture(state.stage, state.value);
    case engine::Magic_StateAddressU: return SetRenderAddress(state.stage, 0, state.value);
    case engine::Magic_StateAddressV: return SetRenderAddress(state.stage, 1, state.value);
    case engine::Magic_StateDepthTest: return state.value ? glEnable(GL_DEPTH_TEST) : glDisable(GL_DEPTH_TEST);
    case engine::Magic_StateDepthWrite: return glDepthMask(state.value != 0);
    default: return;
    }
}

void BMagicDevice::SetRenderBlending(int value) const {
    // The value is the place in this table: 0 is straight alpha, 1 adds and 2 replaces what was
    // there. Other values leave the blending as it is.
    constexpr engine::BlendFunc functions[] = {engine::BlendFunc::straight(), engine::BlendFunc::additive(), {GL_ONE, GL_ZERO}};
    if (value >= 0 && value < static_cast<int>(std::size(functions))) renderer().setBlendFunc(functions[value]);
}

void BMagicDevice::SetRenderTexture(int stage, int atlas) {
    stages_[stage].atlas = atlas;
    glActiveTexture(GL_TEXTURE0 + stage);
    const BMagicAtlas* bound = manager_.getAtlas(atlas);
    glBindTexture(GL_TEXTURE_2D, bound ? bound->getName() : 0);
    // Modes that came before the texture have waited in the stage and can be applied now that it
    // is bound.
    for (const int direction : {0, 1}) applyAddress(stages_[stage], direction);
}

void BMagicDevice::SetRenderAddress(int stage, int direction, int value) {
    stages_[stage].addresses[direction] = value;
    const BMagicAtlas* atlas = manager_.getAtlas(stages_[stage].atlas);
    // Without an atlas yet, the mode stays in the stage until SetRenderTexture applies it.
    if (!atlas) return;
    // glTexParameteri changes the texture bound to the active unit, so both have to be right
    // before applyAddress.
    glActiveTexture(GL_TEXTURE0 + stage);
    glBindTexture(GL_TEXTURE_2D, atlas->getName());
    applyAddress(stages_[stage], direction);
}

// Textures keep it; they are told only what is new to them.
void BMagicDevice::applyAddress(const Stage& stage, int direction) const {
    // The address is the place in this table, and 2 and 3 both clamp to the edge. An address of 1
    // in direction 0 sets GL_TEXTURE_WRAP_S to GL_MIRRORED_REPEAT.
    constexpr int modes[] = {GL_REPEAT, GL_MIRRORED_REPEAT, GL_CLAMP_TO_EDGE, GL_CLAMP_TO_EDGE};
    const int address = stage.addresses[direction];
    BMagicAtlas* atlas = manager_.getAtlas(stage.atlas);
    // The atlas remembers what its texture was told, whichever stage told it, so an equal mode
    // costs no GL call. An address of -1 leaves the texture alone.
    if (!atlas || address < 0 || address >= static_cast<int>(std::size(modes)) || atlas->addresses[direction] == address) return;
    atlas->addresses[direction] = address;
    glTexParameteri(GL_TEXTURE_2D, direction == 0 ? GL_TEXTURE_WRAP_S : GL_TEXTURE_WRAP_T, modes[address]);
}
