#pragma once

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Story/Goal.h"
#include "corvel/nodes/BSpineAnimation.h"

// One place on the phone's map. It finds its look by itself: locked or named, where the player is, where there is something to do.
class QVMapLocationNode : public engine::Node, private QVCatcherNodeListener, private BSpineAnimationListener {
public:
    static engine::RefPtr<QVMapLocationNode> create() { return engine::make<QVMapLocationNode>(); }
    // Held by its middle, which views therefore leave out.
    QVMapLocationNode() { setAnchorPoint({0.5f, 0.5f}); }

    void setLocationSceneID(const std::string& id);
    const std::string& getLocationSceneID() const { return sceneID_; }
    bool isLocationUnlocked() const { return unlockGoal_.isReached(); }

    // Whenever the map is shown, or the story has moved on.
    void updateLocationView();
    void setLocationBackgroundColorModifier(const engine::Color4F& modifier);
    engine::Color4F getLocationBackgroundDrawColor() const;
    void setLocationTouchEnabled(bool enabled);

    // Of its name.
    engine::Vec2 getLocationWorldPos() const;
    // To its outline, in the outline's own units; 0 inside.
    float getDistToLocationFromPos(const engine::Vec2& world) const;
    BSpineAnimation* getNotePoint() const { return notePoint_.get(); }
    engine::Node* getPosPointAnim() const { return positionPoint_.get(); }

    void onNodeAddChild(engine::Node* child, const std::string& name, int tag) override;
    void onNodeSetup() override;

protected:
    ~QVMapLocationNode() override;

private:
    void onQVCatcherNodeTouchEnded(QVCatcherNode*, eQVCatcherType, engine::Touch*, engine::Event*) override { tapped_ = true; }
    void onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) override;

    bool isPlayerHere() const;
    void liftAboveMap(engine::Node* marker);
    void updateLocationBackgroundColor();
    void updateLocationLabelString();
    void updateLocationNotePointPosition();
    void updateLocationUnlockGoal();

    std::string sceneID_;
    Goal unlockGoal_;
    bool tapped_ = false;
    engine::Color4F colorModifier_;
    std::vector<engine::Vec2> outline_;
    engine::WeakPtr<QVCatcherNode> background_;
    engine::WeakPtr<BDrawNode> passage_;
    engine::WeakPtr<BSpineAnimation> notePoint_;
    engine::WeakPtr<engine::Node> positionPoint_, nameLabel_, lock_;
};
