/*
 * Turns two sculptures by taps and switches the book's catcher with the story. A sculpture goes
 * from rest through an action, with its catcher off, to rest in the other pose.
 */
#include "Classes/Locations/House/LC_EntranceHall.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_EntranceHall::onLocationOpened() {
    for (const sAnimGeom& geometry : geometries_) rest(geometry);
    updateCollectibleCatcherState();
}

void LC_EntranceHall::updateCollectibleCatcherState() {
    // Either span disables the book even if it can be collected. When neither branch applies, the
    // catcher keeps its state.
    if (between("BB_28_06@END", "HAVEN_CARD@USED") || between("OLD_BOOK@TAKEN", "DLG_CH33_D07@END")) disable("cr_cu_entrance_hall_book");
    else if (canCollect("BOOKS", "OCEAN")) enable("cr_cu_entrance_hall_book");
}

void LC_EntranceHall::rest(const sAnimGeom& geometry) {
    if (!nodeOf(geometry.node)) return;
    enable("cr_" + geometry.node);
    loop(geometry.node, geometry.isTurned ? "idle_2" : "idle_1");
}

void LC_EntranceHall::onCatcherClickUp(Name catcher) {
    for (sAnimGeom& geometry : geometries_) {
        if (catcher != "cr_" + geometry.node || !nodeOf(geometry.node)) continue;
        disable(catcher);
        // Flipped before playing: false becomes true, action_1 plays, and rest() then loops
        // idle_2.
        geometry.isTurned = !geometry.isTurned;
        play(geometry.node, geometry.isTurned ? "action_1" : "action_2").then([this, &geometry] { rest(geometry); });
    }
}

const SceneLogic<LC_EntranceHall> entranceHallLocation{"ENTRANCE_HALL", {"DEFAULT", "EXPLORATION"}};
