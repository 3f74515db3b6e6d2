/*
 * Passes a tutorial's requests on to the HUD that is attached at the moment, and through it to the
 * phone and the map. Without a HUD, commands do nothing and questions get a neutral answer, so a
 * tutorial needn't ask first whether one is there.
 */
#include "Classes/Tutorials/TutorialMainGuiProxy.h"

#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Phone/PhoneGui.h"

using engine::Vec2;

void TutorialMainGuiProxy::attach(MainSessionGui* gui) {
    // Done while mainGui_ is still the former HUD, for afterwards its elements could no longer be
    // reached from here.
    setAllGuiElementsLocked(false);
    // mainGui_ is emptied before the HUD is told, so a call that comes back into this proxy
    // meanwhile finds none.
    if (mainGui_) std::exchange(mainGui_, nullptr)->setTutorialProxy(nullptr);
    // The new HUD isn't stored here; mainGui_ stays null until setMainGui() is called with it.
    if (gui) gui->setTutorialProxy(this);
}

void TutorialMainGuiProxy::setAllGuiElementsLocked(bool locked) {
    if (!mainGui_) return;
    if (locked) return mainGui_->setAllElementsLocked(true);
    // Unlocking isn't the plain reverse of locking: what the current view state keeps locked must
    // stay so, hence the switcher sets the elements up again.
    mainGui_->getViewStateSwitcher().setupAllGuiElementsEqualToCurrentViewState();
    // Comes after the view state's setup, so the info badge ends unlocked whatever that setup made
    // of it.
    mainGui_->setGuiElementLocked(MGE_INFO_BADGE, false);
}

void TutorialMainGuiProxy::setGuiElelmentLocked(eMainGuiElementID id, bool locked) { if (mainGui_) mainGui_->setGuiElementLocked(id, locked); }
void TutorialMainGuiProxy::setGuiElementVisible(eMainGuiElementID id, bool visible) { if (mainGui_) visible ? mainGui_->showElement(id) : mainGui_->hideElement(id); }
// Without a HUD the answer is a default Vec2, which the caller can't tell from a real position.
Vec2 TutorialMainGuiProxy::getGuiElementWorldPos(eMainGuiElementID id) const { return mainGui_ ? mainGui_->getElementWorldPosition(id) : Vec2(); }
void TutorialMainGuiProxy::setIBItemDragTutorialModeEnabled(bool enabled) { if (mainGui_) mainGui_->setIBItemDragTutorialModeEnabled(enabled); }
bool TutorialMainGuiProxy::isCSRunning() const { return mainGui_ && mainGui_->isCSRunning(); }
bool TutorialMainGuiProxy::isBBTRunning() const { return mainGui_ && mainGui_->isBBTRunning(); }
int TutorialMainGuiProxy::getMainGuiLocalZOrder() const { return mainGui_ ? mainGui_->getLocalZ() : 0; }
void TutorialMainGuiProxy::addInfoBadgeLock(const std::string& name) { if (mainGui_) mainGui_->addInfoBadgeLock(name); }
void TutorialMainGuiProxy::delInfoBadgeLock(const std::string& name) { if (mainGui_) mainGui_->delInfoBadgeLock(name); }

// --- The phone

void TutorialMainGuiProxy::sendEventToPhoneGui(const std::string& name, const BValue& value) {
    // The phone is checked apart from the HUD, as a HUD may have none; the event is then dropped,
    // not kept for later.
    if (mainGui_ && mainGui_->getPhoneGui()) mainGui_->getPhoneGui()->sendEventToCurrentScreen(name, value);
}

// 1 leaves a size unchanged when multiplied by it, so a caller can use the answer without a HUD.
float TutorialMainGuiProxy::getPhoneFrameScale() const { return mainGui_ ? mainGui_->getPhoneFrameScale() : 1; }
Vec2 TutorialMainGuiProxy::getBtnCameraWorldPos() const { return mainGui_ ? mainGui_->getBtnCameraWorldPos() : Vec2(); }
engine::Node* TutorialMainGuiProxy::getMapLocationNode(const std::string& id) const { return mainGui_ ? mainGui_->getMapLocationNode(id) : nullptr; }
float TutorialMainGuiProxy::getCommonMapScale() const { return mainGui_ ? mainGui_->getCommonMapScale() : 1; }
void TutorialMainGuiProxy::scrollMapByOffset(const Vec2& offset, float seconds) { if (mainGui_) mainGui_->scrollMapByOffset(offset, seconds); }
void TutorialMainGuiProxy::switchMapState(int state, bool animated) { if (mainGui_) mainGui_->switchMapState(state, animated); }
void TutorialMainGuiProxy::customSwitchMapState(int state, float seconds) { if (mainGui_) mainGui_->customSwitchMapState(state, seconds); }
void TutorialMainGuiProxy::setMapSwitchingLock(bool locked) { if (mainGui_) mainGui_->setMapSwitchingLock(locked); }
void TutorialMainGuiProxy::setFastMapOpening(bool fast) { if (mainGui_) mainGui_->setFastMapOpening(fast); }
void TutorialMainGuiProxy::lockChatsScrollInteraction(bool locked) { if (mainGui_) mainGui_->lockChatsScrollInteraction(locked); }
void TutorialMainGuiProxy::scrollChatsScrollToTop(float seconds) { if (mainGui_) mainGui_->scrollChatsScrollToTop(seconds); }
