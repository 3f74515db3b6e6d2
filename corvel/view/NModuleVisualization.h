#pragma once

#include "engine/scene/Node.h"

// Shows a node's size, anchor, polygons and names above it.
class NModuleVisualization : public engine::NodeModule {
public:
    void setupVisNode() {}
    void cleanupVisNode() {}
};
