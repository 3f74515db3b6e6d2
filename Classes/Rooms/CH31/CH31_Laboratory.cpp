#include "Classes/Locations/House/LC_Laboratory.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz analyses what was in the ring. If Radoz hasn't asked about her mother yet, she does so afterwards.
class CH31_Laboratory : public LC_Laboratory {
    static constexpr Flag zivuzPlaced{"ZIVUZ_INITED"};

    static bool logicBStartCondition() { return after("DLG_CH31_D05@END") && after("OH_THE_RING@CHOICE"); }
    static bool isActive() { return after("DLG_CH31_D11@END") || logicBStartCondition(); }

    void onLCLogicOpened() override {
        if (isActive()) {
            const bool isSearched = after("HO_LABORATORY@TPL_2@COMPLETE");
            if (once(zivuzPlaced)) placeHere("CHAR_ZIVUZ", "State2");
            else setCharState("CHAR_ZIVUZ", isSearched ? "State1" : "State2");
            updateCharIdleStates();
            setShown("analyzer_off/analyzer_on", isSearched);
        }
        continueStory();
    }

    void updateCharIdleStates() {
        loop("CHAR_ZIVUZ", {{between("DLG_CH31_D06@END", "HO_LABORATORY@TPL_2@COMPLETE"), "idle_2"},
                            {between("DLG_CH31_D07@END", "TABLET@USED"), "idle_2"},
                            {between("TABLET@USED", "DLG_CH31_D09@END") && before("DLG_CH31_D08@END"), "idle_3"},
                            {between("DLG_CH31_D09@END", "PICTURE_OF_MOM@USED"), "idle_2"},
                            {after("DLG_CH31_D09@END") && before("DLG_CH31_D13@END"), "idle_3ph"},
                            {true, "idle_1"}});
    }

    void updateSceneDynamicState() override {
        if (!isActive()) return;
        if (before("DLG_CH31_D06@END")) return runStoryDialog("DLG_CH31_D06");
        if (between("TABLET@TAKEN", "DLG_CH31_D07@END")) return runStoryDialog("DLG_CH31_D07");
        if (after("DLG_CH31_D11@END") && between("TABLET@USED", "DLG_CH31_D08@END")) return runStoryDialog("DLG_CH31_D08");
        if (logicBStartCondition() && between("TABLET@USED", "DLG_CH31_D09@END")) return runStoryDialog("DLG_CH31_D09");
        if (before("DLG_CH31_D10@END") && between("PICTURE_OF_MOM@USED", "DLG_CH31_D13@END")) return runStoryDialog("DLG_CH31_D13");
    }

    void onQVCharSATouched(Name, Name) override {
        chat({{between("DLG_CH31_D06@END", "HO_LABORATORY@TPL_2@COMPLETE"), "DLG_CH31_IDLE_ZIVUZ_05"},
              {between("DLG_CH31_D07@END", "TABLET@USED"), "DLG_CH31_IDLE_ZIVUZ_06"},
              {after("DLG_CH31_D08@END"), "DLG_CH31_IDLE_ZIVUZ_07_2"},
              {between("DLG_CH31_D09@END", "PICTURE_OF_MOM@USED"), "DLG_CH31_IDLE_ZIVUZ_04_2"}});
    }

    void onIBItemAdded(Name item) override {
        LC_Laboratory::onIBItemAdded(item);
        if (item != "TABLET") return;
        disable("cr_ho_laboratory");
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item == "TABLET") handOver("cr_tablet_consumer", "action_2", "idle_3");
        if (item == "PICTURE_OF_MOM") handOver("cr_picture_consumer", "action_2ph", "idle_3ph");
    }

    void handOver(Name catcher, Name action, Name idle) {
        disable(catcher);
        play("CHAR_ZIVUZ", action).thenLoop(idle);
        continueStory();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH31_D06" && mark == "CHANGE_POSE") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (dialog == "DLG_CH31_D13" && mark == "CHANGE_POSE") play("CHAR_ZIVUZ", "action_3ph").thenLoop("idle_1");
        if (!isOneOf(dialog, {"DLG_CH31_D08", "DLG_CH31_D09"})) return;
        if (mark == "CHANGE_POSE") play("CHAR_ZIVUZ", "action_3").thenLoop("idle_4");
        if (mark == "CHANGE_POSE_2") play("CHAR_ZIVUZ", "action_4").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH31_D06") openErrand("HO_LABORATORY", "cr_ho_laboratory");
        if (dialog == "DLG_CH31_D07" || dialog == "DLG_CH31_D09") {
            play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
            enable(dialog == "DLG_CH31_D07" ? "cr_tablet_consumer" : "cr_picture_consumer");
        }
        if (dialog != "DLG_CH31_D13") return;
        profile().saveLastVisitScene("CONTROL_ROOM");
        teleportToScene("CONTROL_ROOM", "CH31");
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        LC_Laboratory::onBeforeTeleportToScene(scene, mode);
        if (after("DLG_CH31_D08@END")) leaveForChapter("CH32", scene, mode);
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH31_D08@END") || after("DLG_CH31_D13@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH31_Laboratory> ch31Laboratory{"LABORATORY", {"CH31"}};
