/*
 * Finds the node afresh on each call, from the main GUI through its session to the containers,
 * then down the path by child names. Nothing found is kept, so the answer follows the scene as it
 * changes.
 */
#include "Classes/SceneTools/ContainerNodeAssociator.h"

#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"

GameContainer* ContainerNodeAssociator::getAssociatNodeContainer() const {
    const IMainSessionGui* hud = GuiManager::getInstance().getMainGui();
    const SessionLogic* logic = hud ? hud->getSessionLogic() : nullptr;
    GameSession* session = logic ? logic->getSession() : nullptr;
    GameContainer* container = session ? session->getLastContainer() : nullptr;
    while (container && container->getContainerNode()->getName() != containerName_) container = container->getPrevContainer();
    return container;
}

engine::Node* ContainerNodeAssociator::follow(size_t steps) const {
    const GameContainer* container = getAssociatNodeContainer();
    engine::Node* node = container ? container->getContainerNode() : nullptr;
    // With the path {"a", "b"}, two steps give b, one gives its parent a, and none gives the
    // container's own node. The steps must not exceed the length of the path.
    for (size_t i = 0; node && i < steps; ++i) node = node->getChildByName(path_[i]);
    return node;
}
