#pragma once

#include "corvel/view/BGDInfo.h"
#include "engine/scene/Node.h"

namespace engine {
class ProgramState;
}

// The shader that a node is drawn with. Changes to its description show once it is applied.
class NModuleShader : public engine::NodeModule {
public:
    NModuleShader() { info_.enabled = true; }

    sShaderProgramInfo* getShaderProgramInfoEditable() { return &info_; }
    // The node keeps its present shader where there is no such program.
    void applyShader();
    static void applyUniMap(engine::ProgramState* state, const std::map<std::string, sShaderUniInfo>& uniforms);

private:
    sShaderProgramInfo info_;
};
