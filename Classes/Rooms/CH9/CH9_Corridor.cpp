// The chapter ends when Radoz follows Vovir into the study.

#include "Classes/Locations/House/LC_Corridor.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH9_Corridor : public LC_Corridor {
    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        if (scene != "STUDY" || before("DLG_CH9_D12@END")) return;
        mode = "CH10";
        enterChapter("CH10");
    }
};

const SceneLogic<CH9_Corridor> ch9Corridor{"CORRIDOR", {"CH9"}};
