#pragma once

#include <string>
#include <vector>

class BAnimationIface;

// Views store other numbers too; they start nothing.
enum eAnimationIfaceState : int { AIS_PAUSED = 0, AIS_PLAYED = 1 };

class BAnimationIfaceListener {
public:
    virtual ~BAnimationIfaceListener() = default;
    virtual void onAnimIfacePlay(BAnimationIface* animation) {}
    virtual void onAnimIfaceStop(BAnimationIface* animation) {}
    virtual void onAnimIfaceResume(BAnimationIface* animation) {}
    virtual void onAnimIfacePause(BAnimationIface* animation) {}
    virtual void onAnimIfaceFrameChanged(BAnimationIface* animation, float frame) {}
    virtual void onAnimIfaceTrackChanged(BAnimationIface* animation, const std::string& track) {}
    virtual void onAnimIfaceLoopedChanged(BAnimationIface* animation, bool looped) {}
    virtual void onAnimIfaceStateChanged(BAnimationIface* animation, eAnimationIfaceState state) {}
};

// The one way to drive a node that is animated, whatever animates it. Nodes implement the operations
// that begin with animIface; everybody else calls the others.
class BAnimationIface {
public:
    using Tracks = std::vector<std::string>;

    virtual void animIfaceSetIsLooped(bool looped) = 0;
    virtual void animIfacePlay(bool looped, const std::string& track) = 0;
    virtual void animIfaceStop() = 0;
    virtual void animIfaceResume() = 0;
    virtual void animIfacePause() = 0;
    virtual bool animIfaceIsSupportTracks() = 0;
    virtual bool animIfaceIsSupportFrames() = 0;
    virtual bool animIfaceIsFinished() { return false; }
    virtual float animIfaceGetCurrentFrame() { return 0; }
    virtual void animIfaceSetTrackID(const std::string& track) {}
    virtual float animIfaceGetMaxFrame() { return 0; }
    virtual void animIfaceSetCurrentFrame(float frame) {}
    virtual void animIfaceFillTracksList(Tracks& tracks) {}
    // Played: from the start. Paused: standing at the start.
    virtual void animIfaceStateChanged(eAnimationIfaceState state);
    virtual ~BAnimationIface() = default;

    void animIFPlay();
    void animIFStop();
    void animIFResume();
    void animIFPause();

    void setAnimIFFrame(float frame);
    float getAnimIFFrame() const { return frame_; }
    // Without remembering it.
    void setAnimIFCurrentFrame(float frame) { animIfaceSetCurrentFrame(frame); }
    void setAnimIFTrackID(const std::string& track);
    const std::string& getAnimIFTrackID() const { return track_; }
    void setIsAnimIFLooped(bool looped);
    bool isAnimIFLooped() const { return looped_; }
    void setAnimIFState(eAnimationIfaceState state);
    eAnimationIfaceState getAnimIFState() const { return state_; }

    // While it is on, track and looping are only noted down for the next time the animation is played.
    void setIsAnimPresetModeEnabled(bool enabled) { presetMode_ = enabled; }
    bool isAnimPresetModeEnabled() const { return presetMode_; }

    bool isAnimIFSupportTracks() { return animIfaceIsSupportTracks(); }
    bool isAnimIFSupportFrames() { return animIfaceIsSupportFrames(); }
    float getAnimIFMaxFrame() { return animIfaceGetMaxFrame(); }
    float getAnimIFCurrentFrame() { return animIfaceGetCurrentFrame(); }
    bool isAnimIFFinished() { return animIfaceIsFinished(); }
    void fillAnimIFTracksList(Tracks& tracks);
    void setAnimIFFistListTrack();
    // Hands the remembered values to the node once more.
    void resetDefaultAnimIfaceState(bool withState);
    void setAnimationIfaceListener(BAnimationIfaceListener* listener) { animationListener_ = listener; }

private:
    template <class... Parameters, class... Arguments>
    void tell(void (BAnimationIfaceListener::*event)(BAnimationIface*, Parameters...), const Arguments&... arguments) {
        if (animationListener_) (animationListener_->*event)(this, arguments...);
    }

    bool presetMode_ = false;
    float frame_ = 0;
    std::string track_;
    bool looped_ = false;
    eAnimationIfaceState state_ = AIS_PAUSED;
    std::string presetTrack_;
    bool presetLooped_ = false;
    BAnimationIfaceListener* animationListener_ = nullptr;
};
