#pragma once

#include "Classes/Nodes/Story/StoryGate.h"
#include "engine/input/Events.h"
#include "engine/render/Sprite.h"

// A picture that plays one of its action tracks when it is tapped, for a stretch of the story.
class QVStoryLineActionTrack : public engine::Sprite, private engine::NodeExtListener, public StoryGate {
public:
    QVStoryLineActionTrack();

    void setActionTrackID(const std::string& track) { actionTrackID_ = track; }
    const std::string& getActionTrackID() const { return actionTrackID_; }
    // Only kept for the view's file: the track can always be played again.
    void setIsAnimSequenceLooped(bool looped) { sequenceLooped_ = looped; }
    bool isAnimSequenceLooped() const { return sequenceLooped_; }
    void setSwallowTouches(bool swallow) { touches_->setSwallowing(swallow); }
    bool isSwallowTouches() const { return touches_->isSwallowing(); }

    void onNodeSetup() override;
    void onStoryPointReached(const std::string& point) override;

private:
    bool checkTouchPos(const engine::Vec2& world);
    void onTouchEnded(const engine::Touch& touch);
    void onNodeExtActionTrackCompleted(engine::NodeExt*, const std::string& track) override;

    engine::RefPtr<engine::TouchListener> touches_ = engine::TouchListener::create();
    std::string actionTrackID_;
    bool ready_ = true, sequenceLooped_ = true;
};
