#include "Classes/MiniGames/Arrangement/MGMusicalVault.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <utility>

using namespace sessions;
using engine::Node;
using engine::Vec2;
using squares::Way;

namespace {

constexpr Flag tilesShuffled{"PUZZLE_POSITION_INITED"};
constexpr Saved<int> slidesMade{"LEVEL_TWO_FINISH"};

} // namespace

// --- Building. The view has the tiles in their solved places.

void MGMusicalVault::createSecondStage() {
    setMelodyHelpShown(false);
    monitor_ = nodeOf("monitor/monitor_2");
    if (Node* monitor = nodeOf("monitor"); monitor && tilesDue) {
        monitor->setScale(real("monitor_scale_up_size"));
        hide("monitor/monitor_1");
        show(monitor_);
    }
    tilesDue.set();
    cellMoveDuration_ = real("puzzle_cell_swipe_move_duration");
    if (float ratio = 0; getTile(1) && param("swipe_delta_ratio").into(ratio)) swipeThreshold_ = ratio * getTile(1)->getBoundingBox().size.width;

    const auto layout = param("init_puzzle_pos").valueOr(std::vector<std::vector<int>>());
    const int cols = param("puzzle_cols_amount").valueOr(0);
    picture_.rows = param("puzzle_rows_amount").valueOr(0);
    for (int row = picture_.rows - 1; const std::vector<int>& numbers : layout) {
        for (int col = 0; const int number : numbers) {
            const Square cell{row, col++};
            const Node *tile = getTile(number), *home = getTile(picture_.slotNumber(cell));
            if (!tile || !home || !cell.isWithin(picture_.rows, cols)) continue;
            picture_.tiles[cell] = number;
            cellPositions_[cell] = home->getPosition();
            if (tile->getCustomID() == "EMPTY") picture_.emptyTile = number;
        }
        --row;
    }
    if (std::ssize(picture_.tiles) != picture_.rows * cols) engine::logError("[MGMusicalVault] the picture lacks tiles");
    startPicture_ = picture_;
    if (once(tilesShuffled)) layOutTiles();
}

void MGMusicalVault::loadSecondStageData() {
    for (auto& [cell, number] : picture_.tiles)
        if (const int saved = profile().getSessionInt("CELL_" + cell.name(), 0); getTile(saved)) number = saved;
    layOutTiles();
    checkPuzzleIsFinished();
}

void MGMusicalVault::layOutTiles() {
    for (const auto& [cell, number] : picture_.tiles) {
        getTile(number)->stopAllActions();
        getTile(number)->setPosition(cellPositions_.at(cell));
        saveCell(cell);
    }
}

void MGMusicalVault::saveCell(Square cell) const { profile().setSessionInt("CELL_" + cell.name(), picture_.tiles.at(cell)); }

// --- Sliding

bool MGMusicalVault::proccessLookingPuzzleCellOnPlayfield(const Vec2& point) {
    const Node* box = monitor_->getChildByName("cr_puzzle_box");
    if (!box || !box->getBoundingBox().contains(point)) return false;
    for (const auto& [cell, number] : picture_.tiles)
        if (getTile(number)->getBoundingBox().contains(point)) {
            getTile(number)->setScale(1.1f);
            selectedCell_ = cell;
            touchStart_ = point;
            return true;
        }
    return false;
}

void MGMusicalVault::releaseTile() {
    if (selectedCell_) getTile(picture_.tiles.at(*std::exchange(selectedCell_, {})))->setScale(1);
}

// The longer part of a slanted swipe is tried first, then the shorter.
void MGMusicalVault::proccessPuzzleMove(const Vec2& point) {
    if (!selectedCell_) return;
    const Vec2 swipe = point - touchStart_;
    std::array parts{Vec2(0, swipe.y), Vec2(swipe.x, 0)};
    if (std::abs(swipe.x) > std::abs(swipe.y)) std::ranges::reverse(parts);

    Node* held = getTile(picture_.tiles.at(*selectedCell_));
    for (const Vec2& part : parts) {
        if (part.length() <= swipeThreshold_ || slideTiles(*selectedCell_, squares::wayOf(part)) == 0) continue;
        held->setScale(1);
        selectedCell_.reset();
        playAnySound("MG_MUSIC_VAULT_SLIDE", 1, 3);
        slidesMade.set(slidesMade + 1);
        return onceAfter("BUSY", cellMoveDuration_, [this] { checkPuzzleIsFinished(); });
    }
}

int MGMusicalVault::slideTiles(Square cell, Way way) {
    int moved = 0;
    for (const Square changed : picture_.slide(cell, way)) {
        saveCell(changed);
        const int number = picture_.tiles.at(changed);
        if (number == picture_.emptyTile) {
            getTile(number)->setPosition(cellPositions_.at(changed));
            continue;
        }
        getTile(number)->runAction(engine::moveTo(cellMoveDuration_, cellPositions_.at(changed)));
        ++moved;
    }
    return moved;
}

// --- The end

void MGMusicalVault::checkPuzzleIsFinished() {
    if (isMGComplete() || !picture_.isSolved()) return;
    reportLevelTwoFinish();
    winMG();
}

void MGMusicalVault::reportLevelTwoFinish() const {
    reportCount(eMetricType::MG_MUSICLOCK_LEVEL_TWO_FINISH, slidesMade);
    if (!mistakeMade) achieve("ACH_PERFECT_PITCH");
}

void MGMusicalVault::skipSecondStage() {
    reportLevelTwoFinish();
    const auto startOver = [this] {
        picture_ = startPicture_;
        layOutTiles();
    };
    runSceneCurtain("SKIP_CURTAIN", startOver, [this] {
        cellMoveDuration_ = real("puzzle_cell_skip_move_duration");
        runAfter(real("delay_before_puzzle_skip_sequence"), [this] { movePuzzleToSkipPosition(0); });
    });
}

// A step is a way and the number of a slot: "b5".
void MGMusicalVault::movePuzzleToSkipPosition(size_t step) {
    const auto steps = param("puzzle_skip_move_sequence").valueOr(std::vector<std::string>());
    if (step >= steps.size()) return winMG();
    const size_t way = steps[step].empty() ? std::string::npos : std::string_view("lrub").find(steps[step][0]);
    if (way != std::string::npos)
        for (const auto& [cell, place] : cellPositions_)
            if (picture_.slotNumber(cell) == engine::toInt(steps[step].substr(1)) && slideTiles(cell, squares::ways[way]) > 0) playAnySound("MG_MUSIC_VAULT_SLIDE", 1, 3);
    runAfter(cellMoveDuration_ + real("puzzle_cell_delay_between_skip_move"), [this, step] { movePuzzleToSkipPosition(step + 1); });
}

void MGMusicalVault::winMG() {
    if (hud()) hud()->lockGuiElements();
    MGCompleteFinishCondition();
    runAfter(real("delay_after_puzzle_skip_sequence"), [this] {
        act(monitor_, "final_track").then([this] {
            unlockMainGui();
            unlockTouches();
            if (hud()) hud()->unlockGuiElements();
            leaveMG();
        });
    });
}
