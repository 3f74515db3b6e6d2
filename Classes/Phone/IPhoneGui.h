#pragma once

#include "Classes/Phone/PhoneGuiListener.h"
#include "engine/core/ListenerList.h"
#include "engine/core/RefCounted.h"

#include <vector>

namespace engine {
class Sprite;
}

// The phone as its screens see it.
class IPhoneGui {
public:
    virtual ~IPhoneGui() = default;

    // A button stays hidden or locked as long as any screen asks for it. What PGST_NONE asks for isn't remembered.
    virtual void setButtonVisible(ePhoneGuiButtonID button, bool visible, ePhoneGuiScreenType requester) = 0;
    virtual void setButtonLocked(ePhoneGuiButtonID button, bool locked, ePhoneGuiScreenType requester) = 0;
    // The track itself takes the button away.
    virtual void setButtonVisibleAndLockedWithTrack(ePhoneGuiButtonID button, const std::string& track, bool locked, bool visible,
                                                    ePhoneGuiScreenType requester) = 0;
    virtual void setButtonNotifyIconVisible(ePhoneGuiButtonID button, bool visible) = 0;
    virtual bool isButtonLocked(ePhoneGuiButtonID button) const = 0;

    virtual void closePhone() = 0;
    // From the start of the opening on.
    virtual bool isPhoneOpen() const = 0;
    virtual void openScreenWithParams(ePhoneGuiScreenType screen, const BValue& params) = 0;
    virtual ePhoneGuiScreenType getCurrentScreenType() const = 0;
    virtual void sendEventToCurrentScreen(const std::string& event, const BValue& value) = 0;

    virtual void onScreenGenerateNotification() = 0;
    virtual void onScreenFinishAllNotifications() = 0;

    // The end of a camera template, in this order.
    virtual void createPhotosAnimator(const std::vector<engine::RefPtr<engine::Sprite>>& photos, const std::string& templateID) = 0;
    virtual void onCameraAllPhotoCaptured() = 0;

    // For what only the phone's listeners care about: tell(&PhoneGuiListener::onJournalPhotoOpenBig).
    template <class Event, class... Arguments> void tell(Event event, const Arguments&... arguments) {
        phoneListeners_.each([&](PhoneGuiListener& listener) { (listener.*event)(arguments...); });
    }

protected:
    engine::ListenerList<PhoneGuiListener> phoneListeners_;
};
