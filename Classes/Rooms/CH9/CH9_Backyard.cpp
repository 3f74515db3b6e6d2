// Somebody has slipped into the jungle, and left a scrap of cloth in the bushes.

#include "Classes/Locations/Island/LC_Backyard.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH9_Backyard : public LC_Backyard {
    void onLCLogicOpened() override {
        if (after("DLG_CH9_D11@START")) reopenWay("GARDEN"); // it was once shut by then, also for whoever was here
        if (after("DLG_CH9_D07@END")) show("tkan_v_kustah");
        setShown("q_greenhouse", (after("DLG_CH9_D04@END") && after("Q_FIRST@CHOICE")) || (after("DLG_CH9_D10@END") && after("RAZORE_FIRST@CHOICE")));
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("CS_JUNGLE_PASSAGE@END", "BB_9_21@END")) return showStoryBBT("BB_9_21");
        if (between("BB_9_21@END", "CAMERA@BACKYARD_CLOTH@END")) return runCameraWithTemplate("BACKYARD_CLOTH");
        if (between("CAMERA@BACKYARD_CLOTH@END", "BB_9_05@END")) return showStoryBBT("BB_9_05");
        if (before("BB_9_05@END")) return;
        if (between("Q_FIRST@CHOICE", "BB_9_06@END")) return showStoryBBT("BB_9_06");
        if (between("RAZORE_FIRST@CHOICE", "BB_9_07@END")) return showStoryBBT("BB_9_07");
    }

    void onCameraTemplateFinish(Name photo) override {
        if (photo == "BACKYARD_CLOTH") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_9_21" || text == "BB_9_05") continueStory();
    }
};

const SceneLogic<CH9_Backyard> ch9Backyard{"BACKYARD", {"CH9"}};
