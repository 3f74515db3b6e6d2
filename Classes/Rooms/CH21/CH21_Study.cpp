#include "Classes/Locations/House/LC_Study.h"
#include "Classes/Rooms/CH21/Suspect.h"
#include "Classes/Sessions/Scripts/Room.h"

// Everybody waits here to be questioned. What happens is settled when the room opens, and doesn't change until it opens again.
class CH21_Study : public LC_Study {
    enum class Stage { Empty, Planning, ZodMissing, AdmiralsTurn, FirstTurn, SecondTurn, QsTurn, AdmiralsAside, ThirdTurn };
    using enum Stage;
    // For each stage: its characters have been placed. Those without a name are placed at every opening.
    static constexpr Flag placed[]{{}, {"CHARS_INIT_A"}, {"CHAR_INIT_B"}, {"CHARS_INIT_C"}, {"CHARS_INIT_D"}, {"CHARS_INIT_E"}, {"CHARS_INIT_F"}, {}, {"CHARS_INIT_H"}};
    static constexpr Flag hasAppeared{"DIALOG_START"};
    static constexpr const Suspect &diruzo = suspects::diruzo, &zod = suspects::zod, &bird = suspects::bird;

    Stage sceneLogicState_ = Empty;

    static Stage loadSceneLogicState() {
        if (before("ZIVUZ@BLOCK_ID7@END")) return Empty;
        if (before("DLG_CH21_D02@END")) return Planning;
        if (before("CS_WE_WILL_FIND_YOU@END")) return ZodMissing;
        if (before("DLG_CH21_D13@END")) return AdmiralsTurn;
        const Suspect* first = suspects::called("FIRST");
        if (!first || !first->isDone()) return FirstTurn;
        if (std::ranges::count_if(suspects::all, &Suspect::isDone) < 2) return SecondTurn;
        if (before("DLG_CH21_D23@END")) return QsTurn;
        return before("DLG_CH21_D26@END") ? AdmiralsAside : ThirdTurn;
    }

    // Null in a stage in which nobody is called.
    const char* turn() const {
        return sceneLogicState_ == FirstTurn ? "FIRST" : sceneLogicState_ == SecondTurn ? "SECOND" : sceneLogicState_ == ThirdTurn ? "THIRD" : nullptr;
    }

    void onLCLogicOpened() override {
        sceneLogicState_ = loadSceneLogicState();
        if (const Flag& flag = placed[static_cast<int>(sceneLogicState_)]; !flag.name || once(flag)) placeCharacters();
        if (sceneLogicState_ == AdmiralsTurn) removeCharFromCurrentScene("CHAR_KAT");
        loop("CHAR_ZIVUZ", between("DLG_CH21_D01@END", "DLG_CH21_D03@END") ? "idle_2" : "idle_1");
        continueStory();
    }

    void placeCharacters() {
        switch (sceneLogicState_) {
        case Empty: return;
        case Planning:
        case ZodMissing: return placeHere({"CHAR_ZIVUZ", "CHAR_VOVIR", "CHAR_KAT"});
        case AdmiralsTurn:
            placeHere({"CHAR_ZIVUZ", "CHAR_ADMIRAL"});
            break;
        case QsTurn:
            placeHere("CHAR_Q");
            placeHere("CHAR_KAT", "State3");
            [[fallthrough]];
        case FirstTurn:
        case SecondTurn:
            placeHere("CHAR_ZIVUZ");
            placeHere("CHAR_ADMIRAL", "State2");
            break;
        case AdmiralsAside:
            if (before("DLG_CH21_D24@END")) placeHere("CHAR_ADMIRAL");
            break;
        case ThirdTurn:
            placeHere({"CHAR_ZIVUZ", "CHAR_KAT"}, "State2");
            break;
        }
        // Vovir stays only for as long as Zod has to.
        zod.isDone() ? removeCharFromCurrentScene("CHAR_VOVIR") : placeHere("CHAR_VOVIR");
        for (const Suspect* suspect : suspects::all)
            if (!suspect->isDone()) placeHere(suspect->character());
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Study::onAnimateSceneAppearanceEnded();
        hasAppeared.set();
    }

    void updateSceneDynamicState() override {
        const Stage stage = sceneLogicState_;
        if (stage == Planning && before("DLG_CH21_D01@END")) return runStoryDialog("DLG_CH21_D01");
        if (stage == ZodMissing && before("DLG_CH21_D03@END")) return runStoryDialog("DLG_CH21_D03");
        if (stage == AdmiralsTurn && before("DLG_CH21_D07@END")) return runStoryDialog("DLG_CH21_D07");
        if (stage == FirstTurn && before("BB_21_01@END")) return showStoryBBT("BB_21_01");
        if (stage == QsTurn && before("DLG_CH21_D22@END")) return runStoryDialog("DLG_CH21_D22");
        if (stage == AdmiralsAside && before("DLG_CH21_D24@END")) return runStoryDialog("DLG_CH21_D24");
        for (const Suspect* suspect : suspects::all)
            if (stage == ThirdTurn && !suspect->isSummoned()) return runStoryDialog(suspect->summons);
    }

    // --- Characters

    void onQVCharSATouched(Name character, Name) override {
        const Stage stage = sceneLogicState_;
        const bool isChoosing = (stage == FirstTurn || stage == SecondTurn) && !suspects::called(turn());
        if (character == "CHAR_ZIVUZ")
            chat({{stage == Planning, "DLG_CH21_IDLE_ZIVUZ_01"},
                  {stage == ZodMissing, "DLG_CH21_IDLE_ZIVUZ_02"},
                  {stage == AdmiralsTurn, "DLG_CH21_IDLE_ZIVUZ_03"},
                  {isChoosing, "DLG_CH21_IDLE_ZIVUZ_15"},
                  {stage != AdmiralsAside, "DLG_CH21_IDLE_ZIVUZ_16"}});
        if (character == "CHAR_VOVIR")
            chat({{stage == Planning, "DLG_CH21_IDLE_VOVIR_01"}, {stage == ZodMissing, "DLG_CH21_IDLE_VOVIR_02"}, {!zod.isDone(), "DLG_CH21_IDLE_VOVIR_03"}});
        if (character == "CHAR_KAT")
            chat({{stage == Planning, "DLG_CH21_IDLE_KAT_01"},
                  {stage == ZodMissing, "DLG_CH21_IDLE_KAT_03"},
                  {stage == QsTurn, "DLG_CH21_IDLE_KAT_04"},
                  {stage == ThirdTurn, "DLG_CH21_IDLE_KAT_07"}});
        if (character == "CHAR_ADMIRAL")
            chat({{stage == AdmiralsTurn || stage == AdmiralsAside, "DLG_CH21_IDLE_ADMIRAL_01"}, {stage >= FirstTurn && stage <= QsTurn, "DLG_CH21_IDLE_ADMIRAL_07"}});
        if (character == "CHAR_Q" && stage == QsTurn) runIdleDialog("DLG_CH21_IDLE_Q_01");

        if (character == "CHAR_DIRUZO") talkTo(diruzo, isChoosing, "DLG_CH21_IDLE_DIRUZO_01", "DLG_CH21_IDLE_DIRUZO_02");
        if (character == "CHAR_ZOD") talkTo(zod, isChoosing, "DLG_CH21_IDLE_ZOD_04", "DLG_CH21_IDLE_ZOD_05");
        if (character == "CHAR_BIRD") talkTo(bird, isChoosing, "DLG_CH21_IDLE_BIRD_01", "DLG_CH21_IDLE_BIRD_02");
    }

    void talkTo(const Suspect& suspect, bool isChoosing, const char* waiting, const char* called) {
        if (sceneLogicState_ < AdmiralsTurn || suspect.isDone()) return;
        if (isChoosing) return runStoryDialog(suspect.summons);
        runIdleDialog(suspect.isSummoned() ? called : waiting);
    }

    // --- Dialogs and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH21_D01" && mark == "STARTS_TEXTING") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (dialog == "DLG_CH21_D03" && mark == "CHANGE_POSE") play("CHAR_ZIVUZ", "action_2").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        for (const Suspect* suspect : suspects::all)
            if (dialog == suspect->summons && turn()) report(suspect->turnPoint(turn()));
    }

    void onLeaveCurrentScene(Name) override {
        const Stage stage = sceneLogicState_;
        const auto seeOut = [this](Names characters) {
            for (const char* character : characters) removeCharFromCurrentScene(character);
        };
        if (stage == Planning && after("DLG_CH21_D01@END")) {
            seeOut({"CHAR_KAT"});
            report("CH21_STUDY_LEAVE");
        }
        if (stage == AdmiralsTurn && after("DLG_CH21_D07@END")) seeOut({"CHAR_ZIVUZ", "CHAR_ADMIRAL"});
        if (stage == QsTurn && after("DLG_CH21_D22@END")) seeOut({"CHAR_Q", "CHAR_ZIVUZ", "CHAR_KAT"});
        if (stage == AdmiralsAside && after("DLG_CH21_D24@END")) seeOut({"CHAR_ADMIRAL"});
        const Suspect* suspect = turn() ? suspects::called(turn()) : nullptr;
        if (suspect) seeOut({suspect->character().c_str(), "CHAR_ZIVUZ"});
        if (suspect && stage == ThirdTurn) seeOut({"CHAR_KAT"});
    }
};

const SceneLogic<CH21_Study> ch21Study{"STUDY", {"CH21"}};
