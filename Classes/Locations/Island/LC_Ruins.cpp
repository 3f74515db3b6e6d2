/*
 * Takes an animal from the ground into a tree, and sways plants in the rain. In mode CH15 a paid
 * tap reports the start and scrolls the scene, and the end of the scroll plays the flight. Where
 * the animal is follows from the mode and the story points, so opening the location can set it up
 * afresh.
 */
#include "Classes/Locations/Island/LC_Ruins.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_Ruins::onLocationOpened() {
    enableCollectiblesCUCatchers();
    updateSceneStaticState();
    runIdleRainAnimations();
}

bool LC_Ruins::isAnimalOnScene() const {
    Name mode = getSessionSceneModeID();
    return mode == "STORM_NIGHT" || mode == "EXPLORATION" || mode == "NIGHT" || mode == "CH15" || mode == "CH36";
}

void LC_Ruins::enableCollectiblesCUCatchers() {
    // In modes without the animal the catcher is left as it is, not disabled.
    if (isAnimalOnScene()) setEnabled("cr_cu_animal_collectable", isAnimalInTree() && canCollect("BUGS", "FIREFLY"));
}

void LC_Ruins::updateSceneStaticState() {
    if (!isAnimalOnScene()) return;
    // In CH15 the animal is on the ground until RUINS_ANIMAL_START, then in the tree until
    // RUINS_ANIMAL_FINISHED. In the other animal modes it starts in the tree.
    setEnabled("cr_animal_on_tree", isAnimalInTree());
    loop("anim_animal_2", isAnimalInTree() ? "idle_1" : "idle_0");
    const bool waits = isAnimalOnGround() && (after("BB_15_06@END") || after("BB_15_50@END"));
    loop("anim_animal_1", waits ? "idle_1" : "idle_2");
    if (waits) enable("cr_animal");
}

void LC_Ruins::runIdleRainAnimations() {
    if (getSessionSceneModeID() != "STORM_NIGHT" && getSessionSceneModeID() != "STORM_DAY") return;
    for (const char* plant : {"anim_plant_center11", "anim_plant_center12", "anim_plant_center2", "anim_plant_center3", "anim_plant_center4",
                              "anim_plant_center6", "anim_plant_center7", "anim_tree_left_2"})
        runAnimWithRain(plant, "idle");
}

void LC_Ruins::runAnimWithRain(Name node, Name track) {
    // Rain on track 1 plays along with the plant's own track on 0.
    loop(node, "rain", 1);
    loop(node, track, 0);
}

void LC_Ruins::updateSceneDynamicState() {
    if (isAnimalOnScene() && between("BB_15_36@END", "BB_15_19@END")) showStoryBBT("BB_15_19");
}

void LC_Ruins::onCatcherClickUp(Name catcher) {
    // The name is tested first, so other catchers don't ask for payment. If payment fails, the
    // catcher stays on for another try.
    if (catcher != "cr_animal" || !inventory().payForLocationInteraction()) return;
    report("RUINS_ANIMAL_START");
    runSceneCustomScroll(-0.5f, "RUINS_ANIMAL");
    disable(catcher);
}

void LC_Ruins::onSceneCustomScrollFinished(Name scroll) {
    // The name must match the one given to runSceneCustomScroll().
    if (scroll == "RUINS_ANIMAL") play("anim_animal_1", "action").locked().thenLoop("idle_2").then([this] { continueStory(); });
}

void LC_Ruins::onBlackBarFinish(Name text) {
    if (text == "BB_15_36" || text == "BB_15_35") continueStory();
    if (text != "BB_15_19") return;
    play("anim_animal_2", "action").locked().then([this] {
        updateSceneStaticState();
        determineCollectibleCUCatcherState("BUGS", "FIREFLY", "cr_cu_animal_collectable");
    });
}

const SceneLogic<LC_Ruins> ruinsLocation{"RUINS", {"DEFAULT", "NIGHT", "STORM_DAY", "STORM_NIGHT", "EXPLORATION"}};
