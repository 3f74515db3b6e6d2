#include "Classes/Hints/ScrollInventoryComp.h"

#include "Classes/Sessions/SessionServices.h"

using sessions::hud;

bool ScrollInventoryComp::isScrollRequired() const {
    return hud() && std::ranges::any_of(items_, [](const std::string& item) { return !hud()->isIntentoryItemInVisibleArea(item); });
}

void ScrollInventoryComp::onStartExecuting() {
    constexpr float duration = 0.5f;
    if (!hud()) return;
    if (items_.size() == 1) hud()->scrollInventoryBarItemtoVisibleArea(items_.front(), duration);
    if (items_.size() > 1) hud()->scrollMultipleInventoryBarItemstoVisibleArea(items_, duration);
    // An action started after the bar's own ends after it, so that the items are in view by then.
    getComponentParentOverGUI()->runAction(engine::sequence(engine::delay(duration), engine::call([this] { onFinishExecuting(); })));
}
