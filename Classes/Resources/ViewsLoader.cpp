#include "Classes/Resources/ViewsLoader.h"

#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Data/JsonFields.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/core/Text.h"

#include <algorithm>

namespace {

BGDManager& viewManager() { return *BGameManager::getInstance()->getBGDManager(); }

void readView(const std::string& viewID, bool withSkins) {
    viewManager().loadSingleViewInfo(ViewsLoader::getViewsPath(), ViewsLoader::getViewFileName(viewID), withSkins);
}

void readViewWithSkin(const std::string& viewID, const std::string& skinID) {
    readView(viewID, false);
    viewManager().loadSingleViewSkin(viewID, skinID);
}

ViewsLoader::eViewLoadPolicy policyNamed(std::string_view name) {
    constexpr std::string_view names[] = {"", "BY_SCREEN_RATIO", "ADAPTIVE", "SEASON", "COLLECTIBLES", "MEMORIES", "MEMORIES_HO"};
    const auto* found = std::ranges::find(names, name);
    return found == std::end(names) ? ViewsLoader::VLP_WHOLE : static_cast<ViewsLoader::eViewLoadPolicy>(found - names);
}

} // namespace

ViewsLoader& ViewsLoader::getInstance() {
    static ViewsLoader instance;
    return instance;
}

std::string ViewsLoader::getViewFileName(const std::string& viewID) { return engine::lowerCase(viewID) + ".json"; }

void ViewsLoader::parseViewsLoaderConfig(const std::string& path) {
    static const JsonFields<sViewInfo> viewFields = {
        {"view_id", &sViewInfo::viewID},
        {"load_policy", [](const rapidjson::Value& json, sViewInfo& view) { view.policy = policyNamed(BJsonHelper::getText(json)); }}};
    static const JsonFields<ViewsLoader> fields = {
        {"basic_views", jsonList(&ViewsLoader::basicViews_, viewFields)},
        {"views_for_chapter", &ViewsLoader::chapterViews_}};
    readJson(readJsonFile(path), *this, fields);

    std::erase(chapterViews_, "");
    for (const sViewInfo& view : basicViews_) {
        if (view.policy == VLP_MEMORIES) memoriesViews_.push_back(view.viewID);
        if (view.policy == VLP_MEMORIES_HO) memoriesHOViews_.push_back(view.viewID);
    }
}

// --- Making views

engine::RefPtr<engine::Node> ViewsLoader::createView(const std::string& viewID, const std::string& skinID) {
    loadCustomView(viewID);
    return viewManager().createView(viewID, skinID, nullptr);
}

engine::RefPtr<engine::Node> ViewsLoader::createGUIView(const std::string& viewID) { return createView(viewID, getUIViewSkin(viewID)); }

std::string ViewsLoader::getUIViewSkin(const std::string& viewID) const {
    return getBasicViewLoadPolicy(viewID) == VLP_ADAPTIVE ? GuiManager::getUISkinAdaptive() : GuiManager::getUISkinByRatio();
}

ViewsLoader::eViewLoadPolicy ViewsLoader::getBasicViewLoadPolicy(const std::string& viewID) const {
    const auto view = std::ranges::find(basicViews_, viewID, &sViewInfo::viewID);
    return view == basicViews_.end() ? VLP_WHOLE : view->policy.value_or(VLP_WHOLE);
}

void ViewsLoader::loadCustomView(const std::string& viewID) {
    if (!viewManager().isViewInfoExists(viewID)) readView(viewID, true);
}

void ViewsLoader::loadCustomViewSkin(const std::string& viewID, const std::string& skinID) {
    const sBGDViewInfo* view = viewManager().getViewInfo(viewID);
    if (view && view->nodeInfo.skins.contains(skinID) && !view->nodeInfo.skins.at(skinID).nodes.empty()) return;
    readViewWithSkin(viewID, skinID);
}

// --- Basic views

void ViewsLoader::preloadBasicViews() {
    for (sViewInfo& view : basicViews_) loadBasicViewInternal(view, false);
}

void ViewsLoader::loadBasicViewInternal(sViewInfo& view, bool force) {
    if (view.loaded || !view.policy) return;
    switch (*view.policy) {
    case VLP_WHOLE: loadCustomView(view.viewID); break;
    case VLP_BY_SCREEN_RATIO: readViewWithSkin(view.viewID, GuiManager::getUISkinByRatio()); break;
    case VLP_ADAPTIVE:
        if (!CollectiblesManager::getInstance().getCollectionLocByCUID(view.viewID).empty()) return;
        readViewWithSkin(view.viewID, GuiManager::getUISkinAdaptive());
        break;
    case VLP_SEASON: return;
    case VLP_COLLECTIBLES:
    case VLP_MEMORIES:
    case VLP_MEMORIES_HO:
        if (!force) return;
        loadCustomView(view.viewID);
        break;
    }
    view.loaded = true;
}

void ViewsLoader::unloadView(sViewInfo& view) {
    viewManager().deleteViewInfo(view.viewID);
    view.loaded = false;
}

ViewsLoader::sViewInfo* ViewsLoader::findBasicView(const std::string& viewID, bool loaded) {
    const auto view = std::ranges::find_if(basicViews_, [&](const sViewInfo& v) { return v.viewID == viewID && v.loaded == loaded; });
    return view == basicViews_.end() ? nullptr : &*view;
}

void ViewsLoader::loadRequiredView(const std::string& viewID) {
    sViewInfo* view = findBasicView(viewID, false);
    if (!view) return;
    loadCustomView(viewID);
    view->loaded = true;
}

void ViewsLoader::preloadViewExternal(const std::string& viewID) {
    if (sViewInfo* view = findBasicView(viewID, false)) loadBasicViewInternal(*view, true);
}

void ViewsLoader::unloadViewExternal(const std::string& viewID) {
    if (sViewInfo* view = findBasicView(viewID, true)) unloadView(*view);
}

void ViewsLoader::unloadAllCollectionCU() {
    for (sViewInfo& view : basicViews_)
        if (view.loaded && view.policy == VLP_COLLECTIBLES) unloadView(view);
}

// --- Scenes

void ViewsLoader::preloadScenesViews() {
    const PlayerProfile& profile = PlayerProfile::getInstance();
    const sStoryJumpInfo* chapter = DataManager::getInstance().getStoryJumpInfo(profile.getCurrentChapterID());
    if (!chapter) return;
    for (const auto& [sceneID, states] : chapter->scenesStates)
        if (profile.isSceneUnlock(sceneID)) loadSceneView(sceneID);
}

void ViewsLoader::loadSceneView(const std::string& sceneID, const std::string& askedViewID, const std::string& askedSkinID) {
    const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(sceneID);
    const sSceneModeInfo* mode = scene ? findById(scene->modes, PlayerProfile::getInstance().getSceneMode(sceneID)) : nullptr;
    const std::string& viewID = askedViewID.empty() && mode ? mode->viewID : askedViewID;
    const std::string& skinID = askedSkinID.empty() && mode ? mode->skinID : askedSkinID;
    if (viewID.empty()) return;

    // Asked of the view itself, which several scenes may share.
    if (!viewManager().isViewInfoExists(viewID)) readView(viewID, false);
    const sBGDViewInfo* view = viewManager().getViewInfo(viewID);
    if (!view) return;
    const auto skin = view->nodeInfo.skins.find(skinID);
    if (skin == view->nodeInfo.skins.end() || !skin->second.nodes.empty()) return;
    if (viewID != "HO_MEMORIES") viewManager().clearViewSkins(viewID); // its zones come up again and again
    viewManager().loadSingleViewSkin(viewID, skinID);
}

// --- Cutscenes and chapters

void ViewsLoader::loadCutsceneView(const std::string& cutsceneID) {
    loadCustomView(cutsceneID);
    loadedCutscenes_.insert(cutsceneID);
}

void ViewsLoader::unloadCutsceneView(const std::string& cutsceneID) {
    if (loadedCutscenes_.erase(cutsceneID)) viewManager().deleteViewInfo(cutsceneID);
}

void ViewsLoader::reloadCutscenesViews() {
    for (const std::string& cutsceneID : std::set(loadedCutscenes_))
        if (StoryLine::getInstance().isPointReached(cutsceneID + "@END")) unloadCutsceneView(cutsceneID);
}

void ViewsLoader::reloadViewsForChapter() { reloadViewsForChapter(PlayerProfile::getInstance().getCurrentChapterID()); }

void ViewsLoader::reloadViewsForChapter(const std::string& chapterID) {
    for (const std::string& viewID : chapterViews_) {
        if (!viewManager().isViewInfoExists(viewID)) readView(viewID, false);
        viewManager().loadSingleViewSkin(viewID, chapterID);
    }
}
