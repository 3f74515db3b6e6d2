#pragma once

#include "Classes/Gui/MainGuiTypes.h"
#include "corvel/value/BValue.h"
#include "engine/core/Geometry.h"
#include "engine/core/RefCounted.h"

#include <string>
#include <vector>

class CSPlayer;
class DialogElementsContainer;
class LockersTracker;
class MainSessionGuiListener;
class MemorySessionTimer;
class MSGTouchesLockProvider;
class ResourceAnimationListener;
class ResourceAnimator;
class SessionLogic;
class TutorialMainGuiProxy;
enum eHOMode : int;
enum ePhoneGuiScreenType : int;
struct sCollectibleInfo;
struct sSceneCutainShowInfo;
namespace engine {
class Node;
}

// The HUD as scripts, windows, tutorials and the phone see it; they get it from GuiManager::getMainGui.
// What concerns an element that isn't there does nothing, and answers null, false or the origin.
class IMainSessionGui {
public:
    virtual ~IMainSessionGui() = default;

    virtual void addMainGuiListener(MainSessionGuiListener* listener) = 0;
    virtual void delMainGuiListener(MainSessionGuiListener* listener) = 0;
    virtual void setTutorialProxy(TutorialMainGuiProxy* proxy) = 0;
    // Null between scenes.
    virtual SessionLogic* getSessionLogic() const = 0;

    // --- Elements
    virtual engine::Node* getGuiElement(eMainGuiElementID id) const = 0;
    virtual engine::Node* getEnergyBtnNode() const = 0;
    virtual engine::Node* getHintBtnNode() const = 0;
    virtual engine::Node* getShardsBtnNode() const = 0;
    virtual engine::Node* getChessBoardNode() const = 0;
    virtual engine::Node* getSubstrate() const = 0;
    virtual MemorySessionTimer* getMemoryTimer() const = 0;
    virtual ResourceAnimator* getResourceAnimator() const = 0;
    // A node that lives elsewhere takes part in the view states.
    virtual void addExternalGuiElement(eMainGuiElementID id, engine::Node* node) = 0;
    virtual void delExternalGuiElement(eMainGuiElementID id) = 0;
    // Further children, by id; the first under an id stays.
    virtual void addSecondaryNode(engine::RefPtr<engine::Node> node, const std::string& id) = 0;
    virtual engine::Node* getSecondaryNode(const std::string& id) const = 0;
    virtual void delSecondaryNode(const std::string& id) = 0;
    virtual void runActionTrackForGuiElements(const std::string& track) = 0;
    virtual void onDeviceOrientationChanged(bool delayed) = 0;

    // --- Where things are
    virtual engine::Vec2 getElementWorldPosition(eMainGuiElementID id) const = 0;
    virtual engine::Vec2 getPauseBtnWorldPos() const = 0; // the menu button
    virtual engine::Vec2 getPhoneBtnWorldPos() const = 0;
    virtual engine::Vec2 getHintBtnWorldPos() const = 0;
    virtual engine::Vec2 getTimeBoosterBtnWorldPos() const = 0;
    virtual engine::Vec2 getTimeBoosterCenterWorldPos() const = 0;
    virtual engine::Vec2 getEnergyLabelWorldPos() const = 0;
    virtual engine::Vec2 getMailButtonWorldPos() const = 0;
    virtual engine::Vec2 getShardsBtnWorldPos() const = 0;
    virtual engine::Vec2 getShardsIconWorldPos() const = 0;
    virtual engine::Vec2 getTicketsBtnWorldPos() const = 0;
    virtual engine::Vec2 getInvItemCellWorldPos(const std::string& itemID) const = 0;

    // --- Locks: of the whole HUD, of elements as the view states set them, and named ones on the inventory bar, the energy bar
    // and the hint buttons
    virtual void addLockProvider(MSGTouchesLockProvider* provider) = 0;
    virtual void delLockProvider(MSGTouchesLockProvider* provider) = 0;
    virtual bool isMainGuiLocked() const = 0;
    virtual void lockGuiElements() = 0;
    virtual void unlockGuiElements() = 0;
    virtual void lockGuiElement(eMainGuiElementID id) = 0;
    virtual void unlockGuiElement(eMainGuiElementID id) = 0;
    virtual void addGuiElementLock(eMainGuiElementID id, const std::string& name) = 0;
    virtual void delGuiElementLock(eMainGuiElementID id, const std::string& name) = 0;
    virtual void addGuiElementUniqueLock(eMainGuiElementID id, const std::string& name) = 0;
    virtual void delGuiElementUniqueLock(eMainGuiElementID id, const std::string& name) = 0;
    virtual LockersTracker* getHintButtonLockersTracker() const = 0;
    virtual LockersTracker* getInventoryBarLockersTracker() const = 0;
    virtual void ignoreLockersTrackerCallbacks(bool ignore) = 0;

    // --- View states. A switch takes its time, and is ignored while switching is locked.
    virtual eMainGuiViewState getCurrentMainGuiViewState() const = 0;
    virtual bool isMainGuiSwitchingViewState() const = 0;
    virtual bool isGuiElementInCurrentState(eMainGuiElementID id) const = 0;
    virtual void switchGuiViewToCustomState(const MainGuiElements& elements, const sGuiElemsActionsForSwitch& tracks = {}) = 0;
    virtual void switchGuiViewFromCustomState(const sGuiElemsActionsForSwitch& tracks = {}) = 0;
    virtual void lockGuiStateSwitch() = 0;
    virtual void unlockGuiStateSwitch() = 0;

    // --- The session stays paused while any reason is held.
    virtual void pauseSession(const std::string& reason) = 0;
    virtual void resumeSession(const std::string& reason) = 0;
    void pauseCurrentSession(const std::string& reason) { pauseSession(reason); }
    void resumeCurrentSession(const std::string& reason) { resumeSession(reason); }
    virtual bool isAutoPlayEnabled() const = 0;
    virtual void pauseAutoPlay() = 0;
    virtual void resumeAutoPlay() = 0;
    virtual void onFreezeStart() = 0;
    virtual void onFreezeFinish() = 0;

    // --- Dialogs, cutscenes and close-ups
    virtual DialogElementsContainer* getDialogElementsContainer() const = 0;
    virtual void setDialogElementsContainer(DialogElementsContainer* container) = 0;
    virtual void onBeforeDialogCreate(const std::string& dialogID) = 0;
    virtual void onDialogCreate(const std::string& dialogID) = 0;
    virtual void onDialogFinish(const std::string& dialogID) = 0;
    virtual void onDialogHistoryStartOpening() = 0;
    virtual void onDialogHistoryStartClosing() = 0;
    virtual void placeCSPlayer(CSPlayer* player) = 0;
    virtual void onCSOpen(const std::string& csID) = 0;
    virtual void onCSFinish(const std::string& csID) = 0;
    virtual void onCSDestroyed(const std::string& csID) = 0;
    virtual bool isCSRunning() const = 0;
    bool isAutoActionExist() const { return isCSRunning(); }
    virtual void onCUStartOpen(const std::string& closeupID) = 0;
    virtual void onCUClosed(const std::string& closeupID) = 0;
    virtual void onCUClosedFast(const std::string& closeupID) = 0;

    // --- Black-bar texts, one at a time
    // Without a duration it lasts as long as its voice. Answers how long it will show. A story text that it replaces reports its end.
    virtual float showBlackBar(const std::string& textID, float duration, bool reportPoints) = 0;
    virtual void removeBlackBar() = 0; // as its room goes
    virtual void removeBlackBarByID(const std::string& textID) = 0;
    virtual void skipCurrentBBT() = 0;
    virtual std::string getRunningBBT() const = 0; // empty while there is none
    virtual bool isBBTEnding() const = 0;          // while the listeners hear of it

    // --- Curtains, transitions and shades
    virtual void runSceneCurtain(const sSceneCutainShowInfo& info) = 0;
    virtual engine::Node* getSessionSceneCurtain() const = 0;
    virtual std::string getRuningCurtainID() const = 0;
    virtual void hideDelayedCurtain(const std::string& curtainID) = 0;
    virtual void runTransitionEffect(const std::string& effectID, const std::string& viewID) = 0;
    virtual const std::string& getCurrentlyRunningTransitionID() const = 0;
    virtual void addBlackout() = 0;
    virtual void delBlackout() = 0;
    virtual void changeBlackoutLayer(int localZ) = 0;
    virtual void createShadowUnderlay(int localZ = 0) = 0;
    virtual void delShadowUnderlay() = 0;

    // --- The phone
    // Waits for the end of a running switch of the view state.
    virtual void openPhone(ePhoneGuiScreenType screen, const BValue& params) = 0;
    virtual void onPhoneButtonPressed() = 0;
    virtual bool isPhoneGuiOpened() const = 0;
    virtual void lockPhoneButton() = 0;
    virtual void unlockPhoneButton() = 0;
    void setPhoneButtonEnabled(bool enabled) { enabled ? unlockPhoneButton() : lockPhoneButton(); }
    virtual void lockPhoneGuiLayer() = 0;
    virtual void unlockPhoneGuiLayer() = 0;
    // One that waits for its energy.
    virtual bool isExistNotFinishCameraTempalte() const = 0;
    virtual void finishNotFinishCameraTemplate() = 0;
    virtual engine::Vec2 getBtnCameraWorldPos() const = 0;
    virtual float getPhoneFrameScale() const = 0;
    virtual float getCommonMapScale() const = 0;
    virtual engine::Node* getMapLocationNode(const std::string& locationID) const = 0;
    virtual void scrollMapByOffset(const engine::Vec2& offset, float duration) = 0;
    virtual void switchMapState(int state, bool animated) = 0;
    virtual void customSwitchMapState(int state, float duration) = 0;
    virtual void setMapSwitchingLock(bool locked) = 0;
    virtual void setFastMapOpening(bool fast) = 0;
    virtual void lockChatsScrollInteraction(bool locked) = 0;
    virtual void scrollChatsScrollToTop(float duration) = 0;

    // --- The inventory bar
    virtual void setInventoryVisible(bool visible) = 0;
    virtual void updateInventoryBar() = 0;
    virtual void deselectCurrentInventoryBarItem() = 0;
    virtual void cancelInventoryItemDragging() = 0;
    virtual void showPickUpReceivedItemAnim() = 0;
    // For whoever wants to leave: one that still waits is shown at once. True while it is there to be taken.
    virtual bool insistOnReceivedItem() = 0;
    virtual void closeReceivedItemWindow() = 0;
    virtual bool isIntentoryItemInVisibleArea(const std::string& itemID) const = 0;
    virtual void scrollInventoryBarItemtoVisibleArea(const std::string& itemID, float duration) = 0;
    virtual void scrollMultipleInventoryBarItemstoVisibleArea(const std::vector<std::string>& itemIDs, float duration) = 0;

    // --- Hints and hidden objects. The HUD is locked from preparing a hint to running it.
    virtual void onHintButtonPressed() = 0;
    virtual void onHintsPrepare() = 0;
    virtual void onHintsRun() = 0;
    // The list of the way in which hidden objects are being played.
    virtual engine::Node* getHidenListBar() const = 0;
    virtual void putNodeToHiddenListBar(engine::Node* node, eHOMode mode) = 0;
    virtual void hideAllHOPanels() = 0;
    virtual void switchUIPanel() = 0;
    virtual void runLuckyAnimation(const engine::Vec2& worldPosition) = 0;

    // --- Counters: running one lets it count again
    virtual void setupCountActionTimeForEnergyBar(float seconds) = 0;
    virtual void setMailButtonEnabled(bool enabled) = 0;
    virtual void runEnergyBarLighting() = 0;
    virtual void stopEnergyBarLighting() = 0;
    virtual void runShardsBtnAnimation() = 0;
    virtual void stopShardsBtnAnimation() = 0;
    virtual void runBoosterBtnAnimation() = 0;
    virtual void runTicketsBtnAnimation() = 0;
    virtual void runHintsBtnAnimation() = 0;
    virtual void stopHintsBtnAnimation() = 0;
    virtual void lightHintButton() = 0;
    virtual void lightTimeBoosterButton(bool withAd) = 0;

    // --- Badges, and the mark on the menu button. Badges of achievements wait while a lock is held.
    virtual void addInfoBadgeLock(const std::string& name) = 0;
    virtual void delInfoBadgeLock(const std::string& name) = 0;
    virtual void showCollectibleBadge(const sCollectibleInfo* info) = 0;
    virtual void runCollectibleFlyAnimation(const engine::Vec2& worldPosition, ResourceAnimationListener* listener) = 0;
    virtual void runMenuBtnUpscale(float duration) = 0;
    virtual void updateNotificationMarks() = 0;
    virtual void showNotificationMark() = 0;

    // --- Windows that are due when a scene has settled
    virtual void checkAvailableStartingWindows() = 0;
    virtual void checkNeedToShowWindowsByInGameLink(bool handleNow) = 0;
    virtual void requestStartingWindowHandling() = 0;
    virtual void showMemoriesStoryPopup() = 0;

    // --- The store
    virtual void setLastBoughtOfferPanel(engine::Node* panel) = 0;
    virtual engine::Node* getLastBoughtOfferPanel() const = 0;
    virtual std::string getLastBoughtOfferPanelName() const = 0;
    virtual bool isOnlyBuyOffersShown() const = 0;

    // --- The memories, and the window that ends their hidden-object game
    virtual void showAnimMemoriesMapUI(bool fast) = 0;
    virtual float getMemCompletePopupScale() const = 0;
    virtual void setMemCompletePopupBlackoutVisible(bool visible, float duration) = 0;
    virtual engine::Vec2 getBigShardFinalDestPosition() const = 0;
    virtual void runShardAmountLabelAnimation() = 0;
    virtual float getShardAmountLabelAnimationDuration() const = 0;
};
