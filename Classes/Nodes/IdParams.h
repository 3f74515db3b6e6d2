#pragma once

#include "Classes/Data/DataManager.h"
#include "Classes/Nodes/GameAdapters.h"

// Parameters whose value is one of the ids that the game's data knows, or none.

// The row; the adapter offers the names.
template <class Set, class Get> auto idParam(std::string_view key, Set set, Get get) {
    auto row = param(key, "", set, get);
    row.kind = PK_STRING_LIST;
    return row;
}

struct IdChoice {
    int param;
    std::string none; // the name of the empty id
    std::vector<std::string> (*ids)();
};

template <class Record> std::vector<std::string> idsOf(const ById<Record>& records) {
    std::vector<std::string> ids;
    for (const auto& [id, record] : records) ids.push_back(id);
    return ids;
}

inline std::vector<std::string> sceneIds() { return idsOf(DataManager::getInstance().getScenesInfoMap()); }
inline std::vector<std::string> itemIds() { return idsOf(DataManager::getInstance().getItemInfosMap()); }

template <class Target> class NAGameNodeWithIds : public NAGameNode<Target> {
protected:
    NAGameNodeWithIds(const NTypeInfo& info, const std::vector<NParam<Target>>& params, std::vector<IdChoice> choices)
        : NAGameNode<Target>(info, params), choices_(std::move(choices)) {}

    void fillListVecForParamInternal(int id, std::vector<std::string>& names, engine::Node* node) override {
        const IdChoice* choice = choiceOf(id);
        if (!choice) return NAGameNode<Target>::fillListVecForParamInternal(id, names, node);
        names.push_back(choice->none);
        std::ranges::move(choice->ids(), std::back_inserter(names));
    }
    void fillParamValueForListStringInternal(int id, const std::string& name, BValue& value) override {
        if (const IdChoice* choice = choiceOf(id)) value = name == choice->none ? "" : name;
        else NAGameNode<Target>::fillParamValueForListStringInternal(id, name, value);
    }
    std::string getListStringForParamValueInternal(int id, const BValue& value) override {
        const IdChoice* choice = choiceOf(id);
        if (!choice) return NAGameNode<Target>::getListStringForParamValueInternal(id, value);
        return value.getString().empty() ? choice->none : value.getString();
    }

private:
    const IdChoice* choiceOf(int id) const {
        const auto found = std::ranges::find(choices_, id, &IdChoice::param);
        return found == choices_.end() ? nullptr : &*found;
    }

    std::vector<IdChoice> choices_;
};
