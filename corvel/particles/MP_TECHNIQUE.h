#pragma once

#include "corvel/particles/MP_ELEMENT_SHADER.h"
#include "engine/core/Geometry.h"

// The program that a material is drawn with: two shaders of the device's, linked.
class MP_TECHNIQUE {
public:
    MP_TECHNIQUE(const engine::MagicMaterial& material, BMagicDevice& device);
    MP_TECHNIQUE(const MP_TECHNIQUE&) = delete;
    MP_TECHNIQUE& operator=(const MP_TECHNIQUE&) = delete;
    ~MP_TECHNIQUE();

    bool IsEqual(const engine::MagicMaterial& material) const { return vertexShader_.IsEqual(material) && pixelShader_.IsEqual(material); }
    // Makes it GL's current program, for a picture of this size. False if the shaders don't fit.
    bool use(const engine::Size& picture, int textures) const;

private:
    const MP_VERTEX_SHADER& vertexShader_;
    const MP_PIXEL_SHADER& pixelShader_;
    unsigned program_ = 0;
    int screenScale_ = -1;
    std::vector<int> textures_;
};

using MP_TechniqueList = MP_ElementList<MP_TECHNIQUE>;
