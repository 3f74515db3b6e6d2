#pragma once

#include "engine/ui/Button.h"

#include <array>

// A button whose looks are nine-slice children of its view, with the custom ids "NORMAL", "CLICKED" and "DISABLED".
// Pressing plays the track "hide" on the look that goes and "show" on the one that comes.
class StatesReplacementButton : public engine::Button, private engine::NodeExtListener {
public:
    // Pressing and releasing only pass by, on the way to the next.
    enum eButtonState { DISABLED, NORMAL, PRESSING, CLICKED, RELEASING };

    void switchButtonState(eButtonState state);
    eButtonState getCurrentState() const { return state_; }
    // Presses leave the looks alone; the owner switches them.
    void setCustomSwitchLogic(bool custom) { customSwitchLogic_ = custom; }
    void setAnimationEnabled(bool enabled);
    void replaceRenderer(Look look, engine::RefPtr<engine::Scale9Sprite> sprite);

    void onNodeSetup() override;

protected:
    void onPressStateChangedToNormal() override;
    void onPressStateChangedToPressed() override;
    void onPressStateChangedToDisabled() override;

private:
    void onNodeExtActionTrackCompleted(engine::NodeExt* node, const std::string& track) override;
    void crossFade(Look going, Look coming);
    void showLook(Look shown, Look fading);

    std::array<float, 3> scales_{1, 1, 1}; // of the looks, as the view has them
    eButtonState state_ = DISABLED;
    bool animationEnabled_ = true, customSwitchLogic_ = false;
};
