// The rope bridge to the ruins has lost its peg. It is stood up, and driven in with Q's mallet.

#include "Classes/Locations/Island/LC_Jungle.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH11_Jungle : public LC_Jungle {
    static constexpr Flag razorePlaced{"RAZORE_INITED"}, bridgeOffered{"CU_BRIDGE_ENABLED"}, malletAwaited{"MALLET_CONSUMER_ENABLED"},
        ruinsOpened{"RUINS_UNLOCKED"}, razoreGone{"RAZORE_GONE_JUNGLE"};
    static constexpr Flag bridgeSeen{"CU_BRIDGE_A_INIT"}, malletAwaitedAtPeg{"CU_BRIDGE_B_INIT"}, gorgeTextDue{"NEED_START_BB_11_40"},
        pegStands{"PEG_STANDING"}, pegHammered{"PEG_HAMMERED"};

    void onLCLogicOpened() override {
        setCUStateFunc("cu_bridge", [this] { updateCUBridgeState(); });
        if (after("DLG_CH11_D08@END") && once(bridgeOffered)) enable("cr_cu_bridge");
        if (after("BB_11_39@END") && once(ruinsOpened)) unlockScene("RUINS");
        if (after("MALLET@TAKEN") && once(malletAwaited)) enable("cr_mallet_consumer");
        if (between("DLG_CH11_D07@END", "BB_11_39@END") && once(razorePlaced)) placeHere("CHAR_RAZORE");
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        setShown("bridge_fixed", pegStands);
        setShown("bridge_broken", !pegStands);
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH11_D07@END", "DLG_CH11_D08@END")) return runStoryDialog("DLG_CH11_D08");
        if (gorgeTextDue && before("BB_11_40@END")) return showStoryBBT("BB_11_40");
        if (between("MALLET@USED", "BB_11_39@END")) return showStoryBBT("BB_11_39");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_RAZORE") chat({{after("BB_11_39@END"), "DLG_CH11_IDLE_RAZORE_07"}, {after("DLG_CH11_D08@END"), "DLG_CH11_IDLE_RAZORE_06"}});
    }

    // --- The mallet

    void onInvItemConsumed(Name item) override {
        if (item != "MALLET") return;
        openCloseupFrom("cu_bridge");
        disable("cr_mallet_consumer", "cr_cu_bridge");
    }

    void onCloseupInvItemConsumed(Name closeup, Name item) override {
        if (closeup == "cu_bridge" && item == "MALLET") useMallet();
    }

    // --- The peg

    static Thing rope() { return cu("anim_clipper/anim_rope"); }

    void updateCUBridgeState() {
        loop(rope(), {{pegHammered, "idle_3"}, {pegStands, "idle_2"}, {after("DLG_CH11_D08@END"), "idle_1"}});
        if (pegStands && !pegHammered && before("BB_11_16@END")) showStoryBBT("BB_11_16");
        if (after("BB_11_39@END")) enable(cu("cr_bb_11_38"));
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_bridge") return;
        if (once(bridgeSeen)) enable(cu("cr_peg_lying"), cu("cr_bbt"));
        else if (after("BB_11_40@START")) offerCloserLooks();
        if (!pegStands) enableGestures(cu("cr_peg_lying"));
        if (after("MALLET@TAKEN") && once(malletAwaitedAtPeg)) enable(cu("cr_mallet_consumer"));
        if (after("MALLET@USED") && !pegHammered) useMallet();
    }

    void offerCloserLooks() {
        disable(cu("cr_bbt"));
        enable(cu("cr_bb_11_37"), cu("cr_bb_11_38"));
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_peg_lying") putPeg();
        if (catcher == "cr_peg_standing" && between("BB_11_16@END", "MALLET@TAKEN")) showIdleBBT("BB_11_17");
        if (catcher == "cr_peg_standing" && holds("MALLET")) showIdleBBT("BB_11_19");
        if (catcher != "cr_bbt") return;
        gorgeTextDue.set();
        continueStory();
    }

    void putPeg() {
        enable(cu("cr_peg_standing"));
        disable(cu("cr_peg_lying"), cu("cr_bb_11_37"));
        pegStands.set();
        updateSceneStaticState();
        playSound("CU_POLE_INSERT");
        play(rope(), "action_1").locked().then([this] { updateCUBridgeState(); });
    }

    void useMallet() {
        disable(cu("cr_peg_standing"), cu("cr_mallet_consumer"), "cr_mallet_consumer", "cr_cu_bridge");
        pegHammered.set();
        playSound("CU_MALLET_HAMMER_POLE");
        play(rope(), "action_2").locked().then([this] {
            updateCUBridgeState();
            closeCU(1);
        });
    }

    // The view may start this track by itself.
    void onNodeActionTrackCompleted(Node* node, Name track) override {
        if (!node || node->getName() != "background" || track != "peg_flight") return;
        updateCUBridgeState();
        unlockTouches();
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_bridge" && between("MALLET@USED", "BB_11_39@END")) continueStory();
    }

    // --- Dialogs, texts and leaving

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH11_D08") return;
        if (once(bridgeOffered)) enable("cr_cu_bridge");
        addTransitionCS("RUINS", "CH11", "CS_BRIDGE_FALL", OnTheWay::Optional);
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_11_40") offerCloserLooks();
        if (text == "BB_11_39" && once(ruinsOpened)) unlockScene("RUINS");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("BB_11_39@END") && once(razoreGone)) removeCharFromCurrentScene("CHAR_RAZORE");
    }
};

const SceneLogic<CH11_Jungle> ch11Jungle{"JUNGLE", {"CH11"}};
