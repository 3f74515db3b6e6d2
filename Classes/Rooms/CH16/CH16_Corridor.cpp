// If Radoz has been to the Admiral already, Zivuz's message reaches her as she leaves Razore's room.

#include "Classes/Locations/House/LC_Corridor.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH16_Corridor : public LC_Corridor {
    bool isRinging_ = false;

    void onLCLogicOpened() override { continueStory(); }

    void updateSceneDynamicState() override {
        if (before("CONVINCE_THE_ADMIRAL@CHOICE")) return;
        if (between("DLG_CH16_D03@END", "BB_16_41@END")) return ring();
        if (between("BB_16_41@END", "ZIVUZ@BLOCK_ID5@END")) return runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID5");
    }

    void ring() {
        if (!std::exchange(isRinging_, true)) announceMessage("BB_16_41");
    }

    void onBlackBarFinish(Name text) override {
        if (text != "BB_16_41") return;
        isRinging_ = false;
        unlockMainGui();
        continueStory();
    }
};

const SceneLogic<CH16_Corridor> ch16Corridor{"CORRIDOR", {"CH16"}};
