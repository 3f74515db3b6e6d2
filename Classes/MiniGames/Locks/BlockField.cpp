#include "Classes/MiniGames/Locks/BlockField.h"

#include <algorithm>

namespace {

constexpr char wall = '#', bare = '*', goal = '@';

char nextLabel(char label) { return label == '9' ? 'a' : label == 'z' ? 'A' : static_cast<char>(label + 1); }

} // namespace

BlockField::BlockField(int width, const std::string& initial, const std::string& saved) {
    if (width <= 0 || initial.size() % static_cast<size_t>(width) != 0) return;
    width_ = width;
    height_ = static_cast<int>(initial.size()) / width;
    cells_ = saved.size() == initial.size() ? saved : initial;
    for (int y = 0; y < height_; ++y)
        for (int x = 0; x < width_; ++x) {
            const char label = cells_[indexOf({x, y})];
            if (label == wall || label == bare || label == goal || std::ranges::count(blocks_, label, &sBlock::label)) continue;
            if (x + 1 < width_ && cells_[indexOf({x + 1, y})] == label) blocks_.push_back({label, false, {x, y}});
            else if (y + 1 < height_ && cells_[indexOf({x, y + 1})] == label) blocks_.push_back({label, true, {x, y}});
        }
    std::ranges::sort(blocks_, {}, &sBlock::label);

    floor_ = cells_;
    for (const sBlock& block : blocks_) paint(floor_, block, bare);
    for (size_t i = 0; i < floor_.size(); ++i) floor_[i] = initial[i] == goal ? goal : floor_[i] == bare ? bare : wall;
}

bool BlockField::isCellFree(sPoint point) const {
    if (point.x < 0 || point.x >= width_ || point.y < 0 || point.y >= height_) return false;
    return cells_[indexOf(point)] == bare || cells_[indexOf(point)] == goal;
}

BlockField::Range BlockField::getRange(size_t block) const {
    Range range;
    while (isCellFree(blocks_[block].along(range.least - 1))) --range.least;
    while (isCellFree(blocks_[block].along(range.most + 2))) ++range.most;
    return range;
}

void BlockField::slide(size_t index, int cells) {
    const Range range = getRange(index);
    sBlock& block = blocks_[index];
    paint(cells_, block, bare);
    block.start = block.along(std::clamp(cells, range.least, range.most));
    paint(cells_, block, block.label);
}

bool BlockField::isOpen() const {
    const auto block = std::ranges::find(blocks_, mainBlock, &sBlock::label);
    return block != blocks_.end() && (floor_[indexOf(block->start)] == goal || floor_[indexOf(block->along(1))] == goal);
}

std::string BlockField::saveFieldToStr() const {
    std::string text = floor_;
    char label = mainBlock;
    for (const sBlock& block : blocks_) paint(text, block, block.label == mainBlock ? mainBlock : label = nextLabel(label));
    return text;
}
