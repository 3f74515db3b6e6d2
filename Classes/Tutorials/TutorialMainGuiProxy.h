#pragma once

#include <string>

class BlurNode;
class MainSessionGui;

// The running tutorial's view of the HUD and the phone. There is one only while a tutorial runs.
// Orientations, view states and the phone's buttons are given by their numbers.
class TutorialMainGuiProxy {
public:
    // Null when the HUD goes.
    void setMainGui(MainSessionGui* gui) { mainGui_ = gui; }

    void onDeviceOrientationChanged(int orientation) {}
    void onMainGuiViewSwitchingStart(int from, int to) {}
    void onMainGuiViewSwitchingEnded(int from, int to) {}
    void onAnimateSceneAppearanceEnded() {}
    void onSceneCurtainFadeInStart(const std::string& id) {}
    void onSceneCurtainFadeOutFinish(const std::string& id) {}
    void onBBTStarted(const std::string& id) {}
    void onBBTFinished(const std::string& id) {}
    void onBlurStarted(BlurNode* blur) {}
    void onBlurFinished(BlurNode* blur) {}
    void onUnblurStarted(BlurNode* blur) {}
    void onUnblurFinished(BlurNode* blur) {}

    void onHintButtonPressed() {}
    void onStartDraggItem() {}
    void onFinishDraggItem(const std::string& itemID) {}
    void onItemReceivedWndOpening() {}
    void onItemReceivedWndClosed() {}
    void onInfoBadgeShowAnimStart() {}
    void onInfoBadgeHideAnimFinish() {}
    void onQuitGameWindowStartOpening() {}
    void onQuitGameWindowClosed() {}
    void onSpecialOfferWindowStartOpening() {}
    void onSpecialOfferWindowClosed() {}

    // --- The phone
    void onPhoneGuiStartOpen() {}
    void onPhoneGuiFinishOpen() {}
    void onPhoneGuiStartClose() {}
    void onPhoneGuiFinishClose() {}
    void onPhoneBtnPressed(int button) {}
    void onPhoneSectionClick(const std::string& section) {}
    void onJournalOpenBigPhoto() {}
    void onJournalScreenStartScroll() {}
    void onCameraAllPhotoCaptured() {}
    void onBtnCameraClickedSuccessful() {}
    void onMapStartOpeningAnimation() {}
    void onMapFinishOpeningAnimation() {}
    void onMapViewSwitchingStart() {}
    void onMapViewSwitchingFinish() {}
    void onCustomMapScrollEnded() {}
    void onAbonentPanelPressed(const std::string& contact) {}
    void onConversationScreenBackBtnPressed() {}
    void onConversationScreenTextFieldPressed() {}

private:
    MainSessionGui* mainGui_ = nullptr;
};
