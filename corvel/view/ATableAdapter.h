#pragma once

#include "corvel/view/AAdapter.h"
#include "corvel/view/BGDManager.h"

#include <algorithm>

// One parameter of a type of action. Its place in the table is its id.
struct AParam {
    const char* key;
    eParamKind kind;
    BValue initial;
    std::vector<std::string> names = {}; // of lists: each stands for its place
    // Positions and sizes are stored as fractions, under another id, and read back as points.
    int fraction = -1;
    bool vertical = false;
};

// What is fixed for a type of action.
struct ATypeInfo {
    eActionType type;
    const char* name;
    std::vector<int> schema; // its adapters, the most specific first
    ParamIds edit, save;
    ParamIdsByType changes = {}; // of the node it runs on
    int inLinks = 0;
    bool canCreate = true;
    bool earsOnRead = false;
};

// An adapter given by tables. A class adds its tables and how the action is made.
class ATableAdapter : public AAdapter {
public:
    using Params = std::vector<AParam>;

    eActionType getTypeID() const override { return info_.type; }
    std::string getStringTypeID() const override { return info_.name; }
    bool canCreateTargetInstance() const override { return info_.canCreate; }
    int getInLinksCount() const override { return info_.inLinks; }
    int getParamFrontier() const override { return static_cast<int>(params_.size()); }

protected:
    ATableAdapter(const ATypeInfo& info, const Params& params) : info_(info), params_(params) {}

    AAdapters createAdapterSchemaInternal() override { return adaptersOf(info_.schema); }
    int getParamTypeInternal(int id) override { return params_[id].kind; }
    std::string getParamStringFromKeyInternal(int id) override { return params_[id].key; }
    int getParamKeyFromStringInternal(const std::string& key) override;
    bool setParamInternal(int id, const BValue& value, sBGDActionInfo& info) override;
    bool fillParamInternal(int id, BValue& value, const sBGDActionInfo& info) override;
    bool fillParamDefaultValueInternal(int id, BValue& value) override;
    void fillListVecForParamInternal(int id, std::vector<std::string>& names, const sBGDActionInfo&) override;
    void fillParamValueForListStringInternal(int id, const std::string& name, BValue& value) override;
    std::string getListStringForParamValueInternal(int id, const BValue& value) override;
    void fillParamsVecForEditInternal(ParamIds& ids, AAdapter*, const sBGDActionInfo&) override { ids.insert(ids.end(), info_.edit.begin(), info_.edit.end()); }
    void fillParamsVecForSaveInternal(ParamIds& ids, AAdapter*, const sBGDActionInfo&) override { ids.insert(ids.end(), info_.save.begin(), info_.save.end()); }
    void fillTargetChangedParamsMapInternal(ParamIdsByType& params) override;

    // For building actions.
    float number(int id, const sBGDActionInfo& info) { return getParam(id, info).getFloat(); }
    engine::Vec2 pair(int first, const sBGDActionInfo& info) { return {number(first, info), number(first + 1, info)}; }
    static double duration(const sBGDActionInfo& info) { return getActionDuration(info, nullptr); }

private:
    const ATypeInfo& info_;
    const Params& params_;
};
