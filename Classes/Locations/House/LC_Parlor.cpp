/*
 * Runs the metronome with its sound, and awards the piano achievement at a story point. A tap on a
 * running metronome only asks for a stop, which the next swing event carries out; a tap on a
 * paused one resumes it at once.
 */
#include "Classes/Locations/House/LC_Parlor.h"

#include "Classes/Sessions/Scripts/Room.h"
#include "corvel/nodes/BSpineAnimation.h"

void LC_Parlor::onLocationOpened() {
    addDoors("GAME_ROOM", {"anim_door", "anim_door_1"}, "idle_1");
    // The achievement for this deed comes through onStoryPointReached(), not from the result here.
    repair(playingPiano);
    initMetronomState();
}

bool LC_Parlor::shouldStartMetronom() { return profile().getCurrentGamePart() != "MEMORIES"; }

BSpineAnimation* LC_Parlor::metronome() const { return nodeOf<BSpineAnimation>("anim_metronom"); }

void LC_Parlor::initMetronomState() {
    const bool ticks = shouldStartMetronom();
    setShown("anim_metronom", ticks);
    setEnabled("cr_metronom", ticks);
    if (!ticks) return;
    loop("anim_metronom", "idle");
    playSound("PARLOR_METRONOM");
}

void LC_Parlor::onCatcherClickUp(Name catcher) {
    if (catcher != "cr_metronom" || !metronome()) return;
    // Running gives true and waits for the swing; paused gives false and goes on to resume.
    metronomeStops_ = !metronome()->isAnimationPaused();
    if (metronomeStops_) return;
    metronome()->setAnimationPaused(false);
    playSound("PARLOR_METRONOM");
}

void LC_Parlor::onSpineAnimTrackEvent(Name node, Name, Name event) {
    // The exchange comes last, so unrelated events leave the request pending.
    if (node != "anim_metronom" || (event != "left_to_right" && event != "right_to_left") || !std::exchange(metronomeStops_, false)) return;
    if (metronome()) metronome()->setAnimationPaused(true);
    achieve("ACH_TICK_TOCK");
    stopSound("PARLOR_METRONOM");
}

void LC_Parlor::onStoryPointReached(Name point) {
    if (point == "PIANO_KEYS_ACTION_FINISH") achieve("ACH_EXTRA_LESSONS");
}

const SceneLogic<LC_Parlor> parlorLocation{"PARLOR", {"DEFAULT", "NIGHT", "EXPLORATION"}};
