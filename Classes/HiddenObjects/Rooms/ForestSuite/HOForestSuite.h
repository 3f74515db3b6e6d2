#pragma once

#include "Classes/HiddenObjects/HORoom.h"

// The forest suite: books, a calendar, a scarf, sliding pots, a casket and a letterpress; in close-ups a book with a sticker and a jigsaw.
// The cap, whose lid is held by a sliding puzzle, has a file of its own.
class HOForestSuite : public HORoom {
    enum class Cap { Locked = 0, Unlocked = 2, Open = 4 };

    // --- The room
    void onRoomOpened() override;
    void addDoubles();
    void showCasket();
    void showBook();
    void showJigsaw();
    void onTap(Name catcher) override;
    void onHiddenObjectTaken(HiddenObject* object) override;
    void onFound(Name object) override;
    void onCloseupOpened(Name name, GameCloseup* closeup) override;
    void onNodeActionTrackCompleted(Node* node, Name track) override;
    HintRules sceneHints() override;
    HintRules closeupHints(Name closeup) override;

    // --- The cap
    void showCap();
    void initCapPuzzle();
    void tapCap();
    void onSwipe(Name catcher, Name gesture) override;
    void slidePiece(int from, int to);
    void onCapPuzzlePieceFinishMove();
    void playSlideSound();
    void updateCapPuzzleForQAA();
    HintRules capHints() const;

    const Lid::Tracks tracks{.opening = "action_1", .closing = "action_2"};
    Lid tigerBook{.saved = {"TIGER_BOOK_PULLED_IN"}, .skeletons = {"anim_book"}, .tracks = tracks, .opener = "cr_book_pulled_out",
                  .price = Price::Interaction, .holds = {"tiger"}, .atOnce = true};
    Lid calendar{.saved = {"CALENDAR_GATHERED"}, .skeletons = {"anim_calendar"}, .tracks = tracks, .holds = {"26"},
                 .works = [this] { return isHOCanBeTaken("26"); }, .show = [this] { setShown("26/6", calendar.saved); }};
    Lid scarf{.saved = {"YIN_AND_YANG_VISBLE"}, .skeletons = {"anim_scarf"}, .tracks = tracks, .opener = "cr_scarf_y_y", .price = Price::Interaction,
              .holds = {"yin_and_yang"}, .works = [this] { return isHOCanBeTaken("yin_and_yang"); },
              .show = [this] { setTouchable("cr_yin_and_yang_bbt", scarf.works() && !scarf.saved); }};
    // Open when they are on the left.
    Lid pots{.saved = {"POT_LEFT_"}, .skeletons = {"anim_pots"}, .tracks = tracks, .opener = "cr_pot_move_left", .closer = "cr_pot_move_right",
             .holds = {"bird_3"}, .hides = {"fire"}};
    Lid casket{.saved = {"CASKET_OPENED"}, .skeletons = {"anim_casket"}, .tracks = tracks, .holds = {"frog"}, .atOnce = true,
               .works = [this] { return isHOCanBeTaken("frog"); }, .show = [this] { showCasket(); }};
    Lid print{.saved = {"PAPER_BACK_GATHERED"}, .skeletons = {"anim_print"}, .tracks = tracks, .holds = {"printed_text"},
              .works = [this] { return isHOCanBeTaken("printed_text"); }};

    static constexpr Flag bookOpened{"BOOK_OPENED"};
    Lid book{.saved = bookOpened, .in = "cu_book", .skeletons = {"anim_book"}, .tracks = {.opening = "action_1", .open = ""},
             .opener = "cr_book_closed", .price = Price::Interaction, .holds = {"flamingo", "mouse", "muffin", "mushroom_3", "mustaches"},
             .atOnce = true, .locks = true, .show = [this] { update(sticker); }};
    Lid sticker{.saved = {"STICKER_UNSTICKED"}, .in = book.in, .skeletons = book.skeletons, .tracks = {.shut = "", .opening = "action_2", .open = "idle_3"},
                .opener = "cr_sticker_sticked", .price = Price::Interaction, .holds = {"jelly"}, .locks = true,
                .works = [this] { return isOpen(book) && templateNumber() == 3; }, .show = [this] { showBook(); }};
    Lid jigsaw{.saved = {"PUZZLE_COMPLETED"}, .in = "cu_window", .skeletons = {"anim_bear"}, .tracks = {.opening = "action_1", .open = ""},
               .holds = {"bear"}, .works = [this] { return isHOCanBeTaken("bear"); }, .show = [this] { showJigsaw(); }};

    const Prop<Cap> cap{.saved = {"CAP_STATE"}, .in = "cu_balls", .skeleton = "anim_clipping/anim_cover",
                        .rests = {{Cap::Locked, "idle_1"}, {Cap::Unlocked, "idle_2"}, {Cap::Open, "idle_3"}}, .show = [this] { showCap(); }};
    int lastSlideSound_ = 0;
};
