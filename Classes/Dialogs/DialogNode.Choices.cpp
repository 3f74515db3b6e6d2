#include "Classes/Dialogs/DialogNode.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Inventory/PaymentSystem.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/text/Label.h"
#include "engine/ui/Widget.h"

namespace {

constexpr int fillTag = 11;
constexpr float fillHeadStart = 0.3f; // of the button's width: the touch shows at once

void runFillAction(engine::Node* node, engine::RefPtr<engine::Action> action) {
    action->setTag(fillTag);
    if (node) node->runAction(std::move(action));
}

} // namespace

const sDialogSpeechChoiceInfo* DialogNode::getSelectedChoice() const {
    return speech_ && selectedChoice_ < speech_->choices.size() ? &speech_->choices[selectedChoice_] : nullptr;
}

bool DialogNode::isDialogChoicePaid() {
    if (!payment_ || speech_->choices.size() != choices_.size()) return false;
    for (size_t i = 0; i < choices_.size(); ++i) {
        if (!payment_->isDialogChoicePaid(dialogID_, speech_->choices[i].id)) continue;
        selectedChoice_ = i;
        return true;
    }
    return false;
}

void DialogNode::setupChoicePath() {
    setDialogState(DS_NEXT_LINE);
    setupLine(getSelectedChoice()->next);
}

void DialogNode::replaySound(const std::string& sound) {
    stopSpecSound(SSG_GUI, sound);
    playSpecSound(SSG_GUI, sound);
}

// --- The buttons come and go

void DialogNode::showButtons() {
    const engine::RefPtr alive(this);
    const size_t count = std::min(speech_->choices.size(), choices_.size());
    for (size_t i = 0; i < count; ++i)
        if (auto* label = choices_[i].button ? dynamic_cast<engine::Label*>(choices_[i].button->getChildByName("label")) : nullptr)
            label->setString(speech_->choices[i].text);
    setDialogState(DS_CHOICES);
    tell(&DialogNodeListener::onDialogChoicesStartToShow, this, dialogID_, speech_);
    if (state_ != DS_CHOICES) return;

    replaySound("UI_CHOICE_APPEAR");
    for (size_t i = 0; i < count; ++i) {
        if (!choices_[i].button) continue;
        choices_[i].button->setOpacity(0);
        choices_[i].button->setVisible(!choicesCovered_);
    }
    playNodeActionTrack(container_.node.get(), "choice_btns_show");
    tell(&DialogNodeListener::onDialogShowNextSpeech, this, speech_);
}

void DialogNode::setChoicesCovered(bool covered) {
    releaseChoice();
    choicesCovered_ = covered;
    if (state_ != DS_CHOICES) return;
    for (size_t i = 0; i < std::min(speech_->choices.size(), choices_.size()); ++i)
        if (choices_[i].button) choices_[i].button->setVisible(!covered);
}

void DialogNode::hideButtons() {
    if (const sNodeParams& other = choices_[1 - selectedChoice_].button) other->setVisible(false);
    setButtonsTouchEnabled(false);
    selected_ = holding_ = false;
    playNodeActionTrack(container_.node.get(), "choice_made");
}

void DialogNode::resetButtonsState() {
    buttonStopActions();
    holding_ = false;
    for (const auto& [button, fill] : choices_) {
        if (!button) continue;
        button->setVisible(false);
        button->setPosition(button.position);
        button->setScale(button.scale);
        if (engine::Node* label = button->getChildByName("label")) label->setScale(1);
        if (fill) fill->setContentSize(fill.size);
    }
}

void DialogNode::setButtonsTouchEnabled(bool enabled) {
    for (const sChoiceButton& choice : choices_)
        if (choice.button) static_cast<engine::Widget&>(*choice.button.node).setTouchEnabled(enabled);
}

// --- Holding one

void DialogNode::onChoiceButtonTouched(engine::Widget& button, engine::TouchPhase phase) {
    if (state_ != DS_CHOICES || actionCount_ > 0 || phase == engine::TouchPhase::Moved) return;
    if (phase != engine::TouchPhase::Began) return releaseChoice();
    const engine::RefPtr alive(this);
    selectedChoice_ = static_cast<size_t>(button.getTag());
    holding_ = true;
    playSpecSound(SSG_GUI, "GUI_TAP");
    buttonStopActions();
    tell(&DialogNodeListener::onDialogChoiceStart);
    if (holding_) buttonFilling();
}

void DialogNode::releaseChoice() {
    if (selected_ || !std::exchange(holding_, false)) return;
    const engine::RefPtr alive(this);
    buttonStopActions();
    tell(&DialogNodeListener::onDialogChoiceUnfinished, choices_[selectedChoice_].button.node.get(), choices_[1 - selectedChoice_].button.node.get());
    buttonClearing();
}

void DialogNode::buttonStopActions() {
    for (const auto& [button, fill] : choices_) {
        if (button) button->stopAllActionsByTag(fillTag);
        if (fill) fill->stopAllActionsByTag(fillTag);
    }
}

// It goes on from where it has shrunk back to.
void DialogNode::buttonFilling() {
    const auto& [button, fill] = choices_[selectedChoice_];
    const float start = fill.size.width + fillHeadStart * button.size.width, full = fill.size.width + button.size.width;
    const float width = fill ? std::max(fill->getContentSize().width, start) : start;
    buttonClearingEmmediately();

    const float seconds = full > start ? DataManager::getInstance().getGameMainInfo().dialogButtonFillTime * (full - width) / (full - start) : 0;
    runFillAction(choices_[1 - selectedChoice_].button.node.get(), engine::fadeOut(seconds));
    runFillAction(button.node.get(), engine::sequence(engine::delay(seconds), engine::call([this] { fixedButtonSelect(); })));
    if (!fill) return;
    fill->setContentSize({width, fill.size.height});
    runFillAction(fill.node.get(), engine::resizeTo(seconds, {full, fill.size.height}));
}

void DialogNode::buttonClearing() {
    const auto& [button, fill] = choices_[selectedChoice_];
    const float filled = fill && button.size.width > 0 ? (fill->getContentSize().width - fill.size.width) / button.size.width : 0;
    const float seconds = DataManager::getInstance().getGameMainInfo().dialogButtonClearTime * filled;
    runFillAction(choices_[1 - selectedChoice_].button.node.get(), engine::fadeIn(seconds));
    runFillAction(fill.node.get(), engine::resizeTo(seconds, fill.size));
}

void DialogNode::buttonClearingEmmediately() {
    for (const auto& [button, fill] : choices_) {
        if (button) button->setOpacity(255);
        if (fill) fill->setContentSize(fill.size);
    }
}

// --- Taking it

void DialogNode::setIsSelected(bool selected) {
    const sDialogSpeechChoiceInfo* choice = getSelectedChoice();
    selected_ = selected && (!payment_ || payment_->payForDialogChoice(dialogID_, choice ? choice->id : std::string()));
}

void DialogNode::fixedButtonSelect() {
    const engine::RefPtr alive(this);
    holding_ = false; // also where it can't be paid for: nobody has let go too early
    setIsSelected(true);
    buttonStopActions();
    if (!selected_) return buttonClearingEmmediately();

    const auto& [button, fill] = choices_[selectedChoice_];
    if (fill) fill->setContentSize({fill.size.width + button.size.width, fill.size.height});
    const sDialogSpeechChoiceInfo& choice = *getSelectedChoice();
    tell(&DialogNodeListener::onDialogChoiceFinish);
    tell(&DialogNodeListener::onDialogChoiceSelected, this, dialogID_, choice.id, choice.dependent);
    replaySound("UI_CHOICE_MADE");
    hideButtons();
}
