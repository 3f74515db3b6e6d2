#pragma once

#include "engine/core/RefCounted.h"

#include <string_view>

struct sBGDNodeInfo;
struct sBGDViewInfo;
namespace engine {
class Node;
}

// Puts a class of the game where a view names it. One line in the class's source file:
//
//     const SessionNode<DialogNode> dialogNode{"DIALOG_NODE"};                           // a node, by its custom id
//     const SessionView<SessionFreezer> freezer{ViewKey::ViewID, "FREEZE_CURTAIN"};      // the root of a view
//     const SessionNodeCreator spotlight{"SPOTLIGHT", [](const sBGDNodeInfo& info) -> engine::RefPtr<engine::Node> { ... }};
//
// The node is made with engine::make; the factory then gives it its parameters and children, and calls onNodeSetup.
struct SessionNodeCreator {
    using Create = engine::RefPtr<engine::Node> (*)(const sBGDNodeInfo& info);

    SessionNodeCreator(std::string_view customID, Create create);

    // Null where no class is registered for it, or that class refuses.
    static engine::RefPtr<engine::Node> create(const sBGDNodeInfo& info);
};

template <class T> struct SessionNode : SessionNodeCreator {
    explicit SessionNode(std::string_view customID)
        : SessionNodeCreator(customID, [](const sBGDNodeInfo&) -> engine::RefPtr<engine::Node> { return engine::make<T>(); }) {}
};

// What a view is recognised by, in the order in which they are tried.
enum class ViewKey { ViewID, RootName, RootCustomID };

struct SessionViewCreator {
    using Create = engine::RefPtr<engine::Node> (*)();

    SessionViewCreator(ViewKey key, std::string_view value, Create create);

    static engine::RefPtr<engine::Node> create(const sBGDViewInfo& info);
};

template <class T> struct SessionView : SessionViewCreator {
    SessionView(ViewKey key, std::string_view value)
        : SessionViewCreator(key, value, []() -> engine::RefPtr<engine::Node> { return engine::make<T>(); }) {}
};
