// The cabinet in the foyer: its door, the extinguisher until somebody takes it, and a tag to take.

#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/CloseupLogic.h"
#include "Classes/Sessions/Scripts/Room.h"

class CU_FireExtinguisher : public CloseupLogic {
    static constexpr const char* sounds = "CU_FIRE_EXTING";

    void onCULogicOpened(GameCloseup*) override {
        cacheCasualSoundGroup(sounds);
        if (between("CS_UNEXPECTED_INTERRUPTION@END", "BB_10_44@END")) LC_Foyer::cabinetOpen.set();
        enable("cr_fire");
        setEnabled("cr_door", !LC_Foyer::cabinetOpen);
        setEnabled("cr_collectible", before("COLLECTED_COLLECTIBLE"));
        loop("anim_door", LC_Foyer::cabinetOpen ? "idle_2" : "idle_1");
        if (after("CS_UNEXPECTED_INTERRUPTION@END")) hide("fire");
        if (after("COLLECTED_COLLECTIBLE")) hide("collectible");
    }

    void onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) override {
        if (catcher->checkCatcherName("cr_fire")) showIdleBBT(after("CS_UNEXPECTED_INTERRUPTION@END") ? "BB_10_16" : "BB_10_17");
        if (catcher->checkCatcherName("cr_door")) openDoor();
        if (catcher->checkCatcherName("cr_collectible")) takeTag();
    }

    void openDoor() {
        LC_Foyer::cabinetOpen.set();
        disable("cr_door");
        play("anim_door", "action_1").locked().thenLoop("idle_2");
        playCasualSound(sounds, "CU_FIRE_EXTINGUISHER");
        const GameContainer* outer = getContainer()->getPrevContainer();
        if (auto* foyer = outer ? dynamic_cast<LC_Foyer*>(outer->getContainerDelegate()) : nullptr) foyer->updateExtinguisherState();
    }

    void takeTag() {
        report("COLLECTED_COLLECTIBLE");
        disable("cr_collectible");
        act("collectible", "take").locked();
    }
};

const CloseupScript<CU_FireExtinguisher> fireExtinguisherCloseup{"FOYER", "cu_fire_extinguisher", "CU_FIREXT"};
