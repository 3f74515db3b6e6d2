// Before dinner Radoz talks to Zod, Kat and Vovir, who needs her inhaler. Then Zivuz raises his glass.

#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH2_DinningHall : public LC_DinningHall {
    static constexpr Flag guestsPlaced{"START_STATE_INITED"}, inhalerAwaited{"HO_DINING_HALL_COMPLETE"}, allHaveTalked{"MAIN_DIALOGS_ENDED"};
    static constexpr SavedText zodPose{"CHAR_ZOD_POSE"};
    static constexpr const char* cough = "VOVIR_COUGHS_IDLE";

    bool coughAudible_ = false; // not while she still speaks

    static bool hasMetDiruzo() { return after("CS_DIRUZO_BOOK@END") || after("CS_DIRUZO_CAT@END"); }

    void onLCLogicOpened() override {
        sideScenesDependences();
        updateCharIdleStates();
        continueStory();
    }

    void sideScenesDependences() {
        if (after("NECKLACE@USED") && once(guestsPlaced))
            placeHere({"CHAR_DIRUZO", "CHAR_RAZORE", "CHAR_FREDDIE", "CHAR_ADMIRAL", "CHAR_VOVIR", "CHAR_ZOD", "CHAR_KAT", "CHAR_ZIVUZ"});
        if (after("HO_DINING_HALL@TPL_1@COMPLETE") && once(inhalerAwaited)) enable("cr_vovir_inhaler");
    }

    void updateCharIdleStates() {
        if (hasMetDiruzo()) loop("CHAR_ZIVUZ", "idle");
        if (before("NECKLACE@USED")) return;
        for (const char* guest : {"CHAR_FREDDIE", "CHAR_RAZORE", "CHAR_ADMIRAL", "CHAR_DIRUZO"}) loop(guest, "idle");
        coughAudible_ = between("DLG_CH2_D6@END", "INHALER@USED");
        for (const char* guest : {"CHAR_VOVIR", "CHAR_ZOD", "CHAR_KAT"}) loop(guest, coughAudible_ ? "idle_2" : "idle_1");
        if (coughAudible_) runVovirIdleCoughSound();
    }

    void updateSceneDynamicState() override {
        if (hasMetDiruzo() && before("BB_2_29@END")) return showStoryBBT("BB_2_29");
        if (between("INHALER@USED", "DLG_CH2_D10@END")) return runStoryDialog("DLG_CH2_D10");
        if (allHaveTalked && before("DLG_CH2_D9@END")) return runStoryDialog("DLG_CH2_D9");
        if (between("DLG_CH2_D9@END", "CS_ZIVUZ_POISONED@START")) return payAndOpenChapter("CS_ZIVUZ_POISONED", "CH3");
    }

    void onStoryPointReached(Name point) override {
        if (!isOneOf(point, {"DLG_CH2_D7@END", "DLG_CH2_D8@END", "DLG_CH2_D9@END", "DLG_CH2_D10@END"})) return;
        if (after("DLG_CH2_D7@END") && after("DLG_CH2_D8@END") && after("DLG_CH2_D10@END")) allHaveTalked.set();
        continueStory();
    }

    // --- Characters and items

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_VOVIR") {
            if (before("DLG_CH2_D6@END")) return runStoryDialog("DLG_CH2_D6");
            return runIdleDialog(before("DLG_CH2_D10@END") ? "DLG_CH2_IDLE_VOVIR_01" : "DLG_CH2_IDLE_VOVIR_02");
        }
        if (character == "CHAR_ZOD") return talk("DLG_CH2_D7", "DLG_CH2_IDLE_ZOD_01", "DLG_CH2_IDLE_ZOD_03");
        if (character == "CHAR_KAT") return talk("DLG_CH2_D8", "DLG_CH2_IDLE_KAT_01", "DLG_CH2_IDLE_KAT_03");
        chat({{character == "CHAR_ZIVUZ", "DLG_CH2_IDLE_ZIVUZ_04"},
              {character == "CHAR_FREDDIE", "DLG_CH2_IDLE_FREDDIE_01"},
              {character == "CHAR_ADMIRAL", "DLG_CH2_IDLE_ADMIRAL_01"},
              {character == "CHAR_RAZORE", "DLG_CH2_IDLE_RAZORE_02"},
              {character == "CHAR_DIRUZO", "DLG_CH2_IDLE_DIRUZO_03"}});
    }

    void talk(Name story, Name afterwards, Name whileVovirCoughs) {
        if (between("DLG_CH2_D6@END", "DLG_CH2_D10@START")) return runIdleDialog(whileVovirCoughs);
        after(story + "@END") ? runIdleDialog(afterwards) : runStoryDialog(story);
    }

    void zodPlays(Name track, Name idle) {
        play("CHAR_ZOD", track).thenLoop(idle).then([idle] { zodPose.set(idle); });
    }

    void zodAndKatPlay(Name track, Name idle) {
        zodPlays(track, idle);
        play("CHAR_KAT", track).thenLoop(idle);
    }

    void runVovirIdleCoughSound() {
        playSound(cough);
        if (!coughAudible_) setCasualSoundVolume(getCasualSoundGroup(cough), cough, 0);
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        LC_DinningHall::onSpineAnimTrackComplete(node, track);
        if (node == "c_vovir_state1" && (track == "idle_2" || track == "action_1")) runVovirIdleCoughSound();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "INHALER") return;
        playSound("VOVIR_INHALATOR_USE");
        stopSound(cough);
        disable("cr_vovir_inhaler");
        play("CHAR_VOVIR", "action_2").thenLoop("idle_1").then([this] { continueStory(); });
    }

    // --- Dialogs

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH2_D7") zodPlays("action_front_1", "idle_front");
        if (dialog == "DLG_CH2_D8") play("CHAR_KAT", "action_front_1").thenLoop("idle_front");
    }

    void onDialogSpeechMarkTriggered(Name, Name mark) override {
        if (mark == "CHANGE_POSE_VOVIR") play("CHAR_VOVIR", "action_1").thenLoop("idle_2");
    }

    // In place of the base: here the end of a voice never moves a dialog on.
    void onDialogSpeechVOFinish(Name dialog, Name voice) override {
        if (dialog == "DLG_CH2_D6" && voice == "DLG_CH2_D6_17") coughAloud();
    }

    void coughAloud() {
        coughAudible_ = true;
        setCasualSoundVolume(getCasualSoundGroup(cough), cough, 100);
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH2_D6") {
            coughAloud(); // her last line may have no voice
            openErrand("HO_DINING_HALL", "cr_cart");
            zodAndKatPlay("action_1", "idle_2");
        }
        if (dialog == "DLG_CH2_D7") zodPlays("action_front_2", "idle_1");
        if (dialog == "DLG_CH2_D8") play("CHAR_KAT", "action_front_2").thenLoop("idle_1");
        if (dialog == "DLG_CH2_D10") {
            zodAndKatPlay("action_2", "idle_1");
            continueStory();
        }
    }
};

const SceneLogic<CH2_DinningHall> ch2DinningHall{"DINNING_HALL", {"CH2"}};
