#pragma once

#include <string>

namespace engine {

class Label;

// Gives a label a font by its file or, where there is none of that name, by its family on the device.
void setFont(Label& label, const std::string& name, float size);

} // namespace engine
