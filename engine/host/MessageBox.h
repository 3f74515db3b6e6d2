#pragma once

#include <string>

namespace engine {

// Tells the player what went wrong and waits until it is dismissed. Without a display it is only logged.
void showMessageBox(const std::string& text, const std::string& title);

} // namespace engine
