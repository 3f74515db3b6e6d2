#include "Classes/Energy/NoEnergyWindow.h"

void NoEnergyWindow::setupGameplayView() {}
