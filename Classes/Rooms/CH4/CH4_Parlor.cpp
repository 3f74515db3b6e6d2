// The multimeter lies among the records.

#include "Classes/Locations/House/LC_Parlor.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "Classes/Settings/RateUsManager.h"

class CH4_Parlor : public LC_Parlor {
    void onLCLogicOpened() override {
        if (before("DLG_CH4_D9@END")) return;
        // The search opens after DLG_CH4_D9 and closes on the first entry after it is complete. No
        // flag guards either call, so one of them runs on every entry from then on.
        before("PARLOR_HO@TPL_2@COMPLETE") ? openErrand("PARLOR_HO", "cr_vinyl_shelf_ho") : closeErrand("PARLOR_HO", "cr_vinyl_shelf_ho");
    }

    void onIBItemAdded(Name item) override {
        LC_Parlor::onIBItemAdded(item);
        if (item == "MULTIMETER") RateUsManager::getInstance().openRateUs();
    }
};

const SceneLogic<CH4_Parlor> ch4Parlor{"PARLOR", {"CH4"}};
