#pragma once

#include "engine/ui/Widget.h"

// Fills with the energy that the player spends, and pays it out in the sibling game.
class EnergyBank : public engine::Widget {
public:
    static bool isEnergyBankFilled();

    void setEnergy(int units);
    void playAnimatedParticles();
    void onParentWindowStartClose();
};
