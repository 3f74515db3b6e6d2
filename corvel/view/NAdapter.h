#pragma once

#include "corvel/value/BValue.h"
#include "corvel/view/BGDTypes.h"
#include "engine/scene/Node.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

class NAdapter;

// Builds nodes in an adapter's place.
class NAdapterDelegate {
public:
    virtual ~NAdapterDelegate() = default;
    virtual engine::RefPtr<engine::Node> createAdapterTarget(NAdapter* adapter, eNodeType type, const BValue& creation) = 0;
};

struct CreationParamInfo {
    int kind = PK_NONE;
    BValue defaultValue;
    std::string name;
    bool required = false;
};

using NAdapters = std::vector<NAdapter*>;
using CreationSchema = std::vector<CreationParamInfo>;
using ParamIds = std::vector<int>;
using ParamIdsByType = std::map<int, ParamIds>;

// Knows one type of node: how to make one from a description, and its numbered, named and typed parameters.
// The parameters of a node are spread over a chain of adapters, the most specific first: its schema.
class NAdapter {
public:
    virtual ~NAdapter() = default;
    virtual eNodeType getTypeID() const = 0;
    virtual std::string getStringTypeID() const = 0;
    virtual int getIntTypeID() const { return getTypeID(); }
    virtual bool canCreateTargetInstance() const { return true; }
    // How many parameters there are; their ids run from 0.
    virtual int getParamFrontier() const { return 0; }

    void createAdapterSchema();
    void createCreationSchema();
    const NAdapters* getAdapterSchema() const { return adapterSchema_.get(); }
    const CreationSchema* getCreationSchema() const { return creationSchema_.get(); }
    void cleanupAdapter();
    void setAdapterDelegate(NAdapterDelegate* delegate) { delegate_ = delegate; }

    engine::RefPtr<engine::Node> createTarget(const BValue& creation);

    bool setParam(int id, const BValue& value, engine::Node* node);
    bool fillParam(int id, BValue& value, engine::Node* node);
    // The top adapter is that of the node's own type; it may change the defaults of those below.
    bool fillParamDefaultValue(int id, BValue& value, NAdapter* top);
    bool prefillParamDefaultValue(int id, BValue& value, NAdapter* top);
    bool fillParamDeltaStep(int id, BValue& value);
    int getParamType(int id) { return isKnown(id) ? getParamTypeInternal(id) : int(PK_NONE); }
    std::string getParamStringFromKey(int id) { return isKnown(id) ? getParamStringFromKeyInternal(id) : std::string(); }
    int getParamKeyFromString(const std::string& key) { return getParamKeyFromStringInternal(key); }

    void fillListVecForParam(int id, std::vector<std::string>& names, engine::Node* node);
    void fillParamValueForListString(int id, const std::string& name, BValue& value);
    std::string getListStringForParamValue(int id, const BValue& value);

    // Which parameters to read again, and which to set again, once this one has changed.
    void fillRefParamsForUpdate(int id, ParamIdsByType& params) { fillRefParamsForUpdateInternal(id, params); }
    void fillRefParamsForNodeReSet(int id, ParamIdsByType& params) { fillRefParamsForNodeReSetInternal(id, params); }
    // Which parameters an editor shows, a file stores, and another node takes over.
    void fillParamsVecForEdit(ParamIds& ids, NAdapter* top, engine::Node* node) { fillParamsVecForEditInternal(ids, top, node); }
    void fillParamsVecForSave(ParamIds& ids, NAdapter* top, engine::Node* node) { fillParamsVecForSaveInternal(ids, top, node); }
    void fillParamsVecForCrossTarget(ParamIds& ids, NAdapter* top, engine::Node* node) { fillParamsVecForCrossTargetInternal(ids, top, node); }
    bool checkEditParam(int type, int id) { return checkEditParamInternal(type, id); }
    bool checkSaveParam(int type, int id) { return checkSaveParamInternal(type, id); }
    bool checkCrossTargetParam(int type, int id) { return checkCrossTargetParamInternal(type, id); }
    // For adapters that build those lists: the top adapter may leave a parameter out.
    void addEditParamToVec(int id, ParamIds& ids, NAdapter* top);
    void addSaveParamToVec(int id, ParamIds& ids, NAdapter* top);
    void addCrossTargetParamToVec(int id, ParamIds& ids, NAdapter* top);

protected:
    virtual void initAdapter() {}
    virtual NAdapters createAdapterSchemaInternal() = 0;
    virtual CreationSchema createCreationSchemaInternal() = 0;
    virtual engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) = 0;
    virtual bool setParamInternal(int id, const BValue& value, engine::Node* node) { return false; }
    virtual bool fillParamInternal(int id, BValue& value, engine::Node* node) { return false; }
    virtual int getParamTypeInternal(int id) { return PK_NONE; }
    virtual std::string getParamStringFromKeyInternal(int id) { return {}; }
    virtual int getParamKeyFromStringInternal(const std::string& key) { return -1; }
    virtual void fillListVecForParamInternal(int id, std::vector<std::string>& names, engine::Node* node) {}
    virtual void fillParamValueForListStringInternal(int id, const std::string& name, BValue& value) {}
    virtual std::string getListStringForParamValueInternal(int id, const BValue& value) { return {}; }
    virtual void fillRefParamsForUpdateInternal(int id, ParamIdsByType& params) {}
    virtual void fillRefParamsForNodeReSetInternal(int id, ParamIdsByType& params) {}
    virtual bool fillParamDefaultValueInternal(int id, BValue& value) { return false; }
    virtual bool fillParamDeltaStepInternal(int id, BValue& value) { return false; }
    virtual bool prefillParamDefaultValueInternal(eNodeType type, int id, BValue& value) { return false; }
    virtual void fillParamsVecForEditInternal(ParamIds& ids, NAdapter* top, engine::Node* node) {}
    virtual void fillParamsVecForSaveInternal(ParamIds& ids, NAdapter* top, engine::Node* node) {}
    virtual void fillParamsVecForCrossTargetInternal(ParamIds& ids, NAdapter* top, engine::Node* node) {}
    virtual bool checkEditParamInternal(int type, int id) { return true; }
    virtual bool checkSaveParamInternal(int type, int id) { return true; }
    virtual bool checkCrossTargetParamInternal(int type, int id) { return true; }

    // Makes and initialises an adapter: the create function of every class.
    template <class T> static NAdapter* createAdapter() {
        auto* adapter = new T;
        static_cast<NAdapter*>(adapter)->initAdapter();
        return adapter;
    }
    // The registered adapters of some types, for schemas.
    static NAdapters adaptersOf(const std::vector<int>& types);

private:
    bool isKnown(int id) const { return id >= 0 && id < getParamFrontier(); }
    bool isList(int id) { return getParamType(id) == PK_INT_LIST || getParamType(id) == PK_STRING_LIST; }

    NAdapterDelegate* delegate_ = nullptr;
    std::unique_ptr<NAdapters> adapterSchema_;
    std::unique_ptr<CreationSchema> creationSchema_;
};

// The editor's step for a kind of parameter; false for kinds that have none.
bool fillDefaultDeltaStep(int kind, BValue& value);
