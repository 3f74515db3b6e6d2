#pragma once

#include "Classes/Gui/Locks/LockersTracker.h"
#include "Classes/Inventory/PointsLblAnimator.h"
#include "engine/ui/Widget.h"

#include <optional>

class NodeCloner;

// The HUD's energy: a number and a bar that count along, and a button into the store.
class EnergyBar : public engine::Widget, public PointsLblAnimator, public LockersTracker {
public:
    void onNodeSetup() override;

    void setEnergy(int energy);
    // Both count to the new total.
    void addEnergy(int amount, int total) { count(total - amount, amount); }
    void useEnergy(int amount, int total) { count(total + amount, -amount); }
    // How long the next count takes.
    void setTimeForNextAction(float seconds);
    void runRestoreAnim();
    // The energy bank's letter shows only while its reward waits.
    void setMailButtonEnabled(bool enabled);

    std::string onLabelUpdate(engine::Label* label, int base, int progress) override;
    void onLocked() override { setTouchEnabled(false); }
    void onUnlocked() override;

protected:
    void onPressStateChangedToPressed() override { press(true); }
    void onPressStateChangedToNormal() override { press(false); }

private:
    engine::Label* label() const;
    void fill(int energy);
    void count(int from, int difference);
    void press(bool down);
    void onMailButtonPressed();

    engine::WeakPtr<engine::Node> visual_;
    engine::WeakPtr<NodeCloner> visualCopy_;
    std::optional<float> nextCountTime_;
    bool pressed_ = false;
};
