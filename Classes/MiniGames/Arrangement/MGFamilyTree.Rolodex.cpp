/*
 * Runs the two boxes that hold the plates not lying in the frame: it deals them out, turns the
 * page and takes plates back. The order of plates and the shown pair are kept by rolodex_, and the
 * code here brings the skeletons in line with it. A press on a box is remembered in pressedBox_
 * until it becomes a drag, a turn or a release.
 */
#include "Classes/MiniGames/Arrangement/MGFamilyTree.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "engine/core/Random.h"
#include "engine/input/Events.h"

#include <algorithm>
#include <utility>

using engine::Node;
using engine::Vec2;

// A plate in the rolodex is hidden; what the player sees is a slot of the box's skeleton.

void MGFamilyTree::createRolodex() {
    // Plates restored from a saved game have cells and are left out. The shuffle swaps each place
    // with an earlier one: 1, 2, 3 may become 3, 2, 1 and then 2, 3, 1. A single plate has nowhere
    // to go.
    std::vector<int> loose;
    for (const auto& [id, plate] : stack_.plates)
        if (plate.currentCells.empty()) loose.push_back(id);
    // No plate stays where it was.
    for (int i = static_cast<int>(loose.size()) - 1; i > 0; --i) std::iter_swap(loose.begin() + i, loose.begin() + engine::randomInt(0, i - 1));

    rolodex_ = Rolodex(loose);
    for (size_t i = 0; i < loose.size(); ++i) {
        // Even places belong to the left box and odd ones to the right, so a later flight starts
        // from the proper side.
        plateNodes_[loose[i]].layers.setPosition(boxCenters_[i % 2]);
        plateNodes_[loose[i]].layers.setVisible(false);
    }
    showBox(Rolodex::Left);
    showBox(Rolodex::Right);
}

void MGFamilyTree::showBox(Rolodex::Side side) {
    const int id = rolodex_.shown()[side];
    // A plate still on its way stays out of the box until it lands, or it would be seen twice.
    showRolodexPiece(side == Rolodex::Left ? "anim_l" : "anim_r", side, id && !plateNodes_[id].isFlyingToBox ? id : 0);
}

void MGFamilyTree::showRolodexPiece(Name skeleton, Rolodex::Side side, int id) {
    // Slots are numbered by plate id: with five plates, id 3 on the right shows "r3" and hides the
    // other four. Id 0 matches no slot and empties the box.
    for (int slot = 1; slot <= std::ssize(stack_.plates); ++slot) setSlotShown(skeleton, (side == Rolodex::Left ? "l" : "r") + std::to_string(slot), slot == id);
}

// --- Turning

void MGFamilyTree::onCatcherClickDown(QVCatcherNode* catcher, Touch*, Event*) {
    if (catcher->getName() == "cr_left_box") pressedBox_ = Rolodex::Left;
    if (catcher->getName() == "cr_right_box") pressedBox_ = Rolodex::Right;
}

void MGFamilyTree::onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event* event) {
    if (heldPlate_) return;
    Name name = catcher->getName();
    // A swipe or a drag has already cleared the press, so the release that follows doesn't turn
    // the page again.
    const auto pressed = std::exchange(pressedBox_, {});
    if (name == "cr_left_arrow") swipeRolodex(Rolodex::Right);
    else if (name == "cr_right_arrow") swipeRolodex(Rolodex::Left);
    else if (pressed) swipeRolodex(*pressed);
    if (event) event->stop();
}

// The page lifts off one box, which shows its new plate at once, and comes down on the other.
void MGFamilyTree::swipeRolodex(Rolodex::Side towards) {
    Node* page = nodeOf("anim_turn");
    // Has to be read before turn() changes the shown pair.
    const int before = rolodex_.shown()[towards];
    if (!page || !rolodex_.turn(towards)) return;
    pressedBox_.reset();

    const bool back = towards == Rolodex::Left;
    const Rolodex::Side other = back ? Rolodex::Right : Rolodex::Left;
    play(page, back ? "idle_1" : "idle_2");
    // If the pair 1, 2 gives way to 3, 4 towards the left, the page carries 1 and 4. The left box
    // shows 3 at once, while the right one keeps 2 until the page has landed.
    showRolodexPiece("anim_turn", towards, before);
    showRolodexPiece("anim_turn", other, rolodex_.shown()[other]);
    showBox(towards);
    page->setLocalZ(page->getLocalZ() + 2);
    play(page, back ? "action_left" : "action_right").locked().then([this, page, other] {
        showBox(other);
        page->setLocalZ(page->getLocalZ() - 2);
    });
}

// --- Putting back

float MGFamilyTree::returnPlateToRolodex(int id, bool animated) {
    PlateNodes& nodes = plateNodes_[id];
    const Vec2 place = nodes.pieces->getPosition();
    // The nearer box is asked for, the left one on a tie, but what counts from here on is the box
    // that putBack() returns.
    const Rolodex::Box box = rolodex_.putBack(id, place.distance(boxCenters_[0]) > place.distance(boxCenters_[1]) ? Rolodex::Right : Rolodex::Left);
    const Vec2 target = boxCenters_[box.side];
    setPlateActive(id, false);
    nodes.layers.setLocalZOrder(box.isShown ? activeZOrder : hiddenZOrder);

    const auto arrive = [this, &nodes, box, target] {
        // Cleared before showBox(), which would otherwise leave the plate out.
        nodes.isFlyingToBox = false;
        nodes.layers.setPosition(target);
        nodes.layers.setVisible(false);
        if (box.isShown) showBox(box.side);
    };
    if (!animated) return arrive(), 0;

    nodes.isFlyingToBox = true;
    const float seconds = travelTime(id, target, returnSpeed_);
    fly(id, target, 0, seconds, [this, arrive] {
        arrive();
        playSound("MG_FAMILY_TREE_PIECE_BACK");
    });
    // The caller gets the flight time, so that a reset can wait for the longest one.
    return seconds;
}

// Tests the pieces one by one, so the empty corner of an L-shaped plate doesn't count, and one
// piece over a box is enough.
bool MGFamilyTree::isOverBox(int id) const {
    const Node& pieces = *plateNodes_.at(id).pieces;
    for (const char* name : {"cr_left_box", "cr_right_box"})
        if (const Node* box = nodeOf(name))
            for (const auto& piece : pieces.getChildren())
                if (box->getBoundingBox().contains(convertPoint(piece->getPosition(), pieces, *root_))) return true;
    return false;
}
