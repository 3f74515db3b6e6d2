#include "corvel/view/adapters/NABGDView.h"

#include "corvel/game/BGameManager.h"
#include "corvel/view/adapters/NANode.h"

using engine::Size;

static const BGDBuiltInAdapter registered(&NABGDView::create);

namespace {

const NTypeInfo info{
    .type = NT_BGD_VIEW,
    .name = "BGDView",
    .schema = {NT_BGD_VIEW, NT_NODE},
    .edit = {}, .save = {2, 3, 4}, .crossTarget = {},
    .hiddenInEdit = {{NT_NODE, {NP_CS_HEIGHT, NP_CS_WIDTH}}},
    .hiddenInSave = {{NT_NODE, {NP_RCS_HEIGHT, NP_RCS_WIDTH}}},
    .defaults = {{NT_NODE, {{NP_ANC_X, 0.0f}, {NP_ANC_Y, 0.0f}}}},
};

const std::vector<NParam<BGDView>> params{
    partParam("view_width", 0.0f, &BGDView::setViewSize, &BGDView::getViewSize, &Size::width),
    partParam("view_height", 0.0f, &BGDView::setViewSize, &BGDView::getViewSize, &Size::height),
    partParam("rview_width", 0.0f, &BGDView::setRelativeViewSize, &BGDView::getRelativeViewSize, &Size::width),
    partParam("rview_height", 0.0f, &BGDView::setRelativeViewSize, &BGDView::getRelativeViewSize, &Size::height),
    // Without a default it is always written.
    {"view_split_skins", PK_BOOL, {}, [](BGDView& w, const BValue& v) { w.setSplitSkinsEnabled(v.getBool()); return true; },
     [](BGDView& w) { return BValue(w.isSplitSkinsEnabled()); }},
};

} // namespace

NABGDView::NABGDView() : NTableAdapter(info, params) {}

engine::RefPtr<engine::Node> NABGDView::createTargetInternal(const BValue& creation) {
    const std::string viewId = creation.at("view_id").getString(), skin = creation.at("skin_id").getString();
    if (auto view = viewId.empty() ? nullptr : BGDView::create(viewId, skin)) return view;
    return engine::make<BGDView>();
}
