#include "corvel/actions/BAnimStateAction.h"
#include "corvel/actions/BRunActionTrack.h"
#include "corvel/actions/BUniformAction.h"
#include "corvel/actions/adapters/Parameters.h"
#include "corvel/game/BGameManager.h"

// Actions that run other tracks, animations and shaders.

namespace {

using Info = sBGDActionInfo;
using Self = ATableAdapter;
using engine::Action;
using engine::Node;
using engine::RefPtr;

const std::vector<int> running{AT_RUN_TRACK, AT_ACTION};

RefPtr<Action> run(const Info& info, Node* node) {
    AAdapter* tracks = BGameManager::getInstance()->getBGDManager()->getActionAdapter(AT_RUN_TRACK, -1);
    return node && tracks ? BRunActionTrack::create(tracks->getParam(0, info).getString(), node) : nullptr;
}

RefPtr<Action> runChild(Self& adapter, const Info& info, Node* owner) {
    const std::string name = adapter.getParam(0, info).getString();
    return owner && !name.empty() ? run(info, owner->getChildByName(name)) : nullptr;
}

RefPtr<Action> runParent(Self&, const Info& info, Node* owner) { return owner ? run(info, owner->getParent()) : nullptr; }

RefPtr<Action> runSibling(Self& adapter, const Info& info, Node* owner) {
    const std::string name = adapter.getParam(0, info).getString();
    if (!owner || name.empty() || name == owner->getName() || !owner->getParent()) return nullptr;
    return run(info, owner->getParent()->getChildByName(name));
}

// Of the animation adapter of nodes.
constexpr int animationTrack = 0, animationLooped = 1, animationState = 2;

const AFields animation{{{"track_id", PK_STRING, ""}, {"looped", PK_BOOL, false}, {"state", PK_INT_LIST, 0, {"PAUSED", "PLAYED"}}}, {0, 1, 2}, {0, 1, 2}};
const AFields uniform{{{"name", PK_STRING, ""}, {"value", PK_STRING, ""}}, {1, 0}, {1, 0}};

const AType types[] = {
    {.type = AT_RUN_TRACK, .name = "RunTrack", .schema = plain, .params = {{"track_id", PK_STRING, ""}}, .edit = {0}, .save = {0}, .canCreate = false},
    {.type = AT_RUN_TRACK_SELF, .name = "RunTrackSelf", .schema = running, .build = [](Self&, const Info& i, Node* owner) { return run(i, owner); }},
    {.type = AT_RUN_TRACK_CHILD, .name = "RunTrackChild", .schema = running, .params = {{"child", PK_STRING, ""}}, .edit = {0}, .save = {0}, .build = runChild},
    {.type = AT_RUN_TRACK_PARENT, .name = "RunTrackParent", .schema = running, .build = runParent},
    {.type = AT_RUN_TRACK_BRO, .name = "RunTrackBro", .schema = running, .params = {{"bro", PK_STRING, ""}}, .edit = {0}, .save = {0}, .build = runSibling},
    row(AT_ANIM_STATE, "AnimState", plain, animation, {{NT_ANIMATION, {animationTrack, animationLooped, animationState}}},
        [](AValues v) { return BAnimStateAction::create(v.text(0), v.flag(1), static_cast<eAnimationIfaceState>(v.whole(2))); }),
    row(AT_UNIFORM_TO, "UniformTo", timed, uniform, {}, [](AValues v) { return BUniformToAction::create(v.duration(), v.text(0), v.value(1)); }),
    row(AT_UNIFORM_BY, "UniformBy", timed, uniform, {}, [](AValues v) { return BUniformByAction::create(v.duration(), v.text(0), v.value(1)); }),
};
const ABuiltInTypes builtIn(types);

} // namespace
