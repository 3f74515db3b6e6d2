// The second morning begins with a message from a man who should be in a coma.

#include "Classes/Locations/House/LC_AquariumRoom.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Sessions/Scripts/Room.h"

#include <utility>

class CH5_AquaRoom : public LC_AquariumRoom {
    static constexpr Flag nightOver{"CHAPTER_4_END"};

    bool phoneRings_ = false; // the HUD is locked meanwhile

    void onLCLogicOpened() override {
        if (after("DLG_CH4_D11@END") && hud() && hud()->getCurrentlyRunningTransitionID() != "TT_CH4_01") nightOver.set();
        continueStory();
    }

    void onTransitionEffectFinish(Name effect) override {
        if (effect != "TT_CH4_01") return;
        nightOver.set();
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (before("BB_5_01@END")) return ringPhone();
        if (before("ZIVUZ@BLOCK_ID2@END")) return readMessages(hud() ? hud()->getCurrentMainGuiViewState() : MGVS_HIDDEN);
        if (before("BB_5_09@END")) return showStoryBBT("BB_5_09");
    }

    void ringPhone() {
        if (nightOver && !std::exchange(phoneRings_, true)) announceMessage("BB_5_01");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_5_01" && std::exchange(phoneRings_, false)) unlockMainGui();
        if (isOneOf(text, {"BB_5_01", "BB_5_09"})) continueStory();
    }

    // --- The phone

    void readMessages(eMainGuiViewState view) {
        if (view == MGVS_LOCATION) runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID2");
    }

    void onMainGuiViewSwitchingEnded(eMainGuiViewState view, eMainGuiViewState) override {
        if (between("BB_5_01@END", "ZIVUZ@BLOCK_ID2@END")) readMessages(view);
    }

    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) override {
        if (screen == PGST_MESSAGES) runTutorial("PHONE_MESSAGES");
    }

    void onPhoneFinishClose() override {
        LC_AquariumRoom::onPhoneFinishClose();
        continueStory();
    }

    void onStoryPointReached(Name point) override {
        if (point == "ZIVUZ@BLOCK_ID2@END") report("ZIVUZ_MESSAGES_DLG_FINISHED");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("BB_5_09@END")) report("CH5_AQUA_ROOM_LEAVE");
    }
};

const SceneLogic<CH5_AquaRoom> ch5AquaRoom{"AQUA_ROOM", {"CH5"}};
