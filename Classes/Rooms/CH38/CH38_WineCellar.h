#pragma once

#include "Classes/Locations/House/LC_WineCellar.h"
#include "Classes/Rooms/Keypad.h"

// Radoz mends the panel that Diruzo has cut, and lets the others out of the Haven. Later they hear here that it is over.
class CH38_WineCellar : public LC_WineCellar {
    // The gaps are the steps between them, which count as done from their start.
    enum class ePanelState { Shut = 0, Open = 2, WireOut = 4, Rewired = 6, PowerDue = 7, Powered = 9, Keypad = 11, Accepted = 12 };

    static constexpr Saved<ePanelState> panelState{"PANEL_STATE"};
    static constexpr Flag panelOpen{"PANEL_OPEN"}, wireRemoved{"WIRE_REMOVED"}, removingWire{"CU_REMOVE_WIRE"}, wireReplaced{"WIRE_REPLACED"},
        panelPowered{"PANEL_ENABLED"}, codePlaced{"PASS_PLACED"}, panelCompleted{"PANEL_COMPLETED"};
    static constexpr Keypad keypad{{"RESTORED_CODE"}, {"RESTORED_ORDER"}};
    static constexpr Flag havenShut{"INIT_A"}, placedForNews{"INIT_C"}, placedAfterTimeskip{"INIT_TIMESKIP"}, kitchenReopened{"KITCHEN_UNLOCK"},
        huntersGone{"CHARS_OUT"};

    void onLCLogicOpened() override;
    void sideScenesDependencies();
    void restoreNoneFinishStates();
    void onAnimateSceneAppearanceEnded() override;
    void updateSceneDynamicState() override;
    void initCharsAfterTimeskip();
    void updateCharsIdleStates();
    void onQVCharSATouched(Name character, Name state) override;
    void onCatcherClickUp(Name catcher) override;
    void onInvItemConsumed(Name item) override;
    void onWrongInvItemDrop(QVCatcherNode* catcher, Name expected, Name item, const Vec2& point) override;
    void onCloseupClosed(Name closeup) override;
    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override;
    void onDialogCompleted(Name dialog) override;
    void onBlackBarFinish(Name text) override;
    void onPhoneFinishClose() override;
    void shutKitchen();
    void reopenKitchen();
    void onTransitionEffectHideBegin(Name effect) override;
    void onTransitionEffectFinish(Name effect) override;
    void onLeaveCurrentScene(Name nextScene) override;

    // --- The panel
    void updatePanelOnScene();
    void updateCUPanel();
    void initCatcher(const Thing& consumer, Name item);
    void runPanelStep(ePanelState result, const Flag& done, Name track, std::function<void()> sequel);
    void pullWire();
    void endPullWire();
    void insert(Name item);
    void powerUp();
    void onCloseupOpened(Name closeup) override;
    void onCloseupCatcherClickDown(Name closeup, Name catcher) override;
    void onCloseupCatcherClickUp(Name closeup, Name catcher) override;
    void onCloseupCatcherClickCanceled(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCloseupInvItemConsumed(Name closeup, Name item) override;
    void onCloseupWrongInvItemDrop(Name closeup, QVCatcherNode* catcher, Name expected, Name item, const Vec2& point) override;

    // --- Its keypad
    void enableNumpad(bool enabled);
    void display(Name code);
    void press(char key);
    void interruptHintSequence();
    void onEnterSuccess();
    void onEnterWrong();
};
