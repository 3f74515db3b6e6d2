/*
 * Builds the picture of a collectible for the GUI and finds a collectible's record from its full
 * id. Both answer null when the layout or the id leads nowhere.
 */
#include "Classes/Achievements/Collectibles/CollectibleInfo.h"
#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/core/Text.h"

SceneHelper::NodePtr SceneHelper::createCollectibleUINode(const sCollectibleInfo& collectible, engine::Node* parent, bool badge) {
    // A badge looks the same in every state; otherwise each state but COLLECTIBLE_TAKEN counts as
    // not collected.
    const char* look = badge ? "badge" : collectible.state == COLLECTIBLE_TAKEN ? "collected" : "not_collected";
    // Filed by collection or by place.
    const sBGDNodeInfo* info = nullptr;
    // The collection is tried first, and the place just when that gives nothing.
    for (const std::string& group : {collectible.collectionID, collectible.locationID})
        if (!info) info = BGameManager::getInstance()->getBGDManager()->getNodeInfo({"COLLECTIBLES", engine::lowerCase(group), engine::lowerCase(collectible.id)}, look, {});
    const NodePtr node = info ? createNodeWithInfo(*info, parent) : nullptr;
    if (!node) return nullptr;
    node->setVisible(true);
    node->setCascadeOpacity(true);
    node->setAnchorPoint({0.5f, 0.5f});
    // Anchored at its middle, it is centred: a parent of 200 by 100 puts it at 100, 50.
    if (parent) node->setPosition(parent->getContentSize().toVec() / 2);
    return node;
}

const sCollectibleInfo* SceneHelper::getCollectibleInfoFromFullID(const std::string& fullID) {
    const std::vector<std::string> ids = engine::split(NodeHelper::idFromName(fullID), '_');
    // Exactly two parts are accepted: a_b asks for a and b, while a_b_c gives null. Neither id may
    // therefore contain an underscore.
    return ids.size() == 2 ? CollectiblesManager::getInstance().getCollectibleInfo(ids[0], ids[1]) : nullptr;
}
