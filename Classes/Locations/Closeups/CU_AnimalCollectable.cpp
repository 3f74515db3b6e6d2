// The animal in its tree at the ruins, and the firefly beside it.

#include "Classes/Locations/Island/LC_Ruins.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/CloseupLogic.h"
#include "Classes/Sessions/Scripts/Room.h"

class CU_AnimalCollectable : public CloseupLogic {
    static constexpr const char* sounds = "RUINS_COMMON";

    void onCULogicOpened(GameCloseup*) override {
        cacheCasualSoundGroup(sounds);
        enable("cr_animal");
        playCasualSound(sounds, "CU_ANIMAL_IDLE_LEAF");
        loop("anim_clipper/bugs_firefly", "idle_1");
    }

    void onCloseupBeforeClosed(Name name, GameCloseup* closeup) override {
        CloseupLogic::onCloseupBeforeClosed(name, closeup);
        stopCasualSound(sounds, "CU_ANIMAL_IDLE_LEAF");
        const GameContainer* outer = getContainer()->getPrevContainer();
        if (auto* ruins = outer ? dynamic_cast<LC_Ruins*>(outer->getContainerDelegate()) : nullptr) ruins->onCUAnimalCollectableBeforeClose();
    }
};

const CloseupScript<CU_AnimalCollectable> animalCloseup{"RUINS", "cu_animal_collectable", "CU_ANMCL"};
