#include "Classes/Memories/Windows/MemoriesMapWindow.h"

#include "Classes/Memories/Windows/MemoryWindows.h"

using namespace memoryWindows;

namespace {

const std::string ticketButton = "btn_action_ticket", energyButton = "btn_action_energy", tutorialButton = "btn_action_ticket_tl";

int ticketPrice() { return inventory().getTicketsInfo().hoEnterPrice; }
bool isFirstRoundToCome() { return tutorials().isTutorialEnabled() && !tutorials().isTutorialCompleted(roundTutorial); }

} // namespace

// --- The play buttons: for tickets while there are enough, and else for energy

void MemoriesMapWindow::updatePlayButton() {
    const bool hasTickets = inventory().getTickets() >= ticketPrice();
    for (Name name : {ticketButton, energyButton}) {
        Node* button = part(name);
        if (!button) continue;
        button->setOpacity(firstEntryPending_ || mapState_ == ZOOMED_IN ? 0 : 255);
        button->setVisible(hasTickets == (name == ticketButton) && !isFirstRoundToCome());
        setButtonNumber(button, "lbl_count", name == ticketButton ? ticketPrice() : inventory().getHOEnterEnergyPrice());
    }
}

void MemoriesMapWindow::updatePlayButtons(Name track) {
    if (Node* button = isFirstRoundToCome() ? part(tutorialButton) : nullptr) {
        button->setOpacity(0);
        button->setVisible(true);
        playTrack(button, "map_fade_in");
    }
    for (Name name : {ticketButton, energyButton})
        if (Node* button = part(name); button && button->isVisible() && !track.empty()) playTrack(button, track);
}

// The button that has just been paid with stays as it is behind the slot machine.
void MemoriesMapWindow::onInventorySystemAddMemoryTickets(int, int) {
    if (!ticketsPaid_ && !isWindowOpen(storeWindow)) updatePlayButton();
}

// --- Before a round. A draw that is still to be played has been paid for.

void MemoriesMapWindow::openSlotMachineWindow(Name button) {
    BValue::Map params;
    if (button == tutorialButton) {
        tutorials().onPlayerAction();
    } else if (MemoriesManager::isLastMemoriesHOSessionCompleted() && button == ticketButton) {
        if (inventory().getTickets() < ticketPrice()) return;
        params["with_tickets"] = ticketsPaid_ = true;
        inventory().addMemoryTickets(-ticketPrice(), eMemoryTicketOperationType::ENTER_HO);
    } else if (MemoriesManager::isLastMemoriesHOSessionCompleted() && !inventory().payForMemoriesInteraction(eEnergyOperationType::PAY_FOR_ENTER_HO)) {
        return;
    }
    openWindow(slotMachineWindow, params);
}

// A result or a level that still waits comes first; the play button then leads to the draw.
void MemoriesMapWindow::checkSlotMachineWindow() {
    if (MemoriesManager::isLastMemoriesHOSessionCompleted() || resultPopupShown_ || MemoriesManager::getNotReceivedLevel() != 0) return;
    if (tutorials().isTutorialEnabled() && tutorials().isTutorialCompleted(roundTutorial) && !isTutorialRunning()) openSlotMachineWindow("");
}

// --- After a round

bool MemoriesMapWindow::isResultPopupUp() {
    return std::ranges::any_of(windows().getWindowsMap(), [](const auto& window) { return ResultPopup::named(window.first) && !window.second->checkState(WS_CLOSED); });
}

void MemoriesMapWindow::openHOResultPopup() {
    const eHOResult result = progress().getPendingHOResult();
    if ((result != HOR_WON && result != HOR_LOST) || isResultPopupUp() || std::exchange(resultPopupShown_, true)) return;
    windows().addOpenWndAction(ResultPopup{.won = result == HOR_WON, .lucky = progress().isLuckyItemTaken()}.id());
}

// --- Tutorials

void MemoriesMapWindow::tryRunTicketsOrHOTutorial() {
    if (firstEntryPending_) return;
    if (!tryRunTicketsTutorial()) tryRunHOTutorial();
    tryRunZoneUnlockTutorial();
}

// Once the last one is spent, and no popup is to come.
bool MemoriesMapWindow::tryRunTicketsTutorial() {
    if (tutorials().isTutorialCompleted(ticketsTutorial) || inventory().getTickets() >= 1 || isFirstRoundToCome()) return false;
    if (progress().getPendingHOResult() != HOR_NONE || MemoriesManager::getNotReceivedLevel() != 0 || !windows().checkWindowState(slotMachineWindow, WS_CLOSED)) return false;
    tutorials().runTutorial(ticketsTutorial);
    return true;
}

void MemoriesMapWindow::tryRunHOTutorial() {
    if (tutorials().isTutorialCompleted(menuTutorial) && !isTutorialRunning()) tutorials().runTutorial(roundTutorial);
}
