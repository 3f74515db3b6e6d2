/*
 * Shows badges for completed achievements and taken collectibles, and keeps the mark on the menu
 * button. If the special offer's button is in the way, the HUD first goes to a custom state
 * without it, whose unique ID says which kind of badge is waiting; otherwise the badge shows at
 * once. When the badge has hidden, the HUD returns to the state beneath. Clicks on a badge open
 * the window that belongs to its type, together with the pause window.
 */
#include "Classes/Hud/MainSessionGui.h"

#include "Classes/Achievements/AchievementObject.h"
#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Achievements/Collectibles/CollectibleInfo.h"
#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Hud/Buttons/InfoBadge.h"
#include "Classes/Inventory/ResourceAnimator.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Offers/SpecialOfferButton.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Tutorials/TutorialMainGuiProxy.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/scene/Stage.h"

#include <cfloat>

using engine::Node;

namespace {

// Both must contain "INFO_BADGE", by which isBadgeStateOn knows a custom state made for badges
// from any other.
const std::string collectiblesState = "INFO_BADGE_COLLECTIBLES", achievementsState = "INFO_BADGE_ACHIEVEMENT";

} // namespace

// --- When badges may show

void MainSessionGui::waitForSceneStateChange() {
    // Stopped first, so that a new call begins the wait afresh.
    sceneStateTimer_.stop();
    sceneStateTimer_.setListener(this);
    sceneStateTimer_.start("WAIT_GUI_SWITCH", 1);
}

void MainSessionGui::delInfoBadgeLock(const std::string& name) {
    // Taking the lock away shows nothing by itself. The wait restarts even if there was no lock of
    // that name.
    infoBadgeLocks_.erase(name);
    waitForSceneStateChange();
}

void MainSessionGui::checkAchievementBadgeShowCondition() {
    const eMainGuiViewState state = switcher_.getCurrentViewState();
    // Needs an achievement to show, no lock by any name, and a scene that has appeared.
    if (!AchievementsManager::getInstance().hasCompletedDirtyAchievements() || !infoBadgeLocks_.empty() || !sceneAppeared_) return;
    if (state != MGVS_LOCATION && state != MGVS_DIALOG && state != MGVS_CUSTOM) return;
    // During a switch badges have to wait, unless the switch leads to their own state.
    if (switcher_.isSwitcherInProgress() && !isBadgeStateOn()) return;
    isOfferInTheWayOfBadges() ? switchMainGuiToCustomStateForInfoBadge(achievementsState) : showBadgesForWaitingAchievements();
}

bool MainSessionGui::isBadgeStateOn() const { return switcher_.getCurrentStateUniqueID().find("INFO_BADGE") != std::string::npos; }

// Badges slide in where its button stands.
bool MainSessionGui::isOfferInTheWayOfBadges() const {
    const auto* offer = getElement<SpecialOfferButton>(MGE_BTN_SOFFER);
    // Once the badge state is on, the offer no longer counts as in the way, or the HUD would be
    // asked for the same state again.
    return offer && offer->isVisible() && isGuiElementInCurrentState(MGE_BTN_SOFFER) && !isBadgeStateOn();
}

void MainSessionGui::switchMainGuiToCustomStateForInfoBadge(const std::string& uniqueID) {
    MainGuiElements elements = switcher_.getCurrentStateVisibleElements();
    elements.erase(MGE_BTN_SOFFER);
    switcher_.switchViewToCustomState(elements);
    // Set after the request, since a switch starts with an empty ID. If the switch has ended
    // within that call, its end was reported before this ID was there, hence the direct call
    // below.
    switcher_.setCurrentStateUniqueID(uniqueID);
    // Else they show at the end of the switch.
    if (!switcher_.isSwitcherInProgress()) showBadgesOfState();
}

// --- Showing them

void MainSessionGui::showBadgesOfState() {
    const sCollectibleInfo* taken = CollectiblesManager::getInstance().getLastTakenCollectibleInfo();
    // Any ID but the one for collectibles leads to the waiting achievements.
    switcher_.getCurrentStateUniqueID() == collectiblesState ? showCollectibleBadgeInternally(taken) : showBadgesForWaitingAchievements();
}

void MainSessionGui::showBadgesForWaitingAchievements() {
    AchievementsManager& achievements = AchievementsManager::getInstance();
    bool shown = false;
    // Runs over a copy, so the loop stays valid if a call within it changes the manager's list.
    for (AchievementObject* achievement : std::list(achievements.getCompletedDirtyList())) {
        if (!achievement) continue;
        showAchievementBadge(achievement);
        achievement->flushProgress();
        shown = true;
    }
    // One mark for the whole batch: three achievements give three badges but a single animation on
    // the menu button.
    if (shown) showNotificationMark();
    achievements.updateDirtyList();
}

void MainSessionGui::showAchievementBadge(const AchievementObject* achievement) {
    if (auto* badge = getElement<InfoBadge>(MGE_INFO_BADGE)) badge->showAchievementBadge(achievement);
    if (tutorialProxy_) tutorialProxy_->onInfoBadgeShowAnimStart();
}

void MainSessionGui::showCollectibleBadge(const sCollectibleInfo* info) {
    if (info) delInfoBadgeLock(info->id); // now: a dialog, or the next piece, may take the badge's place
    // On the way through the custom state info isn't handed on. showBadgesOfState asks the manager
    // for the last collectible taken, so that one must not be reset before its badge shows.
    isOfferInTheWayOfBadges() ? switchMainGuiToCustomStateForInfoBadge(collectiblesState) : showCollectibleBadgeInternally(info);
    if (tutorialProxy_) tutorialProxy_->onInfoBadgeShowAnimStart();
}

void MainSessionGui::showCollectibleBadgeInternally(const sCollectibleInfo* info) {
    auto* badge = getElement<InfoBadge>(MGE_INFO_BADGE);
    if (!badge || !info) return;
    badge->showCollectibleBadge(info);
    // Waiting achievements use the same occasion, which spares them a custom state of their own.
    showBadgesForWaitingAchievements();
    CollectiblesManager& collectibles = CollectiblesManager::getInstance();
    // Comes after the badge has been given info, which may be the very pointer that the manager
    // handed out.
    collectibles.resetLastTakenCollectibleInfo();

    // The room gives this lock back when the badge has gone, and presents the pack.
    const sGamePartInfo* part = DataManager::getInstance().getGamePartInfo(PlayerProfile::getInstance().getCurrentGamePart());
    // Only for a collected pack that isn't finalized yet, in a game part that wants it announced,
    // and with a session to lock.
    if (collectibles.getNotFinalizedCollectedPack() && part && part->notifyOnPackCollected && session()) session()->addUniqueTouchLock("PACK_COLLECTED_WAIT");
}

void MainSessionGui::hideShownBadges() {
    auto* badge = getElement<InfoBadge>(MGE_INFO_BADGE);
    if (!badge) return;
    badge->hideCurrentlyShownBadges(eBadgeType::COLLECTIBLE);
    badge->hideCurrentlyShownBadges(eBadgeType::ACHIEVEMENT);
}

void MainSessionGui::onCurrentlyShownBadgeFinishHide() {
    // A custom state that was set up for something else stays.
    if (isBadgeStateOn()) switcher_.switchViewFromCustomState();
    if (tutorialProxy_) tutorialProxy_->onInfoBadgeHideAnimFinish();
    notifyListeners(&MainSessionGuiListener::onCurrentlyShownBadgeFinishHide);
}

void MainSessionGui::onBadgeClicked(eBadgeType type) {
    const auto* badge = getElement<InfoBadge>(MGE_INFO_BADGE);
    if (!badge) return;
    const bool isAchievement = type == eBadgeType::ACHIEVEMENT;
    const std::string window = isAchievement ? "WND_ACHIEVEMENTS" : "WND_COLLECTIBLES";
    // The collection is read from the badge before hideShownBadges, after which the badge need no
    // longer know it.
    const BValue::Map params = isAchievement ? BValue::Map() : BValue::Map{{"start_collection_id", badge->getCollectionID()}};
    hideShownBadges();
    // As soon as the badge has gone, the pack's own window leads on to the collections.
    CollectiblesManager& collectibles = CollectiblesManager::getInstance();
    // Achievements, and collectibles without such a pack, go on to the windows below.
    if (!isAchievement && collectibles.isExplorationModeOn() && collectibles.getNotFinalizedCollectedPack()) return;
    const BValue::Map pause = {{"show_labels_near_buttons", false}, {"highlighted_windows_buttons", BValue::Vector{window}}};
    // The pause window opens along with the other one and highlights the button that belongs to
    // it.
    openWindowsSimultaneously({{"WND_PAUSE", pause}, {window, params}});
}

// --- The menu button, behind which achievements and collectibles are kept

void MainSessionGui::updateNotificationMarks() {
    Node* mark = NodeHelper::getChild("notification", getGuiElement(MGE_BTN_MENU));
    if (!mark) return;
    // Any one of the three is enough to show the mark.
    mark->setVisible(CollectiblesManager::getInstance().isThereAnyCollectionsReadyForClaim() ||
                     AchievementsManager::getInstance().areThereFulfilledAchievements() || offerServices::isAccountOnOffer());
}

void MainSessionGui::showNotificationMark() {
    Node* mark = NodeHelper::getChild("notification", getGuiElement(MGE_BTN_MENU));
    if (!mark) return;
    // Visibility is read before it is set below: a mark that shows already plays "added_new", a
    // new one plays "show".
    playNodeActionTrack(mark, mark->isVisible() ? "added_new" : "show");
    mark->setVisible(true);
}

// From any thread; so it is whichever HUD there is by then that hears.
void MainSessionGui::onSablewrightIDInfoUpdated() {
    engine::Stage::get().scheduler().post([] {
        if (IMainSessionGui* hud = GuiManager::getInstance().getMainGui()) hud->updateNotificationMarks();
    });
}

void MainSessionGui::runCollectibleFlyAnimation(const engine::Vec2& worldPosition, ResourceAnimationListener* listener) {
    if (resourceAnimator_) resourceAnimator_->runAnimation(listener, true, eGivenResourceType::COLLECTIBLE, false, worldPosition, getPauseBtnWorldPos());
}

void MainSessionGui::runMenuBtnUpscale(float duration) {
    constexpr int upscaleTag = 1001;
    Node* button = getGuiElement(MGE_BTN_MENU);
    // A second one would take the swollen size for the normal one.
    if (!button || duration <= FLT_EPSILON || button->getActionByTag(upscaleTag)) return;
    const sGameMainInfo& tuning = DataManager::getInstance().getGameMainInfo();
    // The scale at rest, to which the second half returns. With a scale of 0.8 and a factor of 1.5
    // the button grows to 1.2 and shrinks back to 0.8.
    const float scale = button->getScale();
    // The tag goes on the whole sequence, so the check above finds it until the button is back at
    // its own size.
    button->runAction(engine::sequence(engine::scaleTo(duration, scale * tuning.menuButtonScaleOnTakeCollectible),
                                       engine::scaleTo(tuning.menuButtonDownscaleDurationOnTakeCollectible, scale)))->setTag(upscaleTag);
}
