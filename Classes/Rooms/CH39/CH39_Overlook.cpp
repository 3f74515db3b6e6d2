// Radoz signals to the ship. Once Zivuz has called her back, leaving ends the chapter.

#include "Classes/Locations/Island/LC_Overlook.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH39_Overlook : public LC_Overlook {
    static constexpr Flag searchOffered{"INIT_A"};

    static bool hasArrived() { return after("CS_TIME_TO_RUN_Q@END") || after("CS_TIME_TO_RUN_J@END"); }
    static bool isCalledBack() { return after("ZIVUZ@BLOCK_ID20@END"); }

    void onLCLogicOpened() override {
        if (hasArrived() && once(searchOffered)) {
            lockScene("RUINS");
            unlockScene("HO_OVERLOOK");
        }
        if (after("HO_OVERLOOK@TPL_4@COMPLETE")) closeErrand("HO_OVERLOOK", "cr_ho_overlook");
        else if (hasArrived()) enable("cr_ho_overlook");
        if (isCalledBack()) openWayBack();
        else if (hasArrived()) enable("cr_ruins_bbt");
        continueStory();
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Overlook::onAnimateSceneAppearanceEnded();
        if (hasArrived()) reportOnce("CH39_OVERLOOK");
    }

    void updateSceneDynamicState() override {
        if (between("HO_OVERLOOK@TPL_4@COMPLETE", "CS_WERE_HERE@END")) return runCutsceneOnArrival("CS_WERE_HERE");
        if (between("CS_WERE_HERE@END", "BB_39_03@END")) return announceMessage("BB_39_03");
        if (after("BB_39_03@END") && !isCalledBack()) return runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID20");
    }

    void onCSEnded(Name cutscene) override {
        LC_Overlook::onCSEnded(cutscene);
        if (cutscene == "CS_WERE_HERE") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text != "BB_39_03") return;
        unlockMainGui();
        continueStory();
    }

    void onPhoneFinishClose() override {
        LC_Overlook::onPhoneFinishClose();
        if (isCalledBack()) openWayBack();
    }

    void openWayBack() {
        disable("cr_ruins_bbt");
        unlockScene("RUINS");
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        LC_Overlook::onBeforeTeleportToScene(scene, mode);
        if (isCalledBack()) leaveForChapter("CH40", scene, mode);
    }
};

const SceneLogic<CH39_Overlook> ch39Overlook{"OVERLOOK", {"CH39"}};
