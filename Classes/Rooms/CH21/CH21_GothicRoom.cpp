/*
 * Leads from the use of the suite key, through a wardrobe search, to the top being handed to
 * Zivuz. Taking the top and using it each start a dialog, and the dialog between them enables the
 * catcher for it. Items and finished dialogs both end in continueStory, which moves the scene on.
 * Zivuz is placed once and removed when the room is left after the last dialog.
 */
#include "Classes/Locations/House/LC_GothicRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz and Zivuz go through Diruzo's wardrobe for the top that she wore last night.
class CH21_GothicRoom : public LC_GothicRoom {
    static constexpr Flag zivuzPlaced{"CHAR_INIT"};

    void onLCLogicOpened() override {
        if (after("GOTHIC_SUITE_KEY@USED") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        // The rows use before alone, so they must stay in story order and the first true one
        // counts. With DLG_CH21_D17 over and the top unused, row one fails and row two gives
        // idle_2, although row three is true as well.
        loop("CHAR_ZIVUZ", {{before("DLG_CH21_D17@END"), "idle_1"}, {before("DIRUZOS_TOP@USED"), "idle_2"}, {before("DLG_CH21_D18@END"), "idle_3"}});
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("GOTHIC_SUITE_KEY@USED", "DLG_CH21_D16@END")) return runStoryDialog("DLG_CH21_D16");
        if (between("DIRUZOS_TOP@TAKEN", "DLG_CH21_D17@END")) return runStoryDialog("DLG_CH21_D17");
        if (between("DIRUZOS_TOP@USED", "DLG_CH21_D18@END")) return runStoryDialog("DLG_CH21_D18");
    }

    // --- Zivuz and the top

    void onQVCharSATouched(Name character, Name) override {
        // Here the latest event comes first, because earlier ones stay true. After DLG_CH21_D17
        // but before DLG_CH21_D18, the last two rows both hold and the middle one is chosen.
        // Reversing the list would keep him on his first line.
        if (character == "CHAR_ZIVUZ")
            chat({{after("DLG_CH21_D18@END"), "DLG_CH21_IDLE_ZIVUZ_06"},
                  {after("DLG_CH21_D17@END"), "DLG_CH21_IDLE_ZIVUZ_05"},
                  {after("DLG_CH21_D16@END"), "DLG_CH21_IDLE_ZIVUZ_04"}});
    }

    void onIBItemAdded(Name item) override {
        LC_GothicRoom::onIBItemAdded(item);
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "DIRUZOS_TOP") return;
        disable("cr_diruzos_top_consumer");
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
        continueStory();
    }

    // --- Dialogs and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH21_D18" && mark == "CH21_ZIVUZ_GOTHIC") play("CHAR_ZIVUZ", "action_3").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        // The search opens only after this dialog, so the top can't be found through it before
        // Zivuz has spoken.
        if (dialog == "DLG_CH21_D16") openErrand("HO_GOTHIC_SUITE", "cr_ho_gothic_suite");
        if (dialog == "DLG_CH21_D17") {
            enable("cr_diruzos_top_consumer");
            play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        }
        continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH21_D18@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH21_GothicRoom> ch21GothicRoom{"GOTHIC_ROOM", {"CH21"}};
