#include "engine/scene/FadeScene.h"

#include "engine/render/Renderer.h"
#include "engine/scene/Stage.h"

#include <limits>
#include <utility>

namespace engine {

RefPtr<FadeScene> FadeScene::create(float seconds, RefPtr<Scene> next) {
    auto fade = RefPtr<FadeScene>::adopt(new FadeScene);
    if (!next || !fade->init()) return nullptr;
    fade->duration_ = seconds;
    fade->next_ = std::move(next);
    return fade;
}

void FadeScene::onEnter() {
    Scene::onEnter();
    if (!next_->isRunning()) next_->onEnter();
    scheduleUpdate();
}

void FadeScene::onExit() {
    Scene::onExit();
    // Whatever follows takes its scene over as it runs; the others' time has come.
    for (const RefPtr<Scene>& scene : {old_, next_}) {
        if (!scene || !scene->isRunning() || Stage::get().runningScene() == scene.get()) continue;
        scene->onExit();
        scene->cleanup();
    }
    old_ = nullptr;
}

void FadeScene::update(float seconds) {
    // The first frame took as long as the next scene needed to load, and would swallow the fade.
    if (std::exchange(started_, true)) elapsed_ += seconds;
    // A scene asked for meanwhile, perhaps with a fade of its own around this one, comes in place of the next.
    const bool isLast = Stage::get().runningScene() == this && !Stage::get().isSwitching();
    if (elapsed_ >= duration_ && isLast) Stage::get().run(next_);
}

void FadeScene::visit(Renderer& renderer, const Mat4& parentTransform) {
    const float progress = duration_ > 0 ? std::min(elapsed_ / duration_, 1.0f) : 1;
    const bool sinking = progress < 0.5f;
    if (Scene* shown = sinking ? old_.get() : next_.get()) shown->visit(renderer, parentTransform);

    const float darkness = sinking ? progress * 2 : 2 - progress * 2;
    const Color4 black(0, 0, 0, static_cast<uint8_t>(255 * darkness));
    const Size& size = getContentSize();
    // Above all that the scenes draw, whatever their global z.
    const auto corners = renderer.quads(std::numeric_limits<float>::max(), {});
    for (size_t i = 0; i < 4; ++i)
        corners[i] = {{i % 2 ? size.width : 0, i / 2 ? size.height : 0, 0}, black, {}};
}

} // namespace engine
