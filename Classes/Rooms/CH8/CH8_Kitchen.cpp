// The light switch of the wine cellar.

#include "Classes/Locations/House/LC_Kitchen.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH8_Kitchen : public LC_Kitchen {
    static constexpr Flag switchOffered{"CU_ENABLED"}, switchUsed{"CU_DISABLED"}, cellarOpened{"WINE_CELLAR_UNLOCKED"};

    static bool isLightOn() { return after("WINECELLAR_LIGHT_ON"); }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_light_switch", [this] { updateCULightSwitch(); });
        const bool wineWanted = (after("DLG_CH8_D05@END") && after("EASY@CHOICE")) || after("DLG_CH8_D06@END");
        if (wineWanted && once(switchOffered)) enable("cr_cu_light_switch");
        updateSceneStaticState();
        openCellar();
    }

    void updateSceneStaticState() {
        setShown("downhill_dark", !isLightOn());
        if (isLightOn() && once(switchUsed)) disable("cr_cu_light_switch");
    }

    static void openCellar() {
        if (isLightOn() && once(cellarOpened)) unlockScene("WINE_CELLAR");
    }

    void updateCULightSwitch() {
        setShown(cu("switch_on"), isLightOn());
        setEnabled(cu("cr_switch"), !isLightOn());
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher != "cr_switch") return;
        report("WINECELLAR_LIGHT_ON");
        playSound("CU_SWITCH_TURNING_ON");
        updateCULightSwitch();
        updateSceneStaticState();
        act(cu("switch_on"), "delay").locked().then([this] { closeCU(); });
    }

    void onCloseupClosed(Name) override { openCellar(); }
};

const SceneLogic<CH8_Kitchen> ch8Kitchen{"KITCHEN", {"CH8"}};
