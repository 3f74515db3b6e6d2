#include "corvel/view/ATableAdapter.h"

int ATableAdapter::getParamKeyFromStringInternal(const std::string& key) {
    for (size_t id = 0; id < params_.size(); ++id)
        if (params_[id].key == key) return static_cast<int>(id);
    return -1;
}

bool ATableAdapter::setParamInternal(int id, const BValue& value, sBGDActionInfo& info) {
    const AParam& param = params_[id];
    if (param.fraction < 0) return false;
    const engine::Vec2 point = param.vertical ? engine::Vec2(0, value.getFloat()) : engine::Vec2(value.getFloat(), 0);
    const engine::Vec2 fraction = getPercentPos(info, point, true);
    info.params[getIntTypeID()][param.fraction] = param.vertical ? fraction.y : fraction.x;
    return true;
}

bool ATableAdapter::fillParamInternal(int id, BValue& value, const sBGDActionInfo& info) {
    const AParam& param = params_[id];
    const auto stored = info.params.find(getIntTypeID());
    if (param.fraction < 0 || stored == info.params.end() || !stored->second.contains(param.fraction)) return false;
    const float fraction = stored->second.at(param.fraction).getFloat();
    const engine::Vec2 point = getAbsolutePos(info, param.vertical ? engine::Vec2(0, fraction) : engine::Vec2(fraction, 0), info_.earsOnRead);
    value = param.vertical ? point.y : point.x;
    return true;
}

bool ATableAdapter::fillParamDefaultValueInternal(int id, BValue& value) {
    if (params_[id].initial.checkType(BValue::NONE)) return false;
    value = params_[id].initial;
    return true;
}

void ATableAdapter::fillListVecForParamInternal(int id, std::vector<std::string>& names, const sBGDActionInfo&) {
    names.insert(names.end(), params_[id].names.begin(), params_[id].names.end());
}

void ATableAdapter::fillParamValueForListStringInternal(int id, const std::string& name, BValue& value) {
    const auto& names = params_[id].names;
    const auto found = std::find(names.begin(), names.end(), name);
    if (found != names.end()) value = static_cast<int>(found - names.begin());
}

std::string ATableAdapter::getListStringForParamValueInternal(int id, const BValue& value) {
    const auto index = static_cast<size_t>(value.getInt());
    return index < params_[id].names.size() ? params_[id].names[index] : std::string();
}

void ATableAdapter::fillTargetChangedParamsMapInternal(ParamIdsByType& params) {
    for (const auto& [type, ids] : info_.changes)
        for (const int id : ids)
            if (auto& listed = params[type]; std::find(listed.begin(), listed.end(), id) == listed.end()) listed.push_back(id);
}
