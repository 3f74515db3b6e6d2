/*
 * Answers a tap on the fish with a sound and an action, and shows the cabinet's open door full or
 * empty. The fish achievement depends on repair(), asked both on opening and after the action.
 */
#include "Classes/Locations/House/LC_Foyer.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_Foyer::onLocationOpened() {
    enable("cr_fish");
    show("anim_fish");
    if (repair(teasingFish)) achieve("ACH_OBIE_FISH");
    setEnabled("cr_cu_fire_extinguisher", before("BB_10_44@END") || canCollect("PATRIOT", "STICKER"));
    updateExtinguisherState();
}

void LC_Foyer::updateExtinguisherState() {
    const bool isEmpty = after("CS_UNEXPECTED_INTERRUPTION@END");
    // A shut cabinet hides both nodes; an open one shows exactly one.
    setShown("door_2st_d_f", cabinetOpen && !isEmpty);
    setShown("door_2st_d", cabinetOpen && isEmpty);
}

void LC_Foyer::onCatcherClickUp(Name catcher) {
    // The exchange runs only for cr_fish, so other catchers can't leave the flag set.
    if (catcher != "cr_fish" || std::exchange(fishBusy_, true)) return;
    playSound("AQUARIUM_TOUCH");
    begin(teasingFish);
    play("anim_fish", "action").thenLoop("idle").then([this] {
        fishBusy_ = false;
        if (repair(teasingFish)) achieve("ACH_OBIE_FISH");
    });
}

void LC_Foyer::onLeaveCurrentScene(Name) { cabinetOpen.set(false); }

const SceneLogic<LC_Foyer> foyerLocation{"FOYER", {"DEFAULT", "NIGHT", "EXPLORATION"}};
