#include "Classes/Locations/House/LC_MasterSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz has confessed. Radoz picks two of the guests to look for Freddie with her.
class CH13_MasterSuite : public LC_MasterSuite {
    static constexpr Flag guestsPlaced{"CHARS_INITED"}, guestsGone{"LEAVE_FROM_SCENE"};

    struct Guest {
        const char *character, *idle;
        const char *withZod, *withKat; // what they say, by who is going
    };
    static constexpr Guest guests[]{
        {"CHAR_ZIVUZ", "idle_1", "DLG_CH13_IDLE_ZIVUZ_01", "DLG_CH13_IDLE_ZIVUZ_01"},
        {"CHAR_ADMIRAL", "idle_1", "DLG_CH13_IDLE_ADMIRAL_01", "DLG_CH13_IDLE_ADMIRAL_01"},
        {"CHAR_RAZORE", "idle_2", "DLG_CH13_IDLE_RAZORE_01", "DLG_CH13_IDLE_RAZORE_02"},
        {"CHAR_DIRUZO", "idle", "DLG_CH13_IDLE_DIRUZO_02", "DLG_CH13_IDLE_DIRUZO_01"},
        {"CHAR_KAT", "idle_1", "DLG_CH13_IDLE_KAT_02", "DLG_CH13_IDLE_KAT_01"},
        {"CHAR_VOVIR", "idle", "DLG_CH13_IDLE_VOVIR_01", "DLG_CH13_IDLE_VOVIR_01"},
        {"CHAR_ZOD", "idle_1", "DLG_CH13_IDLE_ZOD_01", "DLG_CH13_IDLE_ZOD_02"},
        {"CHAR_BIRD", "idle", "DLG_CH13_IDLE_BIRD_01", "DLG_CH13_IDLE_BIRD_01"},
    };

    void onLCLogicOpened() override {
        if (after("CS_CAT_OUT_BAG@END") && once(guestsPlaced))
            for (const Guest& guest : guests) placeHere(guest.character);
        for (const Guest& guest : guests) loop(guest.character, guest.idle);
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("CS_CAT_OUT_BAG@END", "DLG_CH13_D01@END")) return runStoryDialog("DLG_CH13_D01");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (before("DLG_CH13_D01@END")) return;
        for (const Guest& guest : guests)
            if (character == guest.character) runIdleDialog(after("ZOD_AND_RAZORE@CHOICE") ? guest.withZod : guest.withKat);
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH13_D01@END") && once(guestsGone)) sendAway({"CHAR_ADMIRAL", "CHAR_RAZORE", "CHAR_DIRUZO", "CHAR_KAT", "CHAR_ZOD"});
    }
};

const SceneLogic<CH13_MasterSuite> ch13MasterSuite{"MASTER_SUITE", {"CH13"}};
