#include "Classes/Locations/Island/LC_Cliffside.h"
#include "Classes/Rooms/MEM_DIRUZO/DiruzoDeeds.h"
#include "Classes/Rooms/MemoryScene.h"

// Diruzo opens the satellite dish, and changes its processor for one of her own.
class MEM_DIRUZO_Cliffside : public MemoryScene<LC_Cliffside> {
    static constexpr ActFlag dishOpen{"CU_MULTITOOL_COMPLETED"}, processorOut{"CU_OLD_PROC_COMPLETED"};

    static Thing dish() { return cu("clip_anim/anim_satellite_dish"); }

    void setUpScene() override {
        if (between("BB_M_05_27@END", "BB_M_05_28@END")) showStoryBBT("BB_M_05_28");
    }

    void updateSceneDynamicState() override {
        if (!isAct(1)) return;
        const bool isWorkable = after("BB_M_05_01@END") && !diruzo::dishRigged;
        setEnabled("cr_cu_satelite_dish", isWorkable);
        setEnabled("cr_satellite_dish_1", isWorkable && !dishOpen);
        setEnabled("cr_satellite_dish_2", isWorkable && processorOut);
        setShown("cu_dish", isWorkable && dishOpen);
        show("cu_dish/cu_nails");
        setShown("cu_dish/cu_chip_1", !processorOut);
        if (diruzo::dishRigged && before("BB_M_05_33@END")) showStoryBBT("BB_M_05_33");
    }

    void onAttentionPointerEnded() override {
        MemoryScene::onAttentionPointerEnded();
        showStoryBBT("BB_M_05_28");
    }

    void onInvItemConsumed(Name item) override {
        if (!fits(item)) return;
        openCloseupFrom("cu_satelite_dish");
        useOnDish(item);
    }

    void onCloseupInvItemConsumed(Name closeup, Name item) override {
        if (closeup == "cu_satelite_dish" && fits(item)) useOnDish(item);
    }

    static bool fits(Name item) { return item == "MULTITOOL" ? !dishOpen : item == "MODIFIED_CHIP" && processorOut; }

    void useOnDish(Name item) {
        if (item == "MULTITOOL") {
            dishOpen.set();
            play(dish(), "action_1").hudLocked().then([this] { goOnWith("BB_M_05_30"); });
            return;
        }
        diruzo::dishRigged.set();
        play(dish(), "action_3").hudLocked().then([this] {
            continueStory();
            closeCU();
        });
    }

    void goOnWith(Name text) {
        updateDishState();
        showStoryBBT(text);
        continueStory();
    }

    void updateDishState() {
        loop(dish(), {{!dishOpen, "idle_1"}, {!processorOut, "idle_2"}, {true, "idle_3"}});
        for (const char* catcher : {"cr_multitool", "cr_multitool_consumer"}) setEnabled(cu(catcher), !dishOpen);
        for (const char* catcher : {"cr_old_proc", "cr_proc_bbt"}) setEnabled(cu(catcher), dishOpen && !processorOut);
        for (const char* catcher : {"cr_new_proc", "cr_proc_bbt_2"}) setEnabled(cu(catcher), processorOut);
    }

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup == "cu_satelite_dish" && !diruzo::dishRigged) updateDishState();
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_multitool") showIdleBBT("BB_M_05_29");
        if (catcher == "cr_proc_bbt") showIdleBBT("BB_M_05_30");
        if (catcher == "cr_proc_bbt_2") showIdleBBT("BB_M_05_32");
        if (catcher != "cr_old_proc") return;
        play(dish(), "action_2").hudLocked().then([this] {
            completeHint("MEM5_ACT1_CU_CONT", "CLIFFSIDE_TAKE_PROC");
            processorOut.set();
            goOnWith("BB_M_05_32");
        });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_satelite_dish" && diruzo::dishRigged) showStoryBBT("BB_M_05_33");
    }

    // A catcher that has told its text is ready to tell it again, as long as the dish is in that state.
    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_05_29") setEnabled(cu("cr_multitool"), !dishOpen);
        if (text == "BB_M_05_30") setEnabled(cu("cr_proc_bbt"), !processorOut);
    }
};

const SceneLogic<MEM_DIRUZO_Cliffside> memDiruzoCliffside{"CLIFFSIDE", {"MEM_DIRUZO"}};
