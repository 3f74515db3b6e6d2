// The list of doors, the safe's screen, and the slider that each has.
#include "Classes/Rooms/CH12/CH12_CU_OpenRazore.h"

#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "engine/ui/Widget.h"

const SessionLogic* CH12_CU_OpenRazore::room() const {
    const GameContainer* scene = getContainer()->getPrevContainer();
    return scene ? dynamic_cast<const SessionLogic*>(scene->getContainerDelegate()) : nullptr;
}

// --- The doors

void CH12_CU_OpenRazore::initRecordsScrollView() {
    if (room() && doors_.build(*room(), nodeOf("screen_doors/records_scroll"), {"closeups", "cu_open_razore", "screen_doors"})) updateRecordsInfo();
}

void CH12_CU_OpenRazore::updateRecordsInfo() {
    if (after(doorOpened)) showStoryBBT("BB_12_12");
    doors_.showStates(after(doorOpened), [this](bool isInactive) {
        if (isInactive || before(doorOpened)) showIdleBBT(isInactive ? "BB_12_10" : "BB_12_11");
    });
    for (const Node* row : doors_.activeRows()) listenToSlider(row->getChildByName("slider_closed"), doorOpened, &CH12_CU_OpenRazore::swipeRazoreDoorSlider);
}

void CH12_CU_OpenRazore::swipeRazoreDoorSlider() {
    report(doorOpened);
    savedScreen.set(Workspace);
    doors_.freeze();
    for (Node* row : doors_.activeRows()) {
        act(row, "zoom");
        runSlider(row->getChildByName("slider_closed"));
    }
}

// --- The safe

void CH12_CU_OpenRazore::updateSafeScreenState() {
    setShown(element("closed_label"), before(safeOpened));
    setShown(element("opened_label"), after(safeOpened));
    if (before(safeOpened)) return listenToSlider(element("slider_closed"), safeOpened, &CH12_CU_OpenRazore::swipeSafeDoorSlider);
    showStoryBBT("BB_12_34");
    tellListener();
}

void CH12_CU_OpenRazore::swipeSafeDoorSlider() {
    report(safeOpened);
    profile().setSceneUnlock("MG_CRACK_SAFE", true);
    runSlider(element("slider_closed"));
}

// --- The sliders

void CH12_CU_OpenRazore::listenToSlider(Node* slider, const char* opened, void (CH12_CU_OpenRazore::*swipe)()) {
    slider_.listen(slider, [this, opened, swipe] {
        if (before(opened)) (this->*swipe)();
    });
}

void CH12_CU_OpenRazore::runSlider(Node* slider) {
    click();
    act(slider, "action").locked().hudLocked().then([this] {
        playCasualSound(sounds, "CU_COMPUTER_UNLOCK");
        screenState_ == Safe ? updateSafeScreenState() : updateRecordsInfo();
    });
}
