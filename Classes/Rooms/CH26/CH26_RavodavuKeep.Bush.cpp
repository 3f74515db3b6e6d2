// Genie hides in a bush. With both branches pulled aside, a treat brings her out.

#include "Classes/Rooms/CH26/CH26_RavodavuKeep.h"

#include "Classes/Sessions/Scripts/Room.h"

const CH26_RavodavuKeep::Branch CH26_RavodavuKeep::branches[2]{
    {"cr_branch_1", "bush_left_idle_1", "bush_left_action", "bush_left_idle_2", GENIE_ANIM_LEFT_BUSH, Bush::LeftAside, {"CU_LEFT_BRANCH_STATE"},
     {"LEFT_BUSH_START", "LEFT_BUSH_FINISH", "CH26_IN_RAVODAVU_KEEP_4", {"26_CREATIVE_LEFT_BUSH"}}},
    {"cr_branch_2", "bush_right_idle_1", "bush_right_action", "bush_right_idle_2", GENIE_ANIM_RIGHT_BUSH, Bush::RightAside, {"CU_RIGHT_BRANCH_STATE"},
     {"RIGHT_BUSH_START", "RIGHT_BUSH_FINISH", "CH26_IN_RAVODAVU_KEEP_4", {"26_CREATIVE_RIGHT_BUSH"}}},
};

namespace {
ScriptWords::Thing genieInBush() { return ScriptWords::cu("anim_clipper/anim_genie"); }
} // namespace

void CH26_RavodavuKeep::updateCUGenieInBush() {
    updateBushCatchers();
    for (const Branch& branch : branches) loop(genieInBush(), branch.pose == Pose::Moved ? branch.aside : branch.inPlace, branch.layer);
    loop(genieInBush(), genie == Pose::Moved ? "genie_idle_2" : "genie_idle_1", GENIE_ANIM_GENIE);
    if (bush == Bush::TreatGiven) bringGenieOut();
}

void CH26_RavodavuKeep::updateBushCatchers() {
    for (const Branch& branch : branches) setSwipeable(cu(branch.catcher), bush < Bush::Parted && branch.pose == Pose::AsFound);
    setEnabled(cu("cr_wrong_consumer"), bush != Bush::Parted && bush != Bush::GenieOut);
    for (const char* catcher : {"cr_genie_bbt", "cr_treat_consumer_bush"}) setEnabled(cu(catcher), bush == Bush::Parted);
}

void CH26_RavodavuKeep::onCloseupCatcherClickUp(Name closeup, Name catcher) {
    if (closeup != "cu_genie_in_bush") return;
    for (const Branch& branch : branches)
        if (catcher == branch.catcher && branch.pose == Pose::AsFound) pullAside(branch);
}

void CH26_RavodavuKeep::pullAside(const Branch& branch) {
    bush.set(bush == Bush::Closed ? branch.alone : Bush::Parted);
    branch.pose.set(Pose::Moved);
    if (bush == Bush::Parted) enable("cr_treat_consumer_genie");
    begin(branch.pulling);
    lockCUTouches();
    pulled_ = &branch;
    play(genieInBush(), branch.action, branch.layer).then([this, &branch] {
        letGo(branch);
        loop(genieInBush(), branch.aside, branch.layer);
        finish(branch.pulling);
        updateBushCatchers();
    });
}

void CH26_RavodavuKeep::letGo(const Branch& branch) {
    if (pulled_ != &branch) return;
    pulled_ = nullptr;
    unlockCUTouches();
}

// The other branch can be pulled while this one still sways.
void CH26_RavodavuKeep::onSpineAnimTrackEvent(Name node, Name track, Name event) {
    if (node != "anim_genie" || !isOneOf(event, {"left_stop", "right_stop"})) return;
    for (const Branch& branch : branches) {
        if (track != branch.action) continue;
        letGo(branch);
        disable(cu(branch.catcher));
    }
}

void CH26_RavodavuKeep::onCloseupWrongInvItemDrop(Name closeup, QVCatcherNode* catcher, Name expected, Name item, const Vec2& point) {
    LC_RavodavuKeep::onCloseupWrongInvItemDrop(closeup, catcher, expected, item, point);
    if (item == "SMALL_TREAT" && bush < Bush::Parted) showIdleBBT("BB_26_33");
}

void CH26_RavodavuKeep::onCloseupInvItemConsumed(Name, Name item) {
    if (item != "SMALL_TREAT") return;
    giveTreat();
    updateBushCatchers();
    bringGenieOut();
}

void CH26_RavodavuKeep::giveTreat() {
    bush.set(Bush::TreatGiven);
    genie.set(Pose::Moved);
    disable("cr_cu_genie_in_bush", "cr_treat_consumer_genie");
}

void CH26_RavodavuKeep::bringGenieOut() {
    bush.set(Bush::GenieOut);
    lockInteractions();
    play(genieInBush(), "genie_action", GENIE_ANIM_GENIE).locked().then([this] {
        unlockInteractions();
        if (!getCU()) return;
        updateBushCatchers();
        loop(genieInBush(), "genie_idle_2", GENIE_ANIM_GENIE);
        closeCU(1.2f);
    });
}

void CH26_RavodavuKeep::onCloseupClosed(Name closeup) {
    if (closeup != "cu_genie_in_bush" || bush != Bush::GenieOut) return;
    lockInteractions();
    play("CHAR_ZIVUZ", "action_8_nc").thenLoop("idle_9_nc").then([] { runCurtain("GENIE_SHOW"); });
}
