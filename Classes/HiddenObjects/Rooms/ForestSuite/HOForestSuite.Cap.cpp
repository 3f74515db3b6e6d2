#include "Classes/HiddenObjects/Rooms/ForestSuite/HOForestSuite.h"

#include "Classes/HiddenObjects/Rooms/ForestSuite/CapPuzzle.h"
#include "Classes/Hints/HintBoards.h"
#include "Classes/Sessions/GameSession.h"
#include "engine/core/Random.h"

using capPuzzle::butterfly;
using capPuzzle::Piece;
using capPuzzle::snake;
using std::to_string;

namespace {

constexpr int slideSoundCount = 4;
constexpr Flag capMovePaid{"CAP_MOVE_PAYED"};

const Piece* pieceAt(int position) {
    if (butterfly.position == position) return &butterfly;
    return snake.position == position ? &snake : nullptr;
}

} // namespace

void HOForestSuite::showCap() {
    const Cap state = cap.saved;
    setGatherable({"small_key", "maple", "dices"}, state == Cap::Open);
    setTouchable(cu("cr_cap_closed"), state != Cap::Open);

    for (const char* node : {"mg_1", "mg_2", "cu_cl"}) setShown(node, state == Cap::Locked);
    for (const char* node : {"mg_3", "mg_4"}) setShown(node, state != Cap::Locked);
    setShown("cu_op_2", state == Cap::Unlocked);
    setShown("cu_op", state == Cap::Open);
}

void HOForestSuite::initCapPuzzle() {
    const bool isLocked = cap.saved == Cap::Locked;
    for (const Piece* piece : {&butterfly, &snake}) {
        setShown(cu(piece->node), isLocked);
        setShown(cu(piece->solvedNode), !isLocked);
        if (isLocked) act(cu(piece->node), "set_to_" + to_string(piece->position));
    }
    setTouchable(cu("cr_cap_swipe"), isLocked);
}

void HOForestSuite::tapCap() {
    if (cap.saved != Cap::Unlocked) showIdleBBT("BB_17_HO_7");
    else if (pay(Price::Interaction)) move(cap, Cap::Open, "action_2");
}

// A gesture's name ends with where it begins and where it leads: "GE_1_2".
void HOForestSuite::onSwipe(Name catcher, Name gesture) {
    if (catcher != "cr_cap_swipe") return onTap(catcher);
    if (!gesture.empty()) slidePiece(gesture.size() < 3 ? 1 : gesture[gesture.size() - 3] - '0', gesture.back() - '0');
}

void HOForestSuite::slidePiece(int from, int to) {
    const Piece* piece = pieceAt(from);
    if (!piece || piece->isHome() || (from == capPuzzle::middle) == (to == capPuzzle::middle)) return;
    playSlideSound();
    if (pieceAt(to)) {
        act(cu(piece->node), "shake_" + to_string(from) + "_to_" + to_string(to)).locked().then([this] { showIdleBBT("BB_17_HO_5"); });
        return;
    }
    if (!capMovePaid && !pay(Price::Interaction)) return;

    capMovePaid.set();
    piece->position.set(to);
    if (capPuzzle::isSolved()) cap.saved.set(Cap::Unlocked);
    setTouchable(cu("cr_cap_swipe"), false);
    act(cu(piece->node), "move_to_" + to_string(to)).locked().then([this] { onCapPuzzlePieceFinishMove(); });
}

void HOForestSuite::onCapPuzzlePieceFinishMove() {
    updateCapPuzzleForQAA();
    if (capPuzzle::isSolved()) move(cap, Cap::Unlocked, "action_1");
    else setTouchable(cu("cr_cap_swipe"), true);
}

// Never the same twice running.
void HOForestSuite::playSlideSound() {
    const int last = lastSlideSound_;
    while (lastSlideSound_ == last) lastSlideSound_ = engine::randomInt(1, slideSoundCount);
    playSound("FIGURE_SLIDE" + to_string(lastSlideSound_));
}

// A test robot's board goes to where the next swipe is.
void HOForestSuite::updateCapPuzzleForQAA() {
    const capPuzzle::Step* step = capPuzzle::nextStep();
    if (!step || step == capPuzzle::solution || !getSession()) return;
    const Node* waypoint = nodeOf(cu("auto_qa_chess/hint" + to_string(step - capPuzzle::solution + 1)));
    Node* board = getSession()->getLastContainer()->getCreatedChessBoardNode("auto_qa_chess");
    if (!waypoint || !board || !board->getParent()) return;
    board->setPosition(board->getParent()->convertToNodeSpace(waypoint->getParent()->convertToWorldSpace(waypoint->getPosition())));
    board->setRotation(waypoint->getRotation());
}

HORoom::HintRules HOForestSuite::capHints() const {
    if (cap.saved != Cap::Locked) return {{true, {"cr_cap_closed"}, "LIFT_THE_LID"}};
    Strings astray;
    for (const Piece* piece : {&butterfly, &snake})
        if (!piece->isHome()) astray.push_back(piece->node);
    return {{true, hintBoards::areShown() ? Strings{"auto_qa_chess"} : astray, "MOVE_SQUARES"}};
}
