// Kat's diagnostic kit is somewhere in her wardrobe.

#include "Classes/Locations/House/LC_StarshipSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH3_StarshipSuite : public LC_StarshipSuite {
    static constexpr Flag arrivalTextSeen{"BBT_3_04_END"}, kitTextSeen{"BB_3_05_END"};

    void onLCLogicOpened() override {
        if (!reportOnce("STARSHIP_SUITE_FIRST_VISIT") && after("HO_STARSHIP_SUITE@TPL_1@COMPLETE"))
            reportOnce("HO_STARSHIP_SUITE@TPL_1@LEAVE_ON_FINISH");
        if (after("STARSHIP_WARDROBE_OPENED")) loop("anim_doors", "idle_2");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (!arrivalTextSeen) showStoryBBT("BB_3_04");
        if (after("DIAGNOSTIC_KIT@TAKEN") && !kitTextSeen) showStoryBBT("BB_3_05");
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (!teleport->checkTeleportSceneID("HO_STARSHIP_SUITE") || after("STARSHIP_WARDROBE_OPENED")) return;
        if (!inventory().payForLocationInteraction()) return;
        report("STARSHIP_WARDROBE_OPENED");
        unlockScene("HO_STARSHIP_SUITE");
        play("anim_doors", "action").thenLoop("idle_2");
        playSound("DOOR_OPENS_TO_HOS");
    }

    void onIBItemAdded(Name item) override {
        LC_StarshipSuite::onIBItemAdded(item);
        if (item != "DIAGNOSTIC_KIT") return;
        disable("cr_sliding_doors");
        unlockScene("CORRIDOR");
        continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_3_05") kitTextSeen.set();
        if (text != "BB_3_04") return;
        arrivalTextSeen.set();
        enable("cr_sliding_doors");
    }
};

const SceneLogic<CH3_StarshipSuite> ch3StarshipSuite{"STARSHIP", {"CH3"}};
