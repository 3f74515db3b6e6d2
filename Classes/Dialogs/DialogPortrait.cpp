#include "Classes/Dialogs/DialogPortrait.h"

#include "Classes/Data/DataManager.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/files/BTCacheWrapper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDManager.h"
#include "engine/core/Text.h"
#include "engine/render/ClippingNode.h"
#include "engine/render/DrawNode.h"

using engine::RefPtr;
using engine::Sprite;

namespace {

// So that the head's picture replaces that part of the body's, also while both fade.
RefPtr<engine::Node> cutOut(RefPtr<Sprite> body, const engine::Rect& hole) {
    const auto stencil = engine::DrawNode::create();
    stencil->drawSolidRect(hole.origin, {hole.maxX(), hole.maxY()}, {});
    const auto rest = engine::ClippingNode::create(stencil);
    rest->setName("body");
    rest->setInverted(true);
    rest->setCascadeOpacity(true);
    rest->setContentSize(body->getContentSize());
    rest->addChild(std::move(body));
    return rest;
}

} // namespace

namespace dialogPortrait {

const sCharacterAvatarInfo* findSpeaker(const sDialogSpeechInfo& speech) {
    const DataManager& data = DataManager::getInstance();
    const std::string_view id = speech.characterID;
    const sCharacterAvatarInfo* character = data.getCharacterAvatarInfo(id);
    return character ? character : data.getCharacterAvatarInfo(id.substr(0, id.rfind('_')));
}

std::string speakerName(const sDialogSpeechInfo& speech) {
    const sCharacterAvatarInfo* character = findSpeaker(speech);
    return character ? BGameManager::getInstance()->getStringManager()->getString(character->nameID) : std::string();
}

void showFromRecord(engine::Node& holder, const sCharacterAvatarInfo& character, const sDialogSpeechInfo& speech) {
    if (character.bodyFrameID.empty()) return;
    BTCacheWrapper::getInstance()->loadTexturePackFile(BGameManager::getInstance()->getResourceManager()->getResPath(character.packID));
    holder.setCascadeOpacity(true);
    const RefPtr<Sprite> body = Sprite::createWithFrameName(character.bodyFrameID);
    if (body) {
        body->setAnchorPoint({0, 0});
        holder.setContentSize(body->getContentSize());
    }

    const auto frame = character.emotionFrames.find(speech.emotion == DSCE_DEFAULT ? character.defaultEmotion : speech.emotion);
    const RefPtr<Sprite> head = frame == character.emotionFrames.end() || frame->second.empty() ? nullptr : Sprite::createWithFrameName(frame->second);
    if (head) {
        const engine::Size size = holder.getContentSize();
        head->setPosition({size.width * character.headPos.x, size.height * character.headPos.y});
        holder.addChild(head, 1, "head");
    }
    if (body) holder.addChild(head ? cutOut(body, head->getBoundingBox()) : RefPtr<engine::Node>(body));
}

Sprite* showFromView(engine::Node& holder, const sDialogSpeechInfo& speech) {
    if (speech.gamePartID.empty()) return nullptr;
    BGDManager& views = *BGameManager::getInstance()->getBGDManager();
    sBGDNodeInfo* info = views.getNodeInfo({"AVATARS", speech.gamePartID, engine::lowerCase(speech.characterID)}, "normal", "");
    const RefPtr<Sprite> portrait = engine::refCast<Sprite>(info ? views.getFactory()->createNodeInstanceFromInfo(*info, nullptr) : nullptr);
    if (!portrait) return nullptr;
    views.getFactory()->setupNodeInstanceFromInfo(portrait.get(), *info, "");

    const std::string emotion = engine::lowerCase(DataManager::convertDialogSpeechCharacterEmotionToString(speech.emotion));
    for (const auto& face : portrait->getChildren()) face->setVisible(face->getName() == emotion);
    // Its middle is on the holder's place, but it hangs by its right edge: one that its view scales grows to the left.
    holder.setAnchorPoint({0, 0});
    portrait->setAnchorPoint({1, 0});
    portrait->setPosition({portrait->getContentSize().width / 2, 0});
    portrait->setVisible(true);
    portrait->setOpacity(255);
    portrait->setCascadeOpacity(true);
    holder.setCascadeOpacity(true);
    holder.setContentSize(portrait->getContentSize());
    holder.addChild(portrait, 0, "avatar");
    return portrait.get();
}

} // namespace dialogPortrait
