#include "Classes/Locations/Island/LC_Beach.h"
#include "Classes/Sessions/Scripts/Room.h"

// The tide has brought the stun gun in, and the Admiral waits for Radoz to find it.
class CH34_Beach : public LC_Beach {
    static constexpr Flag admiralPlaced{"INIT_BEACH"}, searchClosed{"HO_BEACH_DISABLE"};

    void onLCLogicOpened() override {
        if ((after("DLG_CH34_D11_A2@END") || after("DLG_CH34_D11_B2@END")) && once(admiralPlaced)) {
            placeHere("CHAR_ADMIRAL");
            openErrand("HO_BEACH", "cr_ho_beach");
        } else if (after("HO_BEACH@TPL_3@COMPLETE") && once(searchClosed)) {
            closeErrand("HO_BEACH", "cr_ho_beach");
        }
        loop("CHAR_ADMIRAL", {{before("STUN_GUN@TAKEN"), "idle_2"}, {before("DLG_CH34_D12@END"), "idle_3"}});
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("STUN_GUN@TAKEN", "DLG_CH34_D12@END")) runStoryDialog("DLG_CH34_D12");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ADMIRAL") return;
        chat({{before("HO_BEACH@TPL_3@COMPLETE"), "DLG_CH34_IDLE_ADMIRAL_04"}, {after("DLG_CH34_D12@END"), "DLG_CH34_IDLE_ADMIRAL_05"}});
    }

    void onIBItemAdded(Name item) override {
        LC_Beach::onIBItemAdded(item);
        if (item != "STUN_GUN") return;
        closeErrand("HO_BEACH", "cr_ho_beach");
        play("CHAR_ADMIRAL", "action_2").thenLoop("idle_3");
        continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH34_D12@END")) removeCharFromCurrentScene("CHAR_ADMIRAL");
    }
};

const SceneLogic<CH34_Beach> ch34Beach{"BEACH", {"CH34"}};
