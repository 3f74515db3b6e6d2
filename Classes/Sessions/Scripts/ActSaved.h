#pragma once

#include "Classes/Sessions/Scripts/Saved.h"

// What a memory's act remembers, in all of its rooms, until it is played anew. Within an act, such a flag and the story point of
// its name are one value.
//
//     static constexpr ActFlag boxTaken{"BOX_TAKEN"};
//     static constexpr ActSaved<Lid> lid{"LID_STATE"};

namespace saved {
// Stands for the act that is being played, and is told from the profile's tags by its address.
inline constexpr char currentAct[] = "CURRENT_ACT";
} // namespace saved

struct ActFlag : Flag {
    constexpr ActFlag(const char* itsName) : Flag{itsName, false, saved::currentAct} {}
};

// An int or an enumeration. It begins as 0, which is also what a new playing of the act leaves of it.
template <class T> struct ActSaved : Saved<T> {
    constexpr ActSaved(const char* itsName) : Saved<T>{itsName, T{}, saved::currentAct} {}
};

struct ActText : SavedText {
    constexpr ActText(const char* itsName) : SavedText{itsName, "", saved::currentAct} {}
};
