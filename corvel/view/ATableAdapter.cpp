/*
 * Turns rows of an AType table into action adapters, so that a new kind of action needs only a row
 * of data and a build function. ABuiltInTypes adds one maker per row to a shared list, and each
 * adapter then answers from the row it was made with. Parameters with a fraction id are converted
 * on the way in and out: points outside, fractions in the action's info.
 */
#include "corvel/view/ATableAdapter.h"

#include <algorithm>

ABuiltInTypes::ABuiltInTypes(std::span<const AType> types) {
    // The maker and the adapter both hold a reference to the row, not a copy, so the table must
    // outlive them.
    for (const AType& type : types) BGDBuiltInAdapter::actions().push_back([&type]() -> AAdapter* { return new ATableAdapter(type); });
}

AAdapters ATableAdapter::createAdapterSchemaInternal() {
    // The type's own id comes first, followed by the row's schema, nearest first.
    std::vector<int> schema{getIntTypeID()};
    schema.insert(schema.end(), type_.schema.begin(), type_.schema.end());
    return adaptersOf(schema);
}

engine::RefPtr<engine::Action> ATableAdapter::createActionFromInfoInternal(const sBGDActionInfo& info, engine::Node* node) {
    // For a row without a build function the null result makes BGDFactory use a delay of the same
    // length.
    return type_.build ? type_.build(*this, info, node) : nullptr;
}

void ATableAdapter::linkActionFromInfoInternal(engine::Action* action, const LinkedActions& inputs, const sBGDActionInfo& info) {
    if (action && type_.link) type_.link(*action, inputs, info);
}

int ATableAdapter::getParamKeyFromStringInternal(const std::string& key) {
    for (size_t id = 0; id < type_.params.size(); ++id)
        if (type_.params[id].key == key) return static_cast<int>(id);
    return -1;
}

bool ATableAdapter::setParamInternal(int id, const BValue& value, sBGDActionInfo& info) {
    const AParam& param = type_.params[id];
    // False means that this parameter isn't converted here and info is unchanged.
    if (param.fraction < 0) return false;
    const engine::Vec2 point = param.vertical ? engine::Vec2(0, value.getFloat()) : engine::Vec2(value.getFloat(), 0);
    const engine::Vec2 fraction = getPercentPos(info, point, true);
    info.params[getIntTypeID()][param.fraction] = param.vertical ? fraction.y : fraction.x;
    return true;
}

bool ATableAdapter::fillParamInternal(int id, BValue& value, const sBGDActionInfo& info) {
    const AParam& param = type_.params[id];
    const auto stored = info.params.find(getIntTypeID());
    // A fraction that was never stored reports false and leaves value alone.
    if (param.fraction < 0 || stored == info.params.end() || !stored->second.contains(param.fraction)) return false;
    const float fraction = stored->second.at(param.fraction).getFloat();
    const engine::Vec2 point = getAbsolutePos(info, param.vertical ? engine::Vec2(0, fraction) : engine::Vec2(fraction, 0), type_.earsOnRead);
    value = param.vertical ? point.y : point.x;
    return true;
}

bool ATableAdapter::fillParamDefaultValueInternal(int id, BValue& value) {
    if (type_.params[id].initial.checkType(BValue::NONE)) return false;
    value = type_.params[id].initial;
    return true;
}

void ATableAdapter::fillListVecForParamInternal(int id, std::vector<std::string>& names, const sBGDActionInfo&) {
    names.insert(names.end(), type_.params[id].names.begin(), type_.params[id].names.end());
}

void ATableAdapter::fillParamValueForListStringInternal(int id, const std::string& name, BValue& value) {
    const auto& names = type_.params[id].names;
    const auto found = std::find(names.begin(), names.end(), name);
    // An unknown name leaves value as it was.
    if (found != names.end()) value = static_cast<int>(found - names.begin());
}

std::string ATableAdapter::getListStringForParamValueInternal(int id, const BValue& value) {
    // A negative value becomes a huge index here, so it fails the range check and gives an empty
    // string.
    const auto index = static_cast<size_t>(value.getInt());
    return index < type_.params[id].names.size() ? type_.params[id].names[index] : std::string();
}

void ATableAdapter::fillTargetChangedParamsMapInternal(ParamIdsByType& params) {
    for (const auto& [type, ids] : type_.changes)
        for (const int id : ids)
            if (auto& listed = params[type]; std::find(listed.begin(), listed.end(), id) == listed.end()) listed.push_back(id);
}
