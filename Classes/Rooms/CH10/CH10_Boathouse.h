#pragma once

#include "Classes/Locations/Island/LC_Boathouse.h"

// Kat and Radoz find out what is missing from the boathouse, mend the diving gear, and look at what the wreck gives up.
class CH10_Boathouse : public LC_Boathouse {
public:
    CH10_Boathouse();
    ~CH10_Boathouse() override;

private:
    static constexpr Flag switchFeeReset{"FIRST_CU_PAY_INITED"}, boardPutAway{"MG_DISABLED"}, waterClosed{"UNDERWATER_DISABLED"},
        waterOpened{"UNDERWATER_ENABLED"}, suitPutAway{"CR_UNDRWTR_DISABLED"}, katIsStill{"CHAR_KAT_ACTION_POINT_FINISHED"};
    static constexpr Flag photoTaken{"CU_BOARD_END"}, fullTankNoticed{"WHOLE_BALLOON_STORY_BBT"}, lightOn{"LIGHT_TURNED_ON"};

    void onLCLogicOpened() override;
    void updateCharIdleStates();
    void updateSceneStaticState();
    void restoreNoneFinishStates();
    void sideSceneDependences();
    void updateSceneDynamicState() override;

    void onQVCharSATouched(Name character, Name state) override;
    void katPoints();
    void onCatcherClickUp(Name catcher) override;
    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override;
    void onCameraTemplateFinish(Name photo) override;
    void onDialogStarts(Name dialog) override;
    void onDialogSpeechMarkTriggered(Name, Name mark) override;
    void onDialogCompleted(Name dialog) override;
    void onBlackBarFinish(Name text) override;
    void onLeaveCurrentScene(Name nextScene) override;

    // --- The close-ups and the items
    void initCUStateFunc();
    void updateCUBoardState();
    void updateCUScubaGearState();
    void updateCULightSwitchState();
    void onCloseupOpened(Name closeup) override;
    void onCloseupClosed(Name closeup) override;
    void onCloseupCatcherClickUp(Name closeup, Name catcher) override;
    void takePhoto();
    void switchLightOn();
    void lookAtScubaGear(Name catcher);
    void onInvItemConsumed(Name item) override;
    void onCloseupInvItemConsumed(Name closeup, Name item) override;
    void onValveConsumed();
    void attachValve();

    // --- The first dive
    static constexpr const char* splash = "BOATHOUSE_UNDERWATER";
    bool isDiving_ = false;

    void diveWhenFree();
    void showMaskAndTeleportToUnder();
    Node* addHiddenMask();
    void teleportToUnder();
};
