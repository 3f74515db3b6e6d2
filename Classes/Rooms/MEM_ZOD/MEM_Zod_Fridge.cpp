#include "Classes/Hints/HintComponentsExecutor.h"
#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Locations/House/LC_Fridge.h"
#include "Classes/Rooms/MemoryScene.h"
#include "Classes/Sessions/GameCloseup.h"

// Zod raids the cold room under Lucas's eyes. The snack is in the lower of two drawers.
class MEM_Zod_Fridge : public MemoryScene<LC_Fridge> {
    struct Drawer {
        ActFlag isOpen;
        std::string letter; // in the names of its tracks
        std::string node;
        const char *opener, *shutter; // its catchers

        std::string idle() const { return (isOpen ? "idle_2" : "idle_1") + letter; }
    };
    static inline const Drawer upper{"CU_SNACK_UP", "t", "drawertop", "cr_t1", "cr_t2"}, lower{"CU_SNACK_LOW", "l", "drawerbot", "cr_l1", "cr_l2"};
    static constexpr ActFlag snackTaken{"snack_st"};
    static constexpr const char* drawers = "clipping/anim_drawers";

    void setUpScene() override {
        setEnabled("cr_cu_snack", !snackTaken);
        if (!isHere("CHAR_LUCAS")) placeHere("CHAR_LUCAS");
        updateDrawers();
        if (snackTaken) handOverSnack();
    }

    void updateSceneDynamicState() override {
        if (between("SNACK@TAKEN", "BB_M_04_06@END")) showStoryBBT("BB_M_04_06");
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher == "cr_cu_snack") openCloseupFrom("cu_snack");
    }

    // --- The drawers

    void updateDrawers() {
        for (const Drawer* drawer : {&upper, &lower}) {
            setShown(drawer->node + "_cl", !drawer->isOpen);
            setShown(drawer->node + "_op", drawer->isOpen);
            setEnabled(cu(drawer->opener), !drawer->isOpen);
            setEnabled(cu(drawer->shutter), drawer->isOpen);
        }
        setEnabled(cu("cr_snack"), lower.isOpen);
    }

    // They are one skeleton, and so take their poses in turn.
    void poseDrawers() {
        play(cu(drawers), upper.idle()).then([this] { play(cu(drawers), lower.idle()); });
    }

    void onCloseupBeforeOpened(Name) override {
        updateDrawers();
        poseDrawers();
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_snack" || snackTaken) return;
        for (const Drawer* drawer : {&upper, &lower})
            if (catcher == drawer->opener || catcher == drawer->shutter) setBoxState(*drawer, catcher == drawer->opener);
        if (catcher != "cr_snack") return;
        snackTaken.set();
        play(cu(drawers), "action_3l").then([this] {
            play(cu(drawers), "idle_3l");
            closeCU();
        });
    }

    void setBoxState(const Drawer& drawer, bool open) {
        drawer.isOpen.set(open);
        updateDrawers();
        play(cu(drawers), (open ? "action_1" : "action_2") + drawer.letter).then([this] { poseDrawers(); });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_snack" && snackTaken) handOverSnack();
    }

    void handOverSnack() {
        disable("cr_cu_snack");
        if (before("SNACK@TAKEN") && !isLastReceived("SNACK")) receive("SNACK");
    }

    void generateHintComponents(Name hint, HintComponents& components) override {
        if (hint != "MEM4_ACT2_TO_FRIDGE_FRIDGE_IN_CU" || !getCU()) return;
        components.push_back(zoneHint(*getCU(), upper.isOpen ? "hint_upper_door" : lower.isOpen ? "hint_snack" : "hint_low_door"));
    }

    // --- Texts

    void onItemReceivedWndClosed() override { showStoryBBT("BB_M_04_06"); }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_04_05" && !snackTaken) enable("cr_cu_snack");
    }
};

const SceneLogic<MEM_Zod_Fridge> memZodFridge{"FRIDGE", {"MEM_ZOD"}};
