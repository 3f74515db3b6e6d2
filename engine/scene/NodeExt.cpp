/*
 * Keeps a node's modules by id and reports changes and notices to hooks, and notices also to one
 * listener. Setters store the value before the hook runs. A module leaving is deleted if modules
 * are composite, otherwise it is told it has no node.
 */
#include "engine/scene/NodeExt.h"

#include "engine/core/RefCounted.h"
#include "engine/scene/Node.h"

namespace engine {

NodeExt::~NodeExt() { dropNodeModules(); }

void NodeExt::setCustomID(const std::string& id) {
    customID_ = id;
    onNodeExtCustomIDChanged(customID_);
}

void NodeExt::setTypeID(int id) {
    typeID_ = id;
    onNodeExtTypeIDChanged(typeID_);
}

bool NodeExt::addNodeModule(int id, NodeModule* module) {
    // An id that holds null can still be filled.
    auto& place = modules_[id];
    if (place) return false;
    place = module;
    if (module) module->setTargetNode(extendedNode());
    return true;
}

void NodeExt::delNodeModule(int id) {
    const auto found = modules_.find(id);
    if (found == modules_.end()) return;
    NodeModule* module = found->second;
    // Leaves the map before deletion, so a destructor asking for this id finds nothing.
    modules_.erase(found);
    if (!module) return;
    if (modulesComposite_) delete module;
    else module->setTargetNode(nullptr);
}

NodeModule* NodeExt::getNodeModule(int id) const {
    const auto found = modules_.find(id);
    return found == modules_.end() ? nullptr : found->second;
}

void NodeExt::notifyActionTrackCompleted(const std::string& track) {
    // The hook may release the last other reference, and listener_ is read after it.
    const RefPtr<Node> alive = extendedNode();
    onNodeActionTrackCompleted(track);
    if (listener_) listener_->onNodeExtActionTrackCompleted(this, track);
}

void NodeExt::notifyCallStrAction(const std::string& text) {
    const RefPtr<Node> alive = extendedNode();
    onNodeCallStrAction(text);
    if (listener_) listener_->onNodeExtCallStrAction(this, text);
}

void NodeExt::dropNodeModules() {
    while (!modules_.empty()) delNodeModule(modules_.begin()->first);
}

} // namespace engine
