/*
 * Plays skeleton animations on a node, lets slots be recoloured, reshaded or given other pictures,
 * and moves markers along with points of the skeleton. Each frame passes through update: the state
 * advances, its pose is applied, world transforms follow, and the markers read the result last.
 * Events from the state come back through forward and end in tell, which hands them to the
 * listener. When the renderer asks about a slot, the answers come from modifiers_ first. A node
 * without a skeleton gets no state from initialize, so the playing methods check before they touch
 * either.
 */
#include "corvel/nodes/BSpineAnimation.h"

#include "engine/core/Log.h"
#include "engine/host/MessageBox.h"

#include <cmath>

using engine::AnimationState;
using engine::AttachmentVertices;
using engine::Color4F;
using engine::RefPtr;
using engine::SkeletonAtlas;
using engine::SkeletonAttachment;
using engine::SkeletonSlot;
using engine::TrackEntry;
using engine::TrackEventKind;
using engine::Vec2;

namespace {

constexpr float smallest = 0x1p-23f;

// Callback for the whole state, installed by setAnimationStateData. If the owner is no
// BSpineAnimation the cast gives null and the event is dropped.
void forward(AnimationState& state, TrackEventKind kind, TrackEntry& entry, const engine::SkeletonEvent* event) {
    if (auto* node = dynamic_cast<BSpineAnimation*>(state.getOwner())) node->onAnimationStateEvent(kind, &entry, event);
}

// The same corners with the picture of a frame of another texture.
std::unique_ptr<AttachmentVertices> dressed(const SkeletonAttachment& mesh, const SkeletonAtlas& atlas, engine::SpriteFrame& frame) {
    // A copy, because the mesh belongs to skeleton data that other nodes may share. Only its
    // texture and texture coordinates are changed below.
    auto result = std::make_unique<AttachmentVertices>(mesh.vertices);
    result->texture = RefPtr<engine::Texture>(frame.getTexture());
    // The two textures may differ in size, so the mapping goes through pixels: part is the
    // region's share of the old page, and part.width * old.width its width in pixels.
    const engine::Size part = atlas.texExtent(*mesh.region), old = mesh.vertices.texture->getContentSizeInPixels(), page = frame.getTexture()->getContentSizeInPixels();
    const engine::Size& whole = mesh.region->whole;
    const engine::Rect& rect = frame.getRect();
    const bool turned = mesh.region->turned, frameTurned = frame.isRotated();
    for (size_t i = 0; i < result->vertices.size() && i < mesh.pictureCorners.size(); ++i) {
        const auto [a, b] = mesh.pictureCorners[i];
        // p is the corner's place as a fraction of the whole picture. A part 0.125 wide on an old
        // page of 1024 is 128 pixels; with whole.width 256, a = 1 gives p.x = 0.5. If only the old
        // region is turned, its width runs along the picture's height, so the divisors change
        // places.
        Vec2 p(a * part.width * old.width / (turned && !frameTurned ? whole.height : whole.width),
               b * part.height * old.height / (turned && !frameTurned ? whole.width : whole.height));
        if (turned && frameTurned) p = {(1 - b) * part.width * old.width / whole.width, a * part.height * old.height / whole.height};
        // A rect that starts at x 300 and is 200 wide puts p.x = 0.5 at pixel 400, which becomes
        // 0.5 on a page 800 wide.
        Vec2 pixel(rect.minX() + p.x * rect.size.width, rect.minY() + p.y * rect.size.height);
        // A rotated frame lies on its side: the rect keeps the upright size but covers its height
        // across the page and its width down. With a rect at (10, 20) of 100 by 40, p = (0.25,
        // 0.5) lands at (10 + 40 - 20, 20 + 25) = (30, 45).
        if (frameTurned && !turned) pixel = {rect.minX() + rect.size.height - p.y * rect.size.height, rect.minY() + p.x * rect.size.width};
        result->vertices[i].texCoord = {pixel.x / page.width, pixel.y / page.height};
    }
    return result;
}

} // namespace

BSpineAnimation::BSpineAnimation() = default;

BSpineAnimation::~BSpineAnimation() {
    // Those that were taken elsewhere must not look at the skeleton any more.
    for (const auto& [name, marker] : markers_) marker->cleanupMarker();
}

RefPtr<BSpineAnimation> BSpineAnimation::createWithData(RefPtr<const engine::SkeletonData> data) {
    auto node = engine::make<BSpineAnimation>();
    node->loadData(std::move(data));
    return node;
}

RefPtr<BSpineAnimation> BSpineAnimation::createWithJsonFile(const std::string& skeleton, RefPtr<SkeletonAtlas> atlas, float scale) {
    auto node = engine::make<BSpineAnimation>();
    node->loadJson(skeleton, std::move(atlas), scale);
    return node;
}

RefPtr<BSpineAnimation> BSpineAnimation::createWithJsonFile(const std::string& skeleton, const std::string& atlas, float scale) {
    auto node = engine::make<BSpineAnimation>();
    node->loadJson(skeleton, atlas, scale);
    return node;
}

RefPtr<BSpineAnimation> BSpineAnimation::createWithBinaryFile(const std::string& skeleton, RefPtr<SkeletonAtlas> atlas, float scale) {
    auto node = engine::make<BSpineAnimation>();
    node->loadBinary(skeleton, std::move(atlas), scale);
    return node;
}

RefPtr<BSpineAnimation> BSpineAnimation::createWithBinaryFile(const std::string& skeleton, const std::string& atlas, float scale) {
    auto node = engine::make<BSpineAnimation>();
    node->loadBinary(skeleton, atlas, scale);
    return node;
}

// Where loading failed there is no skeleton, and getSPState() stays null.
void BSpineAnimation::initialize() {
    if (!getSkeleton()) return;
    SkeletonRenderer::initialize();
    setAnimationStateData(engine::MixTimes::create());
}

// Makes a fresh state for the same skeleton data; tracks that play in the former one are not
// carried over.
void BSpineAnimation::setAnimationStateData(RefPtr<engine::MixTimes> times) {
    if (!getSkeleton()) return;
    auto state = AnimationState::create(RefPtr<const engine::SkeletonData>(&getSkeleton()->getData()), std::move(times));
    // The owner given here is what forward and getNodeOf later cast back to find the node.
    state->setOwner(static_cast<Node*>(this), forward);
    setSPState(std::move(state));
}

void BSpineAnimation::update(float seconds) {
    // Listeners may remove this node.
    const RefPtr<Node> alive(this);
    // A pause still runs the whole frame, with a step of 0, so the pose is applied and the markers
    // keep following.
    const float step = animationPaused_ ? 0 : seconds;
    SkeletonRenderer::update(step);
    // A listener may swap the state through setSPState during advance; this reference keeps the
    // old one alive for apply.
    if (const RefPtr<AnimationState> state(getSPState()); state && getSkeleton()) {
        // The time scale goes into the state's step, while the base got the plain one: 0.1 seconds
        // at scale 2 move the tracks on by 0.2.
        state->advance(step * getTimeScale());
        state->apply(*getSkeleton());
        // Has to come after apply and before the markers, which would otherwise be placed by the
        // pose of the frame before.
        getSkeleton()->updateWorldTransform();
    }
    for (const auto& [name, marker] : markers_) marker->updateMarker();
}

// --- Playing

TrackEntry* BSpineAnimation::playTrack(const std::string& name, eSpineLoopMode mode) {
    const RefPtr<Node> alive(this); // listeners hear of what is cleared
    // Without global mix every track is emptied, not just track 0, and the new animation starts at
    // once. With it the running one stays and the new one queues behind it.
    if (!globalMix_) clearTracks();
    return playTrackDelayed(name, mode);
}

TrackEntry* BSpineAnimation::playTrackDelayed(const std::string& name, eSpineLoopMode mode) {
    if (mode == SLM_DEFAULT) mode = loopMode_;
    const TrackEntry* running = getCurrent(0);
    // Fades are kept per pair of names: with "walk" running, playing "run" sets the fade from walk
    // to run. Nothing here takes the pair out again when global mix is turned off.
    if (globalMix_ && running) setMix(running->getAnimation().name, name, globalMixDuration_);
    return addAnimation(0, name, mode == SLM_LOOP, 0);
}

const engine::SkeletonAnimation* BSpineAnimation::findAnimation(const std::string& name) const {
    return getSkeleton() ? getSkeleton()->getData().findAnimation(name) : nullptr;
}

// As the animations stand; events are left to the next frame.
static void showPose(BSpineAnimation& node) {
    // Needs both state and skeleton; the callers have made sure of them.
    node.getSPState()->apply(*node.getSkeleton());
    node.getSkeleton()->updateWorldTransform();
}

// Time moves it on from the next frame only, but this one mustn't show the bare skeleton or what went before.
static TrackEntry* showFirstPose(BSpineAnimation& node, int track, TrackEntry* entry) {
    // An entry queued behind another isn't current yet, so the pose on screen is left alone.
    if (entry && node.getCurrent(track) == entry) showPose(node);
    return entry;
}

// Replaces what plays on the track. The name is looked up first, so an unknown one is logged and
// leaves the track as it was.
TrackEntry* BSpineAnimation::setAnimation(int track, const std::string& name, bool loop) {
    if (!getSPState() || !getSkeleton()) return nullptr;
    const RefPtr<Node> alive(this); // listeners hear of what is interrupted
    if (const auto* animation = findAnimation(name)) return showFirstPose(*this, track, getSPState()->set(track, animation, loop));
    engine::log("Spine: Animation not found: %s", name.c_str());
    return nullptr;
}

// Queues behind what the track already has. The first pose is shown only if the new entry is
// current straight away, as on an empty track.
TrackEntry* BSpineAnimation::addAnimation(int track, const std::string& name, bool loop, float delay) {
    if (!getSPState() || !getSkeleton()) return nullptr;
    if (const auto* animation = findAnimation(name)) return showFirstPose(*this, track, getSPState()->add(track, animation, loop, delay));
    engine::log("Spine: Animation not found: %s", name.c_str());
    return nullptr;
}

TrackEntry* BSpineAnimation::getCurrent(int track) const { return getSPState() ? getSPState()->getCurrent(track) : nullptr; }

void BSpineAnimation::clearTrack(int track) {
    if (getSPState()) getSPState()->clear(track);
}

void BSpineAnimation::clearTracks() {
    if (getSPState()) getSPState()->clearAll();
}

std::string BSpineAnimation::getCurTrackName() const {
    const TrackEntry* entry = getCurrent(0);
    return entry ? entry->getAnimation().name : std::string();
}

void BSpineAnimation::setMix(const std::string& from, const std::string& to, float seconds) {
    if (getSPState()) getSPState()->getMixTimes().set(from, to, seconds);
}

float BSpineAnimation::getMaxTrackTime() const {
    const TrackEntry* entry = getCurrent(0);
    return entry ? entry->getAnimationEnd() : 0;
}

// Past the end this gives 0, not the larger time: with an end of 2, a time of 2 gives 2 and a time
// of 2.1 gives 0. An empty track gives 0 as well.
float BSpineAnimation::getCurTrackTime() const {
    const TrackEntry* entry = getCurrent(0);
    return entry && entry->getTime() <= entry->getAnimationEnd() ? entry->getTime() : 0;
}

// Shows the new pose itself instead of waiting for update, so it also works on a paused node.
void BSpineAnimation::setCurTrackTime(float seconds) {
    TrackEntry* entry = getCurrent(0);
    if (!entry || !getSkeleton()) return;
    getSkeleton()->time = seconds;
    // A time past the end goes back to the start: with an end of 2, asking for 2.5 sets 0, while 2
    // is kept.
    entry->setTime(seconds > entry->getAnimationEnd() ? 0 : seconds);
    showPose(*this);
    for (const auto& [name, marker] : markers_) marker->updateMarker();
}

// Names come in the order of the skeleton's data; without a skeleton the list is empty.
std::vector<std::string> BSpineAnimation::getTrackNames() const {
    std::vector<std::string> names;
    if (getSkeleton())
        for (const auto& animation : getSkeleton()->getData().animations) names.push_back(animation.name);
    return names;
}

std::vector<std::string> BSpineAnimation::getSlotsNames() const {
    std::vector<std::string> names;
    if (getSkeleton())
        for (const auto& slot : getSkeleton()->getData().slots) names.push_back(slot.name);
    return names;
}

engine::Size BSpineAnimation::getSkeletonSize() const { return getSkeleton() ? getSkeleton()->getData().size : engine::Size(); }

// Lifts the pause, as playTrack alone would leave the node standing on its first pose. The mode is
// passed outright, so loopMode_ is neither consulted nor changed.
void BSpineAnimation::animIfacePlay(bool looped, const std::string& track) {
    animationPaused_ = false;
    playTrack(track, looped ? SLM_LOOP : SLM_ONCE);
}

// The pause outlasts the stop: a later playTrack stands still until a resume, while animIfacePlay
// resumes by itself.
void BSpineAnimation::animIfaceStop() {
    clearTrack(0);
    animationPaused_ = true;
}

// With nothing on track 0 both times are 0, so the answer is true.
bool BSpineAnimation::animIfaceIsFinished() { return std::fabs(getCurTrackTime() - getMaxTrackTime()) < smallest; }

// --- Events

BSpineAnimation* BSpineAnimation::getNodeOf(const TrackEntry* entry) {
    return entry ? dynamic_cast<BSpineAnimation*>(entry->getState().getOwner()) : nullptr;
}

// Leads to onTrackEntryEvent, where forward leads to onAnimationStateEvent.
void trackEntryCallback(AnimationState& state, TrackEventKind kind, TrackEntry& entry, const engine::SkeletonEvent* event) {
    if (auto* node = dynamic_cast<BSpineAnimation*>(state.getOwner())) node->onTrackEntryEvent(kind, &entry, event);
}

void BSpineAnimation::onAnimationStateEvent(TrackEventKind kind, TrackEntry* entry, const engine::SkeletonEvent* event) {
    if (entry) tell(kind, *entry, event, true);
}

// The userObject is only tested, not read: events of an entry without one are passed over.
void BSpineAnimation::onTrackEntryEvent(TrackEventKind kind, TrackEntry* entry, const engine::SkeletonEvent* event) {
    if (entry && entry->userObject) tell(kind, *entry, event, false);
}

void BSpineAnimation::tell(TrackEventKind kind, TrackEntry& entry, const engine::SkeletonEvent* event, bool withName) {
    if (!spineListener_) return;
    // A copy, so that the name stays good even if the listener clears the track during the call.
    const std::string track = entry.getAnimation().name;
    switch (kind) {
    case TrackEventKind::Start: return spineListener_->onBSpineAnimationTrackStart(track, &entry);
    case TrackEventKind::Interrupt: return spineListener_->onBSpineAnimationTrackInterrupt(track, &entry);
    case TrackEventKind::End: return spineListener_->onBSpineAnimationTrackEnd(track, &entry);
    case TrackEventKind::Dispose: return spineListener_->onBSpineAnimationTrackDispose(track, &entry);
    case TrackEventKind::Event: return spineListener_->onBSpineAnimationTrackEvent(track, &entry, event ? event->name : std::string(), event);
    case TrackEventKind::Complete:
        if (withName) spineListener_->setAnimationCompletedName(getName());
        // Tested again, since the listener may detach itself in setAnimationCompletedName.
        if (spineListener_) spineListener_->onBSpineAnimationTrackComplete(track, &entry);
    }
}

// --- Slots

sBSpineSlotModifier* BSpineAnimation::getSlotModifier(const std::string& name, bool create) {
    const auto found = modifiers_.find(name);
    if (found != modifiers_.end()) return &found->second;
    if (!create) return nullptr;
    sBSpineSlotModifier& modifier = modifiers_[name];
    // The slot's present colour is only a starting value and isn't used until useColor is set. A
    // name that the skeleton lacks gets a modifier too, with the default colour.
    if (const SkeletonSlot* slot = getSkeleton() ? getSkeleton()->findSlot(name) : nullptr) modifier.color = slot->getColor();
    return &modifier;
}

void BSpineAnimation::setColorInSlot(const std::string& slot, const Color4F& color) {
    sBSpineSlotModifier* modifier = getSlotModifier(slot, true);
    modifier->color = color;
    modifier->useColor = true;
}

// Looks up without creating, as a slot without a modifier has nothing to undo. Shader and picture
// stay.
void BSpineAnimation::clearSlotColor(const std::string& slot) {
    sBSpineSlotModifier* modifier = getSlotModifier(slot, false);
    if (!modifier) return;
    modifier->color = {};
    modifier->useColor = false;
}

void BSpineAnimation::setShaderInSlot(const std::string& slot, RefPtr<engine::ProgramState> shader) { getSlotModifier(slot, true)->shader = std::move(shader); }

void BSpineAnimation::clearSlotShader(const std::string& slot) {
    if (sBSpineSlotModifier* modifier = getSlotModifier(slot, false)) modifier->shader = nullptr;
}

// A null frame or an unknown slot returns before a modifier is made, so none is left behind.
void BSpineAnimation::setSpriteFrameInSlot(const std::string& name, RefPtr<engine::SpriteFrame> frame) {
    const SkeletonSlot* slot = getSkeleton() ? getSkeleton()->findSlot(name) : nullptr;
    if (!frame || !slot) return;
    sBSpineSlotModifier* modifier = getSlotModifier(name, true);
    modifier->spriteFrame = std::move(frame);
    const SkeletonAttachment* shown = slot->getAttachment();
    // Remembers which attachment is shown now, so that getSlotAttachmentVertices notices when the
    // slot changes to another.
    modifier->verticesOf = shown;
    // For a region the frame alone is kept; a mesh needs its corners mapped onto the new picture.
    // The frame is read from the modifier because the move has emptied the parameter.
    if (!shown || shown->kind == SkeletonAttachment::Kind::Region) modifier->vertices = nullptr;
    else if (shown->isPicture() && shown->vertices.texture) modifier->vertices = dressed(*shown, *getAtlas(), *modifier->spriteFrame);
}

void BSpineAnimation::clearSlotSpriteFrame(const std::string& slot) {
    sBSpineSlotModifier* modifier = getSlotModifier(slot, false);
    if (!modifier || !modifier->spriteFrame) return;
    modifier->spriteFrame = nullptr;
    // The vertices hold the frame's texture and so must go with it.
    modifier->vertices = nullptr;
}

// Null means either a null slot, which is logged under the caller's name, or a slot without a
// modifier. Callers that go on to the base therefore test the slot again.
const sBSpineSlotModifier* BSpineAnimation::modifierOf(const SkeletonSlot* slot, const char* operation) const {
    if (!slot) {
        engine::log("BSpineAnimation::%s slot must have not null value", operation);
        return nullptr;
    }
    if (modifiers_.empty()) return nullptr;
    const auto found = modifiers_.find(slot->getName());
    return found == modifiers_.end() ? nullptr : &found->second;
}

// As soon as a slot has a modifier its flag decides, and the base is no longer asked.
bool BSpineAnimation::isSlotVisible(const std::string& slot) {
    const auto found = modifiers_.find(slot);
    return found != modifiers_.end() ? found->second.visible : SkeletonRenderer::isSlotVisible(slot);
}

const AttachmentVertices* BSpineAnimation::getSlotAttachmentVertices(const SkeletonSlot* slot) {
    const sBSpineSlotModifier* modifier = modifierOf(slot, "getSlotAttachmentVertices");
    if (!slot) return nullptr;
    // Corners made for one attachment don't suit another. After a change the base's are used, and
    // the stored ones serve again once their attachment is back.
    const bool fits = modifier && modifier->vertices && modifier->verticesOf == slot->getAttachment();
    return fits ? modifier->vertices.get() : SkeletonRenderer::getSlotAttachmentVertices(slot);
}

// A null slot goes to the base without being logged. A modifier changes the colour only while
// useColor is set.
void BSpineAnimation::fillSlotColor4F(const SkeletonSlot* slot, Color4F& color) {
    const auto found = slot && !modifiers_.empty() ? modifiers_.find(slot->getName()) : modifiers_.end();
    if (found != modifiers_.end() && found->second.useColor) color = found->second.color;
    else SkeletonRenderer::fillSlotColor4F(slot, color);
}

engine::ProgramState* BSpineAnimation::getSlotGLProgramState(const SkeletonSlot* slot) {
    const sBSpineSlotModifier* modifier = modifierOf(slot, "getSlotGLProgramState");
    if (!slot) return nullptr;
    return modifier && modifier->shader ? modifier->shader.get() : SkeletonRenderer::getSlotGLProgramState(slot);
}

// Doesn't fall back on the base: null says that no other picture was set.
engine::SpriteFrame* BSpineAnimation::getSlotSpriteFrame(const SkeletonSlot* slot) {
    const sBSpineSlotModifier* modifier = modifierOf(slot, "getSlotSpriteFrame");
    return modifier ? modifier->spriteFrame.get() : nullptr;
}

// --- Markers

BSpineAnimationMarker* BSpineAnimation::createSpineMarker(const std::string& bone, const std::string& slot, const std::string& point, const std::string& name) {
    // Gives back null so that each refusal is a single return. A text over 1023 characters is cut
    // by snprintf.
    const auto refuse = [](const char* format, auto... names) -> BSpineAnimationMarker* {
        char text[1024];
        std::snprintf(text, sizeof text, format, names...);
        // Passed through "%s", so a percent sign in a name isn't taken for a format.
        engine::log("%s", text);
        engine::showMessageBox(text, "CREATE MARKER ERROR!!!");
        return nullptr;
    };
    const engine::Skeleton* skeleton = getSkeleton();
    // A missing skeleton gives null just like a missing bone or point, so one test covers them.
    auto marker = skeleton ? BSpineAnimationMarker::create(skeleton->findBone(bone), skeleton->findAttachment(slot, point)) : nullptr;
    if (!marker)
        return refuse("[BSpineAnimation::createSpineMarker]: Can't create Marker with (bone: \"%s\", slot: \"%s\", point: \"%s\")", bone.c_str(), slot.c_str(), point.c_str());
    // Unnamed markers go by their point, so a second unnamed one for a point of the same name is
    // refused, even in another slot.
    const std::string key = name.empty() ? point : name;
    if (markers_.contains(key)) return refuse("[BSpineAnimation::createSpineMarker]: Marker: \"%s\" already exists. Skipped.", key.c_str());
    // Both markers_ and the child list hold the marker; the caller gets a plain pointer. It takes
    // its place at the next update, not here.
    markers_[key] = marker;
    marker->setName(key);
    addChild(marker);
    return marker.get();
}

BSpineAnimationMarker* BSpineAnimation::getSpineMarker(const std::string& name) const {
    const auto found = markers_.find(name);
    return found == markers_.end() ? nullptr : found->second.get();
}

bool BSpineAnimation::removeSpineMarker(const std::string& name) {
    const auto found = markers_.find(name);
    if (found == markers_.end()) return false;
    // Keeps the marker alive below, as erase and removeFromParent may drop the last other
    // references.
    const RefPtr<BSpineAnimationMarker> marker = found->second;
    markers_.erase(found);
    marker->removeFromParent();
    // Others may still hold the marker, so it has to let go of the bone and the point.
    marker->cleanupMarker();
    return true;
}

// Takes the first until none is left. The key is copied because the removal destroys the map's own
// string.
void BSpineAnimation::removeAllMarkers() {
    while (!markers_.empty()) removeSpineMarker(std::string(markers_.begin()->first));
}

bool BSpineAnimation::checkAtlasCompatibility() const {
    const SkeletonAtlas* atlas = getAtlas();
    const engine::SkeletonSkin* skin = getSkeleton() ? getSkeleton()->getData().defaultSkin() : nullptr;
    // With nothing to compare, the atlas counts as fitting.
    if (!atlas || atlas->regions().empty() || !skin) return true;
    // Pictures that an atlas lacks all end up as its first.
    const SkeletonAtlas::Region& first = atlas->regions().front();
    int meshes = 0, alike = 0;
    for (const SkeletonAttachment* attachment : skin->attachments) {
        if (attachment->kind != SkeletonAttachment::Kind::Mesh && attachment->kind != SkeletonAttachment::Kind::LinkedMesh) continue;
        ++meshes;
        if (attachment->region && attachment->region->whole == first.whole && attachment->region->offset == first.offset) ++alike;
    }
    // Fails when more than half of the meshes look like the first region: of 10 meshes, 5 alike
    // give 10 <= 10 and pass, 6 give 12 and fail. A skin without meshes passes with 0 <= 0.
    return alike * 2 <= meshes;
}

// Refuses a missing bone and any attachment that isn't a point. A marker from here thus has both
// pointers set, which is why updateMarker tests only bone_.
RefPtr<BSpineAnimationMarker> BSpineAnimationMarker::create(const engine::SkeletonBone* bone, const SkeletonAttachment* point) {
    if (!bone || !point || point->kind != SkeletonAttachment::Kind::Point) return nullptr;
    auto marker = engine::make<BSpineAnimationMarker>();
    marker->bone_ = bone;
    marker->point_ = point;
    return marker;
}

void BSpineAnimationMarker::updateMarker() {
    if (!bone_) return;
    // While tracking is off the value isn't touched, so one set from outside stays.
    if (trackingPosition_) setPosition(bone_->getPointPosition(*point_));
    if (trackingRotation_) setRotation(bone_->getPointRotation(*point_));
}

void BSpineAnimationMarker::cleanupMarker() {
    bone_ = nullptr;
    point_ = nullptr;
}
