/*
 * Builds trees of nodes and tracks of actions from descriptions, asking the game's hooks first and
 * the registered adapters second. A node is made, added to its parent and set up, and its setup
 * builds the children in the same way. A track is built in two passes: first all its actions on
 * their own, then the links between them. The lists of open views and tracks stop either from
 * being built inside itself, so each entry pushed must be popped when its build ends.
 */
#include "corvel/view/BGDFactory.h"

#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDErrorNode.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/BGDManagerHelper.h"
#include "corvel/view/BGDView.h"
#include "corvel/view/NModuleActionTracks.h"
#include "corvel/view/NModuleGraphs.h"
#include "corvel/view/NModuleLabelConfig.h"
#include "corvel/view/NModulePolygons.h"
#include "corvel/view/NModuleShader.h"
#include "engine/actions/Changes.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <set>
#include <unordered_map>

using engine::Action;
using engine::Node;
using engine::RefPtr;

namespace {

constexpr int mostCopied = 10'000; // actions in one track

BGDManager& views() { return *BGameManager::getInstance()->getBGDManager(); }

bool isSwitchedOff(const sBGDNodeInfo& info) {
    constexpr int create = 25;
    const auto params = info.params.find(NT_NODE);
    if (params == info.params.end()) return false;
    const auto value = params->second.find(create);
    // Only an explicit false switches a node off; a missing or empty value leaves it on.
    return value != params->second.end() && !value->second.checkType(BValue::NONE) && !value->second.getBool();
}

// Whether an action that takes another would take in itself with it. Every ring has a link to a lower id; refusing that one opens it.
bool closesRing(const BGDTrack& actions, int id, int link) {
    // In a ring of 2 and 5, action 2 may take 5, but when 5 wants 2 the search goes from 2 to its
    // input 5, finds the taker and refuses.
    if (link > id) return false;
    std::set<int> seen;
    std::vector<int> open{link};
    while (!open.empty()) {
        const int next = open.back();
        open.pop_back();
        if (next == id) return true;
        const auto found = actions.find(next);
        // Ids already seen are dropped, since a ring that doesn't pass through id would otherwise
        // keep the search going forever.
        if (found == actions.end() || !seen.insert(next).second) continue;
        open.insert(open.end(), found->second.inLinks.begin(), found->second.inLinks.end());
    }
    return false;
}

} // namespace

// --- Views

BGDFactory::NodePtr BGDFactory::createView(sBGDViewInfo& info, const std::string& skin, Node* parent) {
    // The skin is part of the key, so a view may hold itself under another skin.
    const std::pair open(info.viewId, skin);
    if (std::find(openViews_.begin(), openViews_.end(), open) != openViews_.end()) {
        engine::logError("[BGDFactory::createView] \"%s\" holds itself", info.viewId.c_str());
        return engine::make<BGDView>();
    }
    openViews_.push_back(open);
    NodePtr root = bgdFactoryCreateViewHook(info, skin);
    if (root) {
        // As in build, the root joins its parent before it is set up.
        if (parent) parent->addChild(root);
        Path path;
        setupNodeInstance(root.get(), path, info.nodeInfo, skin);
    } else {
        root = createViewDef(info, skin, parent);
    }
    openViews_.pop_back();
    if (root) root->setSkinID(skin);
    return root;
}

RefPtr<BGDView> BGDFactory::createViewDef(sBGDViewInfo& info, const std::string& skin, Node* parent) {
    return engine::refCast<BGDView>(createNode({}, info.nodeInfo, skin, parent));
}

// --- Nodes

BGDFactory::NodePtr BGDFactory::createNode(Path path, sBGDNodeInfo& info, const std::string& skin, Node* parent) { return build(path, info, skin, parent); }

// Recurses through setupNodeInstance and buildChildren, all sharing one path that grows and
// shrinks with the depth. createNode takes its path by value, so the caller's own isn't touched.
BGDFactory::NodePtr BGDFactory::build(Path& path, sBGDNodeInfo& info, const std::string& skin, Node* parent) {
    if (useAutoCreate_ && isSwitchedOff(info)) {
        skip(path, info, skin);
        return nullptr;
    }
    NodePtr node = createNodeInstance(path, info, skin);
    if (node && parent) parent->addChild(node);
    // Also called when no node could be made: setup then does nothing but walk the children, which
    // are reported as skipped.
    setupNodeInstance(node.get(), path, info, skin);
    return node;
}

void BGDFactory::skip(Path& path, sBGDNodeInfo& info, const std::string& skin) {
    // The hook's answer decides whether to go deeper; with a null node buildChildren only skips
    // and builds nothing.
    if (bgdFactoryNodeSkipped(path, info, skin)) buildChildren(nullptr, path, info, skin);
}

BGDFactory::NodePtr BGDFactory::createNodeInstanceFromInfo(sBGDNodeInfo& info, Node* parent) {
    NodePtr node = createNodeInstance({}, info, {});
    if (node && parent) parent->addChild(node);
    return node;
}

void BGDFactory::setupNodeInstanceFromInfo(Node* node, sBGDNodeInfo& info, const std::string& skin) {
    Path path;
    if (node) setupNodeInstance(node, path, info, skin);
}

BGDFactory::NodePtr BGDFactory::createNodeInstance(const Path& path, sBGDNodeInfo& info, const std::string& skin) {
    // Checked here as well as in build, because this can be called directly. In that case only the
    // node itself is reported, not its children.
    if (useAutoCreate_ && isSwitchedOff(info)) {
        bgdFactoryNodeSkipped(path, info, skin);
        return nullptr;
    }
    NodePtr node = bgdFactoryCreateNodeHook(path, info, skin);
    if (!node) node = createNodeDef(path, info);
    // Named already here, so that the node has its name when it is added to its parent.
    if (node) node->setName(info.name);
    return node;
}

BGDFactory::NodePtr BGDFactory::createNodeDef(const Path&, sBGDNodeInfo& info) {
    NAdapter* adapter = views().getAdapter(static_cast<eNodeType>(info.typeId), info.intTypeId);
    if (adapter && adapter->getTypeID() == NT_ERROR_NODE) {
        // The type was unknown when the view was read; its adapter may have come since.
        adapter = info.stringTypeId.empty() ? nullptr : views().getAdapter(info.stringTypeId);
        // The lookup by name can also end at the error adapter, which counts as not found.
        if (adapter && adapter->getTypeID() == NT_ERROR_NODE) adapter = nullptr;
        // The type found is written back into the description, so setupNodeInstance gives the node
        // the right id and the next build finds the adapter at once.
        if (adapter && adapter->getTypeID() == NT_CUSTOM) {
            info.typeId = adapter->getTypeID();
            info.intTypeId = adapter->getIntTypeID();
        }
    }
    // Having no adapter and an adapter that makes nothing end the same way, with an error node in
    // the place of the real one.
    if (NodePtr node = adapter ? adapter->createTarget(info.creation) : nullptr) return node;

    NAdapter* errorAdapter = views().getAdapter(NT_ERROR_NODE, -1);
    auto error = engine::refCast<BGDErrorNode>(errorAdapter ? errorAdapter->createTarget(info.creation) : nullptr);
    if (!error) return nullptr;
    error->setOriginalTypeID(info.typeId, info.intTypeId, info.stringTypeId);
    // Reads the type stored by the line before, so the two can't be swapped.
    error->applyOriginalTypeDefaults();
    return error;
}

void BGDFactory::setupNodeInstance(Node* node, Path& path, sBGDNodeInfo& info, const std::string& skin) {
    // Keeps the node alive to the end of the setup, even if a hook takes it out of its parent.
    const NodePtr alive(node);
    if (node) {
        node->setCustomID(info.customId);
        node->setName(info.name);
        node->setTypeID(info.intTypeId);
        setupNodeConstructInfo(node, info);
        // After the parameters, because a label configuration has to win over them.
        setupModules(*node, info);
    }
    // Children are finished before their parent is reported as constructed, so that hook finds the
    // whole subtree in place.
    buildChildren(node, path, info, skin);
    if (!node) return;
    bgdFactoryNodeConstructed(node);
    // The root of a nested view was told when that view was built.
    if (info.typeId != NT_BGD_VIEW || info.creation.checkType(BValue::NONE)) node->notifyNodeSetup();
}

void BGDFactory::setupModules(Node& node, sBGDNodeInfo& info) {
    // Modules are created only for nodes whose description has something for them.
    if (!info.polies.empty()) BGDHelper::getModulePolygons(&node, true)->setPercentPolyMap(info.polies);
    if (!info.tracks.empty()) BGDHelper::getModuleActionTracks(&node, true)->setActionsTracksMap(info.tracks);
    if (!info.graphs.empty()) {
        auto* graphs = BGDHelper::getModuleGraphs(&node, true);
        graphs->setupGraphsMap(info.graphs);
        // Needs the graphs that the line before has set.
        graphs->calculateAbsolutePosesForGraphs();
    }
    // What a label configuration says overrides the view.
    if (auto* label = BGDHelper::getModuleLabelConfig(&node, false)) label->applyLabelConfigParams();
    if (!info.shader.enabled) return;
    auto* shader = BGDHelper::getModuleShader(&node, true);
    *shader->getShaderProgramInfoEditable() = info.shader;
    // Only after the description has been copied into the module, since that is what gets applied.
    shader->applyShader();
}

void BGDFactory::buildChildren(Node* node, Path& path, sBGDNodeInfo& info, const std::string& skin) {
    // The skin passed in selects the set of children; the children themselves are built with this
    // node's skinId.
    auto& children = BGDManagerHelper::getChildrenInfoEditable(info, skin).nodes;
    if (children.empty()) return;
    // A node "icon" in "panel" in "root" is built with the path root, panel. Skipped nodes are
    // part of the path too.
    path.push_back(info.name);
    for (auto& [name, child] : children) {
        if (node) build(path, child, info.skinId, node);
        else skip(path, child, info.skinId);
    }
    path.pop_back();
}

void BGDFactory::setupNodeConstructInfo(Node* node, sBGDNodeConstructInfo& info) {
    // A hook that returns true replaces everything below, the reading of raw parameters included.
    if (bgdFactorySetupNodeConstructInfo(node, info)) return;
    if (BGDHelper::getNodeTypeID(node) == NT_CUSTOM) {
        // A game type may have been read by names alone, before its adapter was there.
        for (const auto& [type, raw] : info.rawParams) {
            if (!raw.checkType(BValue::MAP)) continue;
            NAdapter* adapter = views().getAdapter(type);
            // Translates names to ids and stores the values in info.params, where the loop below
            // picks them up. A raw value replaces one already there under the same id.
            for (const auto& [name, value] : raw.getValueMap()) info.params[adapter->getIntTypeID()][adapter->getParamKeyFromString(name)] = value;
        }
    }
    for (const auto& [type, params] : info.params) {
        NAdapter* adapter = views().getAdapter(BGDHelper::getNodeTypeID(type), type);
        for (const auto& [id, value] : params) adapter->setParam(id, value, node);
    }
}

sBGDNodeInfo* BGDFactory::getNodeInfoFromCache(const std::string& key) {
    const auto found = cache_.find(key);
    // Points into the cache, so it is valid only until the cache is cleared.
    return found == cache_.end() ? nullptr : &found->second.first;
}

BGDFactory::NodePtr BGDFactory::createNodeFromCache(const std::string& key, Node* parent) {
    const auto found = cache_.find(key);
    if (found == cache_.end()) return nullptr;
    // These are references into the cache, and the build may update the description. The cache
    // must not be cleared, by a hook for instance, until the build is over.
    auto& [info, skin] = found->second;
    // Nodes that are switched off get built here too, since the flag is off until the lambda
    // returns.
    return buildWithAll([&] {
        const NodePtr node = createNodeInstanceFromInfo(info, parent);
        setupNodeInstanceFromInfo(node.get(), info, skin);
        return node;
    });
}

// --- Action tracks

BGDFactory::ActionPtr BGDFactory::createActionTrack(Node* node, const std::string& track) {
    // Only looks for the module; a node without tracks doesn't get one from being asked.
    auto* module = track.empty() ? nullptr : BGDHelper::getModuleActionTracks(node, false);
    const BGDTrack* actions = module ? module->getTrackActions(track) : nullptr;
    return actions ? module->prepareActionTrack(track, createActionTrackFromInfo(track, node, actions)) : nullptr;
}

BGDFactory::ActionPtr BGDFactory::createActionTrackFromInfo(const std::string& track, Node* node, const BGDTrack* actions) {
    // The node is part of the key: another node may build a track of the same name meanwhile, but
    // the same node gets null.
    const std::pair<const Node*, std::string> open(node, track);
    if (!actions || std::find(openTracks_.begin(), openTracks_.end(), open) != openTracks_.end()) return nullptr;
    openTracks_.push_back(open);

    struct Built {
        ActionPtr action;
        bool taken = false;
        int size = 1; // counted with all that it holds
    };
    ActionPtr root;
    std::unordered_map<int, Built> built(actions->size());
    for (const auto& [id, info] : *actions) {
        ActionPtr action = createActionFromInfo(track, node, info);
        if (!action) continue;
        // An action that no other takes is the root; of several, the one with the highest id
        // stays.
        if (info.outLink < 1) root = action;
        built[id].action = std::move(action);
    }
    // An action runs in one place at a time: whoever else names it gets a copy. Copies of copies could grow without end.
    int copied = 0;
    const auto take = [&](int id, int link) -> ActionPtr {
        const auto found = built.find(link);
        // A link to an unknown id or one that would close a ring gives null.
        if (found == built.end() || closesRing(*actions, id, link)) return nullptr;
        Built& input = found->second;
        // Counts whole subtrees. If each action takes the next one twice, the copies measure 1, 3,
        // 7 and so on; after twelve levels they total 8,178, and the thirteenth would add 8,191,
        // so it is refused. The sum stays above the limit, which refuses every later copy as well.
        if (input.taken && (copied += input.size) > mostCopied) return nullptr;
        built[id].size += input.size;
        // The first taker gets the action itself, later ones a clone.
        return std::exchange(input.taken, true) ? input.action->clone() : input.action;
    };
    // From the highest id down, so that an inner composite is complete before an outer one takes it.
    for (auto entry = actions->rbegin(); entry != actions->rend(); ++entry) {
        const auto& [id, info] = *entry;
        AAdapter* adapter = views().getActionAdapter(static_cast<eActionType>(info.actionType), info.intTypeId);
        if (!adapter || info.inLinksCount == 0) continue;
        LinkedActions inputs;
        // Refused links are passed on as null, so the other inputs keep their positions.
        for (const int link : info.inLinks) inputs.push_back(take(id, link));
        adapter->linkActionFromInfo(built[id].action.get(), inputs, info);
    }
    if (copied > mostCopied) engine::logError("[BGDFactory::createActionTrackFromInfo] \"%s\" repeats itself too often", track.c_str());
    // Closed before the hook is called, so the hook may build this track again.
    openTracks_.pop_back();
    if (root) bgdFactoryActionTrackConstructed(track, node, root.get(), actions);
    return root;
}

BGDFactory::ActionPtr BGDFactory::createActionFromInfo(const std::string& track, Node* node, const sBGDActionInfo& info) {
    ActionPtr action = bgdFactoryCreateActionHook(track, node, info);
    AAdapter* adapter = action ? nullptr : views().getActionAdapter(static_cast<eActionType>(info.actionType), info.intTypeId);
    if (adapter) action = adapter->createActionFromInfo(info, node);
    // With this last resort a track keeps its timing even when the type is unknown or its adapter
    // makes nothing.
    if (!action) action = createDummyActionFromInfo(info);
    bgdFactoryActionConstructed(track, node, action.get());
    return action;
}

RefPtr<engine::IntervalAction> BGDFactory::createDummyActionFromInfo(const sBGDActionInfo& info) {
    return engine::delay(AAdapter::getActionDuration(info, nullptr));
}
