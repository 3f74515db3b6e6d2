#include "corvel/view/adapters/NARichText.h"

#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/adapters/NANode.h"

static const BGDBuiltInAdapter registered(&NARichText::create);

namespace {

constexpr float usualSize = 25;

const NTypeInfo info{
    .type = NT_RICH_TEXT,
    .name = "RichText",
    .schema = {NT_RICH_TEXT, NT_BLENDING, NT_NODE},
    .edit = {1}, .save = {2}, .crossTarget = {2},
    .defaults = {{NT_NODE, {{NP_ANC_X, 0.5f}, {NP_ANC_Y, 0.5f}}}},
};

enum Param { Unused, FontSize, RelativeFontSize };

const std::vector<NParam<BRichText>> params{
    {"", PK_NONE, {}, nullptr, nullptr},
    param("font_size", usualSize, &BRichText::setFontSize, &BRichText::getFontSize),
    {"rfont_size", PK_FLOAT, {}, [](BRichText& t, const BValue& v) { t.setFontSize(BCommonHelper::absoluteFontSize(v.getFloat())); return true; },
     [](BRichText& t) { return BValue(BCommonHelper::percentFontSize(t.getFontSize())); }},
};

} // namespace

NARichText::NARichText() : NTableAdapter(info, params) {}

engine::RefPtr<engine::Node> NARichText::createTargetInternal(const BValue& creation) {
    if (!creation.isStringMap()) return BRichText::create();
    const std::string id = creation.at("lc_id").getString();
    BStringManager* strings = BGameManager::getInstance()->getStringManager();
    return id.empty() || !strings ? nullptr : strings->createRichText(id);
}

bool NARichText::fillParamDefaultValueInternal(int id, BValue& value) {
    if (id != RelativeFontSize) return NTableAdapter::fillParamDefaultValueInternal(id, value);
    // Depends on the screen.
    value = BCommonHelper::percentFontSize(usualSize);
    return true;
}
