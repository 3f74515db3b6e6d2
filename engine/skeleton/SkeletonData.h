#pragma once

#include "engine/core/Color.h"
#include "engine/core/RefCounted.h"
#include "engine/render/Renderer.h"
#include "engine/skeleton/SkeletonAnimation.h"
#include "engine/skeleton/SkeletonAtlas.h"

#include <deque>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

// What the renderer draws in a slot. The corners are placed anew in every frame; everything else is taken as it stands here.
struct AttachmentVertices {
    RefPtr<Texture> texture;
    std::vector<Vertex> vertices;
    std::vector<uint16_t> indices;
};

// What pulls the corners of a picture along when bones move.
struct AttachmentShape {
    struct Pull {
        int bone;
        float weight;
        Vec2 corner; // as the bone sees it
    };
    std::vector<Pull> pulls;         // corner by corner
    std::vector<uint8_t> pullCounts; // of each corner; empty where each has one
    // Where the pose's numbers say how far each pull's corner is moved, two numbers a pull; -1 for shapes that never bend.
    int bend = -1;
};

// Something that a slot can show.
struct SkeletonAttachment {
    enum class Kind { Region, Mesh, LinkedMesh, Point };

    Kind kind;
    std::string name;
    int slot;

    // Of pictures
    const SkeletonAtlas::Region* region = nullptr;
    std::shared_ptr<AttachmentShape> shape; // linked meshes share that of their source
    std::vector<Vec2> pictureCorners;       // the corners in the whole picture, from (0, 0) at the top left to (1, 1)
    AttachmentVertices vertices;            // as the setup pose shows them

    // Of points, in the slot's bone; degrees, anticlockwise
    Vec2 position;
    float rotation = 0;

    bool isPicture() const { return kind != Kind::Point; }
    // Puts the corners of the picture where the bones pull them; there must be as many as in its own vertices.
    void place(const std::vector<BoneTransform>& bones, const SkeletonPose& pose, std::span<Vertex> corners) const;
};

struct SkeletonSkin {
    std::string name;
    std::vector<const SkeletonAttachment*> attachments;
};

// Places in a list by name, found without making a string.
struct NameHash : std::hash<std::string_view> {
    using is_transparent = void;
};
using NameIndex = std::unordered_map<std::string, int, NameHash, std::equal_to<>>;

enum class SlotBlend { Normal, Additive, Multiply, Screen };

// What a skeleton file holds. Any number of skeletons may share it.
class SkeletonData : public RefCounted {
public:
    struct Slot {
        std::string name;
        int bone;
        SlotBlend blend;
    };

    Size size;
    std::vector<std::string> boneNames;
    std::vector<int> boneParents; // -1 for roots; parents come first
    std::vector<Slot> slots; // in setup order
    NameIndex bonesByName, slotsByName;
    std::deque<SkeletonAttachment> attachments;
    std::vector<SkeletonSkin> skins; // the one that counts by default comes first
    std::vector<std::vector<uint16_t>> drawOrders; // lists of slots from the back to the front, the setup order first
    std::vector<SkeletonAnimation> animations;
    std::vector<Easing> easings;
    SkeletonPose setup;
    RefPtr<SkeletonAtlas> atlas;

    const SkeletonAnimation* findAnimation(std::string_view name) const;
    const SkeletonSkin* defaultSkin() const { return skins.empty() ? nullptr : &skins.front(); }
    // In the default skin, or else in the first that has it.
    const SkeletonAttachment* findAttachment(std::string_view slot, std::string_view name) const;

    size_t colorNumber(size_t slot) const { return boneNames.size() * SkeletonPose::BoneNumbers + slot * 4; }
    void placeBones(const SkeletonPose& pose, std::vector<BoneTransform>& world) const;
};

} // namespace engine
