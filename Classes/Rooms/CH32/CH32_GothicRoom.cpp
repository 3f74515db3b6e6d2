#include "Classes/Locations/House/LC_GothicRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

// A search of Diruzo's suite turns up nothing but a note in her hand.
class CH32_GothicRoom : public LC_GothicRoom {
    void onLCLogicOpened() override { continueStory(); }

    void updateSceneDynamicState() override {
        if (between("DLG_CH32_D03@END", "BB_32_01@END")) return showStoryBBT("BB_32_01");
        if (between("HO_GOTHIC_SUITE@TPL_3@COMPLETE", "CS_EMPTY_SEARCH@END")) return runCutsceneOnArrival("CS_EMPTY_SEARCH");
        if (between("DIRUZO_NOTE@TAKEN", "BB_32_02@END")) return showStoryBBT("BB_32_02");
    }

    void onIBItemAdded(Name item) override {
        LC_GothicRoom::onIBItemAdded(item);
        if (item == "DIRUZO_NOTE") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_32_01") openErrand("HO_GOTHIC_SUITE", "cr_ho_gothic_suite");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_GothicRoom::onCSFinishShowLastPage(cutscene);
        if (cutscene == "CS_EMPTY_SEARCH") receive("DIRUZO_NOTE");
    }

    void onCSEnded(Name cutscene) override {
        LC_GothicRoom::onCSEnded(cutscene);
        if (cutscene == "CS_EMPTY_SEARCH") checkReceivedItems();
    }
};

const SceneLogic<CH32_GothicRoom> ch32GothicRoom{"GOTHIC_ROOM", {"CH32"}};
