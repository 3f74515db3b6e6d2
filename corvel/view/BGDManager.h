#pragma once

#include "corvel/view/AAdapter.h"
#include "corvel/view/BGDInfo.h"
#include "corvel/view/NAdapter.h"

#include <functional>
#include <memory>
#include <unordered_map>

class BGDFactory;

// Adds an adapter to those that every view manager starts with: one line beside the adapter's class.
struct BGDBuiltInAdapter {
    explicit BGDBuiltInAdapter(NAdapter* (*create)()) { nodes().push_back(create); }
    static std::vector<std::function<NAdapter*()>>& nodes();
    static std::vector<std::function<AAdapter*()>>& actions();
};

// The hub of the view system: all adapters by type, all views by id, and the factory that builds nodes from them.
class BGDManager {
public:
    BGDManager();
    virtual ~BGDManager();
    void init();

    // --- Types. The first adapter of a type stays; its game types are kept by int type id.
    void addAdapter(const std::function<NAdapter*()>& create);
    void addActionAdapter(const std::function<AAdapter*()>& create);
    void updateAdapters();
    // The error-node adapter where there is none.
    NAdapter* getAdapter(eNodeType type, int intTypeId) const;
    NAdapter* getAdapter(const std::string& stringTypeId) const;
    AAdapter* getActionAdapter(eActionType type, int intTypeId) const;
    AAdapter* getActionAdapter(const std::string& stringTypeId) const;

    template <class Adapter> struct Registry {
        std::unordered_map<int, Adapter*> byId;
        std::unordered_map<std::string, Adapter*> byName;
        std::vector<std::unique_ptr<Adapter>> owned;
    };
    const std::unordered_map<int, NAdapter*>& getAdaptersMap() const { return nodes_.byId; }
    const std::unordered_map<int, NAdapter*>& getCustomAdaptersMap() const { return customNodes_.byId; }
    const std::unordered_map<int, AAdapter*>& getActionAdaptersMap() const { return actions_.byId; }
    const std::unordered_map<int, AAdapter*>& getCustomActionAdaptersMap() const { return customActions_.byId; }

    // --- Factory
    void setFactory(BGDFactory* factory, bool takeOwnership);
    BGDFactory* getFactory() const { return factory_; }
    void resetFactory();

    // --- Views
    void loadViewInfoMap(const std::string& folder, bool loadSkins);
    void loadSingleViewInfo(const std::string& folder, const std::string& file, bool loadSkins);
    void loadViewInfoSkins(const std::string& viewId, bool reload);
    void loadSingleViewSkin(const std::string& viewId, const std::string& skin);
    // Those that lie in files of their own, which are remembered.
    void clearViewSkins(const std::string& viewId);
    void clearViewInfoMap() { views_.clear(); }
    bool deleteViewInfo(const std::string& viewId) { return views_.erase(viewId) > 0; }
    sBGDViewInfo* createViewInfo(const std::string& viewId);
    bool isViewInfoExists(const std::string& viewId) const { return views_.contains(viewId); }
    sBGDViewInfo* getViewInfo(const std::string& viewId);
    std::map<std::string, sBGDViewInfo>& getViewInfoMap() { return views_; }
    sBGDNodeInfo* getNodeInfo(const std::string& viewId, const std::string& name, const std::string& skin);
    // A path of names that begins with a view's id.
    sBGDNodeInfo* getNodeInfo(std::vector<std::string> path, const std::string& name, const std::string& skin);
    void saveViewInfo(const std::string& folder, const std::string& viewId);
    void saveViewInfoSplittedSkins(const std::string& folder, const std::string& viewId);
    void saveViewInfoMap(const std::string& folder) {}

    // --- Building and playing. Null where there is no such view or track.
    engine::RefPtr<engine::Node> createView(const std::string& viewId, const std::string& skin, engine::Node* parent);
    // From a description that the factory keeps under this key.
    engine::RefPtr<engine::Node> createNodeFromCache(const std::string& key, engine::Node* parent);
    // Doesn't end an earlier run of the same track, which can't be stopped by name any more.
    engine::Action* playActionTrack(engine::Node* node, const std::string& track);
    // With word of its completion; not started.
    engine::RefPtr<engine::Action> createActionTrack(engine::Node* node, const std::string& track);
    // Whether it ran. Nobody hears of a completion.
    bool stopActionTrack(engine::Node* node, const std::string& track);

private:
    void loadSkin(sBGDChildrenInfo& skin);

    std::map<std::string, sBGDViewInfo> views_;
    Registry<NAdapter> nodes_, customNodes_;
    Registry<AAdapter> actions_, customActions_;
    BGDFactory* factory_ = nullptr;
    bool ownsFactory_ = true;
};
