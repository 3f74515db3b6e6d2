#include "corvel/nodes/BShimmerSprite.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "corvel/view/adapters/CreationResource.h"
#include "corvel/view/adapters/NANode.h"

using engine::RefPtr;

namespace {

// --- What every animated node has

enum eAnimationParam { AP_TRACK, AP_LOOPED, AP_STATE, AP_FRAME };

// A node that only notes down what it is to play next is told directly all the same.
template <class Change> bool changeNow(BAnimationIface& node, Change&& change) {
    const bool preset = node.isAnimPresetModeEnabled();
    node.setIsAnimPresetModeEnabled(false);
    change();
    node.setIsAnimPresetModeEnabled(preset);
    return true;
}

const NTypeInfo animationInfo{
    .type = NT_ANIMATION, .name = "Animation", .schema = {},
    .edit = {AP_FRAME, AP_TRACK, AP_LOOPED, AP_STATE}, .save = {AP_FRAME, AP_TRACK, AP_LOOPED, AP_STATE}, .crossTarget = {AP_LOOPED, AP_STATE},
    .canCreate = false,
};
using Animated = BAnimationIface;
const std::vector<NParam<Animated>> animationParams{
    {"track", PK_STRING_LIST, "", [](Animated& n, const BValue& v) { return changeNow(n, [&] { n.setAnimIFTrackID(v.getString()); }); }, [](Animated& n) { return BValue(n.getAnimIFTrackID()); }},
    {"looped", PK_BOOL, false, [](Animated& n, const BValue& v) { return changeNow(n, [&] { n.setIsAnimIFLooped(v.getBool()); }); }, [](Animated& n) { return BValue(n.isAnimIFLooped()); }},
    {"state", PK_INT_LIST, -1, [](Animated& n, const BValue& v) { return changeNow(n, [&] { n.setAnimIFState(eAnimationIfaceState(v.getInt())); }); }, [](Animated& n) { return BValue(int(n.getAnimIFState())); },
     {}, {{"PAUSED", AIS_PAUSED}, {"PLAYED", AIS_PLAYED}}},
    {"frame", PK_FLOAT, 0.0f, [](Animated& n, const BValue& v) { return changeNow(n, [&] { n.setAnimIFFrame(v.getFloat()); }); }, [](Animated& n) { return BValue(n.getAnimIFFrame()); }},
};

// --- Skeletons

const NTypeInfo spineInfo{
    .type = NT_SPINE, .name = "Spine", .schema = {NT_SPINE, NT_ANIMATION, NT_BLENDING, NT_NODE},
    .edit = {0}, .save = {0}, .crossTarget = {0},
    .defaults = heldAt(0),
    .creation = {{PK_RESOURCE, BValue::Vector{RT_SP_ATLAS}, "Atlas", true}, {PK_RESOURCE, BValue::Vector{RT_SP_SKEL}, "Skeleton", true}},
};
const std::vector<NParam<BSpineAnimation>> spineParams{
    {"time_scale", PK_FLOAT, 1.0f, [](BSpineAnimation& n, const BValue& v) { n.setTimeScale(v.getFloat()); return true; }, [](BSpineAnimation& n) { return BValue(n.getTimeScale()); }},
};

// --- Shimmering sprites. The shimmer drives the opacity, which is nobody else's then.

const NTypeInfo shimmerInfo{
    .type = NT_SHIMMER_SPRITE, .name = "ShimmerSprite", .schema = {NT_SHIMMER_SPRITE, NT_ANIMATION, NT_BLENDING, NT_NODE},
    .edit = {0, 1, 2, 3, 4, 5}, .save = {0, 1, 2, 3, 4, 5}, .crossTarget = {0, 1, 2, 3, 4, 5},
    .hiddenInEdit = {{NT_NODE, {NP_OPACITY}}}, .hiddenInSave = {{NT_NODE, {NP_OPACITY}}},
    .hiddenInCrossTarget = {{NT_NODE, {NP_OPACITY, NP_CS_HEIGHT, NP_CS_WIDTH, NP_RCS_HEIGHT, NP_RCS_WIDTH}}, {NT_BLENDING, {0, 1}}},
    .defaults = {{NT_NODE, {{NP_ANC_Y, 0.5f}, {NP_ANC_X, 0.5f}}}, {NT_BLENDING, {{0, 1}, {1, 772}}}},
    .creation = {picturesOf("Texture", true)},
};
using Shimmer = BShimmerSprite;
const std::vector<NParam<Shimmer>> shimmerParams{
    {"alpha_base", PK_FLOAT, 255.0f, [](Shimmer& n, const BValue& v) { n.setBaseAlpha(v.getFloat()); return true; }, [](Shimmer& n) { return BValue(n.getBaseAlpha()); }},
    {"alpha_flick", PK_FLOAT, 50.0f, [](Shimmer& n, const BValue& v) { n.setFlickAlpha(v.getFloat()); return true; }, [](Shimmer& n) { return BValue(n.getFlickAlpha()); }},
    {"fade_time", PK_FLOAT, 1.0f, [](Shimmer& n, const BValue& v) { n.setFadeTime(v.getFloat()); return true; }, [](Shimmer& n) { return BValue(n.getFadeTime()); }},
    {"between_time", PK_FLOAT, 0.1f, [](Shimmer& n, const BValue& v) { n.setBetweenFadeTime(v.getFloat()); return true; }, [](Shimmer& n) { return BValue(n.getBetweenFadeTime()); }},
    {"delay_time", PK_FLOAT, 1.0f, [](Shimmer& n, const BValue& v) { n.setDelayTime(v.getFloat()); return true; }, [](Shimmer& n) { return BValue(n.getDelayTime()); }},
    {"start_time", PK_FLOAT, 0.0f, [](Shimmer& n, const BValue& v) { n.setStartDelayTime(v.getFloat()); return true; }, [](Shimmer& n) { return BValue(n.getStartDelayTime()); }},
};

} // namespace

// Track, looping, state and frame of anything that is animated.
class NAAnimation : public NTableAdapter<BAnimationIface> {
public:
    static NAdapter* create() { return createAdapter<NAAnimation>(); }
    NAAnimation() : NTableAdapter(animationInfo, animationParams) {}

private:
    RefPtr<engine::Node> createTargetInternal(const BValue&) override { return nullptr; }
    bool isListed(ParamList, int id, BAnimationIface* node) override {
        if (id == AP_TRACK) return node && node->isAnimIFSupportTracks();
        if (id == AP_FRAME) return node && node->isAnimIFSupportFrames();
        return true;
    }

    // Tracks are called what the node calls them.
    void fillListVecForParamInternal(int id, std::vector<std::string>& names, engine::Node* node) override {
        if (id != AP_TRACK) return NTableAdapter::fillListVecForParamInternal(id, names, node);
        if (auto* animated = dynamic_cast<BAnimationIface*>(node)) animated->fillAnimIFTracksList(names);
    }
    void fillParamValueForListStringInternal(int id, const std::string& name, BValue& value) override {
        if (id == AP_TRACK) value = name;
        else NTableAdapter::fillParamValueForListStringInternal(id, name, value);
    }
    std::string getListStringForParamValueInternal(int id, const BValue& value) override {
        return id == AP_TRACK ? value.getString() : NTableAdapter::getListStringForParamValueInternal(id, value);
    }
};

class NASpine : public NTableAdapter<BSpineAnimation> {
public:
    static NAdapter* create() { return createAdapter<NASpine>(); }
    NASpine() : NTableAdapter(spineInfo, spineParams) {}

private:
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const auto node = engine::make<BSpineAnimation>();
        return loadCreationSkeleton(*node, creation) ? node : nullptr;
    }
};

class NAShimmerSprite : public NTableAdapter<BShimmerSprite> {
public:
    static NAdapter* create() { return createAdapter<NAShimmerSprite>(); }
    NAShimmerSprite() : NTableAdapter(shimmerInfo, shimmerParams) {}

private:
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        if (creation.checkType(BValue::STRING)) return BShimmerSprite::create(creation.getString());
        const sResourceInfo* resource = getCreationResource(creation, "Texture");
        if (!resource) return nullptr;
        if (!hasCreationFrame(creation, "Texture")) return BShimmerSprite::create(resource->path);
        engine::SpriteFrame* frame = loadCreationFrame(creation, "Texture", *resource);
        return frame ? BShimmerSprite::createWithSpriteFrame(RefPtr(frame)) : nullptr;
    }
};

static const BGDBuiltInAdapter animation(&NAAnimation::create), spine(&NASpine::create), shimmer(&NAShimmerSprite::create);
