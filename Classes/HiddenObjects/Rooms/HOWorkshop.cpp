// The workshop's bench. A machine keeps a strawberry afloat until its cable is pulled; a remote wakes the television, a battery the
// plasma ball; a lamp shows an owl by its white light and a dolphin by its blue one.

#include "Classes/HiddenObjects/HORoom.h"

class HOWorkshop : public HORoom {
    static constexpr Flag gravityMachineWorks{"GRAVITY_MACHINE_WORK", true}, lampIsOn{"MUSHROOM_ENABLED", true};

    const Lid television{.saved = {"SCREEN_ON"}, .skeletons = {"anim_tv"}, .tracks = {.shut = "", .opening = "action_1", .open = "idle_0"},
                         .openSound = "TV_ON", .show = [this] { showTelevision(); }};
    const Lid toolCase{.saved = {"CASE_OPENED"}, .skeletons = {"anim_case"}, .opener = "cr_case_open", .price = Price::Interaction,
                       .openSound = "TOOL_BOX_OPEN", .atOnce = true, .leadsTo = "cu_case", .interaction = "OPENTOOLCASE",
                       .show = [this] { setGatherable({"unitest_device"}, isOpen(toolCase)); }};
    const Lid plasmaBall{.saved = {"PLASMA_BALL_ENABLED"}, .in = "cu_orb", .skeletons = {"anim_battery"}, .openSound = "BATTERY_USED",
                         .holds = {"plasma_ball"}, .works = [this] { return isHOCanBeTaken("plasma_ball"); }, .show = [this] { showPlasmaBall(); }};
    const Lid brain{.saved = {"BRAIN_COMPLETE"}, .skeletons = {"anim_brain"}, .tracks = {.shut = "idle_0", .open = "idle_1"},
                    .openSound = "BRAIN_PIECE_ATTACH", .holds = {"brain"}, .works = [this] { return isHOCanBeTaken("brain"); },
                    .show = [this] { if (!isToBeSeen("brain")) hide("brain_piece_1"); }};
    const Lid cupboard{.saved = {"DOOR_OPENED"}, .skeletons = {"anim_door"}, .tracks = {.opening = "action_1", .closing = "action_2"},
                       .opener = "cr_door_open", .closer = "cr_door_close", .openSound = "CUPBOARD_OPEN", .closeSound = "CUPBOARD_CLOSE",
                       .holds = {"lab_glove_1", "respirator", "pill_4"}, .atOnce = true, .interaction = "CASEDOOR"};

    void onRoomOpened() override {
        if (templateNumber() != 1) {
            gravityMachineWorks.set(false);
            leaveOpen(television, toolCase);
        }
        add(television, toolCase, plasmaBall, brain, cupboard);
        add(Drag{.catcher = "cr_tv_controller", .part = "tv_controller", .carried = "tv_controller", .shadows = {"tv_controller/tv_controller_s"},
                 .opens = &television, .remark = "cr_screen", .liftSound = "TV_REMOTE_UP", .backSound = "TV_REMOTE_BACK", .interaction = "TURNONTV"},
            Drag{.catcher = "cr_brain_dragger", .part = "brain_piece_1", .carried = "brain_drag", .opens = &brain, .remark = "cr_brain_bbt",
                 .liftSound = "BRAIN_PIECE_UP", .backSound = "BRAIN_PIECE_BACK", .interaction = "BRAIN"},
            Drag{.in = "cu_orb", .catcher = "cr_battery_dragger", .part = "battery_1", .carried = "battery_1", .shadows = {"battery_1/battery_1_s"},
                 .opens = &plasmaBall, .remark = "cr_bbt", .liftSound = "BATTERY_UP", .backSound = "BATTERY_BACK", .interaction = "PLASMABALL"});

        addDouble("brain", "anim_brain");
        addPatch("owl", cu("owl_patch"));
        addSlots("bug", cu("bug/anim_bug"), {"bug_shadow"});
        addSlots("butterfly", cu("butterfly/anim_butterfly"), {"butterfly_shadow"});
        addSlots("plasma_ball", cu("plasma_ball/anim_plasmaball"), {"plasma_ball_light", "plasma_ball_shadow"});
        addRemarks({{"BB_HO_6_05", "TURNONTV"}, {"BB_HO_6_04", "BRAIN"}, {"BB_HO_6_03", "PLASMABALL"}});

        whenOpened("cu_orb", [this] { restGravityMachine(); });
        whenOpened("cu_mushrooms", [this] { enable(cu("cr_button")); showLamp(); });
        whenOpened("cu_lens", [this] { keepGlowing(cu("lense_light")); });
        showGravityMachine();
        showLamp();
        keepGlowing("lense_light");
    }

    // For the action tracks that never end.
    void actUnlessBusy(const Thing& thing, Name track) {
        if (const Node* node = nodeOf(thing); node && node->getNumberOfRunningActions() == 0) act(thing, track);
    }

    void keepGlowing(const Thing& light) {
        if (const Node* node = nodeOf(light); node && node->isVisible()) actUnlessBusy(light, "action");
    }

    // --- The gravity machine

    void showGravityMachine() {
        const bool works = gravityMachineWorks;
        setGatherable({"red_light"}, !works);
        setShown("light_on", works);
        setShown("strawberry", !works && isToBeSeen("strawberry"));
        setShown("gloves_2_if_light_off", !works && isToBeSeen("lab_glove_2"));
        keepGlowing("light_on");
        for (const Thing& light : {Thing("red_light"), cu("red_light")}) {
            actUnlessBusy(light, "all");
            if (!works) act(light, "red");
        }
        if (works) act(cu("red_light"), "green");
        else show(cu("light_off"));

        setTouchable(cu("cr_break_gravity"), works);
        setShown(cu("red_light"), works || isToBeSeen("red_light"));
        for (const char* node : {"flower_2", "flower_patch"}) setShown(cu(node), !works && isToBeSeen("flower_2"));
    }

    void restGravityMachine() {
        loop(cu("anim_strawberry"), gravityMachineWorks ? "idle_0" : "idle");
        loop(cu("anim_cabel"), gravityMachineWorks ? "idle_1" : "idle_2");
        if (!gravityMachineWorks && !isToBeSeen("strawberry")) hide(cu("anim_strawberry"), cu("strawberry"));
        showGravityMachine();
    }

    void stopGravityMachine() {
        gravityMachineWorks.set(false);
        playSound("WIRE_OUT");
        play(cu("anim_cabel"), "action").then([this] { play(cu("anim_strawberry"), "action").then([this] { restGravityMachine(); }); });
        showGravityMachine();
        reportCustomHOInteractionMetric("UNPLUGCABLE", 1);
    }

    // --- The television, the plasma ball and the lamp

    void showTelevision() {
        actUnlessBusy("tv_button", "pulse");
        if (isOpen(television)) act("tv_button", "green");
        showPicture(isOpen(television));
    }

    void showPicture(bool shown) {
        setShown("screen_off", !shown);
        setShown("omega", shown && isToBeSeen("omega"));
        setGatherable({"omega"}, shown);
    }

    void onSpineAnimTrackEvent(Name node, Name track, Name event) override {
        if (node == "anim_tv" && track == "action_1" && event == "on") showPicture(true);
    }

    void showPlasmaBall() {
        if (!checkCUName("cu_orb") || isMoving(&plasmaBall)) return;
        loop(cu("plasma_ball/anim_plasmaball"), isOpen(plasmaBall) ? "idle_1" : "idle_0");
        if (isOpen(plasmaBall) && isHOCanBeTaken("plasma_ball")) playSound("PLASMA_LOOP");
    }

    void onCloseupClosed(Name name, GameCloseup* closeup) override {
        HORoom::onCloseupClosed(name, closeup);
        if (name == "cu_orb") stopSound("PLASMA_LOOP");
    }

    void showLampFromAfar() {
        setShown("mushroom_light", lampIsOn);
        setShown("mushroom_blue", !lampIsOn);
    }

    void showLamp() {
        showLampFromAfar();
        if (lampIsOn) keepGlowing("mashroom_light");
        setGatherable({"owl"}, lampIsOn);
        setGatherable({"dolphin"}, !lampIsOn);
        if (!checkCUName("cu_mushrooms")) return;
        for (const char* node : {"button_off", "mushroom_light_off"}) setShown(cu(node), !lampIsOn);
        setShown(cu("owl"), lampIsOn && isToBeSeen("owl"));
        setShown(cu("dolphin"), !lampIsOn && isToBeSeen("dolphin"));
        setShown(cu("petri_clipper"), isToBeSeen("petri_dish") || isToBeSeen("scalpel"));
    }

    void switchLamp() {
        const bool on = !lampIsOn;
        lampIsOn.set(on);
        showLampFromAfar();
        stopHint(cu("cr_button"));
        playSound("JELLY_JAR_BUTTON");
        if (isToBeSeen("owl")) act(cu("owl"), on ? "on" : "off");
        if (isToBeSeen("dolphin")) act(cu("dolphin"), on ? "off" : "on");
        act(cu("button_off"), on ? "off" : "on").locked().then([this] { showLamp(); });
        reportCustomHOInteractionMetric("JELLYFISH", on ? 1 : 2);
    }

    // --- The player

    void onTap(Name catcher) override {
        if (catcher == "cr_break_gravity" && pay(Price::Interaction)) stopGravityMachine();
        else if (catcher == "cr_button") switchLamp();
        else if (catcher == "cr_screen") showIdleBBT("BB_HO_6_05");
        else if (catcher == "cr_bbt") showIdleBBT("BB_HO_6_03");
        else if (catcher == "cr_brain_bbt") {
            showIdleBBT("BB_HO_6_04");
            actUnlessBusy("anim_brain", "shake");
        }
    }

    void onFound(Name object) override {
        if (object == "flower_2") hide(cu("flower_patch"));
        else if (object == "plasma_ball") stopSound("PLASMA_LOOP");
        else if (object == "lab_glove_2") hide("gloves_2_if_light_off");
        else if (object == "strawberry") hide("strawberry", cu("anim_strawberry"));
    }

    bool isWaiting(Name object) const { return isHOCanBeTaken(object) && !isHOGatharable(object); }

    HintRules sceneHints() override {
        return {{isShut(toolCase), {"cr_case_open"}, "OPEN_DEVICE_CASE"},
                {isWaiting("omega"), {"cr_tv_controller", "cr_screen"}, "DRAG_REMOTE_CONTROLLER_TO_TV"},
                {isAnyLeft(cupboard.holds), {"cr_door_open"}, "OPEN_DOOR"},
                {isWaiting("brain"), {"cr_brain_dragger", "cr_brain_bbt"}, "DRAG_BRAIN_PART_TO_BASE"}};
    }

    HintRules closeupHints(Name) override {
        return {{isWaiting("red_light"), {"cr_break_gravity"}, "REMOVE_ELECTRIC_CABLE"},
                {isWaiting("plasma_ball"), {"cr_battery_dragger", "anim_battery"}, "DRAG_BATTERY_TO_PLASMA_BALL"},
                {isWaiting("owl"), {"cr_button"}, "OPEN_DOOR"},
                {isWaiting("dolphin"), {"cr_button"}, "SWITCH_MUSHROOM_COLOR"}};
    }
};

const SceneLogic<HOWorkshop> workshopSearch{"HO_WORKSHOP", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
