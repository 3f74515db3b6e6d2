#include "Classes/Locations/Island/LC_Courtyard.h"
#include "Classes/Sessions/Scripts/Room.h"

// With the sketch photographed, the way back to the pool leads into chapter 15.
class CH14_Courtyard : public LC_Courtyard {
    // The patio's story waits for the cave's last text, which nothing would show after the switch.
    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        if (scene != "POOL_PATIO" || before("MG_BURNT_PICTURE@END") || !between("BB_14_06@END", "DLG_CH15_D01@END")) return;
        mode = "CH15";
        enterChapter("CH15");
    }
};

const SceneLogic<CH14_Courtyard> ch14Courtyard{"COURTYARD", {"CH14"}};
