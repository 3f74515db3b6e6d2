#pragma once

#include "engine/scene/Node.h"

#include <functional>
#include <string>
#include <vector>

class BScene;
struct sBGDNodeInfo;
struct sCollectibleInfo;

namespace engine {
class Program;
}

// What scripts and windows do with nodes again and again. Whatever is missing gives null, or changes nothing.
class SceneHelper {
public:
    using NodePtr = engine::RefPtr<engine::Node>;

    // --- Building
    // Also one that the view leaves out at first. What is left out below it stays so. The parent may be null.
    static NodePtr createNodeWithInfo(const sBGDNodeInfo& info, engine::Node* parent);
    // Gives nodes that stand already the action tracks of a description, children by their names.
    static void setupNodeActionsFromInfoRecursively(engine::Node* node, const sBGDNodeInfo& info);

    // --- Trees
    // The node keeps its place on the screen.
    static void changeParentNodeWithPositionRecalc(engine::Node* node, engine::Node* parent);
    // For what lies below a node, so many levels down; parents come before their children.
    static void recursiveApplyFuncForNodes(engine::Node* node, const std::function<void(engine::Node*)>& function, int maxDepth, int depth = 0);
    // Move the nodes into a new one that is just large enough: from left to right, from the top down.
    static NodePtr alignNodesHorizontally(const std::vector<engine::Node*>& nodes, float spacing, bool debug = false);
    static NodePtr alignNodesVertically(const std::vector<engine::Node*>& nodes, float spacing, bool debug = false);

    // --- Collectibles
    // Its picture or its badge, in the middle of the parent.
    static NodePtr createCollectibleUINode(const sCollectibleInfo& collectible, engine::Node* parent, bool badge);
    // The collection's id and the collectible's, joined by "_".
    static const sCollectibleInfo* getCollectibleInfoFromFullID(const std::string& fullID);

    // --- Looks and measures
    // The program of a fragment shader, for sprites.
    static engine::Program* getShader(const std::string& resourceID);
    // The same with one number set, in a state that nobody else shares.
    static engine::RefPtr<engine::ProgramState> createShaderState(const std::string& resourceID, std::string_view uniform, float value);
    // For the shaders that mix each pixel with its neighbours, a step away, in parts of the node's height.
    static void applyMaskShader(engine::Node& node, const std::string& resourceID, float maskStep);
    // In design points.
    static const engine::Size& getScreenSize();
    static BScene* getCurrentScene();
    // What the screen shows of a node that is neither scaled nor turned, in its own space.
    static engine::Rect getVisibleRectIn(const engine::Node& node);
    // From the size that content is drawn for to that of the screen.
    static float getContentScaleFactor();
    // Clockwise from a to b, as seen from the origin.
    static float getDegreeBetweenVecs(const engine::Vec2& origin, const engine::Vec2& a, const engine::Vec2& b);

    // --- Folders; the paths are appended
    static void getFilesFromFolder(const std::string& folder, const std::string& base, std::vector<std::string>& files);
    static void getFilesFromFolderRecursive(const std::string& folder, const std::string& base, std::vector<std::string>& files);
};
