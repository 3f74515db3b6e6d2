#include "Classes/Locations/House/LC_AquariumRoom.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_AquariumRoom::onLocationOpened() { switchWardrobeState(wardrobe); }

void LC_AquariumRoom::onCatcherClickUp(Name catcher) {
    if (catcher == "cr_wardrobe_door1") switchWardrobeState(eWardrobeState::Opening);
    if (catcher == "cr_wardrobe_door2") switchWardrobeState(eWardrobeState::Closing);
}

void LC_AquariumRoom::switchWardrobeState(eWardrobeState state) {
    using enum eWardrobeState;
    setEnabled("cr_wardrobe_door1", state == Closed);
    setEnabled("cr_wardrobe_door2", state == Open);
    setEnabled("cr_cu_aquarium_peacock", state == Open && canCollect("BIRDS", "PEACOCK"));
    if (state == Closed || state == Open) return loop("anim_wardrobe", state == Open ? "idle_2" : "idle_1");
    wardrobe.set(state == Opening ? Open : Closed);
    play("anim_wardrobe", state == Opening ? "open" : "close").then([this] { switchWardrobeState(wardrobe); });
}

const SceneLogic<LC_AquariumRoom> aquariumRoomLocation{"AQUA_ROOM", {"DEFAULT", "NIGHT", "EXPLORATION"}};
