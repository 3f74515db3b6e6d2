/*
 * Runs a snake that strikes and a flower uncovered by a tap. Tapping the snake reports SNAKE_START
 * and scrolls the scene; the strike plays when the move finishes and then reports SNAKE_END.
 */
#include "Classes/Locations/Island/LC_Jungle.h"

#include "Classes/Data/ValueFields.h"
#include "Classes/Sessions/Scripts/Room.h"

void LC_Jungle::onLocationOpened() {
    updateCollectibleStrelitzia();
    updateSnakeScreamer();
    continueStory();
}

void LC_Jungle::updateCollectibleStrelitzia() {
    loop("anim_strelitzia", "idle", 0);
    if (canCollect("FLOWERS", "STRELITZIA")) enable("cr_flowers_strelitzia");
}

void LC_Jungle::updateSnakeScreamer() {
    if (!nodeOf("anim_snake")) return;
    const bool lurks = between("BB_24_01@END", "SNAKE_START");
    setEnabled("cr_snake", lurks);
    // Opened between the two points, the location plays the strike at once, since the tap has
    // already been spent.
    if (between("SNAKE_START", "SNAKE_END")) playStartedAnimation();
    else loop("anim_snake", lurks ? "idle_1" : "idle_2");
}

void LC_Jungle::updateSceneDynamicState() {
    // The strike plays again here because its timer is what brings up BB_24_14.
    if (!between("SNAKE_END", "BB_24_14@END")) return;
    disable("cr_snake");
    playStartedAnimation();
}

void LC_Jungle::playStartedAnimation() {
    // Calls during a strike do nothing, so neither the action nor the timer is doubled.
    if (!nodeOf("anim_snake") || std::exchange(snakeStrikes_, true)) return;
    play("anim_snake", "action").locked().hudLocked().thenLoop("idle_2").then([this] {
        snakeStrikes_ = false;
        report("SNAKE_END");
    });
    // Counts from the start of the strike; without a numeric delay no text is scheduled.
    const BValue& delay = getSessionParam("snake_timer");
    if (isNumber(delay)) runAfter(delay.getFloat(), [this] { showStoryBBT("BB_24_14"); });
}

void LC_Jungle::onCatcherClickUp(Name catcher) {
    if (catcher == "cr_snake") {
        report("SNAKE_START");
        runSceneCustomScroll(0, "JUNGLE_SNAKE");
        disable(catcher);
    } else if (catcher == "cr_flowers_strelitzia") {
        disable(catcher);
        // The leaf uses track 1, leaving the idle on track 0 running.
        play("anim_strelitzia", "action_leef", 1).then([this] {
            loop("anim_strelitzia", "idle_leef", 1);
            setCollectibleGatherable("FLOWERS", "STRELITZIA", true);
        });
    }
}

const SceneLogic<LC_Jungle> jungleLocation{"JUNGLE", {"DEFAULT", "NIGHT", "STORM_DAY", "STORM_NIGHT", "EXPLORATION"}};
