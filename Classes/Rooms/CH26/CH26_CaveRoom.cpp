#include "Classes/Locations/House/LC_CaveRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

// The television's remote lies among Freddie's finds. Night falls during the search, and the chapter ends.
class CH26_CaveRoom : public LC_CaveRoom {
    void onLCLogicOpened() override {
        if (after("HO_CAVE_ROOM@TPL_4@COMPLETE")) closeErrand("HO_CAVE_ROOM", "cr_caveroom_ho");
        else if (between("DLG_CH26_D18@END", "BB_26_08@END")) openErrand("HO_CAVE_ROOM", "cr_caveroom_ho");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("TV_REMOTE@TAKEN", "BB_26_08@END")) showStoryBBT("BB_26_08");
    }

    void onIBItemAdded(Name item) override {
        LC_CaveRoom::onIBItemAdded(item);
        continueStory();
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        LC_CaveRoom::onBeforeTeleportToScene(scene, mode);
        if (scene != "COURTYARD" || !leavesAfter("BB_26_08")) return;
        mode = "STORM_NIGHT";
        openChapter("CH27");
    }
};

const SceneLogic<CH26_CaveRoom> ch26CaveRoom{"CAVE_ROOM", {"CH26", "CH26_NIGHT"}};
