#pragma once

#include "engine/core/Value.h"

#include <optional>
#include <string_view>

namespace engine {

// Reads an XML property list: dict, array, string, integer, real, true and false.
std::optional<Value> parsePropertyList(std::string_view text);

} // namespace engine
