#pragma once

#include "Classes/Locations/House/LC_DinningHall.h"

// Zivuz is carried out. When Radoz is back from his bedside she photographs the table and takes a sample of his dinner.
class CH3_DinningHall : public LC_DinningHall {
    static constexpr Flag guestsPlaced{"START_STATE_INITED"}, regrouped{"EXIT_AFTER_ZIVUZ_CARRIED_OUT"}, menBack{"ENTER_AFTER_DLG_CH3_D5"},
        hallCleared{"ENTER_AFTER_DLG_CH3_D6"}, containerAwaited{"FOOD_CONTAINER_CONSUMER_ON"}, birdGone{"ENTER_AFTER_CLUB_ROOM_BLAMING"},
        keyTextSeen{"BB_3_01_END"}, tableTextSeen{"BBT_3_09_END"}, parlorTextShown{"BB_3_13"}, clubTextShown{"BB_3_14"};
    static constexpr const char* curtain = "AFTER_DLG_CH3_D6";

    void onLCLogicOpened() override;
    void sideScenesDependences();
    void restoreNoneFinishStates();
    void updateSceneStaticState();
    void updateCharIdleStates();
    void regroup();
    void updateSceneDynamicState() override;
    void onStoryPointReached(Name point) override;

    void onQVCharSATouched(Name character, Name state) override;
    void onSpineAnimTrackComplete(Name node, Name track) override;
    void onIBItemAdded(Name item) override;
    void onCameraTemplateFinish(Name photo) override;
    void onDialogSpeechMarkTriggered(Name, Name mark) override;
    void onDialogCompleted(Name dialog) override;
    void onSceneCurtainFadeInFinish(Name id) override;
    void onSceneCurtainFadeOutFinish(Name id) override;
    void onBlackBarFinish(Name text) override;
    void onCSStartShowFirstPage(Name cutscene) override;
    void onCSFinishShowLastPage(Name cutscene) override;
    void onCSEnded(Name cutscene) override;
    bool isTeleportToSceneAllowed(Name scene, Name mode) override;
    void onLeaveCurrentScene(Name nextScene) override;

    // --- The sample. A step counts from its start, and nothing can be touched until it ends.
    static constexpr Flag containerPlaced{"CONTAINER_PLACED"}, containerOpened{"CONTAINER_OPENED"}, winePoured{"WINE_DROPED"},
        spoonOnPlate{"SPOON_DRAG_END"}, firstSpoonful{"FOOD1_DRAG_END"}, secondSpoonful{"FOOD2_DRAG_END"}, containerPending{"NEED_BOX_PUT"},
        tableOffered{"CU_CATCHERS_INITED"};
    static constexpr const char* hints = "CH03_DINING_FOOD_COLLECT";
    static constexpr Deed puttingDown{"NEED_COMPLETE_USE_CONTAINER", "USE_CONTAINER_HINT_COMPLETED", hints, {"USE_FOOD_CONTAINER"}},
        openingLid{"NEED_COMPLETE_OPEN_CONTAINER", "OPEN_CONTAINER_HINT_COMPLETED", hints, {"OPEN_CONTAINER"}},
        pouring{"NEED_COMPLETE_GLASS", "GLASS_HINT_COMPLETED", hints, {"USE_GLASS"}},
        scooping{"NEED_COMPLETE_SPOON_1", "SPOON_1_HINT_COMPLETED", hints, {"SPOON_ON_PLATE"}},
        emptyingFirst{"NEED_COMPLETE_SPOON_2", "SPOON_2_HINT_COMPLETED", hints, {"USE_SPOON_FIRST"}},
        emptyingSecond{"NEED_COMPLETE_SPOON_3", "SPOON_3_HINT_COMPLETED", hints, {"USE_SPOON_SECOND"}};

    static bool isCUFoodCollectionCompleted() { return winePoured && secondSpoonful; }
    static std::string getCollectionRemark();
    void restoreFoodCollection();
    bool finishFoodCollection();
    void updateCUFoodCollectionState();
    void updateCUGlassState();
    void updateCUFoodAndSpoonState();
    void runStep(const Flag& done, const Deed& deed, Name sound, Name node, Name track);
    void runBoxPutAnim();
    void runBoxOpenAnim();
    void runSpoonAnim();
    void putSpoonBack(Node& spoon);

    void onInvItemConsumed(Name item) override;
    void onCloseupInvItemConsumed(Name closeup, Name item) override;
    void onCloseupOpened(Name closeup) override;
    void onCloseupClosed(Name closeup) override;
    void onCloseupCatcherClickUp(Name closeup, Name catcher) override;
    void onCloseupCatcherMoved(Name closeup, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) override;
    void onCloseupCatcherClickDown(Name closeup, Name catcher) override;
    void onDraggerSuccessDragNodeToDest(Node* node) override;
    void onDraggerReturnDragNodeToOrigin(Node* node) override;
};
