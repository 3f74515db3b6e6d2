#pragma once

#include "engine/scene/Node.h"

// Fills the few nodes of a long list with the content of the panels that are in view.
class VerticalContentReplacementScrollviewListener {
public:
    virtual void onScrollViewInnerContainerMoved(float innerHeight, float viewHeight, float y) {}
    // Null for an empty node.
    virtual engine::RefPtr<engine::Node> onCreatePanelNodeHook(int index) { return nullptr; }
    // The node may have served another panel before.
    virtual void onPanelNodeSetup(engine::Node* node, int index, float height) {}
    // Null for a panel that has none.
    virtual void onBeforePanelNodeHide(engine::Node* node) {}

protected:
    ~VerticalContentReplacementScrollviewListener() = default;
};
