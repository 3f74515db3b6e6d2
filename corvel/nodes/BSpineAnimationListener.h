#pragma once

#include <string>

namespace engine {
class TrackEntry;
struct SkeletonEvent;
} // namespace engine

// Hears of the animations of a skeleton, each by its name.
class BSpineAnimationListener {
public:
    virtual void onBSpineAnimationTrackStart(const std::string& track, engine::TrackEntry* entry) {}
    virtual void onBSpineAnimationTrackInterrupt(const std::string& track, engine::TrackEntry* entry) {}
    virtual void onBSpineAnimationTrackEnd(const std::string& track, engine::TrackEntry* entry) {}
    virtual void onBSpineAnimationTrackDispose(const std::string& track, engine::TrackEntry* entry) {}
    virtual void onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry* entry) {}
    virtual void onBSpineAnimationTrackEvent(const std::string& track, engine::TrackEntry* entry, const std::string& name, const engine::SkeletonEvent* event) {}
    // Told before each completion: the name of the node whose animation it is.
    virtual void setAnimationCompletedName(const std::string& node) {}
    virtual ~BSpineAnimationListener() = default;
};
