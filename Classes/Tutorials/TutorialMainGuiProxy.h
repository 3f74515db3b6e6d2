/*
 * Links one tutorial listener with the HUD in both directions. The upper methods are commands and
 * questions for the HUD, the on... methods are events that go straight to the listener. The HUD's
 * pointer arrives in two steps: attach() introduces this proxy to the HUD, and setMainGui() then
 * fills the pointer that the commands use. Until that has happened, commands have no effect and
 * events still get through, since they don't need the pointer.
 */
#pragma once

#include "Classes/Gui/MainGuiTypes.h"
#include "Classes/Tutorials/TutorialMainGuiPorxyListener.h"
#include "engine/core/Geometry.h"

class BValue;
class MainSessionGui;
namespace engine {
class Node;
}

// The running tutorial's view of the HUD and the phone. Without a HUD its controls do nothing.
class TutorialMainGuiProxy {
public:
    // The listener is kept as a pointer and called without a check, so it must live longer than
    // the proxy.
    explicit TutorialMainGuiProxy(TutorialMainGuiPorxyListener& listener) : listener_(&listener) {}
    // Frees the elements of the former one; null for none.
    void attach(MainSessionGui* gui);
    // The HUD's answer; null when it goes.
    void setMainGui(MainSessionGui* gui) { mainGui_ = gui; }

    // Unlocked, each is as the view state has it. So it is, too, after the HUD's next switch.
    void setAllGuiElementsLocked(bool locked);
    // Changes one element on top of what the view state gave it. To leave a single button usable,
    // lock all with setAllGuiElementsLocked(true) first and then free that one; the other way
    // round the general lock would cover it again.
    void setGuiElelmentLocked(eMainGuiElementID id, bool locked);
    // Apart from locking: showing an element here doesn't unlock it, and attach() takes back locks
    // without calling this.
    void setGuiElementVisible(eMainGuiElementID id, bool visible);
    // A default Vec2 without a HUD.
    engine::Vec2 getGuiElementWorldPos(eMainGuiElementID id) const;
    void setIBItemDragTutorialModeEnabled(bool enabled);
    // False without a HUD, as with isBBTRunning().
    bool isCSRunning() const;
    bool isBBTRunning() const;
    // 0 without a HUD.
    int getMainGuiLocalZOrder() const;
    // Locks go by name, so pass delInfoBadgeLock() the same one. They are apart from the lock that
    // setGuiElelmentLocked() sets, and attach() doesn't remove them by name: a tutorial must do so
    // while its HUD is still attached.
    void addInfoBadgeLock(const std::string& name);
    void delInfoBadgeLock(const std::string& name);

    // --- The phone
    void sendEventToPhoneGui(const std::string& name, const BValue& value);
    // 1 without a HUD, so that multiplying by it changes nothing; getCommonMapScale() does the
    // same.
    float getPhoneFrameScale() const;
    engine::Vec2 getBtnCameraWorldPos() const;
    // Null without a HUD, so check the result before use. It is a plain pointer that keeps nothing
    // alive; ask again rather than store it.
    engine::Node* getMapLocationNode(const std::string& locationID) const;
    float getCommonMapScale() const;
    void scrollMapByOffset(const engine::Vec2& offset, float seconds);
    void switchMapState(int state, bool animated);
    void customSwitchMapState(int state, float seconds);
    // A lock set here isn't lifted by attach(), which frees the HUD's elements alone; whoever sets
    // it has to take it back.
    void setMapSwitchingLock(bool locked);
    void setFastMapOpening(bool fast);
    void lockChatsScrollInteraction(bool locked);
    void scrollChatsScrollToTop(float seconds);

    // ===== What it passes on

    void onDeviceOrientationChanged(eDeviceOrientation orientation) { listener_->onDeviceOrientationChanged(orientation); }
    void onMainGuiViewSwitchingStart(eMainGuiViewState from, eMainGuiViewState to) { listener_->onMainGuiViewSwitchingStart(from, to); }
    // The new state comes first here, while the start names the old one first: from A to B gives
    // start(A, B), then ended(B, A).
    void onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState previous) { listener_->onMainGuiViewSwitchingEnded(current, previous); }
    void onAnimateSceneAppearanceEnded() { listener_->onAnimateSceneAppearanceEnded(); }
    void onSceneCurtainFadeInStart(const std::string& id) { listener_->onSceneCurtainFadeInStart(id); }
    void onSceneCurtainFadeOutFinish(const std::string& id) { listener_->onSceneCurtainFadeOutFinish(id); }
    void onBBTStarted(const std::string& id) { listener_->onBBTStarted(id); }
    void onBBTFinished(const std::string& id) { listener_->onBBTFinished(id); }
    // The blur node is passed through untouched; the proxy neither keeps nor owns it.
    void onBlurStarted(BlurNode* blur) { listener_->onBlurStarted(blur); }
    void onBlurFinished(BlurNode* blur) { listener_->onBlurFinished(blur); }
    void onUnblurStarted(BlurNode* blur) { listener_->onUnblurStarted(blur); }
    void onUnblurFinished(BlurNode* blur) { listener_->onUnblurFinished(blur); }

    void onHintButtonPressed() { listener_->onHintButtonPressed(); }
    // Spelled differently from the listener's onStartDragItem(), so the two names can't be
    // searched for as one.
    void onStartDraggItem() { listener_->onStartDragItem(); }
    // The id ends here: the listener learns that a drag is over, but not of which item.
    void onFinishDraggItem(const std::string& itemID) { listener_->onFinishDragItem(); }
    void onItemReceivedWndOpening() { listener_->onItemReceivedWndOpening(); }
    void onItemReceivedWndClosed() { listener_->onItemReceivedWndClosed(); }
    void onInfoBadgeShowAnimStart() { listener_->onInfoBadgeShowAnimStart(); }
    void onInfoBadgeHideAnimFinish() { listener_->onInfoBadgeHideAnimFinish(); }
    void onQuitGameWindowStartOpening() { listener_->onQuitGameWindowStartOpening(); }
    void onQuitGameWindowClosed() { listener_->onQuitGameWindowClosed(); }
    void onSpecialOfferWindowStartOpening() { listener_->onSpecialOfferWindowStartOpening(); }
    void onSpecialOfferWindowClosed() { listener_->onSpecialOfferWindowClosed(); }

    // --- The phone
    void onPhoneGuiStartOpen() { listener_->onPhoneGuiStartOpen(); }
    void onPhoneGuiFinishOpen() { listener_->onPhoneGuiFinishOpen(); }
    void onPhoneGuiStartClose() { listener_->onPhoneGuiStartClose(); }
    void onPhoneGuiFinishClose() { listener_->onPhoneGuiFinishClose(); }
    void onPhoneBtnPressed(ePhoneGuiButtonID button) { listener_->onPhoneBtnPressed(button); }
    void onPhoneSectionClick(const std::string& section) { listener_->onPhoneSectionClick(section); }
    void onJournalOpenBigPhoto() { listener_->onJournalOpenBigPhoto(); }
    void onJournalScreenStartScroll() { listener_->onJournalScreenStartScroll(); }
    void onCameraAllPhotoCaptured() { listener_->onCameraAllPhotoCaptured(); }
    void onBtnCameraClickedSuccessful() { listener_->onBtnCameraClickedSuccessful(); }
    void onMapStartOpeningAnimation() { listener_->onMapStartOpeningAnimation(); }
    void onMapFinishOpeningAnimation() { listener_->onMapFinishOpeningAnimation(); }
    void onMapViewSwitchingStart() { listener_->onMapViewSwitchingStart(); }
    void onMapViewSwitchingFinish() { listener_->onMapViewSwitchingFinish(); }
    void onCustomMapScrollEnded() { listener_->onCustomMapScrollEnded(); }
    void onAbonentPanelPressed(const std::string& contact) { listener_->onAbonentPanelPressed(contact); }
    void onConversationScreenBackBtnPressed() { listener_->onConversationScreenBackBtnPressed(); }
    void onConversationScreenTextFieldPressed() { listener_->onConversationScreenTextFieldPressed(); }

private:
    TutorialMainGuiPorxyListener* listener_;
    // Null before setMainGui() is called and again from the moment attach() lets the former HUD
    // go.
    MainSessionGui* mainGui_ = nullptr;
};
