#pragma once

#include "Classes/Sessions/Scripts/ScriptWords.h"

// The hunt for Diruzo goes one of four ways: Q or Zod comes along, and he or Zivuz takes the pistol.
// Its dialogs come in as many variants, and the rooms only ask whether one of them has ended.
namespace takedown {

inline bool hasEnded(const std::string& stem, ScriptWords::Names variants) {
    for (const char* variant : variants)
        if (ScriptWords::after(stem + variant + "@END")) return true;
    return false;
}

// Of a dialog's number, such as "D07".
inline bool afterDialog(const std::string& number) { return hasEnded("DLG_CH38_" + number, {"A", "B", "A_R", "A_Q", "B_R", "B_J"}); }

inline bool isOver() { return hasEnded("CS_DIRUZO_TAKEDOWN_", {"Q_R", "Q_Q", "J_R", "J_J"}); }

inline bool withQ() { return ScriptWords::after("Q_GUN@CHOICE"); }
inline bool withZod() { return ScriptWords::after("ZOD_GUN@CHOICE"); }

} // namespace takedown
