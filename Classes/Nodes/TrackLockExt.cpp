#include "Classes/Nodes/TrackLockExt.h"

#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/SceneTools/AnimTrackedLockModule.h"
#include "Classes/Sessions/GameSession.h"
#include "engine/core/Text.h"

void TrackLockExt::attachLockModule(engine::Node& target, eGameNodeModule key, GameContainer* container) {
    if (tracksForLock_.empty() || target.getNodeModule(key)) return;
    auto module = std::make_unique<AnimTrackedLockModule>();
    module->setTracksForLock(engine::split(tracksForLock_, '|'));
    module->setTargetNode(&target);

    IMainSessionGui* hud = GuiManager::getInstance().getMainGui();
    if (hud && !lockTouches_) module->addLockersTracker(hud->getHintButtonLockersTracker());
    if (hud && lockTouches_) {
        module->addLockersTracker(dynamic_cast<LockersTracker*>(hud));
        module->addLockersTracker(container);
        module->addLockersTracker(container ? container->getDialogElementsContainer() : nullptr);
    }
    target.addNodeModule(key, module.release());
    target_ = &target;
    key_ = key;
}

GameContainer* TrackLockExt::findSession() {
    for (Node* node = getParent(); node; node = node->getParent())
        if (auto* session = dynamic_cast<GameSession*>(node)) return session;
    return nullptr;
}

void TrackLockExt::cleanup() {
    Node::cleanup();
    if (auto* module = AnimTrackedLockModule::of(target_.get(), key_)) module->onAllTracksEnded();
}
