/*
 * Plays, moves and draws one effect through its handle in the kit. A new emitter has a restart
 * pending, which the first update carries out before it steps; when the kit says that the effect
 * is over, update turns the state to stopped, and render draws nothing from then on. Effects that
 * already show particles when they begin load these from an MP_Copy that the manager owns. Render
 * asks the kit for its arrays, lets it fill the device's memory and then passes on states and
 * batches in the kit's order.
 */
#include "corvel/particles/BMagicEmitter.h"

#include "corvel/particles/BMagicManager.h"
#include "engine/particles/ParticleKit.h"

#include <cstring>
#include <vector>

using namespace engine;

namespace {

// Changes an effect with this mode on in all its parts, which get their own back.
template <class Change> void withMode(int effect, bool (*getMode)(int), int (*setMode)(int, bool), const Change& change) {
    // Noted part by part beforehand, because switching the whole effect overrides them.
    std::vector<std::pair<int, bool>> modes;
    for (int i = 0; i < Magic_GetEmitterCount(effect); ++i) {
        const int part = Magic_GetEmitter(effect, i);
        modes.emplace_back(part, getMode(part));
    }
    setMode(effect, true);
    change();
    for (const auto& [part, follows] : modes) setMode(part, follows);
}

// Vertices begin with their place.
void applyTo(const BMagicDevice::Array& vertices, int count, const Mat4& view) {
    auto* next = static_cast<std::byte*>(vertices.buffer);
    for (int i = 0; i < count; ++i, next += vertices.stride) {
        Vec2 place;
        // Copied out and back, as the buffer is raw bytes that needn't be aligned for a Vec2. The
        // rest of each vertex stays as it is.
        std::memcpy(&place, next, sizeof place);
        place = view.apply(place);
        std::memcpy(next, &place, sizeof place);
    }
}

} // namespace

float GetRotationAngle(MP_POSITION way) {
    way.Normalize();
    // The arc cosine covers only the upper half turn, so ways with a negative y are mirrored: (0,
    // -1) gives pi / 2 and then 2 pi - pi / 2 = 3 pi / 2.
    const float angle = std::acos(way.x);
    return way.y < 0 ? 2 * std::numbers::pi_v<float> - angle : angle;
}

BMagicEmitter::BMagicEmitter(BMagicManager& manager, int handle) : manager_(manager), handle_(handle) { setPosition({-1000, -1000}); }

// The pending restart isn't taken over from the model, so it has its default of true and the
// duplicate begins afresh at its first update. The MP_Copy is shared, with one more reference for
// the new handle.
BMagicEmitter::BMagicEmitter(const BMagicEmitter& model)
    : manager_(model.manager_), handle_(Magic_DuplicateEmitter(model.handle_)), ptcPath_(model.ptcPath_),
      boundingSize_(model.boundingSize_), depth_(model.depth_), copy_(model.copy_), state_(model.state_) {
    if (copy_) copy_->IncReference(handle_);
}

BMagicEmitter::~BMagicEmitter() {
    // The copy itself is the manager's; only a reference is given back here.
    if (copy_) copy_->DecReference();
    Magic_UnloadEmitter(handle_);
}

std::string BMagicEmitter::getEmitterName() const { return Magic_GetEmitterName(handle_); }

void BMagicEmitter::calculateBoundingSize() {
    MagicBox box;
    // The box has to be worked out before it can be asked for. If the kit has none, the old size
    // stays.
    Magic_RecalcBBox(handle_);
    if (Magic_GetBBox(handle_, box) == Magic_Done) boundingSize_ = Size(box.farCorner - box.nearCorner);
}

void BMagicEmitter::setPosition(const MP_POSITION& position) {
    depth_ = position.z;
    Magic_SetEmitterPosition(handle_, {position.x, position.y});
}

MP_POSITION BMagicEmitter::getPosition() const {
    Vec2 position;
    Magic_GetEmitterPosition(handle_, position);
    return {position.x, position.y, depth_};
}

void BMagicEmitter::setDirection(float angle) { Magic_SetEmitterDirection(handle_, angle); }
float BMagicEmitter::getDirection() const {
    float angle = 0;
    Magic_GetEmitterDirection(handle_, angle);
    return angle;
}

void BMagicEmitter::move(const MP_POSITION& position, bool restart) {
    if (restart) {
        // The parameter hides the method of the same name, hence this->.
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
// Goes straight to the kit: it neither looks at the state nor carries out a pending restart, and
// an effect that ends here isn't set to stopped.
void BMagicEmitter::setUpdateTime(double milliseconds) { Magic_Update(handle_, milliseconds); }

void BMagicEmitter::restart() {
    // Cleared first, as update would otherwise restart the effect at every step.
    restartPending_ = false;
    if (!Magic_IsInterval1(handle_)) {
        Magic_Restart(handle_);
        return;
    }
    // An emitter keeps its copy once it has one. Otherwise one made for the same emitter ID is
    // taken, and only if there is none, or copies aren't shared, is a new one worked out.
    if (!copy_) copy_ = manager_.findCopy(Magic_GetEmitterID(handle_));
    if (!copy_) copy_ = manager_.addCopy(handle_);
    copy_->LoadParticles(handle_);
}

void BMagicEmitter::setState(eMagicEmitterState state) {
    if (state == state_) return;
    // An interrupted effect that is stopped keeps its particles, for when it goes on.
    if (state == MES_STOPPED && state_ != MES_INTERRUPTED) Magic_Stop(handle_);
    // True when it leaves the stopped state or when its interval has run out. Between playing and
    // interrupted within the interval the particles just go on.
    const bool beginsAnew = state != MES_STOPPED && (state_ == MES_STOPPED || !Magic_InInterval(handle_));
    // A pending restart loads the particles itself at the next update, so they aren't loaded here
    // as well.
    if (beginsAnew && !restartPending_ && copy_) copy_->LoadParticles(handle_);
    // Playing and stopped both lift the interruption.
    Magic_SetInterrupt(handle_, state == MES_INTERRUPTED);
    state_ = state;
}

void BMagicEmitter::update(double milliseconds) {
    if (state_ == MES_STOPPED) return;
    if (restartPending_) restart();
    // Without interpolation the effect moves by its own step, however much time has passed: with
    // an update time of 40, a call with 16 still steps by 40.
    const double step = Magic_IsInterpolationMode(handle_) ? milliseconds : getUpdateTime();
    if (!Magic_Update(handle_, step)) setState(MES_STOPPED);
}

int BMagicEmitter::render(const Mat4& view) {
    if (state_ == MES_STOPPED || !Magic_InInterval(handle_)) return 0;
    BMagicDevice& device = manager_.getDevice();
    MagicRenderingStart start;
    // Leaves before SaveAttributes, so there is nothing to restore.
    if (Magic_PrepareRenderArrays(handle_, start, 0, device.GetColorMode(), false) != Magic_Done) return 0;

    device.SaveAttributes(start);
    device.BeginDrawEmitter();
    MagicRenderArray vertices, indices;
    Magic_GetRenderArrayData(start.arrays, 0, vertices);
    Magic_GetRenderArrayData(start.arrays, 1, indices);
    device.MapBuffers(vertices, indices, start.format);
    device.SetVertexFormat();
    // The kit has to know the device's memory before Magic_FillRenderArrays writes into it.
    for (const auto& [index, buffer, offset, stride] : device.getArrays())
        Magic_SetRenderArrayData(start.arrays, index, buffer, offset, stride);
    Magic_FillRenderArrays(start.arrays);
    // Has to come after the filling, which writes the places, and before SetBuffers. The default
    // view changes nothing and is spared the loop.
    if (view != Mat4()) applyTo(device.getArrays()[0], vertices.length, view);
    device.SetBuffers();

    for (MagicVertices batch; Magic_GetVertices(start.arrays, batch) == Magic_Done;) {
        // The states that go with a batch are all applied before it is drawn. This also happens
        // for a batch that is then left out because of its material.
        for (MagicRenderState state; Magic_GetNextRenderState(start.arrays, state) == Magic_Done;) device.SetRenderState(state);
        if (device.SetRenderMaterial(batch.material)) device.DrawVertices(batch.firstIndex, batch.indexCount, vertices.length);
    }
    device.RestoreAttributes();
    return start.particles;
}
