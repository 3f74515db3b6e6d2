#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"

#include <optional>

// Photos are dragged into order along a strip, and a slide show tells whether they are. Each level has photos of its own.
class MGPhotoSlides : public MGSessionLogic {
public:
    struct sFrame {
        int index = 0;
        Node *uiNode = nullptr, *mainNode = nullptr; // in the strip, and projected
        Node *correctHalo = nullptr, *wrongHalo = nullptr;
    };
    struct sCell {
        Node* node = nullptr;
        sFrame* frame = nullptr;
        bool fixed = false;
    };

    const std::vector<sCell>& getCells() const { return cells_; }
    // One for each slot that the level uses.
    const std::vector<int>& getCorrectFrames() const { return correctFrames_; }

private:
    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void runMGSkipBehavior() override;

    float number(std::string_view key) const { return setting(key).value().getFloat(); }
    void initCells();
    void initFrames();
    Node* createHalo(Name name, Node& frame);

    // --- Levels
    bool initCurrentLevel();
    void resetLevelSave() const;
    void saveCellsAndFramesState() const;
    void runLevelFramesShowAnim();
    void runLevelFramesHideAnim();
    void fly(Node& frame, int place, engine::RefPtr<engine::IntervalAction> flight, Sequel arrived, Sequel allArrived);
    void placeFrameIntoCell(sFrame& frame, sCell& cell);
    Vec2 getWorldPosition(const Node* node) const;

    // --- Arranging
    bool onTouchBegan(const Touch& touch);
    void onTouchMoved(const Touch& touch);
    void onTouchEnded();
    void selectCell(size_t index);
    void deselectCurrentCell();
    float slideDistance() const;
    void slideCellsWhenDragStartedOrFinished(float sign);
    void updateFrameUIRangeState();
    void swapFramesAndSlide(size_t neighbour);

    // --- The projector
    void onPlayPressed(Node& button);
    void showSequence();
    void recheckWinCondition();
    void showFrame(size_t slot);
    void onFrameShown(size_t slot);
    void project(sFrame& frame);
    // Answers how long that takes.
    float hideProjection();
    void setWrongHaloEnabled(const sFrame& frame, bool enabled);
    void playSingleFrameUINodeAction(const sFrame& frame, Name track);
    float playSingleFrameMainNodeAction(const sFrame& frame, Name track, float timeScale = 1);

    std::vector<sCell> cells_;
    std::map<int, sFrame> frames_;
    std::vector<int> correctFrames_;
    std::vector<sFrame*> pendingShow_; // by slot
    Node *cellsNode_ = nullptr, *framesNode_ = nullptr;
    std::optional<size_t> selectedCell_;
    bool dragging_ = false;
    sFrame* projected_ = nullptr;
    int flights_ = 0;
    float timeScale_ = 1;
};
