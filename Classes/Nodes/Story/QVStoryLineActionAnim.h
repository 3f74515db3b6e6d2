#pragma once

#include "Classes/Nodes/Story/StoryGate.h"
#include "corvel/nodes/BDrawNode.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/input/Events.h"

#include <string>
#include <vector>

// A skeleton that idles, acts when it is tapped, and then idles in another way, for a stretch of the story.
// Each phase names one animation for each track of the skeleton, joined by "|": "_" is none, and an empty name leaves the track alone.
class QVStoryLineActionAnim : public BSpineAnimation, public StoryGate {
public:
    // Where it can be tapped. Views store the numbers.
    enum eDrawNodeType { NONE, RECT, POLY };

    QVStoryLineActionAnim();

    // False where the story has passed it.
    bool isWillBeTriggered() const { return !hasGone(); }

    // Reported when the action begins and when it ends.
    void setStartSP(const std::string& point) { startPoint_ = point; }
    const std::string& getStartSP() const { return startPoint_; }
    void setFinishSP(const std::string& point) { finishPoint_ = point; }
    const std::string& getFinishSP() const { return finishPoint_; }

    // Animations that loop on through all phases.
    void setInfiniteTrack(const std::string& names) { infinite_ = names; }
    const std::string& getInfiniteTrack() const { return infinite_; }
    void setStartTrack(const std::string& names) { start_ = names; }
    const std::string& getStartTrack() const { return start_; }
    void setActionTrack(const std::string& names) { action_ = names; }
    const std::string& getActionTrack() const { return action_; }
    void setFinalTrack(const std::string& names) { final_ = names; }
    const std::string& getFinalTrack() const { return final_; }
    // Whether it can be tapped again after its action.
    void setIsAnimSequenceLooped(bool looped) { sequenceLooped_ = looped; }
    bool isAnimSequenceLooped() const { return sequenceLooped_; }

    // The name of a teleport beside it, which a tap on it takes too.
    void setSceneTeleport(const std::string& name) { sceneTeleport_ = name; }
    const std::string& getSceneTeleport() const { return sceneTeleport_; }
    // Only kept for the view's file: its taps always reach what lies below.
    void setSwallowTouches(bool swallow) { swallowTouches_ = swallow; }
    bool isSwallowTouches() const { return swallowTouches_; }

    void setDrawType(eDrawNodeType type);
    eDrawNodeType getDrawType() const { return drawType_; }
    // The rectangle, as fractions of the content size.
    void setRelativeDrawInfo(const BValue& info);
    BValue getRelativeDrawInfo() const { return drawType_ == RECT ? outline_->getRelativeDrawInfo() : BValue(); }
    void setIsDrawVisible(bool visible) { outline_->setVisible(visible); }
    bool isDrawVisible() const { return outline_->isVisible(); }

    void setContentSize(const engine::Size& size) override;
    void onNodeSetup() override;
    void onStoryPointReached(const std::string& point) override;
    void onAnimationStateEvent(engine::TrackEventKind kind, engine::TrackEntry* entry, const engine::SkeletonEvent* event) override;

private:
    void redrawRenderer();
    bool checkTouchPos(const engine::Vec2& world) const { return outline_->checkTouchWorldPos(world); }
    void onTouchEnded(engine::Touch& touch, engine::Event& event);
    void playInstead(int track, const std::string& name, bool looped);
    void finishAction();

    engine::RefPtr<BDrawNode> outline_; // a child
    eDrawNodeType drawType_ = NONE;
    std::string startPoint_, finishPoint_, sceneTeleport_;
    std::string infinite_, start_, action_, final_;
    bool ready_ = true, sequenceLooped_ = true, swallowTouches_ = true;
};
