// The smugglers' hoard in the cavern. The stash is too dark without a lantern, the antique box has a key, the barrel yields to a hatchet,
// and a poster on the door has to be glued back up.

#include "Classes/HiddenObjects/HORoom.h"
#include "Classes/Inventory/InventorySystem.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/skeleton/SkeletonData.h"

class HOCavern : public HORoom {
    static constexpr Flag glueOpened{"GLUE_OPENED"}, glueSpread{"BRUSH_GATHERED"}, posterStuck{"POSTER_STICKED"};
    const Lid::Tracks plain{.opening = "action_1", .closing = "action_2"};

    const Lid stash{.saved = {"SECRET_STASH_OPENED"}, .skeletons = {"anim_cap"}, .tracks = plain, .opener = "cr_secret_stash_closed",
                    .price = Price::Interaction, .show = [this] { if (isOpen(stash)) update(lantern); }};
    const Lid lantern{.saved = {"LANTERN_GATHERED"}, .skeletons = {"anim_lantern"}, .tracks = plain, .atOnce = true, .leadsTo = "cu_secret_stash",
                      .works = [this] { return isOpen(stash); }};
    const Lid antiqueBox{.saved = {"KEY_BOX_GATHERED"}, .skeletons = {"anim_box"}, .tracks = plain, .leadsTo = "cu_box_of_antique",
                         .works = [this] { return isCUEnabled("cu_box_of_antique") && isTrashHO("castle") && !isTrashHO("crown"); },
                         .show = [this] { showAntiqueBox(); }};
    const Lid blanket{.saved = {"BLANKET_OPENED"}, .skeletons = {"anim_blanket"}, .tracks = plain, .opener = "cr_blanket_pushed_out",
                      .price = Price::Interaction, .holds = {"silver_ingot"}, .atOnce = true,
                      .works = [this] { return isTrashHO("bear_trap") && !isTrashHO("silver_ingot"); }};
    const Lid barrel{.saved = {"HATCHET_GATHERED"}, .skeletons = {"anim_hatchet"}, .tracks = plain, .holds = {"faberge_egg"}, .atOnce = true,
                     .works = [this] { return isHOCanBeTaken("faberge_egg"); }, .show = [this] { showBarrel(); }};
    const Lid harpoon{.saved = {"HARPOON_PULLED_OUT"}, .skeletons = {"anim_harpoon"}, .tracks = {.opening = "action_2"}, .opener = "cr_handle",
                      .price = Price::Interaction, .holds = {"harpoon"}, .works = [this] { return isHOCanBeTaken("harpoon"); },
                      .onMove = [this](bool) { freeHarpoonEarly(); },
                      .show = [this] { showHarpoon(); }};
    const Lid book{.saved = {"BOOK_OPENED"}, .in = "cu_secret_stash", .skeletons = {"anim_book"}, .tracks = plain, .opener = "cr_book_closed",
                   .price = Price::Interaction, .holds = {"jewels"}, .atOnce = true, .works = [this] { return isHOCanBeTaken("jewels"); },
                   .show = [this] { setShown("cu_book_st2", isOpen(book)); }};
    const Lid carpet{.saved = {"CARPET_UNROLLED"}, .in = "cu_secret_stash", .skeletons = {"anim_clipper/anim_carpet"}, .tracks = plain,
                     .opener = "cr_carpet_rolled", .price = Price::Interaction, .holds = {"money_3"}, .atOnce = true,
                     .works = [this] { return isHOCanBeTaken("money_3"); }, .onMove = [this](bool) { uncoverCarpetHalfWay(); },
                     .show = [this] { setShown(cu("carpet_clipper"), isOpen(carpet)); }};
    // Its flag's name holds the template's.
    Lid compartment{.saved = {""}, .in = "cu_box_of_antique", .skeletons = {"anim_clipper/anim_box"}, .tracks = plain, .opener = "cr_compartment_closed",
                    .closer = "cr_compartment_opened", .holds = {"money_1"}, .atOnce = true, .show = [this] { updateCompartmentState(); }};

    void onRoomOpened() override {
        arrange();
        add(lantern, stash, antiqueBox, blanket, barrel, harpoon, compartment, book, carpet);
        add(Drag{.catcher = "cr_lantern_dragger", .part = "lantern_st1", .carried = "lantern_drag", .opens = &lantern, .remark = "cr_secret_stash_bbt",
                 .liftSound = "FLASHLIGHT_UP", .backSound = "FLASHLIGHT_BACK"},
            Drag{.catcher = "cr_key_dragger", .part = "key_st1", .carried = "key_drag", .opens = &antiqueBox, .liftSound = "KEY_UP", .backSound = "KEY_BACK"},
            Drag{.catcher = "cr_hatchet_dragger", .part = "hatchet_1", .opens = &barrel, .remark = "cr_wood", .liftSound = "AXE_UP", .backSound = "AXE_BACK"},
            Drag{.in = "cu_door", .catcher = "cr_brush_dragger", .part = "brush_st1", .liftSound = "BRUSH_UP", .backSound = "BRUSH_BACK",
                 .canLift = [] { return glueOpened || canPayForGlueAndBrush(); }, .onDrop = [this] { dipBrush(); }});
        addDouble("snail", cu("anim_snail"));
        whenOpened("cu_door", [this] { restPoster(); });
        whenOpened("cu_secret_stash", [this] { if (isHOCanBeTaken("money_3")) swapCUSecretStashAnimZOrders(); });
        updatePosterSceneState();
    }

    void arrange() {
        compartment.saved.name = perTemplate("COMPARTMENT_OPENED_");
        if (templateNumber() == 1) return;
        leaveOpen(stash, lantern);
        for (const Flag& done : {glueOpened, glueSpread, posterStuck}) done.set();
        if (templateNumber() == 3) leaveOpen(antiqueBox, blanket, carpet);
    }

    void showAntiqueBox() {
        const bool holdsSomething = isCUEnabled("cu_box_of_antique");
        setTouchable("cr_lock_on_box", holdsSomething && !isOpen(antiqueBox));
        if (!holdsSomething) hide("key_st1");
    }

    void updateCompartmentState() {
        setShown("compartment_op", compartment.saved);
        setShown("compartment_cl", !compartment.saved);
    }

    void showBarrel() {
        setShown("anim_hatchet", barrel.works());
        if (!barrel.works()) hide("hatchet_1");
    }

    // It stays in its gun where nobody looks for it.
    void showHarpoon() {
        setTouchable("cr_harpoon_st1", isShut(harpoon) && harpoon.works());
        if (isToBeSeen("harpoon")) hide("harpoon");
        for (const char* slot : {"harpoon_2", "w6"}) setSlotShown("anim_harpoon", slot, !harpoon.saved || isToBeSeen("harpoon"));
    }

    // The harpoon has landed before the rope has stopped swinging.
    void freeHarpoonEarly() {
        const BValue& delay = getSessionParam("harpoon_take_delay");
        if (!delay.checkType(BValue::FLOAT) && !delay.checkType(BValue::DOUBLE)) return;
        if (delay.getFloat() > 0) runAfter(delay.getFloat(), [this] { setGatherable({"harpoon"}, true); });
    }

    void tugHarpoon() {
        for (const char* catcher : {"cr_harpoon_st1", "cr_handle"}) setTouchable(catcher, false);
        play("anim_harpoon", "action_1").then([this] {
            update(harpoon);
            showIdleBBT("BB_18_HO_04");
        });
    }

    void tugBarrel() {
        const Node* boards = nodeOf("anim_hatchet");
        if (boards && boards->getNumberOfRunningActions() == 0) act("anim_hatchet", "tear_off").then([this] { showIdleBBT("BB_18_HO_03"); });
    }

    void uncoverCarpetHalfWay() {
        const auto* skeleton = nodeOf<BSpineAnimation>(cu("anim_clipper/anim_carpet"));
        if (const auto* unrolling = skeleton ? skeleton->findAnimation("action_1") : nullptr)
            runAfter(unrolling->duration / 2, [this] { show(cu("carpet_clipper")); });
    }

    void swapCUSecretStashAnimZOrders() {
        Node *first = nodeOf(cu("anim_book")), *second = nodeOf(cu("anim_clipper"));
        if (!first || !second) return;
        const int layer = first->getLocalZ();
        first->setLocalZ(second->getLocalZ());
        second->setLocalZ(layer);
    }

    // --- The poster: open the glue, spread it, press the poster on

    void updatePosterSceneState() {
        setShown("cu_poster_patch", posterStuck);
        setShown("cu_d_brush_st1", !glueSpread);
        setShown("cu_cover", !glueOpened);
    }

    void restPoster() {
        loop(cu("anim_poster"), {{posterStuck, "idle_4"}, {glueSpread, "idle_3"}, {glueOpened, "idle_2"}, {true, "idle_1"}});
        setTouchable(cu("cr_poster"), !posterStuck);
        setTouchable(cu("cr_cover"), !glueOpened);
        setTouchable(cu("cr_brush_dragger"), !glueSpread);
        setShown(cu("brush_st1"), !glueSpread);
        setGatherable({"eye_patch", "bandanna"}, posterStuck);
    }

    Playing movePoster(Name track) {
        for (const char* catcher : {"cr_poster", "cr_cover", "cr_brush_dragger"}) setTouchable(cu(catcher), false);
        setGatherable({"eye_patch", "bandanna"}, posterStuck);
        updatePosterSceneState();
        return play(cu("anim_poster"), track);
    }

    void advancePoster(const Flag& step, Name track) {
        step.set();
        movePoster(track).then([this] { restPoster(); });
    }

    static bool canPayForGlueAndBrush() {
        return InventorySystem::getInstance().checkEnergy({eEnergyOperationType::PAY_FOR_HO_SCENE_COMBINATION, eEnergyOperationType::PAY_FOR_HO_SCENE_INTERACTION});
    }

    // Dropped on the shut pot, the brush opens that first.
    void dipBrush() {
        const auto spread = [this] {
            playSound("BRUSH_USED");
            advancePoster(glueSpread, "action_3");
        };
        if (glueOpened) return spread();
        pay(Price::Interaction);
        glueOpened.set();
        glueSpread.set();
        movePoster("action_2").then(spread);
    }

    void pressPoster() {
        if (glueSpread) {
            if (pay(Price::Interaction)) advancePoster(posterStuck, "action_4");
        } else if (glueOpened) {
            showIdleBBT("BB_18_HO_05");
        } else {
            movePoster("action_1").then([this] {
                restPoster();
                showIdleBBT("BB_18_HO_05");
            });
        }
    }

    // --- The player

    void onFound(Name object) override {
        if (object == "harpoon") showHarpoon();
    }

    // With the stash open there is a use for the lantern, which is heard.
    void onSpineAnimTrackComplete(Name node, Name track) override {
        if (node == "anim_cap" && track == "action_1") playSound("FLASHLIGHT_BACK");
    }

    void onTap(Name catcher) override {
        if (catcher == "cr_wood") tugBarrel();
        else if (catcher == "cr_harpoon_st1") tugHarpoon();
        else if (catcher == "cr_poster") pressPoster();
        else if (catcher == "cr_cover" && pay(Price::Interaction)) advancePoster(glueOpened, "action_2");
    }

    HintRules sceneHints() override {
        return {{isHOCanBeTaken("can_opener"), {"cr_secret_stash_closed"}, "OPEN_DOOR_ANTIQUE_BOX"},
                {isHOCanBeTaken("can_opener"), {"cr_lantern_dragger", "cr_secret_stash_bbt"}, "USE_LATTERN_ANTIQUE_BOX"},
                {isHOCanBeTaken("silver_ingot"), {"cr_blanket_pushed_out"}, "REMOVE_BLANKET_ON_SCENE"},
                {isHOCanBeTaken("crown"), {"cr_key_dragger", "cr_lock_on_box"}, "USE_KEY_ON_BOX"},
                {true, {"cr_handle"}, "SHOOT_HARPOON"},
                {true, {"cr_hatchet_dragger", "cr_wood"}, "USE_HATCHET_ON_BARREL"}};
    }

    HintRules closeupHints(Name) override {
        return {{isHOCanBeTaken("money_1"), {"cr_compartment_closed"}, "OPEN_DRAWER_IN_BOX"},
                {true, {"cr_book_closed"}, "OPEN_BOOK_IN_S_STASH"},
                {true, {"cr_carpet_rolled"}, "UNROLL_THE_CARPET"},
                {true, {"cr_brush_dragger", "cr_cover"}, glueOpened ? "MOVE_BRUSH" : "OPEN_GLUE MOVE_BRUSH"},
                {glueSpread, {"cr_poster"}, "STICK_POSTER"}};
    }
};

const SceneLogic<HOCavern> cavernSearch{"HO_CAVERN", {"TPL_1", "TPL_2", "TPL_3"}};
