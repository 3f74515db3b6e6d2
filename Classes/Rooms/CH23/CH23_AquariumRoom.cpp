// Radoz sleeps, until a message from Zivuz wakes her.

#include "Classes/Locations/House/LC_AquariumRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH23_AquariumRoom : public LC_AquariumRoom {
    void onLCLogicOpened() override { continueStory(); }

    void updateSceneDynamicState() override {
        if ((after("DLG_CH23_10J@END") || after("DLG_CH23_10M@END")) && before("TT_CH23_01@END")) return showTitleCard("TT_CH23_01");
        if (between("TT_CH23_01@END", "BB_23_09@END")) return announceMessage("BB_23_09");
        if (between("BB_23_09@END", "ZIVUZ@BLOCK_ID10@END")) return runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID10");
    }

    void onTransitionEffectFinish(Name effect) override {
        if (effect == "TT_CH23_01") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text != "BB_23_09") return;
        unlockMainGui();
        continueStory();
    }
};

const SceneLogic<CH23_AquariumRoom> ch23AquariumRoom{"AQUA_ROOM", {"CH23"}};
