#pragma once

#include <string>

class QVSceneTeleport;

// Views store the numbers.
enum class eTransitionEffectType { NONE, ZOOM, FISHEYE };

class QVSceneTeleportListener {
public:
    virtual ~QVSceneTeleportListener() = default;
    virtual void onQVSceneTeleportOpenSceneClick(QVSceneTeleport* teleport, const std::string& sceneID, const std::string& modeID) {}
    virtual void onQVSceneTeleportFakeOpenWithItem(QVSceneTeleport* teleport, const std::string& itemID) {}
    virtual void onQVSceneTeleportDisabledClick(QVSceneTeleport* teleport) {}
    virtual void onLockAnimationFinish(QVSceneTeleport* teleport) {}
    virtual void onHintHighlightFinish(QVSceneTeleport* teleport) {}
};
