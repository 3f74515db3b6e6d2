/*
 * Turns presses on HUD buttons into actions: actionOf looks up a widget's name, the press plays a
 * sound and the release calls the handler. What a button does depends on the windows that are
 * open, which the handlers test in a fixed order, and they then tell the HUD's listeners. The
 * store is opened with the pause window beneath it, except over the memories map, and its closing
 * can lead back to a popup of the timed game. The offer panel last bought from is remembered by
 * name, both here and in the player's profile.
 */
#include "Classes/Hud/MainSessionGui.h"

#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Hud/Buttons/HintButton.h"
#include "Classes/Hud/Windows/PauseWindow.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/HOMemories.h"
#include "Classes/Memories/Windows/MemoriesMapWindow.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Offers/OffersPanel.h"
#include "Classes/Offers/SOfferObject.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Offers/SeasonOffersManager.h"
#include "Classes/Offers/StoreWindow.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialMainGuiProxy.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

namespace {

using Listener = MainSessionGuiListener;

// Adding and releasing the lock must use the same name.
const std::string skipLock = "MG_SKIP_CONFIRM";

std::vector<std::string> windowsMakingWayForStore() { return {"WND_SPECIAL_OFFER", "WND_MG_INFO", "WND_NO_ENERGY"}; }
BValue pauseUnderStore() { return BValue::Map{{"show_labels_near_buttons", false}, {"show_hint", true}}; }
BValue storeAt(const char* section) { return BValue::Map{{"metric_type", "OPEN"}, {"scroll_pos", section}}; }

// What the timed game shows when the player comes back from the store.
std::string popupAfterStore(const HOMemories& game) {
    // With time left the game goes on from its pause popup. With none left, two boosters in stock
    // lead to the booster popup, and an empty stock to the one for the shop.
    if (game.getSessionTimeLeft() > 0) return "MEM_HO_POPUP_PAUSE";
    return InventorySystem::getInstance().getTimeBoosters() > 0 ? "MEM_HO_POPUP_TIME_UP_BOOSTER" : "MEM_HO_POPUP_TIME_UP_GO_SHOP";
}

// Null unless it is open.
template <class Window> Window* openOne(const std::string& id) {
    const GuiManager& windows = GuiManager::getInstance();
    // Null as well if the open window is of another class than the one asked for.
    return windows.isWindowOpen(id) ? dynamic_cast<Window*>(windows.findWindow(id)) : nullptr;
}

} // namespace

// --- Presses

std::optional<MainSessionGui::ButtonAction> MainSessionGui::actionOf(const engine::Widget* widget) {
    // The keys are widget names. A name that isn't here gives nullopt, while a null entry is a
    // known widget without a handler.
    static const std::map<std::string, ButtonAction> actions = {
        {"btn_menu", &MainSessionGui::menuBtnClicked},
        {"btn_menu_mem", &MainSessionGui::menuBtnClicked},
        {"btn_info", &MainSessionGui::btnInfoClicked},
        {"btn_skip", &MainSessionGui::btnSkipClicked},
        {"btn_back", &MainSessionGui::btnBackClicked},
        {"btn_pause", &MainSessionGui::btnMemoriesPauseClicked},
        {"btn_energy", &MainSessionGui::btnEnergyClicked},
        {"btn_soffer", &MainSessionGui::btnSOfferClicked},
        {"season_timer", &MainSessionGui::onSeasonShopBtnClicked},
        {"info_badge", nullptr}, // it only sounds here
    };
    // Even an opacity of 254 is refused, so a button that is still fading doesn't react.
    if (!widget || !widget->isVisible() || widget->getOpacity() < 255) return std::nullopt;
    const auto found = actions.find(widget->getName());
    return found == actions.end() ? std::nullopt : std::optional(found->second);
}

void MainSessionGui::onWidgetClickDown(engine::Widget* widget) {
    // Tests for an entry, not for a handler, so the info badge sounds too.
    if (actionOf(widget)) playSpecSound(SSG_GUI, "GUI_TAP");
}

void MainSessionGui::onWidgetClickUp(engine::Widget* widget) {
    // An unknown widget and one without a handler both end up as null here. The lock is checked at
    // the release, since it may have come after the press.
    if (const ButtonAction action = actionOf(widget).value_or(nullptr); action && !guiLayerLocked_) (this->*action)();
}

void MainSessionGui::btnEnergyClicked() {
    // Asked before the store, because the two can be open together and the pause window then
    // decides.
    if (auto* pause = openOne<PauseWindow>("WND_PAUSE")) {
        pause->onMainGuiEnergyBtnPressed();
    } else if (isWindowOpen("WND_STORE")) {
        closeWindow("WND_STORE");
        // The timed game is left at a popup that suits its remaining time.
        if (const HOMemories* game = memoriesGame()) openWindow(popupAfterStore(*game));
    } else {
        for (const std::string& id : windowsMakingWayForStore()) closeWindow(id);
        if (isWindowOpen("WND_SEASON_OFFER")) {
            closeWindow("WND_SEASON_OFFER");
            // Noted only if the season offer was really open and has been closed by this press.
            SeasonOffersManager::getInstance().setPopupButtonPressed(true);
        }
        if (!isWindowOpen("WND_MEMORIES_MAP")) openWindow("WND_PAUSE", pauseUnderStore());
        openWindow("WND_STORE", BValue::Map{{"metric_type", "OPEN"}});
    }
    notifyListeners(&Listener::onBtnEnergyClicked);
}

void MainSessionGui::btnBackClicked() {
    // One press goes back one step, and the order decides which: the store, then the info window,
    // then the map, and only then the scene.
    if (isWindowOpen("WND_STORE")) {
        // The pause window that may lie beneath the store is closed with it, and the popup takes
        // their place.
        if (const HOMemories* game = memoriesGame()) openWndWithCloseWindowsTogetherAction({"WND_STORE", "WND_PAUSE"}, popupAfterStore(*game));
        else closeWindow("WND_STORE");
    } else if (isWindowOpen("WND_MEM_INFO")) {
        closeWindow("WND_MEM_INFO");
    } else if (auto* map = openOne<MemoriesMapWindow>("WND_MEMORIES_MAP")) {
        map->onPressedBackBtn();
    } else if (sessionLogic_) {
        sessionLogic_->teleportBack();
    }
    notifyListeners(&Listener::onBtnBackClicked);
}

void MainSessionGui::btnMemoriesPauseClicked() {
    // The game is paused before its popup opens, so that its time doesn't run on behind it.
    if (HOMemories* game = memoriesGame()) game->pauseHOSession();
    openWindow("MEM_HO_POPUP_PAUSE");
}

void MainSessionGui::btnSOfferClicked() {
    // Only the report needs an offer; the window is asked for in either case.
    if (const SOfferObject* offer = SOffersManager::getInstance().getUpdatableOffer())
        MetricEventsManager::getInstance().reportEvent(eMetricType::SPECIAL_OFFER_MANUAL_OPEN, {{"offer_id", offer->getOfferID()}});
    GuiManager::getInstance().openSpecialOfferWnd();
}

void MainSessionGui::onHintButtonPressed() {
    if (isWindowOpen("WND_STORE")) {
        // In the store the press only scrolls to the hints. Here, as over the memories map,
        // neither the tutorial nor the listeners hear of it.
        if (auto* store = openOne<StoreWindow>("WND_STORE")) store->scrollToHintsOffers();
        return;
    }
    if (isWindowOpen("WND_MEMORIES_MAP")) return openWndsSimultaneouslyWithCloseTogetherAction(windowsMakingWayForStore(), {{"WND_STORE", storeAt("hints")}});

    if (tutorialProxy_) tutorialProxy_->onHintButtonPressed();
    CollectiblesManager& collectibles = CollectiblesManager::getInstance();
    const bool searching = sessionLogic_ && sessionLogic_->getSceneType() == ST_HIDDEN;
    // Exploration mode has hints of its own, but in a hidden object scene the usual ones are given
    // even then.
    if (collectibles.isExplorationModeOn() && !searching) collectibles.generateHint();
    else InterestPointsManager::getInstance().generateHint();
    notifyListeners(&Listener::onHintButtonPressed);
}

// --- Skipping a mini-game

void MainSessionGui::btnSkipClicked() {
    // Held while the question is open, and released in onQuestionDialogFinishClosing whatever the
    // answer.
    addGuiElementUniqueLock(MGE_BTN_ENERGY, skipLock);
    openQuestionWindow(QDV_MG_SKIP_CONFIRM);
    notifyListeners(&Listener::onBtnMGSkipClicked);
}

void MainSessionGui::onQuestionDialogButtonPressed(eButtonType button, eQuestionDialogView view, const BValue&) {
    // Told at the press. Listeners that must wait until the window has gone use the second call,
    // sent when it has closed.
    if (view == QDV_MG_SKIP_CONFIRM && button == BT_YES) notifyListeners(&Listener::onBtnMGSkipConfirmClicked);
}

void MainSessionGui::onQuestionDialogFinishClosing(eButtonType button, eQuestionDialogView view, const BValue&) {
    // Other questions end up here too and must not release the lock.
    if (view != QDV_MG_SKIP_CONFIRM) return;
    delGuiElementUniqueLock(MGE_BTN_ENERGY, skipLock);
    if (button == BT_YES) notifyListeners(&Listener::onIsSkipMGQuestionDialogFinishClosing);
}

// --- The store

void MainSessionGui::openShop(bool) {
    BValue::Map windows = {{"WND_STORE", storeAt("season")}};
    // Over the memories map the store opens alone.
    if (!isWindowOpen("WND_MEMORIES_MAP")) windows["WND_PAUSE"] = pauseUnderStore();
    openWndsSimultaneouslyWithCloseTogetherAction(windowsMakingWayForStore(), windows);
}

// Unlike openShop this closes no other window and puts the pause window beneath the store in any
// case.
void MainSessionGui::openStoreWindow(const BValue::Map& params) { openWindowsSimultaneously({{"WND_PAUSE", pauseUnderStore()}, {"WND_STORE", params}}); }

void MainSessionGui::updateHintsBtnAfterShopExit() {
    auto* button = getElement<HintButton>(MGE_BTN_HINT);
    if (!button) return;
    // The button runs this action itself, so the callback works on the node that carries it.
    button->runAction(engine::sequence(engine::delay(0.1), engine::call([button] { button->setBtnZOrder(0, true); })));
    // The pause window beneath the store asks for hints to be shown, so the button may be visible
    // before the story has unlocked it.
    if (!StoryLine::getInstance().isPointReached("HINT_BTN_UNLOCK")) hideElement(MGE_BTN_HINT);
}

OffersPanel* MainSessionGui::openOffersPanel() {
    auto* store = openOne<StoreWindow>("WND_STORE");
    // Opens nothing: it gives the panel of a store that is open already, else null.
    return store ? store->getOffersPanel() : nullptr;
}

void MainSessionGui::setLastBoughtOfferPanel(engine::Node* panel) {
    // Null empties the name in the profile but leaves the one held here, which
    // getLastBoughtOfferPanel goes by.
    if (panel) lastBoughtOfferPanelName_ = panel->getName();
    PlayerProfile::getInstance().saveLastBoughtOfferPanelName(panel ? panel->getName() : "");
}

engine::Node* MainSessionGui::getLastBoughtOfferPanel() const {
    const OffersPanel* offers = openOffersPanel();
    // Looked up by name each time, so no pointer is kept to a panel that goes away with the store.
    engine::Node* panel = offers && !lastBoughtOfferPanelName_.empty() ? offers->getChildByName(lastBoughtOfferPanelName_) : nullptr;
    return panel && panel->isVisible() ? panel : nullptr;
}

// Read from the profile, so it doesn't depend on an open store or on a purchase under this HUD.
std::string MainSessionGui::getLastBoughtOfferPanelName() const { return PlayerProfile::getInstance().getLastBoughtOfferPanelName(); }

bool MainSessionGui::isOnlyBuyOffersShown() const {
    OffersPanel* offers = openOffersPanel();
    // False while the store is closed.
    return offers && offers->isOnlyBuyOffersShown();
}
