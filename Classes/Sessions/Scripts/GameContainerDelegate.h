#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Gui/Locks/DECTouchesLockProvider.h"
#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Nodes/CUFrameListener.h"
#include "Classes/Nodes/QVCatcherNodeListener.h"
#include "corvel/value/BValue.h"
#include "engine/actions/Action.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

class DialogNode;
class GameCloseup;
class GameContainer;
class GameSession;
class HintVisualComponentBase;
class QVCatcherNode;
class QVSceneTeleport;
struct sBGDNodeInfo;
struct sDialogSpeechInfo;
namespace engine {
class Event;
class Node;
struct Touch;
} // namespace engine

// The base of every script. It belongs to one container, the scene or a close-up, hears what happens there through
// the hooks, and works on it through the operations below them. Those do nothing, and answer nothing, for a name that
// the scene doesn't know. "CU" means the innermost open close-up. Points are in the world, times in seconds.
class GameContainerDelegate : public CUFrameListener, public CURoundFrameListener, public MSGTouchesLockProvider,
                              public DECTouchesLockProvider, public AudioProvider {
public:
    using Node = engine::Node;
    using Vec2 = engine::Vec2;
    using Touch = engine::Touch;
    using Event = engine::Event;
    using TimedAction = engine::RefPtr<engine::FiniteTimeAction>;

    GameContainerDelegate();
    ~GameContainerDelegate() override;

    // Once; the container owns the script from then on.
    void setContainer(GameContainer* container);
    GameContainer* getContainer() const { return container_; }
    virtual GameSession* getSession() const;

    // ===== Hooks

    // --- Catchers of the script's own container
    virtual void onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event* event) {}
    virtual void onCatcherMoved(QVCatcherNode* catcher, Touch* touch, Event* event) {}
    virtual void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) {}
    virtual void onCatcherClickCanceled(QVCatcherNode* catcher, Touch* touch, Event* event) {}
    virtual void onCatcherGestureReachPoint(QVCatcherNode* catcher, eQVCatcherType type, const std::string& gesture,
                                            const sQVCatcherGesturePoint& point, Touch* touch, Event* event) {}
    virtual void onCatcherGestureCompleted(QVCatcherNode* catcher, eQVCatcherType type, const std::string& gesture, Touch* touch, Event* event) {}
    // Shows the text.
    virtual void onBBTCatcherTouched(QVCatcherNode* catcher, const std::string& textID, Touch* touch, Event* event);
    virtual void onLockLayerTouched() {}

    // --- Catchers of a close-up that has no script of its own
    virtual void onCloseupCatcherClickDown(const std::string& name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) {}
    virtual void onCloseupCatcherMoved(const std::string& name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) {}
    virtual void onCloseupCatcherClickUp(const std::string& name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) {}
    virtual void onCloseupCatcherClickCanceled(const std::string& name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) {}
    virtual void onCloseupCatcherGestureReachPoint(const std::string& name, GameCloseup* closeup, QVCatcherNode* catcher, eQVCatcherType type,
                                                   const std::string& gesture, const sQVCatcherGesturePoint& point, Touch* touch, Event* event) {}
    virtual void onCloseupCatcherGestureCompleted(const std::string& name, GameCloseup* closeup, QVCatcherNode* catcher, eQVCatcherType type,
                                                  const std::string& gesture, Touch* touch, Event* event) {}

    // --- Items
    // Answer the node that the item flies from; null for the catcher.
    virtual Node* onInvItemTaken(const std::string& item, QVCatcherNode* catcher, Touch* touch, Event* event) { return nullptr; }
    virtual Node* onCloseupInvItemTaken(const std::string& name, const std::string& item, QVCatcherNode* catcher, Touch* touch, Event* event) {
        return nullptr;
    }
    // The use is paid for by now.
    virtual void onInvItemConsumed(const std::string& item, const Vec2& point) {}
    virtual void onCloseupInvItemConsumed(const std::string& name, const std::string& item, const Vec2& point) {}
    virtual void onWrongInvItemDrop(QVCatcherNode* catcher, const std::string& expected, const std::string& item, const Vec2& point) {}
    virtual void onCloseupWrongInvItemDrop(const std::string& name, QVCatcherNode* catcher, const std::string& expected, const std::string& item,
                                           const Vec2& point) {}

    // --- Close-ups
    virtual bool checkCloseupOpenConditions(const std::string& name, const sBGDNodeInfo& info) { return true; }
    // True where the script moves the close-up itself.
    virtual bool onCloseupOpenAnimationHook(const std::string& name, GameCloseup* closeup, float duration) { return false; }
    virtual bool onCloseupCloseAnimationHook(const std::string& name, GameCloseup* closeup, float duration) { return false; }
    // These two play the sounds of opening and closing.
    virtual void onCloseupBeforeOpened(const std::string& name, GameCloseup* closeup);
    virtual void onCloseupBeforeClosed(const std::string& name, GameCloseup* closeup);
    virtual void onCloseupOpened(const std::string& name, GameCloseup* closeup) {}
    virtual void onCloseupClosed(const std::string& name, GameCloseup* closeup) {}
    virtual void processInternalActionsAfterCUClosed(const std::string& name) {}
    void onCUCloseBtnClicked() override { closeCUByHand(); }
    void onCURoundCloseBtnClicked() override { closeCUByHand(); }

    // --- Teleports and leaving
    virtual bool isTeleportToSceneAllowed(const std::string& sceneID, const std::string& modeID) { return true; }
    virtual void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) {}
    virtual void onSceneTeleportFakeOpenWithItem(QVSceneTeleport* teleport, const std::string& item) {}
    virtual void onSceneTeleportDisabledDropItem(const std::string& item, int dropKind, QVSceneTeleport* teleport) {}
    // May send the player elsewhere by changing the two.
    virtual void onBeforeTeleportToScene(std::string& sceneID, std::string& modeID) {}
    virtual void onLeaveCurrentScene(const std::string& nextSceneID) {}

    // --- Dialogs. The exits' arrows are hidden from the first of these to onDialogCompleted.
    virtual void onDialogCreate(const std::string& dialogID);
    virtual void onDialogStarts(DialogNode* dialog, const std::string& dialogID) {}
    virtual void onDialogShowNextSpeech(DialogNode* dialog, const sDialogSpeechInfo* speech) {}
    virtual void onDialogWaitingForContinue(DialogNode* dialog, const std::string& dialogID) {} // never told
    virtual void onDialogSpeechMarkTriggered(DialogNode* dialog, const std::string& mark) {}
    virtual void onDialogChoiceSelected(DialogNode* dialog, const std::string& dialogID, const std::string& choiceID, const std::string& storyID) {}
    virtual void onDialogCharacterChanged(DialogNode* dialog, const std::string& charID) {}
    virtual void onDialogStartCompleting(DialogNode* dialog, const std::string& dialogID) {}
    virtual void onDialogCompleted(DialogNode* dialog, const std::string& dialogID);
    virtual void onCloseupClosingBeforeDialogElementsContainerOpen(const std::string& name) {}
    virtual void onDialogElementsContainerClosed() {}

    // --- Tracks. A skeleton's completes at the end of every loop, and ends when another takes its place.
    virtual void onSpineAnimTrackStart(const std::string& node, const std::string& track) {}
    virtual void onSpineAnimTrackEnd(const std::string& node, const std::string& track) {}
    virtual void onSpineAnimTrackComplete(const std::string& node, const std::string& track) {}
    virtual void onSpineAnimTrackEvent(const std::string& node, const std::string& track, const std::string& event) {}
    virtual void onNodeActionTrackCompleted(Node* node, const std::string& track) {}
    virtual void onNodeCallStrAction(Node* node, const std::string& text) {}

    // --- Dragging and zooming
    virtual void onDraggerSuccessDragNodeToDest(Node* node) {}
    virtual void onMultipleDraggerSuccessDragNodeToDestPoly(Node* node, const std::string& polygon) {}
    virtual void onMultipleDraggerFakedDrag(Node* node, const std::string& polygon) {}
    virtual void onDraggerFailDragNodeToDest(Node* node) {}
    virtual void onDraggerReturnDragNodeToOrigin(Node* node) {}
    virtual void onDragNodePositionChanged(Node* node, const Vec2& position) {}
    virtual void onGameContainersStartZoomUp() {}
    virtual void onGameContainersEndsZoomDown() {}

    // --- The rest of the game
    virtual void onSessionSaveTagPushed() {}
    virtual void onSessionFreeze() {}
    virtual void receiveUniformEventFromTutorialProxy(const std::string& name, const BValue& value) {}
    virtual void generateHintComponents(const std::string& hintID, std::vector<engine::RefPtr<HintVisualComponentBase>>& components) {}
    virtual bool checkNotFinishedStoryActions() { return false; }
    virtual void processNotFinishedStoryActions() {}

    // ===== Operations

    // --- Nodes, by name or by a path such as "sofa/raincoat"; a catcher by its name alone, wherever it lies. An action runs after showing, and before hiding or removing.
    Node* getNode(const std::string& name) const;
    Node* getNodeByPath(const std::string& path) const;
    Vec2 getNodePos(const std::string& name) const;
    Node* showNode(const std::string& name, TimedAction action = nullptr);
    Node* hideNode(const std::string& name, TimedAction action = nullptr);
    void removeNode(const std::string& name, TimedAction action = nullptr);

    Node* getCUNode(const std::string& name) const;
    Node* getCUNodeByPath(const std::string& path) const;
    Vec2 getCUNodePos(const std::string& name) const;
    Node* showCUNode(const std::string& name, TimedAction action = nullptr);
    Node* hideCUNode(const std::string& name, TimedAction action = nullptr);
    void removeCUNode(const std::string& name, TimedAction action = nullptr);

    static Node* getChildByPath(Node* node, const std::string& path);
    // Nothing follows a separator at the end.
    static std::vector<std::string> splitString(const std::string& text, char separator);

    // --- Catchers. They start switched off; what is set here is saved.
    QVCatcherNode* getCatcher(const std::string& name) const;
    bool getCatcherEnabled(const std::string& name) const;
    void setCatcherEnabled(const std::string& name, bool enabled);
    void setAllCatchersEnabled(bool enabled);
    void enableCatcherGestures(const std::string& name);

    QVCatcherNode* getCUCatcher(const std::string& name) const;
    void setCUCatcherEnabled(const std::string& name, bool enabled);
    void setCUAllCatchersEnabled(bool enabled);
    void enableCUCatcherGestures(const std::string& name);

    // --- Close-ups
    GameCloseup* getCU() const;
    bool checkCUName(const std::string& name) const;
    Vec2 calculateCatcherStartPos(const std::string& catcher) const;
    bool openCloseup(const std::string& name, const Vec2& from);
    // Runs each time that close-up has been built, before it is seen.
    void setCUStateFunc(const std::string& name, std::function<void()> function);
    void runCUStateFunc(const std::string& name, float delay = 0);
    // A close-up's script closes its own, a scene's the innermost. Scene and HUD are locked during a delay.
    void closeCU(float delay = 0);
    // All that were opened from the script's container, the innermost first.
    void closeAllCU(float delay = 0);
    float closeCUInternal();
    void closeAllCUInternal();

    // --- Locks on touches. These four hold and free one lock of their container, however often they are called.
    void lockTouches();
    void unlockTouches(float delay = 0);
    void lockCUTouches();
    void unlockCUTouches(float delay = 0);
    // Counted
    void addTouchLock();
    void delTouchLock(float delay = 0);
    void addTouchLock(const std::string& name);
    void delTouchLock(const std::string& name, float delay = 0);
    // Held once
    void addUniqueTouchLock(const std::string& name);
    void delUniqueTouchLock(const std::string& name, float delay = 0);

    // --- Later; never once the container has gone
    void runActionAfter(TimedAction action, float delay);
    void runAfter(float delay, std::function<void()> function);

    // --- Tracks. Each answers its length, 0 where nothing plays. A lock lasts until the track completes or is cut short.
    float runSpineAnimation(Node* node, const std::string& track, bool loop = false, bool lock = false);
    float runMixedSpineAnimation(Node* node, const std::string& track, int trackIndex, bool loop = false, bool lock = false);
    void setSpineAnimSlotVisibility(Node* node, const std::string& slot, bool visible);
    float playNodeActionTrack(const std::string& node, const std::string& track);
    bool stopNodeActionTrack(const std::string& node, const std::string& track);
    float playCUNodeActionTrack(const std::string& node, const std::string& track, bool lock = false);
    bool stopCUNodeActionTrack(const std::string& node, const std::string& track);
    float playCUSelfActionTrack(const std::string& track);

    // --- Texts and dialogs. A story text reports its "@START" and "@END".
    virtual void showIdleBBT(const std::string& textID, float delay = 0);
    virtual void showStoryBBT(const std::string& textID, float delay = 0);
    DialogNode* createDialog(const std::string& dialogID);
    void sendUniformEventFromSessionLogic(const std::string& name, const BValue& value = BValue::Null);

    // --- Items
    // False where the energy for it is lacking.
    bool takeItemToInventory(const std::string& item, const Vec2& from);
    bool takeItemToInventory(const std::string& item, Node* from);
    void takeSeveralItemToInventory(const std::map<std::string, Vec2>& items);
    void removeItemFromInventory(const std::string& item);
    bool isItemTaken(const std::string& item) const;
    bool isItemUsed(const std::string& item) const;

    // --- The phone
    void openPhoneMap();
    void runCameraWithTemplate(const std::string& templateID);
    void runAbonentPlayableBlock(const std::string& contact, const std::string& block);

    // --- Leaving. Without a mode, the scene opens in the one it was left in.
    void teleportToScene(const std::string& sceneID, const std::string& modeID = {});
    // Zooms towards the exit; no cutscene comes between.
    void teleportToSceneWithVisualEffect(const std::string& sceneID, const std::string& modeID);

protected:
    // What began on the way out would end in another scene, where this one doesn't hear of it. So no text, photo, message or move does.
    static bool isBeingLeft();
    engine::Action* playActionTrack(Node* node, const std::string& track);

private:
    void closeCUByHand();
    // The innermost close-up, unless it is the script's own.
    GameContainer* innerContainer() const;
    // The one whose close-up closeCU means.
    GameContainer* closingContainer() const;

    GameContainer* container_ = nullptr;
    std::string shownMessages_;
};
