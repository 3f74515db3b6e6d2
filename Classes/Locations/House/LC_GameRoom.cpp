/*
 * Sets the ball's catcher from the story on opening, and again when the electronic case is
 * consumed.
 */
#include "Classes/Locations/House/LC_GameRoom.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_GameRoom::onLocationOpened() { collectibleCatcherUpdate(); }

void LC_GameRoom::onInvItemConsumed(Name item) {
    if (item == "ELECTRONIC_CASE") collectibleCatcherUpdate();
}

void LC_GameRoom::collectibleCatcherUpdate() {
    // This span wins over canCollect(), so the ball stays disabled until the dialogue ends.
    if (between("ELECTRONIC_CASE@USED", "DLG_CH16_D01@END")) disable("cr_cu_game_room_ball");
    else if (canCollect("SPORT", "BALL")) enable("cr_cu_game_room_ball");
}

const SceneLogic<LC_GameRoom> gameRoomLocation{"GAME_ROOM", {"DEFAULT", "NIGHT", "EXPLORATION"}};
