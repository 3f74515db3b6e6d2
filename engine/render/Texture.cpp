/*
 * Uploads pixels into OpenGL textures and sets how they are sampled. A picture goes through the
 * overload for raw pixels, which makes the GL name, fills it and sets filter and wrap. GL works on
 * whichever texture is bound, so uploads and settings bind theirs through the stage's renderer
 * first.
 */
#include "engine/render/Texture.h"

#include "engine/render/Gl.h"
#include "engine/render/Image.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Stage.h"

namespace engine {

namespace {
unsigned glFormat(PixelFormat format) {
    switch (format) {
    case PixelFormat::RGBA8888: return GL_RGBA;
    case PixelFormat::RGB888: return GL_RGB;
    case PixelFormat::LA88: return GL_LUMINANCE_ALPHA;
    case PixelFormat::A8: return GL_ALPHA;
    }
    return GL_RGBA;
}
} // namespace

RefPtr<Texture> Texture::create(const Image& image) {
    if (image.isPremultiplied()) return create(image.pixels(), PixelFormat::RGBA8888, image.width(), image.height());
    Image multiplied = image;
    // Works on a copy, so the caller's picture keeps its own colours.
    multiplied.premultiply();
    return create(multiplied);
}

RefPtr<Texture> Texture::create(const void* pixels, PixelFormat format, int width, int height, const Size& contentSize) {
    if (width <= 0 || height <= 0) return nullptr;
    auto texture = RefPtr<Texture>::adopt(new Texture);
    texture->width_ = width;
    texture->height_ = height;
    texture->format_ = format;
    texture->contentSize_ = contentSize == Size() ? texture->getContentSizeInPixels() : contentSize;
    glGenTextures(1, &texture->name_);
    Stage::get().renderer().bindTexture(texture.get());
    // Rows follow each other without padding. With GL's default alignment of 4, an RGB888 row of 3
    // pixels, 9 bytes, would be read as 12.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, static_cast<GLint>(glFormat(format)), width, height, 0, glFormat(format), GL_UNSIGNED_BYTE, pixels);
    texture->setFilter(Filter::Smooth);
    texture->setWrap(Wrap::Clamp);
    return texture;
}

Texture::~Texture() {
    if (!Stage::exists()) return;
    // GL may give a deleted name to the next texture, which a remembered binding would then
    // mistake for this one.
    Stage::get().renderer().forgetState();
    glDeleteTextures(1, &name_);
}

void Texture::update(const void* pixels, int x, int y, int width, int height) {
    // Subtracting avoids the overflow that x + width could run into: in a texture 64 wide, x = 60
    // leaves room for 4.
    if (x < 0 || y < 0 || width <= 0 || height <= 0 || width > width_ - x || height > height_ - y) return;
    Stage::get().renderer().bindTexture(this);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, glFormat(format_), GL_UNSIGNED_BYTE, pixels);
}

void Texture::setFilter(Filter filter) {
    Stage::get().renderer().bindTexture(this);
    const int value = filter == Filter::Smooth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, value);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, value);
}

void Texture::setWrap(Wrap wrap) {
    Stage::get().renderer().bindTexture(this);
    const int value = wrap == Wrap::Clamp ? GL_CLAMP_TO_EDGE : GL_REPEAT;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, value);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, value);
}

} // namespace engine
