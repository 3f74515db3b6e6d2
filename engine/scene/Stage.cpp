#include "engine/scene/Stage.h"

#include "engine/actions/ActionManager.h"
#include "engine/host/HttpClient.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Renderer.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/FadeScene.h"
#include "engine/scene/Scheduler.h"
#include "engine/text/FontCache.h"

namespace engine {

Stage::Stage()
    : scheduler_(std::make_unique<Scheduler>()), actions_(std::make_unique<ActionManager>()),
      events_(std::make_unique<EventDispatcher>()), renderer_(std::make_unique<Renderer>()),
      textures_(std::make_unique<TextureCache>()), frames_(std::make_unique<SpriteFrameCache>()),
      fonts_(std::make_unique<FontCache>()) {
    current_ = this;
}

Stage::~Stage() {
    // Nodes leave while everything they use is still there.
    if (scene_ && scene_->isRunning()) scene_->onExit();
    if (overlay_ && overlay_->isRunning()) overlay_->onExit();
    scene_ = nextScene_ = nullptr;
    overlay_ = nullptr;
    releaseDeferred();
    fonts_.reset();
    frames_->clear();
    textures_->clear();
    ProgramCache::get().clear();
    current_ = nullptr;
}

HttpClient& Stage::http() {
    if (!http_) http_ = std::make_unique<HttpClient>();
    return *http_;
}

void Stage::run(RefPtr<Scene> scene) {
    if (!scene) return;
    // Who asked last is right, also where that means staying.
    nextScene_ = scene_ == scene ? nullptr : std::move(scene);
    if (!scene_) switchScene();
}

void Stage::switchScene() {
    const RefPtr<Scene> old = std::exchange(scene_, std::exchange(nextScene_, nullptr));
    if (auto* fade = dynamic_cast<FadeScene*>(scene_.get())) {
        // The old scene lives on inside the fade, which ends it.
        fade->old_ = old;
    } else if (old && old->isRunning()) {
        old->onExit();
        old->cleanup();
    }
    if (!scene_->isRunning()) scene_->onEnter();
}

void Stage::setOverlay(RefPtr<Node> node) {
    const RefPtr<Node> old = std::exchange(overlay_, std::move(node));
    if (old && old != overlay_) {
        old->onExit();
        old->cleanup();
    }
    if (overlay_ && !overlay_->isRunning()) overlay_->onEnter();
}

void Stage::halt() {
    halted_ = true;
    events_->cancelTouches();
}

void Stage::frame(double seconds) {
    advance(seconds);
    draw();
    releaseDeferred();
}

void Stage::advance(double seconds) {
    if (halted_) return;
    // Coming back after a long time is no reason to let it all happen at once.
    seconds = std::min(seconds, longestFrame);
    time_ += seconds;
    events_->flushMoves();
    scheduler_->tick(seconds);
    actions_->tick(seconds);
    if (nextScene_) switchScene();
}

void Stage::draw() {
    renderer_->beginFrame();
    if (scene_) scene_->visit(*renderer_, {});
    renderer_->execute();
    if (overlay_) {
        // By itself, for a global z may lift anything in the scene above all that is drawn with it.
        overlay_->visit(*renderer_, {});
        renderer_->execute();
    }
    renderer_->endFrame();
}

} // namespace engine
