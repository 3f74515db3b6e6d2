/*
 * Closes the popup on either button, after noting its memory as shown, and on continue queues the
 * pause menu with a parameter that tells it what to show.
 */
#include "Classes/Memories/Windows/MemStoryPopup.h"

#include "Classes/Data/ValueFields.h"
#include "Classes/Memories/Windows/MemoryWindows.h"

using namespace memoryWindows;

void MemStoryPopup::onStartOpening(const BValue& params) { readText(params.at("name"), memoryID_); }

void MemStoryPopup::onWidgetClickUp(engine::Widget* widget) {
    BaseWindow::onWidgetClickUp(widget);
    // The memory of MPT_Q leads to the menu's tutorial, the others straight to the memories.
    const bool isFirst = memoryID_ == MemoriesManager::getPopupNameFromType(MPT_Q);
    if (widget->getName() == "btn_close") closeMemStoryWindow({});
    if (widget->getName() == "btn_continue") closeMemStoryWindow({{isFirst ? "show_tutorial" : "open_memories", true}});
}

void MemStoryPopup::closeMemStoryWindow(const BValue::Map& params) {
    memories().addShownMemoryPopupID(memoryID_);
    closeThisWindow();
    if (!params.empty()) windows().addOpenWndAction("WND_PAUSE", params);
}

bool MemStoryPopup::handleBackButtonReleaseEvent() {
    // While the menu tutorial is still to be done, the back button is consumed without effect.
    if (!tutorials().isTutorialEnabled() || tutorials().isTutorialCompleted(menuTutorial)) closeThisWindow();
    return true;
}

const WindowClass<MemStoryPopup> memStoryPopupClass{MemoriesManager::isMemoryStoryPopupName};
