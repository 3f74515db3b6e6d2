// Diruzo has shut everybody into the Haven. Kat needs bandages, and Zivuz comes and goes in search of a way out.

#include "Classes/Locations/House/LC_EntranceHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH37_EntranceHall : public LC_EntranceHall {
    static constexpr Flag placedAtFirst{"CHARS_INIT_A"}, placedAroundKat{"CHARS_INIT_B"}, placedAfterAir{"CHARS_INIT_C"},
        placedForPlans{"CHARS_INIT_D"}, zivuzLeftForHub{"CHARS_LEAVE_D"};

    struct Exit {
        const char *dialog, *curtain, *point;
        bool withBird;
    };
    static constexpr Exit zivuzExits[]{
        {"DLG_CH37_D01", "CHARS_TO_VOID_A", "CH37_ZIVUZ_FADES_A", false},
        {"DLG_CH37_D05", "CHARS_TO_VOID_B", "CH37_ZIVUZ_FADES_B", true},
        {"DLG_CH37_D06", "CHARS_TO_VOID_C", "CH37_ZIVUZ_FADES", false},
    };

    static bool katHasAsked() { return after("DLG_CH37_D04_B@END") || after("DLG_CH37_D04_M@END"); }

    void onLCLogicOpened() override {
        sideScenesDependencies();
        for (const Exit& exit : zivuzExits) {
            if (!between(exit.dialog + std::string("@END"), exit.point)) continue;
            leave(exit);
            break;
        }
        updateCharsIdleStates();
        continueStory();
    }

    void sideScenesDependencies() {
        const Names everybody{"CHAR_ZIVUZ", "CHAR_ADMIRAL", "CHAR_KAT", "CHAR_BIRD", "CHAR_Q", "CHAR_VOVIR", "CHAR_ZOD"};
        if (after("CS_THE_REVEAL@END") && once(placedAtFirst)) return placeHere(everybody);
        if (after("DLG_CH37_D03@END") && once(placedAroundKat)) return placeHere(everybody, "State2");
        if ((after("BB_37_04@END") && once(placedAfterAir)) || (after("BB_37_05@END") && once(placedForPlans))) {
            placeHere({"CHAR_ZIVUZ", "CHAR_ADMIRAL", "CHAR_Q", "CHAR_VOVIR"}, "State3");
            placeHere({"CHAR_KAT", "CHAR_ZOD"}, "State2");
            placeHere("CHAR_BIRD");
        }
    }

    void updateSceneDynamicState() override {
        if (between("CS_THE_REVEAL@END", "DLG_CH37_D01@END")) return runStoryDialog("DLG_CH37_D01");
        if (after("DLG_CH37_D03@END") && !katHasAsked()) return runStoryDialog(after("DIRUZO_CHOICE@CHOICE") ? "DLG_CH37_D04_M" : "DLG_CH37_D04_B");
        if (between("BANDAGES_NEW@USED", "DLG_CH37_D05@END")) return runStoryDialog("DLG_CH37_D05");
        if (between("BB_37_04@END", "DLG_CH37_D06@END")) return runStoryDialog("DLG_CH37_D06");
        if (between("BB_37_05@END", "DLG_CH37_D07@END")) return runStoryDialog("DLG_CH37_D07");
    }

    // --- Characters

    void pose(Names characters, Name state, Name idle = "idle") {
        for (const char* character : characters) {
            setCharState(character, state);
            loop(character, idle);
        }
    }

    void updateCharsIdleStates() {
        if (between("CS_THE_REVEAL@END", "DLG_CH37_D03@END")) {
            pose({"CHAR_ADMIRAL", "CHAR_BIRD", "CHAR_Q", "CHAR_VOVIR", "CHAR_ZOD", "CHAR_KAT"}, "State1");
            if (before("CH37_ZIVUZ_FADES_A")) pose({"CHAR_ZIVUZ"}, "State1", "idle_1");
        } else if (between("DLG_CH37_D03@END", "BB_37_04@END")) {
            pose({"CHAR_ADMIRAL", "CHAR_ZOD", "CHAR_Q", "CHAR_VOVIR"}, "State2");
            pose({"CHAR_KAT"}, "State2", firstOf({{!katHasAsked(), "idle_1"}, {before("BANDAGES_NEW@USED"), "idle_3"}, {true, "idle_2"}}));
            if (after("CH37_ZIVUZ_FADES_B")) return;
            pose({"CHAR_ZIVUZ"}, "State2");
            pose({"CHAR_BIRD"}, "State2", katHasAsked() ? "idle_2" : "idle_1");
        } else if (after("BB_37_04@END")) {
            pose({"CHAR_ADMIRAL", "CHAR_Q", "CHAR_VOVIR"}, "State3");
            pose({"CHAR_ZOD"}, "State2");
            pose({"CHAR_BIRD"}, "State1");
            pose({"CHAR_KAT"}, "State2", after("DLG_CH37_D06@END") ? "idle_2" : "idle_1");
            if (after("BB_37_05@END")) loop("CHAR_ZIVUZ", "idle_2");
            else if (before("CH37_ZIVUZ_FADES")) pose({"CHAR_ZIVUZ"}, "State3", "idle_1");
        }
    }

    void onQVCharSATouched(Name character, Name) override {
        // The number of each one's idle dialog in the five stretches of the chapter; 0 for none.
        static constexpr struct {
            const char* who;
            int dialogs[5];
        } talk[]{{"ZIVUZ", {0, 4, 5, 0, 6}}, {"ADMIRAL", {1, 2, 3, 4, 5}}, {"KAT", {1, 2, 3, 4, 5}}, {"BIRD", {1, 2, 2, 3, 4}},
                 {"Q", {1, 2, 2, 3, 4}},     {"VOVIR", {1, 2, 2, 3, 4}},   {"ZOD", {1, 2, 2, 3, 4}}};
        if (before("DLG_CH37_D01@END")) return;
        const int stretch = katHasAsked() + after("DLG_CH37_D05@END") + after("DLG_CH37_D06@END") + after("DLG_CH37_D07@END");
        for (const auto& [who, dialogs] : talk)
            if (character == std::string("CHAR_") + who && dialogs[stretch] != 0)
                runIdleDialog(std::string("DLG_CH37_IDLE_") + who + "_0" + std::to_string(dialogs[stretch]));
    }

    void leave(const Exit& exit) {
        removeCharFromCurrentScene("CHAR_ZIVUZ");
        if (exit.withBird) removeCharFromCurrentScene("CHAR_BIRD");
        report(exit.point);
    }

    void onSceneCurtainFadeInFinish(Name curtain) override {
        for (const Exit& exit : zivuzExits)
            if (curtain == exit.curtain) leave(exit);
    }

    // --- Taps, items, dialogs and leaving

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (teleport && teleport->checkTeleportSceneID("WINE_CELLAR")) showIdleBBT("BB_37_14");
    }

    void onInvItemConsumed(Name item) override {
        if (item != "BANDAGES_NEW") return;
        disable("cr_bandages_consumer");
        play("CHAR_KAT", "action_3").thenLoop("idle_2");
        continueStory();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH37_D01" && mark == "ZIVUZ_RADOZ") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (mark != "TO_RADOZ" || !isOneOf(dialog, {"DLG_CH37_D04_M", "DLG_CH37_D04_B", "DLG_CH37_D06"})) return;
        play(dialog == "DLG_CH37_D06" ? "CHAR_ZIVUZ" : "CHAR_BIRD", "action_1").thenLoop("idle_2");
        play("CHAR_KAT", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH37_D01") lockScene("WINE_CELLAR");
        if (isOneOf(dialog, {"DLG_CH37_D04_B", "DLG_CH37_D04_M"})) {
            enable("cr_bandages_consumer");
            play("CHAR_KAT", "action_2").thenLoop("idle_3");
        }
        for (const Exit& exit : zivuzExits)
            if (dialog == exit.dialog) runCurtain(exit.curtain);
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH37_D07@END") && once(zivuzLeftForHub)) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH37_EntranceHall> ch37EntranceHall{"ENTRANCE_HALL", {"CH37"}};
