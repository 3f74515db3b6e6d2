#include "corvel/effects/BVertexAnimation.h"
#include "corvel/effects/BVideo.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/particles/BMagicParticle.h"
#include "corvel/view/adapters/CreationResource.h"
#include "corvel/view/adapters/NANode.h"

using engine::RefPtr;

namespace {

const NTypeInfo vaoInfo{
    .type = NT_VAO, .name = "VAO", .schema = {NT_VAO, NT_ANIMATION, NT_BLENDING, NT_NODE},
    .edit = {0}, .save = {0}, .crossTarget = {0},
    .hiddenInCrossTarget = {{NT_NODE, {NP_RCS_HEIGHT, NP_RCS_WIDTH}}},
    .defaults = heldAt(0),
    .creation = {{PK_RESOURCE, BValue::Vector{RT_VAO}, "Animation", true}},
};
const std::vector<NParam<BVertexAnimation>> vaoParams{
    param("fps", 0, &BVertexAnimation::setFPS, &BVertexAnimation::getFps),
};

const NTypeInfo videoInfo{
    .type = NT_VIDEO, .name = "Video", .schema = {NT_VIDEO, NT_ANIMATION, NT_NODE},
    .hiddenInEdit = {{NT_NODE, {NP_CS_HEIGHT, NP_CS_WIDTH}}},
    .hiddenInSave = {{NT_NODE, {NP_RCS_HEIGHT, NP_RCS_WIDTH}}},
    .hiddenInCrossTarget = {{NT_NODE, {NP_RCS_HEIGHT, NP_RCS_WIDTH}}},
    .defaults = heldAt(0.5f),
    .creation = {{PK_RESOURCE, BValue::Vector{RT_VIDEO}, "Video", true}},
};
const std::vector<NParam<BVideo>> videoParams;

const NTypeInfo particlesInfo{
    .type = NT_MAGIC_PARTICLES, .name = "MagicParticles", .schema = {NT_MAGIC_PARTICLES, NT_ANIMATION, NT_NODE},
    .edit = {0}, .save = {0}, .crossTarget = {0},
    .defaults = heldAt(0),
    .creation = {{PK_RESOURCE, BValue::Vector{RT_M_PARTICLE}, "MagicPTC", true}},
};
const std::vector<NParam<BMagicParticle>> particlesParams{
    listParam("pos_mode", EPM_EMITTER_ONLY, &BMagicParticle::setEmitterPositionMode, &BMagicParticle::getEmitterPositionMode,
              {{"EMITTER_ONLY", EPM_EMITTER_ONLY}, {"PARTICLES_AND_EMITTER", EPM_PARTICLES_AND_EMITTER}}),
};

} // namespace

class NAVao : public NTableAdapter<BVertexAnimation> {
public:
    static NAdapter* create() { return createAdapter<NAVao>(); }
    NAVao() : NTableAdapter(vaoInfo, vaoParams) {}

private:
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const sResourceInfo* animation = getCreationResource(creation, "Animation");
        return animation ? BVertexAnimation::create(animation->path, false, false) : nullptr;
    }
};

class NAVideo : public NTableAdapter<BVideo> {
public:
    static NAdapter* create() { return createAdapter<NAVideo>(); }
    NAVideo() : NTableAdapter(videoInfo, videoParams) {}

private:
    // A video that can't be read leaves its node empty.
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const sResourceInfo* video = getCreationResource(creation, "Video");
        if (!video) return nullptr;
        auto node = BVideo::create();
        node->load(video->path);
        return node;
    }
};

class NAMagicParticles : public NTableAdapter<BMagicParticle> {
public:
    static NAdapter* create() { return createAdapter<NAMagicParticles>(); }
    NAMagicParticles() : NTableAdapter(particlesInfo, particlesParams) {}

private:
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const sResourceInfo* effects = getCreationResource(creation, "MagicPTC");
        auto node = effects ? BMagicParticle::create(effects->path, "") : nullptr;
        if (!node) return nullptr;
        node->setContentSize(BGameManager::getInstance()->getConfiguration()->getGLViewDesignSize() / 8);
        node->setAnimIFFistListTrack();
        return node;
    }
};

static const BGDBuiltInAdapter vao(&NAVao::create), video(&NAVideo::create), particles(&NAMagicParticles::create);
