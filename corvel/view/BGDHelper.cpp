/*
 * Finds, creates and removes the modules that nodes carry, each kind under a fixed id, and
 * translates shader uniform types to and from their names. The getters share one template: with
 * create false they only look, with create true they add a missing module. Visualization alone
 * needs a further step after creation and another before removal.
 */
#include "corvel/view/BGDHelper.h"

#include "corvel/view/NModuleActionTracks.h"
#include "corvel/view/NModuleGraphs.h"
#include "corvel/view/NModuleLabelConfig.h"
#include "corvel/view/NModulePolygons.h"
#include "corvel/view/NModuleShader.h"
#include "corvel/view/NModuleVisualization.h"

using engine::Node;

namespace {

// The game's own modules count on from 10.
enum ModuleId { Polygons = 1, Graphs, LabelConfig, Visualization, ActionTracks, Shader };

// The position of a name is the numeric value of its eShaderUniType, in both directions: "VEC3"
// stands for 3. A new type needs its name at the matching place.
constexpr std::string_view uniformTypes[] = {"INT", "FLOAT", "VEC2", "VEC3", "VEC4", "MAT4", "TEX"};

template <class Module> Module* module(Node* node, ModuleId id, bool create) {
    if (!node) return nullptr;
    // If the id is held by a module of another class, the result is null even with create, and the
    // held one stays.
    if (engine::NodeModule* held = node->getNodeModule(id)) return dynamic_cast<Module*>(held);
    if (!create) return nullptr;
    auto* made = new Module;
    node->addNodeModule(id, made);
    return made;
}

void cleanup(Node* node, ModuleId id) {
    if (node) node->delNodeModule(id);
}

} // namespace

std::string BGDHelper::getStrFromShaderUniType(eShaderUniType type) {
    const auto index = static_cast<size_t>(type);
    // Values outside the table, negative ones included, give an empty string.
    return index < std::size(uniformTypes) ? std::string(uniformTypes[index]) : std::string();
}

eShaderUniType BGDHelper::getShaderUniTypeFromStr(const std::string& name) {
    for (size_t i = 0; i < std::size(uniformTypes); ++i)
        if (uniformTypes[i] == name) return static_cast<eShaderUniType>(i);
    // Unknown names are read as INT_UNI, so a caller can't tell them from "INT".
    return INT_UNI;
}

NModulePolygons* BGDHelper::getModulePolygons(Node* node, bool create) { return module<NModulePolygons>(node, Polygons, create); }
NModuleGraphs* BGDHelper::getModuleGraphs(Node* node, bool create) { return module<NModuleGraphs>(node, Graphs, create); }
NModuleLabelConfig* BGDHelper::getModuleLabelConfig(Node* node, bool create) { return module<NModuleLabelConfig>(node, LabelConfig, create); }
NModuleActionTracks* BGDHelper::getModuleActionTracks(Node* node, bool create) { return module<NModuleActionTracks>(node, ActionTracks, create); }
NModuleShader* BGDHelper::getModuleShader(Node* node, bool create) { return module<NModuleShader>(node, Shader, create); }

NModuleVisualization* BGDHelper::getModuleVisualization(Node* node, bool create) {
    // Looks first without creating, so that setupVisNode runs only for a module made here and not
    // again for one already held.
    auto* held = module<NModuleVisualization>(node, Visualization, false);
    if (held || !create) return held;
    auto* made = module<NModuleVisualization>(node, Visualization, true);
    if (made) made->setupVisNode();
    return made;
}

void BGDHelper::cleanupModulePolygons(Node* node) { cleanup(node, Polygons); }
void BGDHelper::cleanupModuleGraphs(Node* node) { cleanup(node, Graphs); }
void BGDHelper::cleanupModuleLabelConfig(Node* node) { cleanup(node, LabelConfig); }
void BGDHelper::cleanupNModuleActionTracks(Node* node) { cleanup(node, ActionTracks); }
void BGDHelper::cleanupModuleShader(Node* node) { cleanup(node, Shader); }

void BGDHelper::cleanupModuleVisualization(Node* node) {
    // Has to come before the removal, while the module can still be reached.
    if (auto* held = getModuleVisualization(node, false)) held->cleanupVisNode();
    cleanup(node, Visualization);
}
