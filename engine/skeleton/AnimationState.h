#pragma once

#include "engine/skeleton/Skeleton.h"

#include <deque>
#include <map>
#include <memory>

namespace engine {

class AnimationState;
class TrackEntry;

// In the order in which an entry can live through them. Named events may come at any time between start and end.
enum class TrackEventKind {
    Start = 0,     // it begins to move the skeleton
    Interrupt = 1, // another one takes its track over and may still fade in above it
    End = 2,       // it doesn't move the skeleton any more, or never will
    Complete = 3,  // it has reached its last moment; again in every loop
    Dispose = 4,   // always last: the entry is about to go
    Event = 5,     // the animation has a named event here
};

// The event is null for all kinds but the named ones.
using TrackCallback = void (*)(AnimationState& state, TrackEventKind kind, TrackEntry& entry, const SkeletonEvent* event);

// How long animations take to fade into each other, in seconds.
class MixTimes : public RefCounted {
public:
    static RefPtr<MixTimes> create() { return RefPtr<MixTimes>::adopt(new MixTimes); }

    void setDefault(float seconds) { default_ = seconds; }
    void set(std::string_view from, std::string_view to, float seconds);
    float get(std::string_view from, std::string_view to) const;

private:
    float default_ = 0;
    std::map<std::string, std::map<std::string, float, std::less<>>, std::less<>> pairs_;
};

// One run of an animation on a track. It lives until its Dispose event has been told.
class TrackEntry {
public:
    AnimationState& getState() const { return state_; }
    const SkeletonAnimation& getAnimation() const { return animation_; }
    int getTrack() const { return track_; }
    bool isLooped() const { return looped_; }
    float getAnimationStart() const { return 0; }
    float getAnimationEnd() const { return animation_.duration; }

    // The moment of the animation that is shown, in seconds from its start.
    float getTime() const { return static_cast<float>(time_); }
    // Jumps there without telling of events on the way; the next step tells those of the moment itself.
    void setTime(float seconds);

    WeakPtr<RefCounted> userObject;
    TrackCallback callback = nullptr; // told before the state's own

private:
    friend class AnimationState;
    TrackEntry(AnimationState& state, const SkeletonAnimation& animation, int track, bool looped, float delay)
        : state_(state), animation_(animation), track_(track), looped_(looped), delay_(delay) {}

    AnimationState& state_;
    const SkeletonAnimation& animation_;
    int track_;
    bool looped_;
    float delay_;              // what is left of it while the entry waits; 0 waits for the end of a loop
    double time_ = 0;
    size_t nextEvent_ = 0;     // the first not yet told
    bool started_ = false, completed_ = false, jumped_ = false;

    std::unique_ptr<TrackEntry> fadingOut_; // what this one is fading in above
    float fadeTime_ = 0, fadeLength_ = 0;
};

// Plays animations on any number of tracks at once, higher ones over lower ones, and tells what happens meanwhile.
// Whoever is told may start and clear animations, or let go of the state itself.
class AnimationState : public RefCounted {
public:
    static constexpr int mostTracks = 64;

    AnimationState(RefPtr<const SkeletonData> data, RefPtr<MixTimes> mixTimes)
        : data_(std::move(data)), mixTimes_(std::move(mixTimes)), ground_(data_->setup) {}
    static RefPtr<AnimationState> create(RefPtr<const SkeletonData> data, RefPtr<MixTimes> mixTimes) {
        return RefPtr<AnimationState>::adopt(new AnimationState(std::move(data), std::move(mixTimes)));
    }

    // Events go to the callback as long as the owner lives.
    void setOwner(RefCounted* owner, TrackCallback callback);
    RefCounted* getOwner() const { return owner_.get(); }
    const SkeletonData& getData() const { return *data_; }
    MixTimes& getMixTimes() const { return *mixTimes_; }

    // Plays an animation at once, fading over from the running one as the mix times say.
    // Null for an animation of another skeleton, an impossible track, or when a listener has already replaced it.
    TrackEntry* set(int track, const SkeletonAnimation* animation, bool looped);
    // Plays it after everything that waits on the track already: when so many seconds have passed, or, without a delay,
    // when the running loop ends. An empty track takes it at once then.
    TrackEntry* add(int track, const SkeletonAnimation* animation, bool looped, float delay = 0);
    // The skeleton keeps the pose it has until something else moves the same.
    void clear(int track);
    void clearAll();
    // Null on an empty track.
    TrackEntry* getCurrent(int track) const;

    void advance(float seconds);
    void apply(Skeleton& skeleton);

private:
    struct Track {
        std::unique_ptr<TrackEntry> current;
        std::vector<std::unique_ptr<TrackEntry>> waiting;
    };
    class Call;

    std::unique_ptr<TrackEntry> makeEntry(int track, const SkeletonAnimation* animation, bool looped, float delay);
    bool step(Track& track, double& left);
    bool play(const Track& track, TrackEntry& entry, double& left);
    void fade(TrackEntry& entry, double seconds);
    void takeOver(Track& track, std::unique_ptr<TrackEntry> next);
    void replace(std::unique_ptr<TrackEntry> entry);
    void retire(std::unique_ptr<TrackEntry> entry);
    bool tell(TrackEntry& entry, TrackEventKind kind, const SkeletonEvent* event = nullptr);
    void pose(const TrackEntry& entry, SkeletonPose& result);

    RefPtr<const SkeletonData> data_;
    RefPtr<MixTimes> mixTimes_;
    WeakPtr<RefCounted> owner_;
    TrackCallback callback_ = nullptr;
    std::deque<Track> tracks_; // grows without moving
    int calls_ = 0;            // under way
    std::vector<std::unique_ptr<TrackEntry>> retired_; // kept until no call is under way
    SkeletonPose ground_; // the setup pose with what cleared animations have left; the others play above it
    bool groundChanged_ = false;
    SkeletonPose below_, above_;
};

} // namespace engine
