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

bool setSize(BGDView& view, const Size& size) {
    view.setViewSize(size);
    return true;
}

bool setRelative(BGDView& view, const Size& size) {
    view.setRelativeViewSize(size);
    return true;
}

const std::vector<NParam<BGDView>> params{
    {"view_width", PK_FLOAT, 0.0f, [](BGDView& w, const BValue& v) { return setSize(w, {v.getFloat(), w.getViewSize().height}); }, [](BGDView& w) { return BValue(w.getViewSize().width); }},
    {"view_height", PK_FLOAT, 0.0f, [](BGDView& w, const BValue& v) { return setSize(w, {w.getViewSize().width, v.getFloat()}); }, [](BGDView& w) { return BValue(w.getViewSize().height); }},
    {"rview_width", PK_FLOAT, 0.0f, [](BGDView& w, const BValue& v) { return setRelative(w, {v.getFloat(), w.getRelativeViewSize().height}); }, [](BGDView& w) { return BValue(w.getRelativeViewSize().width); }},
    {"rview_height", PK_FLOAT, 0.0f, [](BGDView& w, const BValue& v) { return setRelative(w, {w.getRelativeViewSize().width, v.getFloat()}); }, [](BGDView& w) { return BValue(w.getRelativeViewSize().height); }},
    // Without a default it is always written.
    {"view_split_skins", PK_BOOL, {}, [](BGDView& w, const BValue& v) { w.setSplitSkinsEnabled(v.getBool()); return true; }, [](BGDView& w) { return BValue(w.isSplitSkinsEnabled()); }},
};

} // namespace

NABGDView::NABGDView() : NTableAdapter(info, params) {}

engine::RefPtr<engine::Node> NABGDView::createTargetInternal(const BValue& creation) {
    const std::string viewId = creation.at("view_id").getString(), skin = creation.at("skin_id").getString();
    if (auto view = viewId.empty() ? nullptr : BGDView::create(viewId, skin)) return view;
    return engine::make<BGDView>();
}
