#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"

class QVTutorialArrow;

// A lock to pick. The pick slides under a row of pins and lifts them; they stay up only in a secret order.
// It turns about its anchor, which keeps its place: so it slides by changing the anchor, to the right as that gets smaller.
class MGKatSuitcase : public MGSessionLogic {
public:
    bool isTouchLocked() const { return touchLocked_; }
    // The anchor at which the pick is under the next pin of the order.
    float getNextFixAnchor() const { return lockpickFixAnchors_[static_cast<size_t>(expectedPin() - 1)]; }
    size_t getSecretIndex() const { return secretIndex_; }

protected:
    struct sPinData {
        Node* pin;
        std::vector<Vec2> contact; // in the block's space, as the view placed the pin
        std::vector<Node*> springs;
        bool fixed = false;

        float y() const;
        float height() const;
    };

    // What the pick does when a gesture is over; may be null.
    virtual TimedAction getMoveUnderPinFunc() { return nullptr; }
    virtual bool isPickedWrongPin(int index) const;
    virtual bool checkContactPoint(const Vec2& point) const { return point.x > 0; }
    virtual void achieveWin();

    // Counted from 1; 0 once all are set.
    int expectedPin() const { return isGameWin() ? 0 : secretSequence_[secretIndex_]; }

    Node* lockpick_ = nullptr;
    std::vector<float> lockpickFixAnchors_;
    std::vector<sPinData> pins_;

private:
    enum eLockGesture { GESTURE_NONE, GESTURE_TOUCHED, GESTURE_SLIDE, GESTURE_LIFT, GESTURE_UNDECIDED };
    enum ActionTag { HelpLoop, Fall };
    struct Support {
        Vec2 point;
        float base; // the height of the pin on it
    };

    static constexpr Flag pinsDropped{"PINS_DROPPED"};
    static constexpr Saved<int> savedSecretIndex{"SECRET_INDEX"};

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void initMGParams();
    void initPinsData();
    bool isPlayable() const;
    void loadMGState();
    void setSecretIndex(size_t index);
    bool isGameWin() const { return secretIndex_ >= secretSequence_.size(); }

    // --- Gestures
    bool onTouchBegan(const Touch& touch);
    void onTouchMoved(const Touch& touch);
    void onTouchEnded(bool cancelled);
    void readGesture(const Touch& touch);
    void beginGesture(const Vec2& way);
    void liftBy(const Touch& touch);
    void lockpickMove(const Touch& touch);
    void setAnchorX(float x);
    void setIsTouchLock(bool locked);
    void helpPointerAnimationPlay();
    void stopHelpPointer();
    void switchHelpPointer(Name learnt, Name next);

    // --- Playing by itself, and winning
    void onBtnMGSkipConfirmClicked() override { payForSkip(); }
    void runMGSkipBehavior() override;
    void startAutoPlay();
    void nextAutoStep();
    void autoLockpickMove();
    void autoLockpickRotate();
    void winMG();

    // --- Pick and pins
    float leverLength() const;
    float topFor(const sPinData& pin) const { return topLine_ - pin.height(); }
    float highestSetPosition() const;
    std::vector<Vec2> getLockpickContactVertices() const;
    static Support supportOf(const sPinData& pin, const std::vector<Vec2>& pick);
    float heightOn(const sPinData& pin, float base) const;
    bool isCarried(const sPinData& pin, float base) const;
    void lockpickRotate(float amount);
    bool pinsMoveUpAllowed() const;
    bool pinsMoveUp();
    void onExpectedPinAtTop(sPinData& pin, bool isHeld);
    void pinsMoveDown();
    void pinsDrop();
    void lockpickDrop();
    void startFall(const sPinData& pin, float depth, float bounce, float seconds);
    void followFalls();
    void updatePinsAndSprings();
    void setPinFixed(sPinData& pin, bool fixed);
    void placePin(const sPinData& pin, float y);
    void drawSpringForPin(const sPinData& pin) const;

    // --- Sounds
    void onPinStartedRaising();
    void onLockpickStartedMoving();
    void playAlone(Name sound);
    void stopAllMGSounds();

    Node* lock_ = nullptr;
    Node* pinsBlock_ = nullptr;
    QVTutorialArrow* helpPointer_ = nullptr;
    std::vector<Vec2> lockpickContact_;

    std::vector<int> secretSequence_;
    std::vector<float> lockpickRotateTime_, skipLockpickRotateTime_; // for a quarter turn under the last pin, and under the first
    int pinsCount_ = 0;
    float restLine_ = 0, topLine_ = 0;
    float pinsDropMaxTime_ = 0.35f, skipLockpickMoveTime_ = 0.15f, gravityFactor_ = 1.1f;
    float nextHelpPointerAnimationDelay_ = 2, winLightAnimationTime_ = 0.35f;
    float springCompression_ = 0, springMaxRotate_ = 0, pickSensitive_ = 5, checkSensitive_ = 25;
    bool alignHighlights_ = true;

    size_t secretIndex_ = 0;
    int pushedPinIndex_ = -1;
    eLockGesture gestureState_ = GESTURE_NONE;
    Vec2 gestureOrigin_;
    float liftDirection_ = 0;
    bool touchLocked_ = true, autoPlay_ = false, bounceSoundPlayed_ = false;
};
