#include "Classes/Locations/House/LC_AquariumRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz goes to bed, and is woken by a message. The chapter ends as she leaves.
class CH19_AquaRoom : public LC_AquariumRoom {
    void onLCLogicOpened() override { continueStory(); }

    void updateSceneDynamicState() override {
        if (between("DLG_CH19_13@END", "BB_19_17@END")) return showStoryBBT("BB_19_17");
        if (between("TT_CH19_02@END", "BB_19_30@END")) {
            disable("cr_bed");
            return announceMessage("BB_19_30");
        }
        if (between("BB_19_30@END", "ZIVUZ@BLOCK_ID6@END")) return runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID6");
        if (between("ZIVUZ@BLOCK_ID6@END", "BB_19_31@END")) return showStoryBBT("BB_19_31");
    }

    void onCatcherClickUp(Name catcher) override {
        LC_AquariumRoom::onCatcherClickUp(catcher);
        if (catcher == "cr_bed") showTitleCard("TT_CH19_02");
    }

    void onTransitionEffectFinish(Name card) override {
        if (card == "TT_CH19_02") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_19_17") enable("cr_bed");
        if (text != "BB_19_30") return;
        unlockMainGui();
        continueStory();
    }

    // --- The phone and leaving

    void onConversationScreenOpened(Name contact) override {
        if (contact == "ZIVUZ" && after("BB_19_30@END")) report("CH19_ZIVUZ_MESSAGE_OPENED");
    }

    void onPhoneFinishClose() override {
        LC_AquariumRoom::onPhoneFinishClose();
        continueStory();
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        LC_AquariumRoom::onBeforeTeleportToScene(scene, mode);
        if (!leavesAfter("BB_19_31")) return;
        mode = "CH20";
        enterChapter("CH20");
    }
};

const SceneLogic<CH19_AquaRoom> ch19AquaRoom{"AQUA_ROOM", {"CH19"}};
