#pragma once

#include <string>

namespace walker {

class Player;

// How to work a puzzle of a hidden-object room that hints alone don't solve. A line beside the function registers it.
// While nothing listed can be taken in that close-up, or with an empty name in the scene itself, the function is asked first.
// It does one step, or all of them, and answers whether there was anything to do.
struct Knack {
    using Work = bool (*)(Player& player);
    Knack(const char* sceneID, const char* closeup, Work work);
};

// Finishes the hidden-object scene that is open: takes what is listed, and else does what a hint would point at.
bool search(Player& player);

} // namespace walker
