#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/SceneTools/GestureWatcher.h"
#include "Classes/SceneTools/SessionZoomerNodeListener.h"
#include "engine/scene/Node.h"

class GameSession;

// The camera of a hidden-object scene. A pinch or the wheel switches the session's node between its base scale and the
// largest; zoomed in, one finger pans it.
class SessionZoomerNode : public engine::Node, public AudioProvider, public GestureWatcher, public MSGTouchesLockProvider {
public:
    struct sAnimScaleData {
        engine::Vec2 point;
        float scale = 1, duration = 0;
    };

    // The rectangle's origin is where the session's node rests, its size what it must always cover.
    static engine::RefPtr<SessionZoomerNode> create(GameSession* session, const engine::Rect& zoomRect);
    SessionZoomerNode();
    void setSession(GameSession* session);
    void setZoomRect(const engine::Rect& rect) { zoomRect_ = rect; }
    void initZoomer() { setEnableEvents(true); }

    void addSessionZoomerNodeListener(SessionZoomerNodeListener* listener) { listeners_.add(listener); }
    void delSessionZoomerNodeListener(SessionZoomerNodeListener* listener) { listeners_.remove(listener); }

    void setEnableEvents(bool enabled);
    // Inactive, it stands still and ignores what it hears.
    void setIsZoomerActive(bool active);

    // Set as factors of the base scale, read as scales.
    void setScaleRangeMin(float factor) { minScale_ = baseScale_ * factor; }
    void setScaleRangeMax(float factor) { maxScale_ = baseScale_ * factor; }
    float getScaleRangeMin() const { return minScale_; }
    float getScaleRangeMax() const { return maxScale_; }
    float getSessionBaseScale() const { return baseScale_; }
    engine::Vec2 getMoveRangeMinWithScale(float scale) const;
    engine::Vec2 getMoveRangeMaxWithScale(float scale) const;

    bool isSessionZoomed() const;
    bool isInAction() const { return actionsCount_ != 0; }
    bool isZoomerInScale() const;
    void incActionsCount() { ++actionsCount_; }
    void decActionsCount() { actionsCount_ = std::max(actionsCount_ - 1, 0); }

    // All the way up or down, by the delta's sign, around a point that stays where it is.
    void setScaleForNode(float delta, const engine::Vec2& focus, float duration);
    void runSessionScaleAction(float duration, float scale);
    void runSessionMoveAction(float duration, const engine::Vec2& point);
    // Back to the whole scene; true where it was zoomed. Not while a close-up is open.
    bool normalizeSessionPosAndScale(float duration, float delay, bool reactivate);
    void stopAllMove();
    void stopZoomNodeActionsStartedByZoomer();
    // After somebody else has moved the session's node.
    void updateNodePosAndScale();

    // Steps nearer as for a close-up, and back.
    void pushAnimateScaleUp();
    void popAnimateScaleDown();
    sAnimScaleData calcualteAnimScaleData() const;

    void update(float seconds) override;

private:
    void onEventListenerTouchesMasterTouchesBegan(Master*, const engine::Touches& touches, engine::Touch*, engine::Event*) override;
    void onEventListenerTouchesMasterTouchesMoved(Master*, const engine::Touches& touches, engine::Touch*, engine::Event*) override;
    void onEventListenerTouchesMasterTouchesEnded(Master*, const engine::Touches& touches, engine::Touch*, engine::Event*) override;
    void onEventListenerTouchesMasterTouchesCanceled(Master*, const engine::Touches&, engine::Touch*, engine::Event*) override { endGesture(); }
    void onMouseScroll(engine::MouseEvent& event);

    bool isListening() const { return session_ && active_ && !isZoomerInScale(); }
    void pan(const engine::Touch& touch);
    void pinch(const engine::Touches& touches);
    void endGesture();
    float magnification(float scale) const { return std::max(scale / baseScale_, 1.0f); }
    engine::Vec2 clampPosition(const engine::Vec2& position, float scale) const;
    float clampScaleStep(float step) const;
    // Each side of a mirrored scene keeps its sign.
    engine::Vec2 withSessionsSigns(float scale) const;
    void notifyZoomStarted(bool up);
    void notifyZoomEnded(bool up);
    void onZoomFinished(bool up);

    GameSession* session_ = nullptr;
    engine::ListenerList<SessionZoomerNodeListener> listeners_;
    engine::Rect zoomRect_;
    // Where the session's node will be once its actions are over.
    engine::Vec2 sessionPosition_;
    float sessionScale_ = 1;
    float baseScale_ = 1, minScale_ = 1, maxScale_ = 3;
    bool active_ = true, atBase_ = true;
    int actionsCount_ = 0;

    bool gestureStarted_ = false, gliding_ = false;
    float travel_ = 0, pinchTotal_ = 0;
    engine::Vec2 lastPanMove_, panVelocity_, glideVelocity_; // a frame
    std::vector<sAnimScaleData> scaleSteps_;
};
