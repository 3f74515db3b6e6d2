#pragma once

#include "Classes/Data/ById.h"
#include "Classes/Dialogs/DialogElementsContainerListener.h"
#include "Classes/Gui/GuiManagerListener.h"
#include "Classes/Gui/Locks/LockersTracker.h"
#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Gui/Locks/TrackedLocker.h"
#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Nodes/QVCatcherNodeListener.h"
#include "Classes/Nodes/Story/QVStoryLineBBTListener.h"
#include "corvel/nodes/BSpineAnimationListener.h"
#include "corvel/view/BGDInfo.h"
#include "engine/scene/Node.h"

#include <functional>
#include <memory>

class BDrawNode;
class BSpineAnimation;
class DialogElementsContainer;
class GameCloseup;
class GameContainerDelegate;
class GameSession;
class QVRandomActionsController;
class QVStoryLineActionAnim;
class QVStoryLineAnim;
class QVStoryLineSprite;
class TutorialGameSessionProxy;

// One layer of an open scene: the session, or a close-up over it. The layers form a chain, the session first.
// A container knows what its view holds, keeps the locks on its touches, and tells a script what happens in it:
// its own, or, having none, the nearest one before it.
class GameContainer : public QVCatcherNodeListener, public MainSessionGuiListener, public GuiManagerListener, public QVStoryLineBBTListener,
                      public BSpineAnimationListener, public engine::NodeExtListener, public MSGTouchesLockProvider,
                      public DialogElementsContainerListener, public LockersTracker {
public:
    using Catchers = ById<engine::WeakPtr<QVCatcherNode>>;

    ~GameContainer() override;

    engine::Node* getContainerNode() const { return &node_; }

    // --- The chain and its scripts
    GameContainer* getPrevContainer() const { return previous_; }
    GameContainer* getNextContainer() const { return next_; }
    GameContainer* getFirstContainer();
    GameContainer* getLastContainer();
    // The first container, where that is a session.
    GameSession* getChainSession();
    virtual GameSession* asSession() { return nullptr; }
    virtual GameCloseup* asCloseup() { return nullptr; }

    // Takes it over.
    void setContainerDelegate(GameContainerDelegate* delegate);
    GameContainerDelegate* getContainerDelegate() const { return delegate_.get(); }
    bool isOwnDelegate(const GameContainerDelegate* delegate) const { return delegate && delegate == delegate_.get(); }
    // The script of the innermost container that has one.
    GameContainerDelegate* getTopDelegate();

    // Neither is owned.
    void setDialogElementsContainer(DialogElementsContainer* container);
    DialogElementsContainer* getDialogElementsContainer() const;
    void setTutorialProxy(TutorialGameSessionProxy* proxy) { tutorialProxy_ = proxy; }
    TutorialGameSessionProxy* getTutorialProxy() const { return tutorialProxy_; }

    // --- Catchers, teleports among them. Whether one is enabled is saved with the session's values.
    void addCatcherNode(const std::string& name, QVCatcherNode* catcher);
    void delCatcherNode(const std::string& name);
    // Under the save tag that counts now.
    void restoreCatchers();
    QVCatcherNode* getCatcherNode(std::string_view name) const;
    // In the order in which they were built.
    const std::vector<std::string>& getCatcherNodesNames() const { return catcherNames_; }
    void setCatcherEnabled(const std::string& name, bool enabled);
    bool getCatcherEnabled(std::string_view name) const;
    // Without telling the tutorial; false where there is no such catcher.
    bool storeCatcherEnabled(const std::string& name, bool enabled);
    void setCatchersLocked(bool locked) { catchersLocked_ = locked; }

    // --- Nodes that follow the story. Those whose time is over are removed.
    void addStoryLineBBT(QVStoryLineBBT* text);
    void addStoryLineSprite(QVStoryLineSprite* sprite);
    void addStoryLineAnim(QVStoryLineAnim* animation);
    void addStoryLineActionAnim(QVStoryLineActionAnim* animation);
    // False where it was removed.
    bool addRandomActionsController(QVRandomActionsController* controller);
    std::vector<QVStoryLineBBT*> getStoryLineBBTVec() const;

    // --- What the view describes, to be built when it is needed. The first of a name stays.
    void addHintZoneNodeInfo(const sBGDNodeInfo& info) { hintZoneInfos_.try_emplace(info.name, info); }
    sBGDNodeInfo* getHintZoneNodeInfo(std::string_view name) { return findById(hintZoneInfos_, name); }
    void addChessBoardNodeInfo(const sBGDNodeInfo& info, const std::string& key) { chessBoardInfos_.try_emplace(key, info); }
    sBGDNodeInfo* getChessBoardNodeInfo(std::string_view key) { return findById(chessBoardInfos_, key); }
    void setChoosenChessBoardName(const std::string& name) { chosenChessBoard_ = name; }
    void addCreatedChessBoardNode(engine::Node* board, const std::string& name);
    engine::Node* getCreatedChessBoardNode(std::string_view name) const;

    // --- Close-ups. Each container has one open at most. Closing answers how long it takes, 0 where nothing closes.
    void createCloseupInfo(const sBGDNodeInfo& info);
    void addCloseupInfoStateFunc(const std::string& name, std::function<void()> function);
    void execCloseupStateFunc(const std::string& name);
    bool openCloseup(const std::string& name, const engine::Vec2& from);
    bool openCloseupWithInfo(sBGDNodeInfo& info, const engine::Vec2& from, bool inventory, const std::function<void()>& stateFunction = nullptr);
    bool openInvItemCloseupInternal(const std::string& item, const engine::Vec2& from);
    static engine::Vec2 calculateCatcherStartPos(QVCatcherNode* catcher);
    bool isCloseupOpened() const { return openedCloseup_ != nullptr; }
    bool isCloseupClosing() const { return closeupClosing_; }
    float closeOpenedCloseup();
    void closeOpenedCloseupVoid() { closeOpenedCloseup(); }
    float closeOpenedCloseupFast();
    void setIsCloseupClosingManually(bool manually) { closingManually_ = manually; }
    virtual BDrawNode* getContainerClippingStencil() { return nullptr; }

    // --- Items from the inventory, for the innermost container
    void dropInvItem(const std::string& item, const std::vector<engine::Vec2>& points);
    void consumeInvItem(const std::string& item, const engine::Vec2& point);

    // --- Locks. While one is held an overlay takes the scene's touches, and the back key waits.
    // The container's own, held once.
    void touchLock();
    void touchUnlock(float delay = 0);
    void addUniqueTouchLock(const std::string& name) { touchLocker_.addUniqueLock(name); }
    void delUniqueTouchLock(const std::string& name, float delay = 0);
    // Counted
    void addTouchLock() { touchLocker_.addLock(); }
    void delTouchLock(float delay = 0);
    void addTouchLock(const std::string& name) { touchLocker_.addLock(name); }
    void delTouchLock(const std::string& name, float delay = 0);
    // For a track that has started. It goes with the track's end, or with the node, or with the action where one is given.
    void addTrackLock(engine::Node& node, const std::string& track, engine::Action* action = nullptr);
    void delTrackLock(const engine::Node& node, const std::string& track);
    bool isLocksExists() const { return touchLocker_.isLocksExist(); }
    // Can tell who holds them.
    const TrackedLocker& getTouchLocker() const { return touchLocker_; }
    bool isTouchLockOverlayExist() const { return bool(touchLockOverlay_); }
    void addParallaxerLock();
    void removeParallaxerLock();

    void runActionAfter(engine::RefPtr<engine::FiniteTimeAction> action, float delay);

    // --- Tracks. Playing answers the length, 0 where nothing plays.
    float runSpineAnimation(engine::Node* node, const std::string& track, bool loop, bool lock);
    float runMixedSpineAnimation(engine::Node* node, const std::string& track, int trackIndex, bool loop, bool lock);
    static void setSpineAnimSlotVisibility(engine::Node* node, const std::string& slot, bool visible);
    // The container's script hears of the node's tracks, for as long as the container lives.
    void listenToSpineAnimation(BSpineAnimation& animation);
    void listenToActionTracks(engine::Node& node);
    // What a node wants done along with a track of its skeleton: its own locks, and its action track of that name.
    static void accompanySpineTrack(BSpineAnimation& animation, const std::string& track);

    // --- Dialogs
    DialogNode* createDialog(const std::string& dialogID);
    DialogNode* createDialogFromInfo(const std::string& dialogID);
    void setDialogPause(bool paused);

    // --- Leaving. Answers how long the scene takes to close; -1 where no other one opens.
    float teleportToGameScene(std::string sceneID, std::string modeID);
    void teleportToPrevScene();
    void setIsNeedToOpenNewScene(bool needed) { needToOpenNewScene_ = needed; }

    // ===== What it hears
    void onQVCatcherNodeTouchBegan(QVCatcherNode* catcher, eQVCatcherType type, engine::Touch* touch, engine::Event* event) override;
    void onQVCatcherNodeTouchMoved(QVCatcherNode* catcher, eQVCatcherType type, engine::Touch* touch, engine::Event* event) override;
    void onQVCatcherNodeTouchEnded(QVCatcherNode* catcher, eQVCatcherType type, engine::Touch* touch, engine::Event* event) override;
    void onQVCatcherNodeTouchCancelled(QVCatcherNode* catcher, eQVCatcherType type, engine::Touch* touch, engine::Event* event) override;
    void onQVCatcherNodeGestureReachPoint(QVCatcherNode* catcher, eQVCatcherType type, const std::string& gesture,
                                          const sQVCatcherGesturePoint& point, engine::Touch* touch, engine::Event* event) override;
    void onQVCatcherNodeGestureCompleted(QVCatcherNode* catcher, eQVCatcherType type, const std::string& gesture, engine::Touch* touch,
                                         engine::Event* event) override;
    void onQVStoryLineBBTTriggered(QVStoryLineBBT* text, const std::string& textID) override;

    // A window lies over the paused scene, and its back key waits for no lock of the scene's.
    void onPauseTurnOn() override;
    void onPauseTurnOff() override;

    void onDialogCreated(const std::string& dialogID) override;
    void onDialogStarts(DialogNode* dialog, const std::string& dialogID) override;
    void onDialogShowNextSpeech(DialogNode* dialog, const sDialogSpeechInfo* speech) override;
    void onDialogSpeechMarkTriggered(DialogNode* dialog, const std::string& mark) override;
    void onDialogChoiceSelected(DialogNode* dialog, const std::string& dialogID, const std::string& choiceID, const std::string& storyID) override;
    void onDialogStartCompleting(DialogNode* dialog, const std::string& dialogID) override;
    void onDialogCompleted(DialogNode* dialog, const std::string& dialogID) override;
    void onDialogCharacterChanged(DialogNode* dialog, const std::string& charID) override;
    void onCloseupClosingBeforeDialogElementsContainerOpen(const std::string& name) override;
    void onDialogElementsContainerClosed() override;

    void onBSpineAnimationTrackStart(const std::string& track, engine::TrackEntry* entry) override;
    void onBSpineAnimationTrackEnd(const std::string& track, engine::TrackEntry* entry) override;
    void onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry* entry) override;
    void onBSpineAnimationTrackEvent(const std::string& track, engine::TrackEntry* entry, const std::string& name,
                                     const engine::SkeletonEvent* event) override;
    void onNodeExtActionTrackCompleted(engine::NodeExt* extension, const std::string& track) override;
    void onNodeExtCallStrAction(engine::NodeExt* extension, const std::string& text) override;

protected:
    // The node is the derived object itself.
    explicit GameContainer(engine::Node& node);
    // For the derived destructor: the close-ups and the script go while the node is still whole.
    void dismantle();
    // At once, and without a word to anybody.
    void discardOpenedCloseup();

    void onLocked() override;
    void onUnlocked() override;
    // For what holds a lock since before the substrate or the parallaxer was there.
    void applyTouchLock();

    virtual void onCloseupBeforeOpenedInternal(GameCloseup& closeup) {}
    virtual void onCloseupConstructedInternal(GameCloseup& closeup) {}
    virtual void onCloseupClosedInternal(GameCloseup& closeup) {}
    virtual void onContainerZoomInOnCloseupOpenFinished() {}
    virtual void onContainerZoomOutOnCloseupCloseFinished() {}
    virtual engine::Vec2 onSetupCUStartPosition(const engine::Vec2& position) { return position; }
    virtual engine::Vec2 onSetupMiniCUStartPosition(const engine::Vec2& position) { return position; }

private:
    struct sCloseupInfo {
        sBGDNodeInfo nodeInfo;
        std::function<void()> stateFunction;
    };
    struct TrackLock {
        std::string name;
        engine::WeakPtr<engine::Node> node;
        engine::RefPtr<engine::Action> action;
    };

    template <class... Parameters, class... Arguments> void tellOwn(void (GameContainerDelegate::*hook)(Parameters...), Arguments&&... arguments);
    template <class Own, class Outer, class... Arguments> bool route(Own own, Outer outer, Arguments&&... arguments);
    void takeItem(QVCatcherNode& catcher, engine::Touch* touch, engine::Event* event);
    void dropOnCatcher(QVCatcherNode& catcher, const std::string& item, const engine::Vec2& point);

    void unlockAfter(float delay, std::function<void()> unlock);
    void releaseOrphanedTrackLocks();
    void createTouchLockOverlay();
    void clearTouchLockOverlay();
    float startSpineTrack(BSpineAnimation& animation, const engine::TrackEntry* entry, const std::string& track, bool lock);

    engine::RefPtr<GameCloseup> buildCloseup(sBGDNodeInfo& info, const engine::Vec2& from, bool inventory);
    void createCloseupOverlay();
    void clearCloseupOverlay();
    engine::Vec2 calculateMiniCUOpeningPosition(const GameCloseup& closeup, const engine::Vec2& from) const;
    void animateCloseupAppearance(GameCloseup& closeup);
    float animateCloseupClose(GameCloseup& closeup, float duration);
    void animateContainerZoomInOnCloseupOpen(const engine::Vec2& towards);
    void animateContainerZoomOutOnCloseupClose(float duration);
    float startClosingCloseup(float duration, bool fast);
    void onCloseupOpened();
    void onCloseupClosed();
    void detach(GameContainer& closeup);
    void reportCloseup(bool opening);

    engine::Node& node_;
    GameContainer* previous_ = nullptr;
    GameContainer* next_ = nullptr;
    std::unique_ptr<GameContainerDelegate> delegate_;
    engine::WeakPtr<DialogElementsContainer> dialogElements_;
    TutorialGameSessionProxy* tutorialProxy_ = nullptr;
    bool needToOpenNewScene_ = true;

    Catchers catchers_;
    std::vector<std::string> catcherNames_;
    bool catchersLocked_ = false;
    std::vector<engine::WeakPtr<QVStoryLineBBT>> storyLineBBTs_;
    ById<sBGDNodeInfo> hintZoneInfos_, chessBoardInfos_;
    ById<engine::WeakPtr<engine::Node>> chessBoards_;
    std::string chosenChessBoard_;
    std::vector<engine::WeakPtr<BSpineAnimation>> listenedAnimations_;
    std::vector<engine::WeakPtr<engine::Node>> listenedNodes_;

    TrackedLocker touchLocker_;
    std::vector<TrackLock> trackLocks_;
    engine::RefPtr<engine::Node> touchLockOverlay_;

    ById<sCloseupInfo> closeupInfos_;
    engine::RefPtr<engine::Node> closeupOverlay_; // there from before the close-up is built until it has closed
    GameCloseup* openedCloseup_ = nullptr;
    engine::Vec2 leanOffset_, leanScale_; // by how much the container has moved towards its close-up
    bool closeupClosing_ = false, closingManually_ = false, closingFast_ = false;
};
