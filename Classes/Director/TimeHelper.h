#pragma once

#include <string>

// Times as the player reads them.
namespace TimeHelper {

enum eTimeFormat : int {
    TF_DAYS,    // 1d 1:01:01
    TF_HOURS,   // 25:01:01
    TF_MINUTES, // 01:01, without the hours
};

std::string getTimeStr(int seconds, eTimeFormat format);
// The server's day by the local calendar: 5/3/2024.
std::string getCurrentDateStr();

} // namespace TimeHelper
