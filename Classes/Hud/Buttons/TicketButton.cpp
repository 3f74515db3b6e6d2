#include "Classes/Hud/Buttons/TicketButton.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Director/TimeHelper.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Hud/Buttons/StoreShortcut.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Offers/StoreWindow.h"
#include "engine/text/Label.h"

#include <cmath>

TicketButton::TicketButton() : AudioProvider(AudioManager::getInstance()) {
    InventorySystem::getInstance().addInventorySystemListener(this);
    timer_.setListener(this);
}

TicketButton::~TicketButton() { InventorySystem::getInstance().delInventorySystemListener(this); }

void TicketButton::initTicketButton() {
    visual_.attach(*this);
    for (const char* icon : {"icon_full", "icon_empty"}) visual_.raisePart(icon);
    badge_.attach(getChildByName("ticket_count"));
    updateTicketTimer();
    updateLabel();
    setTouchCallback([this](Widget&, engine::TouchPhase phase) {
        if (phase == engine::TouchPhase::Began) playSpecSound(SSG_GUI, "GUI_TAP");
        if (phase != engine::TouchPhase::Ended) return;
        if (StoreWindow* store = storeShortcut::findOpenStore()) store->scrollToTicketsOffers();
        else storeShortcut::open("tickets", {"WND_MEMORIES_MENU"});
    });
}

void TicketButton::updateLabel() {
    stopCounting(badge_.getLabel());
    badge_.show(InventorySystem::getInstance().getTickets());
}

void TicketButton::updateIcon() {
    const bool any = InventorySystem::getInstance().getTickets() > 0;
    visual_.setPartVisible("icon_full", any);
    visual_.setPartVisible("icon_empty", !any);
}

void TicketButton::onInventorySystemAddMemoryTickets(int change, int tickets) {
    countPointsFromToForTime(badge_.getLabel(), tickets - change, change, 0.5f);
    updateTicketTimer();
}

void TicketButton::updateTicketTimer() {
    InventorySystem& inventory = InventorySystem::getInstance();
    // The check reports back here, also when it had nothing to give.
    if (checkingRestore_) return;
    const auto isMissing = [&] { return inventory.getTickets() < inventory.getTicketsInfo().maxFreeTickets; };
    if (isMissing() && inventory.getTicketRestoreTimeLeft() == 0) {
        checkingRestore_ = true;
        inventory.checkTicketsRestoreTime();
        checkingRestore_ = false;
    }

    updateIcon();
    if (Node* timer = getChildByName("ticket_timer")) timer->setVisible(isMissing());
    timer_.stop();
    if (!isMissing()) return;
    timer_.setCountdownTime(std::max(1.0f, static_cast<float>(inventory.getTicketRestoreTimeLeft())));
    timer_.start("TICKET_REFILL", 1);
    showTimeLeft();
}

void TicketButton::showTimeLeft() {
    auto* label = NodeHelper::getChild<engine::Label>("ticket_timer|lbl_time", this);
    if (label) label->setString(TimeHelper::getTimeStr(static_cast<int>(std::lround(timer_.getTimeLeft())), TimeHelper::TF_HOURS));
}
