#include "tools/walker/Poverty.h"

#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "engine/scene/Stage.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"

namespace walker {

constexpr int dearest = 30; // what a single deed may cost
constexpr double tapsAgainAfter = 10;

bool Poverty::operator()() {
    const GuiManager& windows = GuiManager::getInstance();
    const bool isOffered = windows.isWindowOpen("WND_SPECIAL_OFFER"), isRefused = isOffered || windows.isWindowOpen("WND_NO_ENERGY");
    const bool isNews = std::exchange(isRefused_, isRefused) != isRefused;
    if (isNews && isRefused) ++refusals_;
    if (isNews && !isRefused) {
        InventorySystem& inventory = InventorySystem::getInstance();
        if (!isNear()) inventory.setEnergy(0, eEnergyOperationType::SET_BY_DEBUG); // a pack is soon spent
        inventory.addEnergy(1 + static_cast<int>(chance_() % (2 * dearest)), eEnergyOperationType::SET_BY_DEBUG);
    }
    if (isNews && isOffered && takesOffer()) return true;

    // A room may stay locked until its last deed is paid for, which a tap anywhere tries again.
    const double now = player_.game().time();
    if (sight::locks().empty()) free_ = now;
    if (now - free_ < tapsAgainAfter) return false;
    free_ = now;
    player_.tapAt(engine::Stage::get().screen().getDesignSize().toVec() / 2);
    return true;
}

// Or leaves it to the reflex that closes windows.
bool Poverty::takesOffer() {
    engine::Node* button = chance_() % 2 ? sight::find("btn_action", GuiManager::getInstance().findWindow("WND_SPECIAL_OFFER")) : nullptr;
    player_.game().pass(0.5); // a window that has just opened takes no touches yet
    const bool isTaken = button && player_.tapNode(*button);
    std::printf("  %.1f %s the special offer\n", player_.game().time(), isTaken ? "took" : "declined");
    return isTaken;
}

bool Poverty::isNear() { return InventorySystem::getInstance().getEnergy() < dearest; }

} // namespace walker
