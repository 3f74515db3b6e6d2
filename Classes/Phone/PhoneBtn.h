#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Story/StoryLineListener.h"
#include "engine/ui/Widget.h"

class SessionWidgetsActionsController;

// The button of the HUD that opens the phone. It is locked until the story hands the phone out.
class PhoneBtn : public engine::Widget, private StoryLineListener, private AudioProvider {
public:
    // Each is also the tag of its action.
    enum eActionType : int { ANIM_FLARE = 2, ANIM_NOTIFICATION = 3, ANIM_PHOTO_ARRIVAL = 4 };

    PhoneBtn();
    void onNodeSetup() override;

    void setSessionWidgetsActionsController(SessionWidgetsActionsController* controller) { controller_ = controller; }
    void lock() { setLocked(true); }
    void unlock() { setLocked(false); }
    bool isLocked() const { return locked_; }

    // One that is playing isn't started anew.
    void playPhoneButtonAnim(eActionType type);
    void stopAllPhoneButtonAnims();

protected:
    ~PhoneBtn() override;

private:
    void onStoryPointReached(const std::string& point) override;
    void onPressStateChangedToPressed() override;
    void onPressStateChangedToNormal() override { showPress(1, 255); }

    void setLocked(bool locked);
    bool hasUnfinishedStory() const;
    void onTouchEvent(engine::TouchPhase phase);
    void showPress(float scale, uint8_t opacity);

    SessionWidgetsActionsController* controller_ = nullptr;
    engine::Widget *enabledLook_ = nullptr, *disabledLook_ = nullptr;
    std::optional<float> normalScale_; // known once it is set up
    bool locked_ = false;
};
