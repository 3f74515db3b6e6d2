#include "Classes/Locations/House/LC_StarshipSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

// Kat looks at Zivuz's rash: with Radoz beside her, or before Radoz gets there.
class CH19_StarshipSuite : public LC_StarshipSuite {
    static constexpr Flag cameAtOnce{"LOGIC_A_INITED"}, leftAtOnce{"LOGIC_A_END"}, cameLater{"LOGIC_B_INITED"}, leftLater{"LOGIC_B_END"};

    static bool isExamined() { return after("DLG_CH19_06@END") || after("DLG_CH19_07@END"); }
    static bool isLateVisitDue() { return after("DLG_CH19_05@END") && after("KAT_LATER@CHOICE"); }

    void onLCLogicOpened() override {
        sideScenesDependencies();
        for (const char* character : {"CHAR_KAT", "CHAR_ZIVUZ"}) loop(character, {{isExamined(), "idle_3"}, {cameAtOnce, "idle_2"}, {cameLater, "idle_0"}});
        continueStory();
    }

    void sideScenesDependencies() {
        const Names both{"CHAR_KAT", "CHAR_ZIVUZ"};
        if (after("DLG_CH19_04@END") && after("KAT_NOW@CHOICE") && once(cameAtOnce)) placeHere(both);
        const bool isOver = cameAtOnce && (after("DLG_CH19_05@END") || after("CH19_WORKSHOP_CLOSED"));
        // Not from wherever they are: by now that may be the workshop, where nobody would place them again.
        const auto leave = [&] {
            for (const char* character : both) removeCharFromCurrentScene(character);
        };
        if (isOver && once(leftAtOnce)) leave();
        if (isLateVisitDue() && once(cameLater)) return placeHere(both);
        if (cameLater && after("CH19_WORKSHOP_CLOSED") && once(leftLater)) leave();
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_StarshipSuite::onAnimateSceneAppearanceEnded();
        if (isLateVisitDue() && before("DLG_CH19_07@START")) runStoryDialog("DLG_CH19_07");
    }

    void updateSceneDynamicState() override {
        if (!cameAtOnce) return;
        if (before("DLG_CH19_06@END")) return runStoryDialog("DLG_CH19_06");
        if (before("BB_19_04@END")) return showStoryBBT("BB_19_04");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (isExamined()) chat({{character == "CHAR_ZIVUZ", "DLG_CH19_IDLE_ZIVUZ_04"}, {character == "CHAR_KAT", "DLG_CH19_IDLE_KAT_01"}});
    }

    // --- Dialogs

    void bothMove(Name action, Name idle) {
        for (const char* character : {"CHAR_KAT", "CHAR_ZIVUZ"}) play(character, action).thenLoop(idle);
    }

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH19_07") bothMove("action_4", "idle_3");
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH19_06") return;
        if (mark == "CHANGE_POSE_LOOKING") bothMove("action_4", "idle_3");
        if (mark == "CHANGE_POSE_EXAMINE") bothMove("action_3", "idle_1");
    }

    void onDialogCompleted(Name) override { continueStory(); }
};

const SceneLogic<CH19_StarshipSuite> ch19StarshipSuite{"STARSHIP", {"CH19"}};
