#pragma once

#include "Classes/Data/SceneInfo.h"
#include "Classes/Gui/IGuiManagerNotifier.h"
#include "Classes/Gui/StartingWindowsController.h"
#include "Classes/Gui/WindowState.h"
#include "engine/core/ListenerList.h"
#include "engine/core/RefCounted.h"

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

class GameScene;
class GameSession;
class GuiManagerListener;
class IdleKeyboardHandler;
class IMainSessionGui;
class MainSessionGui;
enum eScrollToElement : int;
struct sBGDNodeConstructInfo;
struct sBGDNodeInfo;
struct sBGDViewInfo;
struct sMinigameInfo;
namespace engine {
class Node;
}

// Which view of the account service covers the game.
enum eSWIDState : int { SWIDS_NONE, SWIDS_ACCOUNT, SWIDS_PROFILE, SWIDS_FAQ };

// Owns the HUD and makes every window, which hangs hidden under the HUD from the first request for it on.
// Requests become groups of actions that run one group after another; the HUD is locked while a group's windows move.
// An id without a description or a class has no window, and requests for it do nothing.
class GuiManager : public IGuiManagerNotifier, public StartingWindowsController {
public:
    // True when a window has begun to open or close and will report its end.
    using WindowAction = std::function<bool()>;
    using WindowActions = std::vector<WindowAction>;
    using WindowIDs = std::vector<std::string>;
    using Path = std::vector<std::string>;

    static GuiManager& getInstance();

    void addGuiManagerListener(GuiManagerListener* listener) { listeners_.add(listener); }
    void delGuiManagerListener(GuiManagerListener* listener) { listeners_.remove(listener); }
    void setTutorilaGuiManagerProxy(TutorialGuiManagerProxy* proxy) { guiManagerProxy_ = proxy; }
    TutorialGuiManagerProxy* getGuiManagerProxy() override { return guiManagerProxy_; }

    // --- The HUD; null while there is none
    IMainSessionGui* getMainGui() const;
    MainSessionGui* getMainSessionGui() const { return mainGui_; }
    void createMainGui();
    void placeMainGuiOnScene(GameScene* scene);
    void removeMainGui();
    // Also forgets all windows, layers, requests and listeners.
    void cleanupManager();
    void resetProgress() { resetStartingWindowsController(); }

    void onGameSessionOpen(GameSession* session);
    void onCurSessionLogicRemove();
    // Both answer how long it takes.
    float animateSceneAppearance(eSceneType type);
    float animateSceneClosing(eSceneType type);
    void onGainFocus();
    void onAfterGainFocus();

    // --- Windows
    // Made on the first request, as long as there is a HUD.
    BaseWindow* getWindow(const std::string& id);
    template <class Window> Window* getWindowAs(const std::string& id) { return dynamic_cast<Window*>(getWindow(id)); }
    // Makes none.
    BaseWindow* findWindow(const std::string& id) const;
    // Registers nothing.
    engine::RefPtr<BaseWindow> createWindow(const sBGDNodeInfo& info);
    // From the end of its opening to the request to close it.
    bool isWindowOpen(const std::string& id) const;
    bool isHasOpenWindow(const std::string& id) override { return isWindowOpen(id); }
    // True also for a window that isn't made yet.
    bool checkWindowState(const std::string& id, eWindowState state) const;
    // What begins under the question whether to quit waits for the answer; a text does so under any question.
    bool isAskingToQuit() const { return isAsking("WND_QUIT_GAME"); }
    bool isAskingAnything() const { return isAskingToQuit() || isAsking("WND_QUESTION_DIALOG"); }
    // From the bottom up.
    const std::vector<BaseWindow*>& getOpennedWindows() const { return opennedWindows_; }
    const std::map<std::string, BaseWindow*>& getWindowsMap() const { return windowsMap_; }

    void createAndRegisterWindowExternal(const std::string& id);
    // An open window stays.
    void unregisterWindowAndCleanup(const std::string& id);
    void registerSeasonWindow(BaseWindow* window);
    void unregisterSeasonWindow();

    // --- Requests. Maps hold each window's parameters under its id.
    void addOpenWndAction(const std::string& id, const BValue& params = {});
    void addCloseWndAction(const std::string& id, const BValue& params = {});
    // What lies over a window: one after another from the top, or all at once.
    void addCloseOverWindowsByCascadAction(const BValue& params, const std::string& id);
    void addCloseOverWindowsTogetherAction(const BValue& params, const std::string& id);
    void addOpenWndWithCloseOverWindowsTogetherAction(const std::string& id, const BValue& params, const std::string& belowID);
    void addOpenWndWithCloseWindowsTogetherAction(const WindowIDs& closeIDs, const std::string& id, const BValue& params = {});
    void addOpenWndsSimultaneouslyWithCloseTogetherAction(const WindowIDs& closeIDs, const BValue::Map& windows);
    void addOpenWindowsSimultaneouslyAction(const BValue::Map& windows);

    void saveWindowsForReopen(const BValue::Map& windows) { windowsToReopen_ = windows; }
    void saveWindowsToClose(const WindowIDs& ids) { windowsToClose_ = ids; }
    bool areWindowsSavedForReopen() const { return !windowsToReopen_.empty(); }
    void openSavedWindows();
    void closeOpenSavedWindows();

    // --- Requests for particular windows
    void openQuestionDialog(QuestionWindowListener* listener, eQuestionDialogView view, const BValue& userData = {});
    void openMGInfo(const sMinigameInfo& info);
    void openSeasonOfferWnd() { addOpenWndAction("WND_SEASON_OFFER"); }
    void openSpecialOfferWnd() { addOpenWndAction("WND_SPECIAL_OFFER"); }
    void showSmallNotification() { addOpenWndAction("WND_NOTIFICATIONS_ON_SMALL"); }
    static void setupBonusEnergyWindow() { getInstance().addOpenWndAction("WND_REWARD_ENERGY"); }
    void openMemoriesInfoWindow(eScrollToElement element, bool isSlotMachine);
    void showMemStoryPopup(const std::string& memoryID);
    void showAutoPlayWindow();
    void showLinkExpiredErrorPopup();

    // --- The queue
    void pushWndAction(WindowActions group);
    // Actions, for groups.
    bool openWindow(const std::string& id, const BValue& params);
    bool closeWindow(const std::string& id, const BValue& params);
    void updateWindowsActions();
    // Around a group whose windows move; an action that is no window's reports its end with the second.
    void onWindowActionStart();
    void onWindowActionFinish();
    // A window is opening or closing, or waits to.
    bool isWindowActionRunning() const { return runningActionsCount_ > 0 || !windowsActions_.empty(); }

    // --- Between the story, the map of the memories and their hidden-object scene, each behind a curtain
    void putPhoneAway(); // it would lie over a memory; the story calls it back
    void openMemoriesMap();
    void closeMemoriesMap();
    void runMemMapToHOTransition(const std::string& modeID);
    void runHOToMemMapTransition();
    void preloadMemoryViews(const WindowIDs& viewIDs);
    void unloadMemoryViews(const WindowIDs& viewIDs);

    // --- Skins: "LONG" or "SQUARE"; "RATIO4X3", "RATIO4_3X3", "RATIO16X9" or "RATIO19_5X9"
    static std::string getUISkinAdaptive();
    static std::string getUISkinByRatio();

    // --- The hooks of the view factory, through which nodes become windows and layers
    engine::RefPtr<engine::Node> bgdFactoryCreateViewHook(sBGDViewInfo& info, const std::string& skin);
    engine::RefPtr<engine::Node> bgdFactoryCreateNodeHook(const Path& path, sBGDNodeInfo& info, const std::string& skin, GameSession* session = nullptr);
    bool bgdFactorySetupNodeConstructInfo(engine::Node* node, sBGDNodeConstructInfo& info);
    void bgdFactoryNodeConstructed(engine::Node* node);
    bool bgdFactoryNodeSkipped(const Path& path, sBGDNodeInfo& info, const std::string& skin);
    bool isGuiLayerCreating() const { return !buildingLayers_.empty(); }
    engine::RefPtr<BaseGuiLayer> createGui(const std::string& viewID, GameSession* session = nullptr);
    BaseGuiLayer* getGuiLayerByID(const std::string& id) const;

    // --- Kept here for others
    void setSWIDState(eSWIDState state) { swidState_ = state; }
    eSWIDState getSWIDState() const { return swidState_; }
    void setShowNextStartingWindowAfterSWIDWelcome(bool show) { showNextStartingWindowAfterSWIDWelcome_ = show; }
    bool needShowNextStartingWindowAfterSWIDWelcome() const { return showNextStartingWindowAfterSWIDWelcome_; }
    void setIsNeedToSavePauseMenuState(bool save) { isNeedToSavePauseMenuState_ = save; }
    bool getIsNeedToSavePauseMenuState() const { return isNeedToSavePauseMenuState_; }

    // --- What layers and windows report and ask for
    void notifyLayerStartBuildNode(BaseGuiLayer* layer) override;
    void notifyLayerFinishBuildNode(BaseGuiLayer* layer) override;
    void notifyGuiLayerRemoving(BaseGuiLayer* layer) override;
    void notifyOnWindowStartOpen(BaseWindow* window) override;
    void notifyOnWindowStartClose(BaseWindow* window) override;
    void notifyOnWindowOpened(BaseWindow* window) override;
    void notifyOnWindowClosed(BaseWindow* window) override;

    void notifyCloseWindow(const std::string& id, const BValue& params) override { addCloseWndAction(id, params); }
    void notifyOpenWindow(const std::string& id, const BValue& params) override { addOpenWndAction(id, params); }
    void notifyCloseOverWindowsByCascad(const BValue& params, const std::string& id) override { addCloseOverWindowsByCascadAction(params, id); }
    void notifyCloseAllOverWindowsTogether(const BValue& params, const std::string& id) override { addCloseOverWindowsTogetherAction(params, id); }
    void notifyOpenWndWithCloseOverWindowsTogether(const std::string& id, const BValue& params, const std::string& belowID) override {
        addOpenWndWithCloseOverWindowsTogetherAction(id, params, belowID);
    }
    void notifyOpenWndWithCloseWindowsTogetherAction(const WindowIDs& closeIDs, const std::string& id, const BValue& params) override {
        addOpenWndWithCloseWindowsTogetherAction(closeIDs, id, params);
    }
    void notifyOpenWndsSimultaneouslyWithCloseTogetherAction(const WindowIDs& closeIDs, const BValue::Map& windows) override {
        addOpenWndsSimultaneouslyWithCloseTogetherAction(closeIDs, windows);
    }
    void notifyOpenWindowsSimultaneously(const BValue::Map& windows) override { addOpenWindowsSimultaneouslyAction(windows); }
    void notifyOpenQuestionDialog(QuestionWindowListener* listener, eQuestionDialogView view, const BValue& userData) override {
        openQuestionDialog(listener, view, userData);
    }

private:
    GuiManager();
    ~GuiManager() override;

    static std::string windowIDOf(std::string name);
    static std::string registryKey(const std::string& id);
    void hangUnderMainGui(BaseWindow& window, int localZ);
    // Null where the view's root is no window.
    BaseWindow* createViewWindow(const std::string& viewID);
    void dropWindow(const std::string& key);
    bool isAsking(const std::string& id) const;
    void settleActionOf(const BaseGuiLayer* window);
    void createLinkExpiredErrorPopup();

    WindowAction opening(const std::string& id, const BValue& params);
    WindowAction closing(const std::string& id, const BValue& params);
    WindowIDs openWindowsOver(const std::string& id) const; // from the top down
    WindowActions closingOpenOnes(const WindowIDs& ids);

    MainSessionGui* mainGui_ = nullptr; // holds one reference once it is built
    std::vector<BaseGuiLayer*> layers_, buildingLayers_;
    std::map<std::string, BaseWindow*> windowsMap_;
    std::vector<BaseWindow*> opennedWindows_;

    std::deque<WindowActions> windowsActions_;
    int runningActionsCount_ = 0;
    std::vector<const BaseGuiLayer*> movingWindows_; // those whose end is counted on
    bool startingGroup_ = false, mainGuiLocked_ = false;

    BValue::Map windowsToReopen_;
    WindowIDs windowsToClose_;
    engine::ListenerList<GuiManagerListener> listeners_;
    TutorialGuiManagerProxy* guiManagerProxy_ = nullptr;
    std::unique_ptr<IdleKeyboardHandler> idleKeyboardHandler_;
    eSWIDState swidState_ = SWIDS_NONE;
    bool showNextStartingWindowAfterSWIDWelcome_ = true, isNeedToSavePauseMenuState_ = true;
};
