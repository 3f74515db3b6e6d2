/*
 * Turns PNG, JPEG and WebP bytes into rows of four-byte RGBA pixels and writes such pixels back as
 * PNG or JPEG. Decoding picks a reader by the leading bytes, and each reader checks the claimed
 * size before it allocates pixels. The PNG and JPEG readers are split in two: an inner function
 * holds the setjmp, and its caller owns the library's structs and the buffers, so both outcomes
 * release them in one place. Pixels are multiplied, divided and flipped in place.
 */
#include "engine/render/Image.h"

#include "engine/core/Color.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"

#include <jpeglib.h>
#include <jerror.h>
#include <png.h>
#include <webp/decode.h>

#include <algorithm>
#include <csetjmp>
#include <cstring>
#include <utility>

namespace engine {

namespace {

// Larger than any screen; what claims more is damaged, and must not cost the memory that it claims.
constexpr int64_t largestSide = 16384, mostPixels = 8192 * 8192;

bool isReasonable(int64_t width, int64_t height) {
    // 16384 by 4096 gives exactly the allowed 67108864 pixels, 256 MiB at four bytes each; 16384
    // by 4097 is refused.
    return width > 0 && height > 0 && width <= largestSide && height <= largestSide && width * height <= mostPixels;
}

// The library reports errors by not returning; nothing here has a destructor that its jump would skip.
bool readPng(png_structp png, png_infop info, std::unique_ptr<Image>& image) {
    // An error in a call below comes back here with 1; the image belongs to the caller, who drops
    // it half filled.
    if (setjmp(png_jmpbuf(png))) return false;
    png_read_info(png, info);
    const png_uint_32 width = png_get_image_width(png, info), height = png_get_image_height(png, info);
    if (!isReasonable(width, height)) return false;
    png_set_alpha_mode(png, PNG_ALPHA_PNG, PNG_DEFAULT_sRGB); // what names no gamma is sRGB, however deep
    // This and the next three calls bring each kind of PNG to four bytes a pixel, which the row
    // arithmetic below counts on: palettes are expanded, 16 bits become 8, grey becomes RGB,
    // missing alpha becomes opaque.
    png_set_expand(png);
    png_set_scale_16(png);
    png_set_gray_to_rgb(png);
    png_set_add_alpha(png, 0xFFFF, PNG_FILLER_AFTER);
    // Seven for an interlaced picture, otherwise one; every pass goes over the same rows and adds
    // its share of pixels.
    const int passes = png_set_interlace_handling(png);
    png_read_update_info(png, info);
    image.reset(new Image(static_cast<int>(width), static_cast<int>(height)));
    for (int pass = 0; pass < passes; ++pass)
        for (size_t row = 0; row < height; ++row) png_read_row(png, image->pixels() + row * width * 4, nullptr);
    return true;
}

std::unique_ptr<Image> decodePng(std::string_view bytes) {
    const auto fail = [](png_structp png, png_const_charp) { png_longjmp(png, 1); };
    png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, fail, [](png_structp, png_const_charp) {});
    png_infop info = png_create_info_struct(png);
    // The view itself is the reading position: each read cuts what it took off the front, and
    // asking for more than is left ends in the error jump.
    png_set_read_fn(png, &bytes, [](png_structp reading, png_bytep target, size_t length) {
        auto& rest = *static_cast<std::string_view*>(png_get_io_ptr(reading));
        if (rest.size() < length) png_error(reading, "cut short");
        rest.remove_prefix(rest.copy(reinterpret_cast<char*>(target), length));
    });
    std::unique_ptr<Image> image;
    const bool sound = info && readPng(png, info, image);
    png_destroy_read_struct(&png, &info, nullptr);
    return sound ? std::move(image) : nullptr;
}

std::unique_ptr<Image> decodeWebp(std::string_view bytes) {
    const auto* data = reinterpret_cast<const uint8_t*>(bytes.data());
    int width = 0, height = 0;
    if (!WebPGetInfo(data, bytes.size(), &width, &height) || !isReasonable(width, height)) return nullptr;
    auto image = std::make_unique<Image>(width, height);
    const size_t room = static_cast<size_t>(width) * height * 4;
    return WebPDecodeRGBAInto(data, bytes.size(), image->pixels(), room, width * 4) ? std::move(image) : nullptr;
}

// The library reports errors by not returning; it jumps out instead.
struct JpegErrors : jpeg_error_mgr {
    std::jmp_buf out;
    JpegErrors() {
        jpeg_std_error(this);
        // jpeg.err points at this object, so the cast finds the jump buffer beside the library's
        // own fields. The handlers must be set after jpeg_std_error, which fills in its own.
        error_exit = [](j_common_ptr common) { std::longjmp(static_cast<JpegErrors*>(common->err)->out, 1); };
        output_message = [](j_common_ptr) {};
        // Odd headers are common and harmless, but a picture that ends early is damaged.
        emit_message = [](j_common_ptr common, int) {
            if (common->err->msg_code == JWRN_JPEG_EOF || common->err->msg_code == JWRN_HIT_MARKER) common->err->error_exit(common);
        };
    }
};

// Holds nothing that a jump would skip the destructor of.
bool readJpeg(jpeg_decompress_struct& jpeg, JpegErrors& errors, std::string_view bytes, std::vector<uint8_t>& rgb) {
    if (setjmp(errors.out)) return false;
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&jpeg, TRUE);
    if (!isReasonable(jpeg.image_width, jpeg.image_height)) return false;
    // libjpeg turns grey and YCbCr into RGB; a space it can't convert, such as CMYK, ends in the
    // error jump and so in null.
    jpeg.out_color_space = JCS_RGB;
    jpeg_start_decompress(&jpeg);
    const size_t stride = size_t(jpeg.output_width) * 3;
    rgb.resize(stride * jpeg.output_height);
    while (jpeg.output_scanline < jpeg.output_height) {
        unsigned char* row = &rgb[jpeg.output_scanline * stride];
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_decompress(&jpeg);
    return true;
}

std::unique_ptr<Image> decodeJpeg(std::string_view bytes) {
    // Zeroed so that the destroy call below works even when creation failed, as it then finds no
    // memory manager to free.
    jpeg_decompress_struct jpeg{};
    JpegErrors errors;
    jpeg.err = &errors;
    std::vector<uint8_t> rgb;
    const bool sound = readJpeg(jpeg, errors, bytes, rgb);
    const int width = static_cast<int>(jpeg.output_width), height = static_cast<int>(jpeg.output_height);
    jpeg_destroy_decompress(&jpeg);
    if (!sound) return nullptr;
    auto image = std::make_unique<Image>(width, height);
    uint8_t* out = image->pixels();
    for (size_t i = 0; i < rgb.size(); i += 3, out += 4) {
        std::memcpy(out, &rgb[i], 3);
        out[3] = 255;
    }
    return image;
}

// Drops the fourth byte without blending, so a transparent pixel shows the colour stored under it.
std::vector<uint8_t> withoutAlpha(const Image& image) {
    const size_t count = size_t(image.width()) * image.height();
    std::vector<uint8_t> rgb(count * 3);
    for (size_t i = 0; i < count; ++i) std::memcpy(&rgb[i * 3], image.pixels() + i * 4, 3);
    return rgb;
}

} // namespace

std::unique_ptr<Image> Image::decode(std::string_view bytes) {
    if (bytes.starts_with("\x89PNG")) return decodePng(bytes);
    if (bytes.starts_with("\xFF\xD8")) return decodeJpeg(bytes);
    // A WebP file has RIFF, four bytes of length, then WEBP; substr cuts shorter input without
    // failing.
    if (bytes.starts_with("RIFF") && bytes.substr(0, 12).ends_with("WEBP")) return decodeWebp(bytes);
    return nullptr;
}

std::unique_ptr<Image> Image::measure(std::string_view bytes) {
    constexpr size_t pngHeader = 24; // signature, length and name of the first chunk, width, height
    const auto* data = reinterpret_cast<const uint8_t*>(bytes.data());
    int width = 0, height = 0;
    if (bytes.starts_with("\x89PNG") && bytes.size() >= pngHeader) {
        // A side of 2^31 or more turns negative in the cast and is refused by isReasonable below.
        width = static_cast<int>(png_get_uint_32(data + 16));
        height = static_cast<int>(png_get_uint_32(data + 20));
    } else if (!WebPGetInfo(data, bytes.size(), &width, &height)) {
        // JPEG, whose size has no fixed place, is decoded in full, so the result then does hold
        // pixels.
        return decode(bytes);
    }
    return isReasonable(width, height) ? std::make_unique<Image>(width, height, std::vector<uint8_t>()) : nullptr;
}

void Image::premultiply() {
    if (std::exchange(premultiplied_, true)) return;
    for (size_t i = 0; i < pixels_.size(); i += 4) {
        const uint8_t alpha = pixels_[i + 3];
        if (alpha == 255) continue;
        for (size_t part = i; part < i + 3; ++part) pixels_[part] = Color4::scale(pixels_[part], alpha);
    }
}

// Divides without asking the flag, so call it only on multiplied pixels.
void Image::unpremultiply() {
    premultiplied_ = false;
    for (size_t i = 0; i < pixels_.size(); i += 4) {
        const int alpha = pixels_[i + 3];
        if (alpha == 255 || alpha == 0) continue;
        // Rounds to the nearest: 64 at alpha 128 gives (16320 + 64) / 128 = 128. A colour above
        // its alpha would pass 255, hence the limit.
        for (size_t part = i; part < i + 3; ++part) pixels_[part] = static_cast<uint8_t>(std::min(255, (pixels_[part] * 255 + alpha / 2) / alpha));
    }
}

void Image::flipRows() {
    const size_t stride = size_t(width_) * 4;
    // Works from the outside in: of five rows, 0 and 4 change places, then 1 and 3, and row 2
    // stays.
    for (int top = 0, bottom = height_ - 1; top < bottom; ++top, --bottom)
        std::swap_ranges(&pixels_[top * stride], &pixels_[top * stride] + stride, &pixels_[bottom * stride]);
}

std::string Image::encodePng(bool withAlpha) const {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = static_cast<png_uint_32>(width_);
    png.height = static_cast<png_uint_32>(height_);
    png.format = withAlpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    const std::vector<uint8_t> rgb = withAlpha ? std::vector<uint8_t>() : withoutAlpha(*this);
    const void* source = withAlpha ? pixels_.data() : rgb.data();
    png_alloc_size_t size = 0;
    // This call compresses once just to learn the size; the next one writes.
    if (!png_image_write_get_memory_size(png, size, 0, source, 0, nullptr)) return {};
    std::string bytes(size, '\0');
    if (!png_image_write_to_memory(&png, bytes.data(), &size, 0, source, 0, nullptr)) return {};
    bytes.resize(size);
    return bytes;
}

std::string Image::encodeJpg(int quality) const {
    // libjpeg treats an empty picture as an error, and its standard handler, used here, ends the
    // process.
    if (pixels_.empty()) return {};
    jpeg_compress_struct jpeg{};
    jpeg_error_mgr errors;
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    unsigned char* memory = nullptr;
    unsigned long size = 0;
    // With memory null the library allocates the buffer itself; memory and size are valid only
    // after jpeg_finish_compress, and freeing is left to this method.
    jpeg_mem_dest(&jpeg, &memory, &size);
    jpeg.image_width = static_cast<JDIMENSION>(width_);
    jpeg.image_height = static_cast<JDIMENSION>(height_);
    jpeg.input_components = 3;
    jpeg.in_color_space = JCS_RGB;
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, quality, TRUE);
    jpeg_start_compress(&jpeg, TRUE);
    std::vector<uint8_t> rgb = withoutAlpha(*this);
    while (jpeg.next_scanline < jpeg.image_height) {
        unsigned char* row = &rgb[size_t(jpeg.next_scanline) * width_ * 3];
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    std::string bytes(reinterpret_cast<char*>(memory), size);
    jpeg_destroy_compress(&jpeg);
    std::free(memory);
    return bytes;
}

bool Image::save(const std::string& path, bool withAlpha) const {
    // Any ending but .png gives JPEG, which ignores withAlpha.
    const std::string bytes = lowerCase(path).ends_with(".png") ? encodePng(withAlpha) : encodeJpg();
    if (!bytes.empty()) return Files::get().write(bytes, path);
    logError("[Image::save] nothing to write to \"%s\"", path.c_str());
    return false;
}

} // namespace engine
