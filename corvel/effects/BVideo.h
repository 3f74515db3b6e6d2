#pragma once

#include "corvel/effects/FactoryPlayer.h"
#include "corvel/nodes/BAnimationIface.h"
#include "engine/core/ListenerList.h"
#include "engine/render/Sprite.h"

// Hears of a video, by the path it was loaded from.
class BVideoListener {
public:
    virtual void onVideoStart(const std::string& path) {}
    virtual void onVideoEnd(const std::string& path) {}
    virtual ~BVideoListener() = default;
};

// Shows a Theora video, as large as the node is.
class BVideo : public engine::Sprite, public BAnimationIface {
public:
    static engine::RefPtr<BVideo> create() { return engine::make<BVideo>(); }
    void onEnter() override;

    // Shows the first picture and takes its size. Where there is none, the node stays empty.
    bool load(const std::string& path);
    // The three do nothing without a video; one that has ended needs a stop before it plays again.
    void play(bool looped);
    void stop();
    void pauseVideo() { videoPaused_ = true; }
    void resumeVideo() { videoPaused_ = false; }
    bool isPause() const { return videoPaused_; }
    // Counts from the next play.
    void setLooped(bool looped) { looped_ = looped; }
    bool isLooped() const { return looped_; }
    int getCurrentFrame() const { return player_->GetCurrentFrame(); }
    // Decodes on another thread from now on, for videos that would cost the frame too much.
    void enableMultyThread();

    // What was set here, whatever size the node has taken since; -1 before.
    void setSize(const engine::Size& size);
    const engine::Size& getSize() const { return size_; }

    bool AddListener(BVideoListener* listener) { return videoListeners_.add(listener); }
    bool DelListener(BVideoListener* listener) { return videoListeners_.remove(listener); }

    void setAnchorPoint(const engine::Vec2& anchor) override;
    void enableAnchorPointModification(bool enabled) { anchorFree_ = enabled; }

    void update(float seconds) override;
    void draw(engine::Renderer& renderer, const engine::Mat4& transform) override;

    void animIfaceSetIsLooped(bool looped) override { setLooped(looped); }
    void animIfacePlay(bool looped, const std::string&) override { play(looped); }
    void animIfaceStop() override { stop(); }
    void animIfaceResume() override { resumeVideo(); }
    void animIfacePause() override { pauseVideo(); }
    bool animIfaceIsSupportTracks() override { return false; }
    bool animIfaceIsSupportFrames() override { return false; }

private:
    const std::unique_ptr<BVideoPlayerIntarface> player_ = FactoryPlayer::CreatePlayer("THEORA");
    std::string path_;
    engine::Size size_{-1, -1};
    int shownFrame_ = -1;
    bool looped_ = false, videoPaused_ = false, anchorFree_ = true;
    bool startTold_ = false, endTold_ = false; // since the last play
    engine::ListenerList<BVideoListener> videoListeners_;
};
