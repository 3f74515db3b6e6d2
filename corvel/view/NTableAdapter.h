#pragma once

#include "corvel/view/BGDManager.h"
#include "corvel/view/NAdapter.h"

#include <algorithm>
#include <functional>

// One parameter of a type of node. Its place in the table is its id.
template <class Target> struct NParam {
    std::string_view key;
    eParamKind kind;
    BValue initial;                                      // none: it has no default
    std::function<bool(Target&, const BValue&)> set;     // false: not applicable now
    std::function<BValue(Target&)> get;                  // none: nothing to read now
    BValue step = {};                                    // none: that of its kind
    std::vector<std::pair<std::string, BValue>> names = {}; // of lists
    ParamIdsByType refresh = {}, reapply = {};           // what a change of it touches
};

// What is fixed for a type of node.
struct NTypeInfo {
    eNodeType type;
    const char* name;
    std::vector<int> schema;            // its adapters, the most specific first
    ParamIds edit, save, crossTarget;   // ids, in the order in which they are listed
    ParamIdsByType hiddenInEdit = {}, hiddenInSave = {}, hiddenInCrossTarget = {}; // of the adapters below
    std::map<int, std::map<int, BValue>> defaults = {};  // in place of those of the adapters below
    CreationSchema creation = {};
    bool canCreate = true;
};

enum class ParamList { Edit, Save, CrossTarget };

// An adapter given by tables. A class adds its tables and how a node is made.
template <class Target> class NTableAdapter : public NAdapter {
public:
    using Params = std::vector<NParam<Target>>;

    eNodeType getTypeID() const override { return info_.type; }
    std::string getStringTypeID() const override { return info_.name; }
    bool canCreateTargetInstance() const override { return info_.canCreate; }
    int getParamFrontier() const override { return static_cast<int>(params_.size()); }

protected:
    NTableAdapter(const NTypeInfo& info, const Params& params) : info_(info), params_(params) {}

    NAdapters createAdapterSchemaInternal() override { return adaptersOf(info_.schema); }
    CreationSchema createCreationSchemaInternal() override { return info_.creation; }

    bool setParamInternal(int id, const BValue& value, engine::Node* node) override {
        auto* target = dynamic_cast<Target*>(node);
        return target && params_[id].set && params_[id].set(*target, value);
    }
    bool fillParamInternal(int id, BValue& value, engine::Node* node) override {
        auto* target = dynamic_cast<Target*>(node);
        BValue read = target && params_[id].get ? params_[id].get(*target) : BValue();
        if (read.checkType(BValue::NONE)) return false;
        value = std::move(read);
        return true;
    }
    // Whether a parameter of the tables' lists means anything for this node, which may be null.
    virtual bool isListed(ParamList list, int id, Target* target) { return true; }

    int getParamTypeInternal(int id) override { return params_[id].kind; }
    std::string getParamStringFromKeyInternal(int id) override { return std::string(params_[id].key); }
    int getParamKeyFromStringInternal(const std::string& key) override {
        for (size_t id = 0; id < params_.size(); ++id)
            if (params_[id].key == key) return static_cast<int>(id);
        return -1;
    }
    bool fillParamDefaultValueInternal(int id, BValue& value) override { return take(params_[id].initial, value); }
    bool fillParamDeltaStepInternal(int id, BValue& value) override { return take(params_[id].step, value); }
    bool prefillParamDefaultValueInternal(eNodeType type, int id, BValue& value) override {
        const auto defaults = info_.defaults.find(type);
        if (defaults == info_.defaults.end() || !defaults->second.contains(id)) return false;
        return take(defaults->second.at(id), value);
    }

    void fillListVecForParamInternal(int id, std::vector<std::string>& names, engine::Node*) override {
        for (const auto& [name, value] : params_[id].names) names.push_back(name);
    }
    void fillParamValueForListStringInternal(int id, const std::string& name, BValue& value) override {
        for (const auto& entry : params_[id].names)
            if (entry.first == name) value = entry.second;
    }
    std::string getListStringForParamValueInternal(int id, const BValue& value) override {
        for (const auto& entry : params_[id].names)
            if (entry.second.getString() == value.getString()) return entry.first;
        return {};
    }

    void fillRefParamsForUpdateInternal(int id, ParamIdsByType& params) override { append(params_[id].refresh, params); }
    void fillRefParamsForNodeReSetInternal(int id, ParamIdsByType& params) override { append(params_[id].reapply, params); }
    void fillParamsVecForEditInternal(ParamIds& ids, NAdapter* top, engine::Node* node) override {
        list(ParamList::Edit, info_.edit, &NAdapter::addEditParamToVec, ids, top, node);
    }
    void fillParamsVecForSaveInternal(ParamIds& ids, NAdapter* top, engine::Node* node) override {
        list(ParamList::Save, info_.save, &NAdapter::addSaveParamToVec, ids, top, node);
    }
    void fillParamsVecForCrossTargetInternal(ParamIds& ids, NAdapter* top, engine::Node* node) override {
        list(ParamList::CrossTarget, info_.crossTarget, &NAdapter::addCrossTargetParamToVec, ids, top, node);
    }
    bool checkEditParamInternal(int type, int id) override { return !holds(info_.hiddenInEdit, type, id); }
    bool checkSaveParamInternal(int type, int id) override { return !holds(info_.hiddenInSave, type, id); }
    bool checkCrossTargetParamInternal(int type, int id) override { return !holds(info_.hiddenInCrossTarget, type, id); }

private:
    void list(ParamList list, const ParamIds& listed, void (NAdapter::*add)(int, ParamIds&, NAdapter*), ParamIds& ids, NAdapter* top, engine::Node* node) {
        auto* target = dynamic_cast<Target*>(node);
        for (const int id : listed)
            if (isListed(list, id, target)) (this->*add)(id, ids, top);
    }
    static bool take(const BValue& from, BValue& to) {
        if (from.checkType(BValue::NONE)) return false;
        to = from;
        return true;
    }
    static void append(const ParamIdsByType& from, ParamIdsByType& to) {
        for (const auto& [type, ids] : from) to[type].insert(to[type].end(), ids.begin(), ids.end());
    }
    static bool holds(const ParamIdsByType& params, int type, int id) {
        const auto found = params.find(type);
        return found != params.end() && std::find(found->second.begin(), found->second.end(), id) != found->second.end();
    }

    const NTypeInfo& info_;
    const Params& params_;
};
