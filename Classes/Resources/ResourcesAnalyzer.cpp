#include "Classes/Resources/ResourcesAnalyzer.h"

#include "Classes/Data/ContentFiles.h"
#include "Classes/Data/DataHelper.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Director/TasksPool.h"
#include "Classes/Nodes/GameTypes.h"
#include "Classes/Resources/ViewsLoader.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/BGDManagerHelper.h"
#include "engine/files/Files.h"

#include <algorithm>
#include <optional>
#include <set>

namespace {

// Walks descriptions of views. Those that the view manager doesn't hold it reads for itself, and leaves that one alone.
class ViewWalker {
public:
    // Nothing where there is no such view.
    std::optional<sSceneModeRes> resourcesOf(const sSceneModeInfo& mode) {
        const sBGDNodeInfo* root = rootOf(mode.viewID);
        if (!root) return {};
        sSceneModeRes resources;
        for (const auto& [name, child] : childrenOf(*root, mode.skinID)) {
            if (name != "closeups") collect(child, mode.skinID, resources.scene);
            else for (const auto& [closeup, info] : childrenOf(child, mode.skinID)) collect(info, mode.skinID, resources.closeups[closeup]);
        }
        return resources;
    }

    // Nothing where the view is no cutscene.
    std::optional<CSPagesRes> pagesOf(const std::string& viewID) {
        const sBGDNodeInfo* root = rootOf(viewID);
        if (!root || root->customId != "CUTSCENE") return {};
        const auto& children = childrenOf(*root, "DEFAULT");
        CSPagesRes pages;
        for (int number = 1;; ++number) {
            const auto page = children.find("page_" + std::to_string(number));
            if (page == children.end()) return pages;
            collectPage(page->second, pages[page->first]);
        }
    }

private:
    using Children = std::map<std::string, sBGDNodeInfo>;

    static bool readFile(const std::string& path, rapidjson::Document& document) {
        return engine::Files::get().exists(path) && BGDManagerHelper::parseText(engine::Files::get().readText(path), document);
    }

    const sBGDNodeInfo* rootOf(const std::string& viewID) {
        if (const sBGDViewInfo* held = BGameManager::getInstance()->getBGDManager()->getViewInfo(viewID)) return &held->nodeInfo;
        if (const sBGDViewInfo* read = findById(views_, viewID)) return &read->nodeInfo;
        rapidjson::Document document;
        if (!readFile(ViewsLoader::getViewsPath() + ViewsLoader::getViewFileName(viewID), document)) return nullptr;
        BGDManagerHelper::parseBGDViewInfo(document, views_[viewID]);
        return &views_[viewID].nodeInfo;
    }

    const Children& childrenOf(const sBGDNodeInfo& node, const std::string& skin) {
        const sBGDChildrenInfo& children = BGDManagerHelper::getChildrenInfo(node, skin);
        if (!children.nodes.empty() || children.path.empty()) return children.nodes;
        const auto [read, isNew] = skins_.try_emplace(children.path);
        rapidjson::Document document;
        const auto* json = isNew && readFile(children.path, document) ? BGDManagerHelper::find(document, "children") : nullptr;
        if (json) BGDManagerHelper::parseBGDChildrenInfo(*json, read->second);
        return read->second.nodes;
    }

    static std::string pathOf(const sBGDNodeInfo& node, const char* entry) {
        const BValue& id = node.creation.at(entry).at("res_id");
        return id.checkType(BValue::STRING) ? BGameManager::getInstance()->getResourceManager()->getResPath(id.getString()) : std::string();
    }

    static std::string textParam(const sBGDNodeInfo& node, int type, int id) {
        const auto params = node.params.find(type);
        return params != node.params.end() && params->second.contains(id) ? params->second.at(id).getString() : std::string();
    }

    static void addPack(const std::string& path, TextureFiles& files) {
        for (const std::string& file : ResourcesAnalyzer::getTexturesFilesFromPlist(path)) ResourcesAnalyzer::pushInVecIfUnique(files, file);
    }

    static void addSprite(const sBGDNodeInfo& node, TextureFiles& files) {
        const std::string path = pathOf(node, "Texture");
        if (path.find(".plist") != std::string::npos) addPack(path, files);
        else if (!path.empty()) ResourcesAnalyzer::pushInVecIfUnique(files, path);
    }

    void addSkeleton(const sBGDNodeInfo& node, TextureFiles& files) {
        const std::string atlas = pathOf(node, "Atlas");
        const size_t slash = atlas.rfind('/');
        if (slash == std::string::npos) return;
        const auto [pages, isNew] = atlases_.try_emplace(atlas);
        if (isNew) pages->second = ResourcesAnalyzer::getTexturesFilesFromAtlas(atlas);
        for (const std::string& page : pages->second) ResourcesAnalyzer::pushInVecIfUnique(files, atlas.substr(0, slash + 1) + page);
    }

    void addCharacter(const sBGDNodeInfo& node, sContainerRes& resources) {
        const std::string character = textParam(node, NT_CHAR_SCENE_AVATAR, 0), state = textParam(node, NT_CHAR_SCENE_AVATAR, 3);
        if (!character.empty() && !state.empty()) addSkeleton(node, resources.charactersStates[character][state]);
    }

    void addEmbeddedView(const sBGDNodeInfo& node, const std::string& skin, sContainerRes& resources) {
        const BValue& id = node.creation.at("view_id");
        // A view may hold itself.
        if (!id.checkType(BValue::STRING) || !openViews_.insert(id.getString()).second) return;
        if (const sBGDNodeInfo* root = rootOf(id.getString())) collect(*root, skin, resources);
        openViews_.erase(id.getString());
    }

    void collect(const sBGDNodeInfo& node, const std::string& skin, sContainerRes& resources) {
        switch (node.intTypeId) {
        case NT_BGD_VIEW: addEmbeddedView(node, skin, resources); break;
        case NT_CLOUD_ANIMATION: addPack(pathOf(node, "Clouds Pack"), resources.spritesTextures); break;
        case NT_SPRITE: case NT_PARALLAX_SPRITE: addSprite(node, resources.packsTextures); break;
        case NT_SPINE: case NT_PARALLAX_SPINE: addSkeleton(node, resources.spineTextures); break;
        case NT_CHAR_SA_ANIM: addCharacter(node, resources); break;
        }
        for (const auto& [name, child] : childrenOf(node, skin)) collect(child, skin, resources);
    }

    void collectPage(const sBGDNodeInfo& node, TextureFiles& files) {
        if (node.intTypeId == NT_SPINE) addSkeleton(node, files);
        if (node.intTypeId == NT_SPRITE) addSprite(node, files);
        for (const auto& [name, child] : childrenOf(node, "DEFAULT")) collectPage(child, files);
    }

    ById<sBGDViewInfo> views_;
    ById<sBGDChildrenInfo> skins_; // by path
    ById<TextureFiles> atlases_;
    std::set<std::string> openViews_;
};

// Those that are loaded, and those whose files are named like one.
std::set<std::string> cutsceneCandidates() {
    std::set<std::string> ids;
    for (const auto& [id, view] : BGameManager::getInstance()->getBGDManager()->getViewInfoMap()) ids.insert(id);
    for (const std::string& path : filesIn("data/views")) {
        const std::string name = path.substr(path.rfind('/') + 1);
        if (!name.starts_with("cs_") || !name.ends_with(".json")) continue;
        ids.insert(dataHelper::upperCase(name.substr(0, name.rfind('.'))));
    }
    return ids;
}

} // namespace

void ResourcesAnalyzer::createScenesResourcesMap() {
    // One that came with the game, perhaps in an archive, needs no stamp. The one in the writable folder would hide it.
    const std::string found = engine::Files::get().fullPath("scenes_resource_map");
    if (!loadScenesResourcesMapFromFile(found == ownMapPath() ? "assets/scenes_resource_map" : found)) createOwnScenesResourcesMap();
}

void ResourcesAnalyzer::createOwnScenesResourcesMap() {
    const engine::Files& files = engine::Files::get();
    const std::string stampPath = ownMapPath() + ".stamp";
    if (files.exists(stampPath) && files.readText(stampPath) == contentStamp() && loadScenesResourcesMapFromFile(ownMapPath())) return;
    createScenesResMapFromBGDInfo();
}

void ResourcesAnalyzer::createScenesResMapFromBGDInfo() {
    map_ = {};
    for (const auto& [sceneID, scene] : DataManager::getInstance().getScenesInfos()) {
        ViewWalker walker; // the modes of a scene mostly share its view
        for (const auto& [modeID, mode] : scene.modes) {
            if (TasksPool::isForceStop()) return;
            if (auto resources = walker.resourcesOf(mode)) map_.scenes[sceneID][modeID] = std::move(*resources);
        }
    }
    for (const std::string& id : cutsceneCandidates()) {
        if (TasksPool::isForceStop()) return;
        getCSPagesRes(id);
    }
    saveScenesResourcesMapToFile();
}

const sSceneModeRes* ResourcesAnalyzer::getSceneModeRes(const std::string& sceneID, const std::string& modeID) {
    const auto* modes = findById(map_.scenes, sceneID);
    if (const sSceneModeRes* known = modes ? findById(*modes, modeID) : nullptr) return known;

    const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(sceneID);
    const sSceneModeInfo* mode = scene ? findById(scene->modes, modeID) : nullptr;
    if (!mode) return nullptr;
    static const sSceneModeRes none;
    auto resources = ViewWalker().resourcesOf(*mode);
    return resources ? &(map_.scenes[sceneID][modeID] = std::move(*resources)) : &none;
}

const CSPagesRes* ResourcesAnalyzer::getCSPagesRes(const std::string& cutsceneID) {
    if (const CSPagesRes* known = findById(map_.cutscenes, cutsceneID)) return known;
    auto pages = ViewWalker().pagesOf(cutsceneID);
    return pages ? &(map_.cutscenes[cutsceneID] = std::move(*pages)) : nullptr;
}

TextureFiles ResourcesAnalyzer::getTexturesFilesFromAtlas(const std::string& atlasPath) {
    TextureFiles pages;
    if (!engine::Files::get().exists(atlasPath)) return pages;
    const std::string text = engine::Files::get().readText(atlasPath);
    bool afterEmptyLine = false;
    for (size_t start = 0, end; (end = text.find('\n', start)) != std::string::npos; start = end + 1) {
        if (afterEmptyLine && end > start) pages.push_back(text.substr(start, end - start));
        afterEmptyLine = end == start;
    }
    return pages;
}

TextureFiles ResourcesAnalyzer::getTexturesFilesFromPlist(const std::string& packPath) {
    const size_t dot = packPath.rfind('.');
    return dot == std::string::npos ? TextureFiles() : TextureFiles{packPath.substr(0, dot) + ".webp"};
}

void ResourcesAnalyzer::pushInVecIfUnique(TextureFiles& files, const std::string& file) {
    if (std::ranges::find(files, file) == files.end()) files.push_back(file);
}
