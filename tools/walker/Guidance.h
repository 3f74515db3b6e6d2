#pragma once

#include "tools/walker/Walkthrough.h"

namespace walker {

// Whether a player of the story, before that line, is told what to do: the quests panel names a task, a hint leads on from every room that
// can be reached, both say the same after a restart, and nothing of an earlier chapter is left. Else what is wrong.
std::string findFaultOfGuidance(Player& player, const Walkthrough::Line& line);

} // namespace walker
