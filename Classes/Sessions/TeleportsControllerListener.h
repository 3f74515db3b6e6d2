#pragma once

class QVSceneTeleport;

class TeleportsControllerListener {
public:
    virtual ~TeleportsControllerListener() = default;
    virtual void onOpenSceneTeleportClick(QVSceneTeleport* teleport) {}
    virtual void onFakeSceneOpenWithItme(QVSceneTeleport* teleport) {}
    virtual void onCloseSceneTeleportClick(QVSceneTeleport* teleport) {}
    virtual void onSceneTeleportFinishHighlight(QVSceneTeleport* teleport) {}
};
