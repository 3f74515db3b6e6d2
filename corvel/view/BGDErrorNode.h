#pragma once

#include "corvel/view/BGDTypes.h"
#include "engine/scene/Node.h"

namespace engine {
class DrawNode;
class Label;
}

// Stands where a node of a description could not be built: a red box with the node's name.
// It keeps the missing node's type for saving.
class BGDErrorNode : public engine::Node {
public:
    BGDErrorNode();
    bool init() override;
    void setContentSize(const engine::Size& size) override;
    void setName(const std::string& name) override;

    void setOriginalTypeID(int typeId, int intTypeId, const std::string& stringTypeId);
    eNodeType getOriginalTypeID() const { return typeId_; }
    // Starts like the missing node would have.
    void applyOriginalTypeDefaults();

protected:
    ~BGDErrorNode() override;

private:
    void updateErrorDraw();

    // Children, until somebody who takes this for the missing node removes them.
    engine::RefPtr<engine::DrawNode> frame_;
    engine::RefPtr<engine::Label> message_;
    eNodeType typeId_ = NT_UNDEFINED;
    int intTypeId_ = 0;
    std::string stringTypeId_;
};
