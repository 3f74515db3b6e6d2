// Zivuz is shown the emblem, and wants Vovir questioned.

#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH25_Foyer : public LC_Foyer {
    static bool isZivuzWaiting() { return between("ZIVUZ@BLOCK_ID12@END", "DLG_CH25_07@END"); }

    void onLCLogicOpened() override {
        if (isZivuzWaiting() && !isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (isZivuzWaiting()) runStoryDialog("DLG_CH25_07");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ" && after("DLG_CH25_07@END")) runIdleDialog("DLG_CH25_IDLE_ZIVUZ_01");
    }

    void onLeaveCurrentScene(Name nextScene) override {
        LC_Foyer::onLeaveCurrentScene(nextScene);
        if (after("DLG_CH25_07@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH25_Foyer> ch25Foyer{"FOYER", {"CH25"}};
