/*
 * Answers taps on the orange tree, shows the boat until TERRACE_BOAT_SINK, and awards the
 * stargazing achievement at the deed's finish point.
 */
#include "Classes/Locations/Island/LC_Terrace.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_Terrace::onLocationOpened() {
    repair(stargazing);
    setSlotShown("anim_sea", "ship", before("TERRACE_BOAT_SINK"));
    if (!isEnabled("cr_anim_action_orange")) enable("cr_anim_action_orange");
}

void LC_Terrace::onCatcherClickUp(Name catcher) {
    if (catcher != "cr_anim_action_orange") return;
    // Off until the action ends, so further taps can't restart it or repeat the sound.
    disable(catcher);
    playSound("ORANGE_TREE_TOUCH");
    play("anim_orange", "action").then([this] {
        enable("cr_anim_action_orange");
        play("anim_orange", "idle");
    });
}

void LC_Terrace::onStoryPointReached(Name point) {
    if (point == "TELESCOPE_ACTION_FINISH") achieve("ACH_STARGAZER");
}

const SceneLogic<LC_Terrace> terraceLocation{"TERRACE", {"DEFAULT", "NIGHT", "BRIGHT", "DARK_DAY", "STORM_DAY", "STORM_NIGHT"}};
