#include "Classes/Locations/House/LC_BasementHall.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "Classes/Story/DialogsDataManager.h"

// Vovir has fled from the quarrel in the kitchen, and sits crying on the stairs.
class CH14_BasementHall : public LC_BasementHall {
    static constexpr Flag vovirPlaced{"CHARACTERS_INITED"}, vovirGone{"VOVIR_GONE"}, comicSet{"CS_BLAMING_GAME_INITED"};

    bool sniffAudible_ = true; // she can't sniff and speak at once

    void onLCLogicOpened() override {
        if (after("DLG_CH14_D03@END") && once(vovirPlaced)) placeHere("CHAR_VOVIR");
        updateCharIdleStates();
        continueStory();
    }

    void updateCharIdleStates() {
        if (!isHere("CHAR_VOVIR")) return;
        if (after("DLG_CH14_D04@END")) return vovirSniffs();
        loop("CHAR_VOVIR", "idle_1");
        playSound("VOVIR_CRYING");
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH14_D03@END", "DLG_CH14_D04@END")) return runStoryDialog("DLG_CH14_D04");
        if (after("DLG_CH14_D04@END") && once(comicSet)) addTransitionCS("KITCHEN", "CH14", "CS_BLAMING_GAME", OnTheWay::Optional);
    }

    // --- Vovir

    void vovirSniffs() {
        loop("CHAR_VOVIR", "idle_2");
        playVovirIdleSniffSound();
    }

    void playVovirIdleSniffSound() {
        replaySound("VOVIR_SNIFF");
        if (!sniffAudible_) setSniffAudible(false);
    }

    void setSniffAudible(bool audible) {
        sniffAudible_ = audible;
        setCasualSoundVolume("CH_14_BASEMENT", "VOVIR_SNIFF", audible ? 100 : 0);
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_VOVIR" && after("DLG_CH14_D04@END") && !vovirGone) runIdleDialog("DLG_CH14_IDLE_VOVIR_01");
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        if (node == "c_vovir" && track == "idle_1") replaySound("VOVIR_CRYING");
        if (node == "c_vovir" && track == "idle_2") playVovirIdleSniffSound();
    }

    // --- Dialogs and leaving

    void onDialogShowNextSpeech(DialogNode* dialog, const sDialogSpeechInfo* speech) override {
        LC_BasementHall::onDialogShowNextSpeech(dialog, speech);
        if (speech && speech->characterID == "CHAR_VOVIR") setSniffAudible(false);
    }

    void onDialogSpeechVOFinish(Name dialog, Name voice) override {
        if (!sniffAudible_) setSniffAudible(true);
        LC_BasementHall::onDialogSpeechVOFinish(dialog, voice); // which may show her next line
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH14_D04" || mark != "SHANGE_POSE") return;
        play("CHAR_VOVIR", "action_1").then([this] { vovirSniffs(); });
        stopSound("VOVIR_CRYING");
        playSound("VOVIR_LOWER_HANDS");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH14_D04") continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH14_D04@END") && once(vovirGone)) sendAway("CHAR_VOVIR");
    }
};

const SceneLogic<CH14_BasementHall> ch14BasementHall{"BASEMENT_HALL", {"CH14"}};
