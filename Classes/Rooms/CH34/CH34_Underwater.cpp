#include "Classes/Locations/Island/LC_Underwater.h"
#include "Classes/Sessions/Scripts/Room.h"

// What is left of the Admiral's pepper spray lies in the wreck.
class CH34_Underwater : public LC_Underwater {
    static constexpr Flag searchOffered{"LOGIC_INITED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH34_D10@END") && once(searchOffered)) openErrand("HO_UNDERWATER", "cr_underwater_ho");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (before("MELTED_PEPPER_SPRAY@TAKEN")) return;
        if (between("PEPPER_SPRAY@CHOICE", "BB_34_02@END")) return showStoryBBT("BB_34_02");
        if (between("STUN_GUN@CHOICE", "BB_34_03@END")) return showStoryBBT("BB_34_03");
    }

    void onIBItemAdded(Name item) override {
        LC_Underwater::onIBItemAdded(item);
        if (item != "MELTED_PEPPER_SPRAY") return;
        disable("cr_underwater_ho");
        continueStory();
    }
};

const SceneLogic<CH34_Underwater> ch34Underwater{"UNDERWATER", {"CH34"}};
