#include "Classes/Locations/House/LC_ClubRoom.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_ClubRoom::onLocationOpened() {
    if (repair(playingBilliards)) achieve("ACH_8_BALL");
    updateBilliardState();
}

void LC_ClubRoom::updateBilliardState() {
    if (before("NECKLACE@USED")) return;
    if (!playingBilliards.finished && once(billiardsOffered)) enable("cr_billiards");
    loop("anim_b", playingBilliards.finished ? "idle_2" : "idle_1");
}

void LC_ClubRoom::onCatcherClickUp(Name catcher) {
    if (catcher != "cr_billiards") return;
    disable(catcher);
    begin(playingBilliards);
    play("anim_b", "action_1").then([this] {
        if (repair(playingBilliards)) achieve("ACH_8_BALL");
        updateBilliardState();
    });
}

const SceneLogic<LC_ClubRoom> clubRoomLocation{"CLUB_ROOM", {"DEFAULT", "NIGHT", "EXPLORATION"}};
