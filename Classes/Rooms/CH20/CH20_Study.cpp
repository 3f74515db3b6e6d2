/*
 * Runs the study from the end of DLG_CH20_08 to the black bar text BB_20_12, with a lock-breaking
 * minigame between two dialogs. Opening the room places Zivuz, restores the notebook and his pose
 * from story progress, and then continues the story. Finishing the first dialog opens the
 * minigame, and finishing the second leads on to the text. The poses set live by the dialog
 * handlers have to agree with those restored on opening.
 */
#include "Classes/Locations/House/LC_Study.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz has put Razore's two sticks into his notebook, and Radoz breaks the lock.
class CH20_Study : public LC_Study {
    static constexpr Flag zivuzPlaced{"SCENE_LOGIC_INITED"}, hackBegun{"MG_STARTED"};

    void onLCLogicOpened() override {
        // The story test stands before once, so an early visit doesn't use up the flag and leave
        // Zivuz unplaced later.
        if (after("DLG_CH20_08@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        if (zivuzPlaced) updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        const bool isHacked = after("MG_USB_HACK@END");
        if (isHacked) disable("cr_mg_usb_hack");
        setShown("notebook", !isHacked);
        setShown("notebook_unlock", isHacked);
        // The first true row wins, which is why the catch-all stands last. With DLG_CH20_09 over
        // and the hack not begun, the first row fails and the second gives idle_2, the same pose
        // that the end of that dialog leaves him in.
        loop("CHAR_ZIVUZ", {{before("DLG_CH20_09@END"), "idle_1"},
                            {!hackBegun, "idle_2"},
                            {between("MG_USB_HACK@END", "DLG_CH20_10@END"), "idle_1"},
                            {true, "idle_3"}});
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH20_08@END", "DLG_CH20_09@END")) return runStoryDialog("DLG_CH20_09");
        if (between("MG_USB_HACK@END", "DLG_CH20_10@END")) return runStoryDialog("DLG_CH20_10");
        if (between("DLG_CH20_10@END", "BB_20_12@END")) return showStoryBBT("BB_20_12");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ")
            chat({{between("DLG_CH20_09@END", "MG_USB_HACK@END"), "DLG_CH20_IDLE_ZIVUZ_07"}, {after("DLG_CH20_10@END"), "DLG_CH20_IDLE_ZIVUZ_08"}});
    }

    // --- Dialogs and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH20_10") return;
        if (mark == "CHANGE_POSE") play("CHAR_ZIVUZ", "action_4").thenLoop("idle_4");
        if (mark == "CHANGE_POSE_2") play("CHAR_ZIVUZ", "action_5").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH20_09") {
            // No continueStory follows here, because the next story step waits for the minigame to
            // end.
            play("CHAR_ZIVUZ", "action_1").locked().thenLoop("idle_2");
            openErrand("MG_USB_HACK", "cr_mg_usb_hack");
        }
        if (dialog != "DLG_CH20_10") return;
        play("CHAR_ZIVUZ", "action_3").thenLoop("idle_3");
        continueStory();
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        // The flag is tested last, so just a default entry into the minigame marks it as begun,
        // and a second entry doesn't repeat the movement.
        if (scene == "MG_USB_HACK" && mode == "DEFAULT" && once(hackBegun)) play("CHAR_ZIVUZ", "action_2").thenLoop("idle_2");
    }
};

const SceneLogic<CH20_Study> ch20Study{"STUDY", {"CH20"}};
