// Radoz wakes up, and thinks of Q and his flower.

#include "Classes/Locations/House/LC_AquariumRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

// Shows BB_11_01 on waking; its end sets awake, and that makes BB_11_02 due. Until awake is set,
// opening the room shows BB_11_01 again.
class CH11_AquaRoom : public LC_AquariumRoom {
    static constexpr Flag awake{"CHAPTER_10_END"};

    void onLCLogicOpened() override {
        const bool hasSlept = after("DLG_CH10_D15@END") || after("BB_10_09@END");
        // While the title card is still running the text is left to onTransitionEffectFinish, so
        // that it is not shown twice.
        if (hasSlept && !awake && hud() && hud()->getCurrentlyRunningTransitionID() != "TT_CH10_01") showIdleBBT("BB_11_01");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (awake && before("BB_11_02@END")) showStoryBBT("BB_11_02");
    }

    void onTransitionEffectFinish(Name effect) override {
        if (effect == "TT_CH10_01") showIdleBBT("BB_11_01");
    }

    void onBlackBarFinish(Name text) override {
        if (text != "BB_11_01") return;
        awake.set();
        continueStory();
    }
};

const SceneLogic<CH11_AquaRoom> ch11AquaRoom{"AQUA_ROOM", {"CH11"}};
