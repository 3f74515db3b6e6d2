/*
 * Runs three close-up puzzles: a gate that waits for a sword, a pyramid that is put together and
 * then opened, and strips that are raised to make pictures whole. The pyramid goes through Apart,
 * Assembled and Open, and showPyramid derives its visible parts from that state. The strips are
 * bits in one saved number; a press flips and saves a bit before the strip moves, and pictures can
 * be taken only while no strip is in motion. Hints are worked out from the same states.
 */
#include "Classes/HiddenObjects/Rooms/Vault/HOVault.h"

#include "engine/core/Text.h"
#include "engine/scene/Node.h"

namespace {

// Strip 1 is the lowest bit: 5 means that strips 1 and 3 are up, which makes the elephant whole,
// and 10 does the same for sailing_ship.
constexpr Saved<int> raisedStrips{"PUZZLE_STATE"}; // a bit for each

// Two strips carry the halves of a picture, and a third spoils it.
struct Picture {
    const char* object;
    int halves[2], blot;
};
// Each picture's spoiling strip carries a half of the other, so the two can never be clear at the
// same time.
constexpr Picture pictures[]{{"elephant", {1, 3}, 2}, {"sailing_ship", {2, 4}, 3}};

std::string stripNode(int strip) { return std::to_string(strip) + "_scr"; }
std::string stripButton(int strip) { return "cr_button_" + std::to_string(strip); }
std::string stripLight(int strip) { return std::to_string(strip) + "_button_pressed"; }

} // namespace

void HOVault::addCloseupProps() {
    add(sword, gate, rag, pyramid);
    // The sword's drag opens its lid directly. The pyramid's works through callbacks, because its
    // drop leads to the middle state Assembled: lifting hides the part in the scene, and putting
    // it back redraws it.
    add(Drag{.in = sword.in, .catcher = "cr_sword_drag", .part = "sword_st1", .carried = "sword_drag", .opens = &sword, .remark = "cr_gate_open",
             .liftSound = "SWORD_UP", .backSound = "SWORD_BACK"},
        Drag{.in = pyramid.in, .catcher = "cr_pyramid_drag", .part = "pyramid_st1", .liftSound = "PYRAMID_UP", .backSound = "PYRAMID_BACK",
             .onLift = [this] { hide("pyramid_st1"); }, .onBack = [this] { showPyramid(); },
             .onDrop = [this] { move(pyramid, Pyramid::Assembled, "action_1"); }});
    whenOpened("cu_ancient_writing", [this] { setInitPuzzleStates(); });
    updatePuzzleOnScene();
}

// --- The gate and the pyramid

void HOVault::showSword() {
    setTouchable(cu("cr_gate_close"), !sword.saved && isHOCanBeTaken("hairpin_2"));
    // The exchange runs only when the sword is in, so the wait isn't lost early, and it clears the
    // flag so that later redraws don't move the gate again.
    if (isOpen(sword) && std::exchange(gateWaitsForSword_, false)) move(gate, true);
}

void HOVault::showPyramid() {
    const Pyramid state = pyramid.saved;
    setShown("rag", !rag.saved);
    setShown("pyramid_st1", state == Pyramid::Apart);
    setShown("medusa_part_1", state != Pyramid::Open);
    setShown("pyramid_st2", state == Pyramid::Assembled);
    setShown("pyramid_st3", state == Pyramid::Open);
    setShown("medusa", state == Pyramid::Open && isHOCanBeTaken("medusa"));
    setGatherable({"medusa"}, isAt(pyramid, Pyramid::Open));
    if (!checkCUName(pyramid.in)) return;

    const bool wantsTop = isOpen(rag) && isHOCanBeTaken("medusa") && state == Pyramid::Apart;
    setShown(cu("pyramid_st1"), state == Pyramid::Apart);
    if (!isHOTaken("medusa")) hide(cu("medusa")); // the pyramid's skeleton draws it
    setTouchable(cu("cr_pyramid_drag"), wantsTop);
    // The base serves twice: as the place to drop the top, and as the thing to tap once the
    // pyramid is assembled.
    setTouchable(cu("cr_pyramid_base"), wantsTop || isAt(pyramid, Pyramid::Assembled));
}

void HOVault::tapPyramid() {
    if (isAt(pyramid, Pyramid::Apart)) return showIdleBBT("BB_30_HO_05");
    // Payment comes last in the test, so nothing is charged unless the pyramid is ready to turn.
    if (!isAt(pyramid, Pyramid::Assembled) || !pay(Price::Interaction)) return;
    stopHint(cu("cr_pyramid_base_1"));
    move(pyramid, Pyramid::Open, "action_2");
}

// --- The strips

bool HOVault::isRaised(int strip) { return raisedStrips >> (strip - 1) & 1; }

void HOVault::setInitPuzzleStates() {
    // A close-up shut in mid-move could leave a strip marked as moving, which would keep both
    // pictures from counting as whole.
    movingStrips_.reset();
    for (const Picture& picture : pictures) hide(cu(picture.object));
    for (int strip = 1; strip <= stripCount; ++strip) {
        Node *node = nodeOf(cu(stripNode(strip))), *place = nodeOf(cu(stripNode(strip) + (isRaised(strip) ? "_up" : "_bot")));
        if (node && place) node->setPosition(place->getPosition());
        setShown(cu(stripLight(strip)), isRaised(strip));
        enable(cu(stripButton(strip)));
    }
    updatePuzzleHOElementsVisibility();
    updatePuzzleGatherables();
}

void HOVault::pressStripButton(int strip) {
    // The shift binds tighter than the xor: strip 3 pressed at 1 gives 1 ^ 4 = 5.
    raisedStrips.set(raisedStrips ^ 1 << (strip - 1));
    // Marked before updatePuzzleGatherables, so a picture can't be taken while a strip slides.
    // Bits here go by strip number, from 1.
    movingStrips_.set(static_cast<size_t>(strip));
    setTouchable(cu(stripButton(strip)), false);
    setShown(cu(stripLight(strip)), isRaised(strip));
    updatePuzzleGatherables();
    updatePuzzleOnScene();
    act(cu(stripNode(strip)), isRaised(strip) ? "move_up" : "move_bot").then([this, strip] {
        movingStrips_.reset(static_cast<size_t>(strip));
        enable(cu(stripButton(strip)));
        updatePuzzleGatherables();
    });
}

void HOVault::updatePuzzleGatherables() {
    for (const Picture& picture : pictures) {
        const bool isWhole = movingStrips_.none() && std::ranges::all_of(picture.halves, isRaised);
        setGatherable({picture.object}, isWhole && !isRaised(picture.blot));
        // A whole picture with its blot up can't be taken; this catcher is touchable in its place.
        setTouchable(cu(catcherOf(picture.object) + "_bbt"), isWhole && isRaised(picture.blot) && isHOCanBeTaken(picture.object));
    }
}

void HOVault::updatePuzzleHOElementsVisibility() {
    for (int strip = 1; strip <= stripCount; ++strip) {
        const Node* node = nodeOf(cu(stripNode(strip)));
        if (!node) continue;
        for (const auto& half : node->getChildren())
            for (const Picture& picture : pictures)
                if (half->getName().find(picture.object) != std::string::npos) half->setVisible(isToBeSeen(picture.object));
    }
}

void HOVault::updatePuzzleOnScene() {
    for (int strip = 1; strip <= stripCount; ++strip) {
        const std::string number = std::to_string(strip);
        setShown("scr_b_" + number, isRaised(strip));
        if (Node* half = nodeOf("scr_b_" + number + "/scr_m_" + number)) half->setVisible(isToBeSeen(engine::lowerCase(half->getCustomID())));
    }
}

// --- Hints

HORoom::HintRules HOVault::closeupHints(Name closeup) {
    if (closeup == "cu_ancient_writing") return stripHints();
    if (closeup == sword.in) return {{true, {"cr_sword_drag", "cr_gate_open"}, "INSERT_THE_SWORD"}};
    if (closeup != pyramid.in) return {};
    return {{isHOCanBeTaken("keys"), {rag.opener}, "REMOVE_RAG"},
            {isHOCanBeTaken("medusa"), {rag.opener}},
            {isAt(pyramid, Pyramid::Assembled) && isHOCanBeTaken("medusa"), {"cr_pyramid_base_1"}, "ROTATE_PYRAMID", HintRule::MarksPlace},
            {true, {"cr_pyramid_drag", "cr_pyramid_base"}, "PLACE_UPPER_PYRAMID_PART"}};
}

// All the buttons that are left to press for the first picture on the list.
HORoom::HintRules HOVault::stripHints() const {
    static constexpr const char* ordinals[stripCount]{"FIRST", "SECOND", "THIRD", "FOURTH"};
    HintRules rules;
    for (const Picture& picture : pictures) {
        HintRule& rule = rules.emplace_back(isAnyListed({picture.object}));
        for (const int strip : {picture.halves[0], picture.halves[1], picture.blot}) {
            // Skips halves already up and a blot already down. With strips 1 and 2 up, the
            // elephant's rule gets buttons 3 and 2 and the action "RAISE_THIRD_PICTURE
            // REMOVE_SECOND_PICTURE ".
            if (isRaised(strip) != (strip == picture.blot)) continue;
            rule.at.push_back(stripButton(strip));
            rule.action += std::string(isRaised(strip) ? "REMOVE_" : "RAISE_") + ordinals[strip - 1] + "_PICTURE ";
        }
    }
    return rules;
}
