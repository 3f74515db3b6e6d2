#include "corvel/view/adapters/NABGDErrorNode.h"

#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDErrorNode.h"
#include "corvel/view/adapters/NANode.h"

static const BGDBuiltInAdapter registered(&NABGDErrorNode::create);

namespace {

const NTypeInfo info{
    .type = NT_ERROR_NODE,
    .name = "BGDErrorNode",
    .schema = {NT_ERROR_NODE, NT_NODE},
    .edit = {}, .save = {}, .crossTarget = {},
    .defaults = {{NT_NODE, {{NP_ANC_X, 0.0f}, {NP_ANC_Y, 0.0f}}}},
    .canCreate = false,
};
const std::vector<NParam<engine::Node>> params;

} // namespace

NABGDErrorNode::NABGDErrorNode() : NTableAdapter(info, params) {}

engine::RefPtr<engine::Node> NABGDErrorNode::createTargetInternal(const BValue&) { return engine::make<BGDErrorNode>(); }
