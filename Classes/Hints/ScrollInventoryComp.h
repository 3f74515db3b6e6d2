/*
 * Gathers item names, tells whether one of them lies outside the bar's visible area, and scrolls
 * to them. The names have to be in before the start, which reads the list.
 */
#pragma once

#include "Classes/Hints/HintVisualComponentBase.h"

// Scrolls the inventory bar to the items that a hint points at.
class ScrollInventoryComp : public HintVisualComponentBase {
public:
    static engine::RefPtr<ScrollInventoryComp> create() { return engine::RefPtr<ScrollInventoryComp>::adopt(new ScrollInventoryComp); }

    // A later batch goes ahead of the earlier ones: a, b and then c gives c, a, b.
    void addInventoryItemsToScroll(const std::vector<std::string>& items) { items_.insert(items_.begin(), items.begin(), items.end()); }
    const std::vector<std::string>& getInventoryItemsToScroll() const { return items_; }
    bool isScrollRequired() const;

private:
    ScrollInventoryComp() : HintVisualComponentBase(HINT_COMP_SCROLL_INVENTORY) {}

    void onStartExecuting() override;

    std::vector<std::string> items_;
};
