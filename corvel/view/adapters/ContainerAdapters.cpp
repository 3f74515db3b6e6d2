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

auto pictureColorParam(const char* key, uint8_t Color3::*part) {
    const auto set = [=](Layout& layout, int value) {
        Color3 color = layout.getBackgroundSprite().getColor();
        color.*part = static_cast<uint8_t>(value);
        layout.getBackgroundSprite().setColor(color);
    };
    const auto get = [=](Layout& layout) {
        const Scale9Sprite* picture = pictureOf(layout);
        return picture ? int(picture->getColor().*part) : 255;
    };
    return param(key, 255, set, get);
}

void setPictureOpacity(Layout& layout, int opacity) { layout.getBackgroundSprite().setOpacity(static_cast<uint8_t>(opacity)); }
int getPictureOpacity(Layout& layout) { return pictureOf(layout) ? pictureOf(layout)->getOpacity() : 255; }

const NTypeInfo layoutInfo{
    .type = NT_UI_LAYOUT, .name = "UILayout", .schema = {NT_UI_LAYOUT, NT_UI_WIDGET, NT_NODE},
    .edit = {8, 6, 7, 5, 9, 10, 11, 12, 4, 18, 17, 3, 1, 2, 0}, .save = {8, 7, 6, 5, 13, 14, 15, 16, 0, 1, 2, 3, 4, 18, 17},
    .crossTarget = {5, 6, 7, 8, 13, 14, 15, 16, 4, 0, 1, 2, 3, 17, 18},
    .hiddenInEdit = ownLook, .hiddenInSave = ownLook, .defaults = heldAt(0),
};
const std::vector<NParam<Layout>> layoutParams{
    partParam("back_col_r", 0, &Layout::setBackgroundColor, &Layout::getBackgroundColor, &Color3::r),
    partParam("back_col_g", 0, &Layout::setBackgroundColor, &Layout::getBackgroundColor, &Color3::g),
    partParam("back_col_b", 0, &Layout::setBackgroundColor, &Layout::getBackgroundColor, &Color3::b),
    param("back_opacity", 150, &Layout::setBackgroundOpacity, &Layout::getBackgroundOpacity),
    param("s9_enable", false, &Layout::setBackgroundScale9Enabled, &Layout::isBackgroundScale9Enabled),
    pictureColorParam("img_col_r", &Color3::r),
    pictureColorParam("img_col_g", &Color3::g),
    pictureColorParam("img_col_b", &Color3::b),
    param("img_opacity", 255, setPictureOpacity, getPictureOpacity),
    insetParam("img_inset_l", Inset::Left, pictureOf, {{NT_UI_LAYOUT, {11, 12, 10}}}),
    insetParam("img_inset_r", Inset::Right, pictureOf, {{NT_UI_LAYOUT, {11, 12, 9}}}),
    insetParam("img_inset_t", Inset::Top, pictureOf, {{NT_UI_LAYOUT, {12, 9, 10}}}),
    insetParam("img_inset_b", Inset::Bottom, pictureOf, {{NT_UI_LAYOUT, {11, 9, 10}}}),
    insetParam("rimg_crect_x", Inset::X, pictureOf),
    insetParam("rimg_crect_y", Inset::Y, pictureOf),
    insetParam("rimg_crect_w", Inset::Width, pictureOf),
    insetParam("rimg_crect_h", Inset::Height, pictureOf),
    param("clip_enable", true, &Layout::setClippingEnabled, &Layout::isClippingEnabled),
    listParam("clip_type", Layout::ClippingType::Stencil, &Layout::setClippingType, &Layout::getClippingType, {{"STENCIL", 0}, {"SCISSOR", 1}}),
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

// Written against the screen's design size, read against the game's, as the sizes of nodes are.
auto relativeInnerSizeParam(const char* key, float Size::*side) {
    const auto set = [=](ScrollView& view, float value) {
        Size fraction, size = view.getInnerContainerSize();
        fraction.*side = value;
        size.*side = BCommonHelper::absoluteSize(fraction, view.isUseResEars()).*side;
        view.setInnerContainerSize(size);
    };
    const auto get = [=](ScrollView& view) {
        const Size& design = BGameManager::getInstance()->getConfiguration()->getGameDesignSize();
        return BCommonHelper::percentSize(view.getInnerContainerSize(), design, true).*side;
    };
    return param(key, 0.0f, set, get);
}

constexpr int scrollGrey = 166, scrollOpacity = 125;

const NTypeInfo scrollInfo{
    .type = NT_UI_SCROLL_VIEW, .name = "UIScrollView", .schema = {},
    .edit = {5, 4, 3, 2, 1, 0}, .save = {7, 6, 3, 2, 1, 0}, .crossTarget = {7, 6, 3, 2, 1, 0},
    // It starts grey: black must be stored.
    .defaults = {{NT_UI_LAYOUT, {{0, scrollGrey}, {1, scrollGrey}, {2, scrollGrey}, {3, scrollOpacity}}}},
};
const std::vector<NParam<ScrollView>> scrollParams{
    listParam("direction", ScrollView::Direction::Vertical, &ScrollView::setDirection, &ScrollView::getDirection,
              {{"NONE", 0}, {"VERTICAL", 1}, {"HORIZONTAL", 2}, {"BOTH", 3}}),
    param("bounce_enabled", false, &ScrollView::setBounceEnabled, &ScrollView::isBounceEnabled),
    param("bar_enabled", true, &ScrollView::setScrollBarEnabled, &ScrollView::isScrollBarEnabled),
    param("bar_autohide", true, &ScrollView::setScrollBarAutoHide, &ScrollView::isScrollBarAutoHide),
    partParam("isize_width", 0.0f, &ScrollView::setInnerContainerSize, &ScrollView::getInnerContainerSize, &Size::width),
    partParam("isize_height", 0.0f, &ScrollView::setInnerContainerSize, &ScrollView::getInnerContainerSize, &Size::height),
    relativeInnerSizeParam("risize_width", &Size::width),
    relativeInnerSizeParam("risize_height", &Size::height),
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
