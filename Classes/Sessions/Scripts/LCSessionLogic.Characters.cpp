#include "Classes/Nodes/Story/QVCharSceneAvatar.h"
#include "Classes/Sessions/CharactersCreator.h"
#include "Classes/Sessions/CharactersManager.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/render/Sprite.h"

#include <algorithm>

using namespace sessions;
using engine::Node;

// --- Who is here

bool LCSessionLogic::isThisRoom(const std::string& sceneID, const std::string& modeID) const {
    return sceneID == getSessionSceneID() && modeID == getSessionSceneModeID();
}

bool LCSessionLogic::isCharOnCurrentScene(const std::string& charID) const {
    const sCharacterGameState* character = CharactersManager::getInstance().getCharState(charID);
    return character && isThisRoom(character->sceneID, character->modeID);
}

void LCSessionLogic::removeCharFromCurrentScene(const std::string& charID) {
    if (isCharOnCurrentScene(charID)) CharactersManager::getInstance().moveCharToVoid(charID);
}

void LCSessionLogic::moveCharToVoidBeforeChangeScene(const std::string& charID) {
    if (std::ranges::find(charsToVoidOnLeave_, charID) == charsToVoidOnLeave_.end()) charsToVoidOnLeave_.push_back(charID);
}

void LCSessionLogic::onCharactersManagerCharChangeState(const std::string& charID, const std::string& sceneID, const std::string& modeID,
                                                        const std::string& state) {
    removeCharSceneAvatar(charID);
    if (isThisRoom(sceneID, modeID)) createCharSceneAvatar(charID, state);
}

void LCSessionLogic::onCharactersManagerCharChangeScene(const std::string& charID, const std::string& sceneID, const std::string& modeID) {
    if (!isThisRoom(sceneID, modeID)) removeCharSceneAvatar(charID);
}

// --- Their avatars

void LCSessionLogic::prepareCharAvatars() {
    for (const auto& [charID, state] : CharactersManager::getInstance().enumerateCharsForScene(getSessionSceneID(), getSessionSceneModeID()))
        createCharSceneAvatar(charID, state);
}

void LCSessionLogic::createCharSceneAvatar(const std::string& charID, const std::string& state) {
    GameSession* session = getSession();
    if (!session) return;
    // One may have come between the building of the scene and its opening.
    removeCharSceneAvatar(charID);
    QVCharSceneAvatar* avatar = session->getCachedCharSceneAvatar(charID, state);
    if (!avatar && session->getCharactersCreator()) avatar = session->getCharactersCreator()->createCharSceneAvatar(charID, state);
    if (!avatar || !avatar->getAvatarNode()) return;

    charAvatars_[charID] = avatar->getAvatarNode();
    avatar->setQVCharSAListener(this);
    avatar->determineIsTouchEnabled();
    avatar->getAvatarNode()->setVisible(true);
    resumeCharAvatarIdleAnim(charID);
}

bool LCSessionLogic::removeCharSceneAvatar(const std::string& charID) {
    QVCharSceneAvatar* avatar = getCharAvatar(charID);
    if (!charAvatars_.erase(charID)) return false;
    if (getSession()) getSession()->removeCharSceneAvatar(avatar);
    return true;
}

std::vector<std::string> LCSessionLogic::getCharactersSANames() const {
    std::vector<std::string> names;
    for (const auto& [charID, avatar] : charAvatars_) names.push_back(charID);
    return names;
}

Node* LCSessionLogic::getCharAvatarNode(const std::string& charID) const {
    const auto* node = findById(charAvatars_, charID);
    return node ? node->get() : nullptr;
}

QVCharSceneAvatar* LCSessionLogic::getCharAvatar(const std::string& charID) const { return dynamic_cast<QVCharSceneAvatar*>(getCharAvatarNode(charID)); }

BSpineAnimation* LCSessionLogic::getCharAvatarAnim(const std::string& charID) const { return dynamic_cast<BSpineAnimation*>(getCharAvatarNode(charID)); }

engine::Sprite* LCSessionLogic::getCharAvatarSprite(const std::string& charID) const { return dynamic_cast<engine::Sprite*>(getCharAvatarNode(charID)); }

bool LCSessionLogic::isCharacterSAEnable(const std::string& charID) const {
    const QVCharSceneAvatar* avatar = getCharAvatar(charID);
    return avatar && avatar->isTouchEnabled();
}

void LCSessionLogic::setCharacterSAEnable(const std::string& charID, bool enabled) {
    if (QVCharSceneAvatar* avatar = getCharAvatar(charID)) avatar->setIsTouchEnabled(enabled);
}

float LCSessionLogic::getDeltaParallaxMoveForFocusedOnCharacter(const std::string& charID) const {
    const Node* node = getCharAvatarNode(charID);
    if (!node || !node->getParent()) return 0;
    // All of the space that the figure has, and all of one that is drawn larger.
    const engine::Rect box = node->getBoundingBox();
    const float width = node->getContentSize().width, start = node->getPositionX() - node->getAnchorPoint().x * width;
    const auto across = [&](float x) { return node->getParent()->convertToWorldSpace({x, box.minY()}).x; };
    const float left = across(std::min(start, box.minX())), right = across(std::max(start + width, box.maxX()));
    const float leftmost = 0.025f * screenSize().width, rightmost = 0.975f * screenSize().width;
    return left < leftmost ? leftmost - left : std::min(rightmost - right, 0.0f);
}

// --- Their movements

void LCSessionLogic::resumeCharAvatarIdleAnim(const std::string& charID) {
    const engine::RefPtr<BSpineAnimation> avatar(getCharAvatarAnim(charID));
    if (!avatar || avatar->isAnimationPaused()) return;
    const std::string track = avatar->getCurTrackName();
    if (track.empty()) return;
    const eSpineLoopMode mode = avatar->getLoopMode();
    runCharAvatarAnimation(charID, track, mode == SLM_LOOP);
    if (avatar->getCustomID() != "LIGHT_MAP") return;
    // The light on a figure is a second skeleton, which must move in step.
    for (const auto& child : avatar->getChildren())
        if (auto* light = dynamic_cast<BSpineAnimation*>(child.get())) light->playTrack(track, mode);
}

float LCSessionLogic::runCharAvatarAnimation(const std::string& charID, const std::string& track, bool loop, bool mix) {
    const engine::RefPtr<BSpineAnimation> avatar(getCharAvatarAnim(charID));
    if (!avatar) return 0;
    if (getContainer()) getContainer()->listenToSpineAnimation(*avatar);
    const bool mixed = avatar->isGlobalMixEnabled();
    avatar->setIsGlobalMixEnabled(mix);
    const engine::TrackEntry* entry = avatar->playTrack(track, loop ? SLM_LOOP : SLM_ONCE);
    avatar->setIsGlobalMixEnabled(mixed);
    if (!entry) return 0;
    const float duration = entry->getAnimationEnd() - entry->getAnimationStart();
    GameContainer::accompanySpineTrack(*avatar, track);
    return duration;
}

float LCSessionLogic::runCharAvatarActionTrack(const std::string& charID, const std::string& track) {
    if (!charAvatars_.contains(charID)) return 0;
    Node* node = getCharAvatarNode(charID);
    const engine::Action* action = views().playActionTrack(node, track);
    if (!action) return 1; // callers wait for that long
    if (getSession()) getSession()->listenToActionTracks(*node);
    return durationOf(action);
}

void LCSessionLogic::setCharAvatarSlotVisible(const std::string& charID, const std::string& slot, bool visible) {
    setSpineAnimSlotVisibility(getCharAvatarNode(charID), slot, visible);
}
