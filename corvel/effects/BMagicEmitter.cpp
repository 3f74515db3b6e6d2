#include "corvel/effects/BMagicEmitter.h"

#include "corvel/effects/BMagicManager.h"
#include "engine/particles/ParticleKit.h"

#include <vector>

using namespace engine;

namespace {

// Changes an effect with this mode on in all its parts, which get their own back.
template <class Change> void withMode(int effect, bool (*getMode)(int), int (*setMode)(int, bool), const Change& change) {
    std::vector<std::pair<int, bool>> modes;
    for (int i = 0; i < Magic_GetEmitterCount(effect); ++i) {
        const int part = Magic_GetEmitter(effect, i);
        modes.emplace_back(part, getMode(part));
    }
    setMode(effect, true);
    change();
    for (const auto& [part, follows] : modes) setMode(part, follows);
}

} // namespace

BMagicEmitter::BMagicEmitter(BMagicManager& manager, int handle, std::string ptcPath, const Size& boundingSize)
    : manager_(manager), handle_(handle), ptcPath_(std::move(ptcPath)), boundingSize_(boundingSize) {}

BMagicEmitter::~BMagicEmitter() { Magic_UnloadEmitter(handle_); }

std::string BMagicEmitter::getEmitterName() const { return Magic_GetEmitterName(handle_); }

void BMagicEmitter::calculateBoundingSize() {
    MagicBox box;
    Magic_RecalcBBox(handle_);
    if (Magic_GetBBox(handle_, box) == Magic_Done) boundingSize_ = Size(box.farCorner - box.nearCorner);
}

void BMagicEmitter::setPosition(const Vec2& position) { Magic_SetEmitterPosition(handle_, position); }
Vec2 BMagicEmitter::getPosition() const {
    Vec2 position;
    Magic_GetEmitterPosition(handle_, position);
    return position;
}

void BMagicEmitter::setDirection(float angle) { Magic_SetEmitterDirection(handle_, angle); }
float BMagicEmitter::getDirection() const {
    float angle = 0;
    Magic_GetEmitterDirection(handle_, angle);
    return angle;
}

void BMagicEmitter::move(const Vec2& position, bool restart) {
    if (restart) {
        this->restart();
        setPosition(position);
        return;
    }
    withMode(handle_, Magic_GetEmitterPositionMode, Magic_SetEmitterPositionMode, [&] { setPosition(position); });
}

void BMagicEmitter::direct(float angle, bool restart) {
    if (restart) {
        this->restart();
        setDirection(angle);
        return;
    }
    withMode(handle_, Magic_GetEmitterDirectionMode, Magic_SetEmitterDirectionMode, [&] { setDirection(angle); });
}

void BMagicEmitter::setScale(float scale) { Magic_SetScale(handle_, scale); }
float BMagicEmitter::getScale() const { return Magic_GetScale(handle_); }
void BMagicEmitter::setIsLooped(bool looped) { Magic_SetLoopMode(handle_, looped); }
bool BMagicEmitter::isLooped() const { return Magic_GetLoopMode(handle_) == 1; }

void BMagicEmitter::setEmitterPositioningMode(bool follow) { Magic_SetEmitterPositionMode(handle_, follow); }
bool BMagicEmitter::getEmitterPositioningMode() const { return Magic_GetEmitterPositionMode(handle_); }
void BMagicEmitter::setEmitterDirectionMode(bool follow) { Magic_SetEmitterDirectionMode(handle_, follow); }
bool BMagicEmitter::getEmitterDirectionMode() const { return Magic_GetEmitterDirectionMode(handle_); }
double BMagicEmitter::getUpdateTime() const { return Magic_GetUpdateTime(handle_); }

void BMagicEmitter::restart() {
    if (Magic_IsInterval1(handle_)) manager_.loadStartingParticles(handle_);
    else Magic_Restart(handle_);
    restartPending_ = false;
}

void BMagicEmitter::setState(eMagicEmitterState state) {
    if (state == state_) return;
    // An interrupted effect that is stopped keeps its particles, for when it goes on.
    if (state == MES_STOPPED && state_ != MES_INTERRUPTED) Magic_Stop(handle_);
    const bool beginsAnew = state != MES_STOPPED && (state_ == MES_STOPPED || !Magic_InInterval(handle_));
    if (beginsAnew && !restartPending_ && Magic_IsInterval1(handle_)) manager_.loadStartingParticles(handle_);
    Magic_SetInterrupt(handle_, state == MES_INTERRUPTED);
    state_ = state;
}

void BMagicEmitter::update(double milliseconds) {
    if (state_ == MES_STOPPED) return;
    if (restartPending_) restart();
    const double step = Magic_IsInterpolationMode(handle_) ? milliseconds : getUpdateTime();
    if (!Magic_Update(handle_, step)) setState(MES_STOPPED);
}

bool BMagicEmitter::isShown() const { return state_ != MES_STOPPED && Magic_InInterval(handle_); }

int BMagicEmitter::render(float globalZ, Renderer& renderer) {
    return isShown() ? manager_.getDevice().draw(handle_, globalZ, renderer) : 0;
}
