#include "Classes/Locations/Island/LC_Cavern.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Rooms/CH18/Dizziness.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz finds a bullet, climbs a rope and falls. When Zivuz and the Admiral have picked her up, she looks at the rope.
class CH18_Cavern : public LC_Cavern {
    static constexpr Flag searchOffered{"CR_HO_CAVERN_DISABLED"}, headClear{"DIZZY_END"}, recovered{"DIZZINESS_ENDED"}, menPlaced{"CHARS_INITED"},
        menGone{"CHARS_TO_VOID"};
    static constexpr Flag firstMove{"FIRST_MOVE_DONE"}, secondMove{"SECOND_MOVE_DONE"}, cutSeen{"ZOOMING_DONE"};

    void onLCLogicOpened() override {
        sideScenesDependences();
        updateSceneStaticState();
        updateCharIdleStates();
        continueStory();
    }

    void sideScenesDependences() {
        if (after("CS_ROPE_CLIMB@END") && !recovered) swoon();
        if (after("CS_LOUD_FIGHT@END") && once(menGone))
            for (const char* man : {"CHAR_ZIVUZ", "CHAR_ADMIRAL"}) removeCharFromCurrentScene(man);
    }

    void swoon() {
        const auto comeRound = [this] {
            setTeleportArrowEnabled(*this, {"cr_prev_scene"}, true);
            headClear.set();
            if (before("DLG_CH18_01@END")) continueStory();
        };
        headClear.set(false);
        if (!headDizziness(*this, comeRound)) return comeRound();
        setTeleportArrowEnabled(*this, {"cr_prev_scene"}, headClear);
    }

    void updateSceneStaticState() {
        const bool isDown = after("CS_ROPE_CLIMB@END");
        for (const char* slot : {"r1", "r2"}) setSlotShown("anim_rope", slot, !isDown);
        for (const char* slot : {"rope2_1", "rope2_2"}) setSlotShown("anim_rope", slot, isDown);
    }

    void updateCharIdleStates() {
        if (between("CS_ROPE_CLIMB@END", "DLG_CH18_01@END") && once(menPlaced)) placeHere({"CHAR_ZIVUZ", "CHAR_ADMIRAL"});
        loop("CHAR_ZIVUZ", "idle_1");
        loop("CHAR_ADMIRAL", between("DLG_CH18_02@END", "BULLET_ROUND@USED") ? "idle_2" : "idle_1");
    }

    void updateSceneDynamicState() override {
        if (between("BB_17_30@END", "BB_18_02@END")) return showStoryBBT("BB_18_01");
        if (between("BB_18_02@END", "HO_CAVERN@TPL_1@COMPLETE")) return once(searchOffered) ? openErrand("HO_CAVERN", "cr_ho_cavern") : void();
        if (between("BULLET_ROUND@TAKEN", "CS_ROPE_CLIMB@END")) {
            disable("cr_ho_cavern");
            return runCutscene("CS_ROPE_CLIMB");
        }
        if (between("CS_ROPE_CLIMB@END", "DLG_CH18_01@END") && headClear) return runStoryDialog("DLG_CH18_01");
        if (between("BB_18_04@END", "CAMERA@CUT_ROPE@END")) {
            disable("cr_cu_rope");
            return runCameraWithTemplate("CUT_ROPE");
        }
        if (between("CAMERA@CUT_ROPE@END", "DLG_CH18_02@END")) return runStoryDialog("DLG_CH18_02");
        if (between("BULLET_ROUND@USED", "DLG_CH18_03@END")) return runStoryDialog("DLG_CH18_03");
        if (between("DLG_CH18_03@END", "BB_18_05@END")) return showStoryBBT("BB_18_05");
    }

    // --- Characters and the bullet

    void onQVCharSATouched(Name character, Name) override {
        const bool hasBullet = after("DLG_CH18_03@END"), wantsBullet = after("DLG_CH18_02@END"), hasSpoken = after("DLG_CH18_01@END");
        if (character == "CHAR_ZIVUZ")
            chat({{hasBullet, "DLG_CH18_IDLE_ZIVUZ_03"}, {wantsBullet, "DLG_CH18_IDLE_ZIVUZ_02"}, {hasSpoken, "DLG_CH18_IDLE_ZIVUZ_01"}});
        if (character == "CHAR_ADMIRAL")
            chat({{hasBullet, "DLG_CH18_IDLE_ADMIRAL_03"}, {wantsBullet, "DLG_CH18_IDLE_ADMIRAL_02"}, {hasSpoken, "DLG_CH18_IDLE_ADMIRAL_01"}});
    }

    void onIBItemAdded(Name item) override {
        LC_Cavern::onIBItemAdded(item);
        if (item == "BULLET_ROUND") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "BULLET_ROUND") return;
        disable("cr_bullet_round_consumed");
        play("CHAR_ADMIRAL", "action_2").thenLoop("idle_1");
        continueStory();
    }

    // --- The rope

    static Thing rope() { return cu("anim_clipper/background/anim_rope"); }

    void onCloseupBeforeOpened(Name) override { updateCUCutRope(); }

    void updateCUCutRope() {
        if (!nodeOf(rope())) return;
        setSwipeable(cu("cr_bbt_rope"), !secondMove);
        setSwipeable(cu("cr_move_rope_first"), !secondMove && before("BB_18_09@START"));
        setSwipeable(cu("cr_move_rope_second"), !secondMove && after("BB_18_09@START"));
        play(rope(), firstOf({{!firstMove, "idle_1"}, {!secondMove, "idle_2"}, {true, "idle_3"}}));
        if (!secondMove) return;
        if (cutSeen) return showStoryBBT("BB_18_04");
        lockCUTouches();
        lockMainGui();
        act(cu("anim_clipper"), "zoom_in").then([this] { showStoryBBT("BB_18_03"); });
    }

    void zoomOut() {
        act(cu("anim_clipper"), "zoom_out").then([this] {
            unlockCUTouches();
            unlockMainGui();
            cutSeen.set();
            updateCUCutRope();
        });
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_bbt_rope") showIdleBBT("BB_18_08");
        if (catcher == "cr_move_rope_first") {
            firstMove.set();
            play(rope(), "action_1").locked().then([this] {
                showStoryBBT("BB_18_09");
                updateCUCutRope();
            });
        }
        if (catcher == "cr_move_rope_second") {
            secondMove.set();
            play(rope(), "action_2").locked().hudLocked().then([this] { updateCUCutRope(); });
        }
    }

    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) override {
        if (screen == PGST_CAMERA && getCU()) closeCU();
    }

    void onCameraTemplateFinish(Name photo) override {
        if (photo == "CUT_ROPE") continueStory();
    }

    // --- Dialogs, texts and the comic

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH18_03" && mark == "CHANGE_POSE_02") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH18_01") {
            enable("cr_cu_rope");
            recovered.set();
        }
        if (dialog == "DLG_CH18_02") {
            enable("cr_bullet_round_consumed");
            play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2");
        }
        if (dialog == "DLG_CH18_03") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_18_01") showStoryBBT("BB_18_02");
        if (text == "BB_18_03") zoomOut();
        if (text == "BB_18_02" || text == "BB_18_04") continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Cavern::onCSFinishShowLastPage(cutscene);
        if (cutscene != "CS_ROPE_CLIMB") return;
        updateSceneStaticState();
        updateCharIdleStates();
        sideScenesDependences();
        continueStory();
    }
};

const SceneLogic<CH18_Cavern> ch18Cavern{"CAVERN", {"CH18"}};
