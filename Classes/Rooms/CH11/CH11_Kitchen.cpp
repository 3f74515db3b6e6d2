// Bird is locked in the cold room. A knife from the counter slips the latch.

#include "Classes/Locations/House/LC_Kitchen.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH11_Kitchen : public LC_Kitchen {
    static constexpr Flag counterSearched{"FIRST_LOGIC_INITED"}, doorSeen{"CU_FRDG_FIRST_OPENED"}, knifeIn{"KNIFE_USED"}, doorOpened{"FRIDGE_DOOR_OPENED"},
        curtainBegun{"CURTAIN_START"}, birdFreed{"CURTAIN_FINISH"}, birdGone{"SCENE_CHANGED"};
    static constexpr const char* curtain = "AFTER_CLOSEUP";

    void onLCLogicOpened() override {
        setCUStateFunc("cu_fridge_door", [this] { updateCUDoorState(); });
        if (after("HO_KITCHEN@TPL_3@COMPLETE") && once(counterSearched)) {
            closeErrand("HO_KITCHEN", "cr_ho_kitchen");
            enable("cr_knife_consumer");
        }
        if (after("KNIFE@USED") && once(birdFreed)) placeHere("CHAR_BIRD");
        loop("CHAR_BIRD", "idle_2");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("CS_LOUD_KNOCKING@END", "BB_11_06@END")) return showStoryBBT("BB_11_06");
        if (between("KNIFE@TAKEN", "BB_11_20@END")) return showStoryBBT("BB_11_20");
        if (between("KNIFE@USED", "BB_11_13@END")) return showStoryBBT("BB_11_13");
        if (birdFreed && before("DLG_CH11_D03@END")) return runStoryDialog("DLG_CH11_D03");
        if (between("DLG_CH11_D03@END", "BB_11_07@END")) return showStoryBBT("BB_11_07");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_BIRD" && after("BB_11_07@END") && !birdGone) runIdleDialog("DLG_CH11_IDLE_BIRD_01");
    }

    // --- The knife and the door

    static Thing door() { return cu("anim_clipper/anim_door"); }

    void onIBItemAdded(Name item) override {
        LC_Kitchen::onIBItemAdded(item);
        if (item == "KNIFE") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item == "KNIFE") openCloseupFrom("cu_fridge_door");
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "KNIFE") onKnifeUsed();
    }

    void updateCUDoorState() { loop(door(), knifeIn ? "idle_2" : "idle_1"); }

    // Whoever looks at the door again sees it unlocked again.
    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup != "cu_fridge_door" || before("KNIFE@USED") || !knifeIn) return;
        knifeIn.set(false);
        updateCUDoorState();
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_fridge_door") return;
        if (once(doorSeen)) enable(cu("cr_bbt"));
        if (after("KNIFE@USED") && !knifeIn) onKnifeUsed();
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup == "cu_fridge_door" && catcher == "cr_bbt") showIdleBBT("BB_11_12");
    }

    void onKnifeUsed() {
        knifeIn.set();
        disable("cr_knife_consumer", cu("cr_knife_consumer"));
        playSound("CU_KNIFE_UNLOCK_FRIDGE");
        play(door(), "action_1").locked().then([this] {
            doorOpened.set();
            updateCUDoorState();
            showStoryBBT("BB_11_13");
        });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_fridge_door" && knifeIn) once(curtainBegun) ? runCurtain(curtain) : continueStory();
    }

    // --- Dialogs, texts and leaving

    void onSceneCurtainFadeInFinish(Name id) override {
        if (id != curtain) return;
        placeHere("CHAR_BIRD");
        loop("CHAR_BIRD", "idle_2");
        birdFreed.set();
    }

    void onSceneCurtainFadeOutFinish(Name id) override {
        if (id == curtain) continueStory();
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH11_D03") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_11_06") {
            openErrand("HO_KITCHEN", "cr_ho_kitchen");
            enable("cr_cu_fridge_door");
        }
        if (text != "BB_11_13") return;
        unlockScene("FRIDGE");
        disable("cr_cu_fridge_door");
        isRoomCUOpen() ? closeCU() : continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("BB_11_07@END") && once(birdGone)) dismiss("CHAR_BIRD", "State1");
    }
};

const SceneLogic<CH11_Kitchen> ch11Kitchen{"KITCHEN", {"CH11"}};
