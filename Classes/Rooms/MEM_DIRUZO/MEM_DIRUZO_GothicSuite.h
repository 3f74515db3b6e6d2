#pragma once

#include "Classes/Hints/HintComponentsExecutor.h"
#include "Classes/Locations/House/LC_GothicRoom.h"
#include "Classes/Rooms/MEM_DIRUZO/DiruzoDeeds.h"
#include "Classes/Rooms/MemoryScene.h"

// Diruzo's own room, to which she comes in every act for what she needs next.
class MEM_DIRUZO_GothicSuite : public MemoryScene<LC_GothicRoom> {
    static constexpr ActFlag phoneUnplugged{"CU_PHONE_CHARGE_COMPLETED"}, upperOpen{"CU_BOX_UP_OPEN_COMPLETED"}, lowerOpen{"CU_BOX_DOWN_OPEN_COMPLETED"},
        flashlightTaken{"FLSHLGT_TAKEN"}, glovesTaken{"GLVS_TAKEN"}, glovesFetched{"CU_NIGHTSTAND_ACT5_COMPLETED"};
    static constexpr ActFlag bagOpen{"CU_HANDBAG_OPENED_COMPLETED"}, zipOpen{"CU_HANDBAG_ZIP_OPEN_COMPLETED"}, bagOpenAgain{"CU_HANDBAG_ACT5_OPENED"},
        blackKeyTaken{"BUSB_TAKEN"}, blackKeyFetched{"CU_DIRUZO_ACT5_HANDBAG_COMPLETED"};
    static constexpr ActFlag caseOpened{"CU_CASE_1_COMPLETED"};

    void setUpScene() override;
    void sideScenesDependences();
    void updateSceneStaticState();
    bool isStoryPointDelayed(Name point) override;

    void updateSceneDynamicState() override;
    void firstActLogicUpdate();
    void secondActLogicUpdate();
    void thirdActLogicUpdate();
    void fourthActLogicUpdate();
    void fifthActLogicUpdate();
    void showOpenOrClosed(Name thing, bool isOpen);
    void showDrawers();
    void knock();
    void passTimeInSilence(Name card);
    void leaveForDocks();

    void onDialogCompleted(Name dialog) override;
    void onBlackBarFinish(Name text) override;
    void onTransitionEffectHideBegin(Name effect) override;
    void onCSFinishShowLastPage(Name cutscene) override;

    // --- The nightstand, the handbag and the case (MEM_DIRUZO_GothicSuite.Closeups.cpp)
    void onCloseupBeforeOpened(Name closeup) override;
    void onCloseupCatcherClickUp(Name closeup, Name catcher) override;
    void onCloseupClosed(Name closeup) override;
    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override;
    void generateHintComponents(Name hint, HintComponents& components) override;
    static std::string getHintedNodeID(Name hint);

    void switchPhoneCUState();
    void tapNightstand(Name catcher);
    void moveDrawer(Name drawer, const Flag& isOpen, bool opens);
    void emptyDrawer(Name drawer, Name item, const Flag& taken, const Flag& fetched);

    void switchHandbagCUState();
    void tapHandbag(Name catcher);
    void moveBag(Name track, const Flag& done);

    void switchCaseCUState();
    void tapCase(Name catcher);

    bool hasKnocked_ = false;
};
