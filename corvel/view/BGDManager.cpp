/*
 * Keeps the adapters that describe node and action types, the descriptions of views by view id,
 * and the factory that builds nodes from them. Types come first: init enlists the built-in
 * adapters, has their schemas made and sets a factory, and the parsers that fill the views need
 * those adapters to know type names. Files pass through readObject and BGDManagerHelper into the
 * view map, and saving goes the other way. A skin may lie in a file of its own; no nodes but a
 * path then means that it isn't loaded.
 */
#include "corvel/view/BGDManager.h"

#include "corvel/game/BSystem.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManagerHelper.h"
#include "corvel/view/NModuleActionTracks.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"

using engine::Action;
using engine::Files;
using engine::Node;
using engine::RefPtr;

namespace {

// Takes the adapter over, or destroys it where the id is taken, with the registry left as it was.
// Both maps hold bare pointers to what owned keeps, so nothing may leave owned while they point to
// it.
template <class Adapter> bool enlist(BGDManager::Registry<Adapter>& registry, std::unique_ptr<Adapter> adapter) {
    if (!registry.byId.emplace(adapter->getIntTypeID(), adapter.get()).second) return false;
    registry.byName[adapter->getStringTypeID()] = adapter.get();
    registry.owned.push_back(std::move(adapter));
    return true;
}

template <class Map, class Key> auto lookUp(const Map& map, const Key& key) -> typename Map::mapped_type {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : found->second;
}

// False for a file that is empty, can't be read or holds no JSON object. Only text that is there
// but doesn't parse is logged.
bool readObject(const std::string& path, rapidjson::Document& document) {
    const std::string text = Files::get().readText(path);
    if (BGDManagerHelper::parseText(text, document)) return true;
    if (!text.empty()) engine::logError("[BGDManager] \"%s\" is no JSON object", path.c_str());
    return false;
}

// Children that lie in no file of their own could never come back.
void unload(sBGDChildrenInfo& skin) {
    if (!skin.path.empty()) skin.nodes.clear();
}

} // namespace

// The list is a static inside the function because globals of different source files are
// constructed in no fixed order: an adapter may register before a plain global list would exist.
std::vector<std::function<NAdapter*()>>& BGDBuiltInAdapter::nodes() {
    static std::vector<std::function<NAdapter*()>> all;
    return all;
}

std::vector<std::function<AAdapter*()>>& BGDBuiltInAdapter::actions() {
    static std::vector<std::function<AAdapter*()>> all;
    return all;
}

BGDManager::BGDManager() = default;

BGDManager::~BGDManager() {
    if (ownsFactory_) delete factory_;
}

// Schemas wait until all adapters are in, as the schema of a node type is itself a list of
// adapters. An adapter that was added before this call wins over the built-in one with the same
// id, since the first stays.
void BGDManager::init() {
    for (const auto& create : BGDBuiltInAdapter::nodes()) addAdapter(create);
    for (const auto& create : BGDBuiltInAdapter::actions()) addActionAdapter(create);
    updateAdapters();
    resetFactory();
}

// --- Types

void BGDManager::addAdapter(const std::function<NAdapter*()>& create) {
    std::unique_ptr<NAdapter> adapter(create());
    if (!adapter) return;
    const int id = adapter->getIntTypeID();
    const bool custom = adapter->getTypeID() == NT_CUSTOM;
    if (!enlist(custom ? customNodes_ : nodes_, std::move(adapter)))
        engine::log("[ BGDManager::addAdapter ]: %sadapter \"%d\" already exists, skipped", custom ? "custom " : "", id);
}

void BGDManager::addActionAdapter(const std::function<AAdapter*()>& create) {
    std::unique_ptr<AAdapter> adapter(create());
    if (!adapter) return;
    const int id = adapter->getIntTypeID();
    const bool custom = adapter->getTypeID() == AT_CUSTOM;
    if (!enlist(custom ? customActions_ : actions_, std::move(adapter)))
        engine::log("[ BGDManager::addActionAdapter ]: %saction adapter \"%d\" already exists, skipped", custom ? "custom " : "", id);
}

// Goes over owned, as the unordered maps wouldn't keep the order of registration. For adapters
// added after init the manager makes no schema until this is called again.
void BGDManager::updateAdapters() {
    for (const auto* registry : {&nodes_, &customNodes_}) {
        for (const auto& adapter : registry->owned) {
            adapter->createAdapterSchema();
            adapter->createCreationSchema();
        }
    }
    for (const auto* registry : {&actions_, &customActions_})
        for (const auto& adapter : registry->owned) adapter->createAdapterSchema();
}

NAdapter* BGDManager::getAdapter(eNodeType type, int intTypeId) const {
    // Only the custom type looks at the int type id. A built-in type is found by its enum value,
    // so its adapter must return that same value from getIntTypeID, the key it was enlisted under.
    NAdapter* adapter = type == NT_CUSTOM ? lookUp(customNodes_.byId, intTypeId) : lookUp(nodes_.byId, static_cast<int>(type));
    return adapter ? adapter : lookUp(nodes_.byId, static_cast<int>(NT_ERROR_NODE));
}

// Built-in names win over the game's. An unknown name gives the error-node adapter and not null,
// so callers that must know the difference have to compare its type.
NAdapter* BGDManager::getAdapter(const std::string& stringTypeId) const {
    if (NAdapter* adapter = lookUp(nodes_.byName, stringTypeId)) return adapter;
    NAdapter* adapter = lookUp(customNodes_.byName, stringTypeId);
    return adapter ? adapter : lookUp(nodes_.byId, static_cast<int>(NT_ERROR_NODE));
}

AAdapter* BGDManager::getActionAdapter(eActionType type, int intTypeId) const {
    return type == AT_CUSTOM ? lookUp(customActions_.byId, intTypeId) : lookUp(actions_.byId, static_cast<int>(type));
}

AAdapter* BGDManager::getActionAdapter(const std::string& stringTypeId) const {
    AAdapter* adapter = lookUp(actions_.byName, stringTypeId);
    return adapter ? adapter : lookUp(customActions_.byName, stringTypeId);
}

// --- Factory

void BGDManager::setFactory(BGDFactory* factory, bool takeOwnership) {
    // Setting the factory that is already in use must not delete it. The ownership flag then stays
    // as it was, too.
    if (factory == factory_) return;
    if (ownsFactory_) delete factory_;
    factory_ = factory;
    ownsFactory_ = takeOwnership;
}

void BGDManager::resetFactory() { setFactory(new BGDFactory, true); }

// --- Views

void BGDManager::loadViewInfoMap(const std::string& folder, bool loadSkins) {
    std::vector<std::string> files;
    BSystem::enumerateFolder("", folder, [&](const std::string& name, bool isFolder) {
        if (!isFolder && !name.empty() && name[0] != '.') files.push_back(name);
        return true;
    });
    for (const std::string& file : files) loadSingleViewInfo(folder, file, loadSkins);
}

// Reads one view, new or known, into the map. Folder and file are joined as they are, without a
// slash between them. A file that can't be parsed or has no view_id changes nothing.
void BGDManager::loadSingleViewInfo(const std::string& folder, const std::string& file, bool loadSkins) {
    rapidjson::Document document;
    if (!readObject(folder + file, document) || !document.HasMember("view_id")) return;
    BValue id;
    BGDManagerHelper::parseBValueFromRapidObject(document["view_id"], id);

    sBGDViewInfo& view = views_[id.getString()];
    // What a file no longer holds must not stay, and what it still holds must not come twice.
    view.nodeInfo.polies.clear();
    // The readers of polygons, graphs and tracks empty their target only if the file has that
    // member, so one that is gone from the file must be emptied here.
    view.nodeInfo.graphs.clear();
    view.nodeInfo.tracks.clear();
    // The parser only ever raises the enabled flag, so it has to start from false.
    view.nodeInfo.shader = {};
    view.fileName = file;
    BGDManagerHelper::parseBGDViewInfo(document, view);
    if (loadSkins) loadViewInfoSkins(view.viewId, false);
}

// A skin's file holds one "children" object, as writeBGDChildrenInfo makes it. Reading merges into
// the nodes that are there, so callers load only skins without nodes.
void BGDManager::loadSkin(sBGDChildrenInfo& skin) {
    rapidjson::Document document;
    if (skin.path.empty() || !readObject(skin.path, document) || !document.HasMember("children")) return;
    BGDManagerHelper::parseBGDChildrenInfo(document["children"], skin);
}

void BGDManager::loadViewInfoSkins(const std::string& viewId, bool reload) {
    sBGDViewInfo* view = getViewInfo(viewId);
    if (!view) return;
    for (auto& [id, skin] : view->nodeInfo.skins) {
        if (reload) unload(skin);
        if (skin.nodes.empty()) loadSkin(skin);
    }
}

void BGDManager::loadSingleViewSkin(const std::string& viewId, const std::string& skinId) {
    sBGDViewInfo* view = getViewInfo(viewId);
    if (!view) return;
    const auto skin = view->nodeInfo.skins.find(skinId);
    if (skin != view->nodeInfo.skins.end() && skin->second.nodes.empty()) loadSkin(skin->second);
}

void BGDManager::clearViewSkins(const std::string& viewId) {
    if (sBGDViewInfo* view = getViewInfo(viewId))
        for (auto& [id, skin] : view->nodeInfo.skins) unload(skin);
}

// Null where the id is taken. The pointer stays good until the view is erased, as the map doesn't
// move its entries.
sBGDViewInfo* BGDManager::createViewInfo(const std::string& viewId) {
    const auto [view, isNew] = views_.try_emplace(viewId);
    if (!isNew) return nullptr;
    view->second.viewId = viewId;
    return &view->second;
}

sBGDViewInfo* BGDManager::getViewInfo(const std::string& viewId) {
    const auto found = views_.find(viewId);
    return found == views_.end() ? nullptr : &found->second;
}

sBGDNodeInfo* BGDManager::getNodeInfo(const std::string& viewId, const std::string& name, const std::string& skin) {
    return getNodeInfo(std::vector<std::string>{viewId}, name, skin);
}

// Walks down by child names. For the path "menu", "panel" and the name "ok" it goes from the view
// menu to its child panel and on to that one's child ok. The skin is tried at each level, and a
// node without it is searched through its plain children. The name is one more step even if empty,
// so the view's root itself isn't found this way.
sBGDNodeInfo* BGDManager::getNodeInfo(std::vector<std::string> path, const std::string& name, const std::string& skin) {
    if (path.empty()) return nullptr;
    path.push_back(name);
    sBGDViewInfo* view = getViewInfo(path[0]);
    sBGDNodeInfo* node = view ? &view->nodeInfo : nullptr;
    for (size_t i = 1; i < path.size() && node; ++i) {
        auto& children = BGDManagerHelper::getChildrenInfoEditable(*node, skin).nodes;
        const auto child = children.find(path[i]);
        node = child == children.end() ? nullptr : &child->second;
    }
    return node;
}

void BGDManager::saveViewInfo(const std::string& folder, const std::string& viewId) {
    const sBGDViewInfo* view = getViewInfo(viewId);
    if (!view) return;
    constexpr int splitSkins = 4;
    // Looked up with find, as the view is const and a parameter that has its default may not be
    // stored. Only a stored true splits the skins.
    const auto params = view->nodeInfo.params.find(NT_BGD_VIEW);
    if (params != view->nodeInfo.params.end()) {
        const auto split = params->second.find(splitSkins);
        if (split != params->second.end() && split->second == BValue(true)) return saveViewInfoSplittedSkins(folder, viewId);
    }
    rapidjson::Document document;
    BGDManagerHelper::writeBGDViewInfo(document, document.GetAllocator(), *view);
    Files::get().write(BGDManagerHelper::fileTextOf(document), folder + view->fileName);
}

void BGDManager::saveViewInfoSplittedSkins(const std::string& folder, const std::string& viewId) {
    const sBGDViewInfo* loaded = getViewInfo(viewId);
    if (!loaded) return;
    // A copy, since skins that went to files of their own are emptied below while the loaded view
    // must keep its nodes.
    sBGDViewInfo view = *loaded;
    const Files& files = Files::get();
    // For "ui/menu.json" this is "ui/menu/", so the skin red goes to "ui/menu/red.json". A name
    // without a dot is taken whole.
    const std::string skinsFolder = view.fileName.substr(0, view.fileName.rfind('.')) + "/";
    for (auto& [id, skin] : view.nodeInfo.skins) {
        if (skin.nodes.empty()) continue;
        rapidjson::Document document(rapidjson::kObjectType);
        BGDManagerHelper::writeBGDChildrenInfo(document, document.GetAllocator(), skin);
        skin.path = skinsFolder + id + ".json";
        files.createFolder(folder + skinsFolder);
        // A skin that can't be written stays in the view's own file.
        if (files.write(BGDManagerHelper::fileTextOf(document), folder + skin.path)) skin.nodes.clear();
    }
    // Comes last, when it is settled which skins go in with their nodes and which with just a
    // path.
    rapidjson::Document document;
    BGDManagerHelper::writeBGDViewInfo(document, document.GetAllocator(), view);
    files.write(BGDManagerHelper::fileTextOf(document), folder + view.fileName);
}

// --- Building and playing

RefPtr<Node> BGDManager::createView(const std::string& viewId, const std::string& skin, Node* parent) {
    sBGDViewInfo* view = getViewInfo(viewId);
    return view && factory_ ? factory_->createView(*view, skin, parent) : nullptr;
}

RefPtr<Node> BGDManager::createNodeFromCache(const std::string& key, Node* parent) {
    return factory_ ? factory_->createNodeFromCache(key, parent) : nullptr;
}

// Without an action, or on a node without the track module, nothing is played and null comes back.
// The action moves into the module, so the returned pointer owns nothing.
Action* BGDManager::playActionTrack(Node* node, const std::string& track) {
    RefPtr<Action> action = createActionTrack(node, track);
    auto* module = action ? BGDHelper::getModuleActionTracks(node, false) : nullptr;
    return module ? module->playActionTrack(track, std::move(action)) : nullptr;
}

RefPtr<Action> BGDManager::createActionTrack(Node* node, const std::string& track) {
    return factory_ ? factory_->createActionTrack(node, track) : nullptr;
}

bool BGDManager::stopActionTrack(Node* node, const std::string& track) {
    auto* module = track.empty() ? nullptr : BGDHelper::getModuleActionTracks(node, false);
    return module && module->stopActionTrack(track);
}
