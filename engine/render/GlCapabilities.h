#pragma once

#include <string_view>

namespace engine {

// What the graphics chip offers beyond the ordinary. Asked once a context is there.
struct GlCapabilities {
    bool anyTextureSize = true; // sides need not be powers of two
    bool packedDepthStencil = false, depth24 = false;
    int largestTexture = 0;

    static const GlCapabilities& get();
    // Searches the text in which the device lists its extensions, part of a name included.
    static bool extensionsContain(std::string_view text);
};

} // namespace engine
