// A last talk with Diruzo, which ends with a ship in the window and a run to the overlook.

#include "Classes/Locations/House/LC_ClubRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH39_ClubRoom : public LC_ClubRoom {
    static constexpr Flag diruzoPlaced{"INIT_A"}, diruzoPlacedAgain{"INIT_B"};

    static bool isHerTurn() { return after("DLG_CH39_D08_A@END") || after("DLG_CH39_D08_B@END"); }

    void onLCLogicOpened() override {
        if ((after("DLG_CH38_D12@END") && once(diruzoPlaced)) || (isHerTurn() && once(diruzoPlacedAgain))) placeHere("CHAR_DIRUZO");
        if (isHere("CHAR_DIRUZO")) setCharState("CHAR_DIRUZO", "State1");
        updateOverlookCatcher();
        continueStory();
    }

    void updateOverlookCatcher() {
        setEnabled("cr_overlook", after("DLG_CH39_D09@END") && before("CS_TIME_TO_RUN_J@START") && before("CS_TIME_TO_RUN_Q@START"));
    }

    void updateSceneDynamicState() override {
        if (isHerTurn() && before("DLG_CH39_D09@END")) runStoryDialog("DLG_CH39_D09");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_DIRUZO") runIdleDialog(after("DLG_CH39_D09@END") ? "DLG_CH39_IDLE_DIRUZO_02" : "DLG_CH39_IDLE_DIRUZO_01");
    }

    void onCatcherClickUp(Name catcher) override {
        LC_ClubRoom::onCatcherClickUp(catcher);
        if (catcher != "cr_overlook") return;
        addTransitionCS("OVERLOOK", "CH39", after("ZOD_GUN@CHOICE") ? "CS_TIME_TO_RUN_J" : "CS_TIME_TO_RUN_Q", OnTheWay::Optional);
        teleportToScene("OVERLOOK", "CH39");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH39_D09") updateOverlookCatcher();
    }
};

const SceneLogic<CH39_ClubRoom> ch39ClubRoom{"CLUB_ROOM", {"CH39"}};
