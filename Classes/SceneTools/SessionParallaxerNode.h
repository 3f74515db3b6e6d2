#pragma once

#include "Classes/Gui/Locks/LockersTracker.h"
#include "Classes/Gui/Locks/TrackedLocker.h"
#include "Classes/SceneTools/GestureWatcher.h"
#include "Classes/SceneTools/SessionParallaxerNodeListener.h"
#include "engine/scene/Node.h"

#include <optional>
#include <unordered_map>

class GameSession;
class QVParallaxUnit;

// The camera of a room that is wider than the screen. It moves the session's node sideways, under the finger or for a
// script, and the room's layers the faster the nearer they are: every hundred of a child's z, up to 9900, is a step nearer.
// While it holds a lock, fingers don't move it.
class SessionParallaxerNode : public engine::Node, public GestureWatcher, public LockersTracker, public TrackedLocker {
public:
    enum eInterpolationType { EASE_OUT, LINEAR, EASE_IN_OUT };

    static engine::RefPtr<SessionParallaxerNode> create(GameSession* session);
    SessionParallaxerNode();
    void setGameSession(GameSession* session) { session_ = session; }
    // Once it hangs in the session.
    void initParallaxer();
    void setupParallax();

    void addSessionParallaxerNodeListener(SessionParallaxerNodeListener* listener) { listeners_.add(listener); }
    void delSessionParallaxerNodeListener(SessionParallaxerNodeListener* listener) { listeners_.remove(listener); }

    // --- Moving. A positive delta moves the room to the right; percents run from -1, its left end, to 1.
    void sessionParallaxMoveWithDelta(float delta);
    void stopParallaxMove();
    bool isMoving() const { return moving_ || std::abs(pending_) > moveThreshold_; }
    // At once; not while it moves.
    void alignSession(float percent);
    // One step of the move that is under way; false where that was the last.
    bool sessionParallaxMove(float step);
    float clampDeltaByCheckingBorders(float delta) const;
    engine::Rect getSessionVisibleRect() const;

    // Listeners hear the name when the move has ended. One at a time: others are ignored meanwhile.
    void runCustomSceneScrollWithAlignmentPercent(const std::string& name, float percent);
    void runCustomSceneScrollWithDelta(const std::string& name, float delta);
    void startSceneCustomScroll(const std::string& name, float delta) { runCustomSceneScrollWithDelta(name, delta); }
    void stopSceneCustomScroll();
    bool isCustomSceneScrollActive() const { return !customScroll_.empty(); }

    void setInterpolationType(eInterpolationType type);
    void setParallaxerTimeScale(float scale) { timeScale_ = scale; }
    float getParallaxerTimeScale() const { return timeScale_; }
    void setEnableEvents(bool enabled);
    void setCameraLock(bool locked) { cameraLocked_ = locked; }

    // --- Layers
    // What must be taken off the x of a layer for the room having moved by a delta.
    float calcNodeParallaxShift(int z, float delta) const { return -delta * parallaxFactor(z); }
    // Holds a child back so that it stays on the screen, at least by so much: 1 keeps it still.
    void addParallaxWithSceneNode(engine::Node* node, float minFactor);
    void onChildAdded(engine::Node* node);
    void onChildDeleted(engine::Node* node);
    // For a child that was placed as if the room stood in the middle.
    void actualizePositionForChild(engine::Node* node);

    void update(float seconds) override;

protected:
    ~SessionParallaxerNode() override;

private:
    void onLocked() override;
    void onUnlocked() override { setEnableEvents(true); }
    void onEventListenerTouchesMasterTouchesBegan(Master*, const engine::Touches&, engine::Touch*, engine::Event*) override;
    void onEventListenerTouchesMasterTouchesMoved(Master*, const engine::Touches&, engine::Touch* touch, engine::Event*) override;
    void onEventListenerTouchesMasterTouchesEnded(Master*, const engine::Touches&, engine::Touch* touch, engine::Event*) override;
    void onEventListenerTouchesMasterTouchesCanceled(Master* master, const engine::Touches& touches, engine::Touch* touch, engine::Event* event) override;

    void calculateParallaxDelimiter();
    // How much further than the room a layer moves.
    float parallaxFactor(int z) const;
    float distanceFromMiddle() const;
    void addUnit(engine::Node& node, float shift);
    void shiftLayers(float step);
    float nextStep(float seconds);
    void finishMove();
    void notifyMoveFinished();
    void restoreInterpolation();

    GameSession* session_ = nullptr;
    engine::ListenerList<SessionParallaxerNodeListener> listeners_;
    bool parallaxEnabled_ = true, cameraLocked_ = false, destroying_ = false;
    float leftBorder_ = 0, rightBorder_ = 0; // of the session's x
    float delimiter_ = 100, sensitivity_ = 10;
    std::vector<std::pair<engine::WeakPtr<engine::Node>, QVParallaxUnit*>> units_;
    std::unordered_map<const engine::Node*, float> heldBack_;

    bool moving_ = false, followsFinger_ = false;
    float pending_ = 0; // the way still to go
    float timeScale_ = 3, moveThreshold_ = 10;
    eInterpolationType interpolation_ = EASE_OUT;
    std::optional<eInterpolationType> savedInterpolation_; // during a scripted move
    float easedTotal_ = 0, easedDuration_ = 0, easedRemaining_ = 0;
    std::string customScroll_;
};
