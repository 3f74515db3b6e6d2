#pragma once

#include "engine/input/KeyCode.h"

#include <string_view>

namespace engine {

KeyCode keyFromSdl(int symbol);
// As written in touch scripts: "Escape", "Enter", "A", "7".
KeyCode keyFromName(std::string_view name);

} // namespace engine
