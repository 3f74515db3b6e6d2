#pragma once

#include "Classes/SceneTools/SessionFreezerListener.h"
#include "corvel/view/BGDView.h"

#include <map>
#include <memory>
#include <vector>

class GameSession;
class SessionSnapshot;

namespace engine {
class Layout;
}

// The answer to tapping blindly in a search scene: too many taps on nothing in too short a time frost the scene over
// for a while, and cost energy. It is the root of the view "FREEZE_CURTAIN".
class SessionFreezer : public BGDView {
public:
    SessionFreezer();
    void setupSession(GameSession* session);

    void addSessionFreezerListener(SessionFreezerListener* listener) { listeners_.add(listener); }
    void delSessionFreezerListener(SessionFreezerListener* listener) { listeners_.remove(listener); }

    // --- Counting. The registrar lies under all that can be tapped, and hears what nobody else has taken.
    void placeTouchRegistrarOnNode(engine::Node* node);
    void setTouchRegistrarEnabled(bool enabled);
    void receiveMistouch();
    void clearMissclickingCount();

    // --- Freezing
    void freezeScene();
    bool isFrozen() const { return state_ == State::Frozen; }
    void unfreezeScene();
    void lockTouch();
    // Ends the freeze too.
    void unlockTouch();

    // The look alone, for as long as is wanted.
    void blurBack();
    void unBlurBack();

    void update(float seconds) override;

protected:
    ~SessionFreezer() override;

private:
    enum class State { Idle, Counting, Frozen };
    struct CircleStart {
        engine::Vec2 position;
        float scale;
        uint8_t opacity;
    };

    void pulseLights();
    void renderGameSessionToTexture();
    void removeBlurSprite();
    std::vector<engine::Node*> circles() const;
    void startCirclesMoving();
    void stopCirclesMoving();
    void initCircle(engine::Node& circle);
    static float getCircleStartTime(const std::string& name);
    void returnCircleToStart(engine::Node& circle);

    GameSession* session_ = nullptr;
    engine::ListenerList<SessionFreezerListener> listeners_;
    State state_ = State::Idle;
    std::vector<float> mistouchAges_;
    float circleTime_;
    bool looping_ = false;
    std::map<std::string, CircleStart> circleStarts_;
    engine::RefPtr<engine::Layout> registrar_, lockLayer_;
    std::unique_ptr<SessionSnapshot> blur_;
    int blurFramesLeft_ = 0;
};
