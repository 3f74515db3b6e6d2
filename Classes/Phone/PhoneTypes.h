#pragma once

// Both are numbered as callers know them.
enum ePhoneGuiScreenType : int {
    PGST_NONE = 0, // no screen in particular: opens like the map
    PGST_MAP = 1,
    PGST_MESSAGES = 2,
    PGST_JOURNAL = 3,
    PGST_CAMERA = 4,
};
enum ePhoneGuiButtonID : int { PGB_MAP = 0, PGB_MESSAGES = 1, PGB_JOURNAL = 2, PGB_EXIT = 3 };
