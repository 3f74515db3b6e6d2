#include "Classes/Locations/House/LC_BasementHall.h"

#include "Classes/Audio/FadeSoundTo.h"
#include "Classes/Sessions/Scripts/Room.h"

void LC_BasementHall::onLocationOpened() {
    addDoors("WORKSHOP", {"anim_door_left_1"});
    addDoors("SECURITY", {"anim_door_right", "anim_door_right_1", "anim_door_right_1_cp", "anim_door_right_3", "anim_door_right_5"});
    if (Node* washer = nodeOf("anim_wm")) washer->setNodeExtListener(this);
}

// These doors rest after any track, not only after a shake.
void LC_BasementHall::onSpineAnimTrackComplete(Name node, Name track) {
    if (node == "anim_door_left_1" || node == "anim_door_right_1" || node == "anim_door_right_3" || node == "anim_door_right_5") return loop(node, "idle_1");
    RoomLogic::onSpineAnimTrackComplete(node, track);
}

void LC_BasementHall::onNodeExtCallStrAction(engine::NodeExt* extension, Name text) {
    if (extension != nodeOf("anim_wm")) return;
    if (text == "WASHER_IDLE_START" && !std::exchange(washerHums_, true)) playSound("WASHER_IDLE");
    if (text != "WASHER_IDLE_STOP") return;
    washerHums_ = false;
    runCasualSoundAction("BASEMENT_COMMON", "WASHER_IDLE", FadeSoundTo::create(1.5f, 0, FadeSoundTo::LINEAR).get());
}

const SceneLogic<LC_BasementHall> basementHallLocation{"BASEMENT_HALL", {"DEFAULT", "EXPLORATION"}};
