#include "Classes/Locations/Island/LC_Docks.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz and the Admiral want to search the beach before the tide does, and need a light for it. The chapter ends as Radoz leaves.
class CH18_Docks : public LC_Docks {
    static constexpr Flag terraceLocked{"TERRACE_LOCKED"}, zivuzStrolled{"CH18_DOCKS_CHARS_VOID_A"};

    static bool isFirstTalkDue() { return between("DLG_CH18_07@END", "DLG_CH18_08@END"); }
    static bool isLightSought() { return between("DLG_CH18_08@END", "BB_18_11@END"); }
    static bool isSecondTalkDue() { return between("BB_18_11@END", "DLG_CH18_09@END"); }
    static bool isLightAwaited() { return between("DLG_CH18_09@END", "LIGHT_STICK@USED"); }
    static bool isLastTalkDue() { return between("LIGHT_STICK@USED", "DLG_CH18_10@END"); }

    void onLCLogicOpened() override {
        if (after("LIGHT_STICK@TAKEN") && once(terraceLocked)) lockScene("TERRACE");
        if (isFirstTalkDue() || isSecondTalkDue()) placeHere({"CHAR_ADMIRAL", "CHAR_ZIVUZ"});
        if (isSecondTalkDue()) zivuzStrolled.set();
        loop("CHAR_ADMIRAL", {{isLightSought(), "idle_2"}});
        loop("CHAR_ZIVUZ", {{isLightAwaited(), "idle_2"}, {isLastTalkDue(), "idle_3"}});
        continueStory();
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Docks::onAnimateSceneAppearanceEnded();
        if (!isFirstTalkDue()) return;
        play("CHAR_ZIVUZ", "action_2").locked().hudLocked().thenLoop("idle_1").then([this] {
            if (before("DLG_CH18_08@START")) runStoryDialog("DLG_CH18_08");
        });
    }

    void updateSceneDynamicState() override {
        if (isSecondTalkDue()) return runStoryDialog("DLG_CH18_09");
        if (isLastTalkDue()) return runStoryDialog("DLG_CH18_10");
        if (between("DLG_CH18_10@END", "BEACH19_UNLOCK")) return runSceneCustomScroll(-0.7f, "OPEN_BEACH");
    }

    void onSceneCustomScrollFinished(Name scroll) override {
        if (scroll != "OPEN_BEACH") return;
        runAfter(0.1f, [] {
            report("BEACH19_UNLOCK");
            unlockScene("BEACH");
        });
    }

    // --- Characters, taps and the light

    void onQVCharSATouched(Name character, Name) override {
        const bool isOver = after("DLG_CH18_10@END");
        if (character == "CHAR_ZIVUZ")
            chat({{isLightSought(), "DLG_CH18_IDLE_ZIVUZ_05"}, {isLightAwaited(), "DLG_CH18_IDLE_ZIVUZ_06"}, {isOver, "DLG_CH18_IDLE_ZIVUZ_07"}});
        if (character == "CHAR_ADMIRAL") chat({{isLightSought() || isLightAwaited(), "DLG_CH18_IDLE_ADMIRAL_05"}, {isOver, "DLG_CH18_IDLE_ADMIRAL_06"}});
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (teleport->checkTeleportSceneID("TERRACE")) showIdleBBT("BB_18_18");
    }

    void onInvItemConsumed(Name item) override {
        if (item != "LIGHT_STICK") return;
        disable("cr_light_stick_consumed");
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3").then([this] { continueStory(); });
    }

    // --- Dialogs and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH18_08") return;
        if (mark == "CHANGE_POSE") play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2");
        if (mark == "ZIVUZ_POSE") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH18_09") {
            enable("cr_light_stick_consumed");
            play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        }
        if (dialog == "DLG_CH18_10") continueStory();
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        LC_Docks::onBeforeTeleportToScene(scene, mode);
        if (before("DLG_CH18_10@END")) return;
        if (scene == "BOATHOUSE") mode = "NIGHT";
        openChapter("CH19");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH18_08@END") && once(zivuzStrolled)) sendAway("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH18_Docks> ch18Docks{"DOCKS", {"CH18_STORM_DAY", "CH18_STORM_NIGHT"}};
