#include "Classes/Memories/HOMemories.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/Helper.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/HiddenObjects/HObjSprite.h"
#include "Classes/HiddenObjects/Modes/HOSessionModeBase.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/view/BGDFactory.h"
#include "engine/render/DrawNode.h"

using namespace sessions;

namespace {

// As the list and the ear know it.
sHiddenObjInfo describe(const sHOSpawnInfo& item, const sHiddenObjInfo* kind) {
    if (!kind) return {.id = item.id(), .strID = "str"};
    const std::string sound = kind->pickupSoundIDs.contains(item.id()) ? kind->pickupSoundIDs.at(item.id()).getString() : kind->pickupSoundID;
    return {.id = item.id(), .strID = kind->strID, .pickupSoundID = AudioManager::getInstance()->getMemHoPickUpSound(sound), .silhouettes = kind->silhouettes};
}

// The view has a model of each animation for each size.
std::string modelSuffix(const std::string& sizeClass) { return sizeClass == "medium" ? "middle" : sizeClass == "large" ? "big" : sizeClass; }

} // namespace

// --- What the list asks for

void HOMemories::setupHiddenInfoTemplate(Name sceneID, Name templateID) {
    const sHiddenInfo* scene = DataManager::getInstance().getHiddenInfo(sceneID);
    if (!scene || scene->templates.empty()) return;
    const std::string id = templateID.empty() ? getCustomTemplate() : templateID;
    const sHiddenTemplateInfo& chosen = scene->templates.contains(id) ? scene->templates.at(id) : scene->templates.begin()->second;
    setSessionSkinID(chosen.skinID);
    setSessionMode(createHOModeDelegate(chosen.mode));
    setCustomTemplateInfo(id, chosen.rewardItemID);

    Strings decoys, listed;
    for (const sHOSpawnInfo& decoy : round_.decoys) decoys.push_back(decoy.id());
    getSessionMode()->setTemplateTrashObjects(decoys);
    ById<sHiddenObjInfo> infos;
    for (const sHOSpawnInfo& item : round_.items) infos[item.id()] = describe(item, findById(scene->objects, item.name));

    std::vector<sTemplateHOSet> pairs;
    if (GameDirector::getInstance().getCurrentHOMode() == HOM_MEM_PAIRS) {
        for (size_t i = 0; i + 1 < round_.items.size(); i += 2) {
            const sHOSpawnInfo &one = round_.items[i], &twin = round_.items[i + 1];
            std::string name = one.name + "_pair";
            for (int alike = 1; std::ranges::count(listed, name); ++alike) name = one.name + "_pair_" + std::to_string(alike);
            pairs.push_back({listed.emplace_back(name), infos.at(one.id()).strID, {one.id(), twin.id()}});
        }
        setupTemplateSimpleObjects({}, infos);
        getSessionMode()->setObjectsSets(pairs);
        setupTemplateSetsObjects(pairs, infos);
    } else {
        for (const sHOSpawnInfo& item : round_.items) listed.push_back(item.id());
        setupTemplateSimpleObjects(listed, infos);
    }
    setupObjectsSequence(listed, pairs);
}

// --- What lies in the scene

void HOMemories::placeSpawnItem(const sHOSpawnInfo& place, bool trash) {
    if (!place.nodeInfo->creation.isStringMap()) return;
    const auto item = HObjSprite::create(place.nodeInfo->creation);
    item->setName(place.id());
    item->setAnchorPoint(middle);
    item->setPosition(toScene(place.zonePosition));
    root()->addChild(item, ZoneLayout::getLayerFromBgdInfo(*place.nodeInfo));
    setHiddenItemPatches(*item, place);
    showDebugRect(*item, trash ? "trash" : "search");
    if (trash) return;

    getSessionMode()->createGHObjInstance(place.id(), item.get(), "");
    onHiddenObjectInstanceCreated(place.id(), item.get());
    Helper::cloneActions(root()->getChildByName("item_anim_for_pair_mode_" + modelSuffix(place.sizeClass)), item.get());
    addDuplicateNodeInside(*item, place.sizeClass);
}

// Shadows go wherever their item does; the patch stays, until the item is taken.
void HOMemories::setHiddenItemPatches(HObjSprite& item, const sHOSpawnInfo& place) {
    for (const std::string suffix : {"_s", "_patch", "_s_up"}) {
        const sBGDNodeInfo* found = ZoneLayout::getPiece(place, suffix);
        if (!found) continue;
        sBGDNodeInfo info = *found;
        const auto piece = engine::refCast<engine::Sprite>(views().getFactory()->createNode({}, info, "", nullptr));
        if (!piece) continue;
        const Vec2 position = toScene(zone_->positionOf(place, info));
        const int z = suffix == "_s" ? -1 : ZoneLayout::getLayerFromBgdInfo(info);
        if (suffix == "_patch") {
            piece->setPosition(position);
            root()->addChild(patchNodes_[place.id()] = piece, z);
            showDebugRect(*piece, "patch");
        } else {
            piece->setCustomID("SHADOW");
            piece->setPosition(position - item.getPosition() + middleOf(item.getContentSize()));
            item.addChild(piece, z);
        }
    }
}

// A copy that adds its light to the item's, and is unseen until a track brings it out.
void HOMemories::addDuplicateNodeInside(HObjSprite& item, Name sizeClass) {
    const auto light = engine::refCast<engine::Sprite>(NodeHelper::copyNode(&item, "", false));
    if (!light) return;
    light->setName("backlight");
    light->setBlendFunc({.destination = 1});
    light->setOpacity(0);
    light->setAnchorPoint({});
    light->setPosition({});
    Helper::cloneActions(root()->getChildByName("anim_for_backlight_" + modelSuffix(sizeClass)), light.get());
    item.addChild(light, 1);
}

void HOMemories::showDebugRect(const Node& node, Name kind) {
    if (!MemoriesManager::getInstance().needShowDebugRects(kind)) return;
    const engine::Rect box = node.getBoundingBox();
    const auto outline = engine::DrawNode::create(2);
    outline->drawRect(box.origin, {box.maxX(), box.maxY()}, kind == "patch" ? engine::Color4F{1, 0, 0, 1} : engine::Color4F{0, 0, 1, 1});
    root()->addChild(outline, node.getLocalZ());
}

void HOMemories::onRemovePatches(Name name) {
    std::erase_if(patchNodes_, [&](const auto& patch) {
        const bool goes = name.empty() || patch.first == name;
        if (goes) patch.second->removeFromParent();
        return goes;
    });
}
