#pragma once

#include "engine/scene/Node.h"

#include <optional>
#include <string>

// Finding, measuring and copying nodes. Every operation accepts null.
class NodeHelper {
public:
    // Down a path of names, "cu_box|lid|lock"; null where one of them is missing.
    static engine::Node* getChild(std::string_view path, engine::Node* node);
    // Null too where it is of another class.
    template <class T> static T* getChild(std::string_view path, engine::Node* node) { return dynamic_cast<T*>(getChild(path, node)); }

    // Nodes are named in small letters; the ids and graphs that go with them in capitals.
    static std::string idFromName(std::string name);

    // An edge in the parent's space. Only the nine usual anchors count; a node held elsewhere gives its position.
    static float getNodeSidePosX(const engine::Node* node, bool left);
    static float getNodeSidePosY(const engine::Node* node, bool bottom);

    // The first point of one of the node's graphs, in the node's own space.
    static std::optional<engine::Vec2> getGraphPoint(engine::Node* node, const std::string& graph);

    // Sprites and labels keep their looks; anything else becomes an empty node in its place.
    static engine::RefPtr<engine::Node> copyNode(const engine::Node* node, const std::string& nameSuffix, bool withChildren);
    static void copyNodeDefaultParams(const engine::Node* source, engine::Node* target, const std::string& nameSuffix);
};
