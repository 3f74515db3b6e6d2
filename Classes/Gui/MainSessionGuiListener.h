#pragma once

#include "Classes/Gui/MainGuiTypes.h"
#include "engine/core/Geometry.h"

#include <string>
#include <vector>

class BValue;
enum ePhoneGuiScreenType : int;

// Hears what happens in the HUD and in all that lies over a scene.
class MainSessionGuiListener {
public:
    virtual ~MainSessionGuiListener() = default;

    // --- The HUD and the session
    virtual void onPauseTurnOn() {}
    virtual void onPauseTurnOff() {}
    virtual void resumeAutoPlay() {}
    virtual void onMainGuiViewSwitchingStart(eMainGuiViewState from, eMainGuiViewState to) {}
    virtual void onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState previous) {}
    virtual void onAnimateSceneAppearanceEnded() {}
    virtual void onSceneStartClosing() {}
    virtual void onFreezeStart() {}
    virtual void onFreezeFinish() {}
    virtual void onDeviceOrientationChanged(bool delayed) {}
    virtual void onGuiBeforeRelease() {}

    // --- Buttons and badges
    virtual void onHintButtonPressed() {}
    virtual void onBtnBackClicked() {}
    virtual void onBtnEnergyClicked() {}
    virtual void onBtnMGSkipClicked() {}
    virtual void onBtnMGSkipConfirmClicked() {}
    virtual void onIsSkipMGQuestionDialogFinishClosing() {} // only after a yes
    virtual void onBtnMGInfoClicked() {}
    virtual void onCurrentlyShownBadgeFinishHide() {}

    // --- The phone
    virtual void onPhoneStartOpen() {}
    virtual void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue& params) {}
    virtual void onPhoneStartClose(float duration) {}
    virtual void onPhoneFinishClose() {}
    virtual void onCameraTemplateNotPayed() {}
    virtual void onCameraTemplateStartRun() {}
    virtual void onAllCameraPhotosStartFly() {}
    virtual void onCameraTemplateFinish(const std::string& templateID) {}
    virtual void onConversationScreenOpened(const std::string& conversationID) {}
    virtual void onScriptedSequenceMessagesBlockFinish(const std::string& blockID) {} // never told

    // --- Close-ups; the lists hold those that are open now
    virtual void onCUOpening(const std::vector<std::string>& closeupIDs) {}
    virtual void onCUClosed(const std::vector<std::string>& closeupIDs) {}
    virtual void onCUClosedFast(const std::string& closeupID) {}

    // --- Items
    virtual void onItemReceivedWndOpening() {}
    virtual void onItemReceivedWndClosed() {}
    virtual void onIBItemAdded(const std::string& itemID) {}
    virtual void onOpenInvItemCloseup(const std::string& itemID, const std::string& closeupID, const engine::Vec2& position) {} // never told
    virtual void onStartDraggItem() {}
    virtual void onDropInvItem(const std::string& itemID, int count, const std::vector<engine::Vec2>& positions) {}
    virtual void onFinishDraggItem(const std::string& itemID) {}
    virtual void onConsumeInvItem(const std::string& itemID, const engine::Vec2& position) {} // never told

    // --- What runs over the scene; an auto action is a cutscene
    virtual void onBlackBarStart(const std::string& textID) {}
    virtual void onBlackBarFinish(const std::string& textID) {}
    virtual void onBlackBarsOver() {} // all have heard of the last one's end, and none has followed
    virtual void onAutoActionStart() {}
    virtual void onAllAutoActionsFinish() {}
    virtual void onDialogHistoryStartToClose() {}
    virtual void onSceneCurtainFadeInFinish(const std::string& curtainID) {}
    virtual void onSceneCurtainFadeOutBegin(const std::string& curtainID) {}
    virtual void onSceneCurtainFadeOutFinish(const std::string& curtainID) {}
    virtual void onTransitionEffectStart(const std::string& effectID) {}
    virtual void onTransitionEffectShowFinish(const std::string& effectID) {}
    virtual void onTransitionEffectHideBegin(const std::string& effectID) {}
    virtual void onTransitionEffectFinish(const std::string& effectID) {}

    // --- Windows
    virtual void onPopupWindowStartOpening(const std::string& windowID) {}
    virtual void onPopupWindowClosed(const std::string& windowID) {}
    virtual void onQuitGameWindowStartOpening() {}
    virtual void onQuitGameWindowStartClosing() {}
    virtual void onExplorationWelcomeWindowStartOpening() {}
    virtual void onPackCollectedWindowStartOpening() {}
    virtual void onPackCollectedWindowClosed() {}
};
