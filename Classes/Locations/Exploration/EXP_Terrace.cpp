// The story is over and the exploring begins here. What only the story needed is cleared off the phone.

#include "Classes/Locations/Island/LC_Terrace.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Sessions/Scripts/Room.h"

class EXP_Terrace : public LC_Terrace {
    void onLCLogicOpened() override {
        if (!reportOnce("EXPLORATION_1@START")) return;
        DlcGroupsManager::getInstance().saveAllNotReusableGroupsAsObsolete();
        profile().determineCurrentLoadingScreenType();
        if (AdsManager& ads = AdsManager::getInstance(); !ads.isShowEnergyAdUnlocked()) ads.permanentlyLockAdsForPlayer();
        reportOnce("RUINS_ANIMAL_START");
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Terrace::onAnimateSceneAppearanceEnded();
        DlcGroupsManager::getInstance().pushAllObsoleteGroupsForDeletion();
    }
};

const SceneLogic<EXP_Terrace> terraceExplored{"TERRACE", {"EXPLORATION"}};
