// The parrot screams until the two knots of its cover are undone and the cover is pulled down.

#include "Classes/Rooms/CH5/CH5_MasterSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

void CH5_MasterSuite::updateSceneStaticState() {
    const bool left = leftKnot.undoing.started, right = rightKnot.undoing.started;
    setShown("parrot1", !left && !right);
    setShown("parrot_left", left && !right);
    setShown("parrot_right", right && !left);
    setShown("parrot2", left && right && !cageCovered);
    setShown("anim_cage", cageCovered && before("FOLDER@TAKEN"));
    setShown("anim_cage_2", cageCovered && after("FOLDER@TAKEN"));
}

void CH5_MasterSuite::onSpineAnimTrackComplete(Name node, Name) {
    if (node == "anim_parrot" && !cageCovered && !checkCUName("cu_parrot_cage")) playSound("PARROT_ACTION_SCENE");
}

void CH5_MasterSuite::updateCageCUState() {
    if (once(knotsOffered)) enable(cu(leftKnot.catcher), cu(rightKnot.catcher));
    for (const char* name : {leftKnot.catcher, rightKnot.catcher, "cr_cage"})
        if (auto* catcher = nodeOf<QVCatcherNode>(cu(name))) catcher->enableGesture("GE_SWIPE");
    const bool left = leftKnot.undoing.started, right = rightKnot.undoing.started;
    show(cu("anim_clipper"));
    loop(cu("anim_clipper/anim_cage"), {{cageCovered, "idle_4"}, {left && right, "idle_3"}, {left, "idle_left_2"}, {right, "idle_right_2"}, {true, "idle_1"}});
}

void CH5_MasterSuite::onCloseupOpened(Name closeup) {
    if (closeup != "cu_parrot_cage") return;
    stopSound("PARROT_ACTION_SCENE");
    if (!leftKnot.undoing.started && !rightKnot.undoing.started) enable(cu("cr_parrot"));
    cageCovered ? void(play(cu("anim_clipper/anim_parrot"), "NONE")) : loop(cu("anim_clipper/anim_parrot"), "idle");
}

void CH5_MasterSuite::onCloseupCatcherClickUp(Name closeup, Name catcher) {
    if (closeup != "cu_parrot_cage") return;
    if (catcher == leftKnot.catcher) undo(leftKnot, rightKnot);
    if (catcher == rightKnot.catcher) undo(rightKnot, leftKnot);
    if (catcher == "cr_cage" && once(cageCovered)) coverCage();
}

void CH5_MasterSuite::undo(const Knot& knot, const Knot& other) {
    begin(knot.undoing);
    disable(cu(knot.catcher), cu("cr_parrot"));
    for (const char* hint : knot.undoing.hints)
        if (hint) completeHint(cageHints, hint);
    if (!other.undoing.started) return workOnCage("CU_PARROT_CAGE_CLOSE1", knot.asFirst, [&knot] { knot.undoing.finished.set(); });
    enable(cu("cr_cage"));
    workOnCage("CU_PARROT_CAGE_CLOSE2", knot.asSecond, [] { bothKnotsUndone.set(); });
}

void CH5_MasterSuite::coverCage() {
    disable("cr_cu_parrot_cage");
    play(cu("anim_clipper/anim_parrot"), "NONE");
    stopSound("CU_PARROT_ACTION");
    workOnCage("CU_PARROT_CAGE_CLOSE3", "action_3", [this] { closeCU(0.5f); });
}

void CH5_MasterSuite::workOnCage(Name sound, Name track, std::function<void()> sequel) {
    playSound(sound);
    const auto refresh = [this] {
        updateCageCUState();
        updateSceneStaticState();
    };
    play(cu("anim_clipper/anim_cage"), track).locked().then(refresh).then(std::move(sequel));
}

void CH5_MasterSuite::onCloseupClosed(Name closeup) {
    if (closeup != "cu_parrot_cage") return;
    stopSound("CU_PARROT_ACTION");
    if (!cageCovered) return playSound("PARROT_ACTION_SCENE");
    updateCharsIdleStates();
    updateSceneStaticState();
    continueStory();
}
