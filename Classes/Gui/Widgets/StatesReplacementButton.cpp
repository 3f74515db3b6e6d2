#include "Classes/Gui/Widgets/StatesReplacementButton.h"

#include "Classes/Resources/SessionCreators.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"

namespace {

const SessionNode<StatesReplacementButton> statesButton{"STATES_REPLACEMENT_BUTTON"};

} // namespace

void StatesReplacementButton::onNodeSetup() {
    const std::pair<std::string_view, Look> looks[] = {{"NORMAL", Normal}, {"CLICKED", Pressed}, {"DISABLED", Disabled}};
    for (const auto& child : Children(getChildren()))
        for (const auto& [customID, look] : looks)
            if (child->getCustomID() == customID) replaceRenderer(look, engine::refCast<engine::Scale9Sprite>(child));
    setScale9Enabled(isScale9Enabled());
    refreshPressState();
    switchButtonState(isEnabled() ? NORMAL : DISABLED);
}

void StatesReplacementButton::replaceRenderer(Look look, engine::RefPtr<engine::Scale9Sprite> sprite) {
    if (!sprite) return;
    scales_[look] = sprite->getScale();
    sprite->setNodeExtListener(this);
    replaceLook(look, std::move(sprite));
}

void StatesReplacementButton::setAnimationEnabled(bool enabled) {
    animationEnabled_ = enabled;
    switchButtonState(isEnabled() ? NORMAL : DISABLED);
}

void StatesReplacementButton::switchButtonState(eButtonState state) {
    if (state_ == DISABLED)
        for (const Look look : {Normal, Pressed, Disabled}) getLook(look)->setScale(scales_[look]);
    if (state == PRESSING) crossFade(Normal, Pressed);
    if (state == RELEASING) crossFade(Pressed, Normal);
    state_ = state == PRESSING ? CLICKED : state == RELEASING ? NORMAL : state;
    if (state_ == NORMAL) showLook(Normal, Pressed);
    if (state_ == CLICKED) showLook(Pressed, Normal);
}

void StatesReplacementButton::crossFade(Look going, Look coming) {
    BGDManager& views = *BGameManager::getInstance()->getBGDManager();
    views.stopActionTrack(getLook(going), "show");
    views.stopActionTrack(getLook(coming), "hide");
    views.playActionTrack(getLook(going), "hide");
    views.playActionTrack(getLook(coming), "show");
}

void StatesReplacementButton::showLook(Look shown, Look fading) {
    getLook(fading)->setVisible(getLook(fading)->getNumberOfRunningActions() > 0);
    getLook(shown)->setVisible(true);
    getLook(Disabled)->setVisible(false);
    getLook(Normal)->setState(engine::Scale9Sprite::State::Normal);
}

void StatesReplacementButton::onPressStateChangedToNormal() {
    if (customSwitchLogic_) return;
    if (state_ == CLICKED) return switchButtonState(RELEASING);
    switchButtonState(NORMAL);
    Button::onPressStateChangedToNormal();
}

void StatesReplacementButton::onPressStateChangedToPressed() {
    if (!animationEnabled_ || customSwitchLogic_) return;
    // With a single look, that one sinks and comes back.
    const bool changes = hasPicture(Pressed) || BGameManager::getInstance()->getBGDManager()->createActionTrack(getLook(Normal), "hide");
    if (state_ == NORMAL && changes) return switchButtonState(PRESSING);
    Button::onPressStateChangedToPressed();
}

void StatesReplacementButton::onPressStateChangedToDisabled() {
    switchButtonState(DISABLED);
    Button::onPressStateChangedToDisabled();
}

void StatesReplacementButton::onNodeExtActionTrackCompleted(engine::NodeExt* node, const std::string& track) {
    engine::Node* clicked = getLook(Pressed);
    // The track that ends still counts.
    if (node == clicked && track == "hide" && clicked->getNumberOfRunningActions() == 1) clicked->setVisible(false);
}
