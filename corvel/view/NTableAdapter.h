/*
 * Implements the adapter interface by looking things up in two constant tables: an NTypeInfo for
 * the node type as a whole and a vector of NParam rows, one for each parameter. A parameter's id
 * is its index in that vector, and all lists of ids refer to it. Reading and writing cast the node
 * to Target and then call the row's functions. The helpers at the end build rows from setters and
 * getters; such a row learns its Target only when it is converted into the table it stands in.
 */
#pragma once

#include "corvel/view/BGDManager.h"
#include "corvel/view/NAdapter.h"

#include <algorithm>
#include <functional>
#include <type_traits>

using ParamNames = std::vector<std::pair<std::string, BValue>>;

// One parameter of a type of node. Its place in the table is its id.
template <class Target> struct NParam {
    // The name that getParamKeyFromStringInternal searches for. It is only a view, so the text
    // must outlive the table; string literals do.
    std::string_view key;
    eParamKind kind;
    BValue initial;                                      // none: it has no default
    // May be empty as well, in which case setting the parameter fails.
    std::function<bool(Target&, const BValue&)> set;     // false: not applicable now
    std::function<BValue(Target&)> get;                  // none: nothing to read now
    BValue step = {};                                    // none: that of its kind
    ParamNames names = {};                               // of lists
    // Both are keyed by adapter type and hold parameter ids of that adapter.
    ParamIdsByType refresh = {}, reapply = {};           // what a change of it touches
};

// What is fixed for a type of node.
struct NTypeInfo {
    eNodeType type;
    const char* name;
    std::vector<int> schema;            // its adapters, the most specific first
    // Ids may stand here in another order than in the table, and a parameter can be left out of
    // one list while it is in another.
    ParamIds edit = {}, save = {}, crossTarget = {}; // ids, in the order in which they are listed
    // Keyed by the type of the lower adapter, with the ids that it must not list for this node.
    ParamIdsByType hiddenInEdit = {}, hiddenInSave = {}, hiddenInCrossTarget = {}; // of the adapters below
    // First the type of the lower adapter, then its parameter id: {NT_NODE, {{NP_ANC_X, 0.5f}}}
    // replaces the node adapter's default for that one anchor part.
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
    // Ids run from 0 to one below this. The methods below index the table without a check, so they
    // must get ids from that range.
    int getParamFrontier() const override { return static_cast<int>(params_.size()); }

protected:
    // Both tables are kept by reference and have to outlive the adapter, so pass constants of
    // static storage and no temporaries.
    NTableAdapter(const NTypeInfo& info, const Params& params) : info_(info), params_(params) {}

    NAdapters createAdapterSchemaInternal() override { return adaptersOf(info_.schema); }
    CreationSchema createCreationSchemaInternal() override { return info_.creation; }

    bool setParamInternal(int id, const BValue& value, engine::Node* node) override {
        // Gives null for a null node and for a node of another class; both end as a failed set.
        auto* target = dynamic_cast<Target*>(node);
        return target && params_[id].set && params_[id].set(*target, value);
    }
    bool fillParamInternal(int id, BValue& value, engine::Node* node) override {
        auto* target = dynamic_cast<Target*>(node);
        BValue read = target && params_[id].get ? params_[id].get(*target) : BValue();
        // On failure the caller's value stays as it was, because it is written only after this
        // check.
        if (read.checkType(BValue::NONE)) return false;
        value = std::move(read);
        return true;
    }
    // Whether a parameter of the tables' lists means anything for this node, which may be null.
    virtual bool isListed(ParamList list, int id, Target* target) { return true; }

    int getParamTypeInternal(int id) override { return params_[id].kind; }
    std::string getParamStringFromKeyInternal(int id) override { return std::string(params_[id].key); }
    int getParamKeyFromStringInternal(const std::string& key) override {
        // The first row with the key wins, and -1 says that there is none.
        for (size_t id = 0; id < params_.size(); ++id)
            if (params_[id].key == key) return static_cast<int>(id);
        return -1;
    }
    bool fillParamDefaultValueInternal(int id, BValue& value) override { return take(params_[id].initial, value); }
    bool fillParamDeltaStepInternal(int id, BValue& value) override { return take(params_[id].step, value); }
    bool prefillParamDefaultValueInternal(eNodeType type, int id, BValue& value) override {
        const auto defaults = info_.defaults.find(type);
        // The id is checked before at() is called, which would throw for a missing one.
        if (defaults == info_.defaults.end() || !defaults->second.contains(id)) return false;
        return take(defaults->second.at(id), value);
    }

    void fillListVecForParamInternal(int id, std::vector<std::string>& names, engine::Node*) override {
        for (const auto& [name, value] : params_[id].names) names.push_back(name);
    }
    void fillParamValueForListStringInternal(int id, const std::string& name, BValue& value) override {
        // An unknown name leaves the value untouched.
        for (const auto& entry : params_[id].names)
            if (entry.first == name) value = entry.second;
    }
    std::string getListStringForParamValueInternal(int id, const BValue& value) override {
        // Compared as texts, so a value and its entry only have to agree in what getString gives.
        // A value without an entry yields an empty name.
        for (const auto& entry : params_[id].names)
            if (entry.second.getString() == value.getString()) return entry.first;
        return {};
    }

    void fillRefParamsForUpdateInternal(int id, ParamIdsByType& params) override { append(params_[id].refresh, params); }
    void fillRefParamsForNodeReSetInternal(int id, ParamIdsByType& params) override { append(params_[id].reapply, params); }
    void fillParamsVecForEditInternal(ParamIds& ids, NAdapter* top, engine::Node* node) override {
        // The three fill methods differ only in the list they walk and in the base class method
        // that takes each id.
        list(ParamList::Edit, info_.edit, &NAdapter::addEditParamToVec, ids, top, node);
    }
    void fillParamsVecForSaveInternal(ParamIds& ids, NAdapter* top, engine::Node* node) override {
        list(ParamList::Save, info_.save, &NAdapter::addSaveParamToVec, ids, top, node);
    }
    void fillParamsVecForCrossTargetInternal(ParamIds& ids, NAdapter* top, engine::Node* node) override {
        list(ParamList::CrossTarget, info_.crossTarget, &NAdapter::addCrossTargetParamToVec, ids, top, node);
    }
    // True means that the parameter may be listed, so being found in the table of hidden ones
    // turns it off.
    bool checkEditParamInternal(int type, int id) override { return !holds(info_.hiddenInEdit, type, id); }
    bool checkSaveParamInternal(int type, int id) override { return !holds(info_.hiddenInSave, type, id); }
    bool checkCrossTargetParamInternal(int type, int id) override { return !holds(info_.hiddenInCrossTarget, type, id); }

private:
    void list(ParamList list, const ParamIds& listed, void (NAdapter::*add)(int, ParamIds&, NAdapter*), ParamIds& ids, NAdapter* top, engine::Node* node) {
        // A null or foreign node does not stop the listing; isListed gets null and decides for
        // itself.
        auto* target = dynamic_cast<Target*>(node);
        for (const int id : listed)
            if (isListed(list, id, target)) (this->*add)(id, ids, top);
    }
    // Copies a value unless it is NONE, which stands for "not given" in the tables. The result
    // says whether anything was copied.
    static bool take(const BValue& from, BValue& to) {
        if (from.checkType(BValue::NONE)) return false;
        to = from;
        return true;
    }
    static void append(const ParamIdsByType& from, ParamIdsByType& to) {
        // Adds to what other adapters have put in already. Ids that come twice are kept twice.
        for (const auto& [type, ids] : from) to[type].insert(to[type].end(), ids.begin(), ids.end());
    }
    static bool holds(const ParamIdsByType& params, int type, int id) {
        const auto found = params.find(type);
        return found != params.end() && std::find(found->second.begin(), found->second.end(), id) != found->second.end();
    }

    const NTypeInfo& info_;
    const Params& params_;
};

// --- Rows for parameters that are a setter and a getter

// Becomes the row of whichever table it stands in.
template <class Value, class Set, class Get> struct AccessedParam {
    std::string_view key;
    eParamKind kind;
    BValue initial;
    Set set;
    Get get;
    BValue step;
    ParamNames names;
    ParamIdsByType refresh = {}, reapply = {};

    // Returns a changed copy, so it can follow directly on param() within a table.
    AccessedParam refreshing(ParamIdsByType params) const {
        AccessedParam changed = *this;
        changed.refresh = std::move(params);
        return changed;
    }
    AccessedParam reapplying(ParamIdsByType params) const {
        AccessedParam changed = *this;
        changed.reapply = std::move(params);
        return changed;
    }

    // The vector's element type supplies Target here, which is why param() does not have to be
    // told the node class.
    template <class Target> operator NParam<Target>() const {
        // The setter is copied into the lambda, since this row is a temporary that is gone once
        // the table is built.
        const auto write = [set = set](Target& node, const BValue& value) {
            // Value picks how the BValue is read. Whatever is not a bool, float or string, so ints
            // and enumerations, goes through getInt and a cast.
            if constexpr (std::is_same_v<Value, bool>) std::invoke(set, node, value.getBool());
            else if constexpr (std::is_same_v<Value, float>) std::invoke(set, node, value.getFloat());
            else if constexpr (std::is_same_v<Value, std::string>) std::invoke(set, node, value.getString());
            else std::invoke(set, node, static_cast<Value>(value.getInt()));
            // Such a setter counts as applied every time. A parameter that can be refused needs a
            // row written by hand.
            return true;
        };
        const auto read = [get = get](Target& node) {
            // Enumerations leave as plain ints, the form in which listParam stores its default and
            // the names their values.
            if constexpr (std::is_enum_v<Value>) return BValue(static_cast<int>(std::invoke(get, node)));
            else return BValue(static_cast<Value>(std::invoke(get, node)));
        };
        // The order must match the fields of NParam.
        return {key, kind, initial, write, read, step, names, refresh, reapply};
    }
};

// The default tells the kind: a bool, an int, a float or a text.
template <class Value, class Set, class Get> auto param(std::string_view key, Value initial, Set set, Get get, BValue step = {}) {
    // A literal such as 1.0 would make Value a double; write 1.0f.
    static_assert(!std::is_same_v<Value, double>, "parameters are floats");
    using Stored = std::conditional_t<std::is_arithmetic_v<Value>, Value, std::string>;
    const BValue value(initial);
    // The kind is the number of the BValue's own type, so eParamKind has to number its simple
    // kinds as BValue does.
    return AccessedParam<Stored, Set, Get>{key, static_cast<eParamKind>(value.getType()), value, set, get, std::move(step), {}};
}

// A part of what the node takes as a whole, such as a colour's red.
template <class Value, class Set, class Get, class Whole, class Part>
auto partParam(std::string_view key, Value initial, Set set, Get get, Part Whole::*part, BValue step = {}) {
    const auto write = [=](auto& node, Value value) {
        // The whole is read first and then set again with one part changed: green set to 99 in
        // (10, 20, 30) gives (10, 99, 30).
        Whole whole = std::invoke(get, node);
        whole.*part = static_cast<Part>(value);
        std::invoke(set, node, whole);
    };
    const auto read = [=](auto& node) { return static_cast<Value>(std::invoke(get, node).*part); };
    return param(key, initial, write, read, std::move(step));
}

// An enumeration, stored as its number and chosen by name.
template <class Enum, class Set, class Get> auto listParam(std::string_view key, Enum initial, Set set, Get get, ParamNames names) {
    // The initial value may lack a name, such as a -1 for "none chosen"; its list text is then
    // empty.
    return AccessedParam<Enum, Set, Get>{key, PK_INT_LIST, static_cast<int>(initial), set, get, {}, std::move(names)};
}
