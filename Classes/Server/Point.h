#pragma once

#include "corvel/value/BValue.h"

#include <string>

// Something that the server wants the game to do once: a reward, a gift, a repair of the progress.
struct sPoint {
    int id = 0;     // what removePoint takes
    int index = -1; // in the server's list
    std::string entry; // as it stands there
    std::string type;  // becomes "point_to_delete" where there is nothing left to do
    BValue value;
    bool cameWithStart = false; // as did the amounts, which hold what the server had counted by then
    bool isDue = false;         // waits for nothing but the session
};
