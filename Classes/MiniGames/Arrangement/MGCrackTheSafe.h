#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"

// Four reels of five pictures must show their targets. Each of four handles turns several of them, some against the finger.
class MGCrackTheSafe : public MGSessionLogic {
public:
    static constexpr size_t setCount = 4;
    static constexpr int picturesPerSet = 5;
    // For each set: 1 follows the finger, 0 stays still, -1 goes against it.
    using Scheme = std::array<int, setCount>;

    struct PictureSet {
        std::array<Node*, picturesPerSet> pictures{}; // from the bottom up, and round
        int centre = 0, target = 0;
        Vec2 base;

        // The shortest way to the target; up is positive.
        int stepsToGo() const { return (centre - target + picturesPerSet + 2) % picturesPerSet - 2; }
        void turn(int step) { centre = (centre - step + picturesPerSet) % picturesPerSet; }
    };

    const std::array<PictureSet, setCount>& getPictureSets() const { return sets_; }
    const std::array<Scheme, setCount>& getMovingSchemes() const { return movingSchemes_; }

private:
    static constexpr Flag previewShown{"PREVIEW_SHOWN"}, arrangementSaved{"MG_SAVED"}, doorUnlocked{"SAFE_DOOR_UNLOCKED"};
    static constexpr Saved<int> shiftsCount{"SHIFTS_COUNT"};

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    bool setupPictures();
    void setupControls();
    void preview();

    void updatePositions(PictureSet& set, float offset) const;
    void slide(PictureSet& set, float seconds, float distance) const;
    void movePictureSet(PictureSet& set, int steps, const Sequel& done = {});
    float offsetOf(size_t set) const;
    void fixate();

    void onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherMoved(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickUp(QVCatcherNode*, Touch*, Event*) override { onClickUp(); }
    void onCatcherClickCanceled(QVCatcherNode*, Touch*, Event*) override { onClickUp(); }
    void onClickUp();
    void save() const;

    bool checkWinCondition() const;
    void unlockDoor();
    void finishAction();
    void runMGSkipBehavior() override;

    std::array<PictureSet, setCount> sets_;
    std::array<Scheme, setCount> movingSchemes_{};
    float pictureHeight_ = 0, shiftThreshold_ = 0, maxOffset_ = 0;
    const Scheme* heldScheme_ = nullptr;
    float pulled_ = 0; // how far up the held handle has gone
};
