#pragma once

#include "Classes/MiniGames/Arrangement/PlateStack.h"
#include "Classes/MiniGames/Arrangement/Rolodex.h"
#include "Classes/MiniGames/MGSessionLogic.h"
#include "Classes/SceneTools/CompositeNode.h"

#include <optional>

// A picture in plates, which are taken from a rolodex and stacked in their frame from the bottom up.
class MGFamilyTree : public MGSessionLogic {
public:
    using Square = squares::Square;
    using Cells = PlateStack::Cells;

    bool isReady() const { return ready_; }
    const PlateStack& getStack() const { return stack_; }
    const Rolodex& getRolodex() const { return rolodex_; }
    // Where a finger holds a plate over these cells, in the world.
    Vec2 getGrip(const Cells& cells) const;

private:
    // A decoration on one side of a piece.
    struct Edge {
        enum Kind { Light, ThickLight, Shadow } kind;
        Node* node;
        size_t piece;
        squares::Way side;
    };
    struct PlateNodes {
        CompositeNode layers;
        Node *pieces = nullptr, *highlight = nullptr;
        std::vector<Edge> edges;
        bool isFlyingToBox = false;
    };

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onAnimateSceneAppearanceEnded() override;
    void onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void runMGSkipBehavior() override;

    // --- The frame and its plates
    void initMGParams();
    void initPlayfield();
    void setUpPlate(int id, const Cells& cells);
    void createEdges(int id, size_t piece, Node& sprite, Node& lights, Node& shadows);
    void updatePlateBorders();
    void setPlateActive(int id, bool active);
    void switchEdge(const Edge& edge, bool on);
    Vec2 centerOf(const Cells& cells) const;
    void loadMGState();
    void setCellsOccupied(int id, const Cells& cells);
    void saveCells() const;

    // --- Moves
    bool onTouchBegan(const Vec2& point);
    void onTouchMoved(const Vec2& point);
    void onTouchEnded(const Vec2& point);
    void hold(int id, const Vec2& point);
    bool tryPlacingPlateOnPlayfield(int id);
    void placePlateOnPlayField(int id, const Cells& cells);
    void returnPlateToPlayfield(int id);
    void updatePlayfieldAfterMove();
    void checkPlatesArePlaced(bool animate);
    float travelTime(int id, const Vec2& target, float speed) const;
    // The scene takes no touches meanwhile.
    void fly(int id, const Vec2& target, float wait, float seconds, Sequel landed);

    // --- The rolodex
    void createRolodex();
    void swipeRolodex(Rolodex::Side towards);
    void showBox(Rolodex::Side side);
    void showRolodexPiece(Name skeleton, Rolodex::Side side, int id);
    float returnPlateToRolodex(int id, bool animated);
    bool isOverBox(int id) const;

    // --- The end
    void onResetBtnPressed();
    void resetGameBeforeSkip();
    void skipMG();
    void SendEndGameMetrics() const;
    void winMG(float delay);

    static constexpr int placedZOrder = 8, hiddenZOrder = 9, activeZOrder = 900;

    Node *root_ = nullptr, *tapZone_ = nullptr;
    int rowsMax_ = 0, colsMax_ = 0;
    engine::Size cellSize_;
    Vec2 gridOrigin_, dragOffset_;
    std::array<Vec2, 2> boxCenters_;
    float returnSpeed_ = 0.3f, verticalDragThreshold_ = 10, horizontalSwipeThreshold_ = 30;

    PlateStack stack_;
    Rolodex rolodex_;
    std::map<int, PlateNodes> plateNodes_;
    bool ready_ = false;
    int heldPlate_ = 0;
    Cells takenFromCells_; // none where the held plate comes from a box
    std::optional<Rolodex::Side> pressedBox_;
    Vec2 touchStart_;
};
