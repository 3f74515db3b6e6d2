#pragma once

#include "corvel/view/BGDView.h"

#include <string>
#include <vector>

struct sBGDNodeInfo;

// A view that fits itself to the screen's ratio while it is built. It knows three custom ids:
//     ADAPTIVE_SIZE   a node as wide as the adaptive area, or a label that narrows with it
//     ADAPTIVE_VIEW   a view with "create" off, which is built with the skin of the screen's ratio instead
//     ADAPTIVE_UI     a frame that sets its children down at its anchor's place in the adaptive area, and goes
class UIAdaptiveView : public BGDView {
public:
    // The names of a node's ancestors, outermost first.
    using Path = std::vector<std::string>;

    virtual void onNodeConstructed(engine::Node* node);
    // Null: the factory makes the node.
    virtual engine::RefPtr<engine::Node> onCreateNodeHook(const Path& parents, sBGDNodeInfo& info, const std::string& skin) { return nullptr; }
    // Whether to hear of the skipped node's children too.
    virtual bool onNodeSkipped(const Path& parents, sBGDNodeInfo& info, const std::string& skin);
    void onNodeSetup() override { adaptChildren(this); }
    virtual engine::Size getAdaptiveSize() const;

    // For whoever passes the factory's hooks on.
    virtual void bgdFactoryNodeConstructed(engine::Node* node) { onNodeConstructed(node); }
    engine::RefPtr<engine::Node> bgdFactoryCreateNodeHook(const Path& parents, sBGDNodeInfo& info, const std::string& skin) {
        return onCreateNodeHook(parents, info, skin);
    }
    bool bgdFactoryNodeSkipped(const Path& parents, sBGDNodeInfo& info, const std::string& skin) { return onNodeSkipped(parents, info, skin); }

    engine::Node* getParentFromParentsVec(const Path& names);
    void adaptChildren(engine::Node* node);
};
