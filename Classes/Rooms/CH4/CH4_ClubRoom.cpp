// The window that broke in the fight lies on the floor for a while.

#include "Classes/Locations/House/LC_ClubRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH4_ClubRoom : public LC_ClubRoom {
    void onLCLogicOpened() override {
        if (after("CS_FREDDIE_VS_ZOD@END")) setShown("splinters", before("DLG_CH4_D2@END"));
        continueStory();
    }
};

const SceneLogic<CH4_ClubRoom> ch4ClubRoom{"CLUB_ROOM", {"CH4"}};
