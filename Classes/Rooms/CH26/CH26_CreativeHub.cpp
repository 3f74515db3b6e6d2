#include "Classes/Locations/House/LC_CreativeHub.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz shows Radoz the playroom. When she has found the console, a scream calls them both to the keep.
class CH26_CreativeHub : public LC_CreativeHub {
    static bool leadsToKeep(Name scene) { return scene == "HALLWAY" && between("DLG_CH26_D05@END", "CS_ITS_CHIMPANZEE@END"); }

    void onLCLogicOpened() override {
        if (between("DLG_CH26_D02@END", "DLG_CH26_D05@END") && !isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
        if (after("HO_CREATIVE_HUB@TPL_1@COMPLETE")) closeErrand("HO_CREATIVE_HUB", "cr_ho_creative_hub");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH26_D02@END", "DLG_CH26_D03@END")) return runStoryDialog("DLG_CH26_D03");
        if (between("DLG_CH26_D03@END", "CAMERA@ENV_CREATIVE_HUB@END")) return runCameraWithTemplate("ENV_CREATIVE_HUB");
        if (between("CAMERA@ENV_CREATIVE_HUB@END", "DLG_CH26_D04@END")) return runStoryDialog("DLG_CH26_D04");
        if (between("HANDHELD_CONSOLE@TAKEN", "DLG_CH26_D05@END")) return runStoryDialog("DLG_CH26_D05");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ") chat({{after("DLG_CH26_D05@END"), "DLG_CH26_IDLE_ZIVUZ_04"}, {after("DLG_CH26_D04@END"), "DLG_CH26_IDLE_ZIVUZ_03"}});
    }

    void onIBItemAdded(Name item) override {
        LC_CreativeHub::onIBItemAdded(item);
        continueStory();
    }

    void onCameraTemplateFinish(Name) override { continueStory(); }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH26_D03") continueStory();
        if (dialog == "DLG_CH26_D04") openErrand("HO_CREATIVE_HUB", "cr_ho_creative_hub");
        if (dialog != "DLG_CH26_D05") return;
        unlockScene("RAVODAVU_KEEP");
        addTransitionCS("RAVODAVU_KEEP", "CH26", "CS_ITS_CHIMPANZEE", OnTheWay::Optional);
    }

    // --- Leaving

    bool isTeleportToSceneAllowed(Name scene, Name) override {
        return !leadsToKeep(scene) || inventory().payForCutSceneBeforeLeavingScene("CS_ITS_CHIMPANZEE");
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        LC_CreativeHub::onBeforeTeleportToScene(scene, mode);
        if (!leadsToKeep(scene)) return;
        scene = "RAVODAVU_KEEP";
        mode = "CH26";
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH26_D05@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH26_CreativeHub> ch26CreativeHub{"CREATIVE_HUB", {"CH26"}};
