#pragma once

#include <string>
#include <string_view>

// Groups of sounds that belong to no scene. Callers and files know them by these names.
enum eSpecSoundsGroup {
    SSG_NONE = 0,
    SSG_GUI = 1,
    SSG_TRANSITIONS = 2,
    SSG_HO_ITEMS = 3,
    SSG_INVENTORY_ITEMS = 4,
    SSG_HO_MEM_ITEMS = 5, // items of the memories' hidden-object scenes; each has several variants
};

enum eMemHoSpecSoundsGroup {
    MSG_NONE = 0,
    MSG_SINGLE = 1,
    MSG_MULTIPLE = 2,
};

// Whom a name in the sound configuration means; 0 and the empty name stand for unknown ones.
eSpecSoundsGroup specSoundsGroupFromName(std::string_view name);
std::string specSoundsGroupName(eSpecSoundsGroup group);
eMemHoSpecSoundsGroup memHoSpecSoundsGroupFromName(std::string_view name);
