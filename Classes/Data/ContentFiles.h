#pragma once

#include <string>
#include <vector>

// The paths of the files in a folder of the game: of the first archive that has it, else of the app package, where the
// folder lies below a root.
std::vector<std::string> filesIn(const std::string& folder, const std::string& root = {});
// At any depth.
std::vector<std::string> filesBelow(const std::string& folder);
