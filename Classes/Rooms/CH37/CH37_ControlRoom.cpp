// Zivuz tries the door's controls, before and after Radoz has found the bandages.

#include "Classes/Locations/House/LC_ControlRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH37_ControlRoom : public LC_ControlRoom {
    // The dialog that he is waiting to have, and how he stands for it; both empty while there is none.
    static std::pair<std::string, std::string> dueTalk() {
        if (between("DLG_CH37_D01@END", "DLG_CH37_D02@END")) return {"DLG_CH37_D02", "State1"};
        if (between("BANDAGES_NEW@TAKEN", "DLG_CH37_D03@END")) return {"DLG_CH37_D03", "State2"};
        return {};
    }

    void onLCLogicOpened() override {
        if (const std::string state = dueTalk().second; !state.empty())
            isHere("CHAR_ZIVUZ") ? setCharState("CHAR_ZIVUZ", state) : placeHere("CHAR_ZIVUZ", state);
        loop("CHAR_ZIVUZ", "idle_1");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (const std::string dialog = dueTalk().first; !dialog.empty()) runStoryDialog(dialog);
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{after("DLG_CH37_D03@END"), "DLG_CH37_IDLE_ZIVUZ_03"}, {after("DLG_CH37_D02@END"), "DLG_CH37_IDLE_ZIVUZ_02"}});
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH37_D03@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH37_ControlRoom> ch37ControlRoom{"CONTROL_ROOM", {"CH37"}};
