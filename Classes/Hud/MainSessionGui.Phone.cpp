#include "Classes/Hud/MainSessionGui.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Phone/PhoneBtn.h"
#include "Classes/Phone/PhoneGui.h"
#include "Classes/Tutorials/TutorialMainGuiProxy.h"

#include <algorithm>

// --- Opening

void MainSessionGui::openPhone(ePhoneGuiScreenType screen, const BValue& params) {
    // The HUD would only flash up between a dialog and the phone.
    if (!phone_ || (switcher_.isSwitcherInProgress() && !switcher_.isReturningFromDialog())) {
        pendingPhoneRequest_ = PhoneRequest{screen, params};
        return;
    }
    if (screen == PGST_CAMERA) return openCamera(params);
    phone_->openScreenWithParamsExternal(screen, params);
    phone_->showPhoneGui();
}

void MainSessionGui::openCamera(const BValue& params) {
    const BValue& templateID = params.at("template");
    const auto* photos = templateID.checkType(BValue::STRING) ? DataManager::getInstance().getPhoneCameraTemplateInfo(templateID.getString()) : nullptr;
    if (!photos) return;
    if (!InventorySystem::getInstance().checkEnergyForPhotos(std::max(1, static_cast<int>(photos->catchers.size())))) {
        unpaidCameraRequest_ = params;
        return notifyListeners(&MainSessionGuiListener::onCameraTemplateNotPayed);
    }
    phone_->openScreenWithParamsExternal(PGST_CAMERA, params);
    phone_->showPhoneGui();
    unpaidCameraRequest_.reset();
    notifyListeners(&MainSessionGuiListener::onCameraTemplateStartRun);
}

void MainSessionGui::finishNotFinishCameraTemplate() {
    if (unpaidCameraRequest_) openPhone(PGST_CAMERA, BValue(*unpaidCameraRequest_));
}

void MainSessionGui::onPhoneButtonPressed() {
    stopBlackBar(); // it would lie half hidden behind the phone
    openPhone(PGST_NONE, {});
    MetricEventsManager::getInstance().reportEvent(eMetricType::PHONE_OPEN);
}

// --- What others ask of the phone and its button

bool MainSessionGui::isPhoneGuiOpened() const { return phone_ && phone_->isPhoneOpen(); }
engine::Vec2 MainSessionGui::getBtnCameraWorldPos() const { return phone_ ? phone_->getBtnCameraWorldPos() : engine::Vec2(); }
float MainSessionGui::getPhoneFrameScale() const { return phone_ ? phone_->getPhoneFrameScale() : 1; }
float MainSessionGui::getCommonMapScale() const { return phone_ ? phone_->getCommonMapScale() : 1; }
engine::Node* MainSessionGui::getMapLocationNode(const std::string& locationID) const { return phone_ ? phone_->getMapLocationNode(locationID) : nullptr; }

void MainSessionGui::lockPhoneGuiLayer() { if (phone_) phone_->lockPhoneGuiLayer(); }
void MainSessionGui::unlockPhoneGuiLayer() { if (phone_) phone_->unlockPhoneGuiLayer(); }
void MainSessionGui::scrollMapByOffset(const engine::Vec2& offset, float duration) { if (phone_) phone_->scrollMapByOffset(offset, duration); }
void MainSessionGui::switchMapState(int state, bool animated) { if (phone_) phone_->switchMapState(state, animated); }
void MainSessionGui::customSwitchMapState(int state, float duration) { if (phone_) phone_->customSwitchMapState(state, duration); }
void MainSessionGui::setMapSwitchingLock(bool locked) { if (phone_) phone_->setMapSwitchingLock(locked); }
void MainSessionGui::setFastMapOpening(bool fast) { if (phone_) phone_->setFastMapOpening(fast); }
void MainSessionGui::lockChatsScrollInteraction(bool locked) { if (phone_) phone_->lockChatsScrollInteraction(locked); }
void MainSessionGui::scrollChatsScrollToTop(float duration) { if (phone_) phone_->scrollChatsScrollToTop(duration); }

void MainSessionGui::lockPhoneButton() {
    if (auto* button = getElement<PhoneBtn>(MGE_BTN_PHONE)) button->lock();
}

void MainSessionGui::unlockPhoneButton() {
    if (auto* button = getElement<PhoneBtn>(MGE_BTN_PHONE)) button->unlock();
}

// --- What the phone reports

void MainSessionGui::onPhoneStartOpen() {
    switcher_.switchViewToPhone(getStateToReturnTo());
    notifyListeners(&MainSessionGuiListener::onPhoneStartOpen);
    if (tutorialProxy_) tutorialProxy_->onPhoneGuiStartOpen();
}

void MainSessionGui::onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue& params) {
    notifyListeners(&MainSessionGuiListener::onPhoneFinishOpen, screen, params);
    if (tutorialProxy_) tutorialProxy_->onPhoneGuiFinishOpen();
}

void MainSessionGui::onPhoneStartClose(float seconds) {
    switcher_.switchViewFromPhone();
    determineIfBlackBarKeepsTaps();
    notifyListeners(&MainSessionGuiListener::onPhoneStartClose, seconds);
    if (tutorialProxy_) tutorialProxy_->onPhoneGuiStartClose();
}

void MainSessionGui::onPhoneFinishClose() {
    checkAvailableStartingWindows();
    notifyListeners(&MainSessionGuiListener::onPhoneFinishClose);
    if (tutorialProxy_) tutorialProxy_->onPhoneGuiFinishClose();
}

void MainSessionGui::onPhoneReceiveFirstNotification() {
    if (auto* button = getElement<PhoneBtn>(MGE_BTN_PHONE)) button->playPhoneButtonAnim(PhoneBtn::ANIM_NOTIFICATION);
}

void MainSessionGui::onPhoneReceiveSecondaryNotification() {
    if (auto* button = getElement<PhoneBtn>(MGE_BTN_PHONE)) button->playPhoneButtonAnim(PhoneBtn::ANIM_FLARE);
}

void MainSessionGui::onPhoneFinishAllNotifications() {
    if (auto* button = getElement<PhoneBtn>(MGE_BTN_PHONE)) button->stopAllPhoneButtonAnims();
}

void MainSessionGui::onAllCameraPhotosStartFly() {
    addInfoBadgeLock("PHOTO_START_FLY");
    switcher_.switchViewStateTo(MGVS_LOCATION);
    notifyListeners(&MainSessionGuiListener::onAllCameraPhotosStartFly);
}

void MainSessionGui::onAllCameraPhotosFinishFly() {
    delInfoBadgeLock("PHOTO_START_FLY");
    if (auto* button = getElement<PhoneBtn>(MGE_BTN_PHONE)) button->playPhoneButtonAnim(PhoneBtn::ANIM_PHOTO_ARRIVAL);
}

// For the scripts.
void MainSessionGui::onCameraTemplateFinish(const std::string& id) { notifyListeners(&MainSessionGuiListener::onCameraTemplateFinish, id); }
void MainSessionGui::onScriptedSequnceBlockFinish(const std::string& id) { notifyListeners(&MainSessionGuiListener::onScriptedSequenceMessagesBlockFinish, id); }
void MainSessionGui::onConversationScreenOpened(const std::string& id) { notifyListeners(&MainSessionGuiListener::onConversationScreenOpened, id); }

// For the tutorials.
void MainSessionGui::onPhoneGuiBtnPressed(ePhoneGuiButtonID button) { if (tutorialProxy_) tutorialProxy_->onPhoneBtnPressed(button); }
void MainSessionGui::onPhoneSectionClick(const std::string& section) { if (tutorialProxy_) tutorialProxy_->onPhoneSectionClick(section); }
void MainSessionGui::onJournalScreenStartScroll() { if (tutorialProxy_) tutorialProxy_->onJournalScreenStartScroll(); }
void MainSessionGui::onJournalPhotoOpenBig() { if (tutorialProxy_) tutorialProxy_->onJournalOpenBigPhoto(); }
void MainSessionGui::onCameraAllPhotoCaptured() { if (tutorialProxy_) tutorialProxy_->onCameraAllPhotoCaptured(); }
void MainSessionGui::onBtnCameraClickedSuccessful() { if (tutorialProxy_) tutorialProxy_->onBtnCameraClickedSuccessful(); }
void MainSessionGui::onBlurStarted(BlurNode* node) { if (tutorialProxy_) tutorialProxy_->onBlurStarted(node); }
void MainSessionGui::onUnblurStarted(BlurNode* node) { if (tutorialProxy_) tutorialProxy_->onUnblurStarted(node); }
void MainSessionGui::onBlurFinished(BlurNode* node) { if (tutorialProxy_) tutorialProxy_->onBlurFinished(node); }
void MainSessionGui::onUnblurFinished(BlurNode* node) { if (tutorialProxy_) tutorialProxy_->onUnblurFinished(node); }
void MainSessionGui::onMapStartOpeningAnimation() { if (tutorialProxy_) tutorialProxy_->onMapStartOpeningAnimation(); }
void MainSessionGui::onMapFinishOpeningAnimation() { if (tutorialProxy_) tutorialProxy_->onMapFinishOpeningAnimation(); }
void MainSessionGui::onMapViewSwitchingStart() { if (tutorialProxy_) tutorialProxy_->onMapViewSwitchingStart(); }
void MainSessionGui::onMapViewSwitchingFinish() { if (tutorialProxy_) tutorialProxy_->onMapViewSwitchingFinish(); }
void MainSessionGui::onCustomMapScrollEnded() { if (tutorialProxy_) tutorialProxy_->onCustomMapScrollEnded(); }
void MainSessionGui::onAbonentPanelPressed(const std::string& contactID) { if (tutorialProxy_) tutorialProxy_->onAbonentPanelPressed(contactID); }
void MainSessionGui::onConversationScreenBackBtnPressed() { if (tutorialProxy_) tutorialProxy_->onConversationScreenBackBtnPressed(); }
void MainSessionGui::onConversationScreenTextFieldPressed() { if (tutorialProxy_) tutorialProxy_->onConversationScreenTextFieldPressed(); }
