#pragma once

#include <string>

class GameContainer;
class QAAChessBoard;
namespace engine {
class Node;
}

// The chequered marks by which test robots see what a hint points at.
namespace hintBoards {

// The one that the container knows by the node's name, else the node's own or a new one, hidden.
QAAChessBoard* provide(GameContainer& container, engine::Node& node);
bool areShown();
// Only while they are shown.
void show(engine::Node* board);

} // namespace hintBoards
