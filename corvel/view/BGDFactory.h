#pragma once

#include "corvel/view/BGDInfo.h"
#include "engine/actions/Action.h"
#include "engine/scene/Node.h"

#include <string>
#include <utility>
#include <vector>

class BGDView;

// Builds nodes and action tracks from their descriptions. The game puts a subclass in its place and makes
// scenes, windows and layers of its own through the hooks.
class BGDFactory {
public:
    using NodePtr = engine::RefPtr<engine::Node>;
    using ActionPtr = engine::RefPtr<engine::Action>;
    // The names of the ancestors of the node being built, outermost first.
    using Path = std::vector<std::string>;

    virtual NodePtr bgdFactoryCreateViewHook(sBGDViewInfo& info, const std::string& skin) { return nullptr; }
    virtual NodePtr bgdFactoryCreateNodeHook(const Path& path, sBGDNodeInfo& info, const std::string& skin) { return nullptr; }
    // Whether to hear of the skipped node's children too.
    virtual bool bgdFactoryNodeSkipped(const Path& path, sBGDNodeInfo& info, const std::string& skin) { return true; }
    // True when the parameters have been dealt with.
    virtual bool bgdFactorySetupNodeConstructInfo(engine::Node* node, sBGDNodeConstructInfo& info) { return false; }
    virtual void bgdFactoryNodeConstructed(engine::Node* node) {}
    virtual ActionPtr bgdFactoryCreateActionHook(const std::string& track, engine::Node* node, const sBGDActionInfo& info) { return nullptr; }
    virtual void bgdFactoryActionConstructed(const std::string& track, engine::Node* node, engine::Action* action) {}
    virtual void bgdFactoryActionTrackConstructed(const std::string& track, engine::Node* node, engine::Action* root, const BGDTrack* actions) {}
    virtual ~BGDFactory() = default;

    // Whether nodes whose "create" parameter is false are left out.
    void setIsUseAutoCreateFlag(bool use) { useAutoCreate_ = use; }
    bool isUseAutoCreateFlag() const { return useAutoCreate_; }
    // What is built in the call has these too.
    template <class Build> auto buildWithAll(Build build) {
        const struct Restored {
            bool &flag, value;
            ~Restored() { flag = value; }
        } restored{useAutoCreate_, std::exchange(useAutoCreate_, false)};
        return build();
    }

    NodePtr createView(sBGDViewInfo& info, const std::string& skin, engine::Node* parent);
    engine::RefPtr<BGDView> createViewDef(sBGDViewInfo& info, const std::string& skin, engine::Node* parent);
    NodePtr createNode(Path path, sBGDNodeInfo& info, const std::string& skin, engine::Node* parent);
    // Made, but not set up.
    NodePtr createNodeInstanceFromInfo(sBGDNodeInfo& info, engine::Node* parent);
    void setupNodeInstanceFromInfo(engine::Node* node, sBGDNodeInfo& info, const std::string& skin);
    NodePtr createNodeInstance(const Path& path, sBGDNodeInfo& info, const std::string& skin);
    NodePtr createNodeDef(const Path& path, sBGDNodeInfo& info);
    void setupNodeInstance(engine::Node* node, Path& path, sBGDNodeInfo& info, const std::string& skin);
    void setupNodeConstructInfo(engine::Node* node, sBGDNodeConstructInfo& info);

    // Descriptions kept for building later; the first under a key stays.
    void addNodeInfoToCache(const std::string& key, const sBGDNodeInfo& info, const std::string& skin) { cache_.try_emplace(key, info, skin); }
    sBGDNodeInfo* getNodeInfoFromCache(const std::string& key);
    void clearNodeInfoCache() { cache_.clear(); }
    NodePtr createNodeFromCache(const std::string& key, engine::Node* parent);

    // With word of its completion; not started.
    ActionPtr createActionTrack(engine::Node* node, const std::string& track);
    ActionPtr createActionTrackFromInfo(const std::string& track, engine::Node* node, const BGDTrack* actions);
    ActionPtr createActionFromInfo(const std::string& track, engine::Node* node, const sBGDActionInfo& info);
    // Stands in for an action that can't be built and lasts as long.
    static engine::RefPtr<engine::IntervalAction> createDummyActionFromInfo(const sBGDActionInfo& info);

private:
    void setupModules(engine::Node& node, sBGDNodeInfo& info);
    NodePtr build(Path& path, sBGDNodeInfo& info, const std::string& skin, engine::Node* parent);
    void skip(Path& path, sBGDNodeInfo& info, const std::string& skin);
    void buildChildren(engine::Node* node, Path& path, sBGDNodeInfo& info, const std::string& skin);

    bool useAutoCreate_ = true;
    std::map<std::string, std::pair<sBGDNodeInfo, std::string>> cache_;
    // What is being built right now: neither views nor tracks may hold themselves.
    std::vector<std::pair<std::string, std::string>> openViews_; // with their skins
    std::vector<std::pair<const engine::Node*, std::string>> openTracks_;
};
