/*
 * Edits named graphs whose nodes have numeric ids and list their neighbours' ids. Links are kept
 * at both ends, so adding, removing and deleting a node must touch each side. Positions exist in
 * points and as fractions of the target node's size, and eachNode drives the conversion either
 * way.
 */
#include "corvel/view/NModuleGraphs.h"

#include <algorithm>

namespace {

// Linking twice leaves one entry, which is why unlink may stop at the first match.
void link(sGraphNode& from, int to) {
    if (std::find(from.links.begin(), from.links.end(), to) == from.links.end()) from.links.push_back(to);
}

void unlink(sGraphNode& from, int to) {
    const auto found = std::find(from.links.begin(), from.links.end(), to);
    if (found != from.links.end()) from.links.erase(found);
}

} // namespace

sGraphInfo* NModuleGraphs::addGraph(const std::string& name) {
    // An existing graph stays untouched, and null tells the caller that the name is taken.
    const auto [graph, isNew] = graphs_.try_emplace(name);
    if (!isNew) return nullptr;
    graph->second.name = name;
    return &graph->second;
}

sGraphInfo* NModuleGraphs::getGraphInfo(const std::string& name) {
    const auto found = graphs_.find(name);
    return found == graphs_.end() ? nullptr : &found->second;
}

sGraphNode* NModuleGraphs::addGraphNode(const std::string& name) {
    sGraphInfo* graph = getGraphInfo(name);
    if (!graph) return nullptr;
    // Skips ids already in use, such as those of graphs brought in by setupGraphsMap. With topId 3
    // and nodes 4 and 5 present, the new node gets 6.
    do ++graph->topId;
    while (graph->nodes.contains(graph->topId));
    sGraphNode& node = graph->nodes[graph->topId];
    node.id = graph->topId;
    return &node;
}

bool NModuleGraphs::delGraphNode(const std::string& name, int id) {
    sGraphInfo* graph = getGraphInfo(name);
    if (!graph) return false;
    graph->nodes.erase(id);
    // Neighbours would otherwise keep an id that leads nowhere. The result is true even if the
    // graph had no such node.
    for (auto& [other, node] : graph->nodes) unlink(node, id);
    return true;
}

sGraphNode* NModuleGraphs::getGraphNode(const std::string& name, int id) {
    sGraphInfo* graph = getGraphInfo(name);
    if (!graph) return nullptr;
    const auto found = graph->nodes.find(id);
    return found == graph->nodes.end() ? nullptr : &found->second;
}

bool NModuleGraphs::addGraphNodesLink(const std::string& graph, int a, int b) {
    sGraphNode *first = getGraphNode(graph, a), *second = getGraphNode(graph, b);
    // Both ends are checked before either changes, so a link is never made on one side only.
    if (a == b || !first || !second) return false;
    link(*first, b);
    link(*second, a);
    return true;
}

bool NModuleGraphs::delGraphNodesLink(const std::string& graph, int a, int b) {
    sGraphNode *first = getGraphNode(graph, a), *second = getGraphNode(graph, b);
    if (a == b || !first || !second) return false;
    unlink(*first, b);
    unlink(*second, a);
    return true;
}

template <class Convert> void NModuleGraphs::eachNode(Convert&& convert) {
    if (!getTargetNode()) return;
    const engine::Size size = getTargetNode()->getContentSize();
    constexpr float smallest = 0x1p-23f;
    // Keeps the percent conversion from dividing by zero. Such a size skips the other direction
    // too, so positions stay as they were.
    if (size.width <= smallest || size.height <= smallest) return;
    for (auto& [name, graph] : graphs_)
        for (auto& [id, node] : graph.nodes) convert(node, size);
}

void NModuleGraphs::calculateAbsolutePosesForGraphs() {
    // A fraction of (0.25, 0.5) on a node of 200 by 100 gives the point (50, 50).
    eachNode([](sGraphNode& node, const engine::Size& size) { node.pos = {node.percentPos.x * size.width, node.percentPos.y * size.height}; });
}

void NModuleGraphs::calculatePercentPosesForGraphs() {
    eachNode([](sGraphNode& node, const engine::Size& size) { node.percentPos = {node.pos.x / size.width, node.pos.y / size.height}; });
}
