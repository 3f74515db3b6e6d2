#pragma once

#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Inventory/InventorySystemListener.h"
#include "Classes/Memories/MemoryMap.h"
#include "Classes/Tutorials/TutorialsSystemListener.h"

#include <map>

class BSpineAnimation;
class KeyButton;
class LevelButton;
class SessionVisualModifier;

// The map on which the memories' hidden-object game is played: from here a round is paid for, and here it pays out. Zoomed in, it sells
// the zones that still lie under clouds. No scene is open behind it, and it is built anew for every visit.
class MemoriesMapWindow : public BaseWindow,
                          public InventorySystemListener,
                          public MSGTouchesLockProvider,
                          public MainSessionGuiListener,
                          public TutorialsSystemListener {
public:
    explicit MemoriesMapWindow(const sWindowInfo& info);
    // Null while there is none.
    static MemoriesMapWindow* find();

    KeyButton* getKeyButton() const { return keyButton_; }
    LevelButton* getLevelButton() const { return levelButton_; }
    void setManualKeyNotification(bool active);
    void onKeyBtnAction();
    void onPressedBackBtn();

private:
    using Name = const std::string&;
    enum eMemMapState { ZOOMED_OUT = 1, ZOOMED_IN };

    struct sZoneInfo {
        HOTemplates templates;
        std::string cloudsAnimId, buttonId, zonesToUnlock;
        std::string unlockCondition1, unlockCondition2, unlockAnim1, unlockAnim2; // which kind of animation its clouds play when
        std::vector<std::string> clouds;
        bool available = false;
    };

    ~MemoriesMapWindow() override;

    // ===== MemoriesMapWindow.cpp
    Node* part(std::string_view path);
    engine::RefPtr<Node> onCreateNodeHook(const Path& parents, sBGDNodeInfo& info, Name skin) override;
    void onSetupCompleted() override;
    void setupUI();
    void onStartOpening(const BValue& params) override;
    void createVisualModifier();
    void onFinishOpening() override;
    void onSceneCurtainFadeOutFinish(Name curtainID) override;
    void onStartClosing(const BValue& params) override;
    void onDeviceOrientationChanged(bool delayed) override;

    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickUp(engine::Widget* widget) override;
    void onWidgetClickCanceled(engine::Widget* widget) override;
    bool handleBackButtonReleaseEvent() override;
    void openStore();

    void onWindowStartOpen(Name windowID) override;
    void onWindowOpened(Name windowID) override;
    void onWindowStartClose(Name windowID) override;
    void onWindowClosed(Name windowID) override;
    void onInventorySystemMemoriesLevelChanged(int level) override;

    // The HUD is held from the return to the map, or from a level's popup, until it is clear what comes next.
    void holdUI();
    void releaseUI();
    void tryUnlockUI();
    void setMainGuiNodesLocked(bool locked);
    // The key button and the way back.
    void setZoomControlsLocked(bool locked);
    static std::vector<std::string> getUIGroup(eMemMapState state);
    void setUIVisible(bool visible);
    void setButtonsVisible(bool visible);
    void updateUINodesVisibility(Name track);

    void onTutorialStart(Name id) override;
    void onTutorialStepStart(Name id, int step) override;
    void onTutorialComplete(Name id) override;
    void onTutorialRemoved(Name id) override;
    void lockForTutorial(bool locked);
    void onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState previous) override;

    // ===== MemoriesMapWindow.Zones.cpp
    void parseZones();
    bool isZoneBought(Name zone) const;
    static bool isAffordable(Name zone);
    bool areAllZonesBought() const;
    engine::Widget* buttonOf(const sZoneInfo& zone);
    Node* zoneText();
    void checkAvailableZones();
    bool trySelectZone(Name button);
    void openZoneUnlockPopup();
    void purchaseSelectedZone();
    void runUnlockZoneAnimation(Name zone, bool animate);
    void updateUnlockZoneButtons();
    void updateZoneColor();
    void updateUnlockZoneBtnLabels();
    void setUnlockZoneButtonsLocked(bool locked);
    void updateKeyBtnNotification();
    void onInventorySystemAddMemoryKeys(int change, int keys) override;
    void centerMainScene();

    void tryRunZoneUnlockTutorial();
    static void notifyZoneUnlockTutorialAction();
    void lockZoneButtonsForTutor(bool locked);

    // ===== MemoriesMapWindow.Clouds.cpp
    bool holds(Name condition) const;
    std::string getAnimationForStateAndZone(const sZoneInfo& zone) const;
    // What each cloud does in a state: an introduction and what follows it.
    std::map<BSpineAnimation*, std::vector<std::string>> assignClouds(Name state);
    static float runCloudSpineAnimation(BSpineAnimation& cloud, Name animation);
    // Answers how long it takes, during which the HUD is locked.
    float runCloudsAnimations(Name state);
    void stopAllCloudAnimations();
    void setupCloudsFloatingAnim();
    void updateUnlockedZones();

    void firstEnterActions();
    void runStartingCloudAnimsSequence();
    void fadeInMap();

    void zoomMap(eMemMapState target);
    static std::string getZoomOutTrackID();
    void unlockGuiElementsAfterZoomIn();
    void unlockGuiElementsAfterZoomOut();
    void runTagged(int tag, double delay, std::function<void()> function);

    // ===== MemoriesMapWindow.Rounds.cpp
    void updatePlayButton();
    void updatePlayButtons(Name track);
    void onInventorySystemAddMemoryTickets(int change, int tickets) override;
    void openSlotMachineWindow(Name button);
    void checkSlotMachineWindow();
    void openHOResultPopup();
    static bool isResultPopupUp();
    void tryRunTicketsOrHOTutorial();
    bool tryRunTicketsTutorial();
    static void tryRunHOTutorial();

    KeyButton* keyButton_ = nullptr;
    LevelButton* levelButton_ = nullptr;
    engine::WeakPtr<SessionVisualModifier> visualModifier_;
    MSGTouchesLockProvider cloudsLock_;

    std::map<std::string, sZoneInfo> zones_;
    std::string selectedZoneId_;
    eMemMapState mapState_ = ZOOMED_OUT;
    bool firstEntryPending_ = true, clicksEnabled_ = false;
    bool resultPopupShown_ = false, levelUpPending_ = false, ticketsPaid_ = false;
};
