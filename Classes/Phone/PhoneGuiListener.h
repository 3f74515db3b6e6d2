#pragma once

#include "Classes/Phone/PhoneTypes.h"

#include <string>

class BValue;
class BlurNode;

// Hears what happens in the phone.
class PhoneGuiListener {
public:
    virtual ~PhoneGuiListener() = default;

    virtual void onPhoneStartOpen() {}
    virtual void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue& params) {}
    virtual void onPhoneStartClose(float seconds) {}
    virtual void onPhoneFinishClose() {}

    // The first comes while nothing is unread.
    virtual void onPhoneReceiveFirstNotification() {}
    virtual void onPhoneReceiveSecondaryNotification() {}
    virtual void onPhoneFinishAllNotifications() {}

    // Before the phone acts on it.
    virtual void onPhoneGuiBtnPressed(ePhoneGuiButtonID button) {}
    virtual void onPhoneSectionClick(const std::string& widgetName) {}

    // --- Journal
    virtual void onJournalScreenStartScroll() {}
    virtual void onJournalPhotoOpenBig() {}

    // --- Camera
    virtual void onCameraTemplateFinish(const std::string& templateID) {}
    virtual void onCameraAllPhotoCaptured() {}
    virtual void onBeforeCameraPhotoFlyPhoneBtn() {} // never told
    virtual void onBtnCameraClickedSuccessful() {}
    virtual void onAllCameraPhotosStartFly() {}
    virtual void onCameraPhotoFinishFly() {}
    virtual void onAllCameraPhotosFinishFly() {}
    virtual void onBlurStarted(BlurNode* node) {}
    virtual void onUnblurStarted(BlurNode* node) {}
    virtual void onBlurFinished(BlurNode* node) {}
    virtual void onUnblurFinished(BlurNode* node) {}

    // --- Map
    virtual void onMapStartOpeningAnimation() {}
    virtual void onMapFinishOpeningAnimation() {}
    virtual void onMapViewSwitchingStart() {}
    virtual void onMapViewSwitchingFinish() {}
    virtual void onCustomMapScrollEnded() {}

    // --- Messages
    virtual void onScriptedSequnceBlockFinish(const std::string& blockID) {} // never told
    virtual void onAbonentPanelPressed(const std::string& contactID) {}
    virtual void onConversationScreenOpened(const std::string& contactID) {}
    virtual void onConversationScreenBackBtnPressed() {}
    virtual void onConversationScreenTextFieldPressed() {}
};
