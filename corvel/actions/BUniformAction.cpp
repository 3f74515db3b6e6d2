/*
 * Reads a uniform's type and value when the action starts, then writes a blend of start and given
 * value in each update. Numbers and pairs go through between(), which the two subclasses define as
 * a way to an end or by a delta. Textures can't be blended, so they are swapped when the progress
 * reaches 1.
 */
#include "corvel/actions/BUniformAction.h"

#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/render/Gl.h"
#include "engine/render/Program.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Node.h"
#include "engine/scene/Stage.h"

#include <cmath>

using engine::RefPtr;
using engine::Vec2;

RefPtr<BUniformToAction> BUniformToAction::create(double seconds, const std::string& uniform, const BValue& end) {
    auto action = RefPtr<BUniformToAction>::adopt(new BUniformToAction);
    return action->initWithDuration(seconds, uniform, end) ? action : nullptr;
}

RefPtr<BUniformByAction> BUniformByAction::create(double seconds, const std::string& uniform, const BValue& delta) {
    auto action = RefPtr<BUniformByAction>::adopt(new BUniformByAction);
    return action->initWithDuration(seconds, uniform, delta) ? action : nullptr;
}

bool BUniformAction::initWithDuration(double seconds, const std::string& uniform, const BValue& value) {
    setDuration(seconds);
    uniform_ = uniform;
    // Gives start_ a value of the same kind until the real one is read at the start.
    value_ = start_ = value;
    return true;
}

void BUniformAction::startWithTarget(engine::Node* target) {
    IntervalAction::startWithTarget(target);
    const engine::ProgramState* state = target ? target->getProgramState() : nullptr;
    const engine::UniformValue* found = state ? state->getUniform(uniform_) : nullptr;
    // Without the uniform, type_ keeps what it had. On a first start that is -1, and update()
    // writes nothing.
    if (!found) return;
    type_ = static_cast<int>(state->getUniformType(uniform_));
    // For a texture the start is its resource id, not a number.
    if (type_ == GL_SAMPLER_2D) start_ = found->textureResourceID;
    else if (const int* whole = std::get_if<int>(&found->value)) start_ = *whole;
    else if (const float* number = std::get_if<float>(&found->value)) start_ = *number;
    else if (const Vec2* pair = std::get_if<Vec2>(&found->value)) start_ = *pair;
    // A uniform that nobody has set stands at nothing.
    else start_ = type_ == GL_FLOAT_VEC2 ? BValue(Vec2()) : BValue(0.0f);
}

void BUniformAction::update(double progress) {
    engine::ProgramState* state = getTarget() ? getTarget()->getProgramState() : nullptr;
    if (state && !uniform_.empty() && type_ != -1 && start_.isSimpleType() && value_.isSimpleType()) {
        const auto p = static_cast<float>(progress);
        // A lambda, so that the values are read as floats just for the two number types, and not
        // for pairs or textures.
        const auto number = [&] { return between(start_.getFloat(), value_.getFloat(), p); };
        // The cast cuts towards zero: halfway from 0 to 5 is 2.5 and is set as 2.
        if (type_ == GL_INT) state->setUniform(uniform_, static_cast<int>(number()));
        if (type_ == GL_FLOAT) state->setUniform(uniform_, number());
        if (type_ == GL_FLOAT_VEC2) {
            const Vec2 start = start_.getVec2(), value = value_.getVec2();
            state->setUniform(uniform_, Vec2(between(start.x, value.x, p), between(start.y, value.y, p)));
        }
        // A tolerance in place of equality, as progress is a computed fraction and may miss 1 by a
        // little.
        if (type_ == GL_SAMPLER_2D && std::abs(progress - 1) < 0.001) setTexture(*getTarget(), value_.getString());
    }
    if (getTarget()) IntervalAction::update(progress);
}

void BUniformAction::setTexture(engine::Node& target, const std::string& resource) {
    BResourceManager* resources = BGameManager::getInstance()->getResourceManager();
    if (resource.empty() || !resources) return;
    // The file is loaded from the resolved path, but the uniform is given the resource name as it
    // came. If loading yields nothing, the old texture stays.
    if (engine::Texture* texture = engine::Stage::get().textures().addImage(resources->getResPath(resource)))
        target.getProgramState()->setUniform(uniform_, RefPtr<engine::Texture>(texture), resource);
}
