#include "Classes/Locations/House/LC_ClubRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

// Diruzo gets her lighter back, and has a story for how Freddie came by it.
class CH14_ClubRoom : public LC_ClubRoom {
    static constexpr Flag diruzoPlaced{"SCENE_LOGIC_INITED"};

    void onLCLogicOpened() override {
        if ((after("DLG_CH14_D11@END") || after("DLG_CH14_D13_1@END")) && once(diruzoPlaced) && !isHere("CHAR_DIRUZO")) placeHere("CHAR_DIRUZO");
        updateCharsIdleStates();
        continueStory();
    }

    void updateCharsIdleStates() {
        const bool holdsHandOut = between("DLG_CH14_D14@END", "LIGHTER@USED");
        if (holdsHandOut) enable("cr_lighter_consumed");
        loop("CHAR_DIRUZO", holdsHandOut ? "idle_2" : "idle_1");
    }

    void updateSceneDynamicState() override {
        if (diruzoPlaced && before("DLG_CH14_D14@END")) return runStoryDialog("DLG_CH14_D14");
        if (between("LIGHTER@USED", "DLG_CH14_D15@END")) return runStoryDialog("DLG_CH14_D15");
        if (between("DLG_CH14_D15@END", "BB_14_58@END")) return showStoryBBT("BB_14_58");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_DIRUZO") return;
        chat({{between("DLG_CH14_D14@END", "LIGHTER@USED"), "DLG_CH14_IDLE_DIRUZO_1"}, {after("DLG_CH14_D15@END"), "DLG_CH14_IDLE_DIRUZO_2"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item != "LIGHTER") return;
        disable("cr_lighter_consumed");
        playSound("DIRUZO_GET_LIGHTER");
        play("CHAR_DIRUZO", "action_2").locked().then([this] {
            updateCharsIdleStates();
            continueStory();
        });
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH14_D15") continueStory();
        if (dialog != "DLG_CH14_D14") return;
        playSound("DIRUZO_RAISE_HAND");
        play("CHAR_DIRUZO", "action_1").then([this] { updateCharsIdleStates(); });
    }
};

const SceneLogic<CH14_ClubRoom> ch14ClubRoom{"CLUB_ROOM", {"CH14"}};
