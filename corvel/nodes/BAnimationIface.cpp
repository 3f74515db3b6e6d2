/*
 * Stands between callers and the node's own operations: the methods here remember values, forward
 * them to the node and tell the one listener. Changes of frame, track, looping and state are told
 * only when the value differs. In preset mode a second track and looping flag are written instead,
 * and animIFPlay uses those.
 */
#include "corvel/nodes/BAnimationIface.h"

#include "engine/core/RefCounted.h"

using Listener = BAnimationIfaceListener;

// Whoever hears of an animation may remove its node.
static engine::RefPtr<engine::RefCounted> hold(BAnimationIface* animation) { return dynamic_cast<engine::RefCounted*>(animation); }

void BAnimationIface::animIfaceStateChanged(eAnimationIfaceState state) {
    if (state != AIS_PLAYED && state != AIS_PAUSED) return;
    // Held across all the steps, since a listener told of the stop could drop the last reference
    // before the play.
    const auto alive = hold(this);
    animIFStop();
    animIFPlay();
    if (state == AIS_PAUSED) animIFPause();
}

void BAnimationIface::animIFPlay() {
    const auto alive = hold(this);
    if (presetMode_) animIfacePlay(presetLooped_, presetTrack_);
    else animIfacePlay(looped_, track_);
    tell(&Listener::onAnimIfacePlay);
}

void BAnimationIface::animIFStop() {
    const auto alive = hold(this);
    // Only the node returns to frame 0; frame_ keeps the remembered value for
    // resetDefaultAnimIfaceState.
    if (animIfaceIsSupportFrames()) animIfaceSetCurrentFrame(0);
    animIfaceStop();
    tell(&Listener::onAnimIfaceStop);
}

void BAnimationIface::animIFResume() {
    animIfaceResume();
    tell(&Listener::onAnimIfaceResume);
}

void BAnimationIface::animIFPause() {
    animIfacePause();
    tell(&Listener::onAnimIfacePause);
}

void BAnimationIface::setAnimIFFrame(float frame) {
    if (frame_ != frame) {
        frame_ = frame;
        tell(&Listener::onAnimIfaceFrameChanged, frame);
    }
    // Passed on even when the remembered frame is equal, because the node may have played on
    // since.
    animIfaceSetCurrentFrame(frame);
}

void BAnimationIface::setAnimIFTrackID(const std::string& track) {
    if (!presetMode_) animIfaceSetTrackID(track);
    std::string& place = presetMode_ ? presetTrack_ : track_;
    if (place == track) return;
    place = track;
    tell(&Listener::onAnimIfaceTrackChanged, place);
}

void BAnimationIface::setIsAnimIFLooped(bool looped) {
    bool& place = presetMode_ ? presetLooped_ : looped_;
    if (place != looped) {
        place = looped;
        tell(&Listener::onAnimIfaceLoopedChanged, looped);
    }
    animIfaceSetIsLooped(looped);
}

void BAnimationIface::setAnimIFState(eAnimationIfaceState state) {
    const auto alive = hold(this);
    // Runs for an unchanged state too: setting AIS_PLAYED twice restarts the animation by default,
    // though the listener hears of one change of state.
    animIfaceStateChanged(state);
    if (state_ == state) return;
    state_ = state;
    tell(&Listener::onAnimIfaceStateChanged, state);
}

void BAnimationIface::fillAnimIFTracksList(Tracks& tracks) {
    if (animIfaceIsSupportTracks()) animIfaceFillTracksList(tracks);
}

void BAnimationIface::setAnimIFFistListTrack() {
    Tracks tracks;
    animIfaceFillTracksList(tracks);
    if (!tracks.empty()) setAnimIFTrackID(tracks.front());
}

void BAnimationIface::resetDefaultAnimIfaceState(bool withState) {
    setIsAnimIFLooped(looped_);
    if (animIfaceIsSupportTracks() && !track_.empty()) setAnimIFTrackID(std::string(track_));
    if (withState) setAnimIFState(state_);
    // Comes last, because applying the state stops the animation first and so puts the node at
    // frame 0. A remembered frame 12 set earlier would be lost.
    if (animIfaceIsSupportFrames()) setAnimIFFrame(frame_);
}
