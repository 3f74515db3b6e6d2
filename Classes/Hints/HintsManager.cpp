/*
 * Charges the inventory for a hint, passes the request to the service in charge, and restores the
 * charge when that service has nothing to show.
 */
#include "Classes/Hints/HintsManager.h"

#include "Classes/Hints/ComponentsCompositeHint.h"
#include "Classes/Inventory/InventorySystem.h"

bool HintsManager::generateHint() {
    InventorySystem& inventory = InventorySystem::getInstance();
    // Read before useHint() can change it: with 3 owned and nothing to show, the amount is set
    // back to 3.
    const int owned = inventory.getHintsAmount();
    if (!inventory.useHint()) return false;
    if (inCharge_->generateHint()) return true;
    inventory.setHintsAmount(owned, eHintsOperationType::USE_HINT);
    inventory.finishHintReload();
    return false;
}

void HintsManager::setHintsService(HintsServiceBase* service) {
    if (!service) return;
    story_.interruptProcessingHint(); // another scene has come, perhaps without the last one's closing
    inCharge_ = service;
}

eHintType HintsManager::getHintTypeFromStr(std::string_view name) {
    if (name == "COMPONENTS_COMPOSITE") return HT_COMPONENTS_COMPOSITE;
    return name == "SCENE_LOGIC_HINT" ? HT_SCENE_LOGIC : HT_NONE;
}

eHintComponentType HintsManager::getHintComponentTypeFromStr(std::string_view name) { return ComponentsCompositeHint::getComponentEnumFromStr(name); }
