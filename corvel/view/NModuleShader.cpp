/*
 * Gives the node the program and uniform values described by info_. applyShader fetches the
 * program from the shader manager, fills a program state through applyUniMap and hands that to the
 * node. Textures are named by resource and loaded on the way.
 */
#include "corvel/view/NModuleShader.h"

#include "corvel/game/BGameManager.h"
#include "corvel/view/BShaderManager.h"
#include "engine/core/Log.h"
#include "engine/render/Program.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"

using engine::ProgramState;

namespace {

void applyTexture(ProgramState& state, const std::string& name, const std::string& resource) {
    const BResourceManager* resources = BGameManager::getInstance()->getResourceManager();
    const std::string path = resources ? resources->getResPath(resource) : std::string();
    // Without a path or a loaded texture the uniform isn't set.
    if (path.empty()) return;
    if (engine::Texture* texture = engine::Stage::get().textures().addImage(path)) state.setUniform(name, texture, resource);
}

} // namespace

void NModuleShader::applyShader() {
    BShaderManager* shaders = BGameManager::getInstance()->getShaderManager();
    // The third argument only tells apart programs that share both shaders.
    engine::Program* program = shaders ? shaders->getProgram(info_.vert, info_.frag, info_.post) : nullptr;
    // Without a program the node keeps the state it had.
    if (!getTargetNode() || !program) return;
    const auto state = ProgramState::getOrCreate(program);
    applyUniMap(state.get(), info_.uniforms);
    getTargetNode()->setProgramState(state);
}

void NModuleShader::applyUniMap(ProgramState* state, const std::map<std::string, sShaderUniInfo>& uniforms) {
    if (!state) return;
    for (const auto& [name, uniform] : uniforms) {
        const BValue& value = uniform.value;
        if (value.checkType(BValue::NONE)) engine::logError("[NModuleShader::applyUniMap ERROR]: \"%s\" value is empty.", name.c_str());
        // An empty value is logged and a compound one skipped silently; the remaining uniforms are
        // still applied.
        if (value.checkType(BValue::NONE) || !value.isSimpleType()) continue;
        // The uniform's type picks the getter, whatever type the value holds.
        switch (uniform.type) {
        case INT_UNI: state->setUniform(name, value.getInt()); break;
        case FLOAT_UNI: state->setUniform(name, value.getFloat()); break;
        case VEC2_UNI: state->setUniform(name, value.getVec2()); break;
        case TEX_UNI: applyTexture(*state, name, value.getString()); break;
        default: break; // shown by no shader so far
        }
    }
}
