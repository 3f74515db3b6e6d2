/*
 * Takes reports of what happens in a scene, from touches and drags to zooming, close-ups and the
 * story, through methods with empty bodies. The class has no fields, so no call depends on an
 * earlier one and their order does not matter here.
 */
#pragma once

#include <string>

// The types below appear only as pointers and references, so this header gets by without theirs.
class BValue;
class CollectibleObject;
namespace engine {
class Node;
}

// The running tutorial's view of the open scene. There is one only while a tutorial runs.
class TutorialGameSessionProxy {
public:
    // Neither this method nor those below are virtual: a call through this type runs the body
    // written here, even if a derived class declares the same name.
    void onGameSessionDestroy() {}
    void onSessionPaused() {}
    void onSessionResumed() {}
    void onBeforeLostFocus() {}
    void onLostFocus() {}
    void onGainFocus() {}
    void onAfterGainFocus() {}
    // The value comes by reference and is not kept.
    void receiveUniformEventFromSessionLogic(const std::string& name, const BValue& value) {}

    // --- Touches
    void onOpenTeleportClicked(const std::string& teleport) {}
    void onLockTeleportClicked(const std::string& teleport) {}
    void onCatcherSetEnable(const std::string& catcher, bool enabled) {}
    void onCatcherClickDown(const std::string& catcher) {}
    void onCatcherClickUp(const std::string& catcher) {}
    // Catcher first, then gesture. Both are strings, so swapped arguments would still compile.
    void onCatcherGestureCompleted(const std::string& catcher, const std::string& gesture) {}
    void onCloseupCatcherClickDown(const std::string& catcher) {}
    void onCloseupCatcherClickUp(const std::string& catcher) {}
    // The same order as for a catcher outside a close-up; the two kinds are told apart by the
    // method, not by an argument.
    void onCloseupCatcherGestureCompleted(const std::string& catcher, const std::string& gesture) {}
    void onAnyTouchLayerCreated() {}
    void onAnyTouchLayerRemoved() {}
    // The drag methods take a bare pointer and hold no reference to the node, so they do not
    // prolong its life.
    void onDraggerStartDragNode(engine::Node* node) {}
    void onDraggerSuccessDragNodeToDest(engine::Node* node) {}
    void onDraggerFailDragNodeToDest(engine::Node* node) {}
    void onDraggerReturnDragNodeToOrigin(engine::Node* node) {}

    // --- The view
    void onSessionZoomerStartZoomUp() {}
    void onSessionZoomerEndsZoomUp() {}
    void onSessionZoomerStartZoomDown() {}
    void onSessionZoomerEndsZoomDown() {}
    void onSessionParallaxerAlignFinish() {}
    void onAttentionPointerEnded() {}
    void onCUStartOpening(const std::string& closeup) {}
    void onCUOpened(const std::string& closeup) {}
    void onCUStartClosing(const std::string& closeup) {}
    void onCUClosed(const std::string& closeup) {}
    // The node's name comes before the animation's, here and on completion.
    void onSpineAnimTrackStart(const std::string& node, const std::string& animation) {}
    void onSpineAnimTrackComplete(const std::string& node, const std::string& animation) {}

    // --- The story
    void setStoryLineBBTsLocked(bool locked) {}
    void onQVStoryLineBBTTriggered() {}
    void onCSOpen(const std::string& cutsceneID) {}
    void onCSFinish(const std::string& cutsceneID) {}
    void onInventoryItemConsumed(const std::string& itemID) {}
    void onCollectibleObjectTaken(CollectibleObject* object) {}
    void onCollectibleFlyAnimationCompleted(CollectibleObject* object) {}
    void onHiddenObjectTaken(const std::string& name) {}
    // The set's name comes first, its container second.
    void onHiddenObjectSetRecorded(const std::string& name, const std::string& container) {}
    void onAllHiddenObjectsTaken() {}
};
