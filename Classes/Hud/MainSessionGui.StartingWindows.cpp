#include "Classes/Hud/MainSessionGui.h"

#include "Classes/Achievements/Collectibles/CollectibleInfo.h"
#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/SOfferObject.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Offers/SeasonOffersManager.h"
#include "Classes/Phone/PhoneGui.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Server/ServerCommunicator.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Settings/RateUsManager.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

#include <algorithm>

namespace {

constexpr char afterLesson[] = "starting_wnd_check";

bool reached(std::string_view point) { return StoryLine::getInstance().isPointReached(point); }
bool flag(const std::string& tag, const std::string& key) { return PlayerProfile::getInstance().getBoolFromTag(tag, key, false); }
bool isExploring() { return CollectiblesManager::getInstance().isExplorationModeOn(); }

// What follows a memory's popup may be asked for while that is still open.
bool isWindowInTheWay() {
    const auto& open = GuiManager::getInstance().getOpennedWindows();
    return !open.empty() && std::ranges::none_of(open, [](const BaseWindow* window) { return MemoriesManager::isMemoryStoryPopupName(window->getID()); });
}

bool isAccountWelcomeDue() {
    ServerCommunicator* server = GameDirector::getInstance().getServerCommunicator();
    return reached("DLG_CH3_D18@END") && !flag("STATIC_VAR", "SWID_WELC_SHOWED") && server && !server->isSablewrightIDInited();
}

} // namespace

// --- What is due

// Who has just begun to explore is left in peace until the tutorial is over, and in its last room.
bool MainSessionGui::isLearningToExplore() { return isExploring() && !TutorialsSystem::getInstance().isTutorialCompleted("COLLECTIBLES_X3"); }

bool MainSessionGui::isReadyForStartingWindows() const {
    if (!sceneAppeared_ || !mayInterrupt() || !openCloseups_.empty() || isWindowInTheWay() || !reached("CS_SEAPLANE_INTRO@END")) return false;

    if (const GameSession* scene = session()) {
        const SessionParallaxerNode* parallaxer = scene->getSessionParallaxer();
        if (scene->isLocksExists() || (parallaxer && parallaxer->isLocksExist("ATTENTION_POINTER"))) return false;
    }
    const auto barLocker = elementLockers_.find(MGE_BAR_INVENTORY);
    return barLocker == elementLockers_.end() || !barLocker->second.isLocksExist("HEAD_DIZZINESS");
}

void MainSessionGui::checkAvailableStartingWindows() {
    if (!isReadyForStartingWindows()) return;
    InventorySystem& inventory = InventorySystem::getInstance();
    const auto queueIf = [this](bool due, eStartingWindowType type, const BValue::Map& params = {}) {
        if (due) pushStartingWindowToQueue(type, params);
    };

    checkNeedToShowWindowsByInGameLink(false);
    queueIf(inventory.checkBonusEnergyOffer(), SWT_BONUS_ENERGY);
    queueIf(isAccountWelcomeDue(), SWT_ACCOUNT_WELCOME);
    const std::string memory = MemoriesManager::getInstance().getAvailableMemoryPopupIdToShow();
    queueIf(!memory.empty() && isInLocation(), SWT_MEMORY_STORY_POPUP, {{"name", memory}});
    queueIf(isNeedToShowEnergyBankRewardClaimPopUp(), SWT_ENERGY_BANK_CLAIM);
    if (inventory.checkEnergyRemindWindow() != 0 && !AdsManager::getInstance().isPushRewardAvailable()) {
        pushStartingWindowToQueue(SWT_ENERGY_REMINDER);
    } else {
        inventory.setNotificationEnergyShown();
        inventory.setCanReCheckEnergyRemindWindow();
    }
    queueIf(SeasonOffersManager::getInstance().isNeedToShowOfferPopup(), SWT_SEASON_OFFER);
    queueIf(isNeedToShowSpecialOfferPopUp(), SWT_SPECIAL_OFFER);
    queueIf(isNeedToShowExplorationWelcomePopUp(), SWT_EXPLORATION_WELCOME);
    queueIf(isNeedToShowRateUsPopUp(), SWT_RATE_US);
    queueIf(isNeedToShowEndGameInvitationPopUp(), SWT_END_GAME_INVITATION);
    queueIf(isNeedToShowEnergyBankIntroPopUp(), SWT_ENERGY_BANK_INTRO);
    // The welcome deals with the pack itself.
    queueIf(isNeedToShowPackCollectedPopUp() && !isNeedToShowExplorationWelcomePopUp(), SWT_PACK_COLLECTED);
    queueIf(AdsManager::getInstance().isShowEBResetWindow(), SWT_ENERGY_BANK_RESET);
    scheduleStartingWindows();
}

void MainSessionGui::checkNeedToShowWindowsByInGameLink(bool handleNow) {
    switch (AdsManager::getInstance().getCurrentInGameLink()) {
    case IGL_SHOP: pushStartingWindowToQueue(SWT_LINK_TO_STORE); break;
    case IGL_SHOP_HINT: pushStartingWindowToQueue(SWT_LINK_TO_HINTS); break;
    case IGL_INVALID_OFFER: pushStartingWindowToQueue(SWT_LINK_EXPIRED); break;
    case IGL_NONE: break;
    }
    if (handleNow) scheduleStartingWindows();
}

void MainSessionGui::showMemoriesStoryPopup() {
    const std::string memory = MemoriesManager::getInstance().getAvailableMemoryPopupIdToShow();
    if (memory.empty()) return;
    pushStartingWindowToQueue(SWT_MEMORY_STORY_POPUP, {{"name", memory}});
    scheduleStartingWindows();
}

void MainSessionGui::handleDeepLinkInternal(const std::vector<std::string>& parts) {
    if (!parts.empty() && parts.front() == "enrg_bank") AdsManager::getInstance().setServerOfferState(SOI_ENERGY_BANK, SOS_UNLOCKED);
}

// Nobody is called away from a talk, a find, a search, a puzzle or a memory for it.
bool MainSessionGui::isNeedToShowSpecialOfferPopUp() const {
    return !cameToLearn_ && getCurrentMainGuiViewState() == MGVS_LOCATION && !MemoriesManager::getInstance().isCurrentlyInMemories() && SOffersManager::getInstance().isNeedToShowOffer();
}

bool MainSessionGui::isNeedToShowExplorationWelcomePopUp() { return isExploring() && !flag("PLAYER", "EXPLORATION_WELCOME_SHOWN"); }
bool MainSessionGui::isNeedToShowRateUsPopUp() { return RateUsManager::getInstance().needToShowRateUsAgain(); }
// Whoever has answered "later" is asked again in the next room.
bool MainSessionGui::isNeedToShowPackCollectedPopUp() const { return !packAnnounced_ && CollectiblesManager::getInstance().getNotFinalizedCollectedPack(); }

bool MainSessionGui::isNeedToShowEndGameInvitationPopUp() const {
    if (!AdsManager::getInstance().isServerOfferEnabled(SOI_END_GAME) || !isExploring() || cameToLearn_) return false;
    if (!reached("END_GAME_INVITATION_FIRST")) {
        StoryLine::getInstance().notifyStoryPointReached("END_GAME_INVITATION_FIRST");
        return true;
    }
    const PlayerProfile& profile = PlayerProfile::getInstance();
    return profile.getCurrentPlayedDay() - profile.getEndGamePopupSavedDay() >= DataManager::getInstance().getGameMainInfo().endGamePopupDayInterval;
}

bool MainSessionGui::isNeedToShowEnergyBankRewardClaimPopUp() const {
    const AdsManager& ads = AdsManager::getInstance();
    return !cameToLearn_ && ads.isServerOfferEnabled(SOI_ENERGY_BANK) && ads.getServerOfferState(SOI_ENERGY_BANK) == SOS_UNLOCKED &&
           !flag("PLAYER", "EB_OFFER_SHOWN") && flag("PLAYER", "EB_SHOW_ENV");
}

bool MainSessionGui::isNeedToShowEnergyBankIntroPopUp() const {
    if (!AdsManager::getInstance().isServerOfferEnabled(SOI_ENERGY_BANK)) sCanShowCrosspromo = false;
    if (!sCanShowCrosspromo || flag("STATIC_VAR", "ENERGY_BANK_UNLOCK")) return false;
    // Whoever couldn't pay for the reply to Zivuz may have gone on without it.
    const bool isDue = reached("CH5_AQUA_ROOM_LEAVE") || reached("CH5_COLOR_LOCK_CU_ENDED");
    if (!cameToLearn_ && isDue && !reached("CS_FRESH_AIR@END_TRANSITION")) return true;
    if (flag("PLAYER", "ZUQ_EB_ENABLED")) return true;

    // As the sibling game has left it.
    const BValue bank = PlayerProfile::getInstance().getValueFromTag("ZUQ", "EB", {});
    return bank.at("enabled") == BValue(true) && bank.at("activated") != BValue(false);
}

// --- Showing it

void MainSessionGui::scheduleStartingWindows() {
    if (!areThereStartingWindowsForHandle() || isStartingWindowsHandlingStarted()) return;
    const float delay = DataManager::getInstance().getGameMainInfo().mainGuiPopupsHandleDelay;
    scheduleOnce("popups_handle_delay", delay > 0 ? delay : 0.3f, [this](float) {
        // A script may lock the HUD as its scene appears. A window would pause that script, whose lock keeps it from being closed.
        // And a catcher under a finger would never hear that it was lifted.
        // A close-up, a talk, the history, a find and a window that the player has opened meanwhile go first. Whoever lacks the energy
        // for one is told so, and the end of that window asks at once: a gift may be just what is missing.
        // The hint that a lesson has had the player ask for only shows once that is over.
        const auto isFree = [this] {
            const bool isTalking = dialogs_ && (dialogs_->isDialogActive() || dialogs_->isHistoryShown());
            const bool hasOpenedWindow = isWindowInTheWay() && !isStartingWindowsHandlingStarted();
            return sceneAppeared_ && mayInterrupt() && openCloseups_.empty() && !isTalking && !hasOpenedWindow && !infoBadgeLocks_.contains("RECEIVING_ITEM") &&
                   !isScheduled(afterLesson) && !isMainGuiLocked() && engine::Stage::get().events().getTouchedNodes().empty();
        };
        if (isFree()) return requestNextStartingWindowHandling();
        schedule("popups_await_unlock", [this, isFree](float) {
            if (!isFree()) return;
            unschedule("popups_await_unlock");
            requestNextStartingWindowHandling();
        });
    });
}

// What kept windows back has run out.
void MainSessionGui::resumeStartingWindows() {
    checkAvailableStartingWindows();
    scheduleStartingWindows();
}

void MainSessionGui::onTutorialRemoved(const std::string&) {
    scheduleOnce(afterLesson, 3, [this](float) {
        if (areThereStartingWindowsForHandle()) scheduleStartingWindows();
        else if (!isStartingWindowsHandlingStarted()) requestNextStartingWindowHandling(); // for a tutorial that has waited
    });
}

// Whoever is being taught something couldn't close a window over that; the menu and "no energy" may be teaching, too. The queue goes on
// as they close, and after the lesson. A room that has locked itself may be waiting for just this window. Nor is there a scene to go on
// with over the memories' map; the next one asks.
bool MainSessionGui::mayShowStartingWindow(const sStartingWindowShowData&) const {
    const GuiManager& windows = GuiManager::getInstance();
    return mayInterrupt() && !isWindowInTheWay() && sceneAppeared_ && session() && !infoBadgeLocks_.contains("TUTORIAL") &&
           windows.checkWindowState("WND_PAUSE", WS_CLOSED) && windows.checkWindowState("WND_NO_ENERGY", WS_CLOSED);
}

void MainSessionGui::showNextStartingWindow() {
    releaseHandledStartingWindows();
    requestNextStartingWindowHandling();
}

void MainSessionGui::handleStartingWindowShowInternal(const StartingWindow& entry) {
    if (!entry) return;
    GuiManager& windows = GuiManager::getInstance();
    CollectiblesManager& collectibles = CollectiblesManager::getInstance();
    switch (entry->type) {
    case SWT_RATE_US: RateUsManager::getInstance().openRateUs(); break;
    case SWT_PACK_COLLECTED:
        if (const sCollectionsPackInfo* pack = collectibles.getNotFinalizedCollectedPack()) openWindow("WND_PACK_COLLECTED", BValue::Map{{"pack_id", pack->id}});
        break;
    case SWT_END_GAME_INVITATION: openWindow("WND_END_GAME_INVITATION"); break;
    case SWT_EXPLORATION_WELCOME:
        if (!isNeedToShowExplorationWelcomePopUp()) break;
        collectibles.finalizeCurrentCollectedPack();
        openWindow("WND_EXPLORATION_WELCOME");
        break;
    case SWT_ENERGY_BANK_RESET: openWindow("WND_ENERGY_BANK_RESET"); break;
    case SWT_ENERGY_BANK_INTRO: openWindow("WND_ENERGY_BANK_INTRO"); break;
    case SWT_MEMORY_STORY_POPUP: windows.showMemStoryPopup(entry->params["name"].getString()); break;
    case SWT_BONUS_ENERGY: GuiManager::setupBonusEnergyWindow(); break;
    case SWT_SPECIAL_OFFER:
        if (isNeedToShowSpecialOfferPopUp()) openNotShownSOfferWindow(); // it may have been taken in the store meanwhile
        break;
    case SWT_SEASON_OFFER: windows.openSeasonOfferWnd(); break;
    case SWT_ENERGY_REMINDER:
        openWindow("WND_NOTIFICATIONS_ON_BIG");
        InventorySystem::getInstance().setNotificationEnergyShown();
        break;
    case SWT_ENERGY_BANK_CLAIM: openWindow("WND_ENERGY_BANK_CLAIM"); break;
    case SWT_LINK_TO_STORE: openStoreWindow({{"scroll_pos", "top"}}); break;
    case SWT_LINK_TO_HINTS: openStoreWindow({{"scroll_pos", "hints"}}); break;
    case SWT_LINK_EXPIRED: windows.showLinkExpiredErrorPopup(); break;
    case SWT_ACCOUNT_WELCOME: openWindow("WND_SABLEWRIGHT_ID_WELCOME"); break;
    default: break;
    }
    // Where nothing has opened, no closing will let the queue go on.
    if (!windows.isWindowActionRunning() && windows.getOpennedWindows().empty()) showNextStartingWindow();
}

void MainSessionGui::openNotShownSOfferWindow() {
    SOffersManager& offers = SOffersManager::getInstance();
    if (const SOfferObject* offer = offers.getUpdatableOffer())
        MetricEventsManager::getInstance().reportEvent(eMetricType::SPECIAL_OFFER_AUTO_OPEN, {{"offer_id", offer->getOfferID()}});
    openWindow("WND_SPECIAL_OFFER", BValue::Map{{"delay", DataManager::getInstance().getGameMainInfo().sofferWindowDelay}});
    offers.notifyOfferShown();
    if (GuiManager::getInstance().findWindow("WND_SPECIAL_OFFER")) pauseSession("WND_SPECIAL_OFFER");
}
