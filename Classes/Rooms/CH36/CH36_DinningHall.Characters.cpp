/*
 * Places the guests, gives them their poses and lets them talk and move during dialogs. Placement
 * is guarded by flags so that each group arrives once, while poses are derived again from the
 * story points at every call. Zod has a random cycle that restarts itself as a tagged action; a
 * scripted movement must go through runZodAvatarAnimation, which stops that cycle first.
 */
#include "Classes/Rooms/CH36/CH36_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Random.h"
#include "engine/skeleton/AnimationState.h"

namespace {

constexpr int zodCycleTag = 106;

// Read twice, for placing the whole company after DLG_CH36_D06 and for restoring states in
// updateGatheringIdleStates, so both agree on who sits how.
constexpr struct {
    const char *character, *state;
} gathering[]{{"CHAR_ZIVUZ", "State3"}, {"CHAR_ADMIRAL", "State3"}, {"CHAR_ZOD", "State1"},    {"CHAR_KAT", "State2"},
              {"CHAR_BIRD", "State2"},  {"CHAR_Q", "State2"},       {"CHAR_DIRUZO", "State1"}, {"CHAR_VOVIR", "State1"}};

} // namespace

void CH36_DinningHall::sideScenesDependencies() {
    // The first two branches return, so one call brings in one group at most.
    if (after("BB_35_10@END") && once(menPlaced)) return placeHere({"CHAR_ZIVUZ", "CHAR_ADMIRAL", "CHAR_ZOD"});
    // The flag is only tested here and set by initCharsAfterTimeskip, because the title card's
    // transition calls that method too. Whichever comes first places the guests.
    if (after("TT_CH36_01@END") && !guestsPlaced) return initCharsAfterTimeskip();
    if (after("DLG_CH36_D06@END") && once(allPlaced))
        for (const auto& [character, state] : gathering) placeHere(character, state);
}

void CH36_DinningHall::initCharsAfterTimeskip() {
    placeHere({"CHAR_KAT", "CHAR_BIRD", "CHAR_Q", "CHAR_DIRUZO"});
    guestsPlaced.set();
}

void CH36_DinningHall::updateCharsIdleStates() {
    const auto rest = [this](Name character, Name state, Name idle) {
        setCharState(character, state);
        loop(character, idle);
    };
    if (between("BB_35_10@END", "CS_BOTTOMS_UP@END")) {
        for (const char* man : {"CHAR_ZOD", "CHAR_ZIVUZ"}) rest(man, "State1", "idle_1");
        // With DLG_CH36_D01 over and the drink not yet used, the first row fails and the second
        // gives idle_2; after the drink it is idle_3.
        rest("CHAR_ADMIRAL", "State1", firstOf({{before("DLG_CH36_D01@END"), "idle_1"}, {before("ELECTROLYTE_DRINK@USED"), "idle_2"}, {true, "idle_3"}}));
    } else if (between("CS_BOTTOMS_UP@END", "DLG_CH36_D06@END")) {
        rest("CHAR_ADMIRAL", "State2", "idle_1");
        for (const char* guest : {"CHAR_ZOD", "CHAR_KAT", "CHAR_BIRD", "CHAR_Q", "CHAR_DIRUZO"}) rest(guest, "State1", "idle_1");
        // Once this dialog is over Zivuz is left alone here, as onLeaveCurrentScene takes him out
        // of the scene during that stretch.
        if (before("DLG_CH36_D02@END")) rest("CHAR_ZIVUZ", "State2", "idle_2");
    } else if (between("DLG_CH36_D06@END", "CS_THE_REVEAL@END")) {
        updateGatheringIdleStates();
    }
}

void CH36_DinningHall::updateGatheringIdleStates() {
    for (const auto& [character, state] : gathering) setCharState(character, state);
    loop("CHAR_ZIVUZ", "idle_2");
    for (const char* guest : {"CHAR_BIRD", "CHAR_Q", "CHAR_DIRUZO"}) loop(guest, "idle_1");
    for (const char* guest : {"CHAR_KAT", "CHAR_VOVIR"}) loop(guest, after("DLG_CH36_D07@END") ? "idle_3" : "idle_1");
    loop("CHAR_ADMIRAL", {{between("CS_RING_OF_POISON_36@END", "DLG_CH36_D09@END"), "idle_1"}, {!isZodThanked(), "idle_2"}});
    // From the end of DLG_CH36_D09 until Zod is thanked he stays in idle_1, the pose from which
    // the marks of DLG_CH36_D10 move him. Before and after that the random cycle runs.
    if (after("DLG_CH36_D09@END") && !isZodThanked()) loop("CHAR_ZOD", "idle_1");
    else playRandomZodAnimation();
}

void CH36_DinningHall::onQVCharSATouched(Name character, Name) {
    static constexpr struct {
        const char *character, *beforeDrink, *whileVovirIsMissing, *overTheNotes;
    } talk[]{
        {"CHAR_ZIVUZ", "DLG_CH36_IDLE_ZIVUZ_01", "DLG_CH36_IDLE_ZIVUZ_02", "DLG_CH36_IDLE_ZIVUZ_03"},
        {"CHAR_ADMIRAL", "DLG_CH36_IDLE_ADMIRAL_01", "DLG_CH36_IDLE_ADMIRAL_02", "DLG_CH36_IDLE_ADMIRAL_03"},
        {"CHAR_KAT", "", "DLG_CH36_IDLE_KAT_01", "DLG_CH36_IDLE_KAT_02"},
        {"CHAR_Q", "", "DLG_CH36_IDLE_Q_01", "DLG_CH36_IDLE_Q_02"},
        {"CHAR_BIRD", "", "DLG_CH36_IDLE_BIRD_01", "DLG_CH36_IDLE_BIRD_02"},
        {"CHAR_DIRUZO", "", "DLG_CH36_IDLE_DIRUZO_01", "DLG_CH36_IDLE_DIRUZO_02"},
        {"CHAR_VOVIR", "", "", "DLG_CH36_IDLE_VOVIR_2"},
    };
    for (const auto& row : talk) {
        if (character != row.character) continue;
        // The windows do not overlap, so at most one column of the table applies at a time.
        chat({{between("DLG_CH36_D01@END", "ELECTROLYTE_DRINK@USED"), row.beforeDrink},
              {between("DLG_CH36_D02@END", "DLG_CH36_D06@END"), row.whileVovirIsMissing},
              {between("DLG_CH36_D11@END", "MG_COMPARE_HANDWRITING@END"), row.overTheNotes}});
    }
}

void CH36_DinningHall::onDialogSpeechMarkTriggered(Name dialog, Name mark) {
    if (dialog == "DLG_CH36_D02") {
        if (mark == "ON_RADOZ") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (mark == "ON_Q") play("CHAR_ZIVUZ", "action_2").thenLoop("idle_1");
    }
    // The two marks of this dialog undo each other's poses. The women's idle_3 is also what
    // updateGatheringIdleStates gives them once the dialog is over.
    if (dialog == "DLG_CH36_D07" && mark == "END_OPERATE_1") {
        for (const char* woman : {"CHAR_KAT", "CHAR_VOVIR"}) play(woman, "action_2").thenLoop("idle_3");
        play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
    }
    if (dialog == "DLG_CH36_D07" && mark == "KAT_VOVIR") {
        for (const char* woman : {"CHAR_KAT", "CHAR_VOVIR"}) play(woman, "action_1").thenLoop("idle_2");
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_1");
    }
    if (dialog == "DLG_CH36_D09" && mark == "ADMIRAL_RADOZ") play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2");
    if (dialog != "DLG_CH36_D10") return;
    if (mark == "ZOD_HEAD_ON") runZodAvatarAnimation("action_1", "idle_2");
    if (mark == "ZOD_HEAD_OFF") runZodAvatarAnimation("action_2", "idle_1");
}

// --- Zod, who now and then lifts his head and lets it sink again

// Ends the random cycle.
void CH36_DinningHall::runZodAvatarAnimation(Name action, Name idle) {
    // Left running, the cycle would start its next track over the scripted action.
    if (Node* zod = nodeOf("CHAR_ZOD")) zod->stopActionByTag(zodCycleTag);
    play("CHAR_ZOD", action).thenLoop(idle);
}

// Builds one round as a sequence: idle_1 some times, action_1 once, idle_2 some times, action_2
// once. Its last link calls this method again, so each round draws new counts.
void CH36_DinningHall::playRandomZodAnimation() {
    auto* zod = nodeOf<BSpineAnimation>("CHAR_ZOD");
    if (!zod) return;
    engine::Sequence::Actions cycle;
    float length = 0;
    // If 2 is drawn for idle_1 and 0 for idle_2, the round is idle_1, idle_1, action_1, action_2.
    for (const auto& [track, times] : {std::pair{"idle_1", drawRepeats("idle_1")}, {"action_1", 1}, {"idle_2", drawRepeats("idle_2")}, {"action_2", 1}}) {
        const engine::SkeletonAnimation* animation = zod->findAnimation(track);
        // Checked before the count, so a missing track gives up the cycle even when it was drawn
        // zero times.
        if (!animation) return loop(zod, "idle_1");
        if (times == 0) continue;
        // The track name points to a string literal, so the captured pointer is still good when
        // the action runs later.
        const auto start = engine::call([this, track] { play("CHAR_ZOD", track); });
        cycle.push_back(engine::repeat(times, engine::sequence(start, engine::delay(animation->duration))));
        // Counts each track once whatever its repeats; the sum only serves the test for zero
        // below.
        length += animation->duration;
    }
    // A round that takes no time would call itself again without pause.
    if (length <= 0) return loop(zod, "idle_1");
    cycle.push_back(engine::call([this] { playRandomZodAnimation(); }));
    const auto action = engine::Sequence::create(cycle);
    // The tag is how runZodAvatarAnimation finds the cycle to stop it.
    action->setTag(zodCycleTag);
    zod->runAction(action);
}

// Between the parameters "idle_1_min" and "idle_1_max", say. Only whole numbers count.
int CH36_DinningHall::drawRepeats(Name idle) const {
    // A parameter that is not an integer, or is negative, counts as 0.
    const auto bound = [&](const char* which) {
        const BValue& value = getSessionParam(idle + which);
        return value.checkType(BValue::INT) ? std::max(value.getInt(), 0) : 0;
    };
    // The upper bound is raised to the lower one if it is smaller: 3 and 1 give the range 3 to 3,
    // and two unusable parameters give 0.
    return engine::randomInt(bound("_min"), std::max(bound("_min"), bound("_max")));
}
