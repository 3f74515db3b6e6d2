#pragma once

#include "Classes/Locations/Island/LC_PoolPatio.h"
#include "Classes/Tutorials/TutorialsSystemListener.h"

namespace engine {
class TouchListener;
}

// Lucas lies dead by the pool. The player calls for help, takes photos, looks after Bird and finds a pin under the grate.
// The chapter ends at the door of the aquarium suite.
class CH1_PoolPatio : public LC_PoolPatio, public TutorialsSystemListener {
public:
    CH1_PoolPatio();
    ~CH1_PoolPatio() override;

private:
    static constexpr int leaves = 5;

    static constexpr Flag guestsPlaced{"CHARS_SHOWED_FIRST"}, guestsMoved{"CHARS_CHANGED_POSES"}, guestsGone{"CHARACTERS_GEN_REMOVED"},
        birdSeated{"BIRD_MARGO_SHOWED"}, doorSeen{"CU_DOOR_INITED"}, suiteOpen{"AQUA_ROOM_OPENED"};
    static constexpr Saved<int> leavesMoved{"LEAVES_MOVED", -1};
    static constexpr const char* grateHints = "CH01_POOL_SEARCH";
    static constexpr Deed unscrewing{Mark::point("SCREDRIVER_ANIMATION_START"), "SCREWDRIVER_ANIM_END", grateHints, {"USE_SCREWDRIVER"}},
        takingPin{"PIN_ANIM_STARTED", "PIN_ANIM_ENDED", grateHints, {"TAKE_PIN", "OPEN_POOL_GRATE_CU"}},
        unlocking{"CU_DOOR_KEY_ANIM_START", "CU_DOOR_KEY_ANIM_END", "CH02_AQUA_ROOM_DOOR", {"USE_AQUARIUM_KEY", "OPEN_AQUARIUM_DOOR_CU"}};

    void onLCLogicOpened() override;
    void sideScenesDependences();
    void updateSceneStaticState();
    void restoreUnfinishedStates();
    void onAnimateSceneAppearanceEnded() override;
    void updateSceneDynamicState() override;
    void gatherEvidence();

    void updateCharIdleStates();
    void removeGeneralCharacters();
    void seatBird();
    void onSpineAnimTrackComplete(Name node, Name track) override;
    void onQVCharSATouched(Name character, Name state) override;
    void onCatcherClickUp(Name catcher) override;
    void onInvItemConsumed(Name item) override;
    void onIBItemAdded(Name item) override;

    void onDialogStarts(Name dialog) override;
    void onDialogCompleted(Name dialog) override;
    void onBlackBarFinish(Name text) override;
    void onStoryPointReached(Name point) override;
    void onCameraTemplateFinish(Name photo) override;
    void onTutorialComplete(Name tutorial) override;
    void onCSStartShowFirstPage(Name cutscene) override;
    void onCSEnded(Name cutscene) override;
    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override;
    void onLeaveCurrentScene(Name nextScene) override;

    // --- The grate and the door
    void onCloseupBeforeOpened(Name closeup) override;
    void onCloseupOpened(Name closeup) override;
    void onCloseupBeforeClosed(Name closeup) override;
    void onCloseupClosed(Name closeup) override;
    void onCloseupCatcherClickUp(Name closeup, Name catcher) override;
    void onCloseupInvItemConsumed(Name closeup, Name item) override;
    void onSceneTeleportDisabledDropItem(Name item, int dropKind, QVSceneTeleport* teleport) override;

    void playGlintAnim(const Thing& glint);
    void stopGlintAnim(const Thing& glint);
    void updateCUGrateState();
    void runUseScrewdriverAnim(float delay);
    void addLeafCUCallbacks();
    void delLeafCUCallbacks();
    Node* leaf(int number, const char* suffix = "") const { return nodeOf(cu("leaf" + std::to_string(number) + suffix)); }
    void moveCULeaf();
    void updateCULeavesState();
    void takePin();
    void updateCUDoorState();
    void pressHandle();
    void runUseKeyAnim(float delay);
    void openSuite();

    engine::RefPtr<engine::TouchListener> leafTouches_;
};
