#include "tools/walker/Poverty.h"

#include "Classes/Gui/GuiManager.h"
#include "Classes/Inventory/InventorySystem.h"

namespace walker {

constexpr int dearest = 30; // what a single deed may cost

bool Poverty::operator()() {
    const bool isRefused = GuiManager::getInstance().isWindowOpen("WND_NO_ENERGY");
    if (isRefused && !isRefused_) ++refusals_;
    if (isRefused_ && !isRefused) InventorySystem::getInstance().addEnergy(1 + static_cast<int>(chance_() % (2 * dearest)), eEnergyOperationType::SET_BY_DEBUG);
    isRefused_ = isRefused;
    return false;
}

bool Poverty::isNear() { return InventorySystem::getInstance().getEnergy() < dearest; }

} // namespace walker
