/*
 * Moves the pieces of the four-in-a-row board on screen: the side stacks, the piece being dragged,
 * the drop into a cell and the tokens for won rounds. A finished drag leads to selectRow(), and a
 * piece that lands calls processCurrentTurnState(), so the game waits for the animation before it
 * goes on. The stacks are drawn from the number of turns each side has made, which doesn't change
 * until a piece has landed.
 */
#include "Classes/MiniGames/Arcade/MGFourInARow.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"

using engine::Ease;
using engine::Node;
using engine::Vec2;
using sessions::middleOf;
using std::to_string;

namespace {

// Where a node's anchor is, in another's space.
Vec2 placeIn(const Node& space, const Node& node) { return space.convertToNodeSpace(node.convertToWorldSpaceFromAnchor({})); }

} // namespace

// A row here is a line that pieces fall down, with cell 0 at the end where they enter.
Node* MGFourInARow::cellNode(sCellPosition cell) const { return nodeOf("field/" + to_string(cell.row) + "/" + to_string(cell.cell)); }

Node* MGFourInARow::createPiece(Name prefab) const {
    Node* piece = build(prefab, getContainer()->getContainerNode());
    if (piece) piece->setVisible(true);
    return piece;
}

// --- The stacks

Node* MGFourInARow::getPlayerStackTopNode(ePlayerType side) const {
    const sPlayerInfo& player = infoOf(side);
    // Pieces are numbered from 1 and taken in that order: after three turns the next is number 4.
    return nodeOf(player.name + "_" + player.colour + "/" + to_string(player.turnsCount + 1));
}

void MGFourInARow::takeFromStack(ePlayerType side) {
    // The shadow waits for the fade, as it is measured by the pieces that are no longer visible.
    act(getPlayerStackTopNode(side), "fade_out").then([this, side] { updatePlayerStackShadow(side); });
}

void MGFourInARow::updatePlayerStack(ePlayerType side) {
    const sPlayerInfo& player = infoOf(side);
    // Brings the stack in line with the turn count, up to the first number that has no node. After
    // three turns, pieces 1 to 3 are hidden and the rest are shown.
    for (int number = 1; Node* piece = nodeOf(player.name + "_" + player.colour + "/" + to_string(number)); ++number) {
        piece->stopAllActions();
        piece->setOpacity(stackOpacities_[piece]); // the fading may have been cut short
        piece->setVisible(number > player.turnsCount);
    }
    updatePlayerStackShadow(side);
}

void MGFourInARow::updatePlayerStackShadow(ePlayerType side) const {
    Node* stack = nodeOf(infoOf(side).name + "_" + infoOf(side).colour);
    Node* shadow = getChildByPath(stack, "clip_shadow/shadow");
    if (!shadow) return;
    const auto taken = std::ranges::count_if(stack->getChildren(), [](const auto& piece) { return !piece->isVisible(); });
    // The shadow shifts left by the share of hidden children: 7 of 21 with a width of 300 give
    // -100. The shadow was found beneath the stack, so the number of children isn't zero.
    shadow->setPositionX(-shadow->getContentSize().width * static_cast<float>(taken) / static_cast<float>(stack->getChildren().size()));
}

// --- Dragging

void MGFourInARow::onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event*) {
    if (catcher->getName() != "cr_tile_drag" || !playersTurn_ || !isDraggerEmpty()) return;
    // The dragged piece starts where the top of the stack lies, so it seems to be lifted from
    // there.
    if (const Node* top = getPlayerStackTopNode(RADOZ)) dragPieceNode_->setPosition(placeIn(*dragPieceNode_->getParent(), *top));
    takeFromStack(RADOZ);
    show(dragPieceNode_);
    startDragNodeByDragger(touch->location, dragPieceNode_, catcher, "DRAG_DEST_POLY", eDragTrackingType::NODE_ANCHOR);
    playSound("MG_FOURINROW_CHIP_UP_PLAYER");
    // Until this is set, onDragNodePositionChanged() ignores any movement.
    isDragging_ = true;
}

std::optional<int> MGFourInARow::getClosestFreeRow(const Node& piece) const {
    const float x = placeIn(*nodeOf("field"), piece).x;
    const auto distanceTo = [&](int row) { return std::abs(nodeOf("field/" + to_string(row))->getBoundingBox().midX() - x); };
    std::optional<int> closest;
    // Full rows are passed over, and a tie goes to the lower number. With middles at 50, 150 and
    // 250, a piece at 160 and row 1 full, row 2 wins with 90 against 110. A full board gives no
    // row.
    for (int row = 0; row < board_.rows(); ++row)
        if (board_.getLowestEmptyCell(row) && (!closest || distanceTo(row) < distanceTo(*closest))) closest = row;
    return closest;
}

void MGFourInARow::onDragNodePositionChanged(Node* node, const Vec2&) {
    if (!isDragging_) return;
    Node* catcher = nodeOf("cr_tile_drag");
    const NModulePolygons* polygons = BGDHelper::getModulePolygons(catcher, false);
    // The polygon belongs to the catcher, so the piece's place is converted into that space first.
    const bool isOverBoard = polygons && polygons->isPointInPoly("DRAG_DEST_POLY", placeIn(*catcher, *node));
    const std::optional<int> row = isOverBoard ? getClosestFreeRow(*node) : std::nullopt;
    setShown(highlightNode_, row.has_value());
    if (!row) return;
    // The highlight becomes a child of the cell where the piece would come to rest, so the middle
    // of that cell is its position.
    Node* cell = cellNode(*board_.getLowestEmptyCell(*row));
    BCommonHelper::changeParentNode(highlightNode_, cell);
    highlightNode_->setPosition(middleOf(cell->getContentSize()));
}

void MGFourInARow::onDraggerSuccessDragNodeToDest(Node* node) {
    isDragging_ = false;
    if (const std::optional<int> row = getClosestFreeRow(*node)) selectRow(*row);
}

void MGFourInARow::onDraggerReturnDragNodeToOrigin(Node* node) {
    isDragging_ = false;
    hide(node, highlightNode_);
    // The turn count hasn't changed during the drag, so redrawing the stack puts the lifted piece
    // back.
    updatePlayerStack(RADOZ);
    playSound("MG_FOURINROW_CHIP_BACK_PLAYER");
}

// --- Flights

MGFourInARow::TimedAction MGFourInARow::arc(const Vec2& from, const Vec2& to, float peak) const {
    // The time follows the horizontal distance: 300 at a speed of 600 takes half a second. The
    // minimum is applied last, so it also holds for a flight straight up and down.
    const float seconds = std::max(std::min(std::abs(to.x - from.x) / bezierSpeed_, bezierMaxDuration_), bezierMinDuration_);
    return engine::eased({Ease::PowerInOut, 1.5}, engine::bezierTo(seconds, from, {(from.x + to.x) / 2, peak}, to));
}

void MGFourInARow::runPieceDropAnim(Node& piece, sCellPosition cell, ePlayerType side) {
    Node *target = cellNode(cell), *top = cellNode({cell.row, 0});
    // The player's piece sets off from where it was dropped: the drag node is hidden by now but
    // keeps its position.
    const Node* source = side == RADOZ ? dragPieceNode_ : getPlayerStackTopNode(side);
    const Vec2 entry(placeIn(*piece.getParent(), *top).x, getNodePos("drop_location").y), rest = middleOf(target->getContentSize());
    const Vec2 start = source ? placeIn(*piece.getParent(), *source) : entry;
    // Falling time grows with depth, so pieces drop equally fast into any cell: 480 at a speed of
    // 960 takes half a second.
    const float fallTime = std::abs(placeIn(*target, *top).y - rest.y) / pieceFallSpeed_;
    const auto enter = [this, target](Node& node) {
        // The piece changes to its cell in mid-flight without a jump. The fall after it is given
        // in that cell's space.
        SceneHelper::changeParentNodeWithPositionRecalc(&node, target);
        slideSound_ = playAnySound("MG_FOURINROW_SLIDE", 1, 3);
    };
    const auto land = [this] {
        stopSound(slideSound_);
        playAnySound("MG_FOURINROW_CHIP_FALL", 1, 3);
        // The turn goes on from here; the state is still that of a dropping piece, so the board is
        // judged next.
        processCurrentTurnState();
    };
    piece.setPosition(start);
    piece.runAction(engine::sequence(arc(start, entry, entry.y + piece.getContentSize().height / 2), engine::callWithNode(enter),
                                     engine::eased({Ease::PowerIn, 2}, engine::moveTo(fallTime, rest)), engine::call(land)));
    // Comes after the start was read, since the flight begins at the stack piece that now fades.
    if (side == AI) takeFromStack(AI);
}

// Answers how long it flies.
float MGFourInARow::addWinTokenToPlayer(ePlayerType side, int number, bool animated) {
    Node* slot = nodeOf(infoOf(side).name + "_win/" + to_string(number));
    Node *token = build("win", slot), *field = nodeOf("field");
    if (!token) return 0;
    // A token that isn't animated, or has no field to come from, starts at its resting place.
    const Vec2 rest = middleOf(slot->getContentSize()), start = animated && field ? placeIn(*slot, *field) : rest;
    token->setVisible(true);
    token->setPosition(start);
    if (!animated) return 0;
    playSound("MG_FOURINROW_POINT");
    return sessions::durationOf(token->runAction(arc(start, rest, start.y + 2 * token->getContentSize().height)));
}

void MGFourInARow::runPiecesHideAnim() {
    // The list is emptied before the animations start, so another call can't pick up the same
    // nodes. Each node leaves the scene when its own animation ends.
    for (Node* piece : std::exchange(piecesToHide_, {})) act(piece, "hide_piece").then([piece] { piece->removeFromParent(); });
}
