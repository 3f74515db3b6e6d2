#include "engine/host/AlertBox.h"

#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/input/TextInput.h"
#include "engine/render/DrawNode.h"
#include "engine/render/Scale9Sprite.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"

#include <algorithm>

namespace engine {

namespace {

// In points of a screen that is 1536 high, whatever the design area's own height. A finger needs 160 or more.
constexpr float screenHeight = 1536, screenMargin = 50, widestPanel = 2400;
constexpr float margin = 90, gap = 56, buttonHeight = 170, narrowestButton = 520, buttonEnds = 130;
constexpr float titleSize = 88, answerSize = 60, largestText = 60, smallestText = 24, textStep = 6;

constexpr Color3 plain{255, 255, 255}, dimmed{150, 150, 150}; // the answers that aren't chosen
constexpr float pressedScale = 0.95f, chosenScale = 1.05f;

// A missing picture leaves the place empty.
RefPtr<Node> makePlate(const std::string& picture, const Size& size) {
    RefPtr<Node> plate = Node::create();
    if (const auto sprite = Scale9Sprite::create(picture)) {
        const Size whole = sprite->getContentSize();
        sprite->setCapInsets({whole.width * 0.4f, whole.height * 0.4f, whole.width * 0.2f, whole.height * 0.2f});
        plate = sprite;
    }
    plate->setContentSize(size);
    plate->setAnchorPoint({0.5f, 0.5f});
    plate->setCascadeColor(true);
    return plate;
}

RefPtr<Label> makeText(const std::string& text, const std::string& font, float size, const Color4& color, float width) {
    RefPtr<Label> label = Label::create(text, TrueTypeFont{font, size});
    if (!label) label = Label::create(text, SystemFont{"", size});
    label->setTextColor(color);
    label->setHorizontalAlignment(HorizontalAlign::Center);
    label->setMaxLineWidth(width);
    label->setAnchorPoint({0.5f, 0.5f});
    return label;
}

} // namespace

RefPtr<AlertBox> AlertBox::create(const Alert& alert, const AlertLook& look) {
    auto box = make<AlertBox>();
    box->lay(alert, look);
    return box;
}

void AlertBox::lay(const Alert& alert, const AlertLook& look) {
    const Size design = Stage::get().screen().getDesignSize();
    const float scale = design.height / screenHeight;
    const Size screen = design / scale;
    setContentSize(screen);
    setScale(scale);
    const auto shade = DrawNode::create();
    shade->drawSolidRect({}, screen.toVec(), {0, 0, 0, 0.3f});
    addChild(shade);

    // The answers come first: what room they leave is the text's.
    const float width = std::min(screen.width - 2 * screenMargin, widestPanel), inner = width - 2 * margin;
    const auto answers = Node::create();
    addButtons(*answers, alert, look, inner);
    const auto title = makeText(alert.title, look.titleFont, titleSize, look.titleColor, inner);
    const float titleHeight = alert.title.empty() ? 0 : title->getContentSize().height + gap;
    const float room = screen.height - 2 * (screenMargin + margin) - answers->getContentSize().height - gap - titleHeight;
    float size = largestText;
    auto message = makeText(alert.message, look.textFont, size, look.textColor, inner);
    while (message->getContentSize().height > room && size > smallestText)
        message = makeText(alert.message, look.textFont, size -= textStep, look.textColor, inner);

    const float textHeight = alert.message.empty() ? 0 : message->getContentSize().height + gap;
    const auto panel = makePlate(look.panel, {width, 2 * margin + titleHeight + textHeight + answers->getContentSize().height});
    panel->setPosition(screen.width / 2, screenMargin + panel->getContentSize().height / 2); // low, so that there is something to see above
    addChild(panel);
    float top = panel->getContentSize().height - margin;
    title->setPosition(width / 2, top - (titleHeight - gap) / 2);
    message->setPosition(width / 2, (top -= titleHeight) - (textHeight - gap) / 2);
    answers->setPosition(margin, margin);
    for (const RefPtr<Node>& part : std::initializer_list<RefPtr<Node>>{title, message, answers}) panel->addChild(part);

    panel->setScale(0.92f);
    panel->runAction(eased(Ease::BackOut, scaleTo(0.2, 1)));
}

// Side by side where they fit, else one below the other.
void AlertBox::addButtons(Node& place, const Alert& alert, const AlertLook& look, float width) {
    float inRow = -gap, widest = 0;
    for (const std::string& answer : alert.answers) {
        const auto label = makeText(answer, look.titleFont, answerSize, {255, 250, 235}, width - buttonEnds);
        const auto button = makePlate(buttons_.empty() ? look.firstButton : look.otherButton,
                                      {std::max(narrowestButton, label->getContentSize().width + buttonEnds), buttonHeight});
        button->addChild(label);
        place.addChild(button);
        buttons_.push_back(button.get());
        inRow += gap + button->getContentSize().width;
        widest = std::max(widest, button->getContentSize().width);
    }
    const bool fit = inRow <= width;
    const float step = buttonHeight + gap / 2;
    place.setContentSize({width, fit || buttons_.empty() ? buttonHeight : static_cast<float>(buttons_.size()) * step - gap / 2});
    Vec2 corner{(width - inRow) / 2, place.getContentSize().height - buttonHeight};
    for (Node* button : buttons_) {
        if (!fit) button->setContentSize({widest, buttonHeight});
        const Vec2 middle = button->getContentSize().toVec() / 2;
        button->setPosition(fit ? corner + middle : Vec2(width / 2, corner.y + middle.y));
        button->getChildren().front()->setPosition(middle);
        fit ? corner.x += button->getContentSize().width + gap : corner.y -= step;
    }
}

// --- The player

void AlertBox::onEnter() {
    Node::onEnter();
    TextInput::get().detach(TextInput::get().target());
    Stage::get().events().setSoleListener(this);
}

void AlertBox::onExit() {
    Stage::get().events().setSoleListener(nullptr);
    Node::onExit();
}

std::optional<size_t> AlertBox::buttonAt(const Vec2& location) const {
    for (size_t i = 0; i < buttons_.size(); ++i)
        if (Rect({}, buttons_[i]->getContentSize()).contains(buttons_[i]->convertToNodeSpace(location))) return i;
    return std::nullopt;
}

// While a finger is down, no other counts.
void AlertBox::onTouch(TouchPhase phase, long device, const Vec2& location) {
    if (finger_ ? device != finger_ : phase != TouchPhase::Began) return;
    if (phase == TouchPhase::Began) {
        finger_ = device;
        pressed_ = buttonAt(location);
        chosen_ = std::nullopt;
    } else if (phase != TouchPhase::Moved) {
        if (phase == TouchPhase::Ended && pressed_ && buttonAt(location) == pressed_) answer_ = pressed_;
        finger_ = std::nullopt;
        pressed_ = std::nullopt;
    }
    showState();
}

// A key answers when it is let go, as a finger does, so that the game behind never hears half of it.
void AlertBox::onKey(KeyCode key, bool pressed) {
    const bool gives = key == KeyCode::Enter || key == KeyCode::KeypadEnter || key == KeyCode::Space;
    const bool back = key == KeyCode::LeftArrow || key == KeyCode::UpArrow;
    const bool on = key == KeyCode::RightArrow || key == KeyCode::DownArrow || key == KeyCode::Tab;
    if (buttons_.empty() || (!gives && !back && !on)) return;
    if (!pressed) {
        if (gives && pressed_ && pressed_ == chosen_) answer_ = pressed_;
        pressed_ = std::nullopt;
    } else if (!chosen_) {
        chosen_ = 0; // the first key only shows where it would lead
    } else if (gives) {
        pressed_ = chosen_;
    } else {
        chosen_ = (*chosen_ + (on ? 1 : buttons_.size() - 1)) % buttons_.size();
    }
    showState();
}

void AlertBox::showState() {
    for (size_t i = 0; i < buttons_.size(); ++i) {
        buttons_[i]->setScale(pressed_ == i ? pressedScale : chosen_ == i ? chosenScale : 1);
        buttons_[i]->setColor(chosen_ && chosen_ != i ? dimmed : plain);
    }
}

} // namespace engine
