#pragma once

#include "corvel/particles/BMagicAtlas.h"
#include "corvel/particles/BMagicEmitter.h"
#include "corvel/particles/MP_BUFFER_RAM.h"
#include "corvel/particles/MP_MATERIAL.h"
#include "corvel/particles/MP_MATRIX.h"
#include "corvel/particles/MP_TECHNIQUE.h"
#include "corvel/particles/SAVED_ATTRIBUTES.h"

#include <array>
#include <optional>
#include <span>

// Draws the particles that the kit gives, with programs that it writes for the kit's materials, and leaves GL as it was.
//
// An emitter goes through SaveAttributes, BeginDrawEmitter, MapBuffers and SetVertexFormat; the kit fills the arrays;
// SetBuffers follows, then each batch with its states and its material, and RestoreAttributes. All that belongs into a
// turn of the renderer's.
class BMagicDevice {
public:
    // One of the arrays that the kit fills.
    struct Array {
        int index;
        void* buffer;
        int offset, stride;
    };

    explicit BMagicDevice(BMagicManager& manager) : manager_(manager) {}
    BMagicDevice(const BMagicDevice&) = delete;
    BMagicDevice& operator=(const BMagicDevice&) = delete;
    BMagicManager& getManager() const { return manager_; }

    // Gives back all that GL holds, the atlases' textures too.
    void Destroy();
    // Whether GL doesn't know them any more.
    bool IsLost() const;
    // Makes everything anew where it was lost.
    void BeginScene();

    // Learns the materials that the kit has got since.
    void RefreshMaterials();
    MP_MATERIAL NewMaterial(const engine::MagicMaterial& description);
    const MP_VERTEX_SHADER& selectVertexShader(const engine::MagicMaterial& material);
    const MP_PIXEL_SHADER& selectPixelShader(const engine::MagicMaterial& material);
    const MP_TechniqueList& getTechniques() const { return techniques_; }

    // --- An emitter's way
    void SaveAttributes(const engine::MagicRenderingStart& start) { saved_.emplace(start); }
    void RestoreAttributes();
    void BeginDrawEmitter();
    int GetColorMode() const { return 1; }
    // Makes room. Answers how many vertices there will be.
    int MapBuffers(const engine::MagicRenderArray& vertices, const engine::MagicRenderArray& indices, engine::MagicVertexFormat format);
    std::span<const Array> getArrays() const { return arrays_; }
    void SetVertexFormat();
    void SetBuffers() const { vertices_.Set(format_, arrays_[0].stride); }
    void SetRenderState(const engine::MagicRenderState& state);
    // False for a material that can't be drawn.
    bool SetRenderMaterial(int material) const;
    void DrawVertices(int firstIndex, int indexCount, int vertexCount) const;

    // --- For scenes in space. Particles lie on the screen and don't look at them.
    void SetViewMatrix(const MP_MATRIX& matrix) { view_ = matrix; }
    void SetProjectionMatrix(const MP_MATRIX& matrix) { projection_ = matrix; }
    void SetViewport(const engine::Rect& pixels) const;

private:
    // What a texture unit shows, as far as it was told.
    struct Stage {
        int atlas = -1;
        std::array<int, 2> addresses{-1, -1}; // across and up
    };

    void SetRenderBlending(int value) const;
    void SetRenderTexture(int stage, int atlas);
    void SetRenderAddress(int stage, int direction, int value);
    void applyAddress(const Stage& stage, int direction) const;

    BMagicManager& manager_;
    MP_VERTEX_BUFFER_WRAP vertices_;
    MP_BUFFER_RAM indices_;
    engine::MagicVertexFormat format_;
    std::array<Array, 2> arrays_{};

    std::vector<MP_MATERIAL> materials_; // numbered as the kit does
    MP_VShaderList vertexShaders_;
    MP_PShaderList pixelShaders_;
    MP_TechniqueList techniques_;

    std::array<Stage, 16> stages_;
    engine::Size picture_; // that is drawn to
    std::optional<SAVED_ATTRIBUTES> saved_;
    MP_MATRIX view_, projection_;
};
