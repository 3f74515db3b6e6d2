#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"

#include <list>
#include <optional>

// A jigsaw of burnt scraps. Pieces that are dropped where they belong beside each other dock, and move as one part from then on.
// A piece knows its neighbours by sockets: children of their names, which stand where those belong.
class MGBurntPicture : public MGSessionLogic {
public:
    struct sSinglePiece {
        Node* node;
        int number, viewZOrder;
        Vec2 viewPosition;
        std::optional<Vec2> destination = {}; // while it docks
        Vec2 getRestingPlace() const { return destination.value_or(node->getPosition()); }
    };
    using sPicturePart = std::vector<sSinglePiece>;

    const std::list<sPicturePart>& getParts() const { return parts_; }
    static Node* getSocket(const sSinglePiece& of, const sSinglePiece& neighbour);

private:
    static constexpr Flag firstTimeInit{"FIRST_TIME_INIT"};
    static constexpr Saved<int> connectCount{"CONNECT_COUNT"};

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void runMGSkipBehavior() override;

    void initMGParams();
    sPicturePart collectPieces() const;
    void firstPicturePartsInit(const sPicturePart& pieces);
    void loadPictureParts(const sPicturePart& pieces);
    void savePicturePartsInfo() const;

    bool onTouchBegan(const Touch& touch);
    void onTouchEnded(const Touch& touch);
    sPicturePart* getPicturePartForDragByTouch(const Vec2& place);
    void stopDragPicturePart();
    bool isOutsideScreen(const sPicturePart& part) const;
    Vec2 getMoveDeltaForPartFlyBack(const sPicturePart& part) const;
    void flyDraggedPartToClosestPos();
    Vec2 getScreenCentre() const;

    void mergeDraggedPartWithCorrectParts(const Vec2& finger);
    bool checkPicturePartForMerge(const sPicturePart& part, const Vec2& finger) const;
    std::optional<Vec2> getDeltaToMovePartForDock(const sPicturePart& moving, const sPicturePart& target) const;
    void dockPicturePartToAnother(sPicturePart& moving, const sPicturePart& target);
    void onDockAnimationFinished();

    void checkForWin();
    void runFinalSequence();
    void dockNextPartOnSkip(size_t index);
    void playRandomDropSound() { playAnySound("MG_BURNED_PICTURE_BACK", 1, 5); }

    Node* assembled_ = nullptr;
    std::vector<Vec2> screenPolygon_;
    std::list<sPicturePart> parts_;
    sPicturePart* dragged_ = nullptr;
    sPicturePart skipOrder_;
    Vec2 dragOffset_;
    float flyToCenterSpeed_ = 0, centerThreshold_ = 0, flyBackSpeed_ = 0, mergeSpeed_ = 0;
    float skipDelay_ = 0, skipProgression_ = 0, skipMinDelay_ = 0;
    int runningDocks_ = 0;
    bool removeOffsetOnDrop_ = false;
};
