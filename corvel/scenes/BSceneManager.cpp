/*
 * Keeps creators by name, makes scenes with them and hands the scenes to the stage. Opening a
 * scene closes the current one at once, yet the new one waits in pending_ until update() puts it
 * on the stage; only the first scene runs straight away. A name without a creator changes nothing.
 */
#include "corvel/scenes/BSceneManager.h"

#include "engine/core/Log.h"
#include "engine/scene/FadeScene.h"
#include "engine/scene/Stage.h"

using engine::RefPtr;
using engine::Scene;

std::vector<std::string> BSceneManager::getSceneNames() const {
    std::vector<std::string> names;
    for (const auto& [name, creator] : creators_) names.push_back(name);
    return names;
}

void BSceneManager::openScene(const std::string& name, const BValue& params, eSceneTransitionType transition) {
    const auto creator = creators_.find(name);
    if (creator == creators_.end()) return;
    // The parameters may be the closing scene's own.
    const BValue kept = params;
    if (current_) current_->close();
    RefPtr<BScene> scene = creator->second(kept);
    if (!scene) {
        engine::logError("[BSceneManager::openScene] \"%s\" made no scene", name.c_str());
        // The closed scene has lost its nodes; an empty one takes its place.
        scene = engine::make<BScene>(kept);
    }
    scene->setSceneName(name);
    if (current_) {
        // A later request before the next update() replaces this one.
        pending_ = std::move(scene);
        transition_ = transition;
        return;
    }
    current_ = std::move(scene);
    engine::Stage::get().run(current_);
    // current_ is set by now, so a scene opened from this hook becomes pending.
    current_->open();
}

RefPtr<Scene> BSceneManager::getNextSceneToReplace() const {
    constexpr float fadeTime = 0.5f;
    if (pending_ && transition_ == STT_FADE) return engine::FadeScene::create(fadeTime, pending_);
    return pending_;
}

void BSceneManager::reopenCurrentScene() {
    if (current_) openScene(std::string(current_->getSceneName()), current_->getSceneParams());
}

void BSceneManager::update(float) {
    if (!pending_) return;
    const RefPtr<BScene> old = current_;
    old->cleanup();
    engine::Stage::get().run(getNextSceneToReplace());
    // Emptied before open(), so that a scene requested from there is kept for the next update().
    current_ = std::exchange(pending_, nullptr);
    const RefPtr<BScene> opened = current_;
    opened->open();
}
