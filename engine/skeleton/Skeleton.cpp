#include "engine/skeleton/Skeleton.h"

namespace engine {
namespace {

template <class Part> const Part* find(const std::vector<Part>& parts, const NameIndex& places, std::string_view name) {
    const auto found = places.find(name);
    return found == places.end() ? nullptr : &parts[found->second];
}

} // namespace

const std::string& SkeletonBone::getName() const { return skeleton_->getData().boneNames[index_]; }
float SkeletonBone::getRotation() const { return skeleton_->pose.bone(index_)[SkeletonPose::Rotation]; }
const BoneTransform& SkeletonBone::getWorldTransform() const { return skeleton_->getWorldTransforms()[index_]; }

float SkeletonBone::getPointRotation(const SkeletonAttachment& point) const {
    const float angle = radians(point.rotation);
    const Vec2 direction = getWorldTransform().turn({std::cos(angle), std::sin(angle)});
    return -degrees(direction.angle());
}

const std::string& SkeletonSlot::getName() const { return skeleton_->getData().slots[index_].name; }
const SkeletonBone& SkeletonSlot::getBone() const { return skeleton_->getBones()[skeleton_->getData().slots[index_].bone]; }
SlotBlend SkeletonSlot::getBlend() const { return skeleton_->getData().slots[index_].blend; }

Color4F SkeletonSlot::getColor() const {
    const float* part = &skeleton_->pose.numbers[skeleton_->getData().colorNumber(index_)];
    return {part[0], part[1], part[2], part[3]};
}

const SkeletonAttachment* SkeletonSlot::getAttachment() const {
    const int shown = skeleton_->pose.choices[1 + index_];
    return shown < 0 ? nullptr : &skeleton_->getData().attachments[shown];
}

Skeleton::Skeleton(RefPtr<const SkeletonData> data) : pose(data->setup), data_(std::move(data)) {
    for (size_t i = 0; i < data_->boneNames.size(); ++i) bones_.emplace_back(*this, static_cast<int>(i));
    for (size_t i = 0; i < data_->slots.size(); ++i) slots_.emplace_back(*this, static_cast<int>(i));
    updateWorldTransform();
}

const SkeletonBone* Skeleton::findBone(std::string_view name) const { return find(bones_, data_->bonesByName, name); }
const SkeletonSlot* Skeleton::findSlot(std::string_view name) const { return find(slots_, data_->slotsByName, name); }

} // namespace engine
