#pragma once

#include <string>

class BValue;
class CollectibleObject;
namespace engine {
class Node;
}

// What a tutorial hears of the open scene.
class TutorialGameSessionProxyListener {
public:
    virtual ~TutorialGameSessionProxyListener() = default;

    virtual void onSessionPaused() {}
    virtual void onSessionResumed() {}
    virtual void onBeforeLostFocus() {}
    virtual void onLostFocus() {}
    virtual void onGainFocus() {}
    virtual void onAfterGainFocus() {}
    virtual void onReciveUniformEventFromSessionLogic(const std::string& name, const BValue& value) {}

    // --- Touches
    virtual void onOpenTeleportClicked(const std::string& teleport) {}
    virtual void onLockTeleportClicked(const std::string& teleport) {}
    virtual void onCatcherClickDown(const std::string& catcher) {}
    virtual void onCatcherClickUp(const std::string& catcher) {}
    virtual void onCatcherGestureCompleted(const std::string& catcher, const std::string& gesture) {}
    virtual void onCloseupCatcherClickDown(const std::string& catcher) {}
    virtual void onCloseupCatcherClickUp(const std::string& catcher) {}
    virtual void onCloseupCatcherGestureCompleted(const std::string& catcher, const std::string& gesture) {}
    virtual void onAnyTouchLayerCreated() {}
    virtual void onAnyTouchLayerRemoved() {}
    virtual void onDraggerStartDragNode(engine::Node* node) {}
    virtual void onDraggerSuccessDragNodeToDest(engine::Node* node) {}
    virtual void onDraggerFailDragNodeToDest(engine::Node* node) {}
    virtual void onDraggerReturnDragNodeToOrigin(engine::Node* node) {}

    // --- The view
    virtual void onSessionZoomerStartZoomUp() {}
    virtual void onSessionZoomerEndsZoomUp() {}
    virtual void onSessionZoomerStartZoomDown() {}
    virtual void onSessionZoomerEndsZoomDown() {}
    virtual void onSessionParallaxerAlignStart() {}
    virtual void onSessionParallaxerAlignFinish() {}
    virtual void onSessionAttentionPointerEnded() {}
    virtual void onCUStartOpening(const std::string& closeup) {}
    virtual void onCUOpened(const std::string& closeup) {}
    virtual void onCUStartClosing(const std::string& closeup) {}
    virtual void onCUClosed(const std::string& closeup) {}
    virtual void onSpineAnimTrackStart(const std::string& node, const std::string& animation) {}
    virtual void onSpineAnimTrackComplete(const std::string& node, const std::string& animation) {}

    // --- The story
    virtual void onQVStoryLineBBTTriggered() {}
    virtual void onCSOpen(const std::string& cutsceneID) {}
    virtual void onCSFinish(const std::string& cutsceneID) {}
    virtual void onInventoryItemConsumed(const std::string& itemID) {}
    virtual void onCollectibleObjectTaken(CollectibleObject* object) {}
    virtual void onCollectibleFlyAnimationCompleted(CollectibleObject* object) {}
    virtual void onHiddenObjectTaken(const std::string& name) {}
    virtual void onHiddenObjectSetRecorded(const std::string& name, const std::string& container) {}
    virtual void onAllHiddenObjectsTaken() {}
};
