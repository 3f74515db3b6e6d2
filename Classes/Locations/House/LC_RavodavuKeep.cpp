/*
 * Lets a pair of doors be opened and shut by taps once DLG_CH26_D08 has ended. Each state has its
 * own catcher, and a finished action calls updateDoorState() to swap them and loop the matching
 * idle.
 */
#include "Classes/Locations/House/LC_RavodavuKeep.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_RavodavuKeep::onLocationOpened() { updateDoorState(eDoorState::Closed); }

void LC_RavodavuKeep::updateDoorState(eDoorState state) {
    // Until the dialogue ends both catchers are off; afterwards exactly one is on.
    const bool movable = after("DLG_CH26_D08@END"), opened = state == eDoorState::Opened;
    setEnabled("cr_door_closed", movable && !opened);
    setEnabled("cr_door_opened", movable && opened);
    loop("anim_doors", opened ? "idle_2" : "idle_1");
}

void LC_RavodavuKeep::onCatcherClickUp(Name catcher) {
    if (catcher == "cr_door_closed") play("anim_doors", "action_1").locked().then([this] { updateDoorState(eDoorState::Opened); });
    if (catcher == "cr_door_opened") play("anim_doors", "action_2").locked().then([this] { updateDoorState(eDoorState::Closed); });
}

void LC_RavodavuKeep::onDialogCompleted(Name dialog) {
    // Refreshes the catchers here, so the doors needn't wait for another visit.
    if (dialog == "DLG_CH26_D08") updateDoorState(eDoorState::Closed);
}

const SceneLogic<LC_RavodavuKeep> ravodavuKeepLocation{"RAVODAVU_KEEP", {"DEFAULT", "NIGHT", "EXPLORATION"}};
