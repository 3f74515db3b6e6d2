/*
 * Receives what TutorialMainGuiProxy forwards from the HUD and the phone: view switches, curtains,
 * blurs, dragging, windows, and the phone's screens and map. The methods do nothing by default, so
 * a tutorial overrides just the steps it waits for. Many come in pairs, one for the start and one
 * for the end of the same process.
 */
#pragma once

#include <string>

class BlurNode;
// Declared with their underlying type, the enums can be passed by value here without their
// enumerators; the full definitions must name int as well.
enum eDeviceOrientation : int;
enum eMainGuiViewState : int;
enum ePhoneGuiButtonID : int;

// What a tutorial hears of the HUD and the phone.
class TutorialMainGuiPorxyListener {
public:
    virtual ~TutorialMainGuiPorxyListener() = default;

    virtual void onDeviceOrientationChanged(eDeviceOrientation orientation) {}
    virtual void onMainGuiViewSwitchingStart(eMainGuiViewState from, eMainGuiViewState to) {}
    // The order is turned round against the start: a switch from A to B arrives as start(A, B) and
    // then ended(B, A).
    virtual void onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState previous) {}
    virtual void onAnimateSceneAppearanceEnded() {}
    virtual void onSceneCurtainFadeInStart(const std::string& id) {}
    virtual void onSceneCurtainFadeOutFinish(const std::string& id) {}
    virtual void onBBTStarted(const std::string& id) {}
    virtual void onBBTFinished(const std::string& id) {}
    // The node is just lent for the call as far as this interface goes; its type is left
    // incomplete here.
    virtual void onBlurStarted(BlurNode* blur) {}
    virtual void onBlurFinished(BlurNode* blur) {}
    virtual void onUnblurStarted(BlurNode* blur) {}
    virtual void onUnblurFinished(BlurNode* blur) {}

    virtual void onHintButtonPressed() {}
    virtual void onStartDragItem() {}
    // Doesn't tell which item it was, although the proxy's own method is given the id.
    virtual void onFinishDragItem() {}
    virtual void onItemReceivedWndOpening() {}
    virtual void onItemReceivedWndClosed() {}
    virtual void onInfoBadgeShowAnimStart() {}
    virtual void onInfoBadgeHideAnimFinish() {}
    virtual void onQuitGameWindowStartOpening() {}
    virtual void onQuitGameWindowClosed() {}
    virtual void onSpecialOfferWindowStartOpening() {}
    virtual void onSpecialOfferWindowClosed() {}

    // --- The phone
    virtual void onPhoneGuiStartOpen() {}
    virtual void onPhoneGuiFinishOpen() {}
    virtual void onPhoneGuiStartClose() {}
    virtual void onPhoneGuiFinishClose() {}
    virtual void onPhoneBtnPressed(ePhoneGuiButtonID button) {}
    virtual void onPhoneSectionClick(const std::string& section) {}
    virtual void onJournalOpenBigPhoto() {}
    virtual void onJournalScreenStartScroll() {}
    virtual void onCameraAllPhotoCaptured() {}
    virtual void onBtnCameraClickedSuccessful() {}
    virtual void onMapStartOpeningAnimation() {}
    virtual void onMapFinishOpeningAnimation() {}
    virtual void onMapViewSwitchingStart() {}
    virtual void onMapViewSwitchingFinish() {}
    virtual void onCustomMapScrollEnded() {}
    virtual void onAbonentPanelPressed(const std::string& contact) {}
    virtual void onConversationScreenBackBtnPressed() {}
    virtual void onConversationScreenTextFieldPressed() {}
};
