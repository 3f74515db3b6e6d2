#include "engine/ui/Button.h"

#include "engine/actions/Changes.h"
#include "engine/ui/Fonts.h"
#include "engine/ui/Look.h"

namespace engine {

namespace {
constexpr double zoomSeconds = 0.05;
constexpr int zoomTag = 0x7a6f6f6d; // so that it stops no action of the look's own
} // namespace

RefPtr<Button> Button::create(const Picture& normal, const Picture& pressed, const Picture& disabled) {
    auto button = create();
    if (!button->setPicture(Normal, normal)) return nullptr;
    button->setPicture(Pressed, pressed);
    button->setPicture(Disabled, disabled);
    return button;
}

bool Button::init() {
    for (LookPart& look : looks_) look.sprite = makeLook();
    if (!Widget::init()) return false;
    for (const LookPart& look : looks_) addProtectedChild(look.sprite, lookZ);
    show(Normal);
    setTouchEnabled(true);
    return true;
}

// --- Looks

bool Button::setPicture(Look look, const Picture& picture) {
    LookPart& part = looks_[look];
    const bool shown = picture.showOn(*part.sprite);
    part.size = part.sprite->getUntrimmedSize();
    refreshSize();
    show(!isBright() ? Disabled : getBrightStyle() == BrightStyle::Highlight ? Pressed : Normal);
    return shown;
}

void Button::replaceLook(Look look, RefPtr<Scale9Sprite> sprite) {
    LookPart& part = looks_[look];
    if (!sprite || sprite == part.sprite) return;
    sprite->removeFromParent(false);
    part.sprite->removeFromParent();
    part.scale = {sprite->getScaleX(), sprite->getScaleY()};
    const Size size = sprite->getContentSize();
    part.size = {size.width * part.scale.x, size.height * part.scale.y};
    sprite->setVisible(part.sprite->isVisible());
    part.sprite = sprite;
    addProtectedChild(std::move(sprite), lookZ);
    refreshSize();
}

void Button::setScale9Enabled(bool enabled) {
    scale9_ = enabled;
    for (const LookPart& look : looks_) look.sprite->setScale9Enabled(enabled);
    setSizeFromContent(!enabled);
}

void Button::fitContent() {
    const Size& size = getContentSize();
    for (const LookPart& look : looks_) {
        // Left to their own size, the pictures of a button may differ.
        const Size shown = isSizeFromContent() && look.size != Size() ? look.size : size;
        look.sprite->setPosition(size.toVec() / 2);
        look.sprite->setAnchorPoint({0.5f, 0.5f});
        if (look.scale.x != 0 && look.scale.y != 0) look.sprite->setContentSize({shown.width / look.scale.x, shown.height / look.scale.y});
    }
    if (title_) title_->setPosition(size.toVec() / 2);
}

void Button::show(Look look) {
    const Look shown = hasPicture(look) ? look : Normal;
    for (const LookPart& part : looks_) part.sprite->setVisible(part.sprite == looks_[shown].sprite);
    const bool grey = look == Disabled && shown == Normal;
    looks_[Normal].sprite->setState(grey ? Scale9Sprite::State::Grey : Scale9Sprite::State::Normal);
}

void Button::onPressStateChangedToNormal() {
    show(Normal);
    zoomTo(1);
}

void Button::onPressStateChangedToPressed() {
    show(Pressed);
    zoomTo(1 + zoomScale_);
}

void Button::onPressStateChangedToDisabled() {
    show(Disabled);
    zoomTo(1);
}

void Button::zoomTo(float factor) {
    if (!zooms_) return;
    const auto zoom = [&](Node& node, Vec2 scale) {
        node.stopActionByTag(zoomTag);
        const Vec2 target = scale * factor;
        if (Vec2(node.getScaleX(), node.getScaleY()) == target) return;
        if (!isRunning()) {
            node.setScaleX(target.x);
            return node.setScaleY(target.y);
        }
        auto action = scaleTo(zoomSeconds, target.x, target.y);
        action->setTag(zoomTag);
        node.runAction(action);
    };
    for (const LookPart& look : looks_) zoom(*look.sprite, look.scale);
    if (title_) zoom(*title_, {1, 1});
}

void Button::onExit() {
    Widget::onExit();
    // Removing a button stops its zoom half-way.
    zoomTo(isBright() && getBrightStyle() == BrightStyle::Highlight ? 1 + zoomScale_ : 1);
}

// --- Title

Label& Button::getTitleLabel() {
    if (title_) return *title_;
    title_ = Label::create();
    title_->setAnchorPoint({0.5f, 0.5f});
    addProtectedChild(title_, lookZ + 1);
    fitContent();
    return *title_;
}

void Button::setTitle(const std::string& text) {
    if (getTitleLabel().getKind() == Label::Kind::None) setTitleFont("", 24);
    title_->setString(text);
}

std::string Button::getTitle() const { return title_ ? title_->getString() : ""; }

void Button::setTitleFont(const std::string& name, float size) { setFont(getTitleLabel(), name, size); }

void Button::copyFrom(const Widget& other) {
    const auto& button = static_cast<const Button&>(other);
    for (size_t i = 0; i < looks_.size(); ++i) {
        copyLook(*looks_[i].sprite, *button.looks_[i].sprite);
        looks_[i].size = button.looks_[i].size;
        looks_[i].scale = button.looks_[i].scale;
        looks_[i].sprite->setScaleX(looks_[i].scale.x);
        looks_[i].sprite->setScaleY(looks_[i].scale.y);
    }
    scale9_ = button.scale9_;
    zooms_ = button.zooms_;
    zoomScale_ = button.zoomScale_;
    if (button.title_) {
        setTitleFont(button.title_->getFontName(), button.title_->getFontSize());
        setTitle(button.getTitle());
        title_->setTextColor(button.title_->getTextColor());
    }
    Widget::copyFrom(other);
}

} // namespace engine
