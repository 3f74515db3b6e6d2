// The halves make the sign of the Overseers. When the Admiral has gone, Radoz holds it up and photographs it.

#include "Classes/Locations/Island/LC_Cavern.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH25_Cavern : public LC_Cavern {
    static constexpr const char* curtain = "ADMIRAL_GONE";

    static bool isPhotoDue() { return between("BB_25_04@END", "CAMERA@FULL_EMBLEM@END"); }

    void onLCLogicOpened() override {
        if (between("DLG_CH24_17@END", "DLG_CH25_01@END") && !isHere("CHAR_ADMIRAL")) placeHere("CHAR_ADMIRAL");
        if (after("DLG_CH25_01@END")) removeCharFromCurrentScene("CHAR_ADMIRAL"); // the game may have been closed before the curtain fell
        setShown("hand_emblem", isPhotoDue());
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH24_17@END", "CS_OVERSEERS@END")) return runCutsceneOnArrival("CS_OVERSEERS");
        if (between("FULL_EMBLEM@TAKEN", "DLG_CH25_01@END")) return runStoryDialog("DLG_CH25_01");
        if (between("DLG_CH25_01@END", "BB_25_01@END")) return showStoryBBT("BB_25_01");
        if (between("BB_25_01@END", "BB_25_04@END")) return showStoryBBT("BB_25_04");
        if (isPhotoDue()) return runCameraWithTemplate("FULL_EMBLEM");
        if (between("CAMERA@FULL_EMBLEM@END", "BB_25_05@END")) return showStoryBBT("BB_25_05");
    }

    // --- The emblem

    void onIBItemAdded(Name item) override {
        LC_Cavern::onIBItemAdded(item);
        continueStory();
    }

    void moveHand(bool intoView) {
        act("hand_emblem", intoView ? "show" : "hide").locked().hudLocked().then([this, intoView] {
            setShown("hand_emblem", intoView);
            continueStory();
        });
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_25_01") continueStory();
        if (text == "BB_25_04") moveHand(true);
    }

    void onCameraTemplateFinish(Name photo) override {
        if (photo == "FULL_EMBLEM") moveHand(false);
    }

    // --- The dialog, the comic and leaving

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH25_01") runCurtain(curtain, 0.25f, 0.25f, 0.25f);
    }

    void onSceneCurtainFadeInFinish(Name id) override {
        if (id == curtain) removeCharFromCurrentScene("CHAR_ADMIRAL");
    }

    void onSceneCurtainFadeOutFinish(Name id) override {
        if (id == curtain) continueStory();
    }

    void onCSStartShowFirstPage(Name cutscene) override {
        if (cutscene == "CS_OVERSEERS") inventory().removeItem("TRIANGLE_EMBLEM");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Cavern::onCSFinishShowLastPage(cutscene);
        if (cutscene == "CS_OVERSEERS") receive("FULL_EMBLEM");
    }

    void onCSEnded(Name cutscene) override {
        LC_Cavern::onCSEnded(cutscene);
        checkReceivedItems();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH25_01@END")) removeCharFromCurrentScene("CHAR_ADMIRAL");
    }
};

const SceneLogic<CH25_Cavern> ch25Cavern{"CAVERN", {"CH25"}};
