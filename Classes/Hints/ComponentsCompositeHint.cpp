#include "Classes/Hints/ComponentsCompositeHint.h"

#include "Classes/Data/ValueFields.h"
#include "Classes/Hints/HighlightInvItemComp.h"
#include "Classes/Hints/HighlightPhoneComp.h"
#include "Classes/Hints/HintZoneComp.h"
#include "Classes/Inventory/InventorySystem.h"

using Component = HintVisualComponentBase::Ptr;

namespace {

bool flagOf(const BValue::Map& params, std::string_view key, bool otherwise) {
    const BValue* flag = valueOf(params, key, BValue::BOOL);
    return flag ? flag->getBool() : otherwise;
}

} // namespace

eHintComponentType ComponentsCompositeHint::getComponentEnumFromStr(std::string_view name) {
    if (name == "HINT_ZONE") return HINT_COMP_ZONE;
    if (name == "HIGHLIGHT_ITEM") return HINT_COMP_HIGHLIGHT_ITEM;
    return name == "HIGHLIGHT_PHONE_BTN" ? HINT_COMP_HIGHLIGHT_PHONE_BTN : HINT_COMP_NONE;
}

void ComponentsCompositeHint::initWithParams(const BValue& params) {
    HintBase::initWithParams(params);
    const BValue& listed = params.at("components");
    if (!listed.checkType(BValue::VECTOR)) return;
    for (const BValue& component : listed.getValueVector())
        if (component.isStringMap()) infos_.push_back({getComponentEnumFromStr(component.at("type").getString()), component.getValueMap()});
}

bool ComponentsCompositeHint::checkParamsForInventoryHint() const {
    return std::ranges::count(infos_, HINT_COMP_HIGHLIGHT_ITEM, &sHintComponentInfo::type) > 0;
}

void ComponentsCompositeHint::onGenerateComponents(HintComponents& components) {
    for (const sHintComponentInfo& info : infos_)
        if (Component component = createComponentFromInfo(info)) components.push_back(std::move(component));
}

Component ComponentsCompositeHint::createComponentFromInfo(const sHintComponentInfo& info) const {
    switch (info.type) {
    case HINT_COMP_ZONE: return createHintZoneComponent(info.params);
    case HINT_COMP_HIGHLIGHT_ITEM: return createHighlightItemComponent(info.params);
    case HINT_COMP_HIGHLIGHT_PHONE_BTN: return createHighlightPhoneComponent(info.params);
    default: return nullptr;
    }
}

Component ComponentsCompositeHint::createHintZoneComponent(const BValue::Map& params) const {
    std::string name;
    readValue(params, "hint_zone_node", name);
    const auto zone = HintZoneComp::create(name);
    if (!getExecutingSceneName().empty()) zone->setContainerNodeName(getUpperContainerName());
    zone->setShowTail(flagOf(params, "show_tail", true));
    zone->setIsRotated(checkParamsForInventoryHint() || flagOf(params, "is_rotated", false));
    return zone;
}

Component ComponentsCompositeHint::createHighlightItemComponent(const BValue::Map& params) {
    const BValue* item = valueOf(params, "item_id", BValue::STRING);
    if (!item || InventorySystem::getInstance().getItemCount(item->getString()) < 1) return nullptr;
    const auto highlight = HighlightInvItemComp::create(item->getString());
    highlight->setShowTail(flagOf(params, "show_tail", true));
    return highlight;
}

Component ComponentsCompositeHint::createHighlightPhoneComponent(const BValue::Map& params) {
    const auto highlight = HighlightPhoneComp::create();
    highlight->setShowTail(flagOf(params, "show_tail", true));
    return highlight;
}
