#pragma once

#include "Classes/Sessions/Scripts/ScriptWords.h"

#include <string_view>

// The two who go out into the storm with Radoz. Each party has its own dialogs and comics.
struct SearchParty {
    const char* suffix;
    const char *leader, *second;

    static SearchParty chosen() {
        if (ScriptWords::after("ZOD_AND_RAZORE@CHOICE")) return {"_A", "CHAR_ZOD", "CHAR_RAZORE"};
        return {"_B", "CHAR_KAT", "CHAR_DIRUZO"};
    }

    bool isZods() const { return std::string_view(suffix) == "_A"; }
    // This party's version of a dialog or a comic: "DLG_CH13_D05" is "DLG_CH13_D05_A" or "DLG_CH13_D05_B".
    std::string its(const char* id) const { return id + std::string(suffix); }
    bool hasStarted(const char* id) const { return ScriptWords::after(its(id) + "@START"); }
    bool hasEnded(const char* id) const { return ScriptWords::after(its(id) + "@END"); }
};
