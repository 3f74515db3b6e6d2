// Reads what artists export: faces are put in their drawing order, and those that lie far behind the picture become markers.
#include "corvel/effects/BVertexAnimationParams.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/files/Xml.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

namespace {

using Face = BVertexAnimationParams::Face;
using VertexStr = BVertexAnimationParams::VertexStr;

// Compared with a face's mean z in the first frame: -100.5 makes it a marker, exactly -100 still
// leaves it visible.
constexpr float deepestVisible = -100;

struct Source : engine::XmlDelegate {
    int frames = 0, fps = 0, faces = 0;
    std::string textureName;
    engine::Vec2 center;
    engine::Size size;
    std::vector<engine::Vec2> texCoords; // of each frame's vertices
    std::vector<float> alphas;
    std::vector<VertexStr> vertices;

    // Every later index relies on these counts. With 2 faces and 10 frames there must be 10
    // alphas, 6 texture coordinates and 60 vertices. The max keeps a negative face count from
    // turning into a huge size_t.
    bool isComplete() const {
        const size_t corners = static_cast<size_t>(std::max(faces, 0)) * 3;
        return fps > 0 && frames > 0 && corners > 0 && alphas.size() == static_cast<size_t>(frames)
            && texCoords.size() == corners && vertices.size() == corners * alphas.size();
    }

    // path_ holds the names of the open elements, so its size is the nesting depth. Children of
    // "texture_coords" and "frame" are recognised by their parent alone, whatever their own name
    // is.
    void startElement(const char* element, const char** attributes) override {
        const std::string_view name = element;
        // The attributes alternate between name and value and end with a null; a missing one reads
        // as empty text.
        const auto text = [&](std::string_view key) {
            for (const char** at = attributes; *at; at += 2)
                if (key == *at) return std::string_view(at[1]);
            return std::string_view();
        };
        // A NaN coordinate would leave the later sorts by depth without a consistent order, so
        // what isn't finite becomes 0.
        const auto number = [&](std::string_view key) {
            const double value = engine::toDouble(text(key));
            return std::isfinite(value) ? static_cast<float>(value) : 0;
        };
        // Has to come before the early return, because endElement pops once for each element,
        // foreign ones included.
        path_.emplace_back(name);
        if (path_.front() != "animation") return;
        if (path_.size() == 1) {
            frames = engine::toInt(text("frames_count"));
            fps = engine::toInt(text("fps"));
            faces = engine::toInt(text("numFaces"));
            textureName = text("texture_name");
        } else if (path_.size() == 2 && name == "world_center_object") {
            center = {number("xCenter"), number("yCenter")};
            size = {number("sizeX"), number("sizeY")};
        } else if (path_.size() == 2 && name == "frame") {
            alphas.push_back(number("alpha"));
        } else if (path_.size() == 3 && path_[1] == "texture_coords") {
            texCoords.emplace_back(number("u"), number("v"));
        } else if (path_.size() == 3 && path_[1] == "frame") {
            // The texture coordinate stays empty here, as all frames share one set; faceOf fills
            // it in.
            vertices.push_back({{number("x"), number("y"), number("z")}, {number("nx"), number("ny"), number("nz")}, {}});
        }
    }
    void endElement(const char*) override { path_.pop_back(); }

private:
    std::vector<std::string> path_;
};

// The mean z of the corners: -90, -100 and -116 give -102, which is beyond deepestVisible.
float depth(const Face& face) { return (face[0].position.z + face[1].position.z + face[2].position.z) / 3; }

// The angle of a marker's edge, from 0 to 360.
float direction(const Face& face, size_t corner) {
    // The edge runs to the next corner, and from the last one back to the middle one. An edge
    // pointing straight towards negative y gives -90, which becomes 270.
    const engine::Vec3 &from = face[corner].position, &to = face[corner < 2 ? corner + 1 : corner - 1].position;
    const float degrees = std::atan2(to.y - from.y, to.x - from.x) * 180 / std::numbers::pi_v<float>;
    return degrees < 0 ? degrees + 360 : degrees;
}

// A marker is the lowest corner of all that lie in the same unit of depth.
struct Anchor {
    // Kept as indices rather than as a position, so that the same corner can be looked up again in
    // each frame.
    size_t face, corner;
};
std::map<int, Anchor> findAnchors(const std::vector<Face>& faces) {
    std::map<int, Anchor> anchors;
    for (size_t face = 0; face < faces.size(); ++face)
        for (size_t corner = 0; corner < 3; ++corner) {
            const engine::Vec3& position = faces[face][corner].position;
            // An existing entry is left as it is and handed back for the comparison below. Depths
            // of -120.3 and -120.9 share the id -120 and so compete for one marker.
            const auto [found, isNew] = anchors.try_emplace(BVertexAnimationParams::MarkerPoint{position}.getId(), Anchor{face, corner});
            Anchor& lowest = found->second;
            // With equal heights the corner found first stays.
            if (!isNew && position.y < faces[lowest.face][lowest.corner].position.y) lowest = {face, corner};
        }
    return anchors;
}

} // namespace

bool BVertexAnimationParams::ParseXMLBVertexAnimation(const std::string& path) {
    *this = {};
    Source source;
    // Nothing has been copied from source yet, so a failure leaves the object in its default
    // state.
    if (!engine::parseXml(engine::Files::get().readText(path), source) || !source.isComplete()) {
        engine::logError("[BVertexAnimationParams::ParseXMLBVertexAnimation] \"%s\" is missing or incomplete", path.c_str());
        return false;
    }
    textureName = source.textureName;
    fps = source.fps;
    framesCount = source.frames;
    center = source.center;
    size = source.size;
    alphas = source.alphas;
    hasNormals = source.vertices.back().normal.x > 0;

    const size_t all = source.faces;
    // Vertices lie frame after frame, three to a face. With 4 faces, face 1 of frame 2 starts at
    // vertex (2 * 4 + 1) * 3 = 27, but at texture coordinate 3.
    const auto faceOf = [&](size_t frame, size_t index) {
        Face face;
        for (size_t corner = 0; corner < 3; ++corner) {
            face[corner] = source.vertices[(frame * all + index) * 3 + corner];
            face[corner].texCoord = source.texCoords[index * 3 + corner];
        }
        return face;
    };
    // The first frame tells which faces are markers.
    std::vector<size_t> order(all);
    for (size_t i = 0; i < all; ++i) order[i] = i;
    // The deepest come first, which gathers the markers at the front.
    std::ranges::stable_sort(order, {}, [&](size_t index) { return depth(faceOf(0, index)); });
    const auto visible = std::ranges::find_if(order, [&](size_t index) { return depth(faceOf(0, index)) >= deepestVisible; });
    // Where no face reaches deepestVisible, none becomes a marker and all are drawn, so facesCount
    // is at least 1. With 3 deep faces out of 10, hidden is 3 and facesCount 7.
    const size_t hidden = visible == order.end() ? 0 : visible - order.begin();
    facesCount = static_cast<int>(all - hidden);

    std::vector<Face> firstMarkers;
    std::map<int, Anchor> anchors;
    for (size_t frame = 0; frame < alphas.size(); ++frame) {
        std::vector<Face> ordered;
        for (const size_t index : order) ordered.push_back(faceOf(frame, index));
        const auto cut = ordered.begin() + static_cast<ptrdiff_t>(hidden);
        // Visible faces are sorted anew by their depth in this frame. The hidden ones before the
        // cut keep the first frame's order, since an anchor's face index must mean the same face
        // in every frame.
        std::stable_sort(cut, ordered.end(), [](const Face& a, const Face& b) { return depth(a) < depth(b); });
        faces.insert(faces.end(), cut, ordered.end());

        ordered.erase(cut, ordered.end());
        // Anchors are chosen once, which gives each frame the same number of markers in the same
        // order.
        if (frame == 0) {
            anchors = findAnchors(ordered);
            firstMarkers = ordered;
        }
        // Rotation is measured against the first frame, where it is 0. An edge that goes from 30
        // to 45 degrees gives -15. The difference isn't wrapped: from 350 to 10 it is 340.
        for (const auto& [depth, anchor] : anchors)
            markers.push_back({ordered[anchor.face][anchor.corner].position,
                               direction(firstMarkers[anchor.face], anchor.corner) - direction(ordered[anchor.face], anchor.corner)});
    }
    markersCount = static_cast<int>(anchors.size());
    return true;
}
