#include "Classes/Hints/HighlightElementComp.h"

#include "Classes/Hints/HintBoards.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/SessionServices.h"

using engine::Node;
using sessions::hud;

void HighlightElementComp::onStartExecuting() {
    Node* parent = getComponentParentOverGUI();
    if (!parent) return;
    const auto node = Node::create();
    parent->addChild(node);
    hintNode_ = node;
    if (showTail_) HintTail::launch(*node, getElementWorldPos(), this);
    else runCircleOverElement();

    Node* board = hud()->getChessBoardNode();
    if (!board || !hintBoards::areShown()) return;
    board->setPosition(board->getParent()->convertToNodeSpace(getElementWorldPos()));
    hintBoards::show(board);
}

void HighlightElementComp::runCircleOverElement() {
    const auto circle = hud() && hintNode_ ? HintTail::createCircle(*hintNode_, getElementWorldPos(), 0.34f) : nullptr;
    if (!circle) return finishAfter(0.001f, "HIGHLIGHT_" + getName());
    circle->setName(getName());
    circle->play();
    circle->runAction(engine::sequence(engine::delay(2), engine::call([this] { onFinishExecuting(); })));
}

void HighlightElementComp::moveHintNode(Node* parent, void (Node::*change)()) {
    if (!parent || !hintNode_) return;
    SceneHelper::changeParentNodeWithPositionRecalc(hintNode_.get(), parent);
    SceneHelper::recursiveApplyFuncForNodes(hintNode_.get(), change, 5);
}
