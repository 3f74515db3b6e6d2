// How the characters stand and move during the hearings, and what they say when they are tapped. Nothing here changes the story.

#include "Classes/Rooms/CH21/CH21_MasterSuite.h"

#include "Classes/Sessions/Scripts/Room.h"

// Gives the same idle to several characters; a later loop call for one of them can then replace
// it.
void CH21_MasterSuite::pose(Names characters, Name idle) {
    for (const char* character : characters) loop(character, idle);
}

// Whoever isn't in the room is passed over.
void CH21_MasterSuite::updateCharIdleStates() {
    // Most of the Admiral's and Diruzo's scenes have Zivuz at their side, so one call sets the
    // pair and the return ends the search for a pose.
    const auto poseBoth = [this](Name zivuz, Name other, Name idle) {
        loop("CHAR_ZIVUZ", zivuz);
        loop(other, idle);
    };
    // The tests below follow the story, and the first that holds decides. Their poses must match
    // the ends of the movements in move, or characters would change stance when the room is
    // reopened. After DLG_CH21_D08, for example, action_3 leaves Zivuz in idle_3, and the next
    // test restores idle_3.
    if (between("DLG_CH21_D07@END", "DLG_CH21_D08@END")) return poseBoth("idle_1", "CHAR_ADMIRAL", "idle_1");
    if (between("DLG_CH21_D08@END", "HANDGUN_NEW@USED")) return poseBoth("idle_3", "CHAR_ADMIRAL", "idle_2");
    if (between("HANDGUN_NEW@USED", "DLG_CH21_D09@END")) return poseBoth("idle_gun", "CHAR_ADMIRAL", "idle_1");
    if (between("DLG_CH21_D09@END", "ADMIRALS_KNIFE@USED")) return poseBoth("idle_3", "CHAR_ADMIRAL", "idle_2");
    if (between("ADMIRALS_KNIFE@USED", "DLG_CH21_D10@END")) return poseBoth("idle_knife", "CHAR_ADMIRAL", "idle_1");
    // This must come before the next test, which also holds during the recall. With DLG_CH21_D12
    // over, the Admiral recalled and DLG_CH21_D13 unfinished, both are true, and idle_1 has to
    // win.
    if (admiralRecalled && before("DLG_CH21_D13@END")) return poseBoth("idle_1", "CHAR_ADMIRAL", "idle_1");
    if (after("DLG_CH21_D10@END") && !admiralOut) return poseBoth("idle_2", "CHAR_ADMIRAL", "idle_2");

    if (diruzoIn && before("DLG_CH21_D15@END")) return poseBoth("idle_1", "CHAR_DIRUZO", "idle_1");
    // The choice follows the key. The end of DLG_CH21_D15 leaves Diruzo in idle_3, and handing
    // over the key plays action_3, which settles in idle_2.
    if (after("DLG_CH21_D15@END") && !diruzos.begun) return poseBoth("idle_2", "CHAR_DIRUZO", keyGiven ? "idle_2" : "idle_3");
    for (const Hearing* hearing : {&diruzos, &zods, &birds}) {
        // A hearing counts from its begun flag until the exit that sets cleared, so a finished
        // hearing keeps its poses while its people are still in the room.
        if (!hearing->begun || hearing->cleared) continue;
        const char* idle = hearing->suspect.isSeated() ? "idle_2" : "idle_1";
        pose({"CHAR_ZIVUZ", "CHAR_KAT"}, idle);
        // The bird keeps idle_1 throughout, while the other suspects change to idle_2 together
        // with Zivuz and Kat once seated.
        return loop(hearing->suspect.character(), hearing == &birds ? "idle_1" : idle);
    }

    if (!qIn || qOut) return;
    // Two stretches count as waiting: before DLG_CH21_D23, and after Q's return while the wrench
    // hasn't been taken.
    const bool isWaiting = before("DLG_CH21_D23@END") || (qRecalled && before("BROKEN_WRENCH@TAKEN"));
    // The group pose goes first because the calls below override parts of it. With the wrench used
    // and DLG_CH21_D26_1 unfinished, all four get idle_2, then Q changes to idle_4 and Kat and the
    // Admiral to idle_1, which leaves just Zivuz in idle_2.
    pose({"CHAR_Q", "CHAR_ZIVUZ", "CHAR_KAT", "CHAR_ADMIRAL"}, isWaiting ? "idle_1" : "idle_2");
    if (between("DLG_CH21_D25@END", "BROKEN_WRENCH@USED")) loop("CHAR_Q", "idle_3");
    if (!between("BROKEN_WRENCH@USED", "DLG_CH21_D26_1@END")) return;
    loop("CHAR_Q", "idle_4");
    pose({"CHAR_KAT", "CHAR_ADMIRAL"}, "idle_1");
}

// Plays an action and then whatever the table names as its sequel. A pair that isn't in the table
// does nothing at all, so a new action needs a row here before a caller can use it.
void CH21_MasterSuite::move(Name character, Name action) {
    static constexpr struct {
        std::string_view character, action;
        const char* next;
    } sequels[]{
        {"CHAR_ZIVUZ", "action_1", "idle_2"},           {"CHAR_ZIVUZ", "action_2", "idle_1"},
        {"CHAR_ZIVUZ", "action_3", "idle_3"},           {"CHAR_ZIVUZ", "action_4_gun", "idle_2"},
        {"CHAR_ZIVUZ", "action_4_knife", "action_2"},   {"CHAR_ZIVUZ", "action_take_gun", "idle_gun"},
        {"CHAR_ZIVUZ", "action_take_knife", "idle_knife"},
        {"CHAR_ADMIRAL", "action_1", "idle_2"},         {"CHAR_ADMIRAL", "action_2", "idle_1"},
        {"CHAR_DIRUZO", "action_1", "idle_2"},          {"CHAR_DIRUZO", "action_2", "idle_3"},
        {"CHAR_DIRUZO", "action_3", "idle_2"},
        {"CHAR_KAT", "action_1", "idle_2"},             {"CHAR_KAT", "action_2", "idle_1"},
        {"CHAR_ZOD", "action_1", "idle_2"},
        {"CHAR_Q", "action_1", "idle_2"},               {"CHAR_Q", "action_2", "idle_3"},
        {"CHAR_Q", "action_3", "idle_4"},               {"CHAR_Q", "action_4", "idle_2"},
    };
    // The loop doesn't stop at a match, so a character and action pair must appear once; a second
    // row would play the action again.
    for (const auto& sequel : sequels) {
        if (sequel.character != character || sequel.action != action) continue;
        // The sequel's name is copied into the callback, which runs after this loop has moved on.
        // A name starting with idle ends the chain, and another goes back through move. Thus
        // action_4_knife leads to action_2, whose own row leads to idle_1. A row that named its
        // own action would repeat without end.
        play(character, action).then([this, character, next = std::string(sequel.next)] {
            next.starts_with("idle") ? loop(character, next) : move(character, next);
        });
    }
}

// Turns a mark in a running dialog into a movement. Marks without a row are ignored.
void CH21_MasterSuite::onDialogSpeechMarkTriggered(Name dialog, Name mark) {
    static constexpr struct {
        const char *dialog, *mark, *character, *action;
    } cues[]{
        {"DLG_CH21_D08", "CHANGE_POSE", "CHAR_ZIVUZ", "action_1"},
        {"DLG_CH21_D09", "ADMIRAL_TURN", "CHAR_ADMIRAL", "action_1"},
        {"DLG_CH21_D09", "CHANGE_POSE_2", "CHAR_ZIVUZ", "action_4_gun"},
        {"DLG_CH21_D10", "TURN", "CHAR_ZIVUZ", "action_1"},
        {"DLG_CH21_D10", "ADMIRAL_TURN_2", "CHAR_ADMIRAL", "action_1"},
        {"DLG_CH21_D10", "CHANGE_POSE", "CHAR_ZIVUZ", "action_4_knife"},
        {"DLG_CH21_D15", "CHANGE_POSE", "CHAR_DIRUZO", "action_1"},
        {"DLG_CH21_D23", "ZIVUZ", "CHAR_ZIVUZ", "action_1"},
        {"DLG_CH21_D23", "KAT_TURN", "CHAR_KAT", "action_1"},
        {"DLG_CH21_D23", "CHANGE_POSE", "CHAR_Q", "action_1"},
        {"DLG_CH21_D26_1", "CH21_ADMIRAL_MASTER", "CHAR_ADMIRAL", "action_1"},
        {"DLG_CH21_D26_1", "CH21_Q_MASTER", "CHAR_Q", "action_4"},
        {"DLG_CH21_D32", "CH21_DIRUZO_TURN", "CHAR_DIRUZO", "action_1"},
        {"DLG_CH21_D33", "CHANGE_POSE", "CHAR_ZOD", "action_1"},
    };
    // Both names must match, since marks are reused: CHANGE_POSE moves Zivuz in DLG_CH21_D08,
    // Diruzo in DLG_CH21_D15 and Q in DLG_CH21_D23.
    for (const auto& cue : cues)
        if (dialog == cue.dialog && mark == cue.mark) return move(cue.character, cue.action);
}

void CH21_MasterSuite::onQVCharSATouched(Name character, Name) {
    // These conditions are named because several characters share them. The ones that end with
    // admiralOut, cleared or qOut last until the exit that takes the people away, not just until
    // the dialog is over.
    const bool isAdmiralCleared = after("DLG_CH21_D13@END") && !admiralOut;
    // Between taking the key and the end of DLG_CH21_D15_01 neither condition holds, because that
    // dialog is then due to start by itself.
    const bool isKeyOffered = between("DLG_CH21_D15@END", "GOTHIC_SUITE_KEY@TAKEN"), isWardrobeDue = after("DLG_CH21_D15_01@END") && !diruzos.begun;
    const bool isZodDone = suspects::zod.isDone() && !zods.cleared;
    const bool isQSilent = between("DLG_CH21_D23@END", "DLG_CH21_D25@END"), isWrenchDue = between("DLG_CH21_D25@END", "CAMERA@Q_QUESTIONED@END");
    const bool isQOnRecord = after("CAMERA@Q_QUESTIONED@END") && !qOut;

    // A tap can find no true row, and then this list offers no line. That is the case for Zivuz
    // before DLG_CH21_D08 has ended, when the story dialog is still due.
    if (character == "CHAR_ZIVUZ")
        chat({{between("DLG_CH21_D08@END", "DLG_CH21_D09@END"), "DLG_CH21_IDLE_ZIVUZ_11"},
              {between("DLG_CH21_D09@END", "DLG_CH21_D10@END"), "DLG_CH21_IDLE_ZIVUZ_12"},
              {between("DLG_CH21_D10@END", "DLG_CH21_D13@END"), "DLG_CH21_IDLE_ZIVUZ_13"},
              {isKeyOffered, "DLG_CH21_IDLE_ZIVUZ_18"},
              {after("DLG_CH21_D15_01@END") && !leftForGothicSuite, "DLG_CH21_IDLE_ZIVUZ_19"},
              {isAdmiralCleared || std::ranges::any_of(hearings, &Hearing::isOnRecord) || isQOnRecord, "DLG_CH21_IDLE_ZIVUZ_14"},
              {isQSilent, "DLG_CH21_IDLE_ZIVUZ_20"},
              {isWrenchDue, "DLG_CH21_IDLE_ZIVUZ_21"}});
    // The first and last rows share a line on purpose of state: one covers the talk about the two
    // weapons, the other Q's return up to the photo.
    if (character == "CHAR_ADMIRAL")
        chat({{between("DLG_CH21_D08@END", "DLG_CH21_D10@END"), "DLG_CH21_IDLE_ADMIRAL_02"},
              {between("DLG_CH21_D10@END", "DLG_CH21_D13@END"), "DLG_CH21_IDLE_ADMIRAL_03"},
              {isAdmiralCleared || isQOnRecord, "DLG_CH21_IDLE_ADMIRAL_04"},
              {qRecalled && before("CAMERA@Q_QUESTIONED@END"), "DLG_CH21_IDLE_ADMIRAL_02"}});
    if (character == "CHAR_DIRUZO") chat({{isWardrobeDue, "DLG_CH21_IDLE_DIRUZO_05"}, {diruzos.isOnRecord(), "DLG_CH21_IDLE_DIRUZO_03"}});
    if (character == "CHAR_ZOD") chat({{isZodDone, "DLG_CH21_IDLE_ZOD_06"}});
    if (character == "CHAR_BIRD") chat({{birds.isOnRecord(), "DLG_CH21_IDLE_BIRD_03"}});
    // Kat's third row joins three hearings, but the bird's part starts from the end of
    // DLG_CH21_D29 and so doesn't wait for the rest of that hearing.
    if (character == "CHAR_KAT")
        chat({{isKeyOffered, "DLG_CH21_IDLE_KAT_09"},
              {isWardrobeDue, "DLG_CH21_IDLE_KAT_05"},
              {isZodDone || (after("DLG_CH21_D29@END") && !birds.cleared) || diruzos.isOnRecord(), "DLG_CH21_IDLE_KAT_02"},
              {isQSilent, "DLG_CH21_IDLE_KAT_05"},
              {isWrenchDue, "DLG_CH21_IDLE_KAT_06"},
              {isQOnRecord, "DLG_CH21_IDLE_KAT_10"}});
    if (character == "CHAR_Q") chat({{isQSilent, "DLG_CH21_IDLE_Q_02"}, {isWrenchDue, "DLG_CH21_IDLE_Q_04"}, {isQOnRecord, "DLG_CH21_IDLE_Q_03"}});
}
