// Zivuz welcomes his guests, whose keys wait in envelopes. Later the satellite phone is on the shelf, and Freddie comes in.

#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH1_Foyer : public LC_Foyer {
    enum class Letter { InHolder, PulledOut, Opened, KeyTaken };
    static constexpr int envelopesBeforeIt = 4;

    static constexpr Saved<Letter> letter{"ENVELOP_STATE"};
    static constexpr Saved<int> envelopesShifted{"NUM_SHIFT_ENVELOPES"};
    static constexpr Flag guestsPlaced{"CHARS_INIT"}, guestsGone{"CHARACTERS_REMOVED"}, freddiePlaced{"FREDDIE_SHOWED"},
        holderOffered{"INIT_ENVOLOPE_CU_CR"}, holderSeen{"CU_LET_CR_INITED"}, screamSet{"CS_LUKAS_MURDER_INITED"}, screamUnpaid{"CS_NOT_ENOUGH"},
        shelfOpen{"HO_OPENED"}, shelfVisited{"LEAVED_TO_FOYER_SHELF_HO"};
    static constexpr const char* hints = "CH01_FOYER_KEYS";
    static constexpr Deed shiftingLast{"TAP_4_STARTED", "TAP_4_TAPPED", hints, {"FOLD_ENVELOPES"}},
        pullingOut{"TAP_LETTER_STARTED", "LETTER_TAPPED", hints, {"TAKE_ENVELOPE"}},
        opening{"OPEN_LETTER_STARTED", "LETTER_OPENED", hints, {"OPEN_ENVELOPE_ARROW"}},
        takingKey{"TAP_KEY_STARTED", "KEY_TAPPED", hints, {"TAKE_KEY", "OPEN_CU_ENVELOPE"}};

    void onLCLogicOpened() override {
        if (before("BLANKET@TAKEN")) runTutorial("SCENE_HINT_PRIMARY");
        if (between("DLG_CH1_D5@END", "DLG_CH1_D7@END")) {
            if (before("AQUARIUM_KEY@TAKEN")) setCUStateFunc("cu_envelopes", [this] { updateCUEnvelopesState(); });
            sideScenesDependences();
            updateSceneStaticState();
            repair(pullingOut, shiftingLast, opening, takingKey);
            continueStory();
        }
        if (between("CS_LUKAS_MURDER@END", "SATELLITE_PHONE@TAKEN")) {
            runTutorial("SCENE_SCROLLING");
            runTutorial("FOYER");
        }
        if (isHere("CHAR_FREDDIE") && after("BLANKET@TAKEN")) {
            playSound("FREDDIE_SHOULDERS");
            loop("CHAR_FREDDIE", "idle");
        }
    }

    void sideScenesDependences() {
        if (between("CS_LUKAS_MURDER@END", "SATELLITE_PHONE@TAKEN") && once(shelfOpen)) {
            openErrand("FOYER_SHELF_HO", "cr_ho_shelf");
            enable("cr_room");
        }
        if (after("FOYER_SHELF_HO@TPL_1@COMPLETE") && shelfOpen) {
            shelfOpen.set(false);
            closeErrand("FOYER_SHELF_HO", "cr_ho_shelf");
            disable("cr_room");
        }
        if (after("BLANKET@TAKEN") && once(freddiePlaced)) placeHere("CHAR_FREDDIE");
        const Names guests{"CHAR_ADMIRAL", "CHAR_DIRUZO", "CHAR_VOVIR", "CHAR_ZOD", "CHAR_ZIVUZ", "CHAR_KAT"};
        if (once(guestsPlaced)) placeHere(guests);
        if (once(holderOffered)) enable("cr_cu_envelopes");
        if (once(screamSet)) addTransitionCS("POOL_PATIO", "CH1", "CS_LUKAS_MURDER", OnTheWay::Mandatory);
        if (after("CS_LUKAS_MURDER@END") && once(guestsGone))
            for (const char* guest : guests) dismiss(guest, "State1");
    }

    void updateSceneStaticState() {
        if (before("DLG_CH1_D5@END")) return;
        show("letter_holder", "letter_holder_shadow", "envelope_freddie");
        if (letter == Letter::KeyTaken || isLastReceived("AQUARIUM_KEY") || after("AQUARIUM_KEY@TAKEN")) return hide("envelope_radoz");
        show("patch_letter_holder", "envelope_radoz", "envelope_last");
        setShown("envelope_stage1", envelopesShifted < envelopesBeforeIt);
        if (envelopesShifted >= envelopesBeforeIt) show("envelope_stage2");
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Foyer::onAnimateSceneAppearanceEnded();
        if (after("CS_ZIVUZ_WELCOME@END")) reportOnce("CS_ZIVUZ_WELCOME_END");
    }

    void updateSceneDynamicState() override {
        if (before("CS_ZIVUZ_WELCOME@END")) return runCSPlayer("CS_ZIVUZ_WELCOME", false);
        if (screamUnpaid && before("CS_LUKAS_MURDER@START")) return payAndRunToPatio();
        if (between("BLANKET@TAKEN", "DLG_CH1_D7@START")) return runStoryDialog("DLG_CH1_D7");
    }

    void payAndRunToPatio() {
        if (!payFor("CS_LUKAS_MURDER")) return;
        headForPatio();
        teleportToScene("POOL_PATIO");
    }

    // From now on a restart finds the player there.
    static void headForPatio() {
        unlockScene("POOL_PATIO");
        profile().saveLastVisitScene("POOL_PATIO");
    }

    // --- Characters, taps and items

    void onSpineAnimTrackComplete(Name node, Name track) override {
        LC_Foyer::onSpineAnimTrackComplete(node, track);
        if (node == "c_freddie_s1" && track == "idle") playSound("FREDDIE_SHOULDERS");
    }

    void onCatcherClickUp(Name catcher) override {
        LC_Foyer::onCatcherClickUp(catcher);
        if (catcher == "cr_room" && before("SATELLITE_PHONE@TAKEN")) showIdleBBT("BB_1_32");
    }

    void onInventorySystemAddItem(Name item) override {
        if (item != "AQUARIUM_KEY") return;
        if (inventory().isEnoughEnergyForCutscene()) headForPatio();
        else screamUnpaid.set();
    }

    void onIBItemAdded(Name item) override {
        LC_Foyer::onIBItemAdded(item);
        if (item == "SATELLITE_PHONE") updateSceneStaticState();
        if (item == "AQUARIUM_KEY") screamUnpaid ? continueStory() : teleportToScene("POOL_PATIO");
    }

    // --- The letter holder

    Node* envelope() const { return checkCUName("cu_envelopes") ? nodeOf(cu("anim_radoz_envelope")) : nullptr; }

    void updateCUEnvelopesState() {
        if (!envelope()) return;
        if (letter == Letter::KeyTaken) return closeCU();
        // One rest for each envelope that can be in front, and then one for each state of the letter.
        loop(envelope(), "idle" + std::to_string(envelopesShifted + static_cast<int>(letter.get()) + 1));
    }

    void onCloseupBeforeOpened(Name) override {
        if (letter != Letter::InHolder) loop(envelope(), "idle5");
    }

    void onCloseupOpened(Name) override {
        if (!envelope()) return;
        if (envelopesShifted == 0 && once(holderSeen)) {
            enable(cu("cr_messages"), cu("cr_freddie"), cu("cr_shift"));
            disable(cu("cr_open"), cu("cr_take"));
        }
        if (letter != Letter::InHolder) pullLetterOut();
    }

    void onCloseupClosed(Name) override {
        if (!envelope()) return;
        if (letter == Letter::Opened) disable(cu("cr_take"));
        if (letter == Letter::KeyTaken) checkReceivedItems();
    }

    void onCloseupCatcherClickDown(Name, Name catcher) override {
        if (!envelope()) return;
        if (catcher == "cr_messages") showIdleBBT(envelopesShifted < envelopesBeforeIt ? "BB_1_16" : "BB_1_17");
        if (catcher == "cr_freddie" && letter == Letter::InHolder) showIdleBBT("BB_1_25");
        if (catcher == "cr_shift") envelopesShifted < envelopesBeforeIt ? shiftEnvelope() : takeLetter();
        if (catcher == "cr_take") takeKey();
        if (catcher != "cr_open") return;
        letter.set(Letter::Opened);
        disable(cu("cr_open"), cu("cr_freddie"));
        begin(opening);
        openLetter();
    }

    void shiftEnvelope() {
        envelopesShifted.set(envelopesShifted + 1);
        if (envelopesShifted == envelopesBeforeIt) {
            updateSceneStaticState();
            begin(shiftingLast);
        }
        const std::string number = std::to_string(envelopesShifted);
        playSound("CU_ENVELOPE_MOVE" + number);
        play(envelope(), "tap" + number).locked().then([this] {
            repair(shiftingLast);
            updateCUEnvelopesState();
        });
    }

    void takeLetter() {
        letter.set(Letter::PulledOut);
        disable(cu("cr_shift"));
        showCUNode("foreground", engine::fadeIn(0.15));
        begin(pullingOut);
        pullLetterOut();
    }

    // Also for a player who comes back: the letter is taken out again, and opened again if it was open.
    void pullLetterOut() {
        playSound("CU_ENVELOPE_RADOZ");
        play(envelope(), "tap_letter").locked().then([this] {
            finish(pullingOut);
            if (letter == Letter::Opened) return openLetter();
            enable(cu("cr_open"));
            updateCUEnvelopesState();
        });
    }

    void openLetter() {
        playSound("CU_ENVELOPE_OPEN");
        play(envelope(), "open_letter").locked().then([this] {
            finish(opening);
            enable(cu("cr_take"));
            updateCUEnvelopesState();
        });
    }

    void takeKey() {
        letter.set(Letter::KeyTaken);
        disable(cu("cr_take"), "cr_cu_envelopes");
        receive("AQUARIUM_KEY");
        begin(takingKey);
        playSound("CU_ENVELOPE_KEY_TAKE");
        play(envelope(), "tap_key").locked().then([this] {
            finish(takingKey);
            updateSceneStaticState();
            updateCUEnvelopesState();
        });
    }

    // --- Dialogs, comics and leaving

    void onDialogStarts(Name dialog) override {
        const auto* kat = nodeOf<BSpineAnimation>("CHAR_KAT");
        if (dialog != "DLG_CH1_IDLE_KAT_02" || !kat || kat->getCurTrackName() == "action") return;
        playSound("KAT_SHOWS_ENVELOPES");
        act("CHAR_KAT", "action");
    }

    void onCutSceneNotPaid(Name cutscene) override {
        LC_Foyer::onCutSceneNotPaid(cutscene);
        if (cutscene == "CS_ZIVUZ_WELCOME") openScene("TERRACE");
    }

    void onLeaveCurrentScene(Name nextScene) override {
        LC_Foyer::onLeaveCurrentScene(nextScene);
        if (nextScene == "FOYER_SHELF_HO") shelfVisited.set();
        if (nextScene == "POOL_PATIO" && after("DLG_CH1_D7@END")) dismiss("CHAR_FREDDIE", "State1");
    }
};

const SceneLogic<CH1_Foyer> ch1Foyer{"FOYER", {"CH1"}};
