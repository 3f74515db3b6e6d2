#pragma once

#include "corvel/view/AAdapter.h"
#include "corvel/view/BGDManager.h"

#include <functional>
#include <span>

// One parameter of a type of action. Its place in the table is its id.
struct AParam {
    const char* key;
    eParamKind kind;
    BValue initial = {};                 // none: it has no default
    std::vector<std::string> names = {}; // of lists: each stands for its place
    // Positions and sizes are stored as fractions, under another id, and read back as points.
    int fraction = -1;
    bool vertical = false;
};

class ATableAdapter;

// A type of action, as a row of a table: what it is called and holds, and how it is made.
struct AType {
    eActionType type;
    const char* name;
    std::vector<int> schema;     // the adapters below its own, the nearest first
    std::vector<AParam> params = {};
    ParamIds edit = {}, save = {};
    ParamIdsByType changes = {}; // of the node it runs on
    std::function<engine::RefPtr<engine::Action>(ATableAdapter&, const sBGDActionInfo&, engine::Node*)> build = nullptr;
    int inLinks = 0;             // how many actions it takes; -1: any number
    std::function<void(engine::Action&, const LinkedActions&, const sBGDActionInfo&)> link = nullptr;
    bool canCreate = true;
    bool earsOnRead = false;
};

// Adds a table of types to those that every view manager starts with.
struct ABuiltInTypes {
    explicit ABuiltInTypes(std::span<const AType> types);
};

// The adapter of a type that a table describes.
class ATableAdapter : public AAdapter {
public:
    explicit ATableAdapter(const AType& type) : type_(type) {}

    eActionType getTypeID() const override { return type_.type; }
    std::string getStringTypeID() const override { return type_.name; }
    bool canCreateTargetInstance() const override { return type_.canCreate; }
    int getInLinksCount() const override { return type_.inLinks; }
    int getParamFrontier() const override { return static_cast<int>(type_.params.size()); }

    // For building actions: parameters from a first id on.
    float number(int id, const sBGDActionInfo& info) { return getParam(id, info).getFloat(); }
    int whole(int id, const sBGDActionInfo& info) { return getParam(id, info).getInt(); }
    engine::Vec2 pair(int first, const sBGDActionInfo& info) { return {number(first, info), number(first + 1, info)}; }
    static double duration(const sBGDActionInfo& info) { return getActionDuration(info, nullptr); }

protected:
    AAdapters createAdapterSchemaInternal() override;
    engine::RefPtr<engine::Action> createActionFromInfoInternal(const sBGDActionInfo& info, engine::Node* node) override;
    void linkActionFromInfoInternal(engine::Action* action, const LinkedActions& inputs, const sBGDActionInfo& info) override;
    int getParamTypeInternal(int id) override { return type_.params[id].kind; }
    std::string getParamStringFromKeyInternal(int id) override { return type_.params[id].key; }
    int getParamKeyFromStringInternal(const std::string& key) override;
    bool setParamInternal(int id, const BValue& value, sBGDActionInfo& info) override;
    bool fillParamInternal(int id, BValue& value, const sBGDActionInfo& info) override;
    bool fillParamDefaultValueInternal(int id, BValue& value) override;
    void fillListVecForParamInternal(int id, std::vector<std::string>& names, const sBGDActionInfo&) override;
    void fillParamValueForListStringInternal(int id, const std::string& name, BValue& value) override;
    std::string getListStringForParamValueInternal(int id, const BValue& value) override;
    void fillParamsVecForEditInternal(ParamIds& ids, AAdapter*, const sBGDActionInfo&) override { ids.insert(ids.end(), type_.edit.begin(), type_.edit.end()); }
    void fillParamsVecForSaveInternal(ParamIds& ids, AAdapter*, const sBGDActionInfo&) override { ids.insert(ids.end(), type_.save.begin(), type_.save.end()); }
    void fillTargetChangedParamsMapInternal(ParamIdsByType& params) override;

private:
    const AType& type_;
};
