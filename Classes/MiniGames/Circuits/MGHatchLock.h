#pragma once

#include "Classes/MiniGames/Circuits/GearTrain.h"
#include "Classes/MiniGames/MGSessionLogic.h"

#include <array>

// Loose gears go onto pegs until the handle drives the gears of both bolts; turning it anticlockwise then draws the bolts back.
// A bolt slides by its anchor, from 0.5 down.
class MGHatchLock : public MGSessionLogic {
public:
    struct sAttachPoint {
        Node* node;
        int maxSize, finSize;
        std::vector<float> defaultGearDegrees = {}; // by the gear's size
        float getDegree(int size) const { return size >= 0 && size < std::ssize(defaultGearDegrees) ? defaultGearDegrees[static_cast<size_t>(size)] : 0; }
    };
    struct sGear {
        Node *node, *silhouette, *shadow, *homeNode;
        int size = 0, attachZOrder = 0, zeroZOrder = 0;
        bool touchable = false;
        float radius = 0, degreePerTooth = 360;
        Vec2 shadowOffset = {}, lastPosition = {};
        const sAttachPoint* attachPoint = nullptr;
        int sense = 0; // of its turning while the chain does; see gears::drive
        gears::Wheel getWheel() const { return {lastPosition, radius, attachPoint || !touchable}; }
    };
    // The "fin_size" of a peg that the solution leaves empty.
    static constexpr int staysEmpty = 3;

    const std::vector<sGear>& getGears() const { return gears_; }
    const std::vector<sAttachPoint>& getAttachPoints() const { return attachPoints_; }
    const sGear* getGearOn(const sAttachPoint& point) const;
    bool isTurningByItself() const { return isAutoRotating_ || isBusy_; }

private:
    struct sLock {
        const char *clip, *bolt, *gearName, *saveKey;
        Node* node = nullptr;
        sGear* gear = nullptr;
        bool linked = false;
        int sense = -1; // of its gear when it was last driven
        float getAnchor() const { return node->getAnchorPoint().x; }
    };

    static constexpr Flag saveDataInited{"SAVE_DATA_INITED"};
    static constexpr Saved<int> placeGearCounter{"PLACE_GEAR_COUNTER"}, handleMovedCounter{"HANDLE_MOVED_COUNTER"};
    static constexpr float lockedAnchor = 0.5f, onTheSpot = 25;
    static constexpr int opening = -1, closing = 1, landingTag = 2;

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherMoved(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickUp(QVCatcherNode*, Touch*, Event*) override { onHandleReleased(); }
    void onCatcherClickCanceled(QVCatcherNode*, Touch*, Event*) override { onHandleReleased(); }
    void runMGSkipBehavior() override;

    // --- Opening, saving and the end
    void initGears();
    bool initLocks();
    void initAttachPoints();
    void updateAttachedGear();
    void loadData();
    void saveAllData() const;
    void saveDataGear(const sGear& gear) const;
    void putGearsRight();
    void openByItself();
    void runFinalSequence();
    void sendUniqueMetrics(int unsavedTurns);

    // --- Turning
    std::vector<int> drive(const sGear& driver) const;
    void checkGraph();
    void rotate(const sGear& gear, float angle) const;
    void turnChain(float teeth);
    void alignChain();
    void stopRotateCogs();
    bool isHandleFree(const QVCatcherNode* catcher) const;
    void onHandleReleased();
    void shiftLocks(float teeth);
    void springBack();
    void returnLocksToInitState();
    void runChain(int direction, float endAnchor, Sequel sequel);
    void playTurnSound(float interval);
    void showHint(Name textID);
    void dismissHint();

    // --- Placing gears
    const sAttachPoint* closeAttachPoint(const sGear& gear) const;
    bool onTouchBegan(const Touch& touch);
    void onTouchMoved(const Touch& touch);
    void onTouchEnded();
    bool isDropBlocked(const sAttachPoint& point) const;
    void showSilhouette();
    void offAllSilhouettes();
    void moveToDest(sGear& gear, const Vec2& place, int zOrder);
    void flyByItself(sGear& gear, const Vec2& place, int zOrder);

    std::vector<sGear> gears_;
    std::vector<sAttachPoint> attachPoints_;
    std::array<sLock, 2> locks_{{{"upper_lock_clip", "upper_lock", "gear_50_1", "UPPER_LOCK_ANCHOR"}, {"down_lock_clip", "down_lock", "gear_50_2", "BOTTOM_LOCK_ANCHOR"}}};
    sGear *mainGear_ = nullptr, *draggedGear_ = nullptr;
    std::array<Node*, 2> handleNodes_{};
    Vec2 lastHandlePoint_;
    float catcherRadius_ = 0, rotateSpeed_ = 0, skipSpeed_ = 0, rotateAngleThreshold_ = 0.5f, soundDelay_ = 0, lockFinalAnchor_ = 0.5f;
    float toothDepth_ = 0, anchorPerTooth_ = 0;
    bool playable_ = false, isBusy_ = false, handleMoved_ = false, isAutoRotating_ = false, isHintShown_ = false, metricsSent_ = false;
};
