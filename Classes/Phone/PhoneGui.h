#pragma once

#include "Classes/Gui/BaseGuiLayer.h"
#include "Classes/Gui/Keyboard/KeyboardHandler.h"
#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Phone/Camera/PhotosAnimatorListener.h"
#include "Classes/Phone/IPhoneGui.h"

#include <array>
#include <map>
#include <set>

class IPhoneScreen;
class PhotosAnimator;

// The player's phone. It slides up over the scene and shows one of its screens: map, messages, journal or camera.
class PhoneGui : public BaseGuiLayer, public IPhoneGui, private PhotosAnimatorListener, private MSGTouchesLockProvider, private KeyboardHandler {
public:
    explicit PhoneGui(const std::string& id);

    void addPhoneGuiListener(PhoneGuiListener* listener) { phoneListeners_.add(listener); }
    void delPhoneGuiListener(PhoneGuiListener* listener) { phoneListeners_.remove(listener); }

    // Forgets first what the screens have asked of the buttons.
    void openScreenWithParamsExternal(ePhoneGuiScreenType screen, const BValue& params);
    void showPhoneGui();
    // The camera only goes when its photos are taken.
    void hidePhoneGui();
    void onSceneStartClosing();
    bool isExistUnreadNotifications() const { return unread_; }

    void lockPhoneGuiLayer() { createTouchLockOverlay(); }
    void unlockPhoneGuiLayer() { clearTouchLockOverlay(); }
    float getPhoneFrameScale() const { return frame_ ? frame_->getScale() : 1; }

    // --- Each of these only while its screen is the current one
    engine::Node* getMapLocationNode(const std::string& locationID) const;
    void scrollMapByOffset(const engine::Vec2& offset, float seconds);
    float getCommonMapScale() const;
    void switchMapState(int state, bool immediately);
    void customSwitchMapState(int state, float seconds);
    void setMapSwitchingLock(bool locked);
    void setFastMapOpening(bool fast);
    void lockChatsScrollInteraction(bool locked);
    void scrollChatsScrollToTop(float seconds);
    engine::Vec2 getBtnCameraWorldPos() const;

    // --- IPhoneGui
    void setButtonVisible(ePhoneGuiButtonID button, bool visible, ePhoneGuiScreenType requester) override;
    void setButtonLocked(ePhoneGuiButtonID button, bool locked, ePhoneGuiScreenType requester) override;
    void setButtonVisibleAndLockedWithTrack(ePhoneGuiButtonID button, const std::string& track, bool locked, bool visible,
                                            ePhoneGuiScreenType requester) override;
    void setButtonNotifyIconVisible(ePhoneGuiButtonID button, bool visible) override;
    bool isButtonLocked(ePhoneGuiButtonID button) const override { return !requests_[button].locking.empty(); }
    void closePhone() override { hidePhoneGui(); }
    bool isPhoneOpen() const override { return state_ == State::Open || state_ == State::Opening; }
    void openScreenWithParams(ePhoneGuiScreenType screen, const BValue& params) override;
    ePhoneGuiScreenType getCurrentScreenType() const override { return current_; }
    void sendEventToCurrentScreen(const std::string& event, const BValue& value) override;
    void onScreenGenerateNotification() override;
    void onScreenFinishAllNotifications() override;
    void createPhotosAnimator(const std::vector<engine::RefPtr<engine::Sprite>>& photos, const std::string& templateID) override;
    void onCameraAllPhotoCaptured() override;

private:
    enum class State { Open, Opening, Closed, Closing };
    using Requesters = std::set<ePhoneGuiScreenType>;
    struct ButtonRequests {
        Requesters locking, hiding;
    };

    void onNodeConstructed(engine::Node* node) override;
    void onSetupCompleted() override;

    // One that does nothing stands in for a screen that the view lacks.
    IPhoneScreen& getScreen(ePhoneGuiScreenType type) const;
    IPhoneScreen& currentScreen() const { return getScreen(current_); }
    bool hasUnreadScreen() const;

    void setContentVisible(bool visible);
    void fadeSubstrate(bool in, float seconds);
    void runShowAnimation();
    void runHideAnimation(std::function<void()> then);
    void onOpened();
    void showCurrentScreen();
    void onClosed();
    void finishCameraTemplate(const std::string& templateID);

    void onPhotoAppearStart(size_t index) override;
    void onAllPhotosStartFly() override;
    void onPhotoFinishFly() override { tell(&PhoneGuiListener::onCameraPhotoFinishFly); }
    void onAllPhotosFinishFly(const std::string& templateID) override;

    // --- The buttons
    static std::string getButtonName(ePhoneGuiButtonID button);
    engine::Widget* getButton(ePhoneGuiButtonID button) const { return getRegisteredWidgetByName(getButtonName(button)); }
    void resetButtonsFor(ePhoneGuiScreenType screen);
    // That of the current screen isn't.
    void setButtonEnabled(ePhoneGuiButtonID button, bool enabled);
    void showPress(engine::Widget* widget, bool pressed);
    void onWidgetClickDown(engine::Widget* widget) override { showPress(widget, true); }
    void onWidgetClickMoved(engine::Widget* widget) override;
    void onWidgetClickCanceled(engine::Widget* widget) override { showPress(widget, false); }
    void onWidgetClickUp(engine::Widget* widget) override;
    void onScreenButtonClicked(ePhoneGuiButtonID button, ePhoneGuiScreenType screen);
    void onExitClicked();

    int getKeyboardHandlerPriority() const override { return KP_PHONE; }
    bool handleBackButtonReleaseEvent() override;

    State state_ = State::Closed;
    ePhoneGuiScreenType current_ = PGST_MAP;
    std::map<ePhoneGuiScreenType, IPhoneScreen*> screens_;
    std::array<ButtonRequests, PGB_EXIT + 1> requests_;
    engine::Node *frame_ = nullptr, *substrate_ = nullptr;
    PhotosAnimator* photosAnimator_ = nullptr;
    bool unread_ = false;
    bool reopens_ = false; // asked for while it was still closing
};
