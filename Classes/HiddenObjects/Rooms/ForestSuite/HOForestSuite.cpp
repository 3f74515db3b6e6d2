#include "Classes/HiddenObjects/Rooms/ForestSuite/HOForestSuite.h"

#include "Classes/HiddenObjects/HiddenObject.h"
#include "engine/scene/Node.h"

namespace {

// Their reflections in the mirror fade when they are found.
constexpr const char* mirrored[]{"eternal_flower", "bird_2"};

} // namespace

void HOForestSuite::onRoomOpened() {
    const int number = templateNumber();
    tigerBook.saved.initially = isAbsent("tiger");
    calendar.saved.initially = isAbsent("26");
    scarf.saved.initially = isAbsent("yin_and_yang");
    casket.saved.initially = isAbsent("frog");
    pots.saved = {perTemplate(pots.saved.name), number > 2};
    book.saved.initially = number > 1;
    jigsaw.saved.initially = number > 2;
    sticker.saved.initially = number > 3;
    print.saved.initially = number > 3 && isTemplateHO("printed_text");
    setAsideForDecoy("printed_text", print.saved);
    setAsideForDecoy("frog", casket.saved);
    if (number > 3) cap.saved.set(Cap::Open);

    add(tigerBook, calendar, scarf, pots, casket, print, book, sticker, jigsaw, cap);
    add(Drag{.catcher = "cr_calendar_dragger", .part = "calendar", .carried = "calendar_patch", .opens = &calendar, .remark = "cr_calendar_bbt",
             .liftSound = "6_UP", .backSound = "6_BACK"},
        Drag{.catcher = "cr_opening_the_box_dragger", .part = "opening_the_box", .carried = "opening_the_box_st2", .opens = &casket,
             .liftSound = "KEY_UP", .backSound = "KEY_BACK"},
        Drag{.catcher = "cr_paper_back_dragger", .part = "paper_back", .carried = "paper_back_patch", .opens = &print, .remark = "cr_printed_text_bbt",
             .liftSound = "PAPER_UP", .backSound = "PAPER_BACK"},
        Drag{.in = jigsaw.in, .catcher = "cr_puzzle_dragger", .part = "pazl_st1", .carried = "pazl_take", .opens = &jigsaw, .remark = "cr_puzzle_bbt",
             .liftSound = "PUZZLE_UP", .backSound = "PUZZLE_BACK"});
    if (number > 3 && isAbsent("printed_text")) hide("paper_back");
    whenOpened(cap.in, [this] { initCapPuzzle(); });
    addDoubles();
}

void HOForestSuite::addDoubles() {
    addDouble("tiger", "anim_book", {"tiger"});
    addDouble("26", "anim_calendar", {"2", "6"});
    addDouble("yin_and_yang", "anim_scarf", {"yin_and_yang"});
    addDouble("printed_text", "anim_print", {"printed_text"});
    addDouble("bird_3", "anim_pots", {"bird", "bird2", "bird3"});
    if (!isToBeSeen("bird_3")) hide("bird", "moving_pots_p/moving_pots");
    addPatch("mushroom_1", "mushroom_1_patch");
    addPatch("scarf", "scarf_m");
    for (Name object : mirrored) setShown(object + "_m", isToBeSeen(object));

    const std::pair<const char*, Strings> inBook[]{{"flamingo", {"flamingo"}}, {"jelly", {"jelly_s"}}, {"mouse", {"mouse_s"}},
                                                   {"muffin", {"muffin_back", "muffin_s"}}, {"mustaches", {"mustaches"}},
                                                   {"mushroom_3", {"mushroom_1", "mushroom_1s", "mushroom_2s"}}};
    for (const auto& [object, slots] : inBook) addDouble(object, cu("anim_book"), slots);
    addDouble("star", cu("anim_star"));
    addPatch("dices", cu("dices_patch"));
    for (const char* patch : {"pazl_patch1", "pazl_patch2"}) addDouble("bear", cu(patch));
}

// --- Props

// In the first template its key isn't seen until it is lifted.
void HOForestSuite::showCasket() {
    setTouchable("cr_casket_closed", isShut(casket) && isHOCanBeTaken("frog"));
    if (templateNumber() == 1) hide("opening_the_box");
}

void HOForestSuite::showBook() {
    setShown("cu_alisa_st1", !book.saved);
    setShown("cu_alisa_st2", book.saved);
    if (checkCUName(book.in) && isOpen(book) && isShut(sticker)) loop(cu("anim_book"), "idle_2");
    if (isMoving(&book) || isMoving(&sticker)) lockHintBtn();
    else unlockHintBtn();
}

void HOForestSuite::showJigsaw() {
    const bool isWhole = isOpen(jigsaw);
    setShown(cu("anim_bear"), !isWhole);
    for (const char* node : {"pazl", "pazl_st2"}) setShown(cu(node), isWhole);
    for (const char* patch : {"pazl_patch1", "pazl_patch2"}) setShown(cu(patch), isWhole && isToBeSeen("bear"));
}

void HOForestSuite::onTap(Name catcher) {
    if (catcher == "cr_cap_closed") return tapCap();
    if (catcher != "cr_casket_closed") return;
    showIdleBBT("BB_17_HO_2");
    act("anim_casket", "shake");
}

void HOForestSuite::onCloseupOpened(Name name, GameCloseup* closeup) {
    HORoom::onCloseupOpened(name, closeup);
    if (name == book.in && bookOpened) act("cu_alisa_st2", "initial");
}

// A view may move these by tracks of its own.
void HOForestSuite::onNodeActionTrackCompleted(Node* node, Name track) {
    const auto settle = [this](const Lid& lid, bool open) {
        lid.saved.set(open);
        update(lid);
    };
    const std::string name = node ? node->getName() : "";
    if (name == "st1") settle(book, true);
    else if (name == "printed_text") settle(print, true);
    else if (name == "moving_pots_p" && (track == "move_left" || track == "move_right")) settle(pots, track == "move_left");
}

// --- Finds

void HOForestSuite::onHiddenObjectTaken(HiddenObject* object) {
    HORoom::onHiddenObjectTaken(object);
    if (object && object->getObjectName() == "potion") hide(object->getVisualNode()->getChildByName("potion_patch"));
}

void HOForestSuite::onFound(Name object) {
    if (std::ranges::count(mirrored, object) > 0) act(object + "_m", "fade");
    else if (object == "muffin") hide(cu("muffin/muffin_s"));
    else if (object == "mushroom_3") hide("cu_alisa_st1/mushroom_3");
}

// --- Hints

// The pots are asked to move only for what is on the list, or they would go to and fro for ever.
HORoom::HintRules HOForestSuite::sceneHints() {
    return {{isHOCanBeTaken("tiger"), {"cr_book_pulled_out"}, "MOVE_BOOKS"},
            {isHOCanBeTaken("26"), {"cr_calendar_dragger", "cr_calendar_bbt"}, "MOVE_CUBE"},
            {isHOCanBeTaken("frog"), {"cr_opening_the_box_dragger", "cr_casket_closed"}, "OPEN_BOX_FOREST"},
            {isAnyListed(pots.holds), {"cr_pot_move_left"}, "MOVE_PLANT_LEFT"},
            {isAnyListed(pots.hides), {"cr_pot_move_right"}, "MOVE_PLANT_RIGHT"},
            {isHOCanBeTaken("yin_and_yang"), {"cr_scarf_y_y"}, "MOVE_SCARF"},
            {isHOCanBeTaken("printed_text"), {"cr_paper_back_dragger", "cr_printed_text_bbt"}, "MOVE_PAPER"}};
}

HORoom::HintRules HOForestSuite::closeupHints(Name closeup) {
    if (closeup == book.in) return {{!book.saved, {"hint_open_book"}, "OPEN_BOOK_FOREST", HintRule::MarksPlace}, {true, {"cr_sticker_sticked"}, "REMOVE_STICKER"}};
    if (closeup == jigsaw.in) return {{true, {"cr_puzzle_dragger", "cr_puzzle_bbt"}, "MOVE_PUZZLE_PIECE"}};
    return closeup == cap.in ? capHints() : HintRules();
}

const SceneLogic<HOForestSuite> forestSuiteSearch{"HO_FOREST_SUITE", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
