#pragma once

#include "corvel/nodes/BAnimationIface.h"
#include "engine/scene/Node.h"

class QVSeqAnimation;
struct sPackFrame;
namespace engine {
class Sprite;
}

// How a frame is fitted to the node's size. Numbered as views store them.
enum class eQVSeqAnimationAdjustment { NONE, PROP_DOWNSCALE, PROP_FULL, FULL };

class QVSeqAnimationListener {
public:
    virtual ~QVSeqAnimationListener() = default;
    virtual void onQVSeqAnimationStarted(QVSeqAnimation* animation) {}
    virtual void onQVSeqAnimationFinished(QVSeqAnimation* animation) {}
    virtual void onQVSeqAnimationFrameChanged(QVSeqAnimation* animation, int index, const std::string& name) {}
};

// Shows the frames of a texture pack one after another, in the order of their names.
class QVSeqAnimation : public engine::Node, public BAnimationIface {
public:
    // Null for a pack without frames.
    static engine::RefPtr<QVSeqAnimation> create(const std::string& resourceID);
    QVSeqAnimation();
    bool init(const std::string& resourceID);

    void setQVSeqAnimationListener(QVSeqAnimationListener* listener) { listener_ = listener; }
    void play();
    // Back at the first frame.
    void stop();

    void setIsPlayBackwards(bool backwards);
    bool isPlayBackwards() const { return backwards_; }
    void setIsLooped(bool looped) { looped_ = looped; }
    bool isLooped() const { return looped_; }
    // Each frame fades in and out for twice this part of its time.
    void setCrossFadePercent(float part);
    float getCrossFadePercent() const { return crossFade_; }
    // Of one pass, in seconds.
    void setFullTime(float seconds);
    float getFullTime() const { return fullTime_; }
    void setCurTime(float seconds);
    float getCurTime() const { return time_; }
    void setAdjustment(eQVSeqAnimationAdjustment adjustment);
    eQVSeqAnimationAdjustment getAdjustment() const { return adjustment_; }

    void setContentSize(const engine::Size& size) override;
    void onEnter() override;
    void update(float seconds) override;

    // Its frames, in the sense of the interface, are seconds.
    void animIfaceSetIsLooped(bool looped) override { setIsLooped(looped); }
    void animIfacePlay(bool looped, const std::string&) override;
    void animIfaceStop() override { stop(); }
    void animIfaceResume() override { paused_ = false; }
    void animIfacePause() override { paused_ = true; }
    bool animIfaceIsSupportTracks() override { return false; }
    bool animIfaceIsSupportFrames() override { return true; }
    float animIfaceGetCurrentFrame() override { return time_; }
    float animIfaceGetMaxFrame() override { return fullTime_; }
    bool animIfaceIsFinished() override { return !playing_; }
    void animIfaceSetCurrentFrame(float seconds) override { setCurTime(seconds); }

protected:
    ~QVSeqAnimation() override;

private:
    using Node::init;
    void updateAnimState(bool force);
    void updateAnimAdjustment();
    uint8_t crossFadeOpacity() const;

    std::vector<sPackFrame> frames_;
    engine::RefPtr<engine::Sprite> sprite_;
    QVSeqAnimationListener* listener_ = nullptr;
    eQVSeqAnimationAdjustment adjustment_ = eQVSeqAnimationAdjustment::NONE;
    int shownFrame_ = -1;
    bool playing_ = false, paused_ = false, backwards_ = false, looped_ = false;
    float crossFade_ = 0.1f, fullTime_ = 3, time_ = 0;
};
