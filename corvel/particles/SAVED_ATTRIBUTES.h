#pragma once

#include "engine/particles/ParticleKit.h"

#include <vector>

// Parts of GL's state, taken down to be put back.

// Where one attribute of the corners lies.
class SAVED_BUFFER_ATTRIBUTES {
public:
    explicit SAVED_BUFFER_ATTRIBUTES(unsigned attribute);
    void restore() const;

private:
    unsigned attribute_;
    int buffer_ = 0, enabled_ = 0, size_ = 0, type_ = 0, normalized_ = 0, stride_ = 0;
    void* pointer_ = nullptr;
};

// The texture of one unit, and how it is read.
class SAVED_ATTRIBUTES_TEX {
public:
    explicit SAVED_ATTRIBUTES_TEX(unsigned unit);
    void restore() const;

private:
    unsigned unit_;
    int texture_ = 0, wrapS_ = 0, wrapT_ = 0, magnified_ = 0, minified_ = 0;
};

// Everything that drawing an emitter changes, besides blending.
class SAVED_ATTRIBUTES {
public:
    explicit SAVED_ATTRIBUTES(const engine::MagicRenderingStart& start);
    void restore() const;

private:
    unsigned char depthWrite_ = 0, depthTest_ = 0;
    int unit_ = 0, program_ = 0;
    std::vector<SAVED_BUFFER_ATTRIBUTES> attributes_;
    std::vector<SAVED_ATTRIBUTES_TEX> textures_;
};
