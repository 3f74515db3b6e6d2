#include "corvel/effects/BMagicEmitter.h"

#include "corvel/effects/BMagicManager.h"
#include "engine/particles/ParticleKit.h"

using namespace engine;

BMagicEmitter::BMagicEmitter(BMagicManager& manager, int handle, std::string ptcPath)
    : manager_(manager), handle_(handle), ptcPath_(std::move(ptcPath)) {}

BMagicEmitter::~BMagicEmitter() { Magic_UnloadEmitter(handle_); }

std::string BMagicEmitter::getEmitterName() const { return Magic_GetEmitterName(handle_); }
void BMagicEmitter::setPosition(const Vec2& position) { Magic_SetEmitterPosition(handle_, position); }
void BMagicEmitter::setScale(float scale) { Magic_SetScale(handle_, scale); }
void BMagicEmitter::setIsLooped(bool looped) { Magic_SetLoopMode(handle_, looped); }
bool BMagicEmitter::isLooped() const { return Magic_GetLoopMode(handle_) == 1; }

void BMagicEmitter::setEmitterPositioningMode(bool follow) {
    Magic_SetEmitterPositionMode(handle_, follow);
    Magic_SetEmitterDirectionMode(handle_, follow);
}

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
    const double step = Magic_IsInterpolationMode(handle_) ? milliseconds : Magic_GetUpdateTime(handle_);
    if (!Magic_Update(handle_, step)) setState(MES_STOPPED);
}

bool BMagicEmitter::isShown() const { return state_ != MES_STOPPED && Magic_InInterval(handle_); }
