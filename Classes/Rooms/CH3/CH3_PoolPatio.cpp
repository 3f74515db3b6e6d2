// The gate to the courtyard has a handle that slides and then turns. At the chapter's end Bird is scrubbing the tiles.

#include "Classes/Locations/Island/LC_PoolPatio.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/Room.h"

#include <cmath>
#include <numbers>
#include <optional>
#include <utility>

class CH3_PoolPatio : public LC_PoolPatio {
    static constexpr Flag gateOffered{"COURTYARD_FIRST_INITED"}, birdPlaced{"COURTYARD_SECOND_INITED"}, gateSeen{"COURTYARD_CU_FIRST_INITED"},
        handleSlid{"GATE_HANDLE_MOVED"}, slideArrowPlayed{"HORIZONTAL_ARROW_PLAYED"}, turnArrowPlayed{"CIRCULAR_ARROW_PLAYED"};
    static constexpr Deed standingUp{"BIRD_STAND_UP_STARTED", "BIRD_STAND_UP_FINISHED"};
    static constexpr const char* hints = "CH03_STARSHIP_HO";
    // Shares of the tracks that the finger scrubs.
    static constexpr float slideEnough = 0.75f, turnEnough = 0.9f;
    static constexpr float fullTurn = 2 * std::numbers::pi_v<float>, mostTurn = 6.4f;

    float slid_ = 0, turned_ = 0; // the tracks' times where the handle was let go
    float turnAngle_ = 0;         // clockwise
    std::optional<float> lastAngle_;
    bool isHandleSilent_ = true;

    static bool isCleaningTime() { return after("CAMERA@STUDY_EVIDENCES@END"); }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_courtyard_gate", [this] { updateCUCouryardGateState(); });
        repair(standingUp);
        updateCharIdleStates();
        sideScenesDependences();
        updateSceneStaticState();
        continueStory();
    }

    void sideScenesDependences() {
        if (after("CS_ZIVUZ_CARRIED_OUT@END") && !isCleaningTime() && once(gateOffered)) enable("cr_cu_courtyard_gate");
        if (isCleaningTime() && once(birdPlaced)) {
            placeHere("CHAR_BIRD");
            enable("cr_courtyard", "cr_aquarium");
            lockScene("AQUA_ROOM");
            lockScene("COURTYARD");
        }
    }

    void updateCharIdleStates() {
        if (!isCleaningTime()) return;
        if (before("DLG_CH3_D18@START")) birdCleans();
        else if (standingUp.finished) loop("CHAR_BIRD", "idle_2");
    }

    void updateSceneStaticState() {
        loop("anim_gate", after("COURTYARD_GATE_OPENED") ? "idle_1" : "idle_0");
        if (!isCleaningTime()) return;
        if (after("DLG_CH3_D18@START")) return hide("blood_2");
        hide("blood_1", "blood");
        show("blood_2", "bucket");
    }

    void updateSceneDynamicState() override {
        if (!isCleaningTime()) return;
        if (standingUp.started && before("DLG_CH3_D18@START")) return runStoryDialog("DLG_CH3_D18");
        if (standingUp.finished && before("DLG_CH3_D18@END")) return loop("CHAR_BIRD", "idle_2");
        if (after("DLG_CH3_D18@END")) return payAndOpenChapter("CS_FREDDIE_VS_ZOD", "CH4");
        if (before("DLG_CH3_D18@START")) return birdCleans();
    }

    // --- Bird

    void birdCleans() {
        loop("CHAR_BIRD", "idle_1");
        playSound("BIRD_CLEANS_BLOOD");
    }

    void onQVCharSATouched(Name character, Name state) override {
        if (character != "CHAR_BIRD" || state != "State1") return;
        begin(standingUp);
        playSound("BIRD_CLEANING_END_STANDUP");
        play("CHAR_BIRD", "action_1").then([this] {
            finish(standingUp);
            stopSound("BIRD_CLEANING_END_STANDUP");
            updateCharIdleStates();
        });
        continueStory();
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        LC_PoolPatio::onSpineAnimTrackComplete(node, track);
        if (node == "c_bird" && track == "idle_1") replaySound("BIRD_CLEANS_BLOOD");
    }

    void onSpineAnimTrackEnd(Name node, Name track) override {
        if (node == "c_bird" && track == "idle_1") stopSound("BIRD_CLEANS_BLOOD");
    }

    // No door shakes in this chapter.
    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (isCleaningTime() && isOneOf(teleport->getTeleportSceneID(), {"AQUA_ROOM", "COURTYARD"}) && before("BB_3_64@END")) showStoryBBT("BB_3_64");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH3_D18") return;
        unlockScene("AQUA_ROOM");
        unlockScene("COURTYARD");
        updateSceneStaticState();
        continueStory();
    }

    // --- The gate's handle

    BSpineAnimation* mechanism() const { return nodeOf<BSpineAnimation>(cu("anim_mechanism")); }
    static bool isHandle(Name catcher) { return catcher == "cr_handle_state1" || catcher == "cr_handle_state2"; }
    static bool covers(const Node& node, const Vec2& world) { return engine::Rect({}, node.getContentSize()).contains(node.convertToNodeSpace(world)); }
    bool hasScrubbed(float share) const { return mechanism()->getCurTrackTime() >= share * mechanism()->getMaxTrackTime(); }

    void updateCUCouryardGateState() {
        if (once(gateSeen)) enable(cu("cr_handle_state1"));
        if (after("COURTYARD_GATE_OPENED")) return;
        holdMechanism();
        if (once(handleSlid ? turnArrowPlayed : slideArrowPlayed)) showMovement();
    }

    void showMovement() { playArrow(cu(handleSlid ? "help_2" : "help_1")); }

    void holdMechanism() {
        if (!mechanism()) return;
        play(mechanism(), handleSlid ? "action_2" : "action_1");
        mechanism()->pauseAnimation();
        mechanism()->setCurTrackTime(handleSlid ? turned_ : slid_);
    }

    void onCloseupCatcherClickDown(Name, Name catcher) override {
        if (isHandle(catcher)) holdMechanism();
    }

    void onCloseupCatcherMoved(Name, GameCloseup*, QVCatcherNode* handle, Touch* touch, Event*) override {
        if (!isHandle(handle->getName()) || !mechanism()) return;
        if (covers(*handle, touch->start)) return handleSlid ? turn(*handle, *touch) : slide(*handle, *touch);
        // A finger that began beside the handle has lost it for a moment.
        (handleSlid ? turned_ : slid_) = mechanism()->getCurTrackTime();
        handle->setIsTouchEnabled(false);
        runAfter(0.5f, [this, name = handle->getName()] {
            if (auto* catcher = nodeOf<QVCatcherNode>(cu(name))) catcher->setIsTouchEnabled(true);
            lastAngle_.reset();
        });
    }

    void slide(const Node& handle, const Touch& touch) {
        const float length = mechanism()->getMaxTrackTime();
        const float time = slid_ + (touch.start.x - touch.location.x) / handle.getBoundingBox().size.width * length;
        mechanism()->setCurTrackTime(std::clamp(time, 0.0f, length));
        if (time > 0) creak("CU_POOL_GATE_TURN");
        if (hasScrubbed(slideEnough)) onHandleGateMoved();
    }

    void turn(const Node& handle, const Touch& touch) {
        const Node* background = nodeOf(cu("background"));
        if (!background || !covers(*background, touch.location)) return;
        const auto angleOf = [&](const Vec2& finger) {
            const Vec2 arm = handle.getParent()->convertToNodeSpace(finger) - handle.getPosition();
            return std::atan2(arm.y, arm.x);
        };
        const float angle = angleOf(touch.location);
        turnAngle_ = std::clamp(turnAngle_ - std::remainder(angle - lastAngle_.value_or(angleOf(touch.start)), fullTurn), 0.0f, mostTurn);
        lastAngle_ = angle;
        mechanism()->setCurTrackTime(std::min(turnAngle_ / fullTurn, 1.0f) * mechanism()->getMaxTrackTime());
        if (turnAngle_ > 0) creak("CU_POOL_GATE_SPIN");
        if (hasScrubbed(turnEnough)) onHandleGateOpened();
    }

    // It is heard for as long as the handle keeps moving.
    void creak(Name sound) {
        if (std::exchange(isHandleSilent_, false)) playSound(sound);
        getSession()->unschedule("DISABLE_SOUND");
        getSession()->scheduleOnce("DISABLE_SOUND", 0.2, [this, sound](float) { hush(sound); });
    }

    void hush(Name sound) {
        isHandleSilent_ = true;
        stopSound(sound);
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (!mechanism()) return;
        if (catcher == "cr_handle_state1" && !handleSlid) slid_ = mechanism()->getCurTrackTime();
        if (catcher == "cr_handle_state2") turned_ = mechanism()->getCurTrackTime();
        lastAngle_.reset();
        // Whoever lets go too early may have missed how it moves.
        if (catcher == (handleSlid ? "cr_handle_state2" : "cr_handle_state1") && before("COURTYARD_GATE_OPENED")) showMovement();
    }

    void onCloseupCatcherClickCanceled(Name closeup, GameCloseup*, QVCatcherNode* catcher, Touch*, Event*) override {
        onCloseupCatcherClickUp(closeup, catcher->getName());
    }

    void onHandleGateMoved() {
        completeHint(hints, "LEFT_ARROW");
        hush("CU_POOL_GATE_TURN");
        handleSlid.set();
        disable(cu("cr_handle_state1"));
        enable(cu("cr_handle_state2"));
        updateCUCouryardGateState();
    }

    void onHandleGateOpened() {
        if (!reportOnce("COURTYARD_GATE_OPENED")) return;
        completeHint(hints, "ROUND_ARROW");
        completeHint(hints, "OPEN_GATE_CU");
        hush("CU_POOL_GATE_SPIN");
        openErrand("COURTYARD", "cr_courtyard");
        disable("cr_cu_courtyard_gate", cu("cr_handle_state2"));
        playSound("CU_POOL_GATE_FINISH");
        playSound("CU_POOL_GATE_UNLOCK");
        mechanism()->resumeAnimation();
        play(mechanism(), "action_3").locked().then([this] { closeCU(0.78f); });
    }

    void onCloseupClosed(Name) override {
        turnArrowPlayed.set(false);
        slideArrowPlayed.set(false);
        if (after("COURTYARD_GATE_OPENED")) play("anim_gate", "action_0").then([this] { updateSceneStaticState(); });
    }
};

const SceneLogic<CH3_PoolPatio> ch3PoolPatio{"POOL_PATIO", {"CH3"}};
