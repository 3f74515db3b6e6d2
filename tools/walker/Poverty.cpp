#include "tools/walker/Poverty.h"

#include "Classes/Gui/GuiManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "engine/scene/Stage.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"

namespace walker {

constexpr int dearest = 30; // what a single deed may cost
constexpr double tapsAgainAfter = 10;

bool Poverty::operator()() {
    const bool isRefused = GuiManager::getInstance().isWindowOpen("WND_NO_ENERGY");
    if (isRefused && !isRefused_) ++refusals_;
    if (isRefused_ && !isRefused) InventorySystem::getInstance().addEnergy(1 + static_cast<int>(chance_() % (2 * dearest)), eEnergyOperationType::SET_BY_DEBUG);
    isRefused_ = isRefused;

    // A room may stay locked until its last deed is paid for, which a tap anywhere tries again.
    const double now = player_.game().time();
    if (sight::locks().empty()) free_ = now;
    if (now - free_ < tapsAgainAfter) return false;
    free_ = now;
    player_.tapAt(engine::Stage::get().screen().getDesignSize().toVec() / 2);
    return true;
}

bool Poverty::isNear() { return InventorySystem::getInstance().getEnergy() < dearest; }

} // namespace walker
