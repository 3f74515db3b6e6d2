#include "corvel/effects/BVertexAnimation.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/host/MessageBox.h"
#include "engine/render/Renderer.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"

#include <algorithm>

namespace {
constexpr int lowestMarker = -1000; // those below are put away for the time being

std::string inLetterCase(const std::string& path) { return BVertexAnimation::mIsLowerCaseFilenames ? engine::lowerCase(path) : path; }

// Lists of resources name the file itself, or the source that it is compiled from.
std::string withoutEnding(const std::string& path) {
    return path.ends_with(".vao") || path.ends_with(".xml") ? path.substr(0, path.size() - 4) : path;
}
}

// --- Loading

engine::RefPtr<BVertexAnimation> BVertexAnimation::create(const std::string& basePath, bool play, bool reverse) {
    return createWithTexture(basePath, {}, play, reverse);
}

engine::RefPtr<BVertexAnimation> BVertexAnimation::createWithTexture(const std::string& basePath, const std::string& texturePath, bool play, bool reverse) {
    auto node = engine::make<BVertexAnimation>();
    if (!node->loadNewAnimation(basePath)) return nullptr;
    if (!(texturePath.empty() ? node->initWithDefaultTexture() : node->setTexture(texturePath))) return nullptr;
    node->setDefaultPosAndSize();
    if (play) node->start(reverse ? VAS_REVERSE : VAS_FORWARD, VAM_CURRENT);
    return node;
}

// Leaving ends what a node had scheduled.
void BVertexAnimation::onEnter() {
    scheduleUpdate();
    Node::onEnter();
}

bool BVertexAnimation::loadNewAnimation(const std::string& path) {
    const std::string basePath = withoutEnding(path);
    const engine::Files& files = engine::Files::get();
    const std::string name = basePath.substr(basePath.find_last_of("/\\") + 1);
    if (!files.exists(basePath + ".vao")) {
        if (!files.exists(basePath + ".xml") || !BVertexAnimationParams::CompileBVertexAnimation(basePath + ".xml")) return false;
        engine::logError("BVertexAnimation::loadAnimation: please compile vao: %s", basePath.c_str());
        engine::showMessageBox("Please compile vao and restart app: \"" + basePath + "\"", "VAO \"" + name + "\" error");
        return false;
    }
    BVertexAnimationParams params;
    if (!params.LoadBVertexAnimationFromBinFile(basePath + ".vao")) return false;
    const std::string texture = inLetterCase(basePath.substr(0, basePath.size() - name.size()) + params.textureName + ".png");
    if (!files.exists(texture)) {
        engine::showMessageBox("Vao: \"" + basePath + "\" Error!\nTexture: \"" + texture + "\" does not exists.", "Vertex Animation Error.");
        return false;
    }

    params_ = std::move(params);
    name_ = name;
    defaultTexturePath_ = texture;
    fps_ = params_.fps;
    frame_ = 0;
    time_ = 0;
    clearMonitors();
    constexpr float beyondEdge = 1.05f;
    texShift_ = {};
    for (const auto& face : params_.faces)
        for (const auto& vertex : face) {
            if (vertex.texCoord.x > beyondEdge) texShift_.x = -1;
            if (vertex.texCoord.y > beyondEdge) texShift_.y = -1;
        }
    return true;
}

bool BVertexAnimation::initWithDefaultTexture() {
    if (setTexture(defaultTexturePath_)) return true;
    engine::logError("BVertexAnimation::initWithDefaultTexture: cant find texture: %s", defaultTexturePath_.c_str());
    engine::showMessageBox("Can't load texture: \"" + defaultTexturePath_ + "\"", "VAO \"" + name_ + "\" error");
    return false;
}

bool BVertexAnimation::setTexture(const std::string& path) {
    std::string name = inLetterCase(path);
    engine::RefPtr<engine::Texture> texture(engine::Stage::get().textures().addImage(name));
    if (!texture) return false;
    texture_ = std::move(texture);
    texturePath_ = std::move(name);
    return true;
}

void BVertexAnimation::setDefaultPosAndSize() {
    setPosition(params_.center);
    setContentSize(params_.size);
}

// --- Playing

void BVertexAnimation::start(eBVertexAnimationState state, eBVertexAnimationPlayMode mode) {
    if (state_ == VAS_STOPPED) {
        frame_ = state == VAS_REVERSE ? params_.framesCount - 1 : 0;
        time_ = state == VAS_REVERSE ? getAnimationLength() : 0;
    }
    if (mode != VAM_CURRENT) loopMode_ = mode;
    else if (loopMode_ == VAM_CURRENT) loopMode_ = VAM_ONCE;
    state_ = state;
    stopFrame_ = -1;
    updateMarkers();
}

void BVertexAnimation::play(eBVertexAnimationPlayMode mode) { start(VAS_FORWARD, mode); }
void BVertexAnimation::playReverse(eBVertexAnimationPlayMode mode) { start(VAS_REVERSE, mode); }

void BVertexAnimation::playFromFrame(int frame) {
    setFrame(frame);
    start(VAS_FORWARD, VAM_CURRENT);
}

void BVertexAnimation::playFromTo(int from, int to) {
    setFrame(from);
    state_ = VAS_PAUSED; // so that it starts right here
    start(from >= to ? VAS_REVERSE : VAS_FORWARD, VAM_ONCE);
    stopFrame_ = to;
}

void BVertexAnimation::pauseAnimation() {
    if (isAnimationPlaying()) pausedState_ = std::exchange(state_, VAS_PAUSED);
}

void BVertexAnimation::resumeAnimation() {
    if (state_ == VAS_PAUSED && pausedState_ != VAS_STOPPED) state_ = pausedState_;
}

void BVertexAnimation::setStopped() {
    state_ = VAS_STOPPED;
    clearMonitors();
}

void BVertexAnimation::setFrame(int frame) {
    frame_ = std::clamp(frame, 0, params_.framesCount - 1);
    time_ = static_cast<float>(frame_) / static_cast<float>(fps_);
}

void BVertexAnimation::setFPS(int fps) {
    if (fps <= 0) return;
    time_ *= static_cast<float>(fps_) / static_cast<float>(fps); // the frame stays
    fps_ = fps;
}

void BVertexAnimation::animIfacePlay(bool looped, const std::string&) {
    setFrame(0);
    start(VAS_FORWARD, looped ? VAM_LOOP : VAM_ONCE);
}

void BVertexAnimation::animIfaceStop() {
    setStopped();
    setFrame(0);
}

void BVertexAnimation::update(float seconds) {
    if (!isAnimationPlaying()) return;
    const engine::RefPtr<BVertexAnimation> alive(this); // the listener may let it go
    advance(seconds);
    if (listener_) listener_->onVertexAnimationUpdate(this, static_cast<float>(frame_));
    if (frame_ != stopFrame_) return;
    setStopped();
    stopFrame_ = -1;
}

// One frame at most: where updates are rare the animation slows down rather than jumps.
void BVertexAnimation::advance(float seconds) {
    const int step = state_ == VAS_REVERSE ? -1 : 1;
    time_ += seconds * static_cast<float>(step);
    const float ahead = (time_ * static_cast<float>(fps_) - static_cast<float>(frame_)) * static_cast<float>(step);
    if (ahead <= 0) return;
    frame_ += step;
    if (frame_ < 0 || frame_ >= params_.framesCount) passEnd();
    updateMarkers();
}

void BVertexAnimation::passEnd() {
    const bool reverse = state_ == VAS_REVERSE;
    const int first = 0, last = params_.framesCount - 1;
    if (loopMode_ == VAM_LOOP) {
        frame_ = reverse ? last : first;
        time_ = reverse ? getAnimationLength() : 0;
        if (listener_) listener_->onVertexAnimationLoop(this);
        return;
    }
    frame_ = reverse ? first : last;
    if (reverse) time_ = 0;
    if (loopMode_ == VAM_PING_PONG) {
        state_ = reverse ? VAS_FORWARD : VAS_REVERSE;
        if (listener_) listener_->onVertexAnimationTurn(this);
        return;
    }
    state_ = VAS_STOPPED;
    if (listener_) listener_->onVertexAnimationEnd(this);
}

// --- Markers

const BVertexAnimationParams::MarkerPoint* BVertexAnimation::findPoint(int id, int frame) const {
    const auto* first = params_.markers.data() + static_cast<size_t>(frame) * params_.markersCount;
    const auto* last = first + params_.markersCount;
    const auto* found = std::find_if(first, last, [&](const auto& point) { return point.getId() == id; });
    return found == last ? nullptr : found;
}

void BVertexAnimation::place(engine::Node& marker, const BVertexAnimationParams::MarkerPoint& point) const {
    const float x = getScaleX() < 0 ? -1 : 1, y = getScaleY() < 0 ? -1 : 1;
    marker.setPosition({point.position.x * x, point.position.y * y});
    marker.setRotation(point.rotation * x);
}

void BVertexAnimation::updateMarkers() {
    const engine::RefPtr<BVertexAnimation> alive(this); // the listener may let it go
    for (size_t i = 0; i < markers_.size(); ++i) {
        Marker& marker = markers_[i];
        const auto* point = marker.enabled && marker.id >= lowestMarker ? findPoint(marker.id, frame_) : nullptr;
        if (point) place(*marker.node, *point);
        const bool wasActive = std::exchange(marker.active, point != nullptr);
        if (marker.active == wasActive || !listener_) continue;
        const engine::RefPtr<engine::Node> node = marker.node;
        if (point) listener_->onMarkerStart(this, node.get(), marker.id, frame_);
        else listener_->onMarkerStop(this, node.get(), marker.id, frame_);
    }
}

void BVertexAnimation::enableMarker(int id, bool enabled) {
    const auto found = std::ranges::find(markers_, id, &Marker::id);
    if (found != markers_.end()) found->enabled = enabled;
}

void BVertexAnimation::clearMonitors() {
    for (Marker& marker : markers_) marker.active = false;
}

engine::Node* BVertexAnimation::addMarker(int id, engine::RefPtr<engine::Node> child, int localZ) {
    const auto node = engine::Node::create();
    for (int frame = 0; frame < params_.framesCount; ++frame)
        if (const auto* point = findPoint(id, frame)) {
            place(*node, *point);
            break;
        }
    addChild(node, localZ);
    if (child) node->addChild(std::move(child));
    markers_.push_back({id, node});
    return node.get();
}

engine::Node* BVertexAnimation::getMarkerObj(int id) const {
    const auto found = std::ranges::find(markers_, id, &Marker::id);
    return found == markers_.end() ? nullptr : found->node.get();
}

void BVertexAnimation::mountToMarker(int id, engine::RefPtr<engine::Node> child) {
    if (engine::Node* marker = getMarkerObj(id)) marker->addChild(std::move(child));
}

void BVertexAnimation::deleteMarker(int id) {
    const auto found = std::ranges::find(markers_, id, &Marker::id);
    if (found == markers_.end()) return;
    found->node->removeFromParent();
    markers_.erase(found);
}

// --- Drawing

void BVertexAnimation::draw(engine::Renderer& renderer, const engine::Mat4& transform) {
    using engine::BuiltInProgram, engine::ProgramCache;
    engine::ProgramState* state = getProgramState() ? getProgramState() : ProgramCache::get().builtInState(BuiltInProgram::TexturedAlphaTest);
    const size_t corners = static_cast<size_t>(params_.facesCount) * 3;
    const engine::Renderer::Mesh mesh = renderer.triangles(getGlobalZ(), {texture_.get(), state, blend_}, corners, corners);

    const float alpha = params_.alphas[frame_] * static_cast<float>(getDisplayedOpacity());
    const engine::Color4 color(getDisplayedColor(), static_cast<uint8_t>(alpha));
    const engine::Vec2 middle = params_.size.toVec() / 2;
    const auto* faces = params_.faces.data() + static_cast<size_t>(frame_) * params_.facesCount;
    for (size_t i = 0; i < mesh.vertices.size(); ++i) {
        const auto& vertex = faces[i / 3][i % 3];
        const engine::Vec2 place = transform.apply(engine::Vec2(vertex.position.x, vertex.position.y) + middle);
        mesh.vertices[i] = {{place.x, place.y, 0}, color, vertex.texCoord + texShift_};
        mesh.indices[i] = static_cast<uint16_t>(i);
    }
}
