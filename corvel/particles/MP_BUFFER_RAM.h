#pragma once

#include "engine/particles/ParticleKit.h"

#include <memory>

// Room in memory for what the kit writes and GL draws. It only grows.
class MP_BUFFER_RAM {
public:
    // Answers where it begins. What was there before is lost.
    void* Map(size_t size);
    void* get() const { return bytes_.get(); }

private:
    std::unique_ptr<std::byte[]> bytes_;
    size_t size_ = 0;
};

// Vertex by vertex: the place, four bytes of colour where there is one, and a place in each texture.
class MP_VERTEX_BUFFER_WRAP : public MP_BUFFER_RAM {
public:
    // Tells GL so.
    void Set(engine::MagicVertexFormat format, int stride) const;
};
