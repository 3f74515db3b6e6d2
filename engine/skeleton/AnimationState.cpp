#include "engine/skeleton/AnimationState.h"

#include <algorithm>
#include <utility>

namespace engine {
namespace {

// Anything shorter is a bare pose: looping it would tell of thousands of loops in every frame.
constexpr double shortestLoop = 0.001;

} // namespace

void MixTimes::set(std::string_view from, std::string_view to, float seconds) {
    pairs_[std::string(from)].insert_or_assign(std::string(to), seconds);
}

float MixTimes::get(std::string_view from, std::string_view to) const {
    const auto pairs = pairs_.find(from);
    if (pairs == pairs_.end()) return default_;
    const auto pair = pairs->second.find(to);
    return pair == pairs->second.end() ? default_ : pair->second;
}

void TrackEntry::setTime(float seconds) {
    const double length = animation_.duration;
    time_ = seconds > 0 ? seconds : 0;
    if (time_ > length) time_ = looped_ && length >= shortestLoop ? std::fmod(time_, length) : length;
    const auto& events = animation_.events;
    nextEvent_ = std::lower_bound(events.begin(), events.end(), time_, [](const auto& event, double time) { return event.time < time; }) - events.begin();
    completed_ = false;
    jumped_ = true;
}

// Keeps the state, and the entries that end, alive while listeners may be using them.
class AnimationState::Call {
public:
    explicit Call(AnimationState& state) : state_(&state) { ++state_->calls_; }
    ~Call() {
        if (--state_->calls_ == 0) state_->retired_.clear();
    }
    Call(const Call&) = delete;
    Call& operator=(const Call&) = delete;

private:
    RefPtr<AnimationState> state_;
};

void AnimationState::setOwner(RefCounted* owner, TrackCallback callback) {
    owner_ = owner;
    callback_ = callback;
}

std::unique_ptr<TrackEntry> AnimationState::makeEntry(int track, const SkeletonAnimation* animation, bool looped, float delay) {
    const auto& known = data_->animations;
    const bool isOurs = std::any_of(known.begin(), known.end(), [&](const auto& one) { return &one == animation; });
    if (!isOurs || track < 0 || track >= mostTracks) return nullptr;
    while (tracks_.size() <= static_cast<size_t>(track)) tracks_.emplace_back();
    return std::unique_ptr<TrackEntry>(new TrackEntry(*this, *animation, track, looped, std::max(0.0f, delay)));
}

TrackEntry* AnimationState::set(int track, const SkeletonAnimation* animation, bool looped) {
    auto entry = makeEntry(track, animation, looped, 0);
    if (!entry) return nullptr;
    const Call call(*this);
    Track& place = tracks_[track];
    for (auto& waiting : std::exchange(place.waiting, {})) retire(std::move(waiting));
    TrackEntry* const result = entry.get();
    takeOver(place, std::move(entry));
    return place.current.get() == result ? result : nullptr;
}

TrackEntry* AnimationState::add(int track, const SkeletonAnimation* animation, bool looped, float delay) {
    auto entry = makeEntry(track, animation, looped, delay);
    if (!entry) return nullptr;
    Track& place = tracks_[track];
    const bool atOnce = !place.current && place.waiting.empty() && entry->delay_ == 0;
    if (!atOnce) return place.waiting.emplace_back(std::move(entry)).get();
    place.current = std::move(entry);
    return place.current.get();
}

void AnimationState::clear(int track) {
    if (track < 0 || static_cast<size_t>(track) >= tracks_.size()) return;
    const Call call(*this);
    auto waiting = std::exchange(tracks_[track].waiting, {});
    auto current = std::exchange(tracks_[track].current, nullptr);
    if (current && current->started_) {
        below_ = ground_;
        pose(*current, ground_);
        groundChanged_ = true;
    }
    retire(std::move(current));
    for (auto& entry : waiting) retire(std::move(entry));
}

void AnimationState::clearAll() {
    const Call call(*this);
    for (size_t i = 0; i < tracks_.size(); ++i) clear(static_cast<int>(i));
}

TrackEntry* AnimationState::getCurrent(int track) const {
    return track >= 0 && static_cast<size_t>(track) < tracks_.size() ? tracks_[track].current.get() : nullptr;
}

void AnimationState::advance(float seconds) {
    const Call call(*this);
    for (size_t i = 0; i < tracks_.size(); ++i) { // listeners may add some
        double left = std::max(0.0f, seconds);
        while (step(tracks_[i], left)) {}
    }
}

// Moves a track on until another entry has taken it over, which leaves time for that one, or until all time is used up.
bool AnimationState::step(Track& track, double& left) {
    TrackEntry* const entry = track.current.get();
    const bool cutsIn = !track.waiting.empty() && track.waiting.front()->delay_ > 0;
    const double slice = cutsIn ? std::min<double>(left, track.waiting.front()->delay_) : left;
    double unplayed = slice;
    bool loopEnded = false;
    if (entry) {
        loopEnded = play(track, *entry, unplayed);
        if (track.current.get() != entry || entry->jumped_) return false;
        fade(*entry, loopEnded ? slice - unplayed : slice);
    }
    if (track.current.get() != entry || track.waiting.empty()) return false;

    TrackEntry& next = *track.waiting.front();
    if (next.delay_ > 0) {
        next.delay_ = std::max(0.0f, next.delay_ - static_cast<float>(slice));
        if (next.delay_ > 0) return false;
        left -= slice;
    } else {
        if (!loopEnded) return false;
        left -= slice - unplayed;
    }
    auto taken = std::move(track.waiting.front());
    track.waiting.erase(track.waiting.begin());
    takeOver(track, std::move(taken));
    return true;
}

// Moves an entry on, telling everything on the way. True, with the time that is left over, if its loop has ended and
// another entry waits for that.
bool AnimationState::play(const Track& track, TrackEntry& entry, double& left) {
    const double length = entry.animation_.duration;
    const auto& events = entry.animation_.events;
    entry.jumped_ = false;
    if (!std::exchange(entry.started_, true) && !tell(entry, TrackEventKind::Start)) return false;
    while (true) {
        const double toEnd = length - entry.time_;
        entry.time_ = left < toEnd ? entry.time_ + left : length;
        left = std::max(0.0, left - toEnd);
        while (entry.nextEvent_ < events.size() && events[entry.nextEvent_].time <= entry.time_)
            if (!tell(entry, TrackEventKind::Event, &events[entry.nextEvent_++])) return false;
        if (entry.time_ < length) return false;

        if (!std::exchange(entry.completed_, true)) {
            // A bare pose stays for this frame at least, or listeners that always add another would never come to an end.
            if (!tell(entry, TrackEventKind::Complete) || length < shortestLoop) return false;
        }
        if (!track.waiting.empty() && track.waiting.front()->delay_ == 0) return true;
        if (!entry.looped_ || left <= 0 || length < shortestLoop) return false;
        entry.time_ = 0;
        entry.nextEvent_ = 0;
        entry.completed_ = false;
    }
}

// What fades out moves on in silence.
void AnimationState::fade(TrackEntry& entry, double seconds) {
    for (TrackEntry* upper = &entry; upper->fadingOut_; upper = upper->fadingOut_.get()) {
        upper->fadeTime_ += static_cast<float>(seconds);
        if (upper->fadeTime_ >= upper->fadeLength_) return replace(std::move(upper->fadingOut_));
        TrackEntry& lower = *upper->fadingOut_;
        lower.setTime(static_cast<float>(lower.time_ + seconds));
    }
}

void AnimationState::takeOver(Track& track, std::unique_ptr<TrackEntry> next) {
    TrackEntry& entry = *next;
    auto old = std::exchange(track.current, std::move(next));
    if (!old) return;
    TrackEntry& interrupted = *old;
    entry.fadeLength_ = mixTimes_->get(old->animation_.name, entry.animation_.name);
    if (entry.fadeLength_ > 0) entry.fadingOut_ = std::move(old);
    tell(interrupted, TrackEventKind::Interrupt);
    replace(std::move(old));
}

void AnimationState::replace(std::unique_ptr<TrackEntry> entry) {
    for (const TrackEntry* lower = entry.get(); lower; lower = lower->fadingOut_.get())
        if (lower->started_) lower->animation_.reset(data_->setup, ground_);
    retire(std::move(entry));
}

void AnimationState::retire(std::unique_ptr<TrackEntry> entry) {
    while (entry) {
        auto below = std::move(entry->fadingOut_);
        TrackEntry& retired = *retired_.emplace_back(std::move(entry));
        tell(retired, TrackEventKind::End);
        tell(retired, TrackEventKind::Dispose);
        entry = std::move(below);
    }
}

// Whether the entry still plays undisturbed after everyone has been told.
bool AnimationState::tell(TrackEntry& entry, TrackEventKind kind, const SkeletonEvent* event) {
    if (entry.callback) entry.callback(*this, kind, entry, event);
    if (callback_ && owner_) callback_(*this, kind, entry, event);
    return tracks_[entry.track_].current.get() == &entry && !entry.jumped_;
}

void AnimationState::apply(Skeleton& skeleton) {
    if (&skeleton.getData() != data_.get()) return;
    const bool anyPlays = std::any_of(tracks_.begin(), tracks_.end(), [](const Track& track) { return track.current != nullptr; });
    if (!std::exchange(groundChanged_, false) && !anyPlays) return; // what was stopped before it began is still seen
    skeleton.pose = ground_;
    for (const Track& track : tracks_) {
        if (!track.current) continue;
        if (track.current->fadingOut_) below_ = skeleton.pose;
        pose(*track.current, skeleton.pose);
    }
}

void AnimationState::pose(const TrackEntry& entry, SkeletonPose& result) {
    if (!entry.fadingOut_) return entry.animation_.pose(entry.getTime(), data_->setup, data_->easings, result);
    pose(*entry.fadingOut_, result);
    above_ = below_;
    entry.animation_.pose(entry.getTime(), data_->setup, data_->easings, above_);
    result.mix(above_, entry.fadeTime_ / entry.fadeLength_, data_->boneNames.size());
}

} // namespace engine
