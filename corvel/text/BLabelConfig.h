#pragma once

#include "corvel/view/BGDInfo.h"

#include <string>

enum eLabelType : int { LT_NONE, LT_SYS_FONT, LT_BM_FONT, LT_TTF_FONT, LT_RICH_TEXT };

// How a text looks and what it says, in one language.
struct sLabelConfig {
    eLabelType type = LT_NONE;
    std::string fontId;   // a resource
    std::string stringId; // a key of the language's texts
    BGDParams params;     // override the view's own
};
