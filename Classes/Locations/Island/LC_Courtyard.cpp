/*
 * Registers the courtyard's doors and moves the story on at them, with an optional cutscene on the
 * way to the castle suite and a change of chapter.
 */
#include "Classes/Locations/Island/LC_Courtyard.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_Courtyard::onLocationOpened() {
    addDoors("CASTLE_SUITE", {"anim_door_castle", "anim_door_castle_1", "anim_door_castle_2", "anim_door_castle_3", "anim_door_castle_4"}, "idle_1");
    addDoors("CAVE_ROOM", {"anim_door_cave", "anim_door_cave_1", "anim_door_cave_2"}, "idle_1");
    // The span is tested first, so a visit outside it doesn't use up the flag.
    if (between("CASTLE_SUITE_DOOR_OPENED", "CS_ADMIRAL_DOWN@START") && once(admiralDownSet))
        addTransitionCS("CASTLE_SUITE", "CH7_DAY", "CS_ADMIRAL_DOWN", OnTheWay::Optional);
    // D08_01 is enough alone; D08 also needs the KEEP_GUN choice.
    if (after("DLG_CH12_D08_01@END") || (after("DLG_CH12_D08@END") && after("KEEP_GUN@CHOICE"))) reportOnce("FREDDIE_SEARCH_COURTYARD_ENTER");
    setShown("light_behind_door", profile().isSceneUnlock("CASTLE_SUITE"));
}

void LC_Courtyard::onBeforeTeleportToScene(std::string& scene, std::string& mode) {
    // Goes on only between the end of D13 and the start of either D14.
    if (scene != "CASTLE_SUITE" || before("DLG_CH7_D13@END") || after("DLG_CH7_D14_F@START") || after("DLG_CH7_D14_J@START")) return;
    mode = "CH8";
    enterChapter("CH8");
}

const SceneLogic<LC_Courtyard> courtyardLocation{"COURTYARD", {"DEFAULT", "NIGHT", "STORM_DAY", "STORM_NIGHT", "EXPLORATION"}};
