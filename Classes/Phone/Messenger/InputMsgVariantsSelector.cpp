#include "Classes/Phone/Messenger/InputMsgVariantsSelector.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Inventory/InventorySystem.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/text/Label.h"
#include "engine/ui/LoadingBar.h"

using namespace engine;
using namespace phone;
using enum eVariantsSelectorState;

namespace {

constexpr int moveTag = 1, fadeTag = 3;
constexpr float minimumFill = 4, fillPerSecond = 400;

float gap() { return ofScreenHeight(0.03f); }
float textMargin() { return ofScreenHeight(0.026f); }

const GuiLayerClass<InputMsgVariantsSelector> selectorClass{"variants_selector"};

} // namespace

void InputMsgVariantsSelector::onSetupCompleted() {
    scheduleUpdate();
    startPosition_ = getPosition();
    playTrack(child(this, "placeholder_text|cursor"), "blink");
    setTextFieldFillType(eVariantsSelectorTextFieldFillType::PLACEHOLDER);
    if (auto* field = child<Widget>(this, "text_field")) {
        field->setTouchEnabled(true);
        field->setTouchCallback([this](Widget&, TouchPhase) {
            if (selectorListener_) selectorListener_->onTextFieldTouched();
        });
    }
}

void InputMsgVariantsSelector::setTextFieldFillType(eVariantsSelectorTextFieldFillType look) {
    show(this, "placeholder_text", look == eVariantsSelectorTextFieldFillType::PLACEHOLDER);
    show(this, "disable_back", look == eVariantsSelectorTextFieldFillType::DISABLED);
}

void InputMsgVariantsSelector::fillVariants(const std::map<int, sInputMsgVariant>& variants) {
    for (const auto& [id, button] : std::exchange(buttons_, {})) button.widget->removeFromParent();
    buttonsHeight_ = 0;
    const float count = static_cast<float>(std::max<size_t>(variants.size(), 1)), width = (getContentSize().width - gap() * (count + 1)) / count;
    for (const auto& [id, variant] : variants) {
        const auto widget = templates_.create<Widget>("variant_tmp_btn", this);
        if (!widget) continue;
        widget->setTag(id);
        widget->setCustomID(variant.msgStrId);
        widget->setTouchEnabled(false);
        auto* label = child<Label>(widget.get(), "var_text");
        if (label) {
            label->setHorizontalAlignment(HorizontalAlign::Center);
            label->setDimensions({0, label->getDimensions().height});
            setWrappedText(*label, variant.msgStrId, width - 2 * textMargin());
        }
        buttonsHeight_ = std::max(buttonsHeight_, (label ? label->getContentSize().height : 0) + 2 * textMargin());
        buttons_.emplace(id, sVariantBtnInfo{widget.get(), child<LoadingBar>(widget.get(), "selection")});
    }

    const Size size(width, buttonsHeight_);
    for (float x = gap() + width / 2; auto& [id, button] : buttons_) {
        button.widget->setContentSize(size);
        button.widget->setPosition(std::exchange(x, x + width + gap()), 0);
        if (button.bar) button.bar->setContentSize(size);
        if (Node* label = child(button.widget, "var_text")) label->setPosition(size.toVec() / 2);
        button.set(sVariantBtnInfo::IDLE, 0);
    }
    // It fills the selector, also as that sinks back after a reply.
    if (Node* ground = child(this, "disable_back")) ground->setContentSize({ground->getContentSize().width, getContentSize().height + getSelectorMoveShift()});
}

// --- Coming and going

float InputMsgVariantsSelector::getSelectorMoveShift() const { return std::max(buttonsHeight_ + 2 * gap() - getContentSize().height, 0.0f); }

void InputMsgVariantsSelector::setState(eVariantsSelectorState state) {
    state_ = state;
    for (const auto& [id, button] : buttons_) button.widget->setTouchEnabled(state == SHOWN);
    if (selectorListener_) selectorListener_->onVariantSelectorChangeState(state);
}

void InputMsgVariantsSelector::fadeTextField(float seconds, uint8_t opacity) {
    for (const char* name : {"placeholder_text", "disable_back"}) runAnew(child(this, name), fadeTag, fadeTo(seconds, opacity));
    runAnew(child(this, "hold_hint"), fadeTag, fadeTo(seconds, static_cast<uint8_t>(255 - opacity)));
}

void InputMsgVariantsSelector::showVariantsBtns(float seconds) {
    if (state_ != HIDDEN) return;
    setState(SHOWING);
    for (const auto& [id, button] : buttons_) runAnew(button.widget, moveTag, moveTo(seconds, {button.widget->getPositionX(), getContentSize().height - gap()}));
    runAnew(this, moveTag, moveTo(seconds, startPosition_ + Vec2(0, getSelectorMoveShift())));
    fadeTextField(seconds, 0);
    after(*this, seconds, [this] { setState(SHOWN); });
}

void InputMsgVariantsSelector::hideVariantsBtns(float seconds, float wait) {
    if (state_ != SHOWN) return;
    setState(HIDING);
    for (const auto& [id, button] : buttons_) runAnew(button.widget, fadeTag, fadeOut(seconds));
    runAnew(this, moveTag, sequence(delay(wait), moveTo(seconds, startPosition_)));
    fadeTextField(seconds, 255);
    after(*this, seconds, [this] { setState(HIDDEN); });
}

void InputMsgVariantsSelector::reset() {
    stopAllActions();
    state_ = HIDDEN;
    fillVariants({});
    setPosition(startPosition_);
    fadeTextField(0, 255);
}

// --- Holding a button. One from which the finger slides off goes on filling.

void InputMsgVariantsSelector::sVariantBtnInfo::set(State newState, float percent) {
    state = newState;
    fill = percent;
    if (!bar) return;
    bar->setVisible(state != IDLE);
    bar->setPercent(fill);
}

void InputMsgVariantsSelector::onWidgetClickDown(Widget* widget) {
    for (auto& [id, button] : buttons_) {
        if (button.widget != widget) {
            button.set(sVariantBtnInfo::IDLE, 0);
        } else if (button.state == sVariantBtnInfo::IDLE || button.state == sVariantBtnInfo::RELEASING) {
            button.set(sVariantBtnInfo::PRESSING, std::max(button.fill, minimumFill));
            if (selectorListener_) selectorListener_->onVariantSelectionStarted(id);
        }
    }
}

void InputMsgVariantsSelector::onWidgetClickUp(Widget* widget) {
    const auto found = buttons_.find(widget->getTag());
    if (found == buttons_.end() || found->second.state != sVariantBtnInfo::PRESSING) return;
    found->second.state = sVariantBtnInfo::RELEASING;
    if (selectorListener_) selectorListener_->onVariantSelectionCanceled();
}

void InputMsgVariantsSelector::update(float seconds) {
    const float step = seconds * fillPerSecond;
    for (auto& [id, button] : buttons_) {
        if (button.state == sVariantBtnInfo::RELEASING) button.set(button.fill - step > minimumFill ? button.state : sVariantBtnInfo::IDLE, button.fill - step);
        if (button.state != sVariantBtnInfo::PRESSING) continue;
        button.set(button.state, std::min(button.fill + step, 100.0f));
        if (button.fill < 100) return;
        button.state = InventorySystem::getInstance().payForMessage() ? sVariantBtnInfo::FILLED : sVariantBtnInfo::RELEASING;
        // The listener may build the buttons anew.
        if (selectorListener_) button.state == sVariantBtnInfo::FILLED ? selectorListener_->onVariantSelected(id) : selectorListener_->onVariantNotPaid();
        return;
    }
}
