#include "Classes/Hints/HintBoards.h"

#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/QAAChessBoard.h"
#include "Classes/Sessions/SessionServices.h"

namespace hintBoards {

QAAChessBoard* provide(GameContainer& container, engine::Node& node) {
    if (engine::Node* known = container.getCreatedChessBoardNode(node.getName())) return dynamic_cast<QAAChessBoard*>(known);
    engine::RefPtr<QAAChessBoard> board = dynamic_cast<QAAChessBoard*>(node.getChildByName("manual_ch"));
    if (!board) {
        board = QAAChessBoard::create();
        board->setupForParent(&node);
    }
    board->setVisible(false);
    board->setLocalZ(INT_MAX);
    container.addCreatedChessBoardNode(board.get(), node.getName());
    return board.get();
}

bool areShown() { return sessions::configuration().getDebugValue("SHOW_QAA_CHESS_BOARDS", BValue::Null).getBool(); }

void show(engine::Node* node) {
    if (auto* board = dynamic_cast<QAAChessBoard*>(node); board && areShown()) board->show();
}

} // namespace hintBoards
