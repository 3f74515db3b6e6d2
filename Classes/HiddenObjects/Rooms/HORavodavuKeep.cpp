// The toys of the keep: a dart gun, a remote-controlled car, a cassette player, a pinata, a stacking pyramid, and a box that the crocodile
// holds shut, with picture blocks in it that make a carrot.

#include "Classes/Data/DataHelper.h"
#include "Classes/HiddenObjects/HORoom.h"
#include "Classes/Inventory/InventorySystem.h"

class HORavodavuKeep : public HORoom {
    enum class Carrot { Apart = 0, FirstIn = 2, SecondIn = 4, Whole = 5, Taken = 6 };

    // From the bottom up. The pyramid's state counts two for each ring.
    static constexpr int ringCount = 4;
    static constexpr const char* colours[ringCount]{"green", "pink", "blue", "yellow"};
    static constexpr Saved<Carrot> carrot{"CARROT_PUZZLE_STATE"};

    const Lid gun{.saved = {"GUN_FIRED"}, .skeletons = {"anim_dart_gun"}, .opener = "cr_gun_trigger", .price = Price::Interaction,
                  .holds = {"gun_dart"}, .works = [this] { return isHOCanBeTaken("gun_dart"); }};
    const Lid car{.saved = {"RACECAR_MOVED"}, .skeletons = {"anim_car"}, .tracks = {.opening = "action_1"}, .holds = {"racecar"},
                  .show = [this] { showCar(); }};
    const Lid cassettePlayer{.saved = {"PLAYER_OPENED"}, .skeletons = {"anim_player"}, .tracks = {.opening = "action_1"}, .opener = "cr_player",
                             .price = Price::Interaction, .holds = {"cassette"}, .works = [this] { return isHOCanBeTaken("cassette"); },
                             .show = [this] { setShown("cassette", !cassettePlayer.saved || isHOCanBeTaken("cassette")); }};
    const Lid pinata{.saved = {"PINATA_OPENED"}, .skeletons = {"anim_pinata"}, .holds = {"candy_cane"},
                     .works = [this] { return isHOCanBeTaken("candy_cane"); }};
    const Prop<int> pyramid{.saved = {"PYRAMID_STATE"}, .skeleton = "anim_pyramid",
                            .rests = {{0, "idle_1"}, {2, "idle_2"}, {4, "idle_3"}, {6, "idle_4"}, {8, "idle_5"}}, .locks = true,
                            .show = [this] { showPyramid(); }};

    bool blockMoves_ = false, paperIsLoose_ = false;

    void onRoomOpened() override {
        if (templateNumber() > 1) pyramid.saved.set(2 * ringCount);
        if (templateNumber() > 2) leaveOpen(car);
        if (templateNumber() > 3) leaveOpen(gun, pinata);
        // An earlier template may have asked for it too.
        if (carrot == Carrot::Taken && isHOCanBeTaken("carrot")) carrot.set(Carrot::Whole);

        add(gun, car, cassettePlayer, pinata, pyramid);
        add(Drag{.catcher = "cr_pinata_bat_drag", .part = "pinata_stick", .opens = &pinata, .remark = "cr_pinata_bbt",
                 .liftSound = "PINATA_STICK_UP", .backSound = "PINATA_STICK_BACK"});
        for (int ring = 0; ring < ringCount; ++ring) addRing(ring);
        addBlock(1, "BLOCK_LEFT");
        addBlock(2, "BLOCK_RIGHT");

        if (gun.saved || !isAbsent("gun_dart")) addDouble("gun_dart", "anim_dart_gun", {"dart_m21", "dart_s_m21"});
        addDouble("candy_cane", "anim_pinata", {"candy_cane", "candy_cane_shadow"});
        addPatch("envelope", "envelope_p");
        show("anim_dart_gun", "anim_lever", "anim_player", "anim_leavers", "anim_pinata", "cassette_box");
        loop("anim_lever", "idle_1");
        setShown("binder_paper_1", isToBeSeen("binder_clip"));
        setShown("binder_paper_2", !isToBeSeen("binder_clip"));
        showLeverBox();
        showCarrot();
        whenOpened("cu_binder", [this] { setTouchable(cu("cr_binder"), isHOCanBeTaken("binder_clip")); });
        whenOpened("cu_cube", [this] { showCarrot(); });
    }

    void onTap(Name catcher) override {
        if (catcher == "cr_remote_control" && pay(Price::Interaction)) driveCar();
        if (catcher == "cr_binder" && InventorySystem::getInstance().checkEnergy({eEnergyOperationType::PAY_FOR_HIDEN_OBJ_TAKEN}))
            act(cu("binder_clip"), "bind").locked().then([this] { takeHOAutomatically("binder_clip"); });
    }

    void onSpineAnimTrackEvent(Name node, Name track, Name event) override {
        if (node == "anim_pinata" && track == "action" && event == "take") setGatherable({"candy_cane"}, true);
    }

    void onFound(Name object) override {
        if (object == "racecar") hide("anim_car");
        if (object == "pyramid_toy") hide("anim_pyramid");
        if (object == "binder_clip") paperIsLoose_ = true;
        if (object == "crocodile") play("anim_leavers", "action").then([this] { showLeverBox(); });
        if (object == "carrot") {
            carrot.set(Carrot::Taken);
            showCarrot();
        }
    }

    void onCloseupClosed(Name name, GameCloseup* closeup) override {
        HORoom::onCloseupClosed(name, closeup);
        if (name == "cu_binder" && std::exchange(paperIsLoose_, false)) act("binder_paper_1", "falling");
    }

    // --- The car and the box

    void showCar() {
        const bool isWanted = isHOCanBeTaken("racecar");
        if (isWanted || !car.saved) hide("racecar");
        setShown("anim_car", isWanted || !car.saved);
        for (const char* catcher : {"cr_remote_control", "cr_racecar_bbt"}) setTouchable(catcher, isWanted && !car.saved);
    }

    // The car runs while the lever is held.
    void driveCar() {
        car.saved.set();
        showCar();
        play("anim_lever", "action_1").thenLoop("idle_2").then([this] {
            move(car, true);
            act("anim_lever", "wait").then([this] { play("anim_lever", "action_2").thenLoop("idle_1"); });
        });
    }

    void showLeverBox() {
        const bool isHeldShut = isToBeSeen("crocodile");
        loop("anim_leavers", isHeldShut ? "idle_1" : "idle_2");
        setReachable("cu_cube", !isHeldShut);
    }

    // --- The pyramid

    int ringsOn() const { return std::clamp(pyramid.saved / 2, 0, ringCount); }

    // Out of turn a ring can be carried too, but the pyramid won't have it.
    void addRing(int ring) {
        const std::string colour = colours[ring], sounds = "PYRAMID_" + dataHelper::upperCase(colour);
        const Drag inTurn{.catcher = "cr_piece_" + colour, .part = "pyramid_" + colour + "_part", .carried = "pyramid_part_drag_" + colour,
                          .price = Price::Multiple, .liftSound = sounds + "_UP", .backSound = sounds + "_BACK",
                          .canLift = [this, ring] { return ringsOn() == ring; },
                          .onDrop = [this, ring] { move(pyramid, 2 * (ring + 1), "action_" + std::to_string(ring + 1)); }};
        Drag outOfTurn = inTurn;
        outOfTurn.canLift = {};
        outOfTurn.decoys = std::exchange(outOfTurn.to, {});
        outOfTurn.onDecoy = [this](Name) { showIdleBBT(ringsOn() == 0 ? "BB_26_HO_06" : "BB_26_HO_04"); };
        add(inTurn, outOfTurn);
    }

    void showPyramid() {
        const bool isWanted = isHOCanBeTaken("pyramid_toy"), isWhole = isAt(pyramid, 2 * ringCount);
        for (int ring = 0; ring < ringCount; ++ring) {
            const std::string colour = colours[ring];
            setShown("pyramid_" + colour + "_part", ring >= ringsOn());
            setTouchable("cr_piece_" + colour, isWanted && ring >= ringsOn());
        }
        if (isWanted || !isWhole) hide("pyramid_toy");
        setShown("anim_pyramid", isWanted || !isWhole);
        setTouchable("cr_pyramid_bbt", isWanted && !isWhole);
        setGatherable({"pyramid_toy"}, isWhole);
    }

    // --- The carrot

    static bool isBlockIn(int block) { return carrot.get() >= Carrot::Whole || carrot == (block == 1 ? Carrot::FirstIn : Carrot::SecondIn); }

    void addBlock(int block, Name sounds) {
        const std::string number = std::to_string(block);
        add(Drag{.in = "cu_cube", .catcher = "cr_carrot_piece_" + number, .part = "carry_" + number, .price = Price::Multiple,
                 .liftSound = sounds + "_UP", .backSound = sounds + "_BACK", .onLift = [this, number] { hide("carry_part_" + number); },
                 .onBack = [this] { showCarrot(); }, .onDrop = [this, block] { placeBlock(block); }});
    }

    void placeBlock(int block) {
        carrot.set(carrot != Carrot::Apart ? Carrot::Whole : block == 1 ? Carrot::FirstIn : Carrot::SecondIn);
        blockMoves_ = true;
        disable(cu("cr_carrot_piece_1"), cu("cr_carrot_piece_2"));
        play(cu("anim_cube_" + std::to_string(block)), "action").then([this] {
            blockMoves_ = false;
            showCarrot();
        });
    }

    void showCarrot() {
        const bool isThere = carrot != Carrot::Taken, isWanted = isHOCanBeTaken("carrot"), isInView = checkCUName("cu_cube");
        for (const char* node : {"carrot", "carry_part_3_drop", "carry_part_4_drop"}) setShown(node, isThere);
        for (int block : {1, 2}) {
            const std::string number = std::to_string(block);
            setShown("carry_part_" + number, !isBlockIn(block));
            setShown("carry_part_" + number + "_dropped", isThere && isBlockIn(block));
            if (!isInView) continue;
            setShown(cu("carry_" + number), !isBlockIn(block));
            setShown(cu("anim_cube_" + number), isThere);
            loop(cu("anim_cube_" + number), isBlockIn(block) ? "idle_2" : "idle_1");
            setTouchable(cu("cr_carrot_piece_" + number), isWanted && !isBlockIn(block) && !blockMoves_);
        }
        setGatherable({"carrot"}, carrot == Carrot::Whole && !blockMoves_);
        if (!isInView) return;
        if (isThere) hide(cu("carrot"));
        setTouchable(cu("cr_carrot_bbt"), isWanted && carrot.get() < Carrot::Whole);
    }

    // --- Hints

    HintRules sceneHints() override {
        const std::string colour = colours[std::min(ringsOn(), ringCount - 1)];
        return {{true, {"cr_gun_trigger"}, "TAP_TOY_PISTOL"},
                {true, {"cr_remote_control"}, "TAP_CONTROLLER"},
                {true, {"cr_player"}, "OPEN_PLAYER"},
                {true, {"cr_piece_" + colour, "cr_pyramid_bbt"}, "DRAG_" + dataHelper::upperCase(colour) + "_PIECE_TO_PYRAMID"},
                {true, {"cr_pinata_bat_drag", "cr_pinata_bbt"}, "DESTROY_PINATA"}};
    }

    HintRules closeupHints(Name closeup) override {
        if (closeup != "cu_cube") return {};
        return {{carrot == Carrot::Apart, {"cr_carrot_piece_1", "cr_carrot_piece_2", "cr_carrot_bbt"}, "DRAG_FIRST_CARROT_PIECE DRAG_SECOND_CARROT_PIECE"},
                {true, {"cr_carrot_piece_1", "cr_carrot_bbt"}, "DRAG_FIRST_CARROT_PIECE"},
                {true, {"cr_carrot_piece_2", "cr_carrot_bbt"}, "DRAG_SECOND_CARROT_PIECE"}};
    }
};

const SceneLogic<HORavodavuKeep> ravodavuKeepSearch{"HO_RAVODAVU_KEEP", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
