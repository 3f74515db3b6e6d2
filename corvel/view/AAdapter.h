/*
 * Defines the common base of the adapters, through which callers build and link actions and reach
 * their parameters. The public methods are fixed and pass on to protected virtual ones, which
 * subclasses override; most parameter calls check the id on the way. An adapter also keeps a
 * schema, a list of adapters whose parameters a new record receives, which must be created before
 * records are filled with defaults. Parameter values are kept in the record passed in, so one
 * adapter can serve many records.
 */
#pragma once

#include "corvel/view/BGDInfo.h"
#include "corvel/view/NAdapter.h"
#include "engine/actions/Action.h"

class AAdapter;
using AAdapters = std::vector<AAdapter*>;
using LinkedActions = std::vector<engine::RefPtr<engine::Action>>;

// Knows one type of action: how to build one from its record in a track, and its parameters, which live in the record.
class AAdapter {
public:
    // createAdapter hands out subclasses as pointers to this class, so deleting through such a
    // pointer must reach the subclass.
    virtual ~AAdapter() = default;
    virtual eActionType getTypeID() const = 0;
    virtual std::string getStringTypeID() const = 0;
    // The key under which this adapter's parameters lie in a record. Overriding it moves them:
    // values stored under the old key are no longer found.
    virtual int getIntTypeID() const { return getTypeID(); }
    virtual bool canCreateTargetInstance() const { return true; }
    // How many actions it takes; -1: any number.
    virtual int getInLinksCount() const { return 0; }
    // One past the highest parameter id. With the default 0 no id is known and the checked calls
    // refuse them all, so an adapter with parameters must override it.
    virtual int getParamFrontier() const { return 0; }

    void createAdapterSchema();
    // Null before the schema is created and after cleanup. The list still belongs to the adapter,
    // so the pointer must not be kept across cleanupAdapter.
    const AAdapters* getAdapterSchema() const { return adapterSchema_.get(); }
    // Drops the list alone; the adapters in it are plain pointers and live on.
    void cleanupAdapter() { adapterSchema_ = nullptr; }

    engine::RefPtr<engine::Action> createActionFromInfo(const sBGDActionInfo& info, engine::Node* node) { return createActionFromInfoInternal(info, node); }
    void linkActionFromInfo(engine::Action* action, const LinkedActions& inputs, const sBGDActionInfo& info) { linkActionFromInfoInternal(action, inputs, info); }
    void fillTargetChangedParamsMap(ParamIdsByType& params) { fillTargetChangedParamsMapInternal(params); }
    bool checkIsValidTarget(engine::Node* node) { return checkIsValidTargetInternal(node); }
    void fillParamsVecForEdit(ParamIds& ids, AAdapter* top, const sBGDActionInfo& info) { fillParamsVecForEditInternal(ids, top, info); }
    void fillParamsVecForSave(ParamIds& ids, AAdapter* top, const sBGDActionInfo& info) { fillParamsVecForSaveInternal(ids, top, info); }

    // An unknown id gives PK_NONE, which also makes isList refuse it.
    int getParamType(int id) { return isKnown(id) ? getParamTypeInternal(id) : int(PK_NONE); }
    std::string getParamStringFromKey(int id) { return isKnown(id) ? getParamStringFromKeyInternal(id) : std::string(); }
    // Goes unchecked, as it takes a name and not an id; -1 means not found unless an adapter
    // answers otherwise, and the other calls refuse that as an id.
    int getParamKeyFromString(const std::string& key) { return getParamKeyFromStringInternal(key); }
    // True when the adapter dealt with the value itself; otherwise it is stored in the record.
    bool setParam(int id, const BValue& value, sBGDActionInfo& info);
    bool fillParam(int id, BValue& value, const sBGDActionInfo& info);
    // Starts from a NONE value, so an unknown id gives something that converts to 0 or an empty
    // text.
    BValue getParam(int id, const sBGDActionInfo& info);
    // For an unknown id the value is left as it was.
    bool fillParamDefaultValue(int id, BValue& value) { return isKnown(id) && fillParamDefaultValueInternal(id, value); }
    bool fillParamDeltaStep(int id, BValue& value);
    void fillListVecForParam(int id, std::vector<std::string>& names, const sBGDActionInfo& info);
    void fillParamValueForListString(int id, const std::string& name, BValue& value);
    std::string getListStringForParamValue(int id, const BValue& value);
    // Prepares a new record of this type, with the parameters that files store.
    void fillDefaultAdapterValues(sBGDActionInfo& info);

    // Seconds; the largest float for a track that never ends.
    static float getActionTrackDuration(const std::string& track, const BGDTrack* actions, engine::Node* node);
    static float getActionDuration(const sBGDActionInfo& info, engine::Node* node);

    static engine::Size getPercentSize(const sBGDActionInfo& info, const engine::Size& size, bool ears);
    static engine::Size getAbsoluteSize(const sBGDActionInfo& info, const engine::Size& size, bool ears);
    static engine::Vec2 getPercentPos(const sBGDActionInfo& info, const engine::Vec2& position, bool ears);
    static engine::Vec2 getAbsolutePos(const sBGDActionInfo& info, const engine::Vec2& position, bool ears);

protected:
    // For set-up that needs virtual calls: it runs after the constructor, when these already reach
    // the subclass.
    virtual void initAdapter() {}
    // An empty list is allowed; fillDefaultAdapterValues then treats the adapter like one without
    // a schema.
    virtual AAdapters createAdapterSchemaInternal() = 0;
    virtual engine::RefPtr<engine::Action> createActionFromInfoInternal(const sBGDActionInfo& info, engine::Node* node) = 0;
    // Does nothing by default, which suits adapters that take no inputs. One that returns another
    // getInLinksCount has to override it for its inputs to have an effect.
    virtual void linkActionFromInfoInternal(engine::Action* action, const LinkedActions& inputs, const sBGDActionInfo& info) {}
    virtual int getParamTypeInternal(int id) { return PK_NONE; }
    virtual std::string getParamStringFromKeyInternal(int id) { return {}; }
    virtual int getParamKeyFromStringInternal(const std::string& key) { return -1; }
    // Returning true keeps setParam from storing the value, so an override that does so must put
    // it somewhere itself.
    virtual bool setParamInternal(int id, const BValue& value, sBGDActionInfo& info) { return false; }
    // Returning true ends fillParam before the record or the defaults are looked at.
    virtual bool fillParamInternal(int id, BValue& value, const sBGDActionInfo& info) { return false; }
    virtual void fillListVecForParamInternal(int id, std::vector<std::string>& names, const sBGDActionInfo& info) {}
    virtual void fillParamValueForListStringInternal(int id, const std::string& name, BValue& value) {}
    virtual std::string getListStringForParamValueInternal(int id, const BValue& value) { return {}; }
    virtual void fillParamsVecForEditInternal(ParamIds& ids, AAdapter* top, const sBGDActionInfo& info) {}
    // Ids added here get an entry in new records; with none added, the type still gets an empty
    // map.
    virtual void fillParamsVecForSaveInternal(ParamIds& ids, AAdapter* top, const sBGDActionInfo& info) {}
    virtual void fillTargetChangedParamsMapInternal(ParamIdsByType& params) {}
    virtual bool fillParamDefaultValueInternal(int id, BValue& value) { return false; }
    virtual bool fillParamDeltaStepInternal(int id, BValue& value) { return false; }
    virtual bool checkIsValidTargetInternal(engine::Node* node) { return true; }

    template <class T> static AAdapter* createAdapter() {
        auto* adapter = new T;
        // The cast has access checked against this class, so a subclass may keep its initAdapter
        // protected or private.
        static_cast<AAdapter*>(adapter)->initAdapter();
        // Nothing here keeps the new object; it belongs to the caller.
        return adapter;
    }
    static AAdapters adaptersOf(const std::vector<int>& types);

private:
    // Ids run from 0 up to, but not including, the frontier: with a frontier of 3, ids 0 to 2 are
    // known.
    bool isKnown(int id) const { return id >= 0 && id < getParamFrontier(); }
    bool isList(int id) { return getParamType(id) == PK_INT_LIST || getParamType(id) == PK_STRING_LIST; }

    // A pointer, so that a schema not yet created differs from an empty one; createAdapterSchema
    // builds it again only in the first case.
    std::unique_ptr<AAdapters> adapterSchema_;
};
