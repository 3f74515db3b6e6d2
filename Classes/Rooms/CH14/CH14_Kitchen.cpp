#include "Classes/Locations/House/LC_Kitchen.h"
#include "Classes/Sessions/Scripts/Room.h"

// When the shouting is over, Zivuz and the Admiral hear that Q is back.
class CH14_Kitchen : public LC_Kitchen {
    static constexpr Flag menPlaced{"CHARACTERS_INITED"}, menGone{"CHARACTERS_GONE"};

    void onLCLogicOpened() override {
        if (after("CS_BLAMING_GAME@END") && once(menPlaced)) placeHere({"CHAR_ADMIRAL", "CHAR_ZIVUZ"});
        for (const char* character : {"CHAR_ZIVUZ", "CHAR_ADMIRAL"}) loop(character, "idle");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("CS_BLAMING_GAME@END", "DLG_CH14_D05@END")) return runStoryDialog("DLG_CH14_D05");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (before("DLG_CH14_D05@END") || menGone) return;
        chat({{character == "CHAR_ZIVUZ", "DLG_CH14_IDLE_ZIVUZ_01"}, {character == "CHAR_ADMIRAL", "DLG_CH14_IDLE_ADMIRAL_01"}});
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH14_D05@END") && once(menGone))
            for (const char* character : {"CHAR_ADMIRAL", "CHAR_ZIVUZ"}) removeCharFromCurrentScene(character);
    }
};

const SceneLogic<CH14_Kitchen> ch14Kitchen{"KITCHEN", {"CH14"}};
