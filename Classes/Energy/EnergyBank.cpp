#include "Classes/Energy/EnergyBank.h"

bool EnergyBank::isEnergyBankFilled() { return false; }
void EnergyBank::setEnergy(int) {}
void EnergyBank::playAnimatedParticles() {}
void EnergyBank::onParentWindowStartClose() {}
