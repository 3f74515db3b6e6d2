#pragma once

// The keys of a rich text's defaults and of the styles that tags give. Each holds its own name.
struct WideRichTextKeys {
    // The text's defaults; a tag may give the last three too
    static constexpr const char* KEY_VERTICAL_SPACE = "KEY_VERTICAL_SPACE";
    static constexpr const char* KEY_WRAP_MODE = "KEY_WRAP_MODE";
    static constexpr const char* KEY_FONT_COLOR_STRING = "KEY_FONT_COLOR_STRING";
    static constexpr const char* KEY_FONT_SIZE = "KEY_FONT_SIZE";
    static constexpr const char* KEY_FONT_FACE = "KEY_FONT_FACE";

    // The look of links
    static constexpr const char* KEY_ANCHOR_FONT_COLOR_STRING = "KEY_ANCHOR_FONT_COLOR_STRING";
    static constexpr const char* KEY_ANCHOR_TEXT_BOLD = "KEY_ANCHOR_TEXT_BOLD";
    static constexpr const char* KEY_ANCHOR_TEXT_ITALIC = "KEY_ANCHOR_TEXT_ITALIC";
    static constexpr const char* KEY_ANCHOR_TEXT_LINE = "KEY_ANCHOR_TEXT_LINE";
    static constexpr const char* KEY_ANCHOR_TEXT_STYLE = "KEY_ANCHOR_TEXT_STYLE";
    static constexpr const char* KEY_ANCHOR_TEXT_OUTLINE_COLOR = "KEY_ANCHOR_TEXT_OUTLINE_COLOR";
    static constexpr const char* KEY_ANCHOR_TEXT_OUTLINE_SIZE = "KEY_ANCHOR_TEXT_OUTLINE_SIZE";
    static constexpr const char* KEY_ANCHOR_TEXT_SHADOW_COLOR = "KEY_ANCHOR_TEXT_SHADOW_COLOR";
    static constexpr const char* KEY_ANCHOR_TEXT_SHADOW_OFFSET_WIDTH = "KEY_ANCHOR_TEXT_SHADOW_OFFSET_WIDTH";
    static constexpr const char* KEY_ANCHOR_TEXT_SHADOW_OFFSET_HEIGHT = "KEY_ANCHOR_TEXT_SHADOW_OFFSET_HEIGHT";
    static constexpr const char* KEY_ANCHOR_TEXT_SHADOW_BLUR_RADIUS = "KEY_ANCHOR_TEXT_SHADOW_BLUR_RADIUS";
    static constexpr const char* KEY_ANCHOR_TEXT_GLOW_COLOR = "KEY_ANCHOR_TEXT_GLOW_COLOR";

    // What else a tag may give
    static constexpr const char* KEY_FONT_SMALL = "KEY_FONT_SMALL";
    static constexpr const char* KEY_FONT_BIG = "KEY_FONT_BIG";
    static constexpr const char* KEY_TEXT_BOLD = "KEY_TEXT_BOLD";
    static constexpr const char* KEY_TEXT_ITALIC = "KEY_TEXT_ITALIC";
    static constexpr const char* KEY_TEXT_LINE = "KEY_TEXT_LINE";
    static constexpr const char* KEY_URL = "KEY_URL";
    static constexpr const char* KEY_TEXT_STYLE = "KEY_TEXT_STYLE";
    static constexpr const char* KEY_TEXT_OUTLINE_COLOR = "KEY_TEXT_OUTLINE_COLOR";
    static constexpr const char* KEY_TEXT_OUTLINE_SIZE = "KEY_TEXT_OUTLINE_SIZE";
    static constexpr const char* KEY_TEXT_SHADOW_COLOR = "KEY_TEXT_SHADOW_COLOR";
    static constexpr const char* KEY_TEXT_SHADOW_OFFSET_WIDTH = "KEY_TEXT_SHADOW_OFFSET_WIDTH";
    static constexpr const char* KEY_TEXT_SHADOW_OFFSET_HEIGHT = "KEY_TEXT_SHADOW_OFFSET_HEIGHT";
    static constexpr const char* KEY_TEXT_SHADOW_BLUR_RADIUS = "KEY_TEXT_SHADOW_BLUR_RADIUS";
    static constexpr const char* KEY_TEXT_GLOW_COLOR = "KEY_TEXT_GLOW_COLOR";

    // Values of the keys for lines and styles
    static constexpr const char* VALUE_TEXT_LINE_NONE = "VALUE_TEXT_LINE_NONE";
    static constexpr const char* VALUE_TEXT_LINE_UNDER = "VALUE_TEXT_LINE_UNDER";
    static constexpr const char* VALUE_TEXT_LINE_DEL = "VALUE_TEXT_LINE_DEL";
    static constexpr const char* VALUE_TEXT_STYLE_NONE = "VALUE_TEXT_STYLE_NONE";
    static constexpr const char* VALUE_TEXT_STYLE_OUTLINE = "VALUE_TEXT_STYLE_OUTLINE";
    static constexpr const char* VALUE_TEXT_STYLE_SHADOW = "VALUE_TEXT_STYLE_SHADOW";
    static constexpr const char* VALUE_TEXT_STYLE_GLOW = "VALUE_TEXT_STYLE_GLOW";
};
