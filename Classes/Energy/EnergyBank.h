#pragma once

#include "engine/ui/Widget.h"

// Fills with the energy that the player spends, and pays it out in the sibling game.
class EnergyBank : public engine::Widget {
public:
    static bool isEnergyBankFilled();
    // Leads to the sibling game, or with download to its page in the store, and reports from which screen.
    static void visitSibling(bool download, const std::string& screenType, const std::string& screenID);
    static void reportButton(const std::string& screenType, const std::string& screenID, const std::string& buttonID);
    static void reportScreen(const std::string& screenID);

    void onNodeSetup() override;
    void setEnergy(int units);
    void playAnimatedParticles() { playOnOpenSafes("show"); }
    void onParentWindowStartClose() { playOnOpenSafes("hide"); }

private:
    void playOnOpenSafes(const std::string& track);
};
