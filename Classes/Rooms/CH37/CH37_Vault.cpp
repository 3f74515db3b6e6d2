// The plans of the air ducts lie among the family's treasures.

#include "Classes/Locations/House/LC_Vault.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH37_Vault : public LC_Vault {
    static constexpr Flag searchOffered{"LOGIC_INITED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH37_D06@END") && once(searchOffered)) openErrand("HO_VAULT", "cr_ho_vault");
        else if (after("HO_VAULT@TPL_3@COMPLETE") && isEnabled("cr_ho_vault")) closeErrand("HO_VAULT", "cr_ho_vault");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("VENT_BLUEPRINTS@TAKEN", "BB_37_05@END")) showStoryBBT("BB_37_05");
    }

    void onIBItemAdded(Name item) override {
        LC_Vault::onIBItemAdded(item);
        if (item == "VENT_BLUEPRINTS") continueStory();
    }
};

const SceneLogic<CH37_Vault> ch37Vault{"VAULT", {"CH37"}};
