/*
 * Brings out a golden statuette on a tap, and makes it gatherable when the action ends.
 */
#include "Classes/Locations/Island/LC_Cavern.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_Cavern::onLocationOpened() { updateSceneStaticState(); }

void LC_Cavern::updateSceneStaticState() {
    // The finished point alone decides the pose and the catcher on opening; having reported
    // CAVERN_STATUETTE_STARTED doesn't keep the catcher off.
    const bool isGone = after("CAVERN_STATUETTE_FINISHED");
    loop("anim_golden_statuette", isGone ? "idle_2" : "idle_1");
    setEnabled("cr_collectible_show", !isGone);
}

void LC_Cavern::onCatcherClickUp(Name catcher) {
    if (catcher != "cr_collectible_show") return;
    report("CAVERN_STATUETTE_STARTED");
    disable(catcher);
    play("anim_golden_statuette", "action_1").locked().then([this] {
        play("anim_golden_statuette", "idle_2");
        setCollectibleGatherable("TREASURES", "STATUETTE", true);
    });
}

const SceneLogic<LC_Cavern> cavernLocation{"CAVERN", {"DEFAULT", "NIGHT", "EXPLORATION"}};
