#pragma once

#include "Classes/MiniGames/Arrangement/SlidingPicture.h"
#include "Classes/MiniGames/MGSessionLogic.h"

#include <optional>

// The vault's lock has two screens: a melody to be written on a stave, then a picture of sliding tiles.
class MGMusicalVault : public MGSessionLogic {
public:
    using Square = squares::Square;
    enum class Stage { Unopened, Melody, Tiles };
    struct sNoteFrame {
        int index = 0;
        Node *note = nullptr, *frame = nullptr;
        bool isRotated = false, holdsNote = true;
    };
    // A column.
    struct sStavePart {
        int targetRow = 0; // from 1
        Node *letter = nullptr, *stave = nullptr;
        sNoteFrame* note = nullptr;
        bool isCorrect = false;

        // High notes are written with their stems down.
        bool takes(const sNoteFrame& candidate) const { return candidate.isRotated == (targetRow >= 8); }
    };

    Stage getStage() const { return stage_; }
    bool isBusy() const { return isTimerRunning("BUSY"); }
    const std::vector<sNoteFrame>& getFrames() const { return frames_; }
    const std::vector<sStavePart>& getStaveParts() const { return staveParts_; }
    // On the screen of the melody.
    Vec2 getStavePosition(Square cell) const;
    const SlidingPicture& getPicture() const { return picture_; }
    Node* getTile(int number) const { return getChildByPath(monitor_, std::to_string(number)); }

private:
    enum class Source { Frame, Stave };
    static constexpr Flag mistakeMade{"DONE_MISTAKE_IN_FIRST"}, tilesDue{"PUZZLE_START_INITED"};

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void runMGSkipBehavior() override;

    float real(std::string_view key, float otherwise = 0) const { return param(key).valueOr(otherwise); }
    void setStage(Stage stage);
    void setMelodyHelpShown(bool shown);
    bool onTouchBegan(const Vec2& point);
    void onTouchMoved(const Vec2& point);
    void onTouchEnded(const Vec2& point);

    // --- The melody
    void createFirstStage();
    void placeFirstNote();
    void loadFirstStageData();
    std::optional<Square> getStaveLocation(const Vec2& point) const;
    sStavePart& columnOf(Square cell) { return staveParts_[static_cast<size_t>(cell.col)]; }
    bool proccessLookingForNoteInFrames(const Vec2& point);
    bool proccessLookingForNoteInStave(const Vec2& point);
    void pickUp(sNoteFrame& note, Source source, const Vec2& point);
    void dragNote(const Vec2& point);
    void dropNote();
    bool placeNoteInStave(Square cell);
    void putNote(sNoteFrame& note, Square cell);
    void returnNoteToFrame();
    void showMistake(const sStavePart& column, int row);
    void showCorrect(const sStavePart& column);
    void resetStavePartColor(const sStavePart& column);
    void playSoundWhenNotePlacedInStave(const sStavePart& column);
    void noteSkipLogic();
    void finishMelody(float delay);
    void noteFinalSequence(size_t column);
    void actionsBeforeMonitorSwitching();
    void switchToSecondStage();

    // --- The tiles
    void createSecondStage();
    void loadSecondStageData();
    void layOutTiles();
    void saveCell(Square cell) const;
    bool proccessLookingPuzzleCellOnPlayfield(const Vec2& point);
    void proccessPuzzleMove(const Vec2& point);
    void releaseTile();
    // Answers how many tiles move.
    int slideTiles(Square cell, squares::Way way);
    void checkPuzzleIsFinished();
    void reportLevelTwoFinish() const;
    void skipSecondStage();
    void movePuzzleToSkipPosition(size_t step);
    void winMG();

    Stage stage_ = Stage::Unopened;
    Node* monitor_ = nullptr; // the screen of the stage; points are in its space

    Node* staveNode_ = nullptr;
    int staveRows_ = 0;
    std::vector<sNoteFrame> frames_;
    std::vector<sStavePart> staveParts_;
    sNoteFrame* draggedNote_ = nullptr;
    Source dragSource_ = Source::Frame;
    Vec2 dragOffset_;
    bool noteTouched_ = false, muteNextPlacement_ = false, forgiveNextMistake_ = true;

    SlidingPicture picture_, startPicture_;
    std::map<Square, Vec2> cellPositions_;
    std::optional<Square> selectedCell_;
    Vec2 touchStart_;
    float swipeThreshold_ = 30, cellMoveDuration_ = 0;
};
