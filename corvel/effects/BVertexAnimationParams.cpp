/*
 * Turns baked animations into a packed binary file and back. The file holds the version text, a
 * fixed header, the alphas, the frame numbers, the faces and last the markers.
 * CompileBVertexAnimation parses the XML into a temporary object and has pack lay it out;
 * LoadBVertexAnimationFromBinFile takes the parts back in the same order, once isSound has
 * compared the announced counts with the file's size. So pack, isSound and the loader have to
 * change together.
 */
#include "corvel/effects/BVertexAnimationParams.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/files/Xml.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <string_view>

namespace {

// Only the root element counts; seen makes it ignore the rest. Attributes come in pairs of name
// and value, hence the steps of two.
struct FirstElement : engine::XmlDelegate {
    bool seen = false, isAnimation = false;

    void startElement(const char* name, const char** attributes) override {
        if (seen) return;
        seen = true;
        if (std::string_view(name) != "animation") return;
        for (; *attributes; attributes += 2) isAnimation = isAnimation || std::string_view(*attributes) == "numFaces";
    }
};

static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in the file");

// What follows "VERSION:3.2".
#pragma pack(push, 1)
struct Header {
    uint32_t checksum;
    int32_t fps, faces, frames, frameIndices, markers;
    float centerX, centerY, width, height;
    uint8_t hasNormals;
    char textureName[250];
};
#pragma pack(pop)
constexpr std::string_view version = "VERSION:3.2";
// 11 bytes of text and 291 of header: 4 + 5 * 4 + 4 * 4 + 1 + 250. Padding or a changed field
// would shift everything behind it.
static_assert(version.size() + sizeof(Header) == 302);

// 21845 faces have 65535 corners, numbered 0 to 65534.
constexpr int mostFaces = 21845; // whose corners 16-bit indices still reach
constexpr size_t plainVertex = 5 * sizeof(float), vertexWithNormal = 8 * sizeof(float);

// Whether the counts are usable and the file has room for all they announce.
bool isSound(const Header& header, size_t bodySize) {
    // The loader skips one number for each frame, so both counts must agree.
    if (header.fps < 1 || header.frames < 1 || header.frameIndices != header.frames) return false;
    if (header.faces < 0 || header.faces > mostFaces || header.markers < 0) return false;
    // The 8 bytes are a frame's alpha and its number, the 16 a marker's position and rotation. Two
    // faces without normals and one marker take 8 + 3 * 2 * 20 + 16 = 144 bytes a frame. Computed
    // as double, so that large counts can't overflow.
    const double frame = 8.0 + 3.0 * header.faces * static_cast<double>(header.hasNormals ? vertexWithNormal : plainVertex) + 16.0 * header.markers;
    return frame * header.frames <= static_cast<double>(bodySize);
}

// Zeros where the file is shorter.
Header readHeader(std::string_view file) {
    Header header{};
    if (file.size() >= version.size() + sizeof header) std::memcpy(&header, &file[version.size()], sizeof header);
    return header;
}

float distance(const engine::Vec3& a, const engine::Vec3& b) { return std::hypot(a.x - b.x, a.y - b.y, a.z - b.z); }

// The limits apply to distances, not to single coordinates. A NaN position is similar to nothing,
// not even to itself.
bool areSimilar(const BVertexAnimationParams::VertexStr& a, const BVertexAnimationParams::VertexStr& b) {
    return distance(a.position, b.position) <= 0.001f && distance(a.normal, b.normal) <= 0.001f && a.texCoord.distance(b.texCoord) <= 0.1f;
}

// Copies rather than casts, because the body starts at byte 302 and its floats are not aligned. It
// checks no bounds; isSound has to come first.
template <class T> void take(const char*& from, T& to) {
    std::memcpy(&to, from, sizeof to);
    from += sizeof to;
}

template <class T> void put(std::string& to, const T& value) { to.append(reinterpret_cast<const char*>(&value), sizeof value); }

std::string pack(const BVertexAnimationParams& animation) {
    // The frame count is given twice, for frames and for frameIndices. The checksum is 0.
    Header header{0, animation.fps, animation.facesCount, animation.framesCount, animation.framesCount, animation.markersCount,
                  animation.center.x, animation.center.y, animation.size.width, animation.size.height, animation.hasNormals, {}};
    // Copies at most 250 characters and adds no terminator. Shorter names are followed by the
    // header's zeros; one that fills the field has none, which is why the loader uses strnlen.
    animation.textureName.copy(header.textureName, sizeof header.textureName);
    std::string file(version);
    put(file, header);
    for (const float alpha : animation.alphas) put(file, alpha);
    for (int32_t frame = 0; frame < animation.framesCount; ++frame) put(file, frame);
    for (const auto& face : animation.faces)
        for (const auto& vertex : face) {
            put(file, vertex.position);
            put(file, vertex.texCoord);
            // Must follow the flag in the header, which tells the loader whether a vertex has 20
            // or 32 bytes.
            if (animation.hasNormals) put(file, vertex.normal);
        }
    for (const auto& marker : animation.markers) put(file, marker);
    return file;
}

} // namespace

// Cuts towards zero, so -120.9 gives -120, and -0.5 and 0.5 both give 0. The clamp is there
// because converting a float beyond int's range is undefined.
int BVertexAnimationParams::MarkerPoint::getId() const { return static_cast<int>(std::clamp(position.z, -1e9f, 1e9f)); }

bool BVertexAnimationParams::isXmlVao(std::string path) {
    if (!engine::lowerCase(path).ends_with(".xml")) return false;
    FirstElement first;
    return engine::parseXml(engine::Files::get().readText(path), first) && first.isAnimation;
}

uint32_t BVertexAnimationParams::GetCrcFromVao(const std::string& path) {
    return readHeader(engine::Files::get().readBytes(path)).checksum;
}

// Faces are compared pairwise in their order: the same faces in another order differ, as do spans
// of different length.
bool BVertexAnimationParams::IsFramesSimilar(std::span<const Face> first, std::span<const Face> second) {
    return std::ranges::equal(first, second, [](const Face& a, const Face& b) { return std::ranges::equal(a, b, areSimilar); });
}

bool BVertexAnimationParams::LoadBVertexAnimationFromBinFile(const std::string& path) {
    *this = {};
    const std::string file = engine::Files::get().readBytes(path);
    const size_t bodyStart = version.size() + sizeof(Header);
    const Header header = readHeader(file);
    // The size is tested first, as the subtraction would wrap around for a shorter file.
    if (file.size() < bodyStart || !isSound(header, file.size() - bodyStart)) {
        engine::logError("[BVertexAnimationParams::LoadBVertexAnimationFromBinFile] \"%s\" is missing or damaged", path.c_str());
        return false;
    }

    textureName.assign(header.textureName, strnlen(header.textureName, sizeof header.textureName));
    fps = header.fps;
    framesCount = header.frames;
    facesCount = header.faces;
    markersCount = header.markers;
    hasNormals = header.hasNormals;
    center = {header.centerX, header.centerY};
    size = {header.width, header.height};
    alphas.resize(framesCount);
    // Widened before multiplying: 21845 faces in 100000 frames would already exceed a 32-bit int.
    faces.resize(static_cast<size_t>(framesCount) * facesCount);
    markers.resize(static_cast<size_t>(framesCount) * markersCount);

    const char* from = &file[bodyStart];
    for (float& alpha : alphas) {
        take(from, alpha);
        // Limits alpha to 0 to 1: 1.5 becomes 1, -0.2 becomes 0. NaN fails the comparison and
        // becomes 0 too.
        alpha = alpha > 0 ? std::min(alpha, 1.0f) : 0;
    }
    from += framesCount * sizeof(int32_t); // the frames' numbers, in ascending order
    for (Face& face : faces)
        for (VertexStr& vertex : face) {
            take(from, vertex.position);
            take(from, vertex.texCoord);
            if (hasNormals) take(from, vertex.normal);
        }
    for (MarkerPoint& marker : markers) take(from, marker);
    return true;
}

bool BVertexAnimationParams::CompileBVertexAnimation(const std::string& path) {
    BVertexAnimationParams animation;
    if (!animation.ParseXMLBVertexAnimation(path)) return false;
    const std::string source = engine::Files::get().fullPath(path);
    // Only what follows the last dot is replaced: "a.b.xml" becomes "a.b.vao".
    return engine::Files::get().write(pack(animation), source.substr(0, source.rfind('.')) + ".vao");
}
