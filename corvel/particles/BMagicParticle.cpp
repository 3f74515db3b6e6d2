/*
 * Lets a scene node show one particle effect: it takes a duplicate of a model from the effects'
 * manager, advances it in update and hands its drawing to the renderer in draw. The wishes in
 * positionMode_ and looped_ outlive the emitter, so they carry over when the effect changes. The
 * manager holds the emitter, but the node has it deleted, through its handle. A counter shared by
 * onEnter, update and draw decides whether a change of place counts as movement.
 */
#include "corvel/particles/BMagicParticle.h"

#include "corvel/game/BGameManager.h"
#include "corvel/particles/BMagicManager.h"
#include "engine/render/Renderer.h"

namespace {

BMagicManager& effects() { return *BGameManager::getInstance()->getMagicManager(); }

} // namespace

engine::RefPtr<BMagicParticle> BMagicParticle::create(const std::string& path, const std::string& name) {
    if (!effects().isPtcFileLoaded(path)) {
        effects().loadEmittersFromFile(path);
        // Emitters outlast their file, so nothing needs to stay open for the duplicate made below.
        effects().closeFiles();
    }
    auto node = create(name.empty() ? effects().getFirstPtcEmitter(path) : effects().getEmitterByName(name, path));
    if (node) node->ptcPath_ = path;
    return node;
}

engine::RefPtr<BMagicParticle> BMagicParticle::create(BMagicEmitter* emitter) {
    if (!emitter) return nullptr;
    auto node = engine::make<BMagicParticle>();
    node->initEmitter(emitter);
    return node;
}

engine::RefPtr<BMagicParticle> BMagicParticle::create(int emitter) { return create(effects().getEmitter(emitter)); }

engine::RefPtr<BMagicParticle> BMagicParticle::createWithEmitterName(const std::string& name) {
    return create(effects().getEmitterByName(name));
}

// Leaving ends what a node had scheduled.
void BMagicParticle::onEnter() {
    scheduleUpdate();
    updatesUndrawn_ = 2; // it may have come from anywhere
    Node::onEnter();
}

BMagicParticle::~BMagicParticle() { freeEmitter(); }

void BMagicParticle::initEmitter(const BMagicEmitter* source) {
    if (!source) return;
    // Duplicated before the old one is freed, because source may be the very emitter this node
    // shows.
    BMagicEmitter* duplicate = effects().getEmitter(effects().duplicateEmitter(source->getHandle()));
    freeEmitter();
    emitter_ = duplicate;
    stop();
    setEmitterPositionMode(positionMode_);
    setIsLooped(looped_);
}

void BMagicParticle::changeEmitter(const std::string& name) { initEmitter(effects().getEmitterByName(name, ptcPath_)); }

void BMagicParticle::freeEmitter() {
    // An emitter taken by setEmitter is deleted here too, unless resetEmitter came first.
    if (BMagicEmitter* emitter = std::exchange(emitter_, nullptr)) effects().deleteEmitter(emitter->getHandle(), false);
}

void BMagicParticle::setEmitterPositionMode(eEmitterPositionMode mode) {
    positionMode_ = mode;
    const bool known = mode == EPM_EMITTER_ONLY || mode == EPM_PARTICLES_AND_EMITTER;
    // A number other than the two is remembered but leaves the emitter's own modes as they were.
    if (!emitter_ || !known) return;
    emitter_->setEmitterPositioningMode(mode == EPM_PARTICLES_AND_EMITTER);
    emitter_->setEmitterDirectionMode(mode == EPM_PARTICLES_AND_EMITTER);
}

void BMagicParticle::setIsLooped(bool looped) {
    looped_ = looped;
    if (emitter_) emitter_->setIsLooped(looped);
}

void BMagicParticle::setState(eMagicEmitterState state) {
    if (emitter_) emitter_->setState(state);
}

void BMagicParticle::resumeAnimation() {
    stop();
    play();
}

void BMagicParticle::update(float seconds) {
    // Draw sets this back to 0, so 1 means that the last update was drawn too. Entering starts at
    // 2, the first update makes 3, and draw then calls move; the next frame counts 1 and calls
    // setPosition. While stopped, draw returns before the reset and the count runs on.
    ++updatesUndrawn_;
    if (emitter_) emitter_->update(BMagicManager::getStep(seconds * 1000.0));
}

void BMagicParticle::draw(engine::Renderer& renderer, const engine::Mat4& transform) {
    drawn_ = 0;
    // A turn of its own parts what is drawn around it: who rests takes none.
    if (!emitter_ || emitter_->getState() == MES_STOPPED) return;
    const engine::Mat4 world = getNodeToWorldTransform();
    const engine::Vec2 corner = world.apply(engine::Vec2());
    const float scale = corner.distance(world.apply(engine::Vec2(1, 0)));
    // A box of 100 by 40 at scale 2 has its middle at the corner plus (100, 40).
    const engine::Vec2 middle = corner + getContentSize().toVec() * (scale / 2); // wherever the node is turned to
    emitter_->setScale(scale);
    // What moved while it rested, was hidden or elsewhere leaves no trail.
    if (std::exchange(updatesUndrawn_, 0) == 1) emitter_->setPosition(middle);
    else emitter_->move(middle, false);

    // It stands in one place, but pictures may show it in others too.
    const engine::Mat4 view = transform == world ? engine::Mat4() : transform * world.inverse();
    // This runs when the renderer gets to it, and the emitter may have been freed by then, hence
    // the second check.
    renderer.call(getGlobalZ(), this, [this, view] { drawn_ = emitter_ ? emitter_->render(view) : 0; });
}

void BMagicParticle::animIfacePlay(bool looped, const std::string& track) {
    if (emitter_ && emitter_->getEmitterName() != track) changeEmitter(track);
    setIsLooped(looped);
    play();
}

void BMagicParticle::animIfaceFillTracksList(Tracks& tracks) {
    const auto names = effects().getEmittersNamesForPtcFile(ptcPath_);
    tracks.insert(tracks.end(), names.begin(), names.end());
}
