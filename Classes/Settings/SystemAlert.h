#pragma once

#include <string>
#include <vector>

// Asks through the system's own alert, in the player's language. All are ids of texts; title and message may be empty.
void showSystemAlert(int tag, const std::string& titleID, const std::string& messageID, const std::vector<std::string>& buttonIDs);
