#pragma once

#include "Classes/Gui/BaseGuiLayer.h"
#include "Classes/Phone/PhoneGuiListener.h"

// The player's phone: map, messages, journal and camera.
class PhoneGui : public BaseGuiLayer {
public:
    using BaseGuiLayer::BaseGuiLayer;

    void addPhoneGuiListener(PhoneGuiListener* listener) { phoneListeners_.add(listener); }
    void delPhoneGuiListener(PhoneGuiListener* listener) { phoneListeners_.remove(listener); }

    void openScreenWithParamsExternal(ePhoneGuiScreenType screen, const BValue& params);
    void showPhoneGui();
    void hidePhoneGui();
    void closePhone() { hidePhoneGui(); }
    bool isPhoneOpen() const;
    ePhoneGuiScreenType getCurrentScreenType() const;
    bool isExistUnreadNotifications() const;

    void sendEventToCurrentScreen(const std::string& event, const BValue& value);
    void lockPhoneGuiLayer();
    void unlockPhoneGuiLayer();
    float getPhoneFrameScale() const;

    // --- Each of these only while its screen is the current one
    engine::Node* getMapLocationNode(const std::string& locationID) const;
    void scrollMapByOffset(const engine::Vec2& offset, float seconds);
    float getCommonMapScale() const;
    void switchMapState(int state, bool animated);
    void customSwitchMapState(int state, float seconds);
    void setMapSwitchingLock(bool locked);
    void setFastMapOpening(bool fast);

    void lockChatsScrollInteraction(bool locked);
    void scrollChatsScrollToTop(float seconds);

    engine::Vec2 getBtnCameraWorldPos() const;

private:
    engine::ListenerList<PhoneGuiListener> phoneListeners_;
};
