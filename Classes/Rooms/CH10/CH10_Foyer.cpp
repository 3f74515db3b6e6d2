// Zod has run to the docks with the fire extinguisher. Vovir and Kat follow him.

#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

// Brings Vovir and Kat here after the cutscene, runs DLG_CH10_D1, and opens the way to the docks
// when that has ended. The two then stay for idle talk until the player leaves, and are dismissed
// for good.
class CH10_Foyer : public LC_Foyer {
    static constexpr Flag guestsPlaced{"STATE_A_INITED"}, docksOpened{"DOCKS_UNLOCKED"}, guestsGone{"CHARS_CAME_OUT"};

    void onLCLogicOpened() override {
        if (after("CS_UNEXPECTED_INTERRUPTION@END")) {
            if (once(guestsPlaced)) placeHere({"CHAR_VOVIR", "CHAR_KAT"});
            loop("CHAR_VOVIR", "idle");
            loop("CHAR_KAT", "idle");
            // Catches the case where the dialog has ended but docksOpened was not set by
            // onDialogCompleted; otherwise the flag keeps the scene from being unlocked twice.
            if (after("DLG_CH10_D1@END") && once(docksOpened)) unlockScene("DOCKS");
            if (before("BB_10_44@END")) show("door_2st_d");
        }
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("CS_UNEXPECTED_INTERRUPTION@END", "DLG_CH10_D1@END")) runStoryDialog("DLG_CH10_D1");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (before("DLG_CH10_D1@END")) return;
        chat({{character == "CHAR_VOVIR", "DLG_CH10_IDLE_VOVIR_02"}, {character == "CHAR_KAT", "DLG_CH10_IDLE_KAT_15"}});
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH10_D1") return;
        docksOpened.set();
        unlockScene("DOCKS");
    }

    // Nothing burns out there yet.
    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        if (scene == "TERRACE" && before("CS_UNEXPECTED_INTERRUPTION@END")) mode = "NIGHT";
    }

    void onLeaveCurrentScene(Name nextScene) override {
        LC_Foyer::onLeaveCurrentScene(nextScene);
        // The order matters: with once tested first, leaving before the dialog would use up
        // guestsGone, and the two would never be dismissed.
        if (before("DLG_CH10_D1@END") || !once(guestsGone)) return;
        dismiss("CHAR_VOVIR", "State1");
        dismiss("CHAR_KAT", "State1");
    }
};

const SceneLogic<CH10_Foyer> ch10Foyer{"FOYER", {"CH10"}};
