#pragma once

#include "Classes/Achievements/AchievementsManagerListener.h"
#include "Classes/Cutscenes/Transitions/TransitionEffectListener.h"
#include "Classes/Data/SceneInfo.h"
#include "Classes/Director/GameDirectorListener.h"
#include "Classes/Director/SimpleTimer.h"
#include "Classes/Gui/BaseGuiLayer.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Gui/Locks/LockersTracker.h"
#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Gui/SessionWidgetsActionsController.h"
#include "Classes/Gui/StartingWindowsHandler.h"
#include "Classes/Hud/Buttons/InfoBadgeListener.h"
#include "Classes/Hud/MSGLocker.h"
#include "Classes/Hud/MSGViewStateSwitcher.h"
#include "Classes/Hud/MSGViewStateSwitcherListener.h"
#include "Classes/Inventory/InventoryBarListener.h"
#include "Classes/Inventory/InventorySystemListener.h"
#include "Classes/Offers/SeasonWindowListener.h"
#include "Classes/Phone/PhoneGuiListener.h"
#include "Classes/Quests/QuestsVisualisationOrderControllerListener.h"
#include "Classes/SceneTools/BlackBarListener.h"
#include "Classes/SceneTools/SceneCurtainListener.h"
#include "Classes/Story/StoryLineListener.h"
#include "Classes/Tutorials/TutorialsSystemListener.h"

#include <map>
#include <optional>
#include <set>

class GameSession;
class HOMemories;
class InventoryBar;
class MemoriesHOCompletePopup;
class OffersPanel;
class PhoneGui;
class SessionVisualModifier;
enum eDeviceOrientation : int;

// The HUD, and the go-between of all that lies over an open scene: it passes on what one asks of another, lets the rest make way,
// and tells scripts and tutorials. It is built once from the view "UI_SCENE" and outlives the sessions. IMainSessionGui explains
// what most callers use. Who decides what:
//
//   which elements show in a room, in a dialog, under the phone    MSGViewStateSwitcher::setupViewStatesData
//   and when these change                                          the source of whatever opens or closes
//   what the story hasn't unlocked yet                             Scenes.cpp, isElementAllowed
//   who pauses the session, and what else each window does here    Windows.cpp, reactionsTo: a table by window
//   who keeps the HUD from being touched                           MSGLocker; single elements: Locks.cpp
//   how long a text shows                                          BlackBarNode::calculateShowTime
//   what takes a text away early                                   a tap, BlackBarNode::onTapped; whoever calls skipBBT, stopBlackBar or removeBlackBar
//   dialogs, comics, close-ups, texts, curtains                    Overlays.cpp
//   opening the phone, and what it reports                         Phone.cpp
//   received items, the inventory bar, the quest panel             Items.cpp
//   what greets a player who has just arrived                      StartingWindows.cpp, checkAvailableStartingWindows
//   when achievements and collectibles are announced               Badges.cpp
//   what the HUD's buttons do                                      Buttons.cpp; the menu behind one: Windows/PauseWindow.cpp
//   energy and its timer                                           Counters.cpp
//   the lists of a search, and the memories' map                   HiddenObjects.cpp
class MainSessionGui : public BaseGuiLayer,
                       public IMainSessionGui,
                       public LockersTracker,
                       public StartingWindowsHandler,
                       public SessionWidgetsActionsController,
                       public InventoryBarListener,
                       public InventorySystemListener,
                       public SceneCurtainListener,
                       public PhoneGuiListener,
                       public BlackBarListener,
                       public StoryLineListener,
                       public MSGViewStateSwitcherListener,
                       public QuestsVisualisationOrderControllerListener,
                       public TransitionEffectListener,
                       public InfoBadgeListener,
                       public SimpleTimerListener,
                       public AchievementsManagerListener,
                       public SeasonWindowListener,
                       public GameDirectorListener,
                       public TutorialsSystemListener {
public:
    explicit MainSessionGui(const std::string& viewName);

    // --- For the window manager. From closing to the end of the next appearance the HUD is locked; both answer their duration.
    void releaseMainGui();
    void attachSessionLogic(SessionLogic* logic);
    void detachSessionLogic();
    float animateSceneAppearance(eSceneType type);
    float animateSceneClosing(eSceneType type);
    void onWindowActionStart() { locker_.lockFor("WINDOW_ACTION"); }
    void onWindowActionFinish() { locker_.unlockFor("WINDOW_ACTION"); }

    // --- How things stand
    const std::vector<std::string>& getOpenCloseups() const { return openCloseups_; }
    const std::set<std::string>& getPauseReasons() const { return pauseReasons_; }
    // Who keeps the whole HUD locked, and what is held on the inventory bar, the energy bar or a hint button; for people to read.
    std::vector<std::string> getLockHolders() const { return locker_.getLockHolders(); }
    std::vector<std::string> getGuiElementLockNames(eMainGuiElementID id) const;
    // Null while no text shows.
    BlackBarNode* getBlackBar() const;
    PhoneGui* getPhoneGui() const { return phone_.get(); }
    SessionVisualModifier* getVisualModifier() const { return visualModifier_.get(); }
    MSGViewStateSwitcher& getViewStateSwitcher() { return switcher_; }

    // --- Elements
    static eMainGuiElementID getElementEnumFromStr(std::string_view name);
    static std::string getElementStrFromEnum(eMainGuiElementID id);
    template <class Element> Element* getElement(eMainGuiElementID id) const { return dynamic_cast<Element*>(getGuiElement(id)); }
    // As far as the story allows. Its opacity is left to a track.
    void showElement(eMainGuiElementID id);
    void hideElement(eMainGuiElementID id);
    void setGuiElementLocked(eMainGuiElementID id, bool locked);
    void setAllElementsLocked(bool locked);
    void setIBItemDragTutorialModeEnabled(bool enabled);
    engine::Node* getHOMemoriesUI(eHOMode mode, const std::string& childName) const;
    std::string getUINodeIDForHOModifier() const;
    static void playNodeActionTrack(engine::Node* node, const std::string& track);
    // For the locker alone.
    void lockGuiLayer();
    void unlockGuiLayer();

    // --- The black-bar text
    void skipBBT();
    void pauseBBT();
    bool isBBTRunning() const;
    std::string getRunningBBT() const override;
    bool isBBTEnding() const override { return isBBTEnding_; }

    // --- The store, and links to it
    void openShop(bool);
    void openStoreWindow(const BValue::Map& params);
    void handleDeepLinkInternal(const std::vector<std::string>& parts);

    // --- IMainSessionGui
    void addMainGuiListener(MainSessionGuiListener* listener) override { listeners_.add(listener); }
    void delMainGuiListener(MainSessionGuiListener* listener) override { listeners_.remove(listener); }
    void setTutorialProxy(TutorialMainGuiProxy* proxy) override;
    SessionLogic* getSessionLogic() const override { return sessionLogic_; }

    engine::Node* getGuiElement(eMainGuiElementID id) const override;
    engine::Node* getEnergyBtnNode() const override { return getGuiElement(MGE_BTN_ENERGY); }
    engine::Node* getHintBtnNode() const override { return getGuiElement(MGE_BTN_HINT); }
    engine::Node* getShardsBtnNode() const override { return getGuiElement(MGE_BTN_SHARDS); }
    engine::Node* getChessBoardNode() const override { return getGuiElement(MGE_CHESS_BOARD); }
    engine::Node* getSubstrate() const override { return substrate_.get(); }
    MemorySessionTimer* getMemoryTimer() const override;
    ResourceAnimator* getResourceAnimator() const override { return resourceAnimator_.get(); }
    void addExternalGuiElement(eMainGuiElementID id, engine::Node* node) override;
    void delExternalGuiElement(eMainGuiElementID id) override { elements_.erase(id); }
    void addSecondaryNode(engine::RefPtr<engine::Node> node, const std::string& id) override;
    engine::Node* getSecondaryNode(const std::string& id) const override;
    void delSecondaryNode(const std::string& id) override;
    void runActionTrackForGuiElements(const std::string& track) override;
    void onDeviceOrientationChanged(bool delayed) override { processCurrentDeviceOrientation(delayed, false); }

    engine::Vec2 getElementWorldPosition(eMainGuiElementID id) const override;
    engine::Vec2 getPauseBtnWorldPos() const override { return getElementWorldPosition(MGE_BTN_MENU); }
    engine::Vec2 getPhoneBtnWorldPos() const override { return getElementWorldPosition(MGE_BTN_PHONE); }
    engine::Vec2 getHintBtnWorldPos() const override { return getElementWorldPosition(MGE_BTN_HINT); }
    engine::Vec2 getTimeBoosterBtnWorldPos() const override { return getElementWorldPosition(MGE_BTN_TIME_BOOST); }
    engine::Vec2 getTimeBoosterCenterWorldPos() const override { return getChildWorldPos(MGE_BTN_TIME_BOOST, "fly_center"); }
    engine::Vec2 getEnergyLabelWorldPos() const override { return getChildWorldPos(MGE_BTN_ENERGY, "energy_icon_pos"); }
    engine::Vec2 getMailButtonWorldPos() const override { return getChildWorldPos(MGE_BTN_ENERGY, "btn_mail"); }
    engine::Vec2 getShardsBtnWorldPos() const override { return getElementWorldPosition(MGE_BTN_SHARDS); }
    engine::Vec2 getShardsIconWorldPos() const override { return getChildWorldPos(MGE_BTN_SHARDS, "shard_icon_pos"); }
    engine::Vec2 getTicketsBtnWorldPos() const override { return getElementWorldPosition(MGE_BTN_TICKET); }
    engine::Vec2 getInvItemCellWorldPos(const std::string& itemID) const override;

    void addLockProvider(MSGTouchesLockProvider* provider) override { locker_.addLockProvider(provider); }
    void delLockProvider(MSGTouchesLockProvider* provider) override { locker_.delLockProvider(provider); }
    bool isMainGuiLocked() const override { return locker_.isMainGuiLocked(); }
    void lockGuiElements() override { setAllElementsLocked(true); }
    void unlockGuiElements() override { setAllElementsLocked(false); }
    void lockGuiElement(eMainGuiElementID id) override { setGuiElementLocked(id, true); }
    void unlockGuiElement(eMainGuiElementID id) override { setGuiElementLocked(id, false); }
    void addGuiElementLock(eMainGuiElementID id, const std::string& name) override;
    void delGuiElementLock(eMainGuiElementID id, const std::string& name) override;
    void addGuiElementUniqueLock(eMainGuiElementID id, const std::string& name) override;
    void delGuiElementUniqueLock(eMainGuiElementID id, const std::string& name) override;
    LockersTracker* getHintButtonLockersTracker() const override;
    LockersTracker* getInventoryBarLockersTracker() const override;
    void ignoreLockersTrackerCallbacks(bool ignore) override { ignoreLockersTracker_ = ignore; }

    eMainGuiViewState getCurrentMainGuiViewState() const override { return switcher_.getCurrentViewState(); }
    bool isMainGuiSwitchingViewState() const override { return switcher_.isSwitcherInProgress(); }
    bool isGuiElementInCurrentState(eMainGuiElementID id) const override { return switcher_.getCurrentStateVisibleElements().contains(id); }
    void switchGuiViewToCustomState(const MainGuiElements& elements, const sGuiElemsActionsForSwitch& tracks = {}) override;
    void switchGuiViewFromCustomState(const sGuiElemsActionsForSwitch& tracks = {}) override;
    void lockGuiStateSwitch() override { switcher_.lockStateSwitch(); }
    void unlockGuiStateSwitch() override { switcher_.unlockStateSwitch(); }

    void pauseSession(const std::string& reason) override;
    void resumeSession(const std::string& reason) override;
    bool isAutoPlayEnabled() const override { return autoPlayEnabled_; }
    void pauseAutoPlay() override { autoPlayEnabled_ = false; }
    void resumeAutoPlay() override;
    void onFreezeStart() override;
    void onFreezeFinish() override;

    DialogElementsContainer* getDialogElementsContainer() const override { return dialogs_.get(); }
    void setDialogElementsContainer(DialogElementsContainer* container) override;
    void onBeforeDialogCreate(const std::string& dialogID) override;
    void onDialogCreate(const std::string& dialogID) override {}
    void onDialogFinish(const std::string& dialogID) override;
    void onDialogHistoryStartOpening() override;
    void onDialogHistoryStartClosing() override;
    void placeCSPlayer(CSPlayer* player) override;
    void onCSOpen(const std::string& csID) override;
    void onCSFinish(const std::string& csID) override;
    void onCSDestroyed(const std::string& csID) override;
    bool isCSRunning() const override { return csRunning_; }
    void onCUStartOpen(const std::string& closeupID) override;
    void onCUClosed(const std::string& closeupID) override;
    void onCUClosedFast(const std::string& closeupID) override;

    float showBlackBar(const std::string& textID, float duration, bool reportPoints) override;
    void removeBlackBar() override;
    void removeBlackBarByID(const std::string& textID) override;
    void skipCurrentBBT() override { skipBBT(); }

    void runSceneCurtain(const sSceneCutainShowInfo& info) override;
    engine::Node* getSessionSceneCurtain() const override { return getGuiElement(MGE_SCENE_CURTAIN); }
    std::string getRuningCurtainID() const override;
    void hideDelayedCurtain(const std::string& curtainID) override;
    void runTransitionEffect(const std::string& effectID, const std::string& viewID) override;
    const std::string& getCurrentlyRunningTransitionID() const override { return transitionID_; }
    void addBlackout() override;
    void delBlackout() override;
    void changeBlackoutLayer(int localZ) override;
    void createShadowUnderlay(int localZ = 0) override;
    void delShadowUnderlay() override;

    void openPhone(ePhoneGuiScreenType screen, const BValue& params) override;
    void onPhoneButtonPressed() override;
    bool isPhoneGuiOpened() const override;
    void lockPhoneButton() override;
    void unlockPhoneButton() override;
    void lockPhoneGuiLayer() override;
    void unlockPhoneGuiLayer() override;
    bool isExistNotFinishCameraTempalte() const override { return unpaidCameraRequest_.has_value(); }
    void finishNotFinishCameraTemplate() override;
    engine::Vec2 getBtnCameraWorldPos() const override;
    float getPhoneFrameScale() const override;
    float getCommonMapScale() const override;
    engine::Node* getMapLocationNode(const std::string& locationID) const override;
    void scrollMapByOffset(const engine::Vec2& offset, float duration) override;
    void switchMapState(int state, bool animated) override;
    void customSwitchMapState(int state, float duration) override;
    void setMapSwitchingLock(bool locked) override;
    void setFastMapOpening(bool fast) override;
    void lockChatsScrollInteraction(bool locked) override;
    void scrollChatsScrollToTop(float duration) override;

    void setInventoryVisible(bool visible) override;
    void updateInventoryBar() override;
    void deselectCurrentInventoryBarItem() override;
    void cancelInventoryItemDragging() override;
    void showPickUpReceivedItemAnim() override;
    bool insistOnReceivedItem() override;
    void closeReceivedItemWindow() override;
    bool isIntentoryItemInVisibleArea(const std::string& itemID) const override;
    void scrollInventoryBarItemtoVisibleArea(const std::string& itemID, float duration) override;
    void scrollMultipleInventoryBarItemstoVisibleArea(const std::vector<std::string>& itemIDs, float duration) override;

    void onHintButtonPressed() override;
    void onHintsPrepare() override { locker_.lockFor("HINT"); }
    void onHintsRun() override { locker_.unlockFor("HINT"); }
    engine::Node* getHidenListBar() const override;
    void putNodeToHiddenListBar(engine::Node* node, eHOMode mode) override;
    void hideAllHOPanels() override;
    void switchUIPanel() override {}
    void runLuckyAnimation(const engine::Vec2& worldPosition) override;

    void setupCountActionTimeForEnergyBar(float seconds) override;
    void setMailButtonEnabled(bool enabled) override;
    void runEnergyBarLighting() override;
    void stopEnergyBarLighting() override { playElementTrack(MGE_BTN_ENERGY, "light_stop"); }
    void runShardsBtnAnimation() override;
    void stopShardsBtnAnimation() override { playElementTrack(MGE_BTN_SHARDS, "light_stop"); }
    void runBoosterBtnAnimation() override { resumeCounting(MGE_BTN_TIME_BOOST); }
    void runTicketsBtnAnimation() override { resumeCounting(MGE_BTN_TICKET); }
    void runHintsBtnAnimation() override { resumeCounting(MGE_BTN_HINT); }
    void stopHintsBtnAnimation() override {}
    void lightHintButton() override;
    void lightTimeBoosterButton(bool withAd) override;

    void addInfoBadgeLock(const std::string& name) override { infoBadgeLocks_.insert(name); }
    void delInfoBadgeLock(const std::string& name) override;
    void showCollectibleBadge(const sCollectibleInfo* info) override;
    void runCollectibleFlyAnimation(const engine::Vec2& worldPosition, ResourceAnimationListener* listener) override;
    void runMenuBtnUpscale(float duration) override;
    void updateNotificationMarks() override;
    void showNotificationMark() override;

    void checkAvailableStartingWindows() override;
    void checkNeedToShowWindowsByInGameLink(bool handleNow) override;
    void requestStartingWindowHandling() override { requestNextStartingWindowHandling(); }
    void showMemoriesStoryPopup() override;

    void setLastBoughtOfferPanel(engine::Node* panel) override;
    engine::Node* getLastBoughtOfferPanel() const override;
    std::string getLastBoughtOfferPanelName() const override;
    bool isOnlyBuyOffersShown() const override;

    void showAnimMemoriesMapUI(bool fast) override;
    float getMemCompletePopupScale() const override;
    void setMemCompletePopupBlackoutVisible(bool visible, float duration) override;
    engine::Vec2 getBigShardFinalDestPosition() const override;
    void runShardAmountLabelAnimation() override;
    float getShardAmountLabelAnimationDuration() const override;

protected:
    ~MainSessionGui() override;

private:
    struct PhoneRequest {
        ePhoneGuiScreenType screen;
        BValue params;
    };

    // What the HUD does at the moments of one window's life.
    struct WindowReactions;

    template <class... Parameters, class... Arguments>
    void notifyListeners(void (MainSessionGuiListener::*event)(Parameters...), const Arguments&... arguments) {
        const engine::RefPtr<engine::Node> alive(this);
        listeners_.each([&](MainSessionGuiListener& listener) { (listener.*event)(arguments...); });
    }

    // In the HUD's own time, so never after its end.
    void runAfter(float seconds, std::function<void()> function);
    void placeInMiddle(engine::Node& node, int localZ);
    void playElementTrack(eMainGuiElementID id, const std::string& track) { playNodeActionTrack(getGuiElement(id), track); }
    void setElementZOrder(eMainGuiElementID id, int localZ);
    engine::Vec2 getChildWorldPos(eMainGuiElementID id, const std::string& child) const;
    InventoryBar* inventoryBar() const;
    GameSession* session() const;
    HOMemories* memoriesGame() const;
    bool isInLocation() const;
    bool isDialogActive() const;

    // --- MainSessionGui.cpp: being built, and laid out
    engine::RefPtr<engine::Node> onCreateNodeHook(const Path& parents, sBGDNodeInfo& info, const std::string& skin) override;
    void onNodeConstructed(engine::Node* node) override;
    bool onNodeSkipped(const Path& parents, sBGDNodeInfo& info, const std::string& skin) override;
    void onSetupCompleted() override;
    engine::RefPtr<engine::Node> createInventoryBar(sBGDNodeInfo& info);
    engine::RefPtr<engine::Node> createEnergyBar(const sBGDNodeInfo& info);
    engine::RefPtr<engine::Node> createHintButton(const sBGDNodeInfo& info);
    void setupElements();
    void placeQuitWindow();
    void leaveServices();
    void changeElementsPos();
    void processCurrentDeviceOrientation(bool delayed, bool assumeLeft);
    void setupUIOrientation(eDeviceOrientation orientation);
    void setupUIOrientationDelayed(eDeviceOrientation orientation);

    // --- Locks.cpp: locks and view states
    void onLocked() override;
    void onUnlocked() override;
    TrackedLocker* elementLocker(eMainGuiElementID id);
    void savePreviousViewState(const std::string& key);
    eMainGuiViewState getStateToReturnTo() const;
    eMainGuiViewState getSavedPauseWindowState() const;
    void onMSGViewStateSwitcherStart(eMainGuiViewState previous, eMainGuiViewState current) override;
    void onMSGViewStateSwitcherEnded(eMainGuiViewState current, eMainGuiViewState previous) override;

    // --- Scenes.cpp
    static eMainGuiViewState stateOfScene(eSceneType type, eMainGuiViewState otherwise);
    void switchToStateOfScene(eSceneType type);
    void onAnimateSceneAppearanceEnded();
    void createSubstrate();
    bool isElementAllowed(eMainGuiElementID id) const;
    void onStoryPointReached(const std::string& point) override;
    bool checkNotFinishedStoryActions() override;
    void processNotFinishedStoryActions() override;

    // --- Overlays.cpp
    void freeInventoryBarAfterCS();
    void createUnloadedBeforeCSWindowsAndRemoveCurtain();
    void stopBlackBar();
    void determineIfBlackBarKeepsTaps();
    void holdTextForQuestion();
    void endPauseOfBBT();
    void onBBTStarted(const std::string& textID) override;
    void onBBTDelayStarted(const std::string& textID) override;
    void onBBTFinished(BlackBarNode* bar, const std::string& textID) override;
    void onSceneCurtainFadeInFinish(const std::string& curtainID) override;
    void onSceneCurtainFadeOutBegin(const std::string& curtainID) override;
    void onSceneCurtainFadeOutFinish(const std::string& curtainID) override;
    void onTransitionEffectShowFinish(const std::string& effectID) override;
    void onTransitionEffectHideBegin(const std::string& effectID) override;
    void onTransitionEffectFinish(const std::string& effectID) override;
    void removeOverlay(eMainGuiElementID id);

    // --- Phone.cpp
    void openCamera(const BValue& params);
    void onPhoneStartOpen() override;
    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue& params) override;
    void onPhoneStartClose(float seconds) override;
    void onPhoneFinishClose() override;
    void onPhoneReceiveFirstNotification() override;
    void onPhoneReceiveSecondaryNotification() override;
    void onPhoneFinishAllNotifications() override;
    void onPhoneGuiBtnPressed(ePhoneGuiButtonID button) override;
    void onPhoneSectionClick(const std::string& section) override;
    void onJournalScreenStartScroll() override;
    void onJournalPhotoOpenBig() override;
    void onCameraTemplateFinish(const std::string& templateID) override;
    void onCameraAllPhotoCaptured() override;
    void onBtnCameraClickedSuccessful() override;
    void onAllCameraPhotosStartFly() override;
    void onAllCameraPhotosFinishFly() override;
    void onBlurStarted(BlurNode* node) override;
    void onUnblurStarted(BlurNode* node) override;
    void onBlurFinished(BlurNode* node) override;
    void onUnblurFinished(BlurNode* node) override;
    void onMapStartOpeningAnimation() override;
    void onMapFinishOpeningAnimation() override;
    void onMapViewSwitchingStart() override;
    void onMapViewSwitchingFinish() override;
    void onCustomMapScrollEnded() override;
    void onScriptedSequnceBlockFinish(const std::string& blockID) override;
    void onAbonentPanelPressed(const std::string& contactID) override;
    void onConversationScreenOpened(const std::string& conversationID) override;
    void onConversationScreenBackBtnPressed() override;
    void onConversationScreenTextFieldPressed() override;

    // --- Windows.cpp
    static const WindowReactions& reactionsTo(const std::string& windowID);
    void onWindowStartOpen(const std::string& windowID) override;
    void onWindowOpened(const std::string& windowID) override;
    void onWindowStartClose(const std::string& windowID) override;
    void onWindowClosed(const std::string& windowID) override;
    void updateUIZOrder(const std::string& windowID);
    void onPauseWindowStartOpen();
    void onPauseWindowStartClose();
    void takeView(const std::string& windowID, eMainGuiViewState state);
    void takeViewAsPopup(const std::string& windowID);
    void giveViewBack(const std::string& windowID);
    void takeZOrderOf(eMainGuiElementID element, eMainGuiElementID model);
    // Under a window that asks a question, and over the others again.
    void lowerBackButton();
    void raiseBackButton();

    // --- StartingWindows.cpp
    static bool isLearningToExplore();
    bool isReadyForStartingWindows() const;
    void scheduleStartingWindows();
    void resumeStartingWindows();
    void handleStartingWindowShowInternal(const StartingWindow& entry) override;
    bool mayShowStartingWindow(const sStartingWindowShowData& due) const override;
    void showNextStartingWindow();
    void openNotShownSOfferWindow();
    bool isNeedToShowEnergyBankRewardClaimPopUp() const;
    bool isNeedToShowSpecialOfferPopUp() const;
    static bool isNeedToShowExplorationWelcomePopUp();
    static bool isNeedToShowRateUsPopUp();
    bool isNeedToShowEndGameInvitationPopUp() const;
    bool isNeedToShowEnergyBankIntroPopUp() const;
    bool isNeedToShowPackCollectedPopUp() const;
    void onTutorialRemoved(const std::string& tutorialID) override;

    // --- Buttons.cpp
    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickUp(engine::Widget* widget) override;
    using ButtonAction = void (MainSessionGui::*)();
    // Nothing for a widget that is no button of the HUD's, or isn't fully there.
    static std::optional<ButtonAction> actionOf(const engine::Widget* widget);
    void menuBtnClicked() { openWindow("WND_PAUSE"); }
    void btnInfoClicked() { notifyListeners(&MainSessionGuiListener::onBtnMGInfoClicked); }
    void btnSkipClicked();
    void btnBackClicked();
    void btnMemoriesPauseClicked();
    void btnEnergyClicked();
    void btnSOfferClicked();
    void onSeasonShopBtnClicked() override { openShop(false); }
    void onQuestionDialogButtonPressed(eButtonType button, eQuestionDialogView view, const BValue& userData) override;
    void onQuestionDialogFinishClosing(eButtonType button, eQuestionDialogView view, const BValue& userData) override;
    void updateHintsBtnAfterShopExit();
    static OffersPanel* openOffersPanel();

    // --- Counters.cpp
    void onInventorySystemSetEnergy(int energy) override;
    void onInventorySystemAddEnergy(int added, int energy) override;
    void onInventorySystemUseEnergy(int used, int energy) override;
    void onInventorySystemEnergyRestoreStarted() override;
    void onInventorySystemUpdateEnergyRestoreRemainTime(int seconds) override;
    void onInventorySystemEnergyRestoreStopped() override;
    void updateEnergyTimer();
    void resumeCounting(eMainGuiElementID id);

    // --- Items.cpp: the inventory bar and the quests
    void onOpenInvItemCloseup(const std::string& itemID, const std::string& closeupID, const engine::Vec2& position) override;
    void onDropInvItem(const std::string& itemID, int count, const std::vector<engine::Vec2>& points) override;
    void onIBItemAdded(const std::string& itemID) override;
    void onIBItemFlyStart(const std::string& itemID, const engine::Vec2& start) override;
    void onAddingIBItemFlyFinish(const std::string& itemID, const engine::Vec2& end) override { releaseFlightLocks(itemID); }
    void onStartDraggItem() override;
    void onFinishDraggItem(const std::string& itemID) override;
    void onItemReceivedWndOpening() override;
    void onItemReceivedWndStartClosing() override;
    void onItemReceivedWndClosed() override;
    void releaseFlightLocks(const std::string& itemID);
    void setReceivedItemWndLocked(bool locked);
    void onQuestsBtnPressed() override { skipBBT(); }
    void onQuestsAutoUpdateStart(bool lockReceivedItems, const std::string& objectiveID) override;
    void onQuestsAutoUpdateFinish(const std::string& objectiveID) override;

    // --- Badges.cpp
    // Badges wait until the HUD has been left alone for a second.
    void waitForSceneStateChange();
    void onTimerCountdownFinish(SimpleTimer*) override { checkAchievementBadgeShowCondition(); }
    void onAchievementStateChanged(const AchievementObject*) override { checkAchievementBadgeShowCondition(); }
    void checkAchievementBadgeShowCondition();
    bool isBadgeStateOn() const;
    bool isOfferInTheWayOfBadges() const;
    void switchMainGuiToCustomStateForInfoBadge(const std::string& uniqueID);
    void showBadgesOfState();
    void showBadgesForWaitingAchievements();
    void showAchievementBadge(const AchievementObject* achievement);
    void showCollectibleBadgeInternally(const sCollectibleInfo* info);
    void hideShownBadges();
    void onCurrentlyShownBadgeFinishHide() override;
    void onBadgeClicked(eBadgeType type) override;
    void onSablewrightIDInfoUpdated() override;

    // --- HiddenObjects.cpp
    static MemoriesHOCompletePopup* openCompletePopup();

    // Off for the rest of the run once the energy bank was found disabled.
    static inline bool sCanShowCrosspromo = true;

    engine::ListenerList<MainSessionGuiListener> listeners_;
    TutorialMainGuiProxy* tutorialProxy_ = nullptr;
    SessionLogic* sessionLogic_ = nullptr;

    std::shared_ptr<const sBGDNodeInfo> itemTemplate_; // until the bar has it
    std::map<eMainGuiElementID, engine::WeakPtr<engine::Node>> elements_;
    std::map<std::string, engine::WeakPtr<engine::Node>> secondaryNodes_;
    engine::WeakPtr<PhoneGui> phone_;
    engine::WeakPtr<DialogElementsContainer> dialogs_;
    engine::WeakPtr<ResourceAnimator> resourceAnimator_;
    engine::WeakPtr<SessionVisualModifier> visualModifier_;
    engine::WeakPtr<engine::Node> substrate_, blackout_, quitWindow_;
    bool isReplacingBar_ = false, isBBTEnding_ = false;
    std::vector<engine::WeakPtr<BlackBarNode>> unfinishedBars_; // the one that shows, and those that fade after they were stopped
    std::vector<std::pair<std::string, engine::WeakPtr<engine::Node>>> replacedEffects_; // by id, the oldest first

    std::map<eMainGuiElementID, TrackedLocker> elementLockers_;
    MSGLocker locker_{*this};
    MSGViewStateSwitcher switcher_{*this};
    SimpleTimer sceneStateTimer_{1};

    // What open windows have made of the HUD, and what it was before.
    struct ViewOfWindow { eMainGuiViewState own, before; };
    std::map<std::string, ViewOfWindow> viewsOfWindows_;

    std::vector<std::string> openCloseups_;
    std::set<std::string> pauseReasons_, infoBadgeLocks_;
    std::string transitionID_, gamePartAtLastAppearance_, lastBoughtOfferPanelName_;
    std::optional<PhoneRequest> pendingPhoneRequest_;
    std::optional<BValue> unpaidCameraRequest_;
    bool csRunning_ = false, sceneAppeared_ = false, packAnnounced_ = false, cameToLearn_ = false, autoPlayEnabled_ = true;
    bool guiLayerLocked_ = false, ignoreLockersTracker_ = false;
};
