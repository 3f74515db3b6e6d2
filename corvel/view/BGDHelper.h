#pragma once

#include "corvel/view/BGDInfo.h"
#include "corvel/view/BGDTypes.h"
#include "engine/scene/Node.h"

class NModuleActionTracks;
class NModuleGraphs;
class NModuleLabelConfig;
class NModulePolygons;
class NModuleShader;
class NModuleVisualization;

// Types and modules of nodes. Every operation accepts a null node.
class BGDHelper {
public:
    // Ids from 1000 up, the game's own, read as the custom type.
    static bool checkNodeTypeID(const engine::Node* node, eNodeType type) { return getNodeTypeID(node) == type; }
    static eNodeType getNodeTypeID(const engine::Node* node) { return getNodeTypeID(node ? node->getTypeID() : 0); }
    static eNodeType getNodeTypeID(int id) { return static_cast<eNodeType>(std::min<int>(id, NT_CUSTOM)); }
    static eActionType getActionTypeID(int id) { return static_cast<eActionType>(std::min<int>(id, AT_CUSTOM)); }

    static std::string getStrFromShaderUniType(eShaderUniType type);
    static eShaderUniType getShaderUniTypeFromStr(const std::string& name);

    // The module that a node holds, made first where it has none and create is set.
    static NModulePolygons* getModulePolygons(engine::Node* node, bool create);
    static NModuleGraphs* getModuleGraphs(engine::Node* node, bool create);
    static NModuleLabelConfig* getModuleLabelConfig(engine::Node* node, bool create);
    static NModuleVisualization* getModuleVisualization(engine::Node* node, bool create);
    static NModuleActionTracks* getModuleActionTracks(engine::Node* node, bool create);
    static NModuleShader* getModuleShader(engine::Node* node, bool create);

    static void cleanupModulePolygons(engine::Node* node);
    static void cleanupModuleGraphs(engine::Node* node);
    static void cleanupModuleLabelConfig(engine::Node* node);
    static void cleanupModuleVisualization(engine::Node* node);
    static void cleanupNModuleActionTracks(engine::Node* node);
    static void cleanupModuleShader(engine::Node* node);
};
