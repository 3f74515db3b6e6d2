#pragma once

#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Hints/HintVisualComponentBase.h"
#include "Classes/SceneTools/SessionParallaxerNodeListener.h"

#include <cfloat>
#include <optional>
#include <span>

class GameContainer;
class SessionParallaxerNode;

// Scrolls the room until what a hint points at is in view.
class SceneAlignmentComp : public HintVisualComponentBase, public SessionParallaxerNodeListener, public MSGTouchesLockProvider {
public:
    static engine::RefPtr<SceneAlignmentComp> create() { return engine::RefPtr<SceneAlignmentComp>::adopt(new SceneAlignmentComp); }

    // What brings points of a container into view, clear of the HUD, after closing the close-up that covers it.
    // Null where there is nothing to do. The middle, in the room's space, tells which edge of the screen they come in at.
    static Ptr bringIntoView(const GameContainer& container, std::vector<engine::Vec2> worldPoints, float middleX);

    // The least that a room must move to show all between two of its places; what is too wide is centred.
    static float calcShift(const engine::Rect& visible, float left, float right);

    void addAlignmentPointXPos(float worldX);
    void addAlignmentPoints(std::span<const engine::Vec2> worldPoints);
    void addAlignmentOf(const SceneAlignmentComp& other);
    // The outermost two, in the room's space.
    const std::vector<float>& getBorederPointsXPos() const { return borders_; }
    bool isNeedAlignment() const { return std::abs(calcSceneAlignmentShift()) > FLT_EPSILON; }

private:
    SceneAlignmentComp() : HintVisualComponentBase(HINT_COMP_SCENE_ALIGNMENT) {}

    static SessionParallaxerNode* getParallaxer();
    void addBorder(float x);
    float calcSceneAlignmentShift() const;

    void onStartExecuting() override;
    void onSessionParallaxerFinishMove(const engine::Vec2&) override { onFinishExecuting(); }
    void onCleanup() override;

    std::vector<float> borders_;
    engine::WeakPtr<SessionParallaxerNode> moving_;
    std::optional<float> savedTimeScale_;
};
