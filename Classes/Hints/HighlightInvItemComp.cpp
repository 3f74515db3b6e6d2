#include "Classes/Hints/HighlightInvItemComp.h"

#include "Classes/Hints/ScrollInventoryComp.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Sessions/SessionServices.h"

using sessions::hud;

engine::RefPtr<HighlightInvItemComp> HighlightInvItemComp::create(const std::string& itemID) {
    const auto component = engine::RefPtr<HighlightInvItemComp>::adopt(new HighlightInvItemComp);
    component->setHighlightingItenID(itemID);
    return component;
}

void HighlightInvItemComp::setHighlightingItenID(const std::string& itemID) {
    if (itemID.empty()) return;
    itemID_ = itemID;
    setName(nameFor(itemID));
    held_ = InventorySystem::getInstance().getItemCount(itemID) > 0;
}

HintVisualComponentBase::Ptr HighlightInvItemComp::doVisualPreparation() {
    const auto scroll = ScrollInventoryComp::create();
    scroll->addInventoryItemsToScroll({itemID_});
    return scroll;
}

engine::Vec2 HighlightInvItemComp::getElementWorldPos() const { return hud()->getInvItemCellWorldPos(itemID_); }

void HighlightInvItemComp::onStartExecuting() {
    if (held_ && hud() && hud()->isIntentoryItemInVisibleArea(itemID_)) HighlightElementComp::onStartExecuting();
}
