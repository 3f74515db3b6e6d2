#pragma once

#include "engine/core/Geometry.h"

#include <string>
#include <vector>

// Two lines on a grid of points. The green one is the blue one mirrored through the middle, so all is said of the blue one.
// Neither may run into a point that is held; each must collect the dots of its colour and leave by its exit.
class MirroredLines {
public:
    enum eDirection { DIRECTION_NONE, DIRECTION_LEFT, DIRECTION_RIGHT, DIRECTION_UP, DIRECTION_DOWN };
    enum eColor { COLOR_NONE, COLOR_BLUE, COLOR_GREEN };
    enum eKind { POINT_EMPTY, POINT_DOT, POINT_ENTER, POINT_EXIT };
    enum eExitState { EXIT_IDLE, EXIT_WRONG, EXIT_COMPLETE };

    // Row 0 is at the bottom.
    struct sLocation {
        int row = 0, col = 0;
        bool operator==(const sLocation&) const = default;
    };
    struct Mark {
        sLocation location;
        eKind kind;
        eColor color;
    };
    // In points of the screen.
    struct Measures {
        engine::Vec2 pitch{1, 1};
        float tolerance = 0; // a tip that near to a point is on it
        float gap = 0;       // that a tip keeps from a point that is held
        float exitDepth = 0; // how far a line runs into an exit
    };

    MirroredLines() = default;
    // Codes of three characters, the top row first: "s" enters, "e" exits, "d" is a dot; then "b" for blue, else green.
    MirroredLines(int rows, int cols, const std::vector<std::vector<std::string>>& codes, const Measures& measures);

    static eDirection getRevertedDirection(eDirection direction);
    // In which b lies from a; none on a diagonal.
    static eDirection getDirectionFromTwoPos(const engine::Vec2& a, const engine::Vec2& b);
    static engine::Vec2 unitOf(eDirection direction);
    static sLocation neighbour(sLocation from, eDirection direction);
    sLocation mirror(sLocation at) const { return {rows_ - 1 - at.row, cols_ - 1 - at.col}; }
    eDirection borderSide(sLocation at) const;
    // From point (0, 0).
    engine::Vec2 positionOf(sLocation at) const;

    const std::vector<Mark>& getMarks() const { return marks_; }
    // Empty only where there is no blue enter.
    const std::vector<sLocation>& getPath() const { return path_; }
    engine::Vec2 getTip() const { return positionOf(path_.back()) + unitOf(heading_) * progress_; }
    eDirection getHeading() const { return heading_; }
    // The way that the line came to that point of its path; none for the first.
    eDirection cameInto(size_t index) const;

    bool isFree(sLocation at) const;
    eColor holderOf(sLocation at) const;
    bool hasAllDots(eColor color) const;
    eExitState getExitState(eColor exit) const;
    bool isSolved() const { return getExitState(COLOR_BLUE) == EXIT_COMPLETE && getExitState(COLOR_GREEN) == EXIT_COMPLETE; }

    void clear();
    // The tip follows the target by one step at most, and turns only on a point. True where it has just run into a line.
    bool follow(const engine::Vec2& target, float step, bool mayTurn);

private:
    bool isInside(sLocation at) const { return at.row >= 0 && at.row < rows_ && at.col >= 0 && at.col < cols_; }
    const Mark* markAt(sLocation at) const;
    bool leadsOut(eDirection direction) const;
    float pitch() const { return heading_ == DIRECTION_LEFT || heading_ == DIRECTION_RIGHT ? measures_.pitch.x : measures_.pitch.y; }
    void turnTowards(const engine::Vec2& target);
    bool grow(float distance);
    void shrink(float distance);

    int rows_ = 0, cols_ = 0;
    Measures measures_;
    std::vector<Mark> marks_;
    std::vector<sLocation> path_;
    eDirection heading_ = DIRECTION_NONE;
    float progress_ = 0; // of the tip beyond the last point; down to minus the tolerance
};
