#include "engine/ui/LoadingBar.h"

#include "engine/ui/Look.h"

namespace engine {

RefPtr<LoadingBar> LoadingBar::create(const Picture& picture, float percent) {
    auto bar = create();
    bar->setPercent(percent);
    return bar->setPicture(picture) ? bar : nullptr;
}

bool LoadingBar::init() {
    sprite_ = makeLook();
    if (!Widget::init()) return false;
    addProtectedChild(sprite_, lookZ);
    setScale9Enabled(true);
    return true;
}

bool LoadingBar::setPicture(const Picture& picture) {
    const bool shown = picture.showOn(*sprite_);
    refreshSize();
    return shown;
}

void LoadingBar::setScale9Enabled(bool enabled) {
    sprite_->setScale9Enabled(enabled);
    setSizeFromContent(!enabled);
}

void LoadingBar::setDirection(Direction direction) {
    direction_ = direction;
    fitContent();
}

void LoadingBar::setPercent(float percent) {
    percent_ = std::clamp(percent, 0.0f, 100.0f);
    fitContent();
}

void LoadingBar::fitContent() { showShare(*sprite_, getContentSize(), percent_ / 100, direction_ == Direction::Right); }

void LoadingBar::copyFrom(const Widget& other) {
    const auto& bar = static_cast<const LoadingBar&>(other);
    copyLook(*sprite_, *bar.sprite_);
    direction_ = bar.direction_;
    percent_ = bar.percent_;
    Widget::copyFrom(other);
}

} // namespace engine
