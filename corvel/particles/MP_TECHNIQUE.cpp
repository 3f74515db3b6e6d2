/*
 * Links a material's vertex and pixel shader, both held by reference, into one GL program and
 * makes it current for drawing. A failure on the way leaves the program at 0, on which use()
 * returns false and the destructor does nothing. Uniform locations are looked up once, after
 * linking.
 */
#include "corvel/particles/MP_TECHNIQUE.h"

#include "corvel/particles/BMagicDevice.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/render/Gl.h"

#include <array>

MP_TECHNIQUE::MP_TECHNIQUE(const engine::MagicMaterial& material, BMagicDevice& device)
    : vertexShader_(device.selectVertexShader(material)), pixelShader_(device.selectPixelShader(material)) {
    if (!vertexShader_.getName() || !pixelShader_.getName()) return;
    const auto numbered = [](const char* name, int number) { return name + std::to_string(number); };
    program_ = glCreateProgram();
    glAttachShader(program_, vertexShader_.getName());
    glAttachShader(program_, pixelShader_.getName());
    // Locations count only if bound before linking: 0 for the place, 1 for the colour, from 2 on
    // for coordinates. Without a colour, 1 stays unused.
    glBindAttribLocation(program_, 0, "position");
    if (material.vertexFlags & 1) glBindAttribLocation(program_, 1, "color");
    for (int i = 0; i < material.coordinateSets; ++i) glBindAttribLocation(program_, 2 + i, numbered("inputTextureCoordinate", i).c_str());
    glLinkProgram(program_);

    int linked = 0;
    glGetProgramiv(program_, GL_LINK_STATUS, &linked);
    if (!linked) {
        std::array<char, 1024> reason{};
        glGetProgramInfoLog(program_, reason.size(), nullptr, reason.data());
        engine::logError("[BMagicDevice] particles of one material stay unseen: %s", std::string(engine::trimmed(reason.data())).c_str());
        // Back to 0, so that the destructor doesn't delete it again.
        glDeleteProgram(std::exchange(program_, 0));
        return;
    }
    screenScale_ = glGetUniformLocation(program_, "screenScale");
    for (int i = 0; i < material.coordinateSets; ++i) textures_.push_back(glGetUniformLocation(program_, numbered("texture", i).c_str()));
}

MP_TECHNIQUE::~MP_TECHNIQUE() {
    if (program_) glDeleteProgram(program_);
}

bool MP_TECHNIQUE::use(const engine::Size& picture, int textures) const {
    if (!program_) return false;
    glUseProgram(program_);
    // For a width of 800 this is 0.0025, which turns 800 pixels into 2, the full width of clip
    // space.
    glUniform2f(screenScale_, 2 / picture.width, 2 / picture.height);
    // Sampler i reads texture unit i.
    for (int i = 0; i < std::min(textures, static_cast<int>(textures_.size())); ++i) glUniform1i(textures_[i], i);
    return true;
}
