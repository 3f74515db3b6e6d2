#pragma once

#include "corvel/view/BGDInfo.h"
#include "engine/scene/Node.h"

// The shader that a node is drawn with.
class NModuleShader : public engine::NodeModule {
public:
    sShaderProgramInfo* getShaderProgramInfoEditable() { return &info_; }
    void applyShader() {}

private:
    sShaderProgramInfo info_;
};
