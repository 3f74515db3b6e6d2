/*
 * Six pills are dragged one at a time into the three compartments of a box in a closeup, and the
 * full box can then be gathered. A drop saves the pill and its compartment's count, then plays the
 * compartment's action. showPillBox() runs before and after that action and works out draggers,
 * idles and the closed flag from what is saved, while fillingUp_ holds the skeletons whose action
 * still runs.
 */
#include "Classes/HiddenObjects/Rooms/CastleSuite/HOCastleSuite.h"

namespace {

constexpr int pillsOfAColour = 2;
constexpr Flag pillBoxClosed{"PILL_BOX_CLOSED"};

constexpr struct Compartment {
    const char* skeleton;
    Saved<int> pills;
} compartments[]{{"anim_middle", {"pill_pink_"}}, {"anim_right", {"pill_white_"}}, {"anim_left", {"pill_yellow_"}}};

// Each is saved under the name of its node, and they are in the order of their compartments.
constexpr Flag pillsPlaced[]{{"pill_pink_1"}, {"pill_pink_2"}, {"pill_white_1"}, {"pill_white_2"}, {"pill_yellow_1"}, {"pill_yellow_2"}};

std::string draggerOf(const Flag& pill) { return std::string("cr_") + pill.name + "_dragger"; }

} // namespace

void HOCastleSuite::addPills() {
    for (size_t index = 0; index < std::size(pillsPlaced); ++index)
        add(Drag{.in = swordBox.leadsTo, .catcher = draggerOf(pillsPlaced[index]), .part = pillsPlaced[index].name, .price = Price::Multiple,
                 .liftSound = "PILL_UP", .backSound = "PILL_BACK", .onDrop = [this, index] { dropPill(index); }});
    addDouble("full_pill_box", cu("box"));
    for (const Compartment& compartment : compartments) addPatch("full_pill_box", cu(compartment.skeleton));
    whenOpened(swordBox.leadsTo, [this] {
        for (const Flag& placed : pillsPlaced) setShown(cu(placed.name), !placed && isHOCanBeTaken("full_pill_box"));
        showPillBox();
    });
    setGatherable({"full_pill_box"}, pillBoxClosed);
}

void HOCastleSuite::showPillBox() {
    if (fillingUp_.empty() && std::ranges::all_of(compartments, [](const Compartment& each) { return each.pills >= pillsOfAColour; }))
        pillBoxClosed.set();
    setGatherable({"full_pill_box"}, pillBoxClosed);
    if (!checkCUName(swordBox.leadsTo)) return;

    const bool takesPills = isHOCanBeTaken("full_pill_box") && !pillBoxClosed;
    setTouchable(cu("cr_pill_box_bbt"), takesPills);
    for (const Flag& placed : pillsPlaced) setTouchable(cu(draggerOf(placed)), takesPills && !placed);
    // Idles are numbered one above the pills inside, so one pill gives idle_2. A box that takes no
    // more shows idle_3, the full one, in each compartment.
    for (const auto& [skeleton, pills] : compartments)
        if (!fillingUp_.contains(skeleton)) loop(cu(skeleton), "idle_" + std::to_string(1 + (takesPills ? pills : pillsOfAColour)));
}

void HOCastleSuite::dropPill(size_t index) {
    // Pills stand in pairs: index 3, pill_white_2, gives 3 / 2 = 1, which is anim_right.
    const Compartment& compartment = compartments[index / pillsOfAColour];
    pillsPlaced[index].set();
    compartment.pills.set(compartment.pills + 1);
    // Marked before showPillBox(), which would otherwise loop an idle over the coming action and
    // close the box on the sixth pill too early.
    fillingUp_.insert(compartment.skeleton);
    showPillBox();
    play(cu(compartment.skeleton), "action_" + std::to_string(compartment.pills)).then([this, &compartment] {
        fillingUp_.erase(compartment.skeleton);
        showPillBox();
    });
}

HORoom::HintRules HOCastleSuite::pillHints() const {
    HintRules rules;
    for (const Flag& placed : pillsPlaced) rules.push_back({!placed, {draggerOf(placed), "cr_pill_box_bbt"}, "MOVE_PILLS"});
    return rules;
}
