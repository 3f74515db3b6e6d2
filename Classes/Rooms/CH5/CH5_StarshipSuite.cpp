// Kat wakes up without her glasses. They are not in their case, but in the second of two magazines.

#include "Classes/Locations/House/LC_StarshipSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH5_StarshipSuite : public LC_StarshipSuite {
    static constexpr Flag tableOffered{"CU_CR_ENABLED"}, firstBookOffered{"BOOK1_CR_INITED"}, caseOffered{"CASE_CR_INITED"}, firstBookOpen{"BOOK_1_OPENED"},
        caseOpen{"CASE_OPENED"};
    static constexpr Deed openingSecondBook{"BOOK_2_OPENED", "BOOK_2_HINT_COMPLETED", "CH05_FIND_KAT_GLASSES_CU", {"OPEN_JOURNAL"}};

    void onLCLogicOpened() override {
        if (before("DLG_CH5_D12@END")) return;
        setCUStateFunc("cu_find_glasses", [this] { updateCUFindGlassesState(); });
        if (before("DLG_CH5_D16@END")) placeHere("CHAR_KAT");
        if (after("DLG_CH5_D13@END")) offerTable(before("GLASSES@TAKEN"));
        repair(openingSecondBook);
        updateSceneStaticState();
        loop("CHAR_KAT", {{before("DLG_CH5_D13@END"), "idle_0"},
                          {before("GLASSES@TAKEN"), "idle_1"},
                          {before("GLASSES@USED"), "idle_2"},
                          {before("DLG_CH5_D16@END"), "idle_4"},
                          {true, "idle_3"}});
        continueStory();
    }

    void offerTable(bool offered) {
        tableOffered.set(offered);
        setEnabled("cr_cu_find_glasses", offered);
    }

    void updateSceneStaticState() {
        const auto showOpen = [this](Name open, Name closed, bool isOpen) {
            setShown("table_1/" + open, isOpen);
            setShown("table_1/" + closed, !isOpen);
        };
        if (after("GLASSES@TAKEN")) hide("glasses");
        else if (openingSecondBook.started) show("glasses");
        showOpen("journal_open", "journal_closed", openingSecondBook.started);
        showOpen("journal_open2", "journal_closed2", firstBookOpen);
        showOpen("case_open", "case_closed", caseOpen);
    }

    void updateSceneDynamicState() override {
        if (before("DLG_CH5_D13@START")) return runStoryDialog("DLG_CH5_D13");
        if (between("GLASSES@USED", "DLG_CH5_D16@START")) return runStoryDialog("DLG_CH5_D16");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_KAT") return;
        chat({{between("DLG_CH5_D13@END", "DLG_CH5_D16@END"), "DLG_CH5_IDLE_KAT_02"},
              {between("DLG_CH5_D16@END", "KAT_WENT_TO_CH5_MASTER"), "DLG_CH5_IDLE_KAT_05"}});
    }

    // --- The glasses

    void onIBItemAdded(Name item) override {
        LC_StarshipSuite::onIBItemAdded(item);
        if (item != "GLASSES") return;
        enable("cr_consumer_glasses");
        disable("cr_cu_find_glasses");
        play("CHAR_KAT", "action_1").thenLoop("idle_2");
        updateSceneStaticState();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "GLASSES") return;
        disable("cr_consumer_glasses");
        play("CHAR_KAT", "action_2").thenLoop("idle_4");
        continueStory();
    }

    // --- The table

    static Thing books() { return cu("anim_clipper/anim_journal"); }
    static Thing glassesCase() { return cu("anim_clipper/anim_case"); }

    void updateCUFindGlassesState() {
        if (before("DLG_CH5_D13@END")) return;
        loop(glassesCase(), caseOpen ? "idle_2" : "idle_1");
        loop(books(), {{openingSecondBook.started, "idle_3"}, {firstBookOpen, "idle_2"}, {true, "idle_1"}});
        if (!firstBookOpen) return;
        disable(cu("cr_book_1"));
        setSwipeable(cu("cr_book_2"), !openingSecondBook.started);
    }

    // Only while the glasses haven't been seen does the case raise hopes.
    void offerCase() {
        setSwipeable(cu("cr_case_full"), !openingSecondBook.started);
        setSwipeable(cu("cr_case_unfull"), openingSecondBook.started);
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_find_glasses") return;
        if (!firstBookOpen && once(firstBookOffered)) enable(cu("cr_book_1"));
        if (once(caseOffered)) offerCase();
        for (const char* catcher : {"cr_book_1", "cr_case_full", "cr_case_unfull"}) enableGestures(cu(catcher));
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_find_glasses") return;
        if (catcher == "cr_book_1" && once(firstBookOpen)) open(books(), "action_1", "CU_GLASS_MAGAZINE_OPEN1");
        if (catcher == "cr_book_2" && !openingSecondBook.started) {
            begin(openingSecondBook);
            disable(cu("cr_book_2"));
            enable(cu("cr_glasses"));
            offerCase();
            open(books(), "action_2", "CU_GLASS_MAGAZINE_OPEN2");
        }
        if (catcher == "cr_case_full") showIdleBBT("BB_5_04");
        if (isOneOf(catcher, {"cr_case_full", "cr_case_unfull"}) && once(caseOpen)) open(glassesCase(), "action", "CU_GLASS_CASE_OPEN");
        if (catcher == "cr_glasses") takeGlasses();
    }

    void open(const Thing& thing, Name track, Name sound) {
        playSound(sound);
        updateSceneStaticState();
        play(thing, track).locked().then([this] {
            repair(openingSecondBook);
            updateCUFindGlassesState();
        });
    }

    void takeGlasses() {
        receive("GLASSES");
        disable(cu("cr_glasses"));
        playSound("CU_GLASS_FOUND");
        act(cu("anim_clipper"), "glasses_anim").locked().hudLocked().then([this] { closeCU(); });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != "cu_find_glasses" || !isLastReceived("GLASSES")) return;
        offerTable(false);
        updateSceneStaticState();
    }

    // --- Dialogs, and leaving

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH5_D16") loop("CHAR_KAT", "idle_3");
        if (dialog != "DLG_CH5_D13") return;
        offerTable(true);
        loop("CHAR_KAT", "idle_1");
    }

    void onLeaveCurrentScene(Name) override {
        if (before("DLG_CH5_D16@END") || !dismiss("CHAR_KAT", "State1")) return;
        stopSound("KAT_YAWNS");
        report("KAT_WENT_TO_CH5_MASTER");
    }
};

const SceneLogic<CH5_StarshipSuite> ch5StarshipSuite{"STARSHIP", {"CH5"}};
