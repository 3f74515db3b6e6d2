/*
 * A puzzle of three triangles that are turned by dragging and open the stash once each points into
 * its target. Pressing stores the touch and whether the turn can be paid for, each move turns the
 * triangle on from the last touch, and release or cancel checks whether it fits. What is saved is
 * the stash and which triangles were paid for, while the fit is read from the nodes.
 */
#include "Classes/HiddenObjects/Rooms/CastleSuite/HOCastleSuite.h"

#include "Classes/Hints/HintBoards.h"
#include "Classes/Locations/Closeups/TriangleLock.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/GameCloseup.h"

using engine::Node;

namespace {

constexpr struct Triangle {
    const char *node, *catcher, *target;
    Flag paid;
} triangles[]{{"up_triangle", "cr_triangle_a", "cr_triangle_a_fin", {"TRIANGLE_A_PAID"}},
              {"left_triangle", "cr_triangle_b", "cr_triangle_b_fin", {"TRIANGLE_B_PAID"}},
              {"right_triangle", "cr_triangle_c", "cr_triangle_c_fin", {"TRIANGLE_C_PAID"}}};

// Null for no catcher or for one that belongs to no triangle, so the handlers below ignore other
// catchers.
const Triangle* triangleOf(const QVCatcherNode* catcher) {
    const Triangle* triangle = catcher ? std::ranges::find(triangles, catcher->getName(), &Triangle::catcher) : std::end(triangles);
    return triangle != std::end(triangles) ? triangle : nullptr;
}

} // namespace

void HOCastleSuite::showStash() {
    setShown("hidden_stash_box", !stash.saved || isTrashHO("handgun"));
    if (!checkCUName(stash.in)) return;
    setShown(cu("clipping_door"), stash.saved);
    for (const char* part : {"door", "up_light"}) setShown(cu(part), !stash.saved);
    for (const Triangle& triangle : triangles) {
        setShown(cu(triangle.node), !stash.saved);
        // Off in either state: onCloseupOpened() turns them on, and only for a stash that is still
        // shut.
        setTouchable(cu(triangle.catcher), false);
    }
}

void HOCastleSuite::scrambleTriangles() {
    triangleLock::scramble({nodeOf(cu(triangles[0].node)), nodeOf(cu(triangles[1].node)), nodeOf(cu(triangles[2].node))});
}

void HOCastleSuite::onCloseupOpened(Name name, GameCloseup* closeup) {
    HORoom::onCloseupOpened(name, closeup);
    if (name != stash.in || stash.saved) return;
    act(cu("door"), "puzzle_default").then([this] {
        // The player may have left the closeup while the door's animation ran.
        if (!checkCUName(stash.in)) return;
        for (const Triangle& triangle : triangles) setTouchable(cu(triangle.catcher), true);
    });
}

bool HOCastleSuite::isInPlace(size_t triangle) const {
    return triangleLock::pointsInto(nodeOf(cu(triangles[triangle].node)), nodeOf(cu(triangles[triangle].target)));
}

// --- Turning

void HOCastleSuite::onCloseupCatcherClickDown(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) {
    HORoom::onCloseupCatcherClickDown(name, closeup, catcher, touch, event);
    if (!triangleOf(catcher) || !touch) return;
    lastTouch_ = touch->location;
    canTurn_ = canPay(Price::Multiple);
}

void HOCastleSuite::onCloseupCatcherMoved(Name, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) {
    const Triangle* triangle = triangleOf(catcher);
    Node* node = triangle && touch && canTurn_ ? nodeOf(cu(triangle->node)) : nullptr;
    if (!node) return;
    keepSounding("CIRCLES_TURN");
    triangleLock::turn(*node, lastTouch_, touch->location);
    // The turn is the step between two touches, so lastTouch_ has to move along or the same angle
    // would be added again.
    lastTouch_ = touch->location;
}

void HOCastleSuite::onCloseupCatcherClickUp(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) {
    HORoom::onCloseupCatcherClickUp(name, closeup, catcher, touch, event);
    releaseTriangle(catcher);
}

void HOCastleSuite::onCloseupCatcherClickCanceled(Name, GameCloseup*, QVCatcherNode* catcher, Touch*, Event*) { releaseTriangle(catcher); }

void HOCastleSuite::releaseTriangle(const QVCatcherNode* catcher) {
    const Triangle* triangle = triangleOf(catcher);
    if (!triangle || stash.saved) return;
    canTurn_ = false;
    endSounding();
    // The pointer's distance from the start of the array is its index: 1 for left_triangle.
    if (!isInPlace(static_cast<size_t>(triangle - triangles))) return;

    // A fit within the target is straightened to exactly 0, before all three are checked below.
    nodeOf(cu(triangle->node))->setRotation(0);
    stopHint(cu(triangle->node));
    playSound("CIRCLES_FIXATE");
    // The flag is kept for each triangle, so one that is turned away and fitted again is not
    // charged twice.
    if (once(triangle->paid)) pay(Price::Multiple);
    if (isInPlace(0) && isInPlace(1) && isInPlace(2)) move(stash, true);
}

// A test robot is shown one at a time.
HORoom::HintRules HOCastleSuite::stashHints() const {
    Strings astray;
    // With the first in place and the others not, shown boards get left_triangle and
    // right_triangle, otherwise left_triangle alone.
    for (size_t i = 0; i < std::size(triangles); ++i)
        if (!isInPlace(i) && (astray.empty() || !hintBoards::areShown())) astray.push_back(triangles[i].node);
    return {{!stash.saved, astray, "ROTATE_CIRCLE"}};
}
