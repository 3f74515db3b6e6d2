#include "Classes/Data/DataManager.h"
#include "Classes/Nodes/Story/QVCharSAAnim.h"
#include "Classes/Nodes/Story/QVCharSASprite.h"
#include "Classes/Nodes/Story/StoryNodeAdapters.h"
#include "engine/files/Files.h"

namespace {

using Avatar = QVCharSceneAvatar;

enum eAvatarParam { AVP_CHAR_ID, AVP_SCENE_ID, AVP_SCENE_MODE, AVP_CHAR_STATE, AVP_DEBUG_INFO };

const ParamIds avatarIdentity{AVP_CHAR_STATE, AVP_SCENE_MODE, AVP_SCENE_ID, AVP_CHAR_ID};

// Whether it is made with its view is not the view's to say, and its size belongs to its figure.
NTypeInfo asAvatar(NTypeInfo info) {
    info.hiddenInEdit = {{NT_NODE, {NP_CREATE}}};
    info.hiddenInCrossTarget = {{NT_NODE, {NP_CS_HEIGHT, NP_CS_WIDTH, NP_RCS_HEIGHT, NP_RCS_WIDTH}}};
    info.defaults = heldAt(0.5f);
    return info;
}

std::vector<NParam<Avatar>> avatarParamsOf(eNodeType type) {
    std::vector<NParam<Avatar>> params{
        param("char_id", "NONE", &Avatar::setCSACharID, &Avatar::getCSACharID),
        param("scene_id", "NONE", &Avatar::setCSASceneID, &Avatar::getCSASceneID),
        param("scene_mode", "NONE", &Avatar::setCSASceneMode, &Avatar::getCSASceneMode),
        param("char_state", "NONE", &Avatar::setCSAState, &Avatar::getCSAState),
        param("debug_info", false, &Avatar::setIsShowDebugInfo, &Avatar::isShowDebugInfo),
    };
    // Each is chosen from a list that depends on those before it.
    for (int id = AVP_CHAR_ID; id <= AVP_CHAR_STATE; ++id) {
        params[id].kind = PK_STRING_LIST;
        for (int later = id + 1; later <= AVP_CHAR_STATE; ++later) params[id].refresh[type].push_back(later);
    }
    return params;
}

// Offers the names that the game's data knows.
class NAAvatarIdentity : public NAGameNode<Avatar> {
protected:
    using NAGameNode::NAGameNode;

private:
    void fillListVecForParamInternal(int id, std::vector<std::string>& names, engine::Node* node) override {
        const auto offer = [&](const auto& records) {
            for (const auto& record : records) names.push_back(record.first);
        };
        const DataManager& data = DataManager::getInstance();
        names.push_back("NONE");
        if (id == AVP_CHAR_ID) return offer(data.getCharacterAvatarInfos());
        if (id == AVP_SCENE_ID) return offer(data.getScenesInfoMap());

        const auto* avatar = dynamic_cast<Avatar*>(node);
        const sSceneInfo* scene = avatar ? data.getSceneInfo(avatar->getCSASceneID()) : nullptr;
        if (!scene) return;
        if (id == AVP_SCENE_MODE) return offer(scene->modes);
        const sSceneModeInfo* mode = findById(scene->modes, avatar->getCSASceneMode());
        if (const auto* states = mode ? findById(mode->charactersStates, avatar->getCSACharID()) : nullptr) offer(*states);
    }
    void fillParamValueForListStringInternal(int, const std::string& name, BValue& value) override { value = name == "NONE" ? "" : name; }
    std::string getListStringForParamValueInternal(int, const BValue& value) override { return value.getString().empty() ? "NONE" : value.getString(); }
};

const NTypeInfo avatarInfo = asAvatar({
    .type = NT_CHAR_SCENE_AVATAR, .name = "CharSceneAvatar", .schema = {NT_CHAR_SCENE_AVATAR, NT_NODE},
    .edit = {AVP_CHAR_STATE, AVP_SCENE_MODE, AVP_SCENE_ID, AVP_CHAR_ID, AVP_DEBUG_INFO}, .save = avatarIdentity, .crossTarget = avatarIdentity,
    .canCreate = false,
});
const std::vector<NParam<Avatar>> avatarParams = avatarParamsOf(NT_CHAR_SCENE_AVATAR);

class NAQVCharSceneAvatar : public NAAvatarIdentity {
public:
    NAQVCharSceneAvatar() : NAAvatarIdentity(avatarInfo, avatarParams) {}

private:
    CreationSchema createCreationSchemaInternal() override { return {}; }
};

const NTypeInfo spriteAvatarInfo = asAvatar({
    .type = NT_CHAR_SA_SPRITE, .name = "CharSASprite", .schema = {NT_CHAR_SA_SPRITE, NT_CHAR_SCENE_AVATAR, NT_NODE},
    .edit = {}, .save = avatarIdentity, .crossTarget = avatarIdentity,
    .creation = {{PK_RESOURCE, BValue::Vector{RT_TEX_PACK, RT_TEX}, "Character Texture", true}},
});
const std::vector<NParam<Avatar>> spriteAvatarParams = avatarParamsOf(NT_CHAR_SA_SPRITE);

class NAQVCharSASprite : public NAAvatarIdentity {
public:
    NAQVCharSASprite() : NAAvatarIdentity(spriteAvatarInfo, spriteAvatarParams) {}

private:
    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const auto node = engine::make<QVCharSASprite>();
        return creation.isStringMap() && showCreationPicture(*node, creation, "Character Texture") ? node : nullptr;
    }
};

const NTypeInfo animAvatarInfo = asAvatar({
    .type = NT_CHAR_SA_ANIM, .name = "CharSAAnim", .schema = {NT_CHAR_SA_ANIM, NT_CHAR_SCENE_AVATAR, NT_SPINE, NT_ANIMATION, NT_BLENDING, NT_NODE},
    .edit = {}, .save = {}, .crossTarget = {}, .creation = skeletonFiles(),
});
const std::vector<NParam<QVCharSAAnim>> animAvatarParams;

class NAQVCharSAAnim : public NAGameNode<QVCharSAAnim> {
public:
    NAQVCharSAAnim() : NAGameNode(animAvatarInfo, animAvatarParams) {}

private:
    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const auto node = engine::make<QVCharSAAnim>();
        if (!loadCreationSkeleton(*node, creation)) return nullptr;
        const auto fileOf = [&](const char* entry) { return engine::Files::get().fullPath(getCreationResource(creation, entry)->path); };
        node->setOwnResources(fileOf("Skeleton"), fileOf("Atlas"));
        node->setAnchorPoint({0.5f, 0.5f});
        return node;
    }
};

const GameNodeAdapter<NAQVCharSceneAvatar> avatarAdapter;
const GameNodeAdapter<NAQVCharSASprite> spriteAvatarAdapter;
const GameNodeAdapter<NAQVCharSAAnim> animAvatarAdapter;

} // namespace
