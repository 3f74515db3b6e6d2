// A drawer over two doors. The inhaler lies behind the left one, and the open drawer is in the way of both.

#include "Classes/Rooms/CH28/CH28_ForestSuite.h"

#include "Classes/Sessions/Scripts/Room.h"

const CH28_ForestSuite::Part
    CH28_ForestSuite::upBox{{"UP_BOX_STATE"}, "anim_clipper/anim_box_up", "open", "idle_4", "close", "cr_up_box", "cr_up_box_op", "top_door", "topdoor2"},
    CH28_ForestSuite::leftDoor{{"LEFT_DOOR_STATE"}, "anim_clipper/anim_door_left", "action_1", "idle_2", "action_2",
                               "cr_left_door", "cr_left_door_op", "left_door", "leftdoor2"},
    CH28_ForestSuite::rightDoor{{"RIGHT_DOOR_STATE"}, "anim_clipper/anim_door_right", "action_1", "idle_2", "action_2",
                                "cr_right_door", "cr_right_door_op", "right_door", "rightdoor2"};

void CH28_ForestSuite::updateCupboardState() {
    for (const Part* part : {&upBox, &leftDoor, &rightDoor}) {
        setShown(part->seenOpen, part->isOpen());
        setShown(part->seenShut, !part->isOpen());
    }
}

void CH28_ForestSuite::updateCUCupboardState() {
    for (const Part* part : {&upBox, &leftDoor, &rightDoor}) loop(cu(part->skeleton), part->isOpen() ? part->open : "idle_1");
    updateCupboardCatchers();
}

void CH28_ForestSuite::updateCupboardCatchers() {
    for (const Part* part : {&upBox, &leftDoor, &rightDoor}) {
        setEnabled(cu(part->opener), !part->isOpen() && !upBox.isOpen());
        setEnabled(cu(part->closer), part->isOpen());
    }
    setEnabled(cu("cr_empty_2"), upBox.isOpen());
    setEnabled(cu("cr_empty"), rightDoor.isOpen() && !upBox.isOpen());
    setEnabled(cu("cr_inhaler"), leftDoor.isOpen() && !upBox.isOpen());
}

void CH28_ForestSuite::onCloseupCatcherClickUp(Name closeup, Name catcher) {
    if (closeup != "cu_cupboard") return;
    if (catcher == "cr_inhaler") return takeInhaler();
    for (const Part* part : {&upBox, &leftDoor, &rightDoor})
        if (catcher == part->opener || catcher == part->closer) move(*part);
}

void CH28_ForestSuite::move(const Part& part) {
    part.position.set(part.isOpen() ? Position::Shut : Position::Open);
    disable(cu(part.opener), cu(part.closer));
    updateCupboardState();
    play(cu(part.skeleton), part.isOpen() ? part.opening : part.closing).locked().then([this] { updateCUCupboardState(); });
}

void CH28_ForestSuite::takeInhaler() {
    receive("EMPTY_INHALER");
    disable("cr_cu_cupboard", cu("cr_inhaler"));
    closeCU(act(cu("inhaler"), "take").locked().seconds());
}
