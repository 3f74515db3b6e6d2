#include "Classes/MiniGames/Arrangement/MGAntiqueBox.h"
#include "Classes/MiniGames/Arrangement/MGFamilyTree.h"
#include "Classes/MiniGames/Arrangement/MGMusicalVault.h"
#include "Classes/MiniGames/Arrangement/MGPhotoSlides.h"
#include "Classes/MiniGames/Circuits/MGManualLinking.h"
#include "Classes/MiniGames/Circuits/MGNetworkLogIn.h"
#include "Classes/Nodes/QVDragItemExt.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "tools/walker/puzzles/FirstMove.h"
#include "tools/walker/puzzles/Solver.h"

#include <algorithm>

using engine::Node;
using engine::Vec2;
using squares::Square;
using squares::Way;
using walker::sight::middleOf;

namespace walker {

namespace {

bool swipeFrom(Player& player, const Node& node, Way way) {
    const Square step = Square().next(way);
    player.slide(std::array{middleOf(node), middleOf(node) + Vec2(static_cast<float>(step.col), static_cast<float>(step.row)) * 150}, 0.15);
    return true;
}

// --- The network

// Turns the pieces along every way that the signal could take from here, until one of them wins.
bool route(SignalGrid& grid, SignalGrid::Place place, unsigned from, std::set<SignalGrid::Place>& taken, SignalGrid::eColor color) {
    if (!grid.pieces.contains(place) || !taken.insert(place).second) return false;
    SignalGrid::Piece& piece = grid.pieces[place];
    const unsigned found = piece.mask;
    std::set<unsigned> masks{found};
    for (unsigned mask = found; piece.rotatable && masks.insert(mask = SignalGrid::circleShift4Bits(mask)).second;) {}

    for (const unsigned mask : masks) {
        piece.mask = mask;
        if (!(mask & from) || (piece.isKey && !grid.trace().lit.contains(place))) continue;
        if (place == SignalGrid::exit && grid.isCorrectEndConnection(grid.trace(), color)) return true;
        for (unsigned side = 1; side < 16; side *= 2)
            if (mask & side && side != from && route(grid, SignalGrid::neighbour(place, side), SignalGrid::inverse(side), taken, color)) return true;
    }
    piece.mask = found;
    taken.erase(place);
    return false;
}

const Solver<MGNetworkLogIn> network{[](Player& player, const MGNetworkLogIn& game) {
    if (game.getNetworkState() == MGNetworkLogIn::NETWORK_FINGERPRINT) return player.tap("cr_fingerprint", 2);
    SignalGrid solved = game.getGrid();
    if (std::set<SignalGrid::Place> taken; !route(solved, SignalGrid::entrance, SignalGrid::DIR_LEFT, taken, game.getFinalColor()))
        return player.because("no way leads through the grid");

    // A grid that was left solved wants a piece turned all the way round.
    auto wrong = std::ranges::find_if(solved.pieces, [&](const auto& piece) { return piece.second.mask != game.getGrid().pieces.at(piece.first).mask; });
    if (wrong == solved.pieces.end()) wrong = solved.pieces.find(SignalGrid::exit);
    do player.tapAt(middleOf(*game.getElementNode(wrong->first)));
    while (game.isTurning() && game.getGrid().pieces.at(wrong->first).mask != wrong->second.mask);
    return player.game().passUntil([&] { return !game.isTurning(); }, 5);
}};

// --- Chips and tiles

const Solver<MGManualLinking> linking{[](Player& player, const MGManualLinking& game) {
    using Chips = ChipBoard::Chips;
    const auto pushes = [&](const Chips& chips, const auto& offer) {
        for (const Way way : squares::ways) offer(way, game.getBoard().pushed(chips, way));
    };
    const Chips goal = game.getPlaces(&MGManualLinking::sChip::destination);
    const auto way = firstMove<Way>(game.getPlaces(&MGManualLinking::sChip::position), pushes, [&](const Chips& chips) { return chips == goal; });
    if (!way) return player.tap("cr_reset");
    return *way == Way::Left || *way == Way::Up ? player.tap("cr_arrow_" + squares::sideName(*way)) : swipeFrom(player, *game.getNode("background"), *way);
}};

const Solver<MGAntiqueBox> antiqueBox{[](Player& player, const MGAntiqueBox& game) {
    if (!game.isTakingTouches()) return player.because("the tiles are being laid out");
    if (TutorialsSystem::getInstance().getRunningTutorial()) return swipeFrom(player, *game.getTileNode('2'), Way::Down);

    GlidingTiles board = game.getBoard();
    const auto glides = [&](const std::string& tiles, const auto& offer) {
        for (const char tile : tiles)
            if (tile != GlidingTiles::none)
                for (const Way way : squares::ways)
                    if (board.tiles = tiles; board.glide(tile, way)) offer({tile, way}, board.tiles);
    };
    const auto move = firstMove<std::pair<char, Way>>(game.getBoard().tiles, glides, [&](const std::string& tiles) { return board.tiles = tiles, board.isSolved(); });
    if (!move) return player.tap("cr_reset");
    swipeFrom(player, *game.getTileNode(move->first), move->second);
    player.game().pass(0.8);
    return true;
}};

bool writeNote(Player& player, const MGMusicalVault& game) {
    const Node& screen = *game.getNode("monitor/monitor_1");
    const auto carry = [&](const Node& note, const Vec2& target) {
        player.slide(std::array{middleOf(note), screen.convertToWorldSpace(target - static_cast<QVDragItemExt*>(game.getNode("offset"))->getOffsets())});
        return true;
    };
    for (const auto& column : game.getStaveParts())
        if (column.note && !column.isCorrect) return carry(*column.note->note, column.note->frame->getPosition());
    for (int col = 0; const auto& column : game.getStaveParts()) {
        const Square cell{column.targetRow - 1, col++};
        for (const auto& frame : game.getFrames())
            if (!column.note && frame.holdsNote && column.takes(frame)) return carry(*frame.note, game.getStavePosition(cell));
    }
    return player.because("no note fits");
}

bool slideTile(Player& player, const MGMusicalVault& game) {
    const SlidingPicture& picture = game.getPicture();
    const auto indexOf = [&](Square cell) { return static_cast<size_t>(picture.slotNumber(cell) - 1); };
    std::string start(picture.tiles.size(), 0);
    for (const auto& [cell, number] : picture.tiles) start[indexOf(cell)] = static_cast<char>(number);

    const auto slides = [&](const std::string& tiles, const auto& offer) {
        for (const auto& [cell, unused] : picture.tiles)
            for (const Way way : squares::ways) {
                const Square ahead = cell.next(way);
                if (!ahead.isWithin(picture.rows, picture.rows) || tiles[indexOf(ahead)] != picture.emptyTile) continue;
                std::string next = tiles;
                std::swap(next[indexOf(cell)], next[indexOf(ahead)]);
                offer({tiles[indexOf(cell)], way}, next);
            }
    };
    const auto move = firstMove<std::pair<int, Way>>(start, slides, [](const std::string& tiles) { return std::ranges::is_sorted(tiles); });
    return move ? swipeFrom(player, *game.getTile(move->first), move->second) : player.because("the picture can't be put together");
}

const Solver<MGMusicalVault> musicalVault{[](Player& player, const MGMusicalVault& game) {
    if (game.isBusy()) return player.because("something is on its way");
    return game.getStage() == MGMusicalVault::Stage::Melody ? writeNote(player, game) : slideTile(player, game);
}};

// --- Pictures

const Solver<MGPhotoSlides> photoSlides{[](Player& player, const MGPhotoSlides& game) {
    const auto& cells = game.getCells();
    for (auto slot = cells.begin(); const int wanted : game.getCorrectFrames()) {
        const auto holder = std::ranges::find_if(cells, [&](const auto& cell) { return cell.frame && cell.frame->index == wanted; });
        if (holder == cells.end()) return player.because("the slides are coming");
        if (holder != slot) return player.slide(std::array{middleOf(*holder->node), middleOf(*slot->node) - Vec2(40, 0)}, 0.5), true;
        ++slot;
    }
    return player.tap("btn_play_main");
}};

// Takes out what lies wrong, and otherwise leafs on until a plate comes up that has its base.
const Solver<MGFamilyTree> familyTree{[](Player& player, const MGFamilyTree& game) {
    if (!game.isReady()) return player.because("the rolodex isn't open yet");
    const auto& plates = game.getStack().plates;
    if (std::ranges::any_of(plates, [](const auto& entry) { return !entry.second.locked && !entry.second.currentCells.empty(); })) return player.tap("reset_btn");
    for (const Rolodex::Side side : {Rolodex::Left, Rolodex::Right})
        if (const int id = game.getRolodex().shown()[side]; id && game.getStack().isSupported(plates.at(id).targetCells)) {
            const Vec2 box = middleOf(*game.getNode(side == Rolodex::Left ? "cr_left_box" : "cr_right_box"));
            player.slide(std::array{box, box + Vec2(0, 200), game.getGrip(plates.at(id).targetCells)});
            return true;
        }
    return player.tap("cr_right_box");
}};

} // namespace

} // namespace walker
