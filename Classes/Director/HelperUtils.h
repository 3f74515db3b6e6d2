#pragma once

#include <string>

namespace HelperUtils {

// The Java class that the game runs in.
constexpr const char* activityClass = "com/vuzovederorered/GameActivity";

// The platform knows of one other application only, the sibling game, and answers for that.
bool isApplicationInstalledOnDevice(const std::string& package);

} // namespace HelperUtils
