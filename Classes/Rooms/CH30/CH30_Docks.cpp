#include "Classes/Locations/Island/LC_Docks.h"
#include "Classes/Sessions/Scripts/Room.h"

// The beach has to wait until Radoz has seen the boathouse.
class CH30_Docks : public LC_Docks {
    void onLCLogicOpened() override {
        const bool isBeachOpen = profile().isSceneUnlock("BEACH");
        if (between("DLG_CH30_D11@END", "DLG_CH30_D12@END") && isBeachOpen) lockScene("BEACH");
        if (after("DLG_CH30_D12@END") && !isBeachOpen) unlockScene("BEACH");
        continueStory();
    }
};

const SceneLogic<CH30_Docks> ch30Docks{"DOCKS", {"CH30"}};
