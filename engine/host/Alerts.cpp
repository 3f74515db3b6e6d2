#include "engine/host/Alerts.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Stage.h"

#include <algorithm>

namespace engine {

namespace {
RefPtr<Scene> makeScenery(const std::string& picture) {
    const auto scene = Scene::create();
    const auto sprite = Sprite::create(picture);
    if (!sprite) return scene;
    const Size screen = scene->getContentSize(), size = sprite->getContentSize();
    sprite->setPosition(screen.toVec() / 2);
    sprite->setScale(std::max(screen.width / size.width, screen.height / size.height));
    scene->addChild(sprite);
    return scene;
}
} // namespace

Alerts& Alerts::get() {
    static auto* const alerts = new Alerts; // threads may still wait while the process ends
    return *alerts;
}

bool Alerts::setLook(const AlertLook& look) {
    const std::string files[] = {look.panel, look.firstButton, look.otherButton, look.titleFont, look.textFont, look.scenery};
    const std::lock_guard guard(lock_);
    look_ = look;
    hasLook_ = std::ranges::all_of(files, [](const std::string& file) { return Files::get().exists(file); });
    if (!hasLook_) log("[Alerts] pictures or fonts are missing: the desktop shows alerts in its own way");
    return hasLook_;
}

std::optional<size_t> Alerts::ask(const Alert& alert) {
    std::unique_lock guard(lock_);
    if (!hasLook_ || !isDrawing_) return std::nullopt;
    Question question{alert, {}};
    questions_.push_back(&question);
    answered_.wait(guard, [&] { return question.answer.has_value(); });
    return question.answer;
}

void Alerts::frame() {
    const std::lock_guard guard(lock_);
    isDrawing_ = true;
    Stage& stage = Stage::get();
    if (box_ && box_->getAnswer()) {
        questions_.front()->answer = box_->getAnswer();
        questions_.pop_front();
        answered_.notify_all();
        box_ = nullptr;
        stage.setOverlay(nullptr);
    }
    if (!box_ && !questions_.empty()) {
        if (!stage.runningScene()) stage.run(makeScenery(look_.scenery));
        box_ = AlertBox::create(questions_.front()->alert, look_);
    }
    if (box_ && stage.overlay() != box_.get()) stage.setOverlay(box_); // the game may have cleared it
}

} // namespace engine
