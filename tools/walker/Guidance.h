#pragma once

#include <string>
#include <vector>

namespace walker {

// Whether a player of the story who may act now is told what to do: the quests panel names a task, a hint leads on from every room that
// can be reached, both say the same after a restart, and nothing of an earlier chapter is left. Empty where all is well.
std::vector<std::string> findFaultsOfGuidance();

} // namespace walker
