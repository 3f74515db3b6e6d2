// Out of the Admiral's hearing, Zivuz asks for Razore's photograph. Then Radoz finds a crowbar in the shed.

#include "Classes/Locations/Island/LC_Overlook.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH24_Overlook : public LC_Overlook {
    static constexpr Flag zivuzPlaced{"SCENE_INIT"}, handsLowered{"ZIVUZ_LOWERED_HANDS"}, zivuzGone{"ZIVUZ_TO_VOID"};

    void onLCLogicOpened() override {
        if (after("DLG_CH24_07@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        loop("CHAR_ZIVUZ", {{handsLowered || after("CROWBAR@TAKEN"), "idle_1"},
                            {after("DLG_CH24_09@END"), "idle_4"},
                            {after("RAZORE_PHOTO@USED"), "idle_3"},
                            {after("DLG_CH24_08@END"), "idle_2"},
                            {true, "idle_1"}});
        continueStory();
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Overlook::onAnimateSceneAppearanceEnded();
        if (after("HO_OVERLOOK@TPL_2@COMPLETE") && once(handsLowered)) play("CHAR_ZIVUZ", "action_5").thenLoop("idle_1");
    }

    void updateSceneDynamicState() override {
        if (zivuzPlaced && before("DLG_CH24_08@END")) return runStoryDialog("DLG_CH24_08");
        if (between("RAZORE_PHOTO@USED", "DLG_CH24_09@END")) return runStoryDialog("DLG_CH24_09");
        if (between("CROWBAR@TAKEN", "DLG_CH24_10@END")) return runStoryDialog("DLG_CH24_10");
    }

    // --- Zivuz and the items

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{between("DLG_CH24_08@END", "RAZORE_PHOTO@USED"), "DLG_CH24_IDLE_ZIVUZ_6"},
              {between("DLG_CH24_09@END", "HO_OVERLOOK@TPL_2@COMPLETE"), "DLG_CH24_IDLE_ZIVUZ_7"},
              {after("DLG_CH24_10@END") && !zivuzGone, "DLG_CH24_IDLE_ZIVUZ_8"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item != "RAZORE_PHOTO") return;
        disable("cr_photo_consumer");
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
        continueStory();
    }

    void onIBItemAdded(Name item) override {
        LC_Overlook::onIBItemAdded(item);
        if (item == "CROWBAR") continueStory();
    }

    // --- Dialogs and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH24_09" && mark == "CH24_PHOTO_SWITCH") play("CHAR_ZIVUZ", "action_3").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH24_08") {
            enable("cr_photo_consumer");
            play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
            continueStory();
        }
        if (dialog == "DLG_CH24_09") {
            play("CHAR_ZIVUZ", "action_4").thenLoop("idle_4");
            openErrand("HO_OVERLOOK", "cr_ho_overlook");
        }
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH24_10@END") && once(zivuzGone)) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH24_Overlook> ch24Overlook{"OVERLOOK", {"CH24"}};
