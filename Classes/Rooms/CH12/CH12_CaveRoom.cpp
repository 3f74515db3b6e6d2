#include "Classes/Locations/House/LC_CaveRoom.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Sessions/Scripts/Room.h"

// Freddie is gone. His bag is searched and his notebook found; and an Admiral who was refused the gun asks once more.
class CH12_CaveRoom : public LC_CaveRoom {
    static constexpr Flag admiralPlaced{"CHAR_STATES_INIT"}, admiralGone{"ADMIRAL_REMOVED"};
    static constexpr const char* hints = "CH12_FREDDIE_BAG";

    // What is done to the bag, in this order. One touch may ask for two steps, which then play one after the other.
    struct Step {
        Flag asked, played;
        const char *track, *sound;
    };
    static constexpr Step unzipping{{"BAG_OPENING"}, {"BAG_OPENED"}, "action1", "CU_BAG_UNZIP"},
        movingFlask{{"FLASK_MOVING"}, {"FLASK_MOVED"}, "action2", "CU_BAG_FLASK_MOVE"},
        openingJournal{{"NEWSPAPER_OPENING"}, {"NEWSPAPER_OPENED"}, "action3", "CU_BAG_OPEN_JOURNAL"},
        movingPhotos{{"PHOTOS_MOVING"}, {"PHOTOS_MOVED"}, "action4", "CU_BAG_MOVE_PHOTOS"};

    static bool isGunFound() { return after("DLG_CH12_D08@END") || after("DLG_CH12_D08_01@END"); }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_bag", [this] { updateCUBagState(); });
        if (isGunFound() && once(admiralPlaced)) placeHere("CHAR_ADMIRAL");
        updateSceneStaticState();
        updateCharIdleStates();
        continueStory();
    }

    void updateSceneStaticState() { setShown("valise_opened", unzipping.asked); }

    void updateCharIdleStates() {
        const bool givesNow = after("SECOND_GIVE_GUN@CHOICE");
        loop("CHAR_ADMIRAL", {{isGunFound() && before("DLG_CH12_D09@END"), "idle_1"},
                              {between("DLG_CH12_D09@END", "CAMERA@FREDDIE_BAG@END"), "idle_2"},
                              {between("CAMERA@FREDDIE_BAG@END", "DLG_CH12_D10@END") && before("DLG_CH12_D11@END"), "idle_1"},
                              {givesNow && between("DLG_CH12_D11@END", "HANDGUN@USED"), "idle_3"},
                              {givesNow && between("HANDGUN@USED", "DLG_CH12_D11_01@END"), "idle_4"}});
    }

    void updateSceneDynamicState() override {
        if (isGunFound() && before("DLG_CH12_D09@END")) return runStoryDialog("DLG_CH12_D09");
        if (movingPhotos.played && before("BB_12_17@END")) return getCU() ? showStoryBBT("BB_12_17") : void();
        if (between("BB_12_17@END", "CAMERA@FREDDIE_BAG@END")) return getCU() ? runCameraWithTemplate("FREDDIE_BAG") : void();
        if (between("CAMERA@FREDDIE_BAG@END", "DLG_CH12_D09_01@END")) return runStoryDialog("DLG_CH12_D09_01");
        if (between("FREDDIES_NOTEBOOK@TAKEN", "CS_FREDDIE_SCRIBBLES@END")) return runCutscene("CS_FREDDIE_SCRIBBLES");
        if (before("CS_FREDDIE_SCRIBBLES@END")) return;
        if (between("GIVE_GUN@CHOICE", "DLG_CH12_D10@END")) return runStoryDialog("DLG_CH12_D10");
        if (between("KEEP_GUN@CHOICE", "DLG_CH12_D11@END")) return runStoryDialog("DLG_CH12_D11");
        if (after("SECOND_GIVE_GUN@CHOICE") && between("HANDGUN@USED", "DLG_CH12_D11_01@END")) return runStoryDialog("DLG_CH12_D11_01");
    }

    // --- The Admiral and items

    void admiralMoves(Name track) {
        play("CHAR_ADMIRAL", track).then([this] { updateCharIdleStates(); });
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ADMIRAL") return;
        const bool stillArmed = between("DLG_CH12_D11@END", "HANDGUN@USED");
        chat({{between("DLG_CH12_D09@END", "CS_FREDDIE_SCRIBBLES@END"), "DLG_CH12_IDLE_ADMIRAL_08"},
              {after("DLG_CH12_D10@END") || after(stillArmed ? "SECOND_KEEP_GUN@CHOICE" : "DLG_CH12_D11_01@END"), "DLG_CH12_IDLE_ADMIRAL_10"},
              {stillArmed && after("SECOND_GIVE_GUN@CHOICE"), "DLG_CH12_IDLE_ADMIRAL_09"}});
    }

    void onIBItemAdded(Name item) override {
        LC_CaveRoom::onIBItemAdded(item);
        if (item != "FREDDIES_NOTEBOOK") return;
        disable("cr_caveroom_ho");
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "HANDGUN") return;
        play("CHAR_ADMIRAL", "action_4_1").thenLoop("idle_4");
        playSound("ADMIRAL_TAKES_GUN");
        disable("cr_handgun_consumer");
        continueStory();
    }

    // --- The bag

    static Thing bag() { return cu("anim_clipper/zoom_node/anim_bag"); }

    // True where the step was due, and plays now.
    bool runStep(const Step& step) {
        if (!step.asked || !once(step.played)) return false;
        playSound(step.sound);
        play(bag(), step.track).locked().then([this] { updateCUBagState(); });
        return true;
    }

    void offer(Name catcher, Name idle) {
        setSwipeable(cu(catcher), true);
        loop(bag(), idle);
    }

    void updateCUBagState() {
        if (!nodeOf(bag()) || runStep(unzipping)) return;
        if (!unzipping.played) {
            enable(cu("cr_cu_bbt"));
            return setSwipeable(cu("cr_bag_open"), true);
        }
        disable(cu("cr_bag_open"));
        enable(cu("cr_newspaper_and_flask"));
        if (runStep(movingFlask)) return disable(cu("cr_newspaper_and_flask"));
        if (!movingFlask.played) {
            if (before("BB_12_24@END")) showStoryBBT("BB_12_24");
            return offer("cr_flask", "idle2");
        }
        disable(cu("cr_flask"));
        enable(cu("cr_flask_side"));
        if (runStep(openingJournal)) return;
        if (!openingJournal.played) return offer("cr_newspaper_closed", "idle3");
        disable(cu("cr_newspaper_closed"));
        if (runStep(movingPhotos)) return;
        if (movingPhotos.played) return loop(bag(), "idle5");
        offer("cr_newspaper_opened", "idle4");
        if (before("BB_12_16@END")) act(cu("anim_clipper"), "zoom_in").locked().then([this] { showStoryBBT("BB_12_16"); });
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_bag_open") {
            unzipping.asked.set();
            completeHint(hints, "OPEN_BAG");
            disable(cu("cr_cu_bbt"));
            updateSceneStaticState();
        } else if (catcher == "cr_flask" || catcher == "cr_newspaper_and_flask") {
            movingFlask.asked.set();
            if (catcher != "cr_flask") openingJournal.asked.set();
            completeHint(hints, "MOVE_FLASK");
        } else if (catcher == "cr_newspaper_closed") {
            openingJournal.asked.set();
        } else if (catcher == "cr_newspaper_opened") {
            movingPhotos.asked.set();
            disable(cu(catcher));
            showIdleBBT("BB_12_14");
        } else {
            if (catcher == "cr_flask_side") showIdleBBT("BB_12_15");
            return;
        }
        updateCUBagState();
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_bag" && movingFlask.played && openingJournal.played && before("CAMERA@FREDDIE_BAG@END")) continueStory();
    }

    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) override {
        if (screen == PGST_CAMERA && getCU()) closeCU();
    }

    void onCameraTemplateFinish(Name photo) override {
        if (photo != "FREDDIE_BAG") return;
        admiralMoves("action_2");
        disable("cr_cu_bag");
        continueStory();
    }

    // --- Dialogs, texts, the comic and leaving

    void onDialogStarts(Name dialog) override {
        if (dialog != "DLG_CH12_D11") return;
        play("CHAR_ADMIRAL", "action_3").thenLoop("idle_3");
        playSound("ADMIRAL_HAND_OUT");
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH12_D11" || mark != "PUT") return;
        play("CHAR_ADMIRAL", "action_4").thenLoop("idle_1");
        for (const char* slot : {"handgun", "handgun_m9"}) setSlotShown("CHAR_ADMIRAL", slot, false);
        playSound("ADMIRAL_HAND_DOWN");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH12_D09") {
            enable("cr_cu_bag");
            admiralMoves("action_1");
        }
        if (dialog == "DLG_CH12_D09_01") openErrand("HO_CAVE_ROOM", "cr_caveroom_ho");
        if (dialog == "DLG_CH12_D11" && after("SECOND_GIVE_GUN@CHOICE")) enable("cr_handgun_consumer");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_12_16") act(cu("anim_clipper"), "zoom_out").locked();
        if (text == "BB_12_17" || text == "BB_12_14") continueStory();
    }

    void onCSEnded(Name cutscene) override {
        LC_CaveRoom::onCSEnded(cutscene);
        if (cutscene == "CS_FREDDIE_SCRIBBLES") continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        const bool isSettled = after("DLG_CH12_D10@END") || after("DLG_CH12_D11_01@END") || (after("DLG_CH12_D11@END") && after("SECOND_KEEP_GUN@CHOICE"));
        if (isSettled && once(admiralGone)) sendAway("CHAR_ADMIRAL");
    }
};

const SceneLogic<CH12_CaveRoom> ch12CaveRoom{"CAVE_ROOM", {"CH12"}};
