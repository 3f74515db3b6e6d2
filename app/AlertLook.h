#pragma once

#include "engine/host/AlertBox.h"

// The system's alerts look like the game's own windows; app/data/Gui/look.words has the same colours.
inline const engine::AlertLook alertLook{
    .panel = "Gui/panel.png", .firstButton = "Gui/button.png", .otherButton = "Gui/button_quiet.png",
    .titleFont = "fonts/font_title.ttf", .textFont = "fonts/font_text.ttf",
    .titleColor = {255, 227, 160}, .textColor = {246, 236, 210},
    .scenery = "Director/loading_storm.png"};
