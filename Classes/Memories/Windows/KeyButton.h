#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Hud/Buttons/ButtonVisual.h"
#include "Classes/Inventory/InventorySystemListener.h"
#include "Classes/Inventory/PointsLblAnimator.h"
#include "engine/ui/Widget.h"

// Shows on the memories' map how many keys the player has, or a mark where they would buy a zone; and switches to the zones' prices.
class KeyButton : public engine::Widget, public InventorySystemListener, public AudioProvider, public PointsLblAnimator {
public:
    KeyButton();

    void initKeyButton();
    void updateLabel();
    void setHorizontalOffset(float offset) { setPositionX(restX_ + offset); }
    // The mark in place of the count.
    void setNotificationActive(bool active);
    // Beside the prices it is always the count.
    void setNotificationActiveInside() { setNotificationActive(false); }

private:
    ~KeyButton() override;

    engine::Label* getLabel();
    void onInventorySystemAddMemoryKeys(int change, int keys) override { countPointsFromToForTime(getLabel(), keys - change, change, 0.5f); }
    void onPressStateChangedToNormal() override { visual_.untapAction(); }
    void onPressStateChangedToPressed() override { visual_.tapAction(); }

    ButtonVisual visual_;
    float restX_ = 0;
};
