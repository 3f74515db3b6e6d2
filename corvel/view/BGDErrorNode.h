#pragma once

#include "corvel/view/BGDTypes.h"
#include "engine/scene/Node.h"

// Stands where a node of a description could not be built, and keeps its type for saving.
class BGDErrorNode : public engine::Node {
public:
    void setOriginalTypeID(int typeId, int intTypeId, const std::string& stringTypeId);
    eNodeType getOriginalTypeID() const { return typeId_; }
    // Starts like the missing node would have.
    void applyOriginalTypeDefaults();

private:
    eNodeType typeId_ = NT_UNDEFINED;
    int intTypeId_ = 0;
    std::string stringTypeId_;
};
