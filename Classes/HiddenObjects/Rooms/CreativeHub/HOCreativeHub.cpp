#include "Classes/HiddenObjects/Rooms/CreativeHub/HOCreativeHub.h"

#include "engine/scene/Node.h"

void HOCreativeHub::onRoomOpened() {
    if (const std::string entered = "FIRST_ENTER_" + getTemplateID(); once(Flag{entered.c_str()})) initInteractiveInitialStates();
    initScreenNodes();

    add(lantern, poster);
    show("anim_rainbow");
    addDouble("rainbow", "anim_rainbow", {"rainbow"});
    addGames();
    addRobot();
    updateCUPillows();
    whenOpened("cu_pillows", [this] { updateCUPillows(); });
    addPrinter();
}

void HOCreativeHub::initInteractiveInitialStates() {
    const int number = templateNumber();
    screen.set(isTemplateHO("spaceship") ? Screen::Ready : isTemplateHO("elk") ? Screen::Choosing : Screen::Off);
    if (!isAbsent("eagle")) poster.saved.set(isTrashHO("eagle") ? Poster::Fixed : Poster::Loose);
    if (number > 1) leaveOpen(pocket);
    if (number <= 2) {
        eyes.set(Eyes::Off);
        if (!isTemplateHO("dice_set")) return;
        diceCase.saved.set(DiceCase::Ajar);
        for (const Lid& each : dice) each.saved.set(false); // another template may have put them in
        return;
    }
    projectorOn.set();
    currentHologram.set(0);
    spaceshipPrinted.set();
    diceCase.saved.set(DiceCase::Gone);
    for (const Lid& each : dice) leaveOpen(each);
    if (number < 4) return;
    elkHead.saved.set(ElkHead::Fixed);
    leaveOpen(lantern);
}

void HOCreativeHub::initScreenNodes() {
    static constexpr const char* themes[][4]{{"screen_1_voltmoor", "tesla_coil", "knife_switch", "lighted_bulb"},
                                             {"screen_3_earth", "dinosaur_2", "magma", "snow"},
                                             {"screen_2_transgumanism", "heart", "lungs", "spine"},
                                             {"screen_3_space", "astronaut", "comet", "ufo"}};
    for (int number = 1; const auto& theme : themes) {
        for (const char* node : theme) setShown(node, number == templateNumber() && !isHOTaken(node));
        ++number;
    }
}

void HOCreativeHub::showPoster() {
    if (poster.saved == Poster::Fixed) show("poster_on_the_wall1");
    setShown("anim_paper", poster.saved != Poster::Fixed);
    setTouchable("cr_poster", poster.saved == Poster::Loose && isTemplateHO("eagle"));
    setGatherable({"eagle"}, poster.saved == Poster::Off);
}

bool HOCreativeHub::payOnce(const Flag& paid) {
    if (templateNumber() != 1 || paid) return true;
    paid.set(pay(Price::Interaction));
    return paid;
}

void HOCreativeHub::onTap(Name catcher) {
    if (catcher == "cr_poster" && pay(Price::Interaction)) move(poster, Poster::Off, "action_1");
    else if (catcher == "cr_dice_open" && pay(Price::Interaction)) move(diceCase, DiceCase::Open, "action_1");
    else if (checkCUName("cu_robot")) onRobotTap(catcher);
    else if (checkCUName("cu_pillows")) onProjectorTap(catcher);
    else if (checkCUName("cu_printer")) onPrinterTap(catcher);
}

void HOCreativeHub::onFound(Name object) {
    if (object == "elk") {
        showElk();
    } else if (object == "globe") {
        chooseHandTracks();
        update(hand);
    } else if (object == "dice_set") {
        show(cu("anim_clipper/dice_set/cover_closed"));
        put(diceCase, DiceCase::Gone);
    } else if (object == "red_cross") {
        showEyes();
    } else if (object == "plasma_ball") {
        for (const char* slot : {"plasma_ball_patch", "plasma_s"}) setSlotShown("plasma_ball/anim_plasma_ball", slot, false);
    } else if (object == "laser_pointer") {
        hide(cu("anim_lazer"), cu("laser_pointer/laser_pointer_l"), "laser_pointer/laser_pointer_1");
    }
}

void HOCreativeHub::onCloseupClosed(Name name, GameCloseup* closeup) {
    HORoom::onCloseupClosed(name, closeup);
    if (name != "cu_printer" || !isPrinting_) return;
    stopSound(isTemplateHO("spaceship") ? "3D_PRINTER_PRINT_STARSHIP" : "3D_PRINTER_PRINT_HEAD");
    finishPrint();
}

void HOCreativeHub::onNodeActionTrackCompleted(Node* node, Name track) {
    if (!node) return;
    if (node->getName().starts_with("cat_eye_")) act(cu(node->getName()), track);
    if (node->getName() == "print_glass_1" && (track == "create_elk" || track == "create_starship")) finishPrint();
}

void HOCreativeHub::onNodeCallStrAction(Node*, Name text) {
    if (text == "start_progress") runProgress();
    else if (text == "elk_head_2" || text == "spaceship_on") finishPrint();
    else if (text == "show_hologram") showHologram();
    else if (text == "hide_hologram") hideHologram(hologram()).locked();
}

// --- Hints

HORoom::HintRules HOCreativeHub::sceneHints() { return {{true, {"cr_lantern"}, "TAP_FLASHLIGHT"}, {true, {"cr_poster"}, "TAKE_OFF_POSTER"}}; }

HORoom::HintRules HOCreativeHub::closeupHints(Name closeup) {
    if (closeup == "cu_games") return gamesHints();
    if (closeup == "cu_pillows") return projectorHints();
    if (closeup == "cu_printer") return printerHints();
    if (closeup != "cu_robot") return {};
    return {{isHOCanBeTaken("globe") && !hand.saved, {"cr_button_h_r"}, "TAP_GAMEPAD_RIGHT_HAND_BUTTON"},
            {isHOCanBeTaken("red_cross") && eyes != Eyes::RedCross, {"cr_button_h_l"}, "TAP_GAMEPAD_LEFT_HAND_BUTTON"}};
}

const SceneLogic<HOCreativeHub> creativeHubSearch{"HO_CREATIVE_HUB", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
