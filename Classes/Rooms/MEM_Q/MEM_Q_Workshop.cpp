#include "Classes/Locations/House/LC_Workshop.h"
#include "Classes/Rooms/MemoryScene.h"

// Zivuz has Q open the thermal box, which holds seedlings. In the last act Q brings him the one that has bloomed.
class MEM_Q_Workshop : public MemoryScene<LC_Workshop> {
    // Numbered as saved games know them.
    enum class eThermalBoxState {
        Unused, Closed, RemovingUpper, UpperRemoved, RemovingLower, LowerRemoved, BothRemoved, OpeningFirstDoor, FirstDoorOpen, OpeningSecondDoor, Open
    };
    using enum eThermalBoxState;

    // While a part of the box moves, this is the state that follows already.
    static constexpr ActSaved<eThermalBoxState> savedBox{"CU_THERMAL_BOX_STATE"};
    static constexpr const char *hints = "MEM1_ACT1_WORKSHOP_CU", *boxPath = "clip_anim/anim_thermal_box";
    static constexpr Deed removingUpper{Mark::point("UPPER_REMOVE_START"), Mark::point("UPPER_REMOVE_END"), hints, {"IN_CU_THERMAL_BOX_UPPER"}},
        removingLower{Mark::point("LOWER_REMOVE_START"), Mark::point("LOWER_REMOVE_END"), hints, {"IN_CU_THERMAL_BOX_LOWER"}},
        openingDoor{Mark::point("HALF_OPENING_START"), Mark::point("HALF_OPENING_END"), hints, {"IN_CU_THERMAL_BOX_DOOR1"}};

    void setUpScene() override {
        setCUStateFunc("cu_thermal_box", [this] { switchCUThermalBoxState(savedBox); });
        restoreUnfinishedStates();
        sideScenesDependences();
        updateSceneStaticState();
        updateCharIdleState();
    }

    void restoreUnfinishedStates() {
        repair(removingUpper, removingLower);
        if (repair(openingDoor)) savedBox.set(Open);
    }

    void sideScenesDependences() {
        if (isHere("CHAR_ZIVUZ")) return;
        if (isAct(1) && after("THERMAL_BOX@TAKEN")) placeHere("CHAR_ZIVUZ");
        if (!isAct(3) || before("BB_M_01_34@END")) return;
        placeHere("CHAR_ZIVUZ", "State3");
        if (before("MIRACULUS_NEW@TAKEN") && !isLastReceived("MIRACULUS_NEW")) takeItemToInventory("MIRACULUS_NEW", Vec2());
    }

    void updateSceneStaticState() {
        const bool isOnTable = isAct(1) && after("THERMAL_BOX@USED");
        setShown("thermal_box", isOnTable);
        setEnabled("cr_cu_thermal_box", isOnTable && after("DLG_MEM1_D2@END") && savedBox != Open);
        if (!isOnTable) return;
        setShown("thermal_box/cu_upper_1", !removingUpper.finished);
        setShown("thermal_box/cu_upper_2", removingUpper.finished);
        setShown("thermal_box/cu_lower_1", !removingLower.finished);
        setShown("thermal_box/cu_lower_2", removingLower.finished);
        if (savedBox == Open) return;
        setShown("thermal_box/cu_door_1", savedBox < FirstDoorOpen);
        setShown("thermal_box/cu_door_2", savedBox >= FirstDoorOpen);
        hide("thermal_box/cu_door_3");
    }

    void updateSceneDynamicState() override {
        if (isAct(1) && after("THERMAL_BOX@TAKEN")) {
            if (between("DLG_MEM1_D1@END", "THERMAL_BOX@USED")) return enable("cr_thermalbox_on_table", "cr_box_on_table_bbt");
            if (between("THERMAL_BOX@USED", "DLG_MEM1_D2@END")) return runStoryDialog("DLG_MEM1_D2");
            if (savedBox == Open && before("CS_MEM_THE_SEEDLINGS@END")) return runCutscene("CS_MEM_THE_SEEDLINGS");
            if (between("CS_MEM_THE_SEEDLINGS@END", "DLG_MEM1_D3@END")) return runStoryDialog("DLG_MEM1_D3");
        }
        if (isAct(3) && after("BB_M_01_34@END")) {
            if (before("DLG_MEM1_D8@END")) return runStoryDialog("DLG_MEM1_D8");
            if (between("MIRACULUS_NEW@USED", "DLG_MEM1_D9@END")) return runStoryDialog("DLG_MEM1_D9");
        }
    }

    // --- Zivuz

    void updateCharIdleState() {
        if (isAct(3))
            return loop("CHAR_ZIVUZ", {{before("DLG_MEM1_D8@END"), "idle_1"}, {before("MIRACULUS_NEW@USED"), "idle_3"},
                                       {before("DLG_MEM1_D9@END"), "idle_4"}, {true, "idle_5"}});
        if (!isHere("CHAR_ZIVUZ")) return;
        if (before("CS_MEM_THE_SEEDLINGS@END"))
            return loop("CHAR_ZIVUZ", {{before("DLG_MEM1_D1@END"), "idle_1"}, {before("DLG_MEM1_D2@END"), "idle_2"}, {true, "idle_3"}});
        setCharState("CHAR_ZIVUZ", "State2");
        loop("CHAR_ZIVUZ", after("DLG_MEM1_D3@END") ? "idle_1" : "idle_2");
    }

    void gesture(Name action, Name rest) { play("CHAR_ZIVUZ", action).thenLoop(rest); }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        if (isAct(3)) return chat({{between("DLG_MEM1_D8@END", "MIRACULUS_NEW@USED"), "DLG_MEM1_IDLE_ZIVUZ_3"}});
        if (before("DLG_MEM1_D1@END")) return runStoryDialog("DLG_MEM1_D1");
        if (after("DLG_MEM1_D2@END")) return runIdleDialog("DLG_MEM1_IDLE_ZIVUZ_2");
        runIdleDialog("DLG_MEM1_IDLE_ZIVUZ_1");
        gesture("action_6", "idle_2");
    }

    // --- Items

    void onInvItemConsumed(Name item) override {
        if (item == "THERMAL_BOX") {
            savedBox.set(Closed);
            disable("cr_thermalbox_on_table", "cr_box_on_table_bbt");
            act("thermal_box", "show").hudLocked().then([this] { continueStory(); });
        }
        if (item == "MIRACULUS_NEW") {
            disable("cr_miraculus_consumer");
            play("CHAR_ZIVUZ", "action_3").thenLoop("idle_4").then([this] { continueStory(); });
        }
    }

    // --- The thermal box: two straps in either order, and then its door

    void switchCUThermalBoxState(eThermalBoxState state) {
        const eThermalBoxState previous = savedBox;
        setSwipeable(cu("cr_upper"), state == Closed || state == LowerRemoved);
        setSwipeable(cu("cr_lower"), state == Closed || state == UpperRemoved);
        setSwipeable(cu("cr_door_1"), state == BothRemoved);
        setSwipeable(cu("cr_door_2"), state == FirstDoorOpen);

        const Thing box = cu(boxPath);
        switch (state) {
        case Unused: return;
        case Closed: return loop(box, "idle_0");
        case UpperRemoved: return loop(box, "idle_upper_1");
        case LowerRemoved: return loop(box, "idle_lower_1");
        case BothRemoved: return loop(box, "idle_1");
        case FirstDoorOpen: return loop(box, "idle_2");
        case RemovingUpper:
            return previous == Closed ? movePart(removingUpper, "action_upper_1", UpperRemoved) : movePart(removingUpper, "action_upper_2", BothRemoved);
        case RemovingLower:
            return previous == Closed ? movePart(removingLower, "action_lower_1", LowerRemoved) : movePart(removingLower, "action_lower_2", BothRemoved);
        case OpeningFirstDoor: return movePart(openingDoor, "action_2", FirstDoorOpen);
        case OpeningSecondDoor:
            play(box, "action_3").locked();
            return disable("cr_cu_thermal_box");
        case Open:
            loop(box, "idle_3");
            if (nodeOf(box)) act(box, "delay").locked().then([this] { closeCU(); });
            return continueStory();
        }
    }

    void movePart(const Deed& deed, Name track, eThermalBoxState following) {
        savedBox.set(following);
        begin(deed);
        play(cu(boxPath), track).then([this, &deed] {
            restoreUnfinishedStates();
            // A task may still hold back that the opening has begun.
            if (&deed == &openingDoor) savedBox.set(Open);
            switchCUThermalBoxState(savedBox);
            updateSceneStaticState();
        });
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_upper") switchCUThermalBoxState(RemovingUpper);
        if (catcher == "cr_lower") switchCUThermalBoxState(RemovingLower);
        if (catcher == "cr_door_1") switchCUThermalBoxState(OpeningFirstDoor);
        if (catcher == "cr_door_2") switchCUThermalBoxState(OpeningSecondDoor);
    }

    void onCloseupBeforeClosed(Name closeup) override {
        if (closeup != "cu_thermal_box") return;
        restoreUnfinishedStates();
        updateSceneStaticState();
    }

    // --- Dialogs and comics

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (isOneOf(dialog, {"DLG_MEM1_D1", "DLG_MEM1_D8"}) && mark == "ON_Q") gesture("action_1", "idle_2");
        if (dialog == "DLG_MEM1_D9" && mark == "ON_Q") gesture("action_4", "idle_5");
        if (dialog == "DLG_MEM1_D2" && mark == "SMILE") gesture("action_2", "idle_3");
        if (dialog == "DLG_MEM1_D3" && mark == "ON_MIR") gesture("action_2", "idle_1");
        if (mark == "TABLE") gesture("action_6", "idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_MEM1_D1") enable("cr_thermalbox_on_table", "cr_box_on_table_bbt");
        if (dialog == "DLG_MEM1_D2") enable("cr_cu_thermal_box");
        if (dialog == "DLG_MEM1_D8") {
            gesture("action_2", "idle_3");
            enable("cr_miraculus_consumer");
        }
        if (isOneOf(dialog, {"DLG_MEM1_D3", "DLG_MEM1_D9"})) finishAct();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        MemoryScene::onCSFinishShowLastPage(cutscene);
        if (cutscene == "CS_MEM_THE_SEEDLINGS") updateCharIdleState();
    }

    void onCSEnded(Name cutscene) override {
        MemoryScene::onCSEnded(cutscene);
        if (cutscene == "CS_MEM_THE_SEEDLINGS") continueStory();
    }
};

const SceneLogic<MEM_Q_Workshop> memQWorkshop{"WORKSHOP", {"MEM_Q"}};
