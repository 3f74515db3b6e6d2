#include "Classes/Nodes/CUFrameAdapters.h"

#include "corvel/view/adapters/CreationResource.h"

using engine::Node;
using engine::RefPtr;

namespace {

template <class Frame> RefPtr<Node> createEditedFrame(const BValue& creation) {
    const auto frame = engine::make<Frame>();
    if (!creation.isStringMap() || !showCreationPicture(*frame, creation)) return nullptr;
    frame->setScale9Enabled(true);
    return frame;
}

NTypeInfo frameInfo(eNodeType type, const char* name) {
    return {.type = type, .name = name, .schema = {type, NT_SCALE9_SPRITE, NT_BLENDING, NT_NODE}, .edit = {0, 1}, .save = {}, .crossTarget = {},
            .creation = {picturesOf("Texture", true)}};
}

const NTypeInfo squareFrameInfo = frameInfo(NT_CU_FRAME, "QVCUFrame"), roundFrameInfo = frameInfo(NT_CU_ROUND_FRAME, "QVCURoundFrame");
// Buttons rather than values.
const std::vector<NParam<CloseupFrame>> frameParams{
    {"align_cu_frame", PK_BOOL, {}, [](CloseupFrame& n, const BValue&) { n.alignSize(); return true; }, nullptr},
    {"align_cu_close_btn", PK_BOOL, {}, [](CloseupFrame& n, const BValue&) { n.alignCloseButton(); return true; }, nullptr},
};

} // namespace

NACloseupFrame::NACloseupFrame(const NTypeInfo& info) : NAGameNode(info, frameParams) {}

NAQVCUFrame::NAQVCUFrame() : NACloseupFrame(squareFrameInfo) {}
RefPtr<Node> NAQVCUFrame::createTargetInternal(const BValue& creation) { return createEditedFrame<CUFrame>(creation); }

NAQVCURoundFrame::NAQVCURoundFrame() : NACloseupFrame(roundFrameInfo) {}
RefPtr<Node> NAQVCURoundFrame::createTargetInternal(const BValue& creation) { return createEditedFrame<CURoundFrame>(creation); }
