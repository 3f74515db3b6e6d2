// A bottle of syrup stands behind the right door of the nightstand. Neither door opens while the drawer is out.

#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Locations/House/LC_ForestSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

class EXP_ForestSuite : public LC_ForestSuite {
    enum class State { Closed = 0, Open = 2 };

    // The drawer or a door. Its catcher opens it, and the one with "_op" after that name shuts it.
    struct Part {
        Saved<State> saved;
        std::string catcher, skeleton, onScene;
        const char *opens, *restsOpen, *closes;
        bool isOpen = false, moves = false;
    };
    Part drawer_{{"DRAWER_STATE"}, "cr_up_box", "anim_drawer", "top_door", "open", "idle_3", "close"};
    Part leftDoor_{{"LEFT_DOOR_STATE"}, "cr_left_door", "anim_door_left", "left_door", "action_1", "idle_2", "action_2"};
    Part rightDoor_{{"RIGHT_DOOR_STATE"}, "cr_right_door", "anim_door_right", "right_door", "action_1", "idle_2", "action_2"};
    const std::array<Part*, 3> parts_{&drawer_, &leftDoor_, &rightDoor_};

    static bool isSyrupThere() { return canCollect("AID", "SYRUP"); }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_forest_syrup", [this] { updateCUForestSyrup(); });
        for (Part* part : parts_) part->isOpen = isSyrupThere() && part->saved == State::Open;
        updateNightstandOnScene();
    }

    void updateNightstandOnScene() {
        for (const Part* part : parts_) {
            setShown("nightstand3/" + part->onScene, part->isOpen);
            setShown("nightstand3/" + part->onScene + "_closed", !part->isOpen);
        }
    }

    void updateCUForestSyrup() {
        for (const Part* part : parts_) {
            setEnabled(cu(part->catcher), !part->moves && !part->isOpen && !drawer_.isOpen);
            setEnabled(cu(part->catcher + "_op"), !part->moves && part->isOpen);
            if (part->moves) continue;
            loop(cu("anim_clipper/" + part->skeleton), part->isOpen ? part->restsOpen : "idle_1");
            enableGestures(cu(part->isOpen ? part->catcher + "_op" : part->catcher));
        }
        setCollectibleGatherable("AID", "SYRUP", isSyrupThere() && rightDoor_.isOpen && !drawer_.isOpen);
        updateNightstandOnScene();
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_forest_syrup") return;
        for (Part* part : parts_)
            if (catcher == part->catcher || catcher == part->catcher + "_op") move(*part, catcher == part->catcher);
    }

    void move(Part& part, bool opens) {
        part.isOpen = opens;
        part.moves = true;
        part.saved.set(opens ? State::Open : State::Closed);
        updateCUForestSyrup();
        play(cu("anim_clipper/" + part.skeleton), opens ? part.opens : part.closes).locked().then([this, &part] {
            part.moves = false;
            updateCUForestSyrup();
        });
    }

    void onCloseupBeforeClosed(Name closeup) override {
        if (closeup != "cu_forest_syrup" || isSyrupThere()) return;
        for (Part* part : parts_) part->isOpen = false;
        updateNightstandOnScene();
    }

    void generateHintComponents(Name hint, HintComponents& components) override {
        if (hint == "3X") components.push_back(zoneHint(*getContainer()->getLastContainer(), getCU() && !rightDoor_.isOpen ? "hint_syrup_door" : "hint_syrup_3x"));
    }
};

const SceneLogic<EXP_ForestSuite> forestSuiteExplored{"FOREST", {"EXPLORATION"}};
