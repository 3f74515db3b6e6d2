#include "corvel/view/adapters/LabelAdapters.h"

#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/adapters/NANode.h"

using engine::HorizontalAlign;
using engine::Label;
using engine::Node;
using engine::RefPtr;
using engine::VerticalAlign;

static const BGDBuiltInAdapter registered[] = {BGDBuiltInAdapter(&NALabel::create), BGDBuiltInAdapter(&NABMLabel::create),
                                               BGDBuiltInAdapter(&NATTFLabel::create), BGDBuiltInAdapter(&NASysLabel::create)};

namespace {

using Params = std::vector<NParam<Label>>;

constexpr int kerning = 4;
const ParamIdsByType contentSize{{NT_NODE, {NP_CS_WIDTH, NP_CS_HEIGHT}}}, relativeSize{{NT_NODE, {NP_RCS_HEIGHT, NP_RCS_WIDTH}}};

// --- What all labels share

const NTypeInfo labelInfo{
    .type = NT_LABEL,
    .name = "Label",
    .schema = {},
    .edit = {1, 0, 2, 4}, .save = {1, 0, 3, 4}, .crossTarget = {1, 0, 3, 4},
    .defaults = heldAt(0.5f),
    .canCreate = false,
};

float getRelativeWidth(Label& label) { return BCommonHelper::percentFontSize(label.getDimensions().width); }
void setRelativeWidth(Label& label, float part) { label.setDimensions({BCommonHelper::absoluteFontSize(part), label.getDimensions().height}); }

const Params labelParams{
    listParam("aligh_h", HorizontalAlign::Left, &Label::setHorizontalAlignment, &Label::getHorizontalAlignment,
              {{"LEFT", 0}, {"CENTER", 1}, {"RIGHT", 2}}).refreshing(contentSize),
    listParam("aligh_v", VerticalAlign::Top, &Label::setVerticalAlignment, &Label::getVerticalAlignment,
              {{"TOP", 0}, {"CENTER", 1}, {"BOTTOM", 2}}).refreshing(contentSize),
    partParam("width", 0.0f, &Label::setDimensions, &Label::getDimensions, &engine::Size::width, 1).refreshing(contentSize),
    param("rwidth", 0.0f, setRelativeWidth, getRelativeWidth),
    param("kerning", 0.0f, &Label::setLetterSpacing, &Label::getLetterSpacing).refreshing(contentSize),
};

// --- The font's size, of each kind of font

template <class Font> Params sizeParams(const Font& (Label::*font)() const, float initial) {
    const auto set = [=](Label& label, float size) {
        Font changed = (label.*font)();
        changed.size = size;
        label.setFont(changed);
    };
    const auto get = [=](Label& label) { return (label.*font)().size; };
    return {
        param("font_size", initial, set, get).refreshing(contentSize),
        param("rfont_size", 0.0f, [=](Label& label, float part) { set(label, BCommonHelper::absoluteFontSize(part)); },
              [=](Label& label) { return BCommonHelper::percentFontSize(get(label)); }),
    };
}

const Params bitmapParams = sizeParams(&Label::getBitmapFont, 0), trueTypeParams = sizeParams(&Label::getTrueTypeFont, 25);
const Params systemParams = sizeParams(&Label::getSystemFont, 25);

// A label's size follows its text: it is neither edited nor stored.
NTypeInfo infoOf(eNodeType type, const char* name, const char* fontName, int fontResource) {
    NTypeInfo info{
        .type = type,
        .name = name,
        .schema = {type, NT_LABEL, NT_BLENDING, NT_NODE},
        .edit = {0}, .save = {1}, .crossTarget = {1},
        .hiddenInEdit = {{NT_NODE, {NP_CS_HEIGHT, NP_CS_WIDTH}}}, .hiddenInSave = relativeSize, .hiddenInCrossTarget = relativeSize,
        .defaults = heldAt(0.5f),
    };
    if (fontName) info.creation = {{PK_RESOURCE, BValue::Vector{fontResource}, fontName, true}};
    return info;
}

const NTypeInfo bitmapInfo = infoOf(NT_BM_LABEL, "BMLabel", "BitMapFont", 3);

const NTypeInfo trueTypeInfo = [] {
    NTypeInfo info = infoOf(NT_TTF_LABEL, "TTFLabel", "TrueTypeFont", 4);
    info.hiddenInCrossTarget[NT_BLENDING] = {0, 1};
    info.hiddenInCrossTarget[NT_LABEL] = {kerning};
    info.defaults[NT_BLENDING] = {{0, 770}, {1, 771}};
    return info;
}();

const NTypeInfo systemInfo = [] {
    NTypeInfo info = infoOf(NT_SYS_LABEL, "SysLabel", nullptr, 0);
    for (ParamIdsByType* hidden : {&info.hiddenInEdit, &info.hiddenInSave, &info.hiddenInCrossTarget}) (*hidden)[NT_LABEL] = {kerning};
    return info;
}();

RefPtr<Node> createConfigured(const BValue& creation, eLabelType kind) {
    if (!creation.isStringMap()) return Label::create();
    const std::string id = creation.at("lc_id").getString();
    BStringManager* strings = BGameManager::getInstance()->getStringManager();
    return id.empty() || !strings ? nullptr : strings->createLabel(id, kind);
}

} // namespace

NALabel::NALabel() : NTableAdapter(labelInfo, labelParams) {}
NABMLabel::NABMLabel() : NTableAdapter(bitmapInfo, bitmapParams) {}
NATTFLabel::NATTFLabel() : NTableAdapter(trueTypeInfo, trueTypeParams) {}
NASysLabel::NASysLabel() : NTableAdapter(systemInfo, systemParams) {}

RefPtr<Node> NABMLabel::createTargetInternal(const BValue& creation) { return createConfigured(creation, LT_BM_FONT); }
RefPtr<Node> NATTFLabel::createTargetInternal(const BValue& creation) { return createConfigured(creation, LT_TTF_FONT); }

RefPtr<Node> NASysLabel::createTargetInternal(const BValue& creation) {
    if (!creation.isStringMap()) return Label::create();
    const std::string font = creation.at("font_name").getString();
    if (font.empty()) return nullptr;
    const BValue& text = creation.at("string");
    return Label::create(text.checkType(BValue::NONE) ? "SystemLabel" : text.getString(), engine::SystemFont{font});
}
