/*
 * Keeps a shader's material, text and GL object together, for vertex and pixel shaders alike. A
 * derived constructor fills text_ and then calls compile; afterwards MP_ElementList finds the
 * shader again through IsEqual.
 */
#pragma once

#include "corvel/particles/MP_ElementList.h"

#include <string>

class BMagicManager;

// A shader written for a material.
class MP_ELEMENT_SHADER {
public:
    // A copy would delete the same GL shader a second time.
    MP_ELEMENT_SHADER(const MP_ELEMENT_SHADER&) = delete;
    MP_ELEMENT_SHADER& operator=(const MP_ELEMENT_SHADER&) = delete;

    unsigned getName() const { return name_; } // 0 for a text that GL refused; the log says why
    const std::string& getText() const { return text_; }
    bool Save(BMagicManager& manager, const std::string& path) const;

protected:
    explicit MP_ELEMENT_SHADER(const engine::MagicMaterial& material) : material_(material) {}
    // It isn't virtual, so being protected keeps anyone from deleting a shader through this base.
    // It needs the GL context that made the shader.
    ~MP_ELEMENT_SHADER();
    void compile(unsigned kind, BMagicDevice& device);

    const engine::MagicMaterial material_;
    std::string text_;

private:
    unsigned name_ = 0;
};

class MP_VERTEX_SHADER : public MP_ELEMENT_SHADER {
public:
    MP_VERTEX_SHADER(const engine::MagicMaterial& material, BMagicDevice& device);
    bool IsEqual(const engine::MagicMaterial& material) const;
};

class MP_PIXEL_SHADER : public MP_ELEMENT_SHADER {
public:
    MP_PIXEL_SHADER(const engine::MagicMaterial& material, BMagicDevice& device);
    bool IsEqual(const engine::MagicMaterial& material) const;
};

using MP_VShaderList = MP_ElementList<MP_VERTEX_SHADER>;
using MP_PShaderList = MP_ElementList<MP_PIXEL_SHADER>;
