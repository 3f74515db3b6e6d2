#pragma once

#include <map>
#include <string>
#include <string_view>

namespace engine {

class Node;
class NodeExt;

// Something attached to a node under a number of its own.
class NodeModule {
public:
    virtual ~NodeModule() = default;
    virtual void setTargetNode(Node* node) { target_ = node; }
    virtual Node* getTargetNode() { return target_; }

private:
    Node* target_ = nullptr;
};

class NodeExtListener {
public:
    virtual ~NodeExtListener() = default;
    virtual void onNodeExtActionTrackCompleted(NodeExt* node, const std::string& track) {}
    virtual void onNodeExtCallStrAction(NodeExt* node, const std::string& text) {}
};

// What the view system knows of a node: the description it was built from, its modules and its one observer.
class NodeExt {
public:
    NodeExt() = default;
    NodeExt(const NodeExt&) = delete;
    NodeExt& operator=(const NodeExt&) = delete;
    virtual ~NodeExt();

    virtual const std::string& getSkinID() const { return skinID_; }
    virtual const std::string& getCustomID() const { return customID_; }
    virtual int getTypeID() const { return typeID_; }
    virtual bool isUseResEars() const { return useResEars_; }
    virtual bool isAutoCreate() const { return autoCreate_; }
    virtual void setSkinID(const std::string& id) { skinID_ = id; }
    virtual void setCustomID(const std::string& id);
    virtual void setTypeID(int id);
    virtual void setIsUseResEars(bool use) { useResEars_ = use; }
    virtual void setIsAutoCreate(bool create) { autoCreate_ = create; }

    // Puts the node's standard shader back.
    virtual void resetShaderProgram() {}
    // The factory has given the node its parameters and children.
    virtual void onNodeSetup() {}
    virtual void onNodeActionTrackCompleted(const std::string& track) {}
    virtual void onNodeCallStrAction(const std::string& text) {}
    virtual void onNodeExtCustomIDChanged(const std::string& id) {}
    virtual void onNodeExtTypeIDChanged(int id) {}

    void setNodeExtListener(NodeExtListener* listener) { listener_ = listener; }
    void clearNodeExtListener() { listener_ = nullptr; }

    // Refuses an id that is taken; the caller then keeps the module.
    bool addNodeModule(int id, NodeModule* module);
    void delNodeModule(int id);
    NodeModule* getNodeModule(int id) const;
    // Whether the modules go with the node.
    bool isModulesComposite() const { return modulesComposite_; }
    void setIsModulesComposite(bool composite) { modulesComposite_ = composite; }

    void notifyNodeSetup() { onNodeSetup(); }
    void notifyActionTrackCompleted(const std::string& track);
    void notifyCallStrAction(const std::string& text);

protected:
    // For nodes whose own parts the modules still look at while they go.
    void dropNodeModules();

private:
    virtual Node* extendedNode() { return nullptr; }

    std::string skinID_, customID_;
    std::map<int, NodeModule*> modules_;
    NodeExtListener* listener_ = nullptr;
    int typeID_ = 0;
    bool modulesComposite_ = true, useResEars_ = false, autoCreate_ = true;
};

} // namespace engine
