#pragma once

#include <string>
#include <vector>

class GameContainer;

namespace engine {
class Node;
}

// Names a node of the open scene that may not be there yet: by the scene or close-up that holds it, and the path down from there.
// Each answer is null while something on the way is missing.
class ContainerNodeAssociator {
public:
    virtual ~ContainerNodeAssociator() = default;

    void setContainerNodeName(const std::string& name) { containerName_ = name; }
    // The last name is the node's own.
    void setAssociatedNodeParents(const std::vector<std::string>& path) { path_ = path; }
    std::string getAssociatedNodeName() const { return path_.empty() ? std::string() : path_.back(); }

    // The innermost of that name.
    GameContainer* getAssociatNodeContainer() const;
    engine::Node* getAssociatedNode() const { return follow(path_.size()); }
    engine::Node* getAssociatedNodeParent() const { return path_.empty() ? nullptr : follow(path_.size() - 1); }

private:
    engine::Node* follow(size_t steps) const;

    std::string containerName_;
    std::vector<std::string> path_;
};
