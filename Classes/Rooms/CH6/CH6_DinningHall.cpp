// The guests learn that Lucas was murdered, and draw lots from the Admiral's hand for the first watch.

#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH6_DinningHall : public LC_DinningHall {
    // Who draws the short one, and of what.
    struct Outcome {
        Flag drawn;
        const char *cutscene, *lots;
        std::string_view spots;
    };
    static constexpr Outcome outcomes[]{
        {{"CU_ADMIRALS_HAND_COMPLETED_WITH_ZOD_TOOTH"}, "CS_ZOD_TOOTH", "TOOTHPICKS", "135"},
        {{"CU_ADMIRALS_HAND_COMPLETED_WITH_VOVIR_TOOTH"}, "CS_VOVIR_TOOTH", "TOOTHPICKS", "24"},
        {{"CU_ADMIRALS_HAND_COMPLETED_WITH_ZOD_MATCH"}, "CS_ZOD_MATCH", "MATCHES", "14"},
        {{"CU_ADMIRALS_HAND_COMPLETED_WITH_VOVIR_MATCH"}, "CS_VOVIR_MATCH", "MATCHES", "235"},
    };
    static constexpr Flag katPlaced{"CHAR_KAT_INITED_AFTER_D14"}, guestsPlaced{"CHARS_INITED_AFTER_D12"}, placedForLots{"CHARS_INITED_AFTER_ITEM_TAKEN"},
        placedForNews{"CHARS_INITED_BEFORE_MURDER_CS"}, placedForQuarrel{"CHARS_INITED_BEFORE_ADMIRAL_VS_RAZORE_CS"},
        placedForVovir{"CHARS_INITED_BEFORE_VOVIR_CS"}, placedForZod{"CHARS_INITED_BEFORE_ZOD_CS"};
    static constexpr Flag firstExit{"FIRST_EXIT"}, secondExit{"SECOND_EXIT"}, womenGone{"CHARS_SECOND_REMOVED"}, vovirGone{"VOVIR_GONE"}, zodGone{"ZOD_GONE"};
    static constexpr Flag lotsAwaited{"CONSUMER_SETTLED"}, lotsInHand{"ADMIRAL_TAKE_ACTION_COMPLETED"}, handShown{"ANIM_RUNNED"},
        spotsOffered{"CU_ADMIRALS_HAND_CATCHERS_INITED"};

    static bool areLots(Name state) { return after("MATCHES" + state) || after("TOOTHPICKS" + state); }
    static bool vovirLoses(Name state) { return after("CS_VOVIR_MATCH" + state) || after("CS_VOVIR_TOOTH" + state); }
    static bool zodLoses(Name state) { return after("CS_ZOD_MATCH" + state) || after("CS_ZOD_TOOTH" + state); }
    static bool admiralHoldsLots() { return areLots("@USED") && !vovirLoses("@START") && !zodLoses("@START"); }
    static bool admiralHasAsked() { return after("DLG_CH6_D16_01@END") || after("DLG_CH6_D16_02@END"); }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_admirals_hand", [this] { updateCUAdmiralsHand(); });
        sideScenesDependences();
        if (admiralHoldsLots()) lotsInHand.set();
        updateCharsIdleStates();
        updateSceneStaticState();
        updateItemConsumerState();
        continueStory();
    }

    void sideScenesDependences() {
        if (between("DLG_CH5_D14@END", "DLG_CH6_D02@END") && once(katPlaced)) placeHere("CHAR_KAT");
        if (after("DLG_CH6_D12@END") && once(guestsPlaced)) {
            placeHere("CHAR_KAT", "State2");
            placeHere({"CHAR_FREDDIE", "CHAR_VOVIR", "CHAR_DIRUZO"});
        }
        if (areLots("@TAKEN") && once(placedForLots)) {
            placeHere("CHAR_ADMIRAL", "State2");
            placeHere({"CHAR_KAT", "CHAR_FREDDIE", "CHAR_DIRUZO"}, "State4");
            placeHere("CHAR_VOVIR", "State3");
            placeHere("CHAR_ZOD");
        }
    }

    void updateSceneStaticState() {
        if (areLots("@TAKEN") || after("CS_MURDER_ANNOUNCEMENT@START")) show("sandwich_dish", "empty_plates");
    }

    void updateItemConsumerState() {
        Node* consumer = nodeOf("cr_admiral_consumer");
        const std::string lots = after("MATCHES@CHOICE") ? "MATCHES" : "TOOTHPICKS";
        if (!consumer || !admiralHasAsked() || !holds(lots)) return;
        if (once(lotsAwaited)) enable(consumer);
        consumer->setCustomID(lots);
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH5_D14@END", "DLG_CH6_D01@END")) return runStoryDialog("DLG_CH6_D01");
        if (between("DLG_CH6_D12@END", "DLG_CH6_D13@END")) return runStoryDialog("DLG_CH6_D13");
        if (between("DLG_CH6_D13@END", "CS_MURDER_ANNOUNCEMENT@END")) return runCutscene("CS_MURDER_ANNOUNCEMENT");
        if (between("CS_MURDER_ANNOUNCEMENT@END", "DLG_CH6_D14@END")) return runStoryDialog("DLG_CH6_D14");
        if (between("DLG_CH6_D14@END", "CS_ADMIRAL_VS_RAZORE@END")) return runCutscene("CS_ADMIRAL_VS_RAZORE");
        if (between("CS_ADMIRAL_VS_RAZORE@END", "DLG_CH6_D15@END")) return runStoryDialog("DLG_CH6_D15");
        if (between("MATCHES@TAKEN", "DLG_CH6_D16_01@END")) return runStoryDialog("DLG_CH6_D16_01");
        if (between("TOOTHPICKS@TAKEN", "DLG_CH6_D16_02@END")) return runStoryDialog("DLG_CH6_D16_02");
        if (areLots("@USED") && before("DLG_CH6_D17@END")) return runStoryDialog("DLG_CH6_D17");
        if (const Outcome* drawn = outcome(); drawn && before(drawn->cutscene + std::string("@END"))) return runCutscene(drawn->cutscene);
        if (vovirLoses("@END") && before("DLG_CH6_D17_01@END")) return runStoryDialog("DLG_CH6_D17_01");
        if (zodLoses("@END") && before("DLG_CH6_D17_02@END")) return runStoryDialog("DLG_CH6_D17_02");
        if ((after("DLG_CH6_D17_01@END") || after("DLG_CH6_D17_02@END")) && before("BB_6_07@END")) return showStoryBBT("BB_6_07");
    }

    // --- Characters. They take their new places behind each comic.

    void updateCharsIdleStates() {
        if (between("DLG_CH6_D12@END", "DLG_CH6_D13@END")) placeHere({"CHAR_FREDDIE", "CHAR_DIRUZO"});
        else if (between("DLG_CH6_D13@END", "CS_MURDER_ANNOUNCEMENT@START")) placeHere({"CHAR_FREDDIE", "CHAR_DIRUZO"}, "State2");
        else if (between("CS_MURDER_ANNOUNCEMENT@END", "CS_ADMIRAL_VS_RAZORE@END")) placeHere("CHAR_FREDDIE", "State3");
        else if (after("CS_ADMIRAL_VS_RAZORE@END") && !vovirLoses("@START") && !zodLoses("@START")) placeHere("CHAR_FREDDIE", "State4");

        if (after("CS_MURDER_ANNOUNCEMENT@START") && once(placedForNews)) {
            placeHere({"CHAR_KAT", "CHAR_DIRUZO"}, "State3");
            placeHere("CHAR_VOVIR", "State2");
            placeHere({"CHAR_ADMIRAL", "CHAR_RAZORE", "CHAR_BIRD"});
        }
        if (after("CS_ADMIRAL_VS_RAZORE@START") && once(placedForQuarrel)) {
            placeHere("CHAR_ADMIRAL", "State2");
            placeHere("CHAR_BIRD");
            placeHere({"CHAR_KAT", "CHAR_DIRUZO"}, "State4");
            placeHere("CHAR_VOVIR", "State3");
            dismiss("CHAR_RAZORE", "State1");
        }
        if (after("DLG_CH6_D15@END") && secondExit && !womenGone && !areLots("@TAKEN")) dismissWomen();
        if (vovirLoses("@START") && once(placedForVovir)) leaveAlone("CHAR_VOVIR");
        if (zodLoses("@START") && once(placedForZod)) leaveAlone("CHAR_ZOD");
        if (!admiralHoldsLots()) return;
        handLotsToAdmiral();
        play("CHAR_ADMIRAL", "idle_3");
    }

    void dismissWomen() {
        womenGone.set();
        dismiss("CHAR_BIRD", "State1");
        dismiss("CHAR_VOVIR", "State3");
    }

    void leaveAlone(Name loser) {
        placeHere(loser, "State4");
        for (const char* guest : {"CHAR_FREDDIE", "CHAR_DIRUZO", "CHAR_KAT"}) dismiss(guest, "State4");
        dismiss("CHAR_ADMIRAL", "State2");
        dismiss("CHAR_ZOD", "State1");
        dismiss("CHAR_VOVIR", "State3");
    }

    void handLotsToAdmiral() {
        placeHere("CHAR_ADMIRAL", "State2");
        const std::string others = after("MATCHES@USED") ? "sticks" : "matches";
        for (const char* number : {"1", "2"}) setSlotShown("CHAR_ADMIRAL", others + number, false);
    }

    void onQVCharSATouched(Name character, Name state) override {
        const auto is = [&](const char* who, const char* how) { return character == who && state == how; };
        const bool lotsAgreed = after("DLG_CH6_D15@END");
        if (is("CHAR_ADMIRAL", "State2") && after("DLG_CH6_D17@END") && lotsInHand) openCloseupFrom("cu_admirals_hand");
        chat({{is("CHAR_KAT", "State1") && after("DLG_CH6_D01@END") && !firstExit, "DLG_CH6_IDLE_KAT_01"},
              {is("CHAR_KAT", "State4") && lotsAgreed, "DLG_CH6_IDLE_KAT_08"},
              {is("CHAR_ZOD", "State1") && before("DLG_CH6_D17_02@END"), "DLG_CH6_IDLE_ZOD_01"},
              {is("CHAR_ZOD", "State4") && after("DLG_CH6_D17_02@END"), "DLG_CH6_IDLE_ZOD_02"},
              {is("CHAR_BIRD", "State1") && lotsAgreed, "DLG_CH6_IDLE_BIRD_03"},
              {is("CHAR_VOVIR", "State3") && admiralHasAsked(), "DLG_CH6_IDLE_VOVIR_03"},
              {is("CHAR_VOVIR", "State3") && lotsAgreed, "DLG_CH6_IDLE_VOVIR_01"},
              {is("CHAR_VOVIR", "State4") && after("DLG_CH6_D17_01@END"), "DLG_CH6_IDLE_VOVIR_02"},
              {is("CHAR_DIRUZO", "State4") && lotsAgreed, "DLG_CH6_IDLE_DIRUZO_01"},
              {is("CHAR_FREDDIE", "State4") && lotsAgreed, "DLG_CH6_IDLE_FREDDIE_01"},
              {is("CHAR_ADMIRAL", "State2") && !areLots("@TAKEN"), "DLG_CH6_IDLE_ADMIRAL_01"},
              {is("CHAR_ADMIRAL", "State3") && holds("MATCHES"), "DLG_CH6_IDLE_ADMIRAL_02"},
              {is("CHAR_ADMIRAL", "State3") && holds("TOOTHPICKS"), "DLG_CH6_IDLE_ADMIRAL_03"}});
    }

    void onInvItemConsumed(Name item) override {
        if (!isOneOf(item, {"MATCHES", "TOOTHPICKS"})) return;
        disable("cr_admiral_consumer");
        handLotsToAdmiral();
        playSound("ADMIRAL_TAKES_TOOTHPICKS_MATCHES");
        act("CHAR_ADMIRAL", "take").then([] { lotsInHand.set(); });
        continueStory();
    }

    // --- The Admiral's hand

    static constexpr const char* spots[]{"cr_1", "cr_2", "cr_3", "cr_4", "cr_5"};

    BSpineAnimation* hand() const { return nodeOf<BSpineAnimation>(cu("anim_clipper/anim_hand")); }

    // Null until one is drawn.
    static const Outcome* outcome() {
        const Outcome* drawn = std::ranges::find_if(outcomes, [](const Outcome& each) -> bool { return each.drawn; });
        return drawn == std::end(outcomes) ? nullptr : drawn;
    }

    void updateCUAdmiralsHand() {
        if (handShown) loop(hand(), "idle_mt");
        if (hand()) hand()->setAnimationPaused(!handShown);
        for (const char* slot : {"1_m27", "2_m13", "3_p1", "4_p13", "5_p24", "1s_m25", "2_s", "3_s_p17", "2_s_p18", "2_s_p28"})
            setSlotShown(hand(), std::string("match_") + slot, after("MATCHES@USED"));
        for (const char* slot : {"1_m27", "2_m9", "3_p4", "4_p16", "5_p28", "1_s_m20", "2_s_p8", "3_s_p15", "4_s_p23", "5_s_p37"})
            setSlotShown(hand(), std::string("toothpick_") + slot, before("MATCHES@USED"));
        if (!once(spotsOffered)) return;
        for (const char* spot : spots) enable(cu(spot));
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_admirals_hand") return;
        for (const char* spot : spots) enableGestures(cu(spot));
        if (!once(handShown) || !hand()) return;
        hand()->setAnimationPaused(false);
        lockCUTouches();
        unlockCUTouches(1);
        act(cu("anim_clipper"), "action_show_hand");
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_admirals_hand") return;
        playSound("CU_ADMIR_HAND_TOOTH_OUT");
        draw(catcher.back());
    }

    void onCloseupCatcherGestureCompleted(Name closeup, Name catcher, Name) override {
        if (closeup == "cu_admirals_hand") draw(catcher.back());
    }

    void draw(char spot) {
        const std::string_view lots = after("MATCHES@USED") ? "MATCHES" : "TOOTHPICKS";
        for (const Outcome& each : outcomes)
            if (each.lots == lots && each.spots.find(spot) != each.spots.npos) each.drawn.set();
        lockCUTouches(); // for good: there is no second draw
        play(hand(), std::string("action_mt_") + spot).locked().thenLoop(std::string("idle_") + spot).then([this] {
            closeCU(0.3f);
            payForCutscenes();
        });
    }

    static void payForCutscenes() {
        if (outcome() && inventory().isEnoughEnergyForCutscene()) inventory().payForCutScene(outcome()->cutscene);
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_admirals_hand" && outcome()) continueStory();
    }

    // --- Dialogs, comics and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (mark != "CHANGE_POSE") return;
        if (dialog == "DLG_CH6_D13") {
            placeHere({"CHAR_DIRUZO", "CHAR_FREDDIE"}, "State2");
            for (const char* guest : {"CHAR_FREDDIE", "CHAR_DIRUZO"}) act(guest, "turn_head");
        }
        if (isOneOf(dialog, {"DLG_CH6_D16_01", "DLG_CH6_D16_02"})) {
            placeHere("CHAR_ADMIRAL", "State3");
            playSound("ADMIRAL_HAND_OUT");
            act("CHAR_ADMIRAL", "claim");
        }
    }

    void onDialogCompleted(Name dialog) override {
        if (isOneOf(dialog, {"DLG_CH6_D16_01", "DLG_CH6_D16_02"})) updateItemConsumerState();
        if (isOneOf(dialog, {"DLG_CH6_D13", "DLG_CH6_D14", "DLG_CH6_D17_01", "DLG_CH6_D17_02"})) continueStory();
    }

    void onCSStartShowFirstPage(Name) override {
        updateSceneStaticState();
        updateCharsIdleStates();
    }

    void onCSEnded(Name cutscene) override {
        LC_DinningHall::onCSEnded(cutscene);
        updateCharsIdleStates();
        continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH6_D01@END") && once(firstExit)) dismiss("CHAR_KAT", "State1");
        else if (after("DLG_CH6_D15@END") && once(secondExit)) dismissWomen();
        else if (after("DLG_CH6_D17_01@END") && once(vovirGone)) dismiss("CHAR_VOVIR", "State4");
        else if (after("DLG_CH6_D17_02@END") && once(zodGone)) dismiss("CHAR_ZOD", "State4");
    }
};

const SceneLogic<CH6_DinningHall> ch6DinningHall{"DINNING_HALL", {"CH6"}};
