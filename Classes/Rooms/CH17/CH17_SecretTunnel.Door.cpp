// The door is tried and photographed. With both insignias in, its rings turn: a ring's angle is the time of its paused track.

#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Rooms/CH17/CH17_SecretTunnel.h"
#include "Classes/SceneTools/Tapping.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/Room.h"

#include <numbers>

namespace {

// Shares of a whole turn.
constexpr float rightTurn = 0.5f, snapWindow = 0.03f;

} // namespace

const CH17_SecretTunnel::Ring* CH17_SecretTunnel::ringOf(Name name) {
    for (const Ring& ring : rings)
        if (name == ring.item || name == ring.catcher) return &ring;
    return nullptr;
}

BSpineAnimation* CH17_SecretTunnel::skeletonOf(const Ring& ring) const {
    return nodeOf<BSpineAnimation>(cu(std::string("anim_clipper/") + ring.skeleton));
}

engine::Node* CH17_SecretTunnel::released(const Ring& ring) const {
    BSpineAnimation* skeleton = skeletonOf(ring);
    if (skeleton) skeleton->resumeAnimation();
    return skeleton;
}

// --- What is seen and said

void CH17_SecretTunnel::updateCUDoor() {
    updateCUDoorCatchers();
    updateCUDoorVisualState();
    updateCUDoorStory();
}

void CH17_SecretTunnel::updateCUDoorCatchers() {
    setEnabled(cu("cr_all"), (after("BB_17_64@END") && !doorTried) || between("CAMERA@SECRET_TUNNEL_DOOR@END", "BB_17_35@START") || doorUnlocked);
    for (const Ring& ring : rings) {
        setEnabled(cu(ring.catcher), after("BB_17_35@START") && !doorUnlocked);
        if (holds(ring.item)) enable(cu(ring.consumer));
    }
    setEnabled(cu("cr_ring"), after("BB_17_35@START") && !ringsTouched);
}

void CH17_SecretTunnel::updateCUDoorVisualState() {
    loop(door(), "door_idle_1");
    for (const Ring& ring : rings) {
        const bool turns = !doorUnlocked && ring.hasInsignia && areBothGiven();
        loop(released(ring), ring.track(doorUnlocked ? "idle_2" : turns ? "action_360" : ring.hasInsignia ? "idle_1" : "idle_0"));
        BSpineAnimation* skeleton = skeletonOf(ring);
        if (!skeleton || !turns) continue;
        skeleton->pauseAnimation();
        skeleton->setCurTrackTime(ring.turn * skeleton->getMaxTrackTime());
    }
}

void CH17_SecretTunnel::updateCUDoorStory() {
    if (doorTried && before("BB_17_16@END")) return showStoryBBT("BB_17_16");
    if (between("BB_17_16@END", "BB_17_21@END")) return showStoryBBT("BB_17_21");
    if (areBothGiven() && !doorUnlocked && before("BB_17_35@END")) return showStoryBBT("BB_17_35");
    if (between("BB_17_21@END", "CAMERA@SECRET_TUNNEL_DOOR@END")) return runCameraWithTemplate("SECRET_TUNNEL_DOOR");
    if (doorUnlocked && before("BB_17_36@END")) return showStoryBBT("BB_17_36");
}

// --- Taps and the insignias

void CH17_SecretTunnel::onDoorTapped(Name catcher) {
    if (const Ring* ring = ringOf(catcher)) return letGo(*ring);
    if (catcher == "cr_ring") return rattleRings();
    if (catcher != "cr_all") return;
    if (!doorTried) return tryToOpenDoor();
    if (doorUnlocked) return openDoor();
    showIdleBBT(firstOf({{after("DLG_CH17_D03@END"), "BB_17_32"}, {after("DLG_CH17_D12@END"), "BB_17_62"}, {true, "BB_17_31"}}));
}

void CH17_SecretTunnel::tryToOpenDoor() {
    doorTried.set();
    for (const Ring& ring : rings) play(released(ring), "door_action_1").locked();
    play(door(), "door_action_1").locked().hudLocked().then([this] { updateCUDoor(); });
}

void CH17_SecretTunnel::rattleRings() {
    for (const Ring& ring : rings) play(released(ring), ring.track("action_1_1")).locked();
    play(door(), "door_action_1").locked().hudLocked().then([this] { updateCUDoor(); });
}

void CH17_SecretTunnel::openDoor() {
    doorOpened.set();
    disable("cr_cu_door");
    updateSceneStaticState();
    for (const Ring& ring : rings) play(released(ring), "door_action_2").locked();
    play(door(), "door_action_2").locked().hudLocked().then([this] { closeCU(); });
}

// One at a time. The first may still wait for the close-up when the second is given.
void CH17_SecretTunnel::useGivenInsignia() {
    for (const Ring& ring : rings)
        if (ring.isGiven() && !ring.hasInsignia) return useInsignia(ring);
}

void CH17_SecretTunnel::useInsignia(const Ring& ring) {
    ring.hasInsignia.set();
    completeHint("CH17_INSERT_INSIGNIA", ring.hint);
    updateSceneStaticState();
    if (!areBothGiven()) showIdleBBT(ring.aloneText);
    play(released(ring), ring.track("action_1")).locked().hudLocked().then([this] {
        updateCUDoorVisualState();
        updateCUDoorCatchers();
        useGivenInsignia();
    });
}

// --- Turning a ring

void CH17_SecretTunnel::onCloseupCatcherMoved(Name, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) {
    const Ring* ring = ringOf(catcher->getName());
    BSpineAnimation* skeleton = ring ? skeletonOf(*ring) : nullptr;
    if (!skeleton) return;
    hasTurned_ |= !tapping::isTap(*touch);
    rotateCircle(*skeleton, *catcher, *touch);
    grind(*ring, 0.2f);
}

void CH17_SecretTunnel::rotateCircle(BSpineAnimation& skeleton, const Node& catcher, const Touch& touch) {
    const float length = skeleton.getMaxTrackTime();
    if (length <= 0) return;
    const auto armOf = [&](const Vec2& finger) { return catcher.getParent()->convertToNodeSpace(finger) - catcher.getPosition(); };
    const Vec2 from = armOf(lastFinger_.value_or(touch.start)), to = armOf(touch.location);
    lastFinger_ = touch.location;
    const float clockwise = std::atan2(from.y * to.x - from.x * to.y, from.x * to.x + from.y * to.y) / (2 * std::numbers::pi_v<float>);
    const float turn = skeleton.getCurTrackTime() / length + clockwise;
    skeleton.setCurTrackTime((turn - std::floor(turn)) * length);
}

// It is heard for as long as the ring keeps moving.
void CH17_SecretTunnel::grind(const Ring& ring, float seconds) {
    if (grinding_ != ring.sound) {
        if (!grinding_.empty()) stopSound(grinding_);
        grinding_ = ring.sound;
        playSound(grinding_);
    }
    getSession()->unschedule("DISABLE_SOUND");
    getSession()->scheduleOnce("DISABLE_SOUND", seconds, [this](float) { stopSound(std::exchange(grinding_, {})); });
}

void CH17_SecretTunnel::onCloseupCatcherClickCanceled(Name, GameCloseup*, QVCatcherNode* catcher, Touch*, Event*) {
    if (const Ring* ring = ringOf(catcher->getName())) letGo(*ring);
}

void CH17_SecretTunnel::letGo(const Ring& ring) {
    const BSpineAnimation* skeleton = skeletonOf(ring);
    if (!skeleton || skeleton->getMaxTrackTime() <= 0 || doorUnlocked) return;
    if (!hasTurned_) showIdleBBT("BB_17_35"); // whoever only taps it may not know what to do
    ring.turn.set(skeleton->getCurTrackTime() / skeleton->getMaxTrackTime());
    ring.isRight.set(updateCircleFinalPos(ring));
    recheckCUDoorFinalCondition();
}

// A ring that is nearly right glides the rest of the way.
bool CH17_SecretTunnel::updateCircleFinalPos(const Ring& ring) {
    const float from = ring.turn, way = rightTurn - from, length = skeletonOf(ring)->getMaxTrackTime();
    if (std::abs(way) >= snapWindow) return false;
    const int steps = std::max(1, static_cast<int>(std::abs(way) * 10 / snapWindow));
    const float seconds = std::abs(way) * length;
    for (int step = 1; step <= steps; ++step)
        runAfter(seconds * step / steps, [this, &ring, time = (from + way * step / steps) * length] {
            if (BSpineAnimation* skeleton = skeletonOf(ring)) skeleton->setCurTrackTime(time);
        });
    lockTouches();
    unlockTouches(seconds);
    ring.turn.set(rightTurn);
    grind(ring, 0.1f);
    return true;
}

void CH17_SecretTunnel::recheckCUDoorFinalCondition() {
    if (!rings[0].isRight || !rings[1].isRight) return;
    doorUnlocked.set();
    playSound("CU_DOOR_UNLOCK");
    updateCUDoor();
}

void CH17_SecretTunnel::generateHintComponents(Name hint, HintComponents& components) {
    if (hint != "CH17_INSIGNIA_ROTATE_HT_INSIGNIAS_OUTER_INNER" || !getCU()) return;
    for (const Ring& ring : rings)
        if (!ring.isRight) return components.push_back(zoneHint(*getCU(), ring.hintZone));
}
