#pragma once

#include "Classes/Phone/IPhoneGui.h"
#include "corvel/value/BValue.h"

namespace engine {
class Node;
}

// One of the phone's screens, which are nodes of its view.
class IPhoneScreen {
public:
    virtual ~IPhoneScreen() = default;

    virtual void setPhoneGui(IPhoneGui* phone) { phone_ = phone; }
    // It becomes the current one, or another does.
    virtual void openScreenWithParams(const BValue& params) {}
    virtual void closeScreen() {}
    virtual BValue getScreenParams() const { return {}; }
    virtual void setScreenVisible(bool visible) = 0;

    // All screens hear of these, but the current one alone that the phone has opened.
    virtual void onPhoneGuiStartOpen() {}
    virtual void onPhoneGuiOpened() {}
    virtual void onPhoneGuiClose() {}
    virtual void onSceneStartClosing() {}

    virtual void onCustomEvent(const std::string& event, const BValue& value) {}
    virtual bool isExistUnreadNotifications() const { return false; }
    virtual void notifyPhoneGuiBtnPressed(ePhoneGuiButtonID button) {}

    // --- For tutorials
    virtual engine::Vec2 getBtnCameraWorldPos() { return {}; }
    virtual engine::Node* getMapLocationNode(const std::string& locationID) { return nullptr; }
    virtual void scrollMapByOffset(const engine::Vec2& offset, float seconds) {}
    virtual float getCommonMapScale() const { return 1; }
    virtual void switchMapState(int state, bool immediately) {}
    virtual void customSwitchMapState(int state, float seconds) {}
    virtual void setMapSwitchingLock(bool locked) {}
    virtual void setFastMapOpening(bool fast) {}
    virtual void lockChatsScrollInteraction(bool locked) {}
    virtual void scrollChatsScrollToTop(float seconds) {}

protected:
    template <class Event, class... Arguments> void tellPhoneListeners(Event event, const Arguments&... arguments) {
        if (phone_) phone_->tell(event, arguments...);
    }

    IPhoneGui* phone_ = nullptr;
};
