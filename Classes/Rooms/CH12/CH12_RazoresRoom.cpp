#include "Classes/Locations/House/LC_RazoresRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

// Razore's earring is somewhere on her dressing table.
class CH12_RazoresRoom : public LC_RazoresRoom {
    static constexpr Flag searchOffered{"HO_ENABLED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH12_D02@END") && once(searchOffered)) openErrand("HO_RAZORES_ROOM", "cr_razores_room_ho");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH12_D02@END", "BB_12_03@END")) return showStoryBBT("BB_12_03");
        if (between("RAZORE_EARRING@TAKEN", "BB_12_04@END")) return showStoryBBT("BB_12_04");
    }

    void onIBItemAdded(Name item) override {
        LC_RazoresRoom::onIBItemAdded(item);
        if (item != "RAZORE_EARRING") return;
        disable("cr_razores_room_ho");
        continueStory();
    }
};

const SceneLogic<CH12_RazoresRoom> ch12RazoresRoom{"RAZORES_ROOM", {"CH12"}};
