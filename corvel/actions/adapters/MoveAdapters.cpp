#include "corvel/actions/adapters/MoveAdapters.h"

#include "corvel/view/adapters/NANode.h"
#include "engine/actions/Changes.h"

static const BGDBuiltInAdapter registered[] = {BGDBuiltInAdapter(&AAMoveTo::create), BGDBuiltInAdapter(&AADelayTime::create)};

namespace {

const ATypeInfo moveTo{.type = AT_MOVE_TO, .name = "MoveTo", .schema = {AT_MOVE_TO, AT_FINITE_TIME, AT_REL_PARAMS, AT_ACTION}, .edit = {1, 0}, .save = {2, 3},
                       .changes = {{NT_NODE, {NP_POS_X, NP_POS_Y}}}};
const std::vector<AParam> positionParams{{"pos_x", PK_FLOAT, 0.0f, {}, 2}, {"pos_y", PK_FLOAT, 0.0f, {}, 3, true}, {"rpos_x", PK_FLOAT, 0.0f}, {"rpos_y", PK_FLOAT, 0.0f}};

const ATypeInfo delayTime{.type = AT_DELAY_TIME, .name = "DelayTime", .schema = {AT_DELAY_TIME, AT_FINITE_TIME, AT_ACTION}, .edit = {}, .save = {}};
const std::vector<AParam> none;

} // namespace

AAMoveTo::AAMoveTo() : ATableAdapter(moveTo, positionParams) {}
engine::RefPtr<engine::Action> AAMoveTo::createActionFromInfoInternal(const sBGDActionInfo& info, engine::Node*) { return engine::moveTo(duration(info), pair(0, info)); }

AADelayTime::AADelayTime() : ATableAdapter(delayTime, none) {}
engine::RefPtr<engine::Action> AADelayTime::createActionFromInfoInternal(const sBGDActionInfo& info, engine::Node*) { return engine::delay(duration(info)); }
