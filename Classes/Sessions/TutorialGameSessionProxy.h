#pragma once

#include "Classes/Sessions/TutorialGameSessionProxyListener.h"
#include "engine/core/Geometry.h"
#include "engine/core/RefCounted.h"

#include <map>
#include <set>
#include <vector>

class GameSession;
class HOSessionLogic;
class LCSessionLogic;
class QVSceneTeleport;
class SessionParallaxerNode;
class SessionZoomerNode;

// The running tutorial's view of the open scene. Without a scene its controls do nothing, and answer nothing.
class TutorialGameSessionProxy {
public:
    explicit TutorialGameSessionProxy(TutorialGameSessionProxyListener& listener);
    ~TutorialGameSessionProxy();
    // Gives the former one back all that was locked in it; null for none.
    void attach(GameSession* session);
    bool hasSession() const;

    HOSessionLogic* getHOSessionLogic() const;
    LCSessionLogic* getLCSessionLogic() const;
    engine::Node* getContainerNode() const;
    bool isSessionPaused() const;
    bool isTouchLocked() const;
    bool isAnyTouchLayerExists() const;
    void openCloseUp(const std::string& closeup, const std::string& catcher);
    void sendUniformEventToSessionLogic(const std::string& name, const BValue& value);

    // --- Locks. Unlocking gives back what was taken, and what the script has enabled meanwhile.
    void lockTouches();
    void unlockTouches();
    void lockAllCatchers();
    void unlockAllCatchers();
    // Until unlockAllCatchers.
    void setCatcherLocked(const std::string& name, bool locked);
    // Off, a catcher that the script enables is live although the others are locked.
    void setCatcherLockEnabled(bool enabled) { catcherLockEnabled_ = enabled; }
    void lockAllCharacters();
    void unlockAllCharacters();
    void lockAllCollectibles();
    void unlockAllCollectibles();
    void setStoryLineBBTsLocked(bool locked);

    // --- The camera
    // Counted.
    void setPrallaxActive(bool active);
    // Touches are locked until the listener hears of its end. One at a time.
    void alignSessionParallaxer(float delta);
    bool isAlignmentInProgress() const { return aligning_; }
    void stopParallaxer();
    void setSessionZoomerEnabled(bool enabled);
    void runSessionZoomIn(float seconds);
    void runSessionZoomOut(float seconds);
    void normalizeSessionZoomerPosAndScale(float seconds, float delay);

    // --- Places
    engine::Rect getSceneVisibleRect() const;
    engine::Vec2 convertToWorldPos(const engine::Vec2& point) const;
    engine::Vec2 convertToSessionPos(const engine::Vec2& point) const;
    engine::Vec2 getCatcherWorldPos(const std::string& name) const;
    std::vector<engine::Vec2> getCatcherWorldPoints(const std::string& name) const;
    engine::Vec2 getTeleportWorldPos(const std::string& name) const;
    std::vector<engine::Vec2> getTeleportWorldPoints(const std::string& name) const;
    QVSceneTeleport* getTeleportToPrevScene() const;
    QVSceneTeleport* getTeleportByName(const std::string& name) const;

    // --- Hidden objects
    engine::Node* getHONodeToHint(const std::string& name) const;
    std::string getNextReleatedObjectName(const std::string& name) const;
    // Each with the close-up that holds it.
    std::vector<std::pair<std::string, std::string>> getRecordedHOList() const;

    // ===== What it hears, and passes on

    void onCatcherSetEnable(const std::string& catcher, bool enabled);
    void onSessionParallaxerAlignFinish();
    void onSessionPaused() { listener_->onSessionPaused(); }
    void onSessionResumed() { listener_->onSessionResumed(); }
    void onBeforeLostFocus() { listener_->onBeforeLostFocus(); }
    void onLostFocus() { listener_->onLostFocus(); }
    void onGainFocus() { listener_->onGainFocus(); }
    void onAfterGainFocus() { listener_->onAfterGainFocus(); }
    void receiveUniformEventFromSessionLogic(const std::string& name, const BValue& value) {
        listener_->onReciveUniformEventFromSessionLogic(name, value);
    }

    // --- Touches
    void onOpenTeleportClicked(const std::string& teleport) { listener_->onOpenTeleportClicked(teleport); }
    void onLockTeleportClicked(const std::string& teleport) { listener_->onLockTeleportClicked(teleport); }
    void onCatcherClickDown(const std::string& catcher) { listener_->onCatcherClickDown(catcher); }
    void onCatcherClickUp(const std::string& catcher) { listener_->onCatcherClickUp(catcher); }
    void onCatcherGestureCompleted(const std::string& catcher, const std::string& gesture) { listener_->onCatcherGestureCompleted(catcher, gesture); }
    void onCloseupCatcherClickDown(const std::string& catcher) { listener_->onCloseupCatcherClickDown(catcher); }
    void onCloseupCatcherClickUp(const std::string& catcher) { listener_->onCloseupCatcherClickUp(catcher); }
    void onCloseupCatcherGestureCompleted(const std::string& catcher, const std::string& gesture) {
        listener_->onCloseupCatcherGestureCompleted(catcher, gesture);
    }
    void onAnyTouchLayerCreated() { listener_->onAnyTouchLayerCreated(); }
    void onAnyTouchLayerRemoved() { listener_->onAnyTouchLayerRemoved(); }
    void onDraggerStartDragNode(engine::Node* node) { listener_->onDraggerStartDragNode(node); }
    void onDraggerSuccessDragNodeToDest(engine::Node* node) { listener_->onDraggerSuccessDragNodeToDest(node); }
    void onDraggerFailDragNodeToDest(engine::Node* node) { listener_->onDraggerFailDragNodeToDest(node); }
    void onDraggerReturnDragNodeToOrigin(engine::Node* node) { listener_->onDraggerReturnDragNodeToOrigin(node); }

    // --- The view
    void onSessionZoomerStartZoomUp() { listener_->onSessionZoomerStartZoomUp(); }
    void onSessionZoomerEndsZoomUp() { listener_->onSessionZoomerEndsZoomUp(); }
    void onSessionZoomerStartZoomDown() { listener_->onSessionZoomerStartZoomDown(); }
    void onSessionZoomerEndsZoomDown() { listener_->onSessionZoomerEndsZoomDown(); }
    void onAttentionPointerEnded() { listener_->onSessionAttentionPointerEnded(); }
    void onCUStartOpening(const std::string& closeup) { listener_->onCUStartOpening(closeup); }
    void onCUOpened(const std::string& closeup) { listener_->onCUOpened(closeup); }
    void onCUStartClosing(const std::string& closeup) { listener_->onCUStartClosing(closeup); }
    void onCUClosed(const std::string& closeup) { listener_->onCUClosed(closeup); }
    void onSpineAnimTrackStart(const std::string& node, const std::string& animation) { listener_->onSpineAnimTrackStart(node, animation); }
    void onSpineAnimTrackComplete(const std::string& node, const std::string& animation) { listener_->onSpineAnimTrackComplete(node, animation); }

    // --- The story
    void onQVStoryLineBBTTriggered() { listener_->onQVStoryLineBBTTriggered(); }
    void onCSOpen(const std::string& cutsceneID) { listener_->onCSOpen(cutsceneID); }
    void onCSFinish(const std::string& cutsceneID) { listener_->onCSFinish(cutsceneID); }
    void onInventoryItemConsumed(const std::string& itemID) { listener_->onInventoryItemConsumed(itemID); }
    void onCollectibleObjectTaken(CollectibleObject* object) { listener_->onCollectibleObjectTaken(object); }
    void onCollectibleFlyAnimationCompleted(CollectibleObject* object) { listener_->onCollectibleFlyAnimationCompleted(object); }
    void onHiddenObjectTaken(const std::string& name) { listener_->onHiddenObjectTaken(name); }
    void onHiddenObjectSetRecorded(const std::string& name, const std::string& container) { listener_->onHiddenObjectSetRecorded(name, container); }
    void onAllHiddenObjectsTaken() { listener_->onAllHiddenObjectsTaken(); }

private:
    SessionParallaxerNode* parallaxer() const;
    SessionZoomerNode* zoomer() const;
    void endAlignment();

    TutorialGameSessionProxyListener* listener_;
    engine::WeakPtr<GameSession> session_;
    std::map<std::string, bool> catcherStates_; // to be given back
    std::set<std::string> lockedCharacters_;
    bool catchersLocked_ = false, catcherLockEnabled_ = true, collectiblesLocked_ = false, zoomerLocked_ = false, aligning_ = false;
    int parallaxLockCount_ = 0;
};
