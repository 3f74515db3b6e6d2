// The study's door opens for the diagnostic kit. After the club room, a comic waits behind it.

#include "Classes/Locations/House/LC_Corridor.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH3_Corridor : public LC_Corridor {
    static constexpr Flag doorOpened{"ANIM_DOOR_PLAYED"}, comicSet{"CS_INITED"}, welcomeShown{.name = "SWID_WELC_SHOWED", .tag = "STATIC_VAR"};

    void onLCLogicOpened() override {
        if (after("DLG_CH3_D16@END") || after("DLG_CH3_D17@END")) setComic();
        if (after("DIAGNOSTIC_KIT@TAKEN") && !doorOpened) loop("anim_door_r_1", "idle_1");
    }

    static void setComic() {
        const std::string cutscene = firstOf({{after("THATS_SO_TRUE@CHOICE"), "CS_FRIENDLY_COMIC"}, {after("RAZORES_RIGHT@CHOICE"), "CS_HOSTILE_COMIC"}});
        if (!cutscene.empty() && once(comicSet)) addTransitionCS("STUDY", "CH3", cutscene, OnTheWay::Optional);
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Corridor::onAnimateSceneAppearanceEnded();
        if (after("DIAGNOSTIC_KIT@TAKEN") && once(doorOpened)) play("anim_door_r_1", "action_open");
        if (after("BB_3_18@END") && !welcomeShown) GuiManager::getInstance().addOpenWndAction("WND_SABLEWRIGHT_ID_WELCOME");
    }

    void onBeforeTeleportToScene(std::string&, std::string&) override {
        if (after("DIAGNOSTIC_KIT@TAKEN")) reportOnce("CH3_ST_DOOR_OPEN");
    }
};

const SceneLogic<CH3_Corridor> ch3Corridor{"CORRIDOR", {"CH3"}};
