#pragma once

#include "Classes/Sessions/Scripts/ScriptWords.h"

// One of the three whom Radoz calls out of the study, in the order she likes, to be questioned in the master suite.
struct Suspect {
    const char* name;
    const char* summons;   // the dialog in the study
    const char* opening;   // those in the suite: before the photo,
    const char* questions; // after it,
    const char* lastWords; // and after it for the one who comes last

    std::string character() const { return std::string("CHAR_") + name; }
    // FIRST, SECOND or THIRD
    std::string turnPoint(const char* turn) const { return std::string("CH21_") + name + "_" + turn; }
    std::string photo(bool last) const { return name + std::string(last ? "_QUESTIONED_LAST" : "_QUESTIONED"); }

    static bool hasEnded(const std::string& what) { return ScriptWords::after(what + "@END"); }
    bool isCalled(const char* turn) const { return ScriptWords::after(turnPoint(turn)); }
    bool isCalled() const { return isCalled("FIRST") || isCalled("SECOND") || isCalled("THIRD"); }
    bool isSummoned() const { return hasEnded(summons); }
    bool isSeated() const { return hasEnded(opening); }
    bool isPhotographed() const { return hasEnded("CAMERA@" + photo(false)) || hasEnded("CAMERA@" + photo(true)); }
    bool isDone() const { return hasEnded(questions) || hasEnded(lastWords); }
};

namespace suspects {

inline constexpr Suspect diruzo{"DIRUZO", "DLG_CH21_D14", "DLG_CH21_D32", "DLG_CH21_D19", "DLG_CH21_D30"};
inline constexpr Suspect zod{"ZOD", "DLG_CH21_D20", "DLG_CH21_D33", "DLG_CH21_D21", "DLG_CH21_D31"};
inline constexpr Suspect bird{"BIRD", "DLG_CH21_D27", "DLG_CH21_D34", "DLG_CH21_D28", "DLG_CH21_D29"};
inline constexpr std::array all{&zod, &bird, &diruzo};

// Null while nobody has been called for that turn.
inline const Suspect* called(const char* turn) {
    for (const Suspect* suspect : all)
        if (suspect->isCalled(turn)) return suspect;
    return nullptr;
}

} // namespace suspects
