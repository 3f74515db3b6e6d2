// Vovir sits sobbing, and talks only over a cup of tea.

#include "Classes/Audio/FadeSoundTo.h"
#include "Classes/Locations/House/LC_Parlor.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH3_Parlor : public LC_Parlor {
    static constexpr Flag wentForTea{"WENT_TO_KITCHEN"}, handHeldOut{"VOVIR_HOLDING_HAND"}, teaTasted{"TEA_DLG_END"};

    static bool wantsTea() { return after("DLG_CH3_D10@END") || after("DLG_CH3_D11@END"); }
    static std::string teaDialog() {
        return firstOf({{after("BLACK_TEA"), "DLG_CH3_D12_BL"},
                        {after("GREEN_TEA"), "DLG_CH3_D12_GR"},
                        {after("LEMON_TEA"), "DLG_CH3_D12_LE"},
                        {after("CHAMOMILE_TEA"), "DLG_CH3_D12_CA"}});
    }

    void onLCLogicOpened() override {
        sideScenesDependences();
        updateCharsIdleStates();
        continueStory();
    }

    void sideScenesDependences() {
        const bool isHerTurn = after("ILL_GO@CHOICE") || (after("ZOD_SHOULD@CHOICE") && after("DLG_CH3_D13@END") && after("DLG_CH3_D15@END"));
        if (isHerTurn && reportOnce("PARLOR_VISIT_AFTER_DLG_CH3_D9")) placeHere("CHAR_VOVIR");
        if (wentForTea && before("CAMOMILE_TEA@TAKEN")) showIdleBBT("BB_3_15");
        if (after("CAMOMILE_TEA@TAKEN") && !handHeldOut) enable("cr_give_tea");
        if (after("DLG_CH3_D18@END")) dismiss("CHAR_VOVIR", "State1");
    }

    void updateCharsIdleStates() {
        if (!isHere("CHAR_VOVIR", "State1")) return;
        loop("CHAR_VOVIR", {{after("CAMOMILE_TEA@USED"), "idle_4"}, {handHeldOut, "idle_3"}, {wantsTea(), "idle_2"}, {true, "idle_1"}});
        if (!wantsTea()) playSound("VOVIR_SOBBING");
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Parlor::onAnimateSceneAppearanceEnded();
        if (before("CAMOMILE_TEA@TAKEN") || !once(handHeldOut)) return;
        act("CHAR_VOVIR", "action_2");
        playSound("VOVIR_HAND_OUT");
    }

    void updateSceneDynamicState() override {
        if (!wentForTea || before("CAMOMILE_TEA@TAKEN")) return;
        if (after("CAMOMILE_TEA@USED") && !teaTasted && !teaDialog().empty()) return runStoryDialog(teaDialog());
        if (teaTasted && before("DLG_CH3_D12@END")) return runStoryDialog("DLG_CH3_D12");
    }

    // --- Vovir

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_VOVIR") return;
        if (wantsTea()) return runIdleDialog(after("DLG_CH3_D12@END") ? "DLG_CH3_IDLE_VOVIR_02" : "DLG_CH3_IDLE_VOVIR_01");
        if (after("ILL_GO@CHOICE")) return runStoryDialog("DLG_CH3_D10");
        if (after("ZOD_SHOULD@CHOICE")) return runStoryDialog("DLG_CH3_D11");
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        LC_Parlor::onSpineAnimTrackComplete(node, track);
        if (node == "c_vovir_s1" && track == "idle_1") playSound("VOVIR_SOBBING");
    }

    void onInvItemConsumed(Name item) override {
        if (item != "CAMOMILE_TEA") return;
        stop("c_vovir_s1", "action_2");
        act("CHAR_VOVIR", "action_3");
        playSound("VOVIR_TAKES_TEA");
        disable("cr_give_tea");
        continueStory();
    }

    // --- Dialogs and leaving

    // In place of the base: no dialog reports its start here.
    void onDialogStarts(DialogNode*, Name dialog) override {
        if (dialog != "DLG_CH3_D10" && dialog != "DLG_CH3_D11") return;
        act("CHAR_VOVIR", "action_1");
        runCasualSoundAction(getCasualSoundGroup("VOVIR_SOBBING"), "VOVIR_SOBBING", FadeSoundTo::create(1.5f, 0, FadeSoundTo::LINEAR).get());
        playSound("VOVIR_SOBBING_END");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != teaDialog()) return;
        teaTasted.set();
        continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (wantsTea()) wentForTea.set();
    }
};

const SceneLogic<CH3_Parlor> ch3Parlor{"PARLOR", {"CH3"}};
