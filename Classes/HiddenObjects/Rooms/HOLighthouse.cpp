// The lighthouse's store room, dark in the last template. A tube, a box and a winch; paint for a roller and a model house;
// and a generator, which needs the funnel, then the fuel, then a turn of its key.

#include "Classes/Audio/FadeSoundTo.h"
#include "Classes/HiddenObjects/HORoom.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/scene/Node.h"

class HOLighthouse : public HORoom {
    enum class Generator { Dry = 0, Fuelled = 4, Running = 6 };

    static constexpr Flag chainTaken{"CHAIN_TAKEN"}, funnelMounted{"FUNNEL_MOUNTED"};
    static constexpr Saved<Generator> generator{"GEN_STATE"};
    static constexpr float generatorFadeTime = 3;

    const Strings tubeSlots{"blueprint", "blueprints_s2"}, winchSlots{"pink_strap_patch5", "red_strap", "red_strap_s2", "hook_p2"},
        rollerSlots{"blue_roller", "blue_roller_s"};
    Lid tube{.saved = {"TUBE_OPENED"}, .skeletons = {"anim_blueprint"}, .opener = "cr_tube", .price = Price::Interaction, .holds = {"blueprints"},
             .atOnce = true, .works = [this] { return isHOCanBeTaken("blueprints"); }, .show = [this] { showSlots(tube, tubeSlots); }};
    Lid winch{.saved = {"WINCH_MOVED"}, .skeletons = {"anim_hook"}, .tracks = {.opening = "action2"}, .opener = "cr_winch_lever",
              .price = Price::Interaction, .holds = {"red_strap"}, .works = [this] { return isHOCanBeTaken("red_strap"); },
              .show = [this] { showWinch(); }};
    const Lid spray{.saved = {"BALON_USED"}, .skeletons = {"anim_spray"}, .holds = {"green_house"},
                    .works = [this] { return isHOCanBeTaken("green_house"); },
                    .show = [this] { if (spray.saved) showSlots(spray, spray.holds); }};
    Lid roller{.saved = {"ROLLER_COLORED"}, .skeletons = {"anim_roller"}, .holds = {"blue_roller"},
               .works = [this] { return isHOCanBeTaken("blue_roller"); }, .show = [this] { showSlots(roller, rollerSlots); }};
    Lid box{.saved = {"BOX_OPENED"}, .skeletons = {"anim_box"}, .opener = "cr_box", .price = Price::Interaction, .liesOver = "cu_box",
            .hint = "OPEN_LIGHTHOUSE_BOX"};
    Lid pocket{.saved = {"BAG_OPENED"}, .in = "cu_belt", .skeletons = {"anim_toolbelt"}, .opener = "cr_bag", .price = Price::Interaction,
               .holds = {"pliers"}, .show = [this] { showPocket(); }};
    Lid notebook{.saved = {"NOTEBOOK_OPENED"}, .in = "cu_box", .skeletons = {"anim_case"}, .opener = "cr_notebook", .price = Price::Interaction,
                 .holds = {"pencil", "screw_nut"}, .show = [this] { showNotebook(); }};

    const std::string generatorCloseup = "cu_generator", ignitionKey = "clip_anim/generator/anim_keys";
    bool isTankBusy_ = false, isKeyTurning_ = false;

    void onRoomOpened() override {
        const int number = templateNumber();
        roller.saved.initially = box.saved.initially = pocket.saved.initially = number > 1;
        tube.saved.initially = number > 2;
        winch.saved.initially = notebook.saved.initially = number > 3;
        if (number > 2) {
            funnelMounted.set();
            generator.set(Generator::Running);
        }

        const bool isDark = number == 4 && before("HO_LIGHTHOUSE_LIGHT_ON");
        showDarkness(isDark);
        addDoubles();
        add(tube, winch, spray, roller, box, pocket, notebook);
        add(Drag{.catcher = "cr_balon_dragger", .part = "balon_spray_s1", .carried = "balon_spray_drag", .opens = &spray,
                 .remark = "cr_green_house_bbt", .liftSound = "SPRAY_PAINT_UP", .backSound = "SPRAY_PAINT_BACK"},
            Drag{.catcher = "cr_roller_dragger", .part = "blue_roller_atart_s1", .carried = "blue_roller_drag", .opens = &roller,
                 .remark = "cr_bucket_bbt", .liftSound = "PAINT_ROLLER_UP", .backSound = "PAINT_ROLLER_BACK"});
        addGenerator();
        if (isDark) setGatherable(getAllHOObjectsIDs(), false);
    }

    void addDoubles() {
        addDouble("blueprints", "anim_blueprint", tubeSlots);
        addDouble("red_strap", "anim_hook", winchSlots);
        addDouble("green_house", "anim_spray", {"green_house"});
        addDouble("blue_roller", "anim_roller", rollerSlots);
        addDouble("screw_nut", cu("anim_case"), {"bolt"});
        if (templateNumber() <= 2 && isAbsent("paper_ship")) show("anim_paper_ship");
        else if (templateNumber() <= 2) addDouble("paper_ship", "anim_paper_ship");
        else hide("paper_ship", "anim_paper_ship");
        if (chainTaken || templateNumber() > 2) hide("sandpaper_p");
    }

    // --- The dark

    void showDarkness(bool dark) {
        for (const char* catcher : {"cr_ho_bbt", "cr_flashlight"}) setTouchable(catcher, dark);
        for (const char* node : {"back_dark", "flashlight_cp"}) setShown(node, dark);
        if (!dark) enable("utility_knife", "fan");
    }

    void switchFlashlightOn() {
        setTouchable("cr_flashlight", false);
        sessions::story().addStoryPoint("HO_LIGHTHOUSE_LIGHT_ON");
        setGatherable(getAllHOObjectsIDs(), true);
        update(spray);
        act("back_dark", "action").then([this] { showDarkness(false); });
    }

    // --- Props

    // They draw what the lid holds.
    void showSlots(const Lid& lid, const Strings& slots) {
        for (Name slot : slots) setSlotShown(lid.skeletons.front(), slot, lid.saved && isAnyLeft(lid.holds));
    }

    void showWinch() {
        show("anim_hook");
        showSlots(winch, winchSlots);
        setTouchable("cr_red_strap_bbt", winch.works() && !winch.saved);
    }

    void showPocket() {
        setShown("bag_cl", !pocket.saved);
        setShown("bag_op", pocket.saved);
        setShown(cu("pliers"), isOpen(pocket) && isToBeSeen("pliers"));
    }

    void showNotebook() {
        setShown("pencil_op", notebook.saved);
        for (Name object : notebook.holds)
            if (isHOTaken(object)) hide("pencil_op/" + object);
        setSlotShown(cu("anim_case"), "bolt", isTrashHO("screw_nut") || (notebook.saved && isHOCanBeTaken("screw_nut")));
    }

    void onTap(Name catcher) override {
        if (catcher == "cr_flashlight" && pay(Price::Interaction)) switchFlashlightOn();
        else if (catcher == "cr_ignition" && generator == Generator::Dry) igniteInVain();
        else if (catcher == "cr_ignition" && pay(Price::Interaction)) startGenerator();
    }

    void onFound(Name object) override {
        if (object == "chain") {
            chainTaken.set();
            hide("sandpaper_p");
        }
        if (object == "feather_3") stop(cu("feather_3"), "action");
        if ((object == "110" || object == "feather_3") && isHOTaken("110") && isHOTaken("feather_3"))
            runCasualSoundAction("HO_LIGHTHOUSE", "GENERATOR_LOOP", FadeSoundTo::create(generatorFadeTime, 0, FadeSoundTo::LINEAR).get());
    }

    // --- The generator

    void addGenerator() {
        add(Drag{.catcher = "cr_funnel_dragger", .part = "watering_can1", .carried = "watering_can_drag", .liftSound = "FUNNEL_UP",
                 .backSound = "FUNNEL_BACK", .onDrop = [this] { mountFunnel(); }},
            Drag{.catcher = "cr_can_dragger", .part = "canister1", .carried = "canister_drag", .decoys = {"DRAG_DEST_POLY"},
                 .liftSound = "FUEL_CANISTER_UP", .backSound = "FUEL_CANISTER_BACK", .canDrop = [] { return bool(funnelMounted); },
                 .onDrop = [this] { pourFuel(); }, .onDecoy = [this](Name) { showIdleBBT("BB_16_HO_01"); }});
        whenOpened(generatorCloseup, [this] { showGeneratorClosely(); });
        showGenerator();
        soundGenerator();
    }

    void showGenerator() {
        const bool isDry = generator == Generator::Dry, runs = generator == Generator::Running, isWanted = isHOCanBeTaken("110");
        setShown("watering_can1", !funnelMounted);
        setShown("canister1", isDry);
        setTouchable("cr_funnel_dragger", isWanted && !funnelMounted);
        setTouchable("cr_can_dragger", isWanted && isDry && !isTankBusy_);
        setReachable(generatorCloseup, !isTankBusy_);
        setShown("keys", runs && templateNumber() <= 2);
        setShown("keys02", isDry ? templateNumber() > 1 : !runs);
        setShown("0", !runs);
        setShown("110", runs && isToBeSeen("110"));
        if (isTankBusy_) return;
        if (!isDry) hide("canister2", "canister_oil", "watering_can2");
        if (isDry) loop("anim_oil_can", funnelMounted ? "idle_2" : "idle_1");
        else stand("anim_oil_can", "idle_3");
    }

    void showGeneratorClosely() {
        const bool isDry = generator == Generator::Dry, runs = generator == Generator::Running && !isKeyTurning_;
        setGatherable({"110"}, runs);
        if (!checkCUName(generatorCloseup)) return;
        setTouchable(cu("cr_ignition"), isHOCanBeTaken("110") && !runs && !isKeyTurning_);
        setShown(cu("watering_can"), isDry && funnelMounted);
        setShown(cu("cup"), !isDry);
        setShown(cu("clip_anim/generator/0"), !runs);
        setShown(cu("clip_anim/generator/110"), runs && isToBeSeen("110"));
        if (Node* voltage = runs ? nodeOf(cu("clip_anim/generator/110")) : nullptr) voltage->setOpacity(255);
        if (!isDry || isKeyTurning_) return;
        loop(cu(ignitionKey), "idle_1");
        setShown(cu(ignitionKey), templateNumber() > 1);
    }

    void soundGenerator() {
        if (generator != Generator::Running || templateNumber() != 2 || !isAnyLeft({"110", "feather_3"})) return;
        stopSound("GENERATOR_LOOP");
        playSound("GENERATOR_LOOP");
    }

    void mountFunnel() {
        funnelMounted.set();
        workAtTank("action_1", "BB_16_HO_02");
    }

    void pourFuel() {
        generator.set(Generator::Fuelled);
        hide("cup");
        workAtTank("action_2", "BB_16_HO_03");
    }

    void workAtTank(Name track, Name remark) {
        isTankBusy_ = true;
        showGenerator();
        play("anim_oil_can", track).then([this, remark] {
            isTankBusy_ = false;
            showGenerator();
            showIdleBBT(remark);
        });
    }

    void igniteInVain() {
        isKeyTurning_ = true;
        showGeneratorClosely();
        show("keys");
        hide("keys02");
        act("keys", "false_ign").then([this] { showGenerator(); });
        play(cu(ignitionKey), "action").then([this] {
            isKeyTurning_ = false;
            showGeneratorClosely();
            showIdleBBT("BB_16_HO_04");
            interruptAllHints();
        });
    }

    void startGenerator() {
        generator.set(Generator::Running);
        isKeyTurning_ = true;
        showGeneratorClosely();
        lockHintBtn();
        play(cu(ignitionKey), "action");
        act(cu("feather_3"), "action");
        act(cu("clip_anim"), "action").then([this] {
            isKeyTurning_ = false;
            showGenerator();
            showGeneratorClosely();
            soundGenerator();
            unlockHintBtn();
            if (checkCUName(generatorCloseup)) showStoryBBT("BB_16_HO_05");
        });
    }

    // The display may be up before the start is over.
    void onNodeActionTrackCompleted(Node* node, Name track) override {
        if (!node || node->getName() != "110" || track != "action") return;
        isKeyTurning_ = false;
        showGeneratorClosely();
    }

    // For a player who has turned away from the start.
    void onCloseupOpened(Name name, GameCloseup* closeup) override {
        HORoom::onCloseupOpened(name, closeup);
        if (name == generatorCloseup && templateNumber() == 2 && generator == Generator::Running && before("BB_16_HO_05@END"))
            showStoryBBT("BB_16_HO_05");
    }

    // --- Hints

    void generateHintsDataForInteractiveObjBeforeAutoGenerateHint(Hints& hints) override {
        const bool needsPower = isHOCanBeTaken("110");
        follow({{needsPower, {"cr_funnel_dragger", "cr_gen_hole"}, "FUNNEL_TO_GENERATOR"},
                {needsPower, {"cr_can_dragger", "cr_gen_hole"}, "CAN_TO_GENERATOR"},
                {needsPower && generator == Generator::Fuelled, {"cr_cu_generator"}, "OPEN_GENERATOR"},
                {true, {"cr_flashlight"}, "FLASHLIGHT_ON"}}, {}, hints);
    }

    HintRules sceneHints() override {
        return {{isHOCanBeTaken("blueprints"), {"cr_tube"}, "OPEN_THE_TUBE"},
                {isHOCanBeTaken("blue_roller"), {"cr_roller_dragger", "cr_bucket_bbt"}, "MOVE_ROLLER_TO_PAINT"},
                {isHOCanBeTaken("red_strap"), {"cr_winch_lever"}, "MOVE_RED_STRAP"},
                {isHOCanBeTaken("green_house"), {"cr_balon_dragger", "cr_green_house_bbt"}, "USE_BALON"}};
    }

    HintRules closeupHints(Name closeup) override {
        return {{closeup == notebook.in && isAnyLeft(notebook.holds), {"cr_notebook"}, "OPEN_BOX_NOTEBOOK"},
                {closeup == pocket.in && isAnyLeft(pocket.holds), {"cr_bag"}, "OPEN_BELT_POCKET"},
                {closeup == generatorCloseup && generator == Generator::Fuelled, {"cr_ignition"}, "USE_GENERATOR"},
                {closeup == generatorCloseup && !isKeyTurning_, {"hint_close_cu"}, "CLOSE_GENERATOR", HintRule::MarksPlace}};
    }
};

const SceneLogic<HOLighthouse> lighthouseSearch{"HO_LIGHTHOUSE", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
