/*
 * Turns the clock's hands under the finger, each with its half of the moon, until the two have
 * come far enough in total for the halves to give way to one full moon. The angles and the joined
 * flag are saved, and updateCUClockState rebuilds the close-up from them. A drag runs from
 * onCloseupCatcherMoved to joinMoon, which pays, stores the flag and only then redraws;
 * releaseMoon follows when the moon is found.
 */
#include "Classes/HiddenObjects/Rooms/Study/HOStudy.h"

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "engine/actions/Changes.h"

#include <numbers>

using engine::Node;
using engine::Vec2;

namespace {

// In degrees. Unturned, the first hand points right and the second up; they meet when they have come this far together.
constexpr float firstHandLimit = 30, meetingTurn = 115;
constexpr Flag moonJoined{"MOON_MERGED"}, anglesSaved{"CLOCK_INITED"};

float degreesOf(float cosine) { return std::acos(std::clamp(cosine, -1.0f, 1.0f)) * 180 / std::numbers::pi_v<float>; }

// Clockwise is positive, so a finger above the axle gives a negative angle. At (1, 1) the hand
// turns to -45; at (1, -1) the 45 is cut to 30. Left of the axle 115 is taken instead: -115 above
// it, and again 30 below.
float firstHandTowards(const Vec2& finger) {
    const float angle = finger.x < 0 ? meetingTurn : degreesOf(finger.x / finger.length());
    return std::min(finger.y < 0 ? angle : -angle, firstHandLimit);
}

float secondHandTowards(const Vec2& finger) { return finger.x < 0 ? 0 : degreesOf(finger.y / finger.length()); }

constexpr struct Hand {
    const char *node, *catcher, *moonHalf;
    Saved<float> angle;
    float (*towards)(const Vec2& fingerFromAxle);
} hands[]{{"arrow1", "cr_drag_arrow1", "thin_moon", {"CLOCK_ARROW1_ANGLE"}, firstHandTowards},
          {"arrow2", "cr_drag_arrow2", "thick_moon", {"CLOCK_ARROW2_ANGLE"}, secondHandTowards}};

const Hand* handOf(const QVCatcherNode& catcher) {
    const Hand* hand = std::ranges::find(hands, catcher.getName(), &Hand::catcher);
    return hand != std::end(hands) ? hand : nullptr;
}

void turn(const ScriptWords& room, const Hand& hand) {
    for (const char* name : {hand.node, hand.catcher, hand.moonHalf})
        if (Node* node = room.nodeOf(ScriptWords::cu(name))) node->setRotation(hand.angle);
}

} // namespace

void HOStudy::updateCUClockState() {
    if (!shown(cu("arrow1")) || !shown(cu("arrow2"))) return;
    const bool isFirstLook = once(anglesSaved);
    for (const Hand& hand : hands) {
        // The first time, the angles come from the way the hands stand in the layout; later the
        // saved ones win.
        if (isFirstLook) hand.angle.set(nodeOf(cu(hand.node))->getRotation());
        turn(*this, hand);
        setTouchable(cu(hand.catcher), !moonJoined && isHOCanBeTaken("full_moon"));
    }
    // full_moon is a child of thin_moon, so that carrier stays shown after joining and just the
    // drawn halves are made transparent.
    setShown(cu("thin_moon/full_moon"), moonJoined && !isHOTaken("full_moon"));
    setGatherable({"full_moon"}, moonJoined);
    if (!moonJoined) return show(cu("thin_moon"), cu("thick_moon"));
    for (const char* name : {"thick_moon", "thin_moon/thin_moon"})
        if (Node* half = nodeOf(cu(name))) half->setOpacity(0);
}

void HOStudy::onCloseupCatcherClickDown(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) {
    HORoom::onCloseupCatcherClickDown(name, closeup, catcher, touch, event);
    if (const Hand* hand = handOf(*catcher)) stopHint(cu(hand->node));
}

void HOStudy::onCloseupCatcherMoved(Name, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) {
    const Hand* hand = handOf(*catcher);
    const Node *face = nodeOf(cu("background")), *axle = nodeOf(cu("round_patch"));
    if (!hand || !face || !axle || moonJoined || !canPay(Price::Combination)) return;
    const Vec2 finger = axle->convertToNodeSpace(touch->location) - axle->getAnchorInPoints();
    // A finger right on the axle has no direction, and its zero length would be a divisor in the
    // angle functions.
    if (finger.length() == 0 || !face->getBoundingBox().contains(face->convertToNodeSpace(touch->location))) return;

    hand->angle.set(hand->towards(finger));
    turn(*this, *hand);
    // Travel is counted from 30 and 0: hands at -25 and 60 have come 55 and 60, which makes 115,
    // and the halves join.
    if (std::abs(hands[0].angle - firstHandLimit) + std::abs(hands[1].angle) >= meetingTurn) joinMoon();
    else keepSounding("CLOCK_WIND");
}

void HOStudy::joinMoon() {
    pay(Price::Combination);
    moonJoined.set();
    updateCUClockState();
    for (const Hand& hand : hands) stopHint(cu(hand.node));
    endSounding();
    playSound("FULL_MOON_CONNECT");
    reportCustomHOInteractionMetric("CLOCKHANDS", 3);
}

// Off its hand and upright, before it flies.
void HOStudy::releaseMoon() {
    Node *moon = nodeOf(cu("thin_moon/full_moon")), *carrier = nodeOf(cu("thin_moon"));
    if (!moon) return;
    // The moon has to leave its carrier first, or hiding thin_moon would hide it as well.
    SceneHelper::changeParentNodeWithPositionRecalc(moon, carrier->getParent());
    hide(cu("thin_moon"), cu("thick_moon"));
    moon->setRotation((1 - moon->getRotation() / meetingTurn) * 90);
    moon->runAction(engine::rotateTo(0.2f, 0));
}
