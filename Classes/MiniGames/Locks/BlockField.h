#pragma once

#include <string>
#include <vector>

// A field of blocks, two cells long, that slide along their own axis. As a text, row by row from the top left:
// "#" is a wall, "*" floor, "@" a goal, and two neighbours with any other character are a block. "0" is the main one.
class BlockField {
public:
    static constexpr char mainBlock = '0';

    struct sPoint {
        int x = 0, y = 0;
    };
    struct sBlock {
        char label;
        bool isVertical;
        sPoint start; // the left or the upper cell

        // So many cells to the right of the start, or below it.
        sPoint along(int cells) const { return isVertical ? sPoint{start.x, start.y + cells} : sPoint{start.x + cells, start.y}; }
    };
    // In cells: to the left or up it is negative.
    struct Range {
        int least = 0, most = 0;
    };

    BlockField() = default;
    // The goals are those of the initial text, as a block may hide one in the saved text. That is ignored unless it is as long.
    BlockField(int width, const std::string& initial, const std::string& saved = {});

    // In the order of their labels.
    const std::vector<sBlock>& getBlocks() const { return blocks_; }
    Range getRange(size_t block) const;
    // No farther than it can go.
    void slide(size_t block, int cells);
    bool isOpen() const;
    // The ordinary blocks are labelled anew, in their order.
    std::string saveFieldToStr() const;

private:
    size_t indexOf(sPoint point) const { return static_cast<size_t>(point.x + point.y * width_); }
    bool isCellFree(sPoint point) const;
    void paint(std::string& cells, const sBlock& block, char look) const { cells[indexOf(block.start)] = cells[indexOf(block.along(1))] = look; }

    int width_ = 0, height_ = 0;
    std::string floor_, cells_; // without the blocks, and with them
    std::vector<sBlock> blocks_;
};
