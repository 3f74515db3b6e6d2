// Radoz won't leave her suite with that hair. The brush is on the table by the window.

#include "Classes/Locations/House/LC_AquariumRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

// Leads Radoz from waking to tidy hair, by way of the mirror, the brush on the table and the
// mirror again. Flags and story marks decide in updateSceneDynamicState() which text is due, and
// the end of a text enables the next catcher. In the mirror, updateCUBrushHairMirror() draws what
// is saved, and useHairbrush() records a side, plays it and draws again. When both sides are done
// the mirror closes, and the closing lets the story go on to the last text and reopen the patio.
class CH16_AquaRoom : public LC_AquariumRoom {
    static constexpr Flag awake{"CHAPTER_15_END"}, patioShut{"TELEPORT_LOCKED"}, mirrorSeen{"CU_MIRROR_OPENED"}, brushTaken{"HAIRBRUSH_TAKEN"},
        brushRaised{"TO_ARMS!"};
    static constexpr const char *hints = "CH16_AQUARIUM_RADOZ", *mirror = "cu_brush_hair_mirror", *titleCard = "TT_CH15_01";

    // All that differs between the two sides, so that useHairbrush() serves both. The two objects
    // are static, which lets the animation's callback keep a reference to one.
    struct Side {
        Deed brushing;
        const char *catcher, *action, *tidy;
    };
    static constexpr Side left{{"HAIRBRUSH_USED_LEFT", "ACTION_LEFT_END", hints, {"HT_BRUSH_HAIR_1"}}, "cr_left", "action_left", "left_fixed"},
        right{{"HAIRBRUSH_USED_RIGHT", "ACTION_RIGHT_END", hints, {"HT_BRUSH_HAIR_2"}}, "cr_right", "action_right", "right_fixed"};

    // A side counts from its beginning, not from the end of its animation.
    static bool isHairDone() { return left.brushing.started && right.brushing.started; }

    void onLCLogicOpened() override {
        // Comes first because a side left unfinished would make useHairbrush() refuse both.
        repair(left.brushing, right.brushing);
        sideScenesDependencies();
        updateSceneStaticState();
        setCUStateFunc(mirror, [this] { updateCUBrushHairMirror(); });
        setCUStateFunc("cu_table_near_window", [this] { enable(cu("cr_back"), cu("cr_hairbrush")); });
        continueStory();
    }

    void sideScenesDependencies() {
        const bool dayIsOver = after("DLG_CH15_D07@END") && (after("DLG_CH15_D03_1@END") || after("DLG_CH15_D03_2@END"));
        // While the title card is still running, awake is left to onTransitionEffectFinish(), or
        // the first text would come up under the card. If the scene is opened later without the
        // card, it is set here.
        if (dayIsOver && hud() && hud()->getCurrentlyRunningTransitionID() != titleCard) awake.set();
    }

    void onTransitionEffectFinish(Name effect) override {
        if (effect != titleCard) return;
        awake.set();
        continueStory();
    }

    void updateSceneStaticState() { setShown("hairbrush", !brushTaken); }

    void updateSceneDynamicState() override {
        if (awake && before("BB_16_01@END")) {
            // Shut once, at the waking, and opened again when both sides are brushed.
            if (once(patioShut)) lockScene("POOL_PATIO");
            return showStoryBBT("BB_16_01");
        }
        // mirrorSeen is set when the mirror opens, and its closing continues the story, so a first
        // look leads to this text.
        if (mirrorSeen && before("BB_16_03@END")) return showStoryBBT("BB_16_03");
        if (isHairDone() && before("BB_16_04@END")) {
            unlockScene("POOL_PATIO");
            return showStoryBBT("BB_16_04");
        }
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (teleport->checkTeleportSceneID("POOL_PATIO")) showIdleBBT("BB_16_02");
    }

    // --- The brush

    void takeHairbrush() {
        receive("HAIRBRUSH");
        // The scene's own flag for the brush on the table, set here so that
        // updateSceneStaticState() hides it in the same step.
        brushTaken.set();
        disable("cr_cu_table_near_window");
        updateSceneStaticState();
        act(cu("hairbrush_1"), "take").locked().then([this] { closeCU(); });
    }

    void onIBItemAdded(Name item) override {
        LC_AquariumRoom::onIBItemAdded(item);
        if (item != "HAIRBRUSH") return;
        enable("cr_consumer");
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "HAIRBRUSH") return;
        disable("cr_consumer");
        // BB_16_14 follows from onCloseupOpened() on this way. With the brush used inside the
        // mirror, that moment is past, and the text is shown directly.
        openCloseupFrom(mirror);
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item != "HAIRBRUSH") return;
        disable(cu("cr_consumer"));
        updateCUBrushHairMirror();
        showStoryBBT("BB_16_14");
    }

    // --- The mirror

    static Thing radoz() { return cu("anim_clipper/anim_radoz"); }

    // Three stages: without the brush she idles and the mirror can be tapped, then the brush is
    // raised once, and after that the sides can be brushed.
    void updateCUBrushHairMirror() {
        if (!nodeOf(radoz())) return;
        if (before("HAIRBRUSH@USED")) {
            loop(radoz(), "idle_1");
            return enable(cu("cr_mirror"), cu("cr_consumer"));
        }
        // once() sets the flag, so when raiseBrush() calls this method again at its end, it goes
        // on past this line.
        if (once(brushRaised)) return raiseBrush();
        disable(cu("cr_mirror"));
        const bool isUntouched = !left.brushing.started && !right.brushing.started;
        // Before the first stroke one shared group takes both directions. Afterwards just the
        // catcher of the side still to be done is made swipeable.
        setCUCatcherFirstGroupEnabled(isUntouched);
        // With the left side done, left_fixed goes to 2 and idle_2 to 1. With both done,
        // left_fixed is at 2, right_fixed at 1 and idle_2 at 0. With none, idle_2 itself is at 2.
        int layer = 2; // a tidy side lies over her idle
        for (const Side* side : {&left, &right}) {
            if (side->brushing.started) loop(radoz(), side->tidy, layer--);
            else if (!isUntouched) setSwipeable(cu(side->catcher), true);
        }
        loop(radoz(), "idle_2", layer);
        if (isHairDone()) closeCU(1);
    }

    void raiseBrush() {
        play(radoz(), "action_1").locked().then([this] { updateCUBrushHairMirror(); });
    }

    void setCUCatcherFirstGroupEnabled(bool enabled) {
        setSwipeable(cu("cr_first"), enabled);
        for (const char* catcher : {"cr_first_left_tap", "cr_first_right_tap"}) setEnabled(cu(catcher), enabled);
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != mirror) return;
        mirrorSeen.set();
        if (between("HAIRBRUSH@USED", "BB_16_14@END")) showStoryBBT("BB_16_14");
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_hairbrush") takeHairbrush();
        if (catcher == "cr_mirror") lookInMirror();
        if (isOneOf(catcher, {"cr_left", "cr_first_left_tap"})) useHairbrush(left);
        if (isOneOf(catcher, {"cr_right", "cr_first_right_tap"})) useHairbrush(right);
    }

    void onCloseupCatcherGestureCompleted(Name closeup, Name catcher, Name gesture) override {
        // The other catchers stand for one side each, so a finished gesture on them counts as a
        // tap. On cr_first the side is read from the gesture's name.
        if (catcher != "cr_first") return onCloseupCatcherClickUp(closeup, catcher);
        if (gesture.find("_LEFT") != std::string::npos) return useHairbrush(left);
        if (gesture.find("_RIGHT") != std::string::npos) return useHairbrush(right);
    }

    void lookInMirror() {
        if (holds("HAIRBRUSH")) return showIdleBBT("BB_16_13");
        // The first tap without the brush tells the story text, and later ones an idle text. Once
        // the brush is used, neither branch applies.
        if (before("HAIRBRUSH@TAKEN")) return after("BB_16_03@END") ? showIdleBBT("BB_16_30") : showStoryBBT("BB_16_03");
    }

    // One stroke may end on two catchers.
    void useHairbrush(const Side& side) {
        // Refuses a side already brushed, and any stroke while the other side's animation is still
        // running.
        if (side.brushing.started || isUnfinished(left.brushing) || isUnfinished(right.brushing)) return;
        begin(side.brushing);
        setCUCatcherFirstGroupEnabled(false);
        disable(cu(side.catcher));
        // begin() has counted this side already: after the first the scene's catcher stays
        // enabled, and with the second it is disabled before the mirror closes.
        setEnabled("cr_cu_brush_hair_mirror", !isHairDone());
        play(radoz(), side.action).locked().then([this, &side] {
            finish(side.brushing);
            updateCUBrushHairMirror();
        });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == mirror) continueStory();
    }

    void onBlackBarFinish(Name text) override {
        // The catchers open up in the order of the story: the mirror after the waking, the table
        // after the look in the mirror.
        if (text == "BB_16_01") enable("cr_cu_brush_hair_mirror");
        if (text == "BB_16_03") enable("cr_cu_table_near_window");
    }
};

const SceneLogic<CH16_AquaRoom> ch16AquaRoom{"AQUA_ROOM", {"CH16"}};
