#include "Classes/Nodes/QVHintZoneNode.h"

#include "Classes/Nodes/GameAdapters.h"

void QVHintZoneNode::setContentSize(const engine::Size& size) {
    if (size != getContentSize()) Node::setContentSize(size);
}

namespace {

const NTypeInfo hintZoneInfo{
    .type = NT_HINT_ZONE, .name = "QVHintZoneNode", .schema = {NT_HINT_ZONE, NT_NODE}, .edit = {}, .save = {}, .crossTarget = {},
    .hiddenInEdit = {{NT_NODE, {NP_CREATE}}}, .hiddenInCrossTarget = {{NT_NODE, {NP_CREATE}}},
};
const std::vector<NParam<QVHintZoneNode>> hintZoneParams;

class NAQVHintZoneNode : public NAGameNode<QVHintZoneNode> {
public:
    NAQVHintZoneNode() : NAGameNode(hintZoneInfo, hintZoneParams) {}

private:
    engine::RefPtr<engine::Node> createTargetInternal(const BValue&) override {
        const auto zone = QVHintZoneNode::create();
        zone->setIsAutoCreate(false);
        return zone;
    }
};
const GameNodeAdapter<NAQVHintZoneNode> hintZoneAdapter;

} // namespace
