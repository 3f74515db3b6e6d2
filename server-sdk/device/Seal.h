#pragma once

#include <string>

namespace VXN::Utils {

class Utils;

// Keeps a secret text in the cache so that only this device can read it.
// The key is made at random on first use and lies in a private file of its own.
std::string Seal(const Utils& utils, const std::string& text);
// Empty for what was sealed on another device. A text that was never sealed is returned as it is.
std::string Unseal(const Utils& utils, const std::string& sealed);

} // namespace VXN::Utils
