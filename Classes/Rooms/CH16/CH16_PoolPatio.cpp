// Bird has the morning's news.

#include "Classes/Locations/Island/LC_PoolPatio.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH16_PoolPatio : public LC_PoolPatio {
    static constexpr Flag birdPlaced{"WAS_BIRD_INITED"}, birdGone{"MRS_BIRD_REMOVED"}, talkBegun{"DLG_START"};

    void onLCLogicOpened() override {
        if (after("BB_16_04@END") && once(birdPlaced)) placeHere("CHAR_BIRD");
        if (birdPlaced && !birdGone) loop("CHAR_BIRD", "idle");
        continueStory();
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_PoolPatio::onAnimateSceneAppearanceEnded();
        if (after("BB_16_04@END") && once(talkBegun)) runStoryDialog("DLG_CH16_D01");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_BIRD" && after("DLG_CH16_D01@END")) runIdleDialog("DLG_CH16_IDLE_BIRD_01");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH16_D01@END") && once(birdGone)) sendAway("CHAR_BIRD");
    }
};

const SceneLogic<CH16_PoolPatio> ch16PoolPatio{"POOL_PATIO", {"CH16"}};
