#include "Classes/Phone/PhoneBtn.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Gui/SessionWidgetsActionsController.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/ui/Button.h"

namespace {
const std::string phoneUnlockPoint = "PHONE_BTN_UNLOCK";
}

PhoneBtn::PhoneBtn() : AudioProvider(AudioManager::getInstance()) { StoryLine::getInstance().addStoryLineListener(this); }

PhoneBtn::~PhoneBtn() = default;

void PhoneBtn::onNodeSetup() {
    setEnabled(true);
    setTouchEnabled(true);
    setVisible(true);
    setTouchCallback([this](Widget&, engine::TouchPhase phase) { onTouchEvent(phase); });

    enabledLook_ = dynamic_cast<engine::Button*>(getChildByName("enabled"));
    disabledLook_ = dynamic_cast<engine::Button*>(getChildByName("disabled"));
    for (Widget* look : {enabledLook_, disabledLook_}) {
        if (!look) continue;
        look->setTouchEnabled(false);
        look->setVisible(look == enabledLook_);
    }
    if (disabledLook_) disabledLook_->setEnabled(false);
    normalScale_ = getScale();
    if (!StoryLine::getInstance().isPointReached(phoneUnlockPoint) && !MemoriesManager::getInstance().isCurrentlyInMemories()) lock();
}

void PhoneBtn::onStoryPointReached(const std::string& point) {
    if (point == phoneUnlockPoint) unlock();
}

void PhoneBtn::setLocked(bool locked) {
    locked_ = locked;
    if (!enabledLook_ || !disabledLook_) return;
    enabledLook_->setVisible(!locked);
    disabledLook_->setVisible(locked);
}

bool PhoneBtn::hasUnfinishedStory() const { return controller_ && controller_->checkNotFinishedStoryActions(); }

void PhoneBtn::onTouchEvent(engine::TouchPhase phase) {
    const bool lifted = phase == engine::TouchPhase::Ended;
    if (hasUnfinishedStory()) {
        if (lifted) controller_->processNotFinishedStoryActions();
        return;
    }
    if (locked_) return;
    if (phase == engine::TouchPhase::Began) playSpecSound(SSG_GUI, "GUI_TAP");
    if (IMainSessionGui* hud = GuiManager::getInstance().getMainGui(); hud && lifted) hud->onPhoneButtonPressed();
}

void PhoneBtn::onPressStateChangedToPressed() {
    if (!locked_ && !hasUnfinishedStory()) showPress(0.9f, 200);
}

void PhoneBtn::showPress(float scale, uint8_t opacity) {
    constexpr float seconds = 0.02f;
    if (!normalScale_) return;
    runAction(engine::scaleTo(seconds, *normalScale_ * scale));
    for (const auto& child : getChildren())
        if (child->getOpacity() > 0) child->runAction(engine::fadeTo(seconds, opacity)); // else it waits for its track
}

void PhoneBtn::playPhoneButtonAnim(eActionType type) {
    if (!isVisible() || getActionByTag(type)) return;
    const char* track = type == ANIM_FLARE ? "flare" : type == ANIM_NOTIFICATION ? "play_notify_anim" : "photo_flew_in";
    if (engine::Action* action = BGameManager::getInstance()->getBGDManager()->playActionTrack(this, track)) action->setTag(type);
}

void PhoneBtn::stopAllPhoneButtonAnims() {
    if (!enabledLook_) return;
    for (const int tag : {ANIM_FLARE, ANIM_NOTIFICATION, ANIM_PHOTO_ARRIVAL}) stopAllActionsByTag(tag);
    for (const char* track : {"stop_notify_anim", "stop_flare"}) BGameManager::getInstance()->getBGDManager()->playActionTrack(this, track);
}
