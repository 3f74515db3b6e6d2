#include "Classes/Locations/Island/LC_Beach.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/Room.h"

// By Zivuz's light the three of them comb the beach, and find a knife.
class CH19_Beach : public LC_Beach {
    static constexpr Flag menPlaced{"CHARS_INITED"}, lightOn{"ZIVUZ_LIGHT_ON"}, menGone{"MOVE_CHARS_VOID"};
    // The Admiral's skeleton mixes the light on him over his pose.
    static constexpr int pose = 0, glow = 1;

    void onLCLogicOpened() override {
        if (after("DLG_CH18_10@END") && once(menPlaced)) placeHere({"CHAR_ADMIRAL", "CHAR_ZIVUZ"});
        updateCharIdleStates();
        switchOnLight(lightOn);
        continueStory();
    }

    void updateCharIdleStates() {
        const bool isFindInHand = between("CS_SANDY_FINDS@END", "DLG_CH19_03@END");
        loop("CHAR_ZIVUZ", {{before("DLG_CH19_14@END"), "idle_1"}, {!lightOn, "idle_2"}, {isFindInHand, "idle_4"}, {true, "idle_3"}});
        loop("CHAR_ADMIRAL", before("DLG_CH19_02@END") || isFindInHand ? "idle_1" : "idle_2", pose);
        if (lightOn) loop("CHAR_ADMIRAL", "light_on", glow);
    }

    void switchOnLight(bool on) {
        for (const auto& node : getContainer()->getContainerNode()->getChildren())
            if (node->getCustomID() == "LIGHT_ON") node->setVisible(on);
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH18_10@END", "DLG_CH19_01@END")) return runStoryDialog("DLG_CH19_01");
        if (after("DLG_CH19_01@END") && between("BB_19_27@END", "DLG_CH19_14@END")) return runStoryDialog("DLG_CH19_14");
        if (after("DLG_CH19_14@END") && !lightOn) return crackLightStick();
        if (lightOn && before("DLG_CH19_02@END")) return runStoryDialog("DLG_CH19_02");
        if (between("HO_BEACH@TPL_1@COMPLETE", "CS_SANDY_FINDS@END")) return runCutsceneOnArrival("CS_SANDY_FINDS");
        if (between("SMALL_KNIFE@TAKEN", "DLG_CH19_03@END")) return runStoryDialog("DLG_CH19_03");
    }

    void onAttentionPointerEnded() override {
        LC_Beach::onAttentionPointerEnded();
        continueStory();
    }

    // --- Characters and the knife

    // The HUD is back as soon as there is light, for the talk that begins then; or else when the movement is over.
    void crackLightStick() {
        lightStick_.lockMainGui();
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3").then([this] { lightStick_.unlockMainGui(); });
    }

    void onSpineAnimTrackEvent(Name node, Name track, Name event) override {
        if (node != "c_zivuz_s1" || track != "action_2" || event != "light_on") return;
        lightStick_.unlockMainGui();
        lightOn.set();
        switchOnLight(true);
        loop("CHAR_ADMIRAL", "light_on", glow);
        continueStory();
    }

    void admiralTurns() {
        play("CHAR_ADMIRAL", "action_1", pose).then([this] { loop("CHAR_ADMIRAL", "idle_2", pose); });
    }

    void onQVCharSATouched(Name character, Name) override {
        const bool isOver = after("DLG_CH19_03@END"), isSearching = after("DLG_CH19_02@END");
        if (character == "CHAR_ZIVUZ") chat({{isOver, "DLG_CH19_IDLE_ZIVUZ_02"}, {isSearching, "DLG_CH19_IDLE_ZIVUZ_01"}});
        if (character == "CHAR_ADMIRAL") chat({{isOver, "DLG_CH19_IDLE_ADMIRAL_02"}, {isSearching, "DLG_CH19_IDLE_ADMIRAL_01"}});
    }

    void onIBItemAdded(Name item) override {
        LC_Beach::onIBItemAdded(item);
        if (item != "SMALL_KNIFE") return;
        disable("cr_ho_beach");
        continueStory();
    }

    // --- Dialogs, the comic and leaving

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH19_02") admiralTurns();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH19_14" && mark == "LIGHT_STICK") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (dialog != "DLG_CH19_03") return;
        if (mark == "CHANGE_POSE_ADMIRAL") admiralTurns();
        if (mark == "CHANGE_POSE_TEXTING") play("CHAR_ZIVUZ", "action_3").thenLoop("idle_5");
        if (mark == "CHANGE_POSE_NORMAL") play("CHAR_ZIVUZ", "action_4").thenLoop("idle_3");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH19_14") continueStory();
        if (dialog == "DLG_CH19_02") openErrand("HO_BEACH", "cr_ho_beach");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Beach::onCSFinishShowLastPage(cutscene);
        if (cutscene != "CS_SANDY_FINDS") return;
        receive("SMALL_KNIFE");
        updateCharIdleStates();
    }

    void onCSEnded(Name cutscene) override {
        LC_Beach::onCSEnded(cutscene);
        if (cutscene == "CS_SANDY_FINDS") checkReceivedItems();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH19_03@END") && once(menGone)) sendAway({"CHAR_ZIVUZ", "CHAR_ADMIRAL"});
    }

    MSGTouchesLockProvider lightStick_;
};

const SceneLogic<CH19_Beach> ch19Beach{"BEACH", {"CH19"}};
