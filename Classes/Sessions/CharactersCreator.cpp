/*
 * Keeps a building description for each pairing of character and state, and turns one into a live
 * avatar on request. While a view is read, avatar descriptions are stored together with the names
 * of the layers above them. A later request looks the pairing up, finds the layer, has the view
 * factory build the node there, and then applies what the session's logic knows of that state. A
 * request made before its description is stored gives null.
 */
#include "Classes/Sessions/CharactersCreator.h"

#include "Classes/Nodes/GameTypes.h"
#include "Classes/Nodes/Story/QVCharSceneAvatar.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/view/BGDFactory.h"

using namespace sessions;
using engine::Node;

// Any node info may be passed in; those without avatar parameters, or lacking either the id or the
// state, are skipped.
void CharactersCreator::saveCharCreateInfo(const sBGDNodeInfo& info, const std::vector<std::string>& parentPath) {
    constexpr int charID = 0, charState = 3; // among the parameters that all avatars share
    const auto shared = info.params.find(NT_CHAR_SCENE_AVATAR);
    if (shared == info.params.end() || !shared->second.contains(charID) || !shared->second.contains(charState)) return;
    // The key is the two texts joined with nothing between them, so "anna" in state "sit" is
    // stored under "annasit". createAvatar must join them in the same order.
    createInfos_[shared->second.at(charID).getString() + shared->second.at(charState).getString()] = {info, parentPath};
}

QVCharSceneAvatar* CharactersCreator::createCharSceneAvatar(const std::string& charID, const std::string& state) {
    QVCharSceneAvatar* avatar = createAvatar(charID, state);
    if (avatar) setupAvatar(*avatar);
    return avatar;
}

QVCharSceneAvatar* CharactersCreator::createAvatar(const std::string& charID, const std::string& state) {
    sCharCreateInfo* info = findById(createInfos_, charID + state);
    BGDFactory* factory = views().getFactory();
    if (!info || !factory) return nullptr;

    Node* parent = &session_;
    // Each name is looked up on the session itself and the last one found wins; names that match
    // nothing are passed over. With none found, the avatar goes straight into the session.
    for (const std::string& name : info->parentPath)
        if (Node* layer = session_.getChildByName(name)) parent = layer;

    const auto node = factory->buildWithAll([&] { return factory->createNodeInstanceFromInfo(info->nodeInfo, parent); });
    if (!node) return nullptr;
    factory->setupNodeInstanceFromInfo(node.get(), info->nodeInfo, "DEFAULT");

    // Only a direct child of the session is aligned here; one inside a layer is left as built.
    if (parent == &session_ && session_.getSessionParallaxer()) session_.getSessionParallaxer()->actualizePositionForChild(node.get());
    return dynamic_cast<QVCharSceneAvatar*>(node.get());
}

void CharactersCreator::setupAvatar(QVCharSceneAvatar& avatar) const {
    const SessionLogic* logic = session_.getSessionLogic();
    if (!logic) return;
    avatar.getAvatarNode()->setVisible(true);
    avatar.getAvatarNode()->setOpacity(255);
    // Any gap on the way, be it no mode, no entry for the character or none for the state, leaves
    // the avatar visible but without a logic state.
    const sSceneModeInfo* mode = logic->getSceneModeInfo();
    const auto* states = mode ? findById(mode->charactersStates, avatar.getCSACharID()) : nullptr;
    if (const auto* state = states ? findById(*states, avatar.getCSAState()) : nullptr) avatar.setupLogicState(state);
}
