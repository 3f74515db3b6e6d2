// Zivuz takes his leave of Razore, and Radoz covers her with her own blanket.

#include "Classes/Locations/House/LC_RazoresRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH22_RazoresRoom : public LC_RazoresRoom {
    bool isZivuzDue_ = false; // as of the opening

    void onLCLogicOpened() override {
        isZivuzDue_ = after("DLG_CH22_D01@END");
        const bool isFarewell = isZivuzDue_ && before("DLG_CH22_03@END");
        if (isFarewell) placeHere({"CHAR_ZIVUZ", "CHAR_RAZORE"});
        if (after("HO_RAZORES_ROOM@TPL_4@COMPLETE")) disable("cr_razores_room_ho");
        updateSceneStaticState();
        loop("CHAR_ZIVUZ", {{isFarewell, "idle_1"}, {after("DLG_CH22_03@END"), "idle_2"}});
        if (after("DLG_CH22_03@END")) setCharState("CHAR_RAZORE", "State1");
        continueStory();
    }

    void updateSceneStaticState() {
        loop("anim_blanket", after("BLANKET_RAZORE@USED") ? "idle_2" : "idle_1");
        setEnabled("cr_blanket_consumer", holds("BLANKET_RAZORE"));
    }

    void updateSceneDynamicState() override {
        if (isZivuzDue_ && before("DLG_CH22_02@END")) return runStoryDialog("DLG_CH22_02");
        if (between("BLANKET_RAZORE@USED", "DLG_CH22_03@END")) return runStoryDialog("DLG_CH22_03");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ") chat({{after("DLG_CH22_03@END"), "DLG_CH22_IDLE_ZIVUZ_01"}, {after("DLG_CH22_02@END"), "DLG_CH22_IDLE_ZIVUZ_07"}});
    }

    // --- The blanket

    void onIBItemAdded(Name item) override {
        LC_RazoresRoom::onIBItemAdded(item);
        updateSceneStaticState();
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "BLANKET_RAZORE") return;
        updateSceneStaticState();
        if (play("anim_blanket", "action_1").thenLoop("idle_2").seconds() == 0) return;
        lockTouches();
        lockMainGui();
    }

    // Zivuz speaks before the blanket has settled.
    void onSpineAnimTrackEvent(Name node, Name track, Name event) override {
        if (node != "anim_blanket" || track != "action_1" || event != "event_action") return;
        unlockTouches();
        unlockMainGui();
        continueStory();
    }

    // --- Dialogs

    void onDialogStarts(Name dialog) override {
        if (isOneOf(dialog, {"DLG_CH22_02", "DLG_CH22_03"})) play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH22_03") profile().setSceneMode("AQUA_ROOM", "CH22");
        if (dialog != "DLG_CH22_02") return;
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_1");
        continueStory();
        openErrand("HO_RAZORES_ROOM", "cr_razores_room_ho");
    }
};

const SceneLogic<CH22_RazoresRoom> ch22RazoresRoom{"RAZORES_ROOM", {"CH22"}};
