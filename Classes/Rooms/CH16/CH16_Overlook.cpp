// The fuse box on the shed. Once it is mended, the lighthouse has power.

#include "Classes/Locations/Island/LC_Overlook.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH16_Overlook : public LC_Overlook {
    static constexpr Flag coverOpened{"ELECTRIC_OPENED"}, panelOffered{"MG_UNLOCKED"};
    static constexpr const char* cover = "barn/anim_cover";

    void onLCLogicOpened() override {
        loop(cover, coverOpened && before("AFTER_MG_ELECTRIC_PANEL") ? "idle_2" : "idle_1");
        setEnabled("cr_electric_panel_closed", after("DLG_CH16_D09@END") && !coverOpened);
        if (after("MG_ELECTRIC_PANEL@END")) disable("cr_mg_electric_panel");
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Overlook::onAnimateSceneAppearanceEnded();
        if (before("MG_ELECTRIC_PANEL@END") || !reportOnce("AFTER_MG_ELECTRIC_PANEL")) return;
        play(cover, "action_2").locked().thenLoop("idle_1");
        profile().setSceneMode("LIGHTHOUSE", "CH16_LIGHT_ON");
        addTransitionCS("LIGHTHOUSE", "CH16_LIGHT_ON", "CS_LIGHT_IT_UP", OnTheWay::Optional);
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_electric_panel_closed" || !inventory().payForLocationInteraction()) return;
        coverOpened.set();
        disable(catcher);
        if (once(panelOffered)) openErrand("MG_ELECTRIC_PANEL", "cr_mg_electric_panel");
        play(cover, "action_1").locked().thenLoop("idle_2");
    }
};

const SceneLogic<CH16_Overlook> ch16Overlook{"OVERLOOK", {"CH16"}};
