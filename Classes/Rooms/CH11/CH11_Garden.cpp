// Zod is asked about Q, before Diruzo or after her.

#include "Classes/Locations/Island/LC_Garden.h"
#include "Classes/Sessions/Scripts/Room.h"

// Mirrors the foyer: Zod is asked with DLG_CH11_D01_J if he comes first, and with DLG_CH11_D02_J
// if Diruzo was asked before him. From the end of BB_11_02 he is placed at each opening until one
// of the two has ended.
class CH11_Garden : public LC_Garden {
    void onLCLogicOpened() override {
        updateCharIdleStates();
        continueStory();
    }

    void updateCharIdleStates() {
        // He stays for idle talk after his dialog and is gone at the next opening.
        if (after("DLG_CH11_D01_J@END") || after("DLG_CH11_D02_J@END")) return sendAway("CHAR_ZOD");
        if (before("BB_11_02@END")) return;
        placeHere("CHAR_ZOD");
        loop("CHAR_ZOD", "idle_1");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZOD") return;
        if (between("BB_11_02@END", "BB_11_05@END")) return runIdleDialog("DLG_CH11_IDLE_ZOD_01");
        if (between("BB_11_05@END", "DLG_CH11_D01_J@END") && before("DLG_CH11_D01_M@END")) return runStoryDialog("DLG_CH11_D01_J");
        if (between("DLG_CH11_D01_M@END", "DLG_CH11_D02_J@END")) return runStoryDialog("DLG_CH11_D02_J");
        chat({{after("DLG_CH11_D01_J@END"), "DLG_CH11_IDLE_ZOD_02"}, {after("DLG_CH11_D02_J@END"), "DLG_CH11_IDLE_ZOD_03"}});
    }
};

const SceneLogic<CH11_Garden> ch11Garden{"GARDEN", {"CH11"}};
