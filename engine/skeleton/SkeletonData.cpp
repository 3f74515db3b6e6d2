/*
 * Places bones and the corners they pull, and looks things up by name. placeBones() turns a pose
 * into transforms to skeleton space, and place() needs those, made from the same pose, to move the
 * corners. The lookups walk their lists and return the first match.
 */
#include "engine/skeleton/SkeletonData.h"

#include <algorithm>

namespace engine {

void SkeletonAttachment::place(const std::vector<BoneTransform>& bones, const SkeletonPose& pose, std::span<Vertex> corners) const {
    const AttachmentShape::Pull* pull = shape->pulls.data();
    const float* bend = shape->bend < 0 ? nullptr : &pose.numbers[shape->bend];
    for (size_t i = 0; i < corners.size(); ++i) {
        Vec2 place;
        // Pulls and bends of all corners lie in one row, so both pointers run on from corner to
        // corner.
        for (int left = shape->pullCounts.empty() ? 1 : shape->pullCounts[i]; left > 0; --left, ++pull) {
            Vec2 corner = pull->corner;
            if (bend) {
                corner += Vec2(bend[0], bend[1]);
                bend += 2;
            }
            // A corner at x = 10 by weight 0.25 and at 20 by 0.75 lands at 17.5.
            place += bones[pull->bone].apply(corner) * pull->weight;
        }
        corners[i].position = {place.x, place.y, 0};
    }
}

const SkeletonAnimation* SkeletonData::findAnimation(std::string_view name) const {
    const auto found = std::find_if(animations.begin(), animations.end(), [&](const auto& animation) { return animation.name == name; });
    return found == animations.end() ? nullptr : &*found;
}

const SkeletonAttachment* SkeletonData::findAttachment(std::string_view slot, std::string_view name) const {
    for (const SkeletonSkin& skin : skins)
        for (const SkeletonAttachment* attachment : skin.attachments)
            if (attachment->name == name && slots[attachment->slot].name == slot) return attachment;
    return nullptr;
}

void SkeletonData::placeBones(const SkeletonPose& pose, std::vector<BoneTransform>& world) const {
    world.resize(boneParents.size());
    BoneTransform* const placed = world.data();
    const float* numbers = pose.numbers.data();
    for (size_t i = 0; i < boneParents.size(); ++i, numbers += SkeletonPose::BoneNumbers) {
        const BoneTransform own = BoneTransform::from(numbers);
        // The parent is already placed, because parents come first in the list.
        const int parent = boneParents[i];
        placed[i] = parent < 0 ? own : placed[parent] * own;
    }
}

} // namespace engine
