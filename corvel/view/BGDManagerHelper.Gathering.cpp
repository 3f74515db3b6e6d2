/*
 * Reads the present state of live nodes back into their descriptions, ready to be saved. For each
 * node, gather takes over ids and name, then the contents of its modules, then the parameters that
 * the adapters in its type's schema can tell. The description is input as well as output: values
 * stored earlier decide what is kept, and known child names decide which children are visited.
 * Placeholders of unknown types keep what can't be read from them.
 */
#include "corvel/view/BGDManagerHelper.h"

#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/NModuleActionTracks.h"
#include "corvel/view/NModuleGraphs.h"
#include "corvel/view/NModulePolygons.h"
#include "corvel/view/NModuleShader.h"

using engine::Node;

namespace {

NAdapter* adapterOf(Node* node) { return BGameManager::getInstance()->getBGDManager()->getAdapter(BGDHelper::getNodeTypeID(node), node->getTypeID()); }

void gatherModules(Node* node, sBGDNodeInfo& info) {
    auto* polygons = BGDHelper::getModulePolygons(node, false);
    auto* graphs = BGDHelper::getModuleGraphs(node, false);
    auto* tracks = BGDHelper::getModuleActionTracks(node, false);
    auto* shader = BGDHelper::getModuleShader(node, false);
    // Must run before the graphs are copied, since only the fractions are saved and nodes may have
    // moved since they were last worked out.
    if (graphs) graphs->calculatePercentPosesForGraphs();
    // A module that the node lacks empties its part of the record, so nothing old is saved.
    info.polies = polygons ? polygons->getPercentPolyMap() : std::map<std::string, BGDPoly>();
    info.graphs = graphs ? graphs->getGraphsMap() : std::map<std::string, sGraphInfo>();
    info.tracks = tracks ? tracks->getActionsTracksMap() : std::map<std::string, BGDTrack>();
    info.shader = shader ? *shader->getShaderProgramInfoEditable() : sShaderProgramInfo();
}

const BValue& storedValue(const BGDParams& params, int type, int id) {
    const auto values = params.find(type);
    if (values == params.end()) return BValue::Null;
    const auto value = values->second.find(id);
    return value == values->second.end() ? BValue::Null : value->second;
}

// What a file should hold for a parameter: nothing for its default.
BValue valueToStore(NAdapter& owner, int id, Node* node, NAdapter& top, const BValue& stored) {
    BValue initial, current;
    // What a node can't tell, a placeholder for instance, stays as it was.
    if (!owner.fillParam(id, current, node)) return stored;
    owner.fillParamDefaultValue(id, initial, &top);
    // A placeholder of an unknown type doesn't know that type's defaults.
    const bool mayBeDefault = top.getTypeID() != NT_ERROR_NODE || stored.checkType(BValue::NONE);
    // With a default of 1 and a node at 1, a known type stores nothing. A placeholder that has a
    // stored 1 keeps it, as its true default might be another; with nothing stored it stays
    // without.
    if (current == initial && mayBeDefault) return {};
    // No new digits for what only went to the screen and back.
    return current == stored ? stored : current;
}

void gatherParams(Node* node, NAdapter& top, sBGDNodeInfo& info, bool crossTarget) {
    // A copy, as the record is emptied next while the old values are still needed for comparison.
    // A placeholder's record isn't emptied: its parameters may belong to adapters that its schema
    // doesn't list.
    const BGDParams stored = info.params;
    if (top.getTypeID() != NT_ERROR_NODE) info.params.clear();
    for (NAdapter* adapter : *top.getAdapterSchema()) {
        if (adapter->getTypeID() == NT_ERROR_NODE) continue;
        const int type = adapter->getIntTypeID();
        // The game's types keep a copy by name beside.
        BValue* byName = adapter->getTypeID() == NT_CUSTOM ? &info.rawParams[adapter->getStringTypeID()] : nullptr;
        if (byName) byName->clearWithType(BValue::MAP);

        ParamIds ids;
        if (crossTarget) adapter->fillParamsVecForCrossTarget(ids, &top, node);
        else adapter->fillParamsVecForSave(ids, &top, node);
        for (const int id : ids) {
            const BValue value = valueToStore(*adapter, id, node, top, storedValue(stored, type, id));
            if (value.checkType(BValue::NONE)) continue;
            info.params[type][id] = value;
            if (byName) byName->getValueMap()[adapter->getParamStringFromKey(id)] = value;
        }
    }
}

void gather(Node* node, NAdapter& adapter, sBGDNodeInfo& info, bool crossTarget) {
    // Here custom types share one value, and intTypeId tells them apart. stringTypeId is left
    // alone, because the writer falls back on it for a type without an adapter.
    info.typeId = BGDHelper::getNodeTypeID(node);
    info.intTypeId = node->getTypeID();
    info.customId = node->getCustomID();
    info.name = node->getName();
    gatherModules(node, info);
    if (adapter.getAdapterSchema()) gatherParams(node, adapter, info, crossTarget);
}

} // namespace

void BGDManagerHelper::gatherNodeInfo(Node* node, sBGDNodeInfo* info, bool crossTarget) {
    NAdapter* adapter = node && info && node->getTypeID() != NT_UNDEFINED ? adapterOf(node) : nullptr;
    if (adapter) gather(node, *adapter, *info, crossTarget);
}

void BGDManagerHelper::gatherNodeInfoWithChildren(Node* node, sBGDNodeInfo* info, const std::string& skin) {
    NAdapter* adapter = node && info ? adapterOf(node) : nullptr;
    if (!adapter) return;
    gather(node, *adapter, *info, false);
    // A skin that the record doesn't have yet is created by this lookup.
    auto& children = skin.empty() ? info->children.nodes : info->skins[skin].nodes;
    for (const auto& child : node->getChildren()) {
        const auto known = children.find(child->getName());
        // Children that the description doesn't know, such as those added at run time, are passed
        // over. Described children that the node lacks keep their records.
        if (known == children.end()) continue;
        // Where the factory found the child's own children.
        sBGDNodeInfo& childInfo = known->second;
        gatherNodeInfoWithChildren(child.get(), &childInfo, childInfo.skins.contains(childInfo.skinId) ? childInfo.skinId : "");
    }
}
