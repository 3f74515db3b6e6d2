/*
 * Keeps graphs by name and hands out direct pointers to them and their nodes. Such a pointer must
 * not be used once its graph or node has been deleted or the whole map replaced.
 */
#pragma once

#include "corvel/view/BGDInfo.h"
#include "engine/scene/Node.h"

// The named graphs of a node: points that know their neighbours.
class NModuleGraphs : public engine::NodeModule {
public:
    using Graphs = std::map<std::string, sGraphInfo>;

    sGraphInfo* addGraph(const std::string& name);
    bool isGraphExists(const std::string& name) const { return graphs_.contains(name); }
    bool delGraph(const std::string& name) { return graphs_.erase(name) > 0; }
    sGraphInfo* getGraphInfo(const std::string& name);
    // Replaces all graphs with copies; passing the result of getGraphsMap back in changes nothing.
    void setupGraphsMap(const Graphs& graphs) { if (&graphs != &graphs_) graphs_ = graphs; }
    Graphs& getGraphsMap() { return graphs_; }

    sGraphNode* addGraphNode(const std::string& graph);
    bool delGraphNode(const std::string& graph, int id);
    sGraphNode* getGraphNode(const std::string& graph, int id);
    // Both ways.
    bool addGraphNodesLink(const std::string& graph, int a, int b);
    bool delGraphNodesLink(const std::string& graph, int a, int b);

    // Points and fractions aren't kept in step by themselves: call this after a change of
    // fractions or size.
    void calculateAbsolutePosesForGraphs();
    // Call this after moving nodes in points.
    void calculatePercentPosesForGraphs();

private:
    template <class Convert> void eachNode(Convert&& convert);
    Graphs graphs_;
};
