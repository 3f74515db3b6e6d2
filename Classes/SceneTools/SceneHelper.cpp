#include "Classes/SceneTools/SceneHelper.h"

#include "Classes/Data/ContentFiles.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/scenes/BSceneManager.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/BShaderManager.h"
#include "corvel/view/NModuleActionTracks.h"
#include "engine/render/DrawNode.h"
#include "engine/render/Program.h"

#include <cfloat>
#include <cmath>

using engine::Node;
using engine::RefPtr;
using engine::Size;
using engine::Vec2;

namespace {

Vec2 scaledSizeOf(const Node& node) { return {node.getContentSize().width * node.getScaleX(), node.getContentSize().height * node.getScaleY()}; }

void outline(Node& node, const engine::Color4F& color) {
    const auto pen = engine::DrawNode::create();
    pen->drawRect({}, node.getContentSize().toVec(), color);
    node.addChild(pen);
}

RefPtr<Node> lineUp(const std::vector<Node*>& nodes, float spacing, bool debug, bool row) {
    const auto line = Node::create();
    if (nodes.empty()) return line;
    float Vec2::*const along = row ? &Vec2::x : &Vec2::y;
    float Vec2::*const across = row ? &Vec2::y : &Vec2::x;

    Vec2 size;
    size.*along = static_cast<float>(nodes.size() - 1) * spacing;
    for (const Node* node : nodes) {
        if (!node) continue;
        size.*along += scaledSizeOf(*node).*along;
        size.*across = std::max(size.*across, scaledSizeOf(*node).*across);
    }
    line->setContentSize(Size(size));

    const Vec2 anchor = row ? Vec2(0, 0.5f) : Vec2(0.5f, 1);
    Vec2 place(size.x * anchor.x, size.y * anchor.y);
    for (Node* node : nodes) {
        if (!node) continue;
        node->setAnchorPoint(anchor);
        node->setPosition(place);
        BCommonHelper::changeParentNode(node, line.get());
        place.*along += (scaledSizeOf(*node).*along + spacing) * (row ? 1.0f : -1.0f);
        if (debug) outline(*node, {0, 1, 0});
    }
    if (debug) outline(*line, {1, 0, 0});
    return line;
}

} // namespace

// --- Building

RefPtr<Node> SceneHelper::createNodeWithInfo(const sBGDNodeInfo& description, Node* parent) {
    BGDFactory* factory = BGameManager::getInstance()->getBGDManager()->getFactory();
    if (!factory) return nullptr;
    // The factory only notes in it the ids of types that it has learnt since the view was read.
    auto& info = const_cast<sBGDNodeInfo&>(description);
    const RefPtr<Node> node = factory->buildWithAll([&] { return factory->createNodeInstanceFromInfo(info, parent); });
    factory->setupNodeInstanceFromInfo(node.get(), info, {});
    return node;
}

void SceneHelper::setupNodeActionsFromInfoRecursively(Node* node, const sBGDNodeInfo& info) {
    if (!node) return;
    BGDHelper::getModuleActionTracks(node, true)->setActionsTracksMap(info.tracks);
    for (const auto& [name, child] : info.children.nodes) setupNodeActionsFromInfoRecursively(node->getChildByName(name), child);
}

// --- Trees

void SceneHelper::changeParentNodeWithPositionRecalc(Node* node, Node* parent) {
    if (!node || !parent || !node->getParent()) return;
    const Vec2 world = node->getParent()->convertToWorldSpace(node->getPosition());
    BCommonHelper::changeParentNode(node, parent);
    node->setPosition(parent->convertToNodeSpace(world));
}

void SceneHelper::recursiveApplyFuncForNodes(Node* node, const std::function<void(Node*)>& function, int maxDepth, int depth) {
    if (!node || !function) return;
    for (const RefPtr<Node>& child : Node::Children(node->getChildren())) {
        function(child.get());
        if (depth + 1 < maxDepth) recursiveApplyFuncForNodes(child.get(), function, maxDepth, depth + 1);
    }
}

RefPtr<Node> SceneHelper::alignNodesHorizontally(const std::vector<Node*>& nodes, float spacing, bool debug) { return lineUp(nodes, spacing, debug, true); }
RefPtr<Node> SceneHelper::alignNodesVertically(const std::vector<Node*>& nodes, float spacing, bool debug) { return lineUp(nodes, spacing, debug, false); }

// --- Looks and measures

engine::Program* SceneHelper::getShader(const std::string& resourceID) {
    return BGameManager::getInstance()->getShaderManager()->getProgram("PTC_nMVP", resourceID, {});
}

RefPtr<engine::ProgramState> SceneHelper::createShaderState(const std::string& resourceID, std::string_view uniform, float value) {
    engine::Program* program = getShader(resourceID);
    if (!program) return nullptr;
    const auto state = engine::ProgramState::create(program);
    state->setUniform(uniform, value);
    return state;
}

void SceneHelper::applyMaskShader(Node& node, const std::string& resourceID, float maskStep) {
    const auto state = createShaderState(resourceID, "maskStep", maskStep);
    if (!state) return;
    if (const Size& size = node.getContentSize(); size.width > 0) state->setUniform("heightByWidth", size.height / size.width);
    node.setProgramState(state);
}

const Size& SceneHelper::getScreenSize() { return BGameManager::getInstance()->getConfiguration()->getGLViewDesignSize(); }

BScene* SceneHelper::getCurrentScene() { return BGameManager::getInstance()->getSceneManager()->getCurrentScene(); }

engine::Rect SceneHelper::getVisibleRectIn(const Node& node) {
    const BScene* scene = getCurrentScene();
    return scene ? engine::Rect(node.convertToNodeSpace(scene->getPosition()), scene->getContentSize()) : engine::Rect();
}

float SceneHelper::getContentScaleFactor() { return getScreenSize().height / BGameManager::getInstance()->getConfiguration()->getGameDesignSize().height; }

float SceneHelper::getDegreeBetweenVecs(const Vec2& origin, const Vec2& a, const Vec2& b) {
    const Vec2 u = a - origin, v = b - origin;
    const float lengths = u.length() * v.length();
    if (lengths <= FLT_EPSILON) return 0;
    const float angle = engine::degrees(std::acos(std::clamp(u.dot(v) / lengths, -1.0f, 1.0f)));
    return u.cross(v) > FLT_EPSILON ? -angle : angle;
}

// --- Folders

void SceneHelper::getFilesFromFolder(const std::string& folder, const std::string& base, std::vector<std::string>& files) {
    std::ranges::move(filesIn(folder, base), std::back_inserter(files));
}

void SceneHelper::getFilesFromFolderRecursive(const std::string& folder, const std::string&, std::vector<std::string>& files) {
    std::ranges::move(filesBelow(folder), std::back_inserter(files));
}
