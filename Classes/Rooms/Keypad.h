#pragma once

#include "Classes/Sessions/Scripts/ScriptWords.h"

#include <algorithm>

// The keypad of a lock with four digits, in a close-up. A key's character is the last of its catcher's name; "x" takes a digit back.
// What has been typed is saved, with a '*' for each digit still to come.
struct Keypad {
    SavedText typed;
    Saved<int> count;

    static bool isKey(const std::string& catcher) { return catcher.find("cr_button") != std::string::npos; }
    static void setEnabled(ScriptWords& script, bool enabled) {
        for (const char key : std::string_view("0123456789x")) script.setEnabled(ScriptWords::cu(std::string("cr_button_") + key), enabled);
    }

    std::string text() const { return typed.get().size() == 4 ? typed.get() : "****"; }
    // True where that was the last digit.
    bool press(char key) const {
        const bool takesBack = key == 'x';
        const int place = std::clamp(count - takesBack, 0, 3);
        std::string code = text();
        code[place] = takesBack ? '*' : key;
        typed.set(code);
        count.set(place + !takesBack);
        return !takesBack && place == 3;
    }
    void clear() const {
        typed.set("****");
        count.set(0);
    }
};
