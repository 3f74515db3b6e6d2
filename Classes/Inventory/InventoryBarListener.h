#pragma once

#include "engine/core/Geometry.h"

#include <string>
#include <vector>

// Hears what happens to the items of the inventory bar, and to the window that presents a received one.
class InventoryBarListener {
public:
    virtual void onOpenInvItemCloseup(const std::string& itemID, const std::string& closeupID, const engine::Vec2& position) {} // never told
    // The points to try, in the world: the finger, then the item's picture.
    virtual void onDropInvItem(const std::string& itemID, int count, const std::vector<engine::Vec2>& points) {}
    // Of an item that arrives, and of one that flies back after a drag.
    virtual void onIBItemFlyStart(const std::string& itemID, const engine::Vec2& start) {}
    virtual void onAddingIBItemFlyFinish(const std::string& itemID, const engine::Vec2& end) {}
    // It has settled in its cell.
    virtual void onIBItemAdded(const std::string& itemID) {}
    virtual void onIBItemDeleted(const std::string& itemID) {} // never told
    virtual void onStartDraggItem() {}
    virtual void onFinishDraggItem(const std::string& itemID) {}
    virtual void onItemReceivedWndOpening() {}
    virtual void onItemReceivedWndStartClosing() {}
    virtual void onItemReceivedWndClosed() {}

protected:
    ~InventoryBarListener() = default;
};
