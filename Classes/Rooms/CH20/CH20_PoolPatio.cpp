#include "Classes/Locations/Island/LC_PoolPatio.h"
#include "Classes/Sessions/Scripts/Room.h"

// Kat stands in the rain with bad news.
class CH20_PoolPatio : public LC_PoolPatio {
    static constexpr Flag katGone{"BIRD_MOVED_VOID"};

    static bool isNewsDue() { return between("ZIVUZ@BLOCK_ID6@END", "DLG_CH20_01@END"); }

    void onLCLogicOpened() override {
        if (isNewsDue()) {
            placeHere("CHAR_KAT");
            loop("CHAR_KAT", "rain", 1);
            loop("CHAR_KAT", "idle", 0);
        }
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (isNewsDue()) runStoryDialog("DLG_CH20_01");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_KAT" && after("DLG_CH20_01@END")) runIdleDialog("DLG_CH20_IDLE_KAT_01");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH20_01") addTransitionCS("RAZORES_ROOM", "CH20", "CS_RED_SHEETS", OnTheWay::Optional);
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH20_01@END") && once(katGone)) sendAway("CHAR_KAT");
    }
};

const SceneLogic<CH20_PoolPatio> ch20PoolPatio{"POOL_PATIO", {"CH20"}};
