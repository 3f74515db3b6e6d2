// A knock wakes Radoz. She opens the letter from her door under the lamp, pieces its words together, and tells Zivuz.

#include "Classes/Data/DataHelper.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Locations/House/LC_AquariumRoom.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"

class CH22_AquariumRoom : public LC_AquariumRoom {
    enum class Envelope { Absent, Closed, Open, Empty };
    static constexpr Saved<Envelope> envelope{"ENVELOPE_STATE"};
    static constexpr Flag modesSwitched{"MODES_SWITCHED"};
    static constexpr Deed puttingDown{Mark::point("LETTER_FROM_DOOR@USED"), "LETTER_HINT_COMPLETED", "CH22_BACK_TO_AQUA", {"22_AQUA_PUT_OPEN"}};
    static constexpr const char* note = "anim_clipper/anim_note";

    void onLCLogicOpened() override {
        initMGLanguageMode();
        if (after("TT_CH22_01@END")) unlockScene("STARSHIP");
        if (after("BB_22_16@END")) profile().setSceneUnlock("POOL_PATIO", after("ZIVUZ@BLOCK_ID8@END"));
        if (after("MG_WORD_DROPS@END")) disable("cr_mg_word_drops");
        repair(puttingDown);
        updateSceneStaticState();
        continueStory();
    }

    // The cuttings spell the note in the player's language, where the puzzle has it.
    static void initMGLanguageMode() {
        const BStringManager* strings = BGameManager::getInstance()->getStringManager();
        if (!strings) return;
        const std::string code = dataHelper::upperCase(BStringManager::getLanguageCodeFromLanguageType(strings->getLanguageType()));
        const sSceneInfo* puzzle = DataManager::getInstance().getSceneInfo("MG_WORD_DROPS");
        profile().setSceneMode("MG_WORD_DROPS", firstOf({{puzzle && puzzle->modes.contains(code), code.c_str()}, {code == "KR", "KO"}, {true, "DEFAULT"}}));
    }

    void updateSceneStaticState() {
        setShown("lamp/envelope_cl", envelope == Envelope::Closed);
        setShown("lamp/envelope_op", envelope == Envelope::Open);
        setShown("lamp/envelope_letter", envelope == Envelope::Empty && before("MG_WORD_DROPS@END"));
        setShown("lamp/envelope_empty", after("MG_WORD_DROPS@END"));
    }

    void updateSceneDynamicState() override {
        wakeUp();
        if (between("MG_WORD_DROPS@END", "CUT_NOTE@TAKEN")) return checkReceivedItems();
        if (between("CUT_NOTE@TAKEN", "BB_22_05@END")) return showStoryBBT("BB_22_05");
        if (between("BB_22_05@END", "ZIVUZ@BLOCK_ID8@END")) return runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID8");
    }

    void wakeUp() {
        if (between("DLG_CH22_03@END", "TT_CH22_01@END")) {
            if (hud() && once(modesSwitched)) profile().applyMidChapterSwitchByName("TO_STORM_DAY");
            showTitleCard("TT_CH22_01");
        } else if (between("TT_CH22_01@END", "BB_22_13@END")) {
            showStoryBBT("BB_22_13");
            playSound("DOOR_KNOCK");
        } else if (between("BB_22_16@END", "BB_22_18@END")) {
            showStoryBBT("BB_22_18");
        }
    }

    void onTransitionEffectFinish(Name effect) override {
        if (effect != "TT_CH22_01") return;
        continueStory();
        unlockScene("STARSHIP");
    }

    void onIBItemAdded(Name item) override {
        LC_AquariumRoom::onIBItemAdded(item);
        continueStory();
    }

    // --- The envelope

    void onInvItemConsumed(Name item) override {
        if (item != "LETTER_FROM_DOOR") return;
        openCloseupFrom("cu_anonymous_note");
        putEnvelope();
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "LETTER_FROM_DOOR") putEnvelope();
    }

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup == "cu_anonymous_note") updateCUEnvelopeState();
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_anonymous_note" && envelope == Envelope::Empty && before("BB_22_04@END")) showStoryBBT("BB_22_04");
    }

    void updateCUEnvelopeState() {
        if (envelope == Envelope::Absent) enable(cu("cr_letter_consumer"));
        if (envelope == Envelope::Closed) setSwipeable(cu("cr_envelope_corner"), true);
        if (envelope == Envelope::Open) setSwipeable(cu("cr_letter"), true);
        loop(cu(note), "idle_" + std::to_string(static_cast<int>(envelope.get()) + 1));
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_envelope_corner") openEnvelope();
        if (catcher == "cr_letter" && inventory().checkEnergyForMinigame()) takeLetter();
        if (catcher == "cr_mg") enterPuzzle();
    }

    void moveEnvelope(Name track, std::function<void()> sequel = [] {}) {
        play(cu(note), track).locked().then([this, sequel] {
            updateCUEnvelopeState();
            updateSceneStaticState();
            sequel();
        });
    }

    void putEnvelope() {
        envelope.set(Envelope::Closed);
        updateCUEnvelopeState();
        disable(cu("cr_letter_consumer"), "cr_letter_consumer");
        moveEnvelope("action_1", [] { finish(puttingDown); });
    }

    void openEnvelope() {
        envelope.set(Envelope::Open);
        disable(cu("cr_envelope_corner"));
        moveEnvelope("action_2");
        updateSceneStaticState();
    }

    void takeLetter() {
        envelope.set(Envelope::Empty);
        disable(cu("cr_letter"));
        moveEnvelope("action_3", [this] { showStoryBBT("BB_22_04"); });
    }

    void enterPuzzle() {
        if (payForPuzzle("MG_WORD_DROPS")) teleportToScene("MG_WORD_DROPS");
    }

    // --- Texts, the phone and the door

    void onBlackBarFinish(Name text) override {
        if (text == "BB_22_05") continueStory();
        if (text == "BB_22_18") enable("cr_cu_anonymous_note", "cr_letter_consumer");
        if (text != "BB_22_04") return;
        disable("cr_cu_anonymous_note");
        openErrand("MG_WORD_DROPS", "cr_mg_word_drops");
        enable(cu("cr_mg")); // for whoever can't pay yet
        enterPuzzle();
    }

    void onPhoneFinishClose() override {
        LC_AquariumRoom::onPhoneFinishClose();
        if (after("ZIVUZ@BLOCK_ID8@END")) unlockScene("POOL_PATIO");
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (teleport->checkTeleportSceneID("POOL_PATIO")) showIdleBBT(after("BB_22_05@END") ? "BB_22_24" : "BB_22_25");
    }
};

const SceneLogic<CH22_AquariumRoom> ch22AquariumRoom{"AQUA_ROOM", {"CH22"}};
