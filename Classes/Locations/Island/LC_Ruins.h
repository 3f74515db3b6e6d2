#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// An animal that flees from the ground into a tree, where it guards a firefly; and rain on the plants.
class LC_Ruins : public RoomLogic {
public:
    void onCUAnimalCollectableBeforeClose() { updateSceneStaticState(); }

protected:
    void onLocationOpened() override;
    void updateSceneDynamicState() override;
    void onCatcherClickUp(Name catcher) override;
    void onSceneCustomScrollFinished(Name scroll) override;
    void onBlackBarFinish(Name text) override;

    bool isAnimalOnScene() const;
    void updateSceneStaticState();
    void enableCollectiblesCUCatchers();
    void runIdleRainAnimations();
    void runAnimWithRain(Name node, Name track);

private:
    bool isAnimalOnGround() const { return getSessionSceneModeID() == "CH15" && before("RUINS_ANIMAL_START"); }
    bool isAnimalInTree() const { return !isAnimalOnGround() && before("RUINS_ANIMAL_FINISHED"); }
};
