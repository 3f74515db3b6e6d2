/*
 * Ties the highlight of an exit to the life of a hint component, which ends on the controller's
 * report.
 */
#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Hints/HintVisualComponentBase.h"
#include "Classes/Sessions/TeleportsControllerListener.h"

class TeleportsController;

// Lights the exit that leads to a scene.
class TeleportHighlightComp : public HintVisualComponentBase, public TeleportsControllerListener, public AudioProvider {
public:
    // Without a scene, setTeleportLockID has to follow before the preparation.
    static engine::RefPtr<TeleportHighlightComp> create(const std::string& sceneID = {});

    void setTeleportLockID(const std::string& sceneID) { sceneID_ = sceneID; }
    Ptr doVisualPreparation() override;

private:
    TeleportHighlightComp();

    void onStartExecuting() override;
    void onSceneTeleportFinishHighlight(QVSceneTeleport* teleport) override;
    void onCleanup() override;

    std::string sceneID_;
    // Set at the start and weak, so it doesn't keep the controller alive; check it before use.
    engine::WeakPtr<TeleportsController> teleports_;
};
