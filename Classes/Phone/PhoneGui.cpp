#include "Classes/Phone/PhoneGui.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Phone/Camera/PhotosAnimator.h"
#include "Classes/Phone/IPhoneScreen.h"
#include "Classes/Phone/PhoneViews.h"
#include "Classes/Resources/TexturesReserver.h"
#include "Classes/Story/StoryLine.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Widget.h"

using namespace engine;
using namespace phone;

namespace {

constexpr float animationTime = 0.6f, hidingTime = animationTime / 2;

struct NoScreen : IPhoneScreen {
    void setScreenVisible(bool) override {}
};

// Where the frame's top edge lies at the bottom of the layer.
Vec2 belowScreen(const Node& frame) { return {frame.getPositionX(), -frame.getContentSize().height * (1 - frame.getAnchorPoint().y)}; }

const GuiLayerClass<PhoneGui> phoneGuiClass{"UI_PHONE"};

} // namespace

PhoneGui::PhoneGui(const std::string& id) : BaseGuiLayer(id) {}

void PhoneGui::onSetupCompleted() {
    frame_ = child(this, "phone_frame");
    substrate_ = child(this, "substrate");
    for (const ePhoneGuiButtonID button : {PGB_MAP, PGB_MESSAGES, PGB_JOURNAL}) setButtonNotifyIconVisible(button, false);
    const std::pair<const char*, ePhoneGuiScreenType> names[] = {
        {"screen_journal", PGST_JOURNAL}, {"screen_camera", PGST_CAMERA}, {"screen_map", PGST_MAP}, {"screen_messages", PGST_MESSAGES}};
    for (const auto& [name, type] : names) {
        auto* screen = child<IPhoneScreen>(frame_, name);
        if (!screen) continue;
        screens_[type] = screen;
        screen->setPhoneGui(this);
    }
    unread_ = hasUnreadScreen();
    registerWidget(child<Widget>(this, "lock_layer"));
    if (auto* underMapButton = child<Widget>(frame_, "buttons_panel|btn_map_disabled"))
        underMapButton->setClickCallback([this](Widget&) { getScreen(PGST_MAP).notifyPhoneGuiBtnPressed(PGB_MAP); });
}

// --- Screens

IPhoneScreen& PhoneGui::getScreen(ePhoneGuiScreenType type) const {
    static NoScreen none;
    const auto found = screens_.find(type);
    return found == screens_.end() ? none : *found->second;
}

void PhoneGui::openScreenWithParamsExternal(ePhoneGuiScreenType screen, const BValue& params) {
    requests_ = {};
    openScreenWithParams(screen, params);
    if (state_ != State::Open) return;
    // No opening will end and show it.
    showCurrentScreen();
}

void PhoneGui::openScreenWithParams(ePhoneGuiScreenType screen, const BValue& params) {
    const bool mapUnlocked = StoryLine::getInstance().isPointReached("MAP_SCREEN_UNLOCK");
    if (screen == PGST_NONE || screen == PGST_MAP) screen = mapUnlocked ? PGST_MAP : PGST_JOURNAL;
    resetButtonsFor(screen);
    setButtonLocked(PGB_MAP, !mapUnlocked, PGST_NONE);
    if (screen == PGST_MAP) report(eMetricType::PHONE_MAP_OPEN);
    if (screen == PGST_JOURNAL) report(eMetricType::PHONE_JOURNAL_OPEN);

    current_ = screen;
    for (const auto& [type, each] : screens_) {
        if (type == screen) {
            each->openScreenWithParams(params);
        } else {
            each->setScreenVisible(false);
            each->closeScreen();
        }
    }
}

void PhoneGui::sendEventToCurrentScreen(const std::string& event, const BValue& value) { currentScreen().onCustomEvent(event, value); }
Node* PhoneGui::getMapLocationNode(const std::string& locationID) const { return currentScreen().getMapLocationNode(locationID); }
void PhoneGui::scrollMapByOffset(const Vec2& offset, float seconds) { currentScreen().scrollMapByOffset(offset, seconds); }
float PhoneGui::getCommonMapScale() const { return currentScreen().getCommonMapScale(); }
void PhoneGui::switchMapState(int state, bool immediately) { currentScreen().switchMapState(state, immediately); }
void PhoneGui::customSwitchMapState(int state, float seconds) { currentScreen().customSwitchMapState(state, seconds); }
void PhoneGui::setMapSwitchingLock(bool locked) { currentScreen().setMapSwitchingLock(locked); }
void PhoneGui::setFastMapOpening(bool fast) { currentScreen().setFastMapOpening(fast); }
void PhoneGui::lockChatsScrollInteraction(bool locked) { currentScreen().lockChatsScrollInteraction(locked); }
void PhoneGui::scrollChatsScrollToTop(float seconds) { currentScreen().scrollChatsScrollToTop(seconds); }
Vec2 PhoneGui::getBtnCameraWorldPos() const { return currentScreen().getBtnCameraWorldPos(); }

void PhoneGui::onSceneStartClosing() {
    for (const auto& [type, screen] : screens_) screen->onSceneStartClosing();
}

bool PhoneGui::hasUnreadScreen() const {
    return std::ranges::any_of(screens_, [](const auto& screen) { return screen.second->isExistUnreadNotifications(); });
}

void PhoneGui::onScreenGenerateNotification() {
    tell(std::exchange(unread_, true) ? &PhoneGuiListener::onPhoneReceiveSecondaryNotification : &PhoneGuiListener::onPhoneReceiveFirstNotification);
}

void PhoneGui::onScreenFinishAllNotifications() {
    unread_ = hasUnreadScreen();
    if (!unread_) tell(&PhoneGuiListener::onPhoneFinishAllNotifications);
}

// --- Coming and going. The display is dark while the phone moves.

void PhoneGui::showPhoneGui() {
    reopens_ = state_ == State::Closing;
    if (state_ != State::Closed || !frame_) return;
    state_ = State::Opening;
    engine::Stage::get().events().cancelTouches(); // one on an exit would take the phone into the next room
    lockMainGui();
    fadeSubstrate(true, animationTime);
    setContentVisible(false);
    setVisible(true);
    show(frame_, "crack_ui", StoryLine::getInstance().isPointReached("CRACK_PHONE"));
    runShowAnimation();
    for (const auto& [type, screen] : screens_) screen->onPhoneGuiStartOpen();
    tell(&PhoneGuiListener::onPhoneStartOpen);
    playSpecSound(SSG_GUI, "PHONE_IN");
    KeyboardManager::getInstance().addHandlerToChain(this);
}

void PhoneGui::runShowAnimation() {
    const Vec2 rest = frame_->getPosition();
    frame_->setVisible(true);
    frame_->setPosition(belowScreen(*frame_));
    frame_->runAction(sequence(eased(Ease::BackOut, moveTo(animationTime, rest)), call([this] { onOpened(); })));
}

void PhoneGui::onOpened() {
    state_ = State::Open;
    unlockMainGui();
    showCurrentScreen();
}

void PhoneGui::showCurrentScreen() {
    setContentVisible(true);
    const BValue params = currentScreen().getScreenParams();
    currentScreen().onPhoneGuiOpened();
    tell(&PhoneGuiListener::onPhoneFinishOpen, current_, params);
}

void PhoneGui::hidePhoneGui() {
    if (state_ != State::Open || current_ == PGST_CAMERA) return;
    state_ = State::Closing;
    lockMainGui();
    fadeSubstrate(false, hidingTime);
    runHideAnimation([this] {
        state_ = State::Closed;
        onClosed();
        if (reopens_) showPhoneGui();
    });
    tell(&PhoneGuiListener::onPhoneStartClose, animationTime);
    if (current_ == PGST_JOURNAL) report(eMetricType::PHONE_JOURNAL_CLOSE);
    KeyboardManager::getInstance().delHandlerFromChain(this);
}

void PhoneGui::runHideAnimation(std::function<void()> then) {
    setContentVisible(false);
    playSpecSound(SSG_GUI, "PHONE_OUT");
    // Back in its place before anybody hears of it, who may open the phone again.
    frame_->runAction(sequence(moveTo(hidingTime, belowScreen(*frame_)), place(frame_->getPosition()), hide(), call(std::move(then))));
}

void PhoneGui::onClosed() {
    unlockMainGui();
    if (state_ != State::Closed) return; // the story has answered a photo by opening the phone again
    setVisible(false);
    for (const auto& [type, screen] : screens_) screen->onPhoneGuiClose();
    tell(&PhoneGuiListener::onPhoneFinishClose);
}

void PhoneGui::setContentVisible(bool visible) {
    currentScreen().setScreenVisible(visible);
    show(frame_, "buttons_panel", visible && current_ != PGST_CAMERA);
}

void PhoneGui::fadeSubstrate(bool in, float seconds) {
    if (!substrate_) return;
    substrate_->setOpacity(in ? 0 : 255);
    runAnew(substrate_, 0, fadeTo(seconds, in ? 255 : 0));
}

bool PhoneGui::handleBackButtonReleaseEvent() {
    if (const Widget* exit = getButton(PGB_EXIT); exit && exit->isVisible()) closePhone();
    return true;
}

// --- The camera's photos are shown when the phone has gone, and then fly after it

void PhoneGui::createPhotosAnimator(const std::vector<RefPtr<Sprite>>& photos, const std::string& templateID) {
    if (photosAnimator_) return;
    const auto animator = PhotosAnimator::create(photos, templateID);
    animator->setPosition(getContentSize().toVec() / 2);
    animator->setPhotosAnimatorListener(this);
    addChild(animator, substrate_ ? substrate_->getLocalZ() + 1 : 0, "photos");
    photosAnimator_ = animator.get();
}

void PhoneGui::onCameraAllPhotoCaptured() {
    runHideAnimation([this] {
        if (photosAnimator_) photosAnimator_->runCameraPhotosShowAnimation();
    });
    tell(&PhoneGuiListener::onCameraAllPhotoCaptured);
}

void PhoneGui::onPhotoAppearStart(size_t index) {
    constexpr const char* sounds[] = {"UI_PICTURE_APPEAR", "UI_PICTURE_APPEAR_SECOND", "UI_PICTURE_APPEAR_THIRD"};
    if (index < std::size(sounds)) playSpecSound(SSG_GUI, sounds[index]);
}

void PhoneGui::onAllPhotosStartFly() {
    lockMainGui();
    tell(&PhoneGuiListener::onAllCameraPhotosStartFly);
    playSpecSound(SSG_GUI, "UI_PICTURE_FLY");
    fadeSubstrate(false, animationTime);
}

void PhoneGui::onAllPhotosFinishFly(const std::string& templateID) {
    std::exchange(photosAnimator_, nullptr)->removeFromParent();
    TexturesReserver::removeUnusedTextures();
    KeyboardManager::getInstance().delHandlerFromChain(this);
    state_ = State::Closed;
    finishCameraTemplate(templateID);
    onClosed();
    tell(&PhoneGuiListener::onAllCameraPhotosFinishFly);
}

void PhoneGui::finishCameraTemplate(const std::string& templateID) {
    StoryLine::getInstance().notifyStoryPointReached("CAMERA@" + templateID + "@END");
    if (const sPhoneCameraTemplateInfo* info = DataManager::getInstance().getPhoneCameraTemplateInfo(templateID)) {
        InventorySystem& inventory = InventorySystem::getInstance();
        const int photos = std::max(1, static_cast<int>(info->catchers.size()));
        if (inventory.checkEnergyForPhotos(photos))
            for (int i = 0; i < photos; ++i) inventory.payForInteraction(eEnergyOperationType::PAY_FOR_PHOTO);
    }
    tell(&PhoneGuiListener::onCameraTemplateFinish, templateID);
}
