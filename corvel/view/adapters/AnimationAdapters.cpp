/*
 * Describes animated nodes by tables: what they have in common, then skeletons and shimmering
 * sprites. The common adapter makes no nodes; the schemas of the other two name its type, so its
 * parameters stand beside their own. Its setters go through setNow, which takes the node out of
 * preset mode for one call. The objects on the last line hand the create functions to the built-in
 * adapters.
 */
#include "corvel/nodes/BShimmerSprite.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "corvel/view/adapters/CreationResource.h"
#include "corvel/view/adapters/NANode.h"

using engine::RefPtr;

namespace {

// --- What every animated node has

enum eAnimationParam { AP_TRACK, AP_LOOPED, AP_STATE, AP_FRAME };

using Animated = BAnimationIface;

// A node that only notes down what it is to play next is told directly all the same.
template <class Value> auto setNow(void (Animated::*set)(Value)) {
    return [=](Animated& node, const auto& value) {
        // The former mode is remembered and put back, so a node that was in preset mode is in it
        // again after the call.
        const bool preset = node.isAnimPresetModeEnabled();
        node.setIsAnimPresetModeEnabled(false);
        (node.*set)(value);
        node.setIsAnimPresetModeEnabled(preset);
    };
}

// The ids are those of eAnimationParam. With canCreate false this type serves only as a layer in
// the schemas of others.
const NTypeInfo animationInfo{
    .type = NT_ANIMATION, .name = "Animation", .schema = {},
    .edit = {AP_FRAME, AP_TRACK, AP_LOOPED, AP_STATE}, .save = {AP_FRAME, AP_TRACK, AP_LOOPED, AP_STATE}, .crossTarget = {AP_LOOPED, AP_STATE},
    .canCreate = false,
};
// The rows must stay in the order of eAnimationParam, since an id is an index: "track" is 0 and
// "frame" is 3. The track has a handwritten row because its kind is a list of strings, which
// param() would not choose. The state starts at -1, which has no name in its list.
const std::vector<NParam<Animated>> animationParams{
    {"track", PK_STRING_LIST, "", [](Animated& n, const BValue& v) { setNow(&Animated::setAnimIFTrackID)(n, v.getString()); return true; },
     [](Animated& n) { return BValue(n.getAnimIFTrackID()); }},
    param("looped", false, setNow(&Animated::setIsAnimIFLooped), &Animated::isAnimIFLooped),
    listParam("state", eAnimationIfaceState(-1), setNow(&Animated::setAnimIFState), &Animated::getAnimIFState,
              {{"PAUSED", AIS_PAUSED}, {"PLAYED", AIS_PLAYED}}),
    param("frame", 0.0f, setNow(&Animated::setAnimIFFrame), &Animated::getAnimIFFrame),
};

// --- Skeletons

const NTypeInfo spineInfo{
    .type = NT_SPINE, .name = "Spine", .schema = {NT_SPINE, NT_ANIMATION, NT_BLENDING, NT_NODE},
    .edit = {0}, .save = {0}, .crossTarget = {0},
    .defaults = heldAt(0),
    .creation = {{PK_RESOURCE, BValue::Vector{RT_SP_ATLAS}, "Atlas", true}, {PK_RESOURCE, BValue::Vector{RT_SP_SKEL}, "Skeleton", true}},
};
// A single row, so its id is 0, the one that the lists of spineInfo name.
const std::vector<NParam<BSpineAnimation>> spineParams{param("time_scale", 1.0f, &BSpineAnimation::setTimeScale, &BSpineAnimation::getTimeScale)};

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
// The ids 0 to 5 in shimmerInfo count these rows from the top. A row put in between would shift
// the ones after it, and the lists would have to follow.
const std::vector<NParam<Shimmer>> shimmerParams{
    param("alpha_base", 255.0f, &Shimmer::setBaseAlpha, &Shimmer::getBaseAlpha),
    param("alpha_flick", 50.0f, &Shimmer::setFlickAlpha, &Shimmer::getFlickAlpha),
    param("fade_time", 1.0f, &Shimmer::setFadeTime, &Shimmer::getFadeTime),
    param("between_time", 0.1f, &Shimmer::setBetweenFadeTime, &Shimmer::getBetweenFadeTime),
    param("delay_time", 1.0f, &Shimmer::setDelayTime, &Shimmer::getDelayTime),
    param("start_time", 0.0f, &Shimmer::setStartDelayTime, &Shimmer::getStartDelayTime),
};

} // namespace

// Track, looping, state and frame of anything that is animated.
class NAAnimation : public NTableAdapter<BAnimationIface> {
public:
    static NAdapter* create() { return createAdapter<NAAnimation>(); }
    NAAnimation() : NTableAdapter(animationInfo, animationParams) {}

private:
    // Nothing to create: canCreate is false for this type.
    RefPtr<engine::Node> createTargetInternal(const BValue&) override { return nullptr; }
    bool isListed(ParamList, int id, BAnimationIface* node) override {
        // Tracks and frames depend on the node, so without one neither is listed. Looping and
        // state are listed regardless.
        if (id == AP_TRACK) return node && node->isAnimIFSupportTracks();
        if (id == AP_FRAME) return node && node->isAnimIFSupportFrames();
        return true;
    }

    // Tracks are called what the node calls them.
    void fillListVecForParamInternal(int id, std::vector<std::string>& names, engine::Node* node) override {
        if (id != AP_TRACK) return NTableAdapter::fillListVecForParamInternal(id, names, node);
        // The node appends its own names. For a null node, or one that is not animated, the list
        // stays as it is.
        if (auto* animated = dynamic_cast<BAnimationIface*>(node)) animated->fillAnimIFTracksList(names);
    }
    void fillParamValueForListStringInternal(int id, const std::string& name, BValue& value) override {
        // A track's name is also its value, so no table is searched, in this direction or the
        // other.
        if (id == AP_TRACK) value = name;
        else NTableAdapter::fillParamValueForListStringInternal(id, name, value);
    }
    std::string getListStringForParamValueInternal(int id, const BValue& value) override {
        // The track id itself is shown, even if the node has no track of that name.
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
        // If the skeleton does not load, null is returned and the node goes with its last
        // reference.
        return loadCreationSkeleton(*node, creation) ? node : nullptr;
    }
};

class NAShimmerSprite : public NTableAdapter<BShimmerSprite> {
public:
    static NAdapter* create() { return createAdapter<NAShimmerSprite>(); }
    NAShimmerSprite() : NTableAdapter(shimmerInfo, shimmerParams) {}

private:
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        // A plain string is taken as the path of the picture. Anything else is searched for the
        // "Texture" resource, which is the name used in the creation schema.
        if (creation.checkType(BValue::STRING)) return BShimmerSprite::create(creation.getString());
        const sResourceInfo* resource = getCreationResource(creation, "Texture");
        if (!resource) return nullptr;
        // Without a frame the whole file is the picture; with one, only that frame of the resource
        // is used.
        if (!hasCreationFrame(creation, "Texture")) return BShimmerSprite::create(resource->path);
        engine::SpriteFrame* frame = loadCreationFrame(creation, "Texture", *resource);
        // A frame that fails to load gives no node, instead of falling back to the whole picture.
        return frame ? BShimmerSprite::createWithSpriteFrame(RefPtr(frame)) : nullptr;
    }
};

// Constructed when the program starts. They stand below the tables because objects in one source
// file are initialised from top to bottom.
static const BGDBuiltInAdapter animation(&NAAnimation::create), spine(&NASpine::create), shimmer(&NAShimmerSprite::create);
