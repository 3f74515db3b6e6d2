#include "corvel/view/adapters/WidgetAdapters.h"

#include "corvel/files/BTCacheWrapper.h"
#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/ImageView.h"

using engine::AbstractCheckButton;
using engine::Button;
using engine::CheckBox;
using engine::ImageView;
using engine::Picture;
using engine::RefPtr;
using engine::Scale9Sprite;
using engine::Widget;

Picture getCreationPicture(const BValue& creation, const char* entry) {
    const sResourceInfo* resource = getCreationResource(creation, entry);
    if (!resource) return {};
    if (resource->type == RT_TEX || !hasCreationFrame(creation, entry)) return Picture::file(resource->path);
    BTCacheWrapper::getInstance()->loadTexturePackFile(resource->path);
    return Picture::frame(creation.at(entry).at("frame_id").getString());
}

namespace {

// --- What all widgets have

const NTypeInfo widgetInfo{
    .type = NT_UI_WIDGET, .name = "UIWidget", .schema = {NT_UI_WIDGET, NT_BLENDING, NT_NODE},
    .edit = {0, 1, 2, 3, 4, 5}, .save = {0, 1, 2, 3, 4, 5}, .crossTarget = {0, 1, 2},
    .defaults = heldAt(0.5f),
};
const std::vector<NParam<Widget>> widgetParams{
    param("is_enable", true, &Widget::setEnabled, &Widget::isEnabled),
    param("is_touchable", false, &Widget::setTouchEnabled, &Widget::isTouchEnabled),
    param("prop_touch", true, &Widget::setPropagatingTouches, &Widget::isPropagatingTouches),
    param("bright", true, &Widget::setBright, &Widget::isBright),
    listParam("bright_style", Widget::BrightStyle::Normal, &Widget::setBrightStyle, &Widget::getBrightStyle, {{"NORMAL", 0}, {"HIGHLIGHT", 1}}),
    param("highlighted", false, &Widget::setHighlighted, &Widget::isHighlighted),
    param("ignore_size", true, &Widget::setSizeFromContent, &Widget::isSizeFromContent).refreshing(ownSize),
};

// --- Image views

Scale9Sprite* imageOf(ImageView& view) { return &view.getSprite(); }

const NTypeInfo imageInfo{
    .type = NT_UI_IMAGE_VIEW, .name = "UIImageView", .schema = {NT_UI_IMAGE_VIEW, NT_UI_WIDGET, NT_NODE},
    .edit = {0, 1, 2, 3, 4}, .save = {0, 5, 6, 7, 8}, .crossTarget = {},
    .hiddenInEdit = ownLook, .defaults = heldAt(0.5f), .creation = {picturesOf("Texture", true)},
};
const std::vector<NParam<ImageView>> imageParams{
    param("s9_enable", false, &ImageView::setScale9Enabled, &ImageView::isScale9Enabled).refreshing(ownSize),
    insetParam("inset_top", Inset::Top, imageOf, {{NT_UI_IMAGE_VIEW, {2, 3, 4}}}),
    insetParam("inset_bottom", Inset::Bottom, imageOf, {{NT_UI_IMAGE_VIEW, {1, 3, 4}}}),
    insetParam("inset_left", Inset::Left, imageOf, {{NT_UI_IMAGE_VIEW, {1, 2, 4}}}),
    insetParam("inset_right", Inset::Right, imageOf, {{NT_UI_IMAGE_VIEW, {1, 2, 3}}}),
    insetParam("rcap_inset_x", Inset::X, imageOf),
    insetParam("rcap_inset_y", Inset::Y, imageOf),
    insetParam("rcap_inset_w", Inset::Width, imageOf),
    insetParam("rcap_inset_h", Inset::Height, imageOf),
};

// --- Buttons

const NTypeInfo buttonInfo{
    .type = NT_UI_BUTTON, .name = "UIButton", .schema = {NT_UI_BUTTON, NT_UI_WIDGET, NT_NODE},
    .edit = {0, 1, 2, 3, 8, 9, 10, 11, 16, 17, 18, 19, 24, 26, 25},
    .save = {4, 5, 6, 7, 12, 13, 14, 15, 20, 21, 22, 23, 24, 26, 25}, .crossTarget = {4, 5, 6, 7, 12, 13, 14, 15, 20, 21, 22, 23, 24, 26, 25},
    .hiddenInEdit = ownLook, .defaults = heldAt(0.5f),
    .creation = {picturesOf("Normal", true), picturesOf("Pressed", false), picturesOf("Disabled", false)},
};
const std::vector<NParam<Button>> buttonParams = [] {
    std::vector<NParam<Button>> params;
    addInsets<Button::Normal>(params, NT_UI_BUTTON,
        {"normal_il", "normal_ir", "normal_it", "normal_ib", "rnormal_crx", "rnormal_cry", "rnormal_crw", "rnormal_crh"});
    addInsets<Button::Pressed>(params, NT_UI_BUTTON,
        {"press_il", "press_ir", "press_it", "press_ib", "rpress_crx", "rpress_cry", "rpress_crw", "rpress_crh"});
    addInsets<Button::Disabled>(params, NT_UI_BUTTON,
        {"disable_il", "disable_ir", "disable_it", "disable_ib", "rdisable_crx", "rdisable_cry", "rdisable_crw", "rdisable_crh"});
    params.push_back(param("s9_enable", false, &Button::setScale9Enabled, &Button::isScale9Enabled).refreshing(ownSize));
    params.push_back(param("press_act_enable", false, &Button::setPressedZoomEnabled, &Button::isPressedZoomEnabled));
    params.push_back(param("zoom_scale", 0.1f, &Button::setZoomScale, &Button::getZoomScale));
    return params;
}();

// --- Check buttons

using Check = AbstractCheckButton;
const NTypeInfo checkButtonInfo{
    .type = NT_UI_ABSTRACT_CHECK_BUTTON, .name = "UIAbstrCheckBtn", .schema = {},
    .edit = {0, 1, 2, 3, 4, 5, 10, 11, 12, 13}, .save = {0, 1, 6, 7, 8, 9, 14, 15, 16, 17}, .crossTarget = {0, 1, 6, 7, 8, 9, 14, 15, 16, 17},
    .hiddenInEdit = ownLook, .hiddenInSave = ownLook, .canCreate = false,
};
const std::vector<NParam<Check>> checkButtonParams = [] {
    std::vector<NParam<Check>> params{
        param("selected", false, &Check::setSelected, &Check::isSelected),
        param("zoom_scale", 0.1f, &Check::setZoomScale, &Check::getZoomScale),
    };
    addInsets<Check::Background>(params, NT_UI_ABSTRACT_CHECK_BUTTON,
        {"back_il", "back_ir", "back_it", "back_ib", "rback_crx", "rback_cry", "rback_crw", "rback_crh"}, 1, OtherBorder::Stays);
    addInsets<Check::Cross>(params, NT_UI_ABSTRACT_CHECK_BUTTON,
        {"front_il", "front_ir", "front_it", "front_ib", "rfront_crx", "rfront_cry", "rfront_crw", "rfront_crh"}, 1, OtherBorder::Stays);
    return params;
}();

const NTypeInfo checkBoxInfo{
    .type = NT_UI_CHECK_BOX, .name = "UICheckBox", .schema = {NT_UI_CHECK_BOX, NT_UI_ABSTRACT_CHECK_BUTTON, NT_UI_WIDGET, NT_NODE},
    .edit = {}, .save = {}, .crossTarget = {},
    .hiddenInEdit = ownLook, .hiddenInSave = ownLook, .defaults = heldAt(0.5f),
    .creation = {picturesOf("Background", true), picturesOf("FrontCross", true), picturesOf("BackgroundSelected", false),
                 picturesOf("BackgroundDisabled", false), picturesOf("FrontCrossDisabled", false)},
};
const std::vector<NParam<CheckBox>> checkBoxParams;

} // namespace

class NAUIWidget : public NTableAdapter<Widget> {
public:
    static NAdapter* create() { return createAdapter<NAUIWidget>(); }
    NAUIWidget() : NTableAdapter(widgetInfo, widgetParams) {}

private:
    CreationSchema createCreationSchemaInternal() override { return NANode::startSize(9, 9); }
    RefPtr<engine::Node> createTargetInternal(const BValue&) override { return untouched(Widget::create()); }
    // Whatever the top adapter hides from editors, it doesn't store either.
    void fillParamsVecForSaveInternal(ParamIds& ids, NAdapter* top, engine::Node* node) override { fillParamsVecForEditInternal(ids, top, node); }
};

class NAUIImageView : public NTableAdapter<ImageView> {
public:
    static NAdapter* create() { return createAdapter<NAUIImageView>(); }
    NAUIImageView() : NTableAdapter(imageInfo, imageParams) {}

private:
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const bool file = creation.checkType(BValue::STRING);
        return untouched(ImageView::create(file ? Picture::file(creation.getString()) : getCreationPicture(creation, "Texture")));
    }
};

class NAUIButton : public NTableAdapter<Button> {
public:
    static NAdapter* create() { return createAdapter<NAUIButton>(); }
    NAUIButton() : NTableAdapter(buttonInfo, buttonParams) {}

private:
    // Each state's insets mean something only where it has a picture.
    bool isListed(ParamList, int id, Button* button) override {
        return id >= 24 || (button && button->hasPicture(static_cast<Button::Look>(id / 8)));
    }
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        if (!creation.isStringMap()) return untouched(Button::create());
        const auto button = Button::create(getCreationPicture(creation, "Normal"));
        if (!button) return nullptr;
        button->getLook(Button::Normal)->setName("button_normal_test");
        button->setPicture(Button::Pressed, getCreationPicture(creation, "Pressed"));
        button->setPicture(Button::Disabled, getCreationPicture(creation, "Disabled"));
        return untouched(button);
    }
};

class NAUIAbstractCheckButton : public NTableAdapter<Check> {
public:
    static NAdapter* create() { return createAdapter<NAUIAbstractCheckButton>(); }
    NAUIAbstractCheckButton() : NTableAdapter(checkButtonInfo, checkButtonParams) {}

private:
    RefPtr<engine::Node> createTargetInternal(const BValue&) override { return nullptr; }
};

class NAUICheckBox : public NTableAdapter<CheckBox> {
public:
    static NAdapter* create() { return createAdapter<NAUICheckBox>(); }
    NAUICheckBox() : NTableAdapter(checkBoxInfo, checkBoxParams) {}

private:
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const bool file = creation.checkType(BValue::STRING);
        const Picture background = file ? Picture::file(creation.getString()) : getCreationPicture(creation, "Background");
        const auto box = CheckBox::create(background, file ? background : getCreationPicture(creation, "FrontCross"));
        if (!box) return nullptr;
        const auto addPicture = [&](Check::Look look, const char* entry) {
            const sResourceInfo* resource = getCreationResource(creation, entry);
            const bool isWholePack = resource && resource->type == RT_TEX_PACK && !hasCreationFrame(creation, entry);
            if (!isWholePack) box->setPicture(look, getCreationPicture(creation, entry));
        };
        addPicture(Check::BackgroundSelected, "BackgroundSelected");
        addPicture(Check::BackgroundDisabled, "BackgroundDisabled");
        addPicture(Check::CrossDisabled, "FrontCrossDisabled");
        box->setSizeFromContent(false);
        return untouched(box);
    }
};

static const BGDBuiltInAdapter widget(&NAUIWidget::create), imageView(&NAUIImageView::create), button(&NAUIButton::create),
    checkButton(&NAUIAbstractCheckButton::create), checkBox(&NAUICheckBox::create);
