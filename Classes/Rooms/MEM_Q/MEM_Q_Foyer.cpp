#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Rooms/MemoryScene.h"

// A thermal box has been left in the foyer, and Q is to bring it to the workshop.
class MEM_Q_Foyer : public MemoryScene<LC_Foyer> {
    static constexpr ActFlag boxTaken{"TERMAL_BOX_TAKEN"};

    void setUpScene() override { updateSceneStaticState(); }

    void updateSceneStaticState() {
        const bool isThere = isAct(1) && !boxTaken;
        setShown("thermal_box", isThere);
        setEnabled("cr_take_thermalbox", isThere);
    }

    void updateSceneDynamicState() override {
        if (isAct(1) && before("BB_M_01_01@END")) showStoryBBT("BB_M_01_01");
    }

    void onCatcherClickUp(Name catcher) override {
        LC_Foyer::onCatcherClickUp(catcher);
        if (catcher != "cr_take_thermalbox" || !once(boxTaken)) return;
        receive("THERMAL_BOX");
        disable(catcher);
        act("thermal_box", "anim").hudLocked().then([this] {
            updateSceneStaticState();
            checkReceivedItems();
        });
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_01_02" && !boxTaken) enable("cr_take_thermalbox");
    }
};

const SceneLogic<MEM_Q_Foyer> memQFoyer{"FOYER", {"MEM_Q"}};
