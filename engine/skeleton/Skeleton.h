#pragma once

#include "engine/skeleton/SkeletonData.h"

namespace engine {

class Skeleton;

// A bone of one skeleton as it stands now. "World" is the skeleton's own space, that of the node which shows it.
class SkeletonBone {
public:
    SkeletonBone(const Skeleton& skeleton, int index) : skeleton_(&skeleton), index_(index) {}

    const std::string& getName() const;
    // Relative to the parent, in degrees, anticlockwise.
    float getRotation() const;

    const BoneTransform& getWorldTransform() const;
    Vec2 getWorldPosition() const { return toWorld({}); }
    Vec2 toWorld(Vec2 local) const { return getWorldTransform().apply(local); }
    Vec2 toLocal(Vec2 world) const { return getWorldTransform().inverse().apply(world); }

    // Of a point attachment that this bone carries. The rotation is clockwise, ready for a node that follows the point.
    Vec2 getPointPosition(const SkeletonAttachment& point) const { return toWorld(point.position); }
    float getPointRotation(const SkeletonAttachment& point) const;

private:
    const Skeleton* skeleton_;
    int index_;
};

// A place in the draw order where one attachment of several can be shown.
class SkeletonSlot {
public:
    SkeletonSlot(const Skeleton& skeleton, int index) : skeleton_(&skeleton), index_(index) {}

    const std::string& getName() const;
    const SkeletonBone& getBone() const;
    SlotBlend getBlend() const;
    Color4F getColor() const;
    // Null while the slot is empty.
    const SkeletonAttachment* getAttachment() const;

private:
    const Skeleton* skeleton_;
    int index_;
};

// One skeleton in its present pose.
class Skeleton {
public:
    explicit Skeleton(RefPtr<const SkeletonData> data);
    Skeleton(const Skeleton&) = delete;
    Skeleton& operator=(const Skeleton&) = delete;

    const SkeletonData& getData() const { return *data_; }

    // Null where there is none of that name.
    const SkeletonBone* findBone(std::string_view name) const;
    const SkeletonSlot* findSlot(std::string_view name) const;
    const SkeletonAttachment* findAttachment(std::string_view slot, std::string_view name) const { return data_->findAttachment(slot, name); }

    const std::vector<SkeletonBone>& getBones() const { return bones_; }
    const std::vector<SkeletonSlot>& getSlots() const { return slots_; }
    // Slots from the back to the front.
    const std::vector<uint16_t>& getDrawOrder() const { return data_->drawOrders[pose.choices[0]]; }
    const std::vector<BoneTransform>& getWorldTransforms() const { return world_; }

    // To be called when the pose has changed.
    void updateWorldTransform() { data_->placeBones(pose, world_); }

    SkeletonPose pose;
    Color4F color;  // multiplies that of every slot
    float time = 0; // the skeleton's clock, in seconds

private:
    RefPtr<const SkeletonData> data_;
    std::vector<BoneTransform> world_;
    std::vector<SkeletonBone> bones_;
    std::vector<SkeletonSlot> slots_;
};

} // namespace engine
