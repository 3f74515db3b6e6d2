/*
 * Asks OpenGL ES once for the limits and extensions of the device and keeps the answer for the
 * rest of the run.
 */
#include "engine/render/GlCapabilities.h"

#include "engine/render/Gl.h"

namespace engine {

bool GlCapabilities::extensionsContain(std::string_view text) {
    const auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    // glGetString gives null when no context is current, which counts as not found.
    return extensions && std::string_view(extensions).find(text) != std::string_view::npos;
}

const GlCapabilities& GlCapabilities::get() {
    static const GlCapabilities known = [] {
        GlCapabilities c;
        c.packedDepthStencil = extensionsContain("GL_OES_packed_depth_stencil");
        c.depth24 = extensionsContain("GL_OES_depth24");
        glGetIntegerv(GL_MAX_TEXTURE_SIZE, &c.largestTexture);
        return c;
    }();
    return known;
}

} // namespace engine
