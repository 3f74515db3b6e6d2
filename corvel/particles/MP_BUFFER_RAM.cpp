/*
 * Keeps vertex data in plain memory and tells GL where each attribute lies in it.
 */
#include "corvel/particles/MP_BUFFER_RAM.h"

#include "engine/render/Gl.h"

void* MP_BUFFER_RAM::Map(size_t size) {
    if (size_ < size) bytes_.reset(new std::byte[size_ = size]); // the kit writes before anybody reads
    return get();
}

void MP_VERTEX_BUFFER_WRAP::Set(engine::MagicVertexFormat format, int stride) const {
    const auto* next = static_cast<const std::byte*>(get());
    const auto set = [&](unsigned attribute, int size, unsigned type, size_t bytes) {
        glEnableVertexAttribArray(attribute);
        // GL keeps the pointer itself, so Map must not grow the room before the drawing is done.
        glVertexAttribPointer(attribute, size, type, type == GL_UNSIGNED_BYTE, stride, next);
        next += bytes;
    };
    set(0, 2, GL_FLOAT, 8);
    // With colour and one coordinate set the attributes begin at bytes 0, 8 and 12; without colour
    // the coordinates begin at 8 but keep number 2.
    if (format.flags & 1) set(1, 4, GL_UNSIGNED_BYTE, 4);
    for (int i = 0; i < format.coordinateSets; ++i) set(2 + i, 2, GL_FLOAT, 8);
}
