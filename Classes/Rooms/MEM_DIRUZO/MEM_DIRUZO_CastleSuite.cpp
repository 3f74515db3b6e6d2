#include "Classes/Hints/HintBoards.h"
#include "Classes/Hints/HintComponentsExecutor.h"
#include "Classes/Locations/Closeups/TriangleLock.h"
#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Locations/House/LC_CastleSuite.h"
#include "Classes/Rooms/MemoryScene.h"
#include "Classes/Sessions/GameCloseup.h"

// Behind a napkin the Admiral has a stash, locked by three triangles. Diruzo leaves the gun there.
class MEM_DIRUZO_CastleSuite : public MemoryScene<LC_CastleSuite> {
    static constexpr ActFlag napkinOff{"CU_DIRUZO_NAPKIN_OPENED"}, stashOpen{"CU_DIRUZO_STASH_OPENED"}, gunHidden{"CU_DIRUZO_SECRET_STASH_COMPLETED"};
    static constexpr const char* stash = "cu_secret_stash";
    static constexpr float turnSoundTimeout = 0.3f;

    struct Triangle {
        const char *node, *catcher, *target, *hintZone;
    };
    static constexpr Triangle triangles[]{{"anim_clipping/left_triangle", "cr_triangle_b", "cr_triangle_b_fin", "hint_left"},
                                          {"anim_clipping/right_triangle", "cr_triangle_c", "cr_triangle_c_fin", "hint_right"},
                                          {"anim_clipping/up_triangle", "cr_triangle_a", "cr_triangle_a_fin", "hint_up"}};

    static Thing napkin() { return cu("anim_clipping/anim_napkin"); }
    static Thing door() { return cu("anim_clipping/anim_door"); }
    static Thing handgun() { return cu("anim_clipping/anim_handgun"); }

    // The game may have stopped while the stash was closing.
    void setUpScene() override {
        if (isAct(5) && gunHidden) reportOnce("NAV_TO_GOTHIC");
    }

    void updateSceneDynamicState() override {
        if (!isAct(5)) return;
        const bool isKnown = after("BB_M_05_25@END");
        for (const char* catcher : {"cr_secret_stash", "cr_secret_stash_pistol"}) setEnabled(catcher, isKnown && before("NAV_TO_GOTHIC"));
        setShown("napkin_cl", isKnown && (gunHidden || !napkinOff));
        setShown("napkin_op", isKnown && napkinOff && !gunHidden);
        setShown("stash_cl", isKnown && (gunHidden || !stashOpen));
    }

    // --- The gun

    void onInvItemConsumed(Name item, const Vec2& point) override {
        if (item != "HANDGUN_M" || gunHidden) return;
        if (stashOpen) {
            reportOnce("BB_M_05_42@END");
            gunHidden.set();
        } else {
            inventory().addSeveralItems({{item, point}});
        }
        openCloseupFrom(stash, "cr_secret_stash");
    }

    void onCloseupInvItemConsumed(Name closeup, Name item) override {
        if (closeup == stash && item == "HANDGUN_M" && once(gunHidden)) hideTheGun();
    }

    void hideTheGun() {
        play(handgun(), "action_1").hudLocked().then([this] {
            play(door(), "action_2").hudLocked().then([this] { play(napkin(), "action_2").hudLocked().thenLoop("idle_1").then([this] { closeCU(); }); });
        });
    }

    // --- The stash from close by

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup != stash) return;
        triangleLock::scramble({nodeOf(cu(triangles[2].node)), nodeOf(cu(triangles[0].node)), nodeOf(cu(triangles[1].node))});
        updateCUState();
    }

    void updateCUState() {
        loop(napkin(), napkinOff ? "idle_2" : "idle_1");
        play(handgun(), "idle_1");
        if (stashOpen) loop(door(), "idle_2");
        showLock(!stashOpen);
        setEnabled(cu("cr_napkin"), !napkinOff);
        for (const char* catcher : {"cr_triangle_a", "cr_triangle_b", "cr_triangle_c", "cr_after_napkin"}) setEnabled(cu(catcher), napkinOff && !stashOpen);
        for (const char* catcher : {"cr_pistol", "cr_all_cu"}) setEnabled(cu(catcher), stashOpen);
        continueStory();
    }

    void showLock(bool shown) {
        setShown(cu("door"), shown);
        for (const Triangle& triangle : triangles) setShown(cu(triangle.node), shown);
    }

    void uncover(const Thing& cover, Name text) {
        play(cover, "action_1").hudLocked().then([this, text] {
            showStoryBBT(text);
            updateCUState();
        });
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != stash) return;
        if (gunHidden) return hideTheGun();
        if (stashOpen && before("BB_M_05_42@END")) showStoryBBT("BB_M_05_42");
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != stash) return;
        if (catcher == "cr_after_napkin") return showIdleBBT("BB_M_05_200");
        if (catcher == "cr_all_cu") return showStoryBBT("BB_M_05_43");
        if (catcher == "cr_napkin" && once(napkinOff)) return uncover(napkin(), "BB_M_05_41");
        releaseTriangle(catcher);
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != stash || !gunHidden) return;
        report("NAV_TO_GOTHIC");
        continueStory();
    }

    // --- The lock

    static const Triangle* triangleOf(Name catcher) {
        const Triangle* triangle = std::ranges::find(triangles, catcher, &Triangle::catcher);
        return triangle != std::end(triangles) ? triangle : nullptr;
    }

    bool isHome(const Triangle& triangle) const { return triangleLock::pointsInto(nodeOf(cu(triangle.node)), nodeOf(cu(triangle.target))); }

    void onCloseupCatcherClickDown(Name closeup, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) override {
        if (closeup == stash && triangleOf(catcher->getName())) lastTouchLocation_ = touch->location;
    }

    void onCloseupCatcherMoved(Name, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) override {
        const Triangle* triangle = triangleOf(catcher->getName());
        Node* node = triangle && lastTouchLocation_ ? nodeOf(cu(triangle->node)) : nullptr;
        if (!node) return;
        playTurnSound();
        triangleLock::turn(*node, *lastTouchLocation_, touch->location);
        lastTouchLocation_ = touch->location;
    }

    void onCloseupCatcherClickCanceled(Name, GameCloseup*, QVCatcherNode* catcher, Touch*, Event*) override { releaseTriangle(catcher->getName()); }

    void releaseTriangle(Name catcher) {
        const Triangle* released = triangleOf(catcher);
        if (!released) return;
        lastTouchLocation_.reset();
        stopTurnSound();
        if (isHome(*released)) {
            nodeOf(cu(released->node))->setRotation(0);
            playCasualSound("MEM_M_CASTLE", "CIRCLES_FIXATE");
        }
        if (!std::ranges::all_of(triangles, [this](const Triangle& triangle) { return isHome(triangle); }) || !once(stashOpen)) return;
        showLock(false);
        uncover(door(), "BB_M_05_42");
    }

    // It lasts while the finger moves, and a moment longer.
    void playTurnSound() {
        if (!std::exchange(isTurnSoundPlaying_, true)) playCasualSound("MEM_M_CASTLE", "CIRCLES_TURN");
        Node* room = getContainer()->getContainerNode();
        room->unschedule("CLOCK_SOUND_UPDATE");
        room->scheduleOnce("CLOCK_SOUND_UPDATE", turnSoundTimeout, [this](float) { stopTurnSound(); });
    }

    void stopTurnSound() {
        if (std::exchange(isTurnSoundPlaying_, false)) stopCasualSound("MEM_M_CASTLE", "CIRCLES_TURN");
    }

    void generateHintComponents(Name hint, HintComponents& components) override {
        if (hint != "M_ACT_5_OBJECTIVE_7_ACT_5_OBJ_7_PART_1" || !getCU()) return;
        for (const Triangle& triangle : triangles) {
            const Node* node = nodeOf(cu(triangle.node));
            if (!node || node->getRotation() == 0) continue;
            const auto zone = zoneHint(*getCU(), triangle.hintZone);
            zone->setScreenTouchesLockedWhileHint(true);
            components.push_back(zone);
            if (hintBoards::areShown()) return; // a test robot is shown one at a time
        }
    }

    std::optional<Vec2> lastTouchLocation_; // while a triangle is held
    bool isTurnSoundPlaying_ = false;
};

const SceneLogic<MEM_DIRUZO_CastleSuite> memDiruzoCastleSuite{"CASTLE_SUITE", {"MEM_DIRUZO"}};
