#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"

#include <map>

// A photograph lies over the place that it shows. The player slides it aside, compares, and marks on it what has changed.
class MGBoathouse : public MGSessionLogic {
public:
    // Null when all are marked.
    Node* getUnmarkedObject() const;

private:
    struct sSearchObject {
        Node *mainNode, *markNode;
    };

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void runMGSkipBehavior() override;
    void onCatcherMoved(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickCanceled(QVCatcherNode*, Touch*, Event*) override { endDrag(); }

    void initParams();
    void initPhotoPositions();
    void updatePhotoState();
    void endDrag();
    void slideOn();
    void onPhotoTouched(const Vec2& point);
    void checkIsMGComplete();
    void win();
    void runFinalSequence();
    void onPhotoDockToCenterFinish();
    void showClosingText();
    void playRandomDrawSound() { playAnySound("BOATHOUSE_DRAW", 1, 4); }
    float getDockDuration(float from, float to) const;
    static std::string getObjectSaveID(Name object);
    static bool isFound(Name object) { return Flag{getObjectSaveID(object).c_str()}; }

    std::map<std::string, sSearchObject> objects_;
    Node* photo_ = nullptr;
    float deadZone_ = 10, invisiblePercent_ = 0, photoScale_ = 1, moveSpeed_ = 0, slideDuration_ = 0;
    float minX_ = 0, maxX_ = 0, centreX_ = 0;
    int direction_ = 0; // -1 to the left, 1 to the right
    bool dragging_ = false, closingTextShown_ = false;
};
