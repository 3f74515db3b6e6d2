#pragma once

#include "Classes/HiddenObjects/HORoom.h"

// The creative hub: a lantern that casts a rainbow, a poster, and wall screens with each template's theme. Its close-ups hold a briefcase
// and a dice case, a robot with its gamepad, a hologram projector and a 3D printer.
class HOCreativeHub : public HORoom {
    enum class Poster { Fixed = 0, Loose = 1, Off = 3 };
    enum class DiceCase { Closed = 0, Ajar = 1, Open = 2, Gone = 5 };
    enum class Eyes { Off = 0, Lit = 1, RedCross = 3 };
    enum class Screen { Off, Choosing, Ready, Printing, Finished };
    enum class ElkHead { None = 0, Printed = 2, Fixed = 5 };

    // --- The room
    void onRoomOpened() override;
    void initInteractiveInitialStates();
    void initScreenNodes();
    void showPoster();
    // The first template asks a price for it, once.
    bool payOnce(const Flag& paid);
    void onTap(Name catcher) override;
    void onFound(Name object) override;
    void onCloseupClosed(Name name, GameCloseup* closeup) override;
    void onNodeActionTrackCompleted(Node* node, Name track) override;
    void onNodeCallStrAction(Node* node, Name text) override;
    HintRules sceneHints() override;
    HintRules closeupHints(Name closeup) override;

    // --- The dice
    void addGames();
    Lid die(const char* flag, Name name, Lid::Tracks tracks);
    bool areAllDicesInBox() const;
    void showDiceCase();
    void onDieMoved();
    void onCloseupCatcherClickDown(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override;
    HintRules gamesHints() const;

    // --- The robot
    void addRobot();
    void chooseHandTracks();
    void updateCURobot();
    void onRobotTap(Name catcher);
    void workHand();
    void flashEyes();
    void setEyes(Eyes state);
    void showEyes();

    // --- The projector
    void updateCUPillows();
    void onProjectorTap(Name catcher);
    void onSwipe(Name catcher, Name gesture) override;
    bool isProjecting() const { return projectorOn && !projectorSwitches_; }
    Thing hologram() const;
    void switchProjector();
    void showProjector();
    void applyHologram();
    Playing hideHologram(const Thing& shown);
    void showHologram();
    void turnHolograms(int step);
    HintRules projectorHints() const;

    // --- The printer
    void addPrinter();
    void updateCUPrinter();
    void onPrinterTap(Name catcher);
    void startPrint();
    void runProgress();
    void finishPrint();
    void setScreen(Screen state);
    void showScreenOnScene();
    void showProgress(Node& filler);
    void showSpaceship();
    void showElk();
    HintRules printerHints() const;

    static constexpr Flag projectorOn{"HOLOGRAM_ON"}, spaceshipPrinted{"SPACESHIP_PRINTED"};
    static constexpr Saved<int> currentHologram{"CUR_HOLO"};
    static constexpr Saved<Eyes> eyes{"ROBOT_EYES_STATE"};
    static constexpr Saved<Screen> screen{"PRINTER_SCREEN_STATE"};

    const Lid lantern{.saved = {"LANTERN_ON"}, .skeletons = {"anim_rainbow"}, .tracks = {.opening = "action_1"}, .opener = "cr_lantern",
                      .price = Price::Interaction, .holds = {"rainbow"}, .works = [this] { return isTemplateHO("rainbow"); }};
    const Prop<Poster> poster{.saved = {"POSTER_STATE"}, .skeleton = "anim_paper", .rests = {{Poster::Loose, "idle_1"}, {Poster::Off, "idle_2"}},
                              .show = [this] { showPoster(); }};

    const Lid pocket{.saved = {"POCKET_OPEN"}, .in = "cu_games", .skeletons = {"anim_bag"}, .tracks = {.opening = "action_1"},
                     .opener = "cr_closed_pocket", .price = Price::Interaction, .holds = {"handheld_console"}};
    const Prop<DiceCase> diceCase{.saved = {"DICE_BOX_STATE"}, .in = "cu_games", .skeleton = "anim_clipper/anim_case",
                                  .rests = {{DiceCase::Closed, "idle_1"}, {DiceCase::Ajar, "idle_2"}, {DiceCase::Open, "idle_3"}}, .locks = true,
                                  .show = [this] { showDiceCase(); }};
    // A die is "open" when it is in the case.
    const std::array<Lid, 4> dice{die("DICE1_STATE", "dice1", {"idle_2", "action", "idle_1"}), die("DICE2_STATE", "dice2", {"idle_2", "action_1", "idle_1"}),
                                  die("DICE3_STATE", "dice3", {"idle_2", "action_1", "idle_1"}), die("DICE4_STATE", "dice4", {"idle_1", "action_1", "idle_2"})};

    Lid hand{.saved = {"ROBOT_HAND_OPEN"}, .in = "cu_robot", .skeletons = {"anim_clipper/anim_robot"}, .openSound = "ROBOT_HAND_RELEASE",
             .closeSound = "ROBOT_HAND_RELEASE", .holds = {"globe"}, .locks = true,
             .show = [this] { setTouchable(cu("cr_hand_bbt"), isHOCanBeTaken("globe") && isShut(hand)); }};

    const Prop<ElkHead> elkHead{.saved = {"ELK_HEAD_STATE"}, .in = "cu_printer", .skeleton = "anim_deer",
                                .rests = {{ElkHead::None, "idle_1"}, {ElkHead::Printed, "idle_1"}, {ElkHead::Fixed, "idle_2"}},
                                .restsOnce = true, .show = [this] { showElk(); }};

    bool caseWaitsForDice_ = false, projectorSwitches_ = false, isPrinting_ = false;
};
