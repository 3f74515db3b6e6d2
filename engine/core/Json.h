#pragma once

#include "engine/core/Value.h"

#include <optional>

namespace engine {

// Nothing where the text is no JSON, or is nested deeper than any sane file. Comments are allowed.
std::optional<Value> valueFromJson(std::string_view text);

} // namespace engine
