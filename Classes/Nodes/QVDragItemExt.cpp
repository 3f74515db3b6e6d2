#include "Classes/Nodes/QVDragItemExt.h"

#include "Classes/Nodes/GameAdapters.h"
#include "corvel/game/BCommonHelper.h"

namespace {

const NTypeInfo dragItemInfo{
    .type = NT_DRAG_ITEM_EXT, .name = "QVDragItemExt", .schema = {NT_DRAG_ITEM_EXT, NT_NODE}, .edit = {1, 0}, .save = {3, 2}, .crossTarget = {1, 0},
};
const std::vector<NParam<QVDragItemExt>> dragItemParams{
    param("x_offset", 0.0f, &QVDragItemExt::setOffsetX, &QVDragItemExt::getOffsetX),
    param("y_offset", 0.0f, &QVDragItemExt::setOffsetY, &QVDragItemExt::getOffsetY),
    param("x_roffset", 0.0f, [](QVDragItemExt& n, float part) { n.setOffsetX(BCommonHelper::absolutePos({part, 0}, false).x); },
          [](QVDragItemExt& n) { return BCommonHelper::percentPos(n.getOffsets(), false).x; }),
    param("y_roffset", 0.0f, [](QVDragItemExt& n, float part) { n.setOffsetY(BCommonHelper::absolutePos({0, part}, false).y); },
          [](QVDragItemExt& n) { return BCommonHelper::percentPos(n.getOffsets(), false).y; }),
};

class NAQVDragItemExt : public NAGameNode<QVDragItemExt> {
public:
    NAQVDragItemExt() : NAGameNode(dragItemInfo, dragItemParams) {}
};
const GameNodeAdapter<NAQVDragItemExt> dragItemAdapter;

} // namespace
