#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/adapters/NAUIScrollView.h"
#include "corvel/view/adapters/WidgetAdapters.h"

using engine::Color3;
using engine::Layout;
using engine::RefPtr;
using engine::Scale9Sprite;
using engine::ScrollView;
using engine::Size;

namespace {

// --- Layouts

// Null where there is no picture: asking the layout would make one.
Scale9Sprite* pictureOf(Layout& layout) { return layout.hasBackgroundPicture() ? &layout.getBackgroundSprite() : nullptr; }

uint8_t byte(const BValue& value) { return static_cast<uint8_t>(value.getInt()); }

bool setBackColor(Layout& layout, uint8_t Color3::*part, const BValue& value) {
    Color3 color = layout.getBackgroundColor();
    color.*part = byte(value);
    layout.setBackgroundColor(color);
    return true;
}

bool setPictureColor(Layout& layout, uint8_t Color3::*part, const BValue& value) {
    Color3 color = layout.getBackgroundSprite().getColor();
    color.*part = byte(value);
    layout.getBackgroundSprite().setColor(color);
    return true;
}

BValue getPictureColor(Layout& layout, uint8_t Color3::*part) {
    const Scale9Sprite* picture = pictureOf(layout);
    return picture ? int(picture->getColor().*part) : 255;
}

const NTypeInfo layoutInfo{
    .type = NT_UI_LAYOUT, .name = "UILayout", .schema = {NT_UI_LAYOUT, NT_UI_WIDGET, NT_NODE},
    .edit = {8, 6, 7, 5, 9, 10, 11, 12, 4, 18, 17, 3, 1, 2, 0}, .save = {8, 7, 6, 5, 13, 14, 15, 16, 0, 1, 2, 3, 4, 18, 17},
    .crossTarget = {5, 6, 7, 8, 13, 14, 15, 16, 4, 0, 1, 2, 3, 17, 18},
    .hiddenInEdit = ownLook, .hiddenInSave = ownLook, .defaults = heldAt(0),
};
const std::vector<NParam<Layout>> layoutParams{
    {"back_col_r", PK_INT, 0, [](Layout& w, const BValue& v) { return setBackColor(w, &Color3::r, v); }, [](Layout& w) { return BValue(int(w.getBackgroundColor().r)); }},
    {"back_col_g", PK_INT, 0, [](Layout& w, const BValue& v) { return setBackColor(w, &Color3::g, v); }, [](Layout& w) { return BValue(int(w.getBackgroundColor().g)); }},
    {"back_col_b", PK_INT, 0, [](Layout& w, const BValue& v) { return setBackColor(w, &Color3::b, v); }, [](Layout& w) { return BValue(int(w.getBackgroundColor().b)); }},
    {"back_opacity", PK_INT, 150, [](Layout& w, const BValue& v) { w.setBackgroundOpacity(byte(v)); return true; }, [](Layout& w) { return BValue(int(w.getBackgroundOpacity())); }},
    {"s9_enable", PK_BOOL, false, [](Layout& w, const BValue& v) { w.setBackgroundScale9Enabled(v.getBool()); return true; }, [](Layout& w) { return BValue(w.isBackgroundScale9Enabled()); }},
    {"img_col_r", PK_INT, 255, [](Layout& w, const BValue& v) { return setPictureColor(w, &Color3::r, v); }, [](Layout& w) { return getPictureColor(w, &Color3::r); }},
    {"img_col_g", PK_INT, 255, [](Layout& w, const BValue& v) { return setPictureColor(w, &Color3::g, v); }, [](Layout& w) { return getPictureColor(w, &Color3::g); }},
    {"img_col_b", PK_INT, 255, [](Layout& w, const BValue& v) { return setPictureColor(w, &Color3::b, v); }, [](Layout& w) { return getPictureColor(w, &Color3::b); }},
    {"img_opacity", PK_INT, 255, [](Layout& w, const BValue& v) { w.getBackgroundSprite().setOpacity(byte(v)); return true; },
     [](Layout& w) { return BValue(pictureOf(w) ? int(pictureOf(w)->getOpacity()) : 255); }},
    insetParam("img_inset_l", Inset::Left, pictureOf, {{NT_UI_LAYOUT, {11, 12, 10}}}),
    insetParam("img_inset_r", Inset::Right, pictureOf, {{NT_UI_LAYOUT, {11, 12, 9}}}),
    insetParam("img_inset_t", Inset::Top, pictureOf, {{NT_UI_LAYOUT, {12, 9, 10}}}),
    insetParam("img_inset_b", Inset::Bottom, pictureOf, {{NT_UI_LAYOUT, {11, 9, 10}}}),
    insetParam("rimg_crect_x", Inset::X, pictureOf),
    insetParam("rimg_crect_y", Inset::Y, pictureOf),
    insetParam("rimg_crect_w", Inset::Width, pictureOf),
    insetParam("rimg_crect_h", Inset::Height, pictureOf),
    {"clip_enable", PK_BOOL, true, [](Layout& w, const BValue& v) { w.setClippingEnabled(v.getBool()); return true; }, [](Layout& w) { return BValue(w.isClippingEnabled()); }},
    {"clip_type", PK_INT_LIST, 0, [](Layout& w, const BValue& v) { w.setClippingType(Layout::ClippingType(v.getInt())); return true; }, [](Layout& w) { return BValue(int(w.getClippingType())); },
     {}, {{"STENCIL", 0}, {"SCISSOR", 1}}},
};

CreationSchema containerCreation(float widthPart, float heightPart) {
    CreationSchema schema = NANode::startSize(widthPart, heightPart);
    schema.insert(schema.begin(), picturesOf("Image", false));
    return schema;
}

RefPtr<engine::Node> createContainer(RefPtr<Layout> layout, const BValue& creation, const Color3& color, uint8_t opacity) {
    layout->setBackground(Layout::Background::Solid);
    layout->setBackgroundColor(color);
    layout->setBackgroundOpacity(opacity);
    layout->setClippingEnabled(true);
    if (const engine::Picture picture = getCreationPicture(creation, "Image"); !picture.name.empty()) layout->setBackgroundPicture(picture);
    return untouched(layout);
}

// --- Scroll views

bool setInnerSize(ScrollView& view, float Size::*side, float value) {
    Size size = view.getInnerContainerSize();
    size.*side = value;
    view.setInnerContainerSize(size);
    return true;
}

// Written against the screen's design size, read against the game's, as the sizes of nodes are.
bool setRelativeInnerSize(ScrollView& view, float Size::*side, float value) {
    Size fraction;
    fraction.*side = value;
    return setInnerSize(view, side, BCommonHelper::absoluteSize(fraction, view.isUseResEars()).*side);
}

BValue getRelativeInnerSize(ScrollView& view, float Size::*side) {
    const Size& design = BGameManager::getInstance()->getConfiguration()->getGameDesignSize();
    return BCommonHelper::percentSize(view.getInnerContainerSize(), design, true).*side;
}

constexpr int scrollGrey = 166, scrollOpacity = 125;

const NTypeInfo scrollInfo{
    .type = NT_UI_SCROLL_VIEW, .name = "UIScrollView", .schema = {},
    .edit = {5, 4, 3, 2, 1, 0}, .save = {7, 6, 3, 2, 1, 0}, .crossTarget = {7, 6, 3, 2, 1, 0},
    // It starts grey: black must be stored.
    .defaults = {{NT_UI_LAYOUT, {{0, scrollGrey}, {1, scrollGrey}, {2, scrollGrey}, {3, scrollOpacity}}}},
};
const std::vector<NParam<ScrollView>> scrollParams{
    {"direction", PK_INT_LIST, 1, [](ScrollView& w, const BValue& v) { w.setDirection(ScrollView::Direction(v.getInt())); return true; }, [](ScrollView& w) { return BValue(int(w.getDirection())); },
     {}, {{"NONE", 0}, {"VERTICAL", 1}, {"HORIZONTAL", 2}, {"BOTH", 3}}},
    {"bounce_enabled", PK_BOOL, false, [](ScrollView& w, const BValue& v) { w.setBounceEnabled(v.getBool()); return true; }, [](ScrollView& w) { return BValue(w.isBounceEnabled()); }},
    {"bar_enabled", PK_BOOL, true, [](ScrollView& w, const BValue& v) { w.setScrollBarEnabled(v.getBool()); return true; }, [](ScrollView& w) { return BValue(w.isScrollBarEnabled()); }},
    {"bar_autohide", PK_BOOL, true, [](ScrollView& w, const BValue& v) { w.setScrollBarAutoHide(v.getBool()); return true; }, [](ScrollView& w) { return BValue(w.isScrollBarAutoHide()); }},
    {"isize_width", PK_FLOAT, 0.0f, [](ScrollView& w, const BValue& v) { return setInnerSize(w, &Size::width, v.getFloat()); }, [](ScrollView& w) { return BValue(w.getInnerContainerSize().width); }},
    {"isize_height", PK_FLOAT, 0.0f, [](ScrollView& w, const BValue& v) { return setInnerSize(w, &Size::height, v.getFloat()); }, [](ScrollView& w) { return BValue(w.getInnerContainerSize().height); }},
    {"risize_width", PK_FLOAT, 0.0f, [](ScrollView& w, const BValue& v) { return setRelativeInnerSize(w, &Size::width, v.getFloat()); }, [](ScrollView& w) { return getRelativeInnerSize(w, &Size::width); }},
    {"risize_height", PK_FLOAT, 0.0f, [](ScrollView& w, const BValue& v) { return setRelativeInnerSize(w, &Size::height, v.getFloat()); }, [](ScrollView& w) { return getRelativeInnerSize(w, &Size::height); }},
};

} // namespace

class NAUILayout : public NTableAdapter<Layout> {
public:
    static NAdapter* create() { return createAdapter<NAUILayout>(); }
    NAUILayout() : NTableAdapter(layoutInfo, layoutParams) {}

private:
    CreationSchema createCreationSchemaInternal() override { return containerCreation(9, 9); }
    // The picture's own parameters, where there is one. Its stretching is stored all the same.
    bool isListed(ParamList list, int id, Layout* layout) override {
        if (id == 4 && list == ParamList::Save) return true;
        return id < 4 || id > 16 || (layout && layout->hasBackgroundPicture());
    }
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override { return createContainer(Layout::create(), creation, {0, 0, 0}, 150); }
};

NAUIScrollView::NAUIScrollView() : NTableAdapter(scrollInfo, scrollParams) {}

NAdapters NAUIScrollView::createAdapterSchemaInternal() { return adaptersOf({getIntTypeID(), NT_UI_LAYOUT, NT_UI_WIDGET, NT_NODE}); }
CreationSchema NAUIScrollView::createCreationSchemaInternal() { return containerCreation(12, 5); }

RefPtr<engine::Node> NAUIScrollView::createTargetInternal(const BValue& creation) {
    return createContainer(createScrollView(), creation, {scrollGrey, scrollGrey, scrollGrey}, scrollOpacity);
}

static const BGDBuiltInAdapter layout(&NAUILayout::create), scrollView(&NAUIScrollView::create);
