#include "corvel/actions/BAnimStateAction.h"
#include "corvel/actions/BRunActionTrack.h"
#include "corvel/actions/BUniformAction.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/ATableAdapter.h"

// Actions that run other tracks, animations and shaders.

namespace {

using Info = sBGDActionInfo;
using Self = ATableAdapter;
using engine::Action;
using engine::Node;
using engine::RefPtr;

const std::vector<int> plain{AT_ACTION}, timed{AT_FINITE_TIME, AT_ACTION}, running{AT_RUN_TRACK, AT_ACTION};

RefPtr<Action> run(const Info& info, Node* node) {
    AAdapter* tracks = BGameManager::getInstance()->getBGDManager()->getActionAdapter(AT_RUN_TRACK, -1);
    return node && tracks ? BRunActionTrack::create(tracks->getParam(0, info).getString(), node) : nullptr;
}

RefPtr<Action> runSibling(Self& adapter, const Info& info, Node* owner) {
    const std::string name = adapter.getParam(0, info).getString();
    if (!owner || name.empty() || name == owner->getName() || !owner->getParent()) return nullptr;
    return run(info, owner->getParent()->getChildByName(name));
}

const AType AARunTrack{.type = AT_RUN_TRACK, .name = "RunTrack", .schema = plain, .params = {{"track_id", PK_STRING, ""}}, .edit = {0}, .save = {0}, .canCreate = false};
const AType AARunTrackSelf{.type = AT_RUN_TRACK_SELF, .name = "RunTrackSelf", .schema = running, .params = {}, .edit = {}, .save = {},
                           .build = [](Self&, const Info& i, Node* owner) { return run(i, owner); }};
const AType AARunTrackChild{.type = AT_RUN_TRACK_CHILD, .name = "RunTrackChild", .schema = running, .params = {{"child", PK_STRING, ""}}, .edit = {0}, .save = {0},
                            .build = [](Self& a, const Info& i, Node* owner) {
                                const std::string name = a.getParam(0, i).getString();
                                return owner && !name.empty() ? run(i, owner->getChildByName(name)) : nullptr;
                            }};
const AType AARunTrackParent{.type = AT_RUN_TRACK_PARENT, .name = "RunTrackParent", .schema = running, .params = {}, .edit = {}, .save = {},
                             .build = [](Self&, const Info& i, Node* owner) { return owner ? run(i, owner->getParent()) : nullptr; }};
const AType AARunTrackBro{.type = AT_RUN_TRACK_BRO, .name = "RunTrackBro", .schema = running, .params = {{"bro", PK_STRING, ""}}, .edit = {0}, .save = {0}, .build = runSibling};

// Of the animation adapter of nodes.
constexpr int animationTrack = 0, animationLooped = 1, animationState = 2;
const AType AAAnimState{.type = AT_ANIM_STATE, .name = "AnimState", .schema = plain,
                        .params = {{"track_id", PK_STRING, ""}, {"looped", PK_BOOL, false}, {"state", PK_INT_LIST, 0, {"PAUSED", "PLAYED"}}}, .edit = {0, 1, 2}, .save = {0, 1, 2},
                        .changes = {{NT_ANIMATION, {animationTrack, animationLooped, animationState}}},
                        .build = [](Self& a, const Info& i, Node*) {
                            return BAnimStateAction::create(a.getParam(0, i).getString(), a.getParam(1, i).getBool(), static_cast<eAnimationIfaceState>(a.whole(2, i)));
                        }};

const std::vector<AParam> uniform{{"name", PK_STRING, ""}, {"value", PK_STRING, ""}};
const AType AAUniformTo{.type = AT_UNIFORM_TO, .name = "UniformTo", .schema = timed, .params = uniform, .edit = {1, 0}, .save = {1, 0},
                        .build = [](Self& a, const Info& i, Node*) { return BUniformToAction::create(a.duration(i), a.getParam(0, i).getString(), a.getParam(1, i)); }};
const AType AAUniformBy{.type = AT_UNIFORM_BY, .name = "UniformBy", .schema = timed, .params = uniform, .edit = {1, 0}, .save = {1, 0},
                        .build = [](Self& a, const Info& i, Node*) { return BUniformByAction::create(a.duration(i), a.getParam(0, i).getString(), a.getParam(1, i)); }};

const ABuiltInTypes builtIn{&AARunTrack, &AARunTrackSelf, &AARunTrackChild, &AARunTrackParent, &AARunTrackBro, &AAAnimState, &AAUniformTo, &AAUniformBy};

} // namespace
