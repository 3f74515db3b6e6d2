#pragma once

#include "engine/scene/Node.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

// Decides when descriptions of views are read, with which of their skins, and when they go again; and makes views from them.
// Without a lock: while a loading thread is in here, the main thread leaves it and the view manager alone.
class ViewsLoader {
public:
    enum eViewLoadPolicy { VLP_WHOLE, VLP_BY_SCREEN_RATIO, VLP_ADAPTIVE, VLP_SEASON, VLP_COLLECTIBLES, VLP_MEMORIES, VLP_MEMORIES_HO };

    // The game's one; tests make their own.
    static ViewsLoader& getInstance();

    static std::string getViewsPath() { return "assets/data/views/"; }
    static std::string getViewFileName(const std::string& viewID);

    // --- Making views. Null where there is no such view, or its root is of another kind.
    engine::RefPtr<engine::Node> createView(const std::string& viewID, const std::string& skinID);
    template <class Root> engine::RefPtr<Root> createView(const std::string& viewID) { return engine::refCast<Root>(createView(viewID, "")); }
    // In the skin that fits the screen.
    engine::RefPtr<engine::Node> createGUIView(const std::string& viewID);
    std::string getUIViewSkin(const std::string& viewID) const;
    eViewLoadPolicy getBasicViewLoadPolicy(const std::string& viewID) const;

    // --- While the game loads
    void parseViewsLoaderConfig(const std::string& path);
    void preloadBasicViews();
    // Of the scenes that are open in the current chapter.
    void preloadScenesViews();
    // Drops those that have been seen.
    void reloadCutscenesViews();
    void reloadViewsForChapter();
    // For a thread that may not ask the profile.
    void reloadViewsForChapter(const std::string& chapterID);

    // --- Scenes and cutscenes. What isn't named is taken from the scene's current mode.
    void loadSceneView(const std::string& sceneID, const std::string& viewID = {}, const std::string& skinID = {});
    void loadCutsceneView(const std::string& cutsceneID);
    void unloadCutsceneView(const std::string& cutsceneID);

    // --- Listed views that come and go
    // Whole, whatever its policy.
    void loadRequiredView(const std::string& viewID);
    void unloadRequiredView(const std::string& viewID) { unloadViewExternal(viewID); }
    // As its policy has it; views of memories and collectibles too.
    void preloadViewExternal(const std::string& viewID);
    void unloadViewExternal(const std::string& viewID);
    void unloadAllCollectionCU();
    const std::vector<std::string>& getMemoriesViews() const { return memoriesViews_; }
    const std::vector<std::string>& getMemoriesHOViews() const { return memoriesHOViews_; }

    // --- Any view, unless it is there already
    void loadCustomView(const std::string& viewID);
    void loadCustomViewSkin(const std::string& viewID, const std::string& skinID);

private:
    struct sViewInfo {
        std::string viewID;
        std::optional<eViewLoadPolicy> policy;
        bool loaded = false;
    };

    sViewInfo* findBasicView(const std::string& viewID, bool loaded);
    void loadBasicViewInternal(sViewInfo& view, bool force);
    void unloadView(sViewInfo& view);

    std::vector<sViewInfo> basicViews_;
    std::set<std::string> loadedCutscenes_;
    std::vector<std::string> chapterViews_, memoriesViews_, memoriesHOViews_;
};
