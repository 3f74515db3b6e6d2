// Radoz looks for a container for her sample, and later makes Vovir a cup of one of four teas.

#include "Classes/Locations/House/LC_Kitchen.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH3_Kitchen : public LC_Kitchen {
    struct Tea {
        const char *kind, *point, *bagSlot;
        Flag caseOpened;

        std::string name(const char* before, const char* after) const { return before + std::string(kind) + after; }
        std::string rest() const { return name("", caseOpened ? "_tea_idle_2" : "_tea_idle_1"); }
        Thing box() const { return cu(name("anim_", "_tea")); }
        Thing caseCatcher(bool open) const { return cu(name("cr_", open ? "_tea_case_2" : "_tea_case_1")); }
        Thing bagCatcher() const { return cu(name("cr_bag_", "")); }
    };
    static constexpr Tea teas[]{
        {"black", "BLACK_TEA", "black_tea_bag", {"BLACK_CASE"}},
        {"green", "GREEN_TEA", "green_tea_bag", {"GREEN_CASE"}},
        {"lemon", "LEMON_TEA", "lemon_tea_bag_51", {"LEMON_CASE"}},
        {"chamomile", "CHAMOMILE_TEA", "chamomile_teabag", {"CHAMOMILE_CASE"}},
    };

    static constexpr Flag arrivalTextShown{"BBT_3_11_SHOWED"}, searchOffered{"HO_K_ENABLED"}, teaOffered{"CU_ENABLED"}, teaHouseSeen{"CU_TEA_OPENED"};
    // A step counts from its start, and nothing can be touched until it ends.
    static constexpr Flag cupPlaced{"CUP_WORTH"}, putBag{"PUT_BAG"}, waterBoils{"WATER_BOILS"}, waterPoured{"WATER_POURED"}, teaBrewed{"TEA_BREWED"};
    static constexpr SavedText teaGrade{"TEA_GRADE"}; // the kind of the bag that is out of its box
    static constexpr const char* hints = "CH03_KITCHEN_TEA";
    static constexpr Deed openingCase{"OPEN_DRAWER_STARTED", "DRAWER_OPENED", hints, {"OPEN_DRAWER"}},
        placingCup{"CUP_TAKEN_STARTED", "CUP_TAKEN", hints, {"TAKE_CUP"}},
        droppingBag{"TEA_TAKEN_STARTED", "TEA_TAKEN", hints, {"TAKE_TEA"}},
        boiling{"BOIL_WATER_STARTED", "BOIL_WATER_COMPLETED", hints, {"BOIL_WATER"}},
        pouring{"WATER_IN_CUP_STARTED", "WATER_IN_CUP_COMPLETED", hints, {"WATER_IN_CUP"}},
        takingTea{"TAKE_TEA_CUP_STARTED", "CU_TEA_DONE", hints, {"TAKE_TEA_CUP", "OPEN_MAKE_TEA_CU"}};

    void onLCLogicOpened() override {
        setCUStateFunc("cu_make_tea", [this] {
            if (!putBag) teaGrade.set(""); // a bag that was still being carried is back in its box
            for (const Tea& tea : teas) loop(tea.box(), tea.rest());
            loop(cu("anim_teapot"), waterBoils && !waterPoured ? "idle_1" : "idle_2");
            updateCUMakeTeaState();
        });
        if (arrivalTextShown) offerSearch();
        if ((after("DLG_CH3_D10@END") || after("DLG_CH3_D11@END")) && before("CAMOMILE_TEA@TAKEN") && once(teaOffered)) enable("cr_cu_make_tea");
        continueStory();
        repair(openingCase, takingTea, droppingBag, boiling, pouring, placingCup);
        if (after("CAMOMILE_TEA@TAKEN")) reportKindOfTea();
        updateSceneStaticState();
    }

    void updateSceneStaticState() {
        if (!cupPlaced) return show("cup_state_1");
        if (!takingTea.started) hide("cup_state_1");
        setShown("cup_state_2", !takingTea.started);
    }

    void updateSceneDynamicState() override {
        if (after("DLG_CH3_D7@END") && once(arrivalTextShown)) showIdleBBT("BB_3_11");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_3_11") offerSearch();
    }

    void offerSearch() {
        if (once(searchOffered)) openErrand("HO_KITCHEN", "cr_island_ho");
    }

    void onIBItemAdded(Name item) override {
        LC_Kitchen::onIBItemAdded(item);
        if (item == "FOOD_CONTAINER") disable("cr_island_ho");
        if (item == "CAMOMILE_TEA") reportKindOfTea();
    }

    static void reportKindOfTea() {
        for (const Tea& tea : teas)
            if (teaGrade.get() == tea.kind) reportOnce(tea.point);
    }

    // --- What is seen in the close-up

    void updateCUMakeTeaState() {
        for (const Tea& tea : teas) updateCaseState(tea);
        setEnabled(cu("cr_power"), !waterBoils);
        setSwipeable(cu("cr_teapot"), cupPlaced && waterBoils && !waterPoured);

        setShown(cu("cup_on_stand"), !cupPlaced);
        setEnabled(cu("cr_cup"), !cupPlaced);
        setEnabled(cu("cr_finish"), teaBrewed && !takingTea.started);
        updateCupSlots("finished_", "_tea", teaBrewed);
        updateCupSlots("", "_tea_logo", putBag);
        if (!cupPlaced) return;
        show(cu("anim_cup"));
        loop(cu("anim_cup"), {{teaBrewed, "idle_4"}, {waterPoured, "idle_2_1"}, {putBag, "idle_2_2"}, {true, "idle_1"}});
    }

    void updateCaseState(const Tea& tea) {
        setSwipeable(tea.caseCatcher(false), !tea.caseOpened);
        setSwipeable(tea.caseCatcher(true), tea.caseOpened);
        setSwipeable(tea.bagCatcher(), tea.caseOpened);
        setSlotShown(tea.box(), tea.bagSlot, teaGrade.get() != tea.kind);
    }

    // The cup has a colour and a label for each kind.
    void updateCupSlots(const char* before, const char* after, bool shown) {
        for (const Tea& tea : teas) setSlotShown(cu("anim_cup"), tea.name(before, after), shown && teaGrade.get() == tea.kind);
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_make_tea") return;
        enable(cu("cr_bbt_tapzone"));
        if (const Node* copies = shown(cu("clip")))
            for (const auto& copy : copies->getChildren()) hide(copy.get());
        if (once(teaHouseSeen)) enable(cu("cr_tea_house"));
        if (const auto* teaHouse = nodeOf<QVCatcherNode>(cu("cr_tea_house"))) setCasesSwallowing(!teaHouse->isTouchEnabled());
    }

    // The first tap on a case goes on to the tea house behind it, which has a word to say.
    void setCasesSwallowing(bool swallowing) {
        for (const Tea& tea : teas)
            if (auto* closedCase = nodeOf<QVCatcherNode>(tea.caseCatcher(false))) closedCase->setIsSwallowTouches(swallowing);
    }

    // --- Taps

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        for (const Tea& tea : teas)
            if (catcher == tea.caseCatcher(tea.caseOpened).name) return flipCase(tea);
        if (catcher == "cr_power") playWaterBoils();
        if (catcher == "cr_teapot" && cupPlaced && waterBoils && !waterPoured) playWaterPoured();
        if (catcher == "cr_finish") takeTea();
        if (catcher == "cr_bbt_tapzone" && !(waterBoils && cupPlaced)) showIdleBBT(waterBoils ? "BB_3_31" : "BB_3_25");
        if (catcher != "cr_tea_house") return;
        showIdleBBT("BB_3_62");
        disable(cu("cr_tea_house"));
        setCasesSwallowing(true);
    }

    void runStep(const Deed& deed, Name sound, const Thing& thing, Name track, Name rest = {}) {
        begin(deed);
        playSound(sound);
        play(thing, track).locked().thenLoop(rest).then([this, &deed] {
            finish(deed);
            updateCUMakeTeaState();
        });
    }

    void flipCase(const Tea& tea) {
        const bool opens = !tea.caseOpened;
        tea.caseOpened.set(opens);
        begin(openingCase);
        playSound(opens ? "CU_TEA_DRAWER_OPEN" : "CU_TEA_DRAWER_CLOSE");
        play(tea.box(), tea.name("", opens ? "_tea_open" : "_tea_close")).locked().thenLoop(tea.rest()).then([this, &tea] {
            finish(openingCase);
            updateCaseState(tea);
        });
    }

    void playWaterBoils() {
        waterBoils.set();
        runStep(boiling, "CU_TEA_KETTLE_BOIL", cu("anim_teapot"), "action_1", "idle_1");
    }

    void playWaterPoured() {
        waterPoured.set();
        play(cu("anim_teapot"), "action_2").locked().thenLoop("idle_2");
        addToCup(pouring, "CU_TEA_FILL", putBag ? "action_3_2" : "action_2_1");
    }

    // Water or the bag; with the second of them the tea brews.
    void addToCup(const Deed& deed, Name sound, Name track) {
        if (!putBag || !waterPoured) return runStep(deed, sound, cu("anim_cup"), track);
        teaBrewed.set();
        begin(deed);
        playSound(sound);
        play(cu("anim_cup"), track).locked().then([this, &deed] {
            finish(deed);
            updateCupSlots("finished_", "_tea", true);
            play(cu("anim_cup"), "action_4").locked().then([this] { updateCUMakeTeaState(); });
        });
    }

    void takeTea() {
        begin(takingTea);
        receive("CAMOMILE_TEA");
        disable("cr_cu_make_tea", cu("cr_finish"));
        updateSceneStaticState();
        playSound("CU_TEA_FINISH_TAKE");
        play(cu("anim_cup"), "action_5").locked().then([this] {
            finish(takingTea);
            checkReceivedItems();
            closeCU();
        });
    }

    // --- Carrying the cup and the bags

    void onCloseupCatcherClickDown(Name, Name catcher) override {
        if (!isDraggerEmpty()) return;
        if (catcher == "cr_cup" && !cupPlaced) {
            playSound("CU_TEA_CUP_UP");
            hide(cu("cup_on_stand"));
            carry(cu("clip/cup_on_stand"));
        }
        for (const Tea& tea : teas) {
            if (catcher != tea.bagCatcher().name || putBag) continue;
            teaGrade.set(tea.kind);
            setSlotShown(tea.box(), tea.bagSlot, false);
            playSound("CU_TEA_TEABAG_UP");
            carry(cu(tea.name("clip/", "_tea_bag")), cupPlaced);
        }
    }

    void onDraggerSuccessDragNodeToDest(Node* node) override {
        hide(node);
        if (node->getName() == "cup_on_stand") {
            cupPlaced.set();
            updateSceneStaticState();
            show(cu("anim_cup"));
            return runStep(placingCup, "CU_TEA_CUP_DOWN", cu("anim_cup"), "action_1");
        }
        putBag.set();
        updateCupSlots("", "_tea_logo", true);
        addToCup(droppingBag, "CU_TEA_TEABAG_IN", waterPoured ? "action_3_1" : "action_2_2");
    }

    void onDraggerReturnDragNodeToOrigin(Node* node) override {
        const bool isCup = node->getName() == "cup_on_stand";
        hide(node);
        if (!isCup) teaGrade.set("");
        playSound(isCup ? "CU_TEA_CUP_BACK" : "CU_TEA_TEABAG_BACK");
        updateCUMakeTeaState();
    }
};

const SceneLogic<CH3_Kitchen> ch3Kitchen{"KITCHEN", {"CH3"}};
