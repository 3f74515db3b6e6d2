// The dice and their case, and the robot.

#include "Classes/HiddenObjects/Rooms/CreativeHub/HOCreativeHub.h"

#include "Classes/Hints/HintBoards.h"
#include "Classes/Nodes/QVCatcherNode.h"

namespace {

constexpr Flag handPaid{"ROBOT_INTERACTION_PAID"};

std::string catcherOfDie(size_t index) { return "cr_dice" + std::to_string(index + 1) + "_drag"; }

} // namespace

// --- The dice

HORoom::Lid HOCreativeHub::die(const char* flag, Name name, Lid::Tracks tracks) {
    return {.saved = numbered(flag, 3), .in = "cu_games", .skeletons = {"anim_clipper/anim_" + name}, .tracks = std::move(tracks),
            .show = [this] { onDieMoved(); }};
}

void HOCreativeHub::addGames() {
    add(pocket, diceCase);
    for (size_t i = 0; i < dice.size(); ++i) {
        const std::string number = std::to_string(i + 1);
        add(dice[i], Drag{.in = "cu_games", .catcher = catcherOfDie(i), .part = "anim_clipper/dice" + number, .opens = &dice[i], .price = Price::Multiple,
                          .liftSound = "DICE" + number + "_UP", .backSound = "DICE" + number + "_BACK",
                          .canLift = [this] { return isAt(diceCase, DiceCase::Open); },
                          .onDrop = [this] {
                              if (!std::ranges::all_of(dice, [](const Lid& each) { return bool(each.saved); })) return;
                              diceCase.saved.set(DiceCase::Closed);
                              caseWaitsForDice_ = true;
                              onDieMoved();
                          }});
    }
}

bool HOCreativeHub::areAllDicesInBox() const {
    return std::ranges::all_of(dice, [this](const Lid& each) { return isOpen(each); });
}

void HOCreativeHub::onDieMoved() {
    if (areAllDicesInBox() && std::exchange(caseWaitsForDice_, false)) move(diceCase, DiceCase::Closed, "action_2");
}

void HOCreativeHub::showDiceCase() {
    const DiceCase state = diceCase.saved;
    const bool isClosing = state == DiceCase::Closed && isMoving(&diceCase);
    setShown("dice_set/cover_closed", isAt(diceCase, DiceCase::Closed));
    setShown("dice_set/cover_half_open", state == DiceCase::Ajar || isClosing);
    setShown("dice_set/cover_open", state == DiceCase::Open);
    setGatherable({"dice_set"}, isAt(diceCase, DiceCase::Closed) && areAllDicesInBox());
    if (!checkCUName("cu_games")) return;

    setShown(cu(diceCase.skeleton), state != DiceCase::Gone);
    for (const Lid& each : dice) setShown(cu(each.skeletons.front()), state != DiceCase::Gone || !each.saved);
    setTouchable(cu("cr_dice_open"), state == DiceCase::Ajar && !areAllDicesInBox());
    setTouchable(cu("cr_dice_bbt"), isAt(diceCase, DiceCase::Open));
}

void HOCreativeHub::onCloseupCatcherClickDown(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) {
    HORoom::onCloseupCatcherClickDown(name, closeup, catcher, touch, event);
    const bool isDie = name == "cu_games" && catcher && catcher->getName().ends_with("_drag");
    if (isDie && !isAt(diceCase, DiceCase::Open) && isTemplateHO("dice_set")) showIdleBBT("BB_26_HO_2_10");
}

HORoom::HintRules HOCreativeHub::gamesHints() const {
    HintRules rules{{isHOCanBeTaken("handheld_console"), {pocket.opener}, "OPEN_BRIEFCASE_POCKET"},
                    {isHOCanBeTaken("dice_set"), {"cr_dice_open"}, "OPEN_BOX_FOR_CUBES"}};
    for (size_t i = 0; i < dice.size(); ++i)
        rules.push_back({isHOCanBeTaken("dice_set") && isAt(diceCase, DiceCase::Open),
                         {catcherOfDie(i), hintBoards::areShown() ? "cr_dice_bbt" : "cr_dice_open"},
                         "DRAG_DICE" + std::to_string(i + 1) + "_TO_THE_BOX"});
    return rules;
}

// --- The robot

void HOCreativeHub::addRobot() {
    chooseHandTracks();
    add(hand);
    showEyes();
    whenOpened("cu_robot", [this] { updateCURobot(); });
}

void HOCreativeHub::chooseHandTracks() {
    if (isToBeSeen("globe")) hand.tracks = {"idle_1", "action_1", "idle_2", "action_2"};
    else hand.tracks = {"idle_3", "action_4", "idle_5", "action_6"};
}

void HOCreativeHub::updateCURobot() {
    enable(cu("cr_button_f_l"), cu("cr_button_f_r"), cu("cr_button_h_l"), cu("cr_button_h_r"));
    hide(cu("globe")); // the robot's skeleton draws it
    for (const char* eye : {"cat_eye_1", "cat_eye_2"}) act(cu(eye), "show");
    showEyes();
}

void HOCreativeHub::onRobotTap(Name catcher) {
    static constexpr std::pair<const char*, const char*> buttons[]{
        {"button_h_l", "CONTROLLER_BUTTON"}, {"button_h_r", "CONTROLLER_BUTTON"}, {"button_f_l", "ROBOT_X_FLASH_L"}, {"button_f_r", "ROBOT_X_FLASH_R"}};
    const bool worksHand = catcher == "cr_button_h_r";
    for (const auto& [button, sound] : buttons) {
        if (catcher != catcherOf(button) || (worksHand && !payOnce(handPaid))) continue;
        playSound(sound);
        stopHint(cu(catcher));
        act(cu(button), "press").locked().then([this, worksHand] { worksHand ? workHand() : flashEyes(); });
    }
}

void HOCreativeHub::workHand() {
    if (!isMoving(&hand)) move(hand, !hand.saved);
    if (!isToBeSeen("red_cross") || eyes == Eyes::Lit) return;
    if (eyes == Eyes::RedCross) act(cu("red_cross"), "hide");
    setEyes(Eyes::Lit);
    act(cu("eyes"), "show").then([this] { showEyes(); });
}

void HOCreativeHub::flashEyes() {
    if (!isToBeSeen("red_cross")) return;
    playSound("ROBOT_X_FLASH");
    setEyes(Eyes::RedCross);
    act(cu("eyes"), "hide");
    act(cu("red_cross"), "show").locked().then([this] { showEyes(); });
    if (isHOCanBeTaken("globe")) showIdleBBT("BB_26_HO_2_06");
}

void HOCreativeHub::setEyes(Eyes state) {
    eyes.set(state);
    setGatherable({"red_cross"}, state == Eyes::RedCross);
    setTouchable(cu("cr_eyes_bbt"), state != Eyes::RedCross && isHOCanBeTaken("red_cross"));
}

void HOCreativeHub::showEyes() {
    setEyes(eyes);
    const bool hasCross = isToBeSeen("red_cross");
    for (const Thing& node : {Thing("eyes_grey"), cu("eyes_grey")}) setShown(node, hasCross);
    for (const Thing& node : {Thing("eyes_on"), cu("eyes")}) setShown(node, eyes == Eyes::Lit);
    setShown("eyes_no", eyes != Eyes::Lit);
    setShown("red_cross_p", hasCross && eyes == Eyes::RedCross);
    if (hasCross) setShown(cu("red_cross"), eyes == Eyes::RedCross);
}
