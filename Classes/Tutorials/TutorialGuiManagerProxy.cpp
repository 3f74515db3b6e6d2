/*
 * Turns a tutorial's requests into calls on windows that are looked up by their id at that moment.
 * A request goes through window() to the attached GuiManager and passes quietly when there is no
 * manager or no such window; those for the store's offers take one more step, through
 * getOffersPanel(). pauseButtonsLocked_ remembers a lock on the pause menu, so that attach() can
 * lift it before the manager changes.
 */
#include "Classes/Tutorials/TutorialGuiManagerProxy.h"

#include "Classes/Achievements/Collectibles/CollectiblesWindow.h"
#include "Classes/Energy/NoEnergyWindow.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Hud/Windows/PauseWindow.h"
#include "Classes/Offers/OffersPanel.h"
#include "Classes/Offers/StoreWindow.h"

void TutorialGuiManagerProxy::attach(GuiManager* manager) {
    // Must come before manager_ changes, because the unlocking looks for the pause window through
    // the former manager.
    if (pauseButtonsLocked_) unlockPauseWndButtons();
    // The former manager lets go before the new one is told, so attaching the same manager again
    // still ends with it linked.
    if (manager_) manager_->setTutorilaGuiManagerProxy(nullptr);
    manager_ = manager;
    if (manager) manager->setTutorilaGuiManagerProxy(this);
}

template <class Window> Window* TutorialGuiManagerProxy::window(const std::string& id) const {
    return manager_ ? manager_->getWindowAs<Window>(id) : nullptr;
}

OffersPanel* TutorialGuiManagerProxy::getOffersPanel() const {
    const auto* store = window<StoreWindow>("WND_STORE");
    return store ? store->getOffersPanel() : nullptr;
}

void TutorialGuiManagerProxy::setupStoreWndToTutorialView() {
    if (auto* store = window<StoreWindow>("WND_STORE")) store->setupTutorialState(true);
    // The panel is asked for separately, since a store window may be there without one.
    if (OffersPanel* offers = getOffersPanel()) offers->setupTutorialView();
}

void TutorialGuiManagerProxy::playHideFreeOfferAnimInStoreWnd() {
    // Takes back the true that setupStoreWndToTutorialView() gave the store;
    // setupStoreWndToGameplayView() changes just the panel.
    if (auto* store = window<StoreWindow>("WND_STORE")) store->setupTutorialState(false);
    if (OffersPanel* offers = getOffersPanel()) offers->playHideFreeOfferAnimInStoreWnd();
}

void TutorialGuiManagerProxy::setupStoreWndToGameplayView() { if (OffersPanel* offers = getOffersPanel()) offers->setupGameplayView(); }
void TutorialGuiManagerProxy::lockStoreWndBuyOffersBtns() { if (OffersPanel* offers = getOffersPanel()) offers->lockBuyOffersBtns(); }
void TutorialGuiManagerProxy::unlockStoreWndBuyOffersBtns() { if (OffersPanel* offers = getOffersPanel()) offers->unlockBuyOffersBtns(); }
void TutorialGuiManagerProxy::setupNoEnergyWndToTutorialView() { if (auto* shown = window<NoEnergyWindow>("WND_NO_ENERGY")) shown->setupTutorialView(); }
void TutorialGuiManagerProxy::setupNoEnergyWndToGameplayView() { if (auto* shown = window<NoEnergyWindow>("WND_NO_ENERGY")) shown->setupGameplayView(); }

engine::Vec2 TutorialGuiManagerProxy::getCollectibleWndTrackBtnWorldPosition() const {
    const auto* collectibles = window<CollectiblesWindow>("WND_COLLECTIBLES");
    return collectibles ? collectibles->getTrackBtnWorldPositionForTutorial() : engine::Vec2();
}

void TutorialGuiManagerProxy::lockPauseWndButtons() {
    // Noted even when no pause window is found.
    pauseButtonsLocked_ = true;
    if (auto* menu = window<PauseWindow>("WND_PAUSE")) menu->lockButtons();
}

void TutorialGuiManagerProxy::unlockPauseWndButtons() {
    pauseButtonsLocked_ = false;
    if (auto* menu = window<PauseWindow>("WND_PAUSE")) menu->unlockButtons();
}
