// What the sea has washed up. A turtle leaves its fossil for a few seconds only; a pearl belongs in its shell.

#include "Classes/HiddenObjects/HORoom.h"

class HOBeach : public HORoom {
    using Doubles = std::vector<std::pair<std::string, std::string>>;

    // The objects that bob or flutter, and the skeletons that do it for them.
    const Doubles inTheScene{{"plastic_bottle_3", "anim_bottle_c"}, {"dragon_fruit", "anim_dragon_fruit"}, {"oiler", "anim_oiler"},
                             {"steering_wheel", "anim_rudder"},     {"seagull_3", "anim_seagull"},         {"toaster", "anim_toaster"},
                             {"feather", "anim_feather"},           {"plastic_bottle_1", "anim_bottle"}};
    const Doubles inCloseups{{"feather", "anim_feather"}, {"plastic_bottle_1", "anim_bottle"}, {"shell", "anim_shell"}};

    const Lid pebbles{.saved = {"SPRING_OPENED"}, .skeletons = {"anim_pebbles"}, .tracks = {.opening = "action_1"}, .opener = "cr_spring_closed",
                      .price = Price::Interaction, .holds = {"spring"}, .atOnce = true, .works = [this] { return isHOCanBeTaken("spring"); },
                      .show = [this] { setShown("spring_patch", !pebbles.saved); }};
    const Lid armyBag{.saved = {"ARMY_BAG_OPENED"}, .skeletons = {"anim_case"}, .opener = "cr_army_bag", .price = Price::Interaction, .atOnce = true,
                      .leadsTo = "cu_army_bag"};
    const Lid boot = over("footprint", "BOOT_FALLED", {}, "anim_boot", "cr_boot_stayed", {});
    const Lid cap = over("cinnamon", "CAP_OPENED", "cu_food_crate", "anim_cap", "cr_cap_closed", [this] { updateFoodCrate(); });
    const Lid gunBox = over("stun_gun", "GUN_BOX_OPENED", "cu_food_crate", "anim_box", "cr_gun_box_closed", [this] { updateGunBoxOnScene(); });
    Lid pocket = over("button", "ARMY_BAG_POCKET_OPENED", "cu_army_bag", "anim_pocket", "cr_pocket_closed", [this] { updateArmyBag(); });
    const Lid can = over("snail", "SNAIL_BANK_OPENED", "cu_rusty_can", "clipping_cap/anim_cap_bank", "cr_bank_closed", [this] { updateSnailBank(); });
    Lid pearl{.saved = {"PEARL_GATHERED"}, .in = "cu_cave", .skeletons = {"anim_pearl"}, .tracks = {.opening = "action_1"}, .holds = {"shell"},
              .atOnce = true, .works = [this] { return isHOCanBeTaken("shell"); }, .show = [this] { showPearl(); }};

    // A lid that is opened once, at a price, for the sake of one object.
    Lid over(Name object, const char* saved, Name closeup, Name skeleton, Name opener, Then show) {
        return {.saved = {saved}, .in = closeup, .skeletons = {skeleton}, .tracks = {.opening = "action_1"}, .opener = opener, .price = Price::Interaction,
                .holds = {object}, .works = [this, object] { return isHOCanBeTaken(object); }, .show = std::move(show)};
    }

    void onRoomOpened() override {
        if (templateNumber() != 1) leaveOpen(pebbles, armyBag, cap);
        setAsideForDecoy("button", pocket.saved);
        setAsideForDecoy("shell", pearl.saved);
        add(pebbles, boot, armyBag, cap, gunBox, pocket, can, pearl);
        add(Drag{.in = "cu_cave", .catcher = "cr_pearl_dragger", .part = "pearl", .opens = &pearl, .remark = "cr_shell_bbt", .liftSound = "PEARL_UP",
                 .backSound = "PEARL_BACK"});
        show("anim_pebbles", "anim_boot", "anim_case");
        showUnder(pebbles, "spring");
        showUnder(boot, "footprint");
        whenOpened("cu_cave", [this] { restTurtle(); });
        setGatherable({"fossil"}, false);

        for (const auto& [object, skeleton] : inTheScene) {
            addDouble(object, skeleton);
            if (isToBeSeen(object)) loop(skeleton, "idle");
        }
        for (const auto& [object, skeleton] : inCloseups) addDouble(object, cu(skeleton));
        addDouble("shell", cu("anim_pearl"));
        // A pocket that nobody has opened looks the same, whatever is asked for.
        if (pocket.saved || !isAbsent("button")) addDouble("button", cu("anim_pocket"), {"golden_button", "shadow_golden_button"});
        for (const std::string object : {"small_knife", "oiler", "dragon_fruit"}) addPatch(object, object + "_patch");
        for (const std::string object : {"sardines", "nail", "pineapple", "plastic_bottle_1", "plastic_bottle_2"}) addPatch(object, cu(object + "_patch"));
        addPatch("map", cu("clipping_map/map_patch"));
    }

    void onCloseupBeforeOpened(Name name, GameCloseup* closeup) override {
        HORoom::onCloseupBeforeOpened(name, closeup);
        show(cu("anim_cap"), cu("anim_box"), cu("anim_pocket"), cu("anim_turtle"), cu("clipping_cap/anim_cap_bank"));
        showUnder(gunBox, cu("stun_gun"));
        showUnder(can, cu("snail"));
        for (const auto& [object, skeleton] : inCloseups)
            if (isToBeSeen(object)) loop(cu(skeleton), "idle");
    }

    // Covered it always lies there, uncovered only to be found.
    void showUnder(const Lid& cover, const Thing& object) { setShown(object, !cover.saved || cover.works()); }

    // --- How the close-ups' props are seen from the beach

    void showEither(bool isOpened, Name opened, Name shut) {
        setShown(opened, isOpened);
        setShown(shut, !isOpened);
    }

    void updateFoodCrate() { showEither(cap.saved || !cap.works(), "cap_op", "cap_cl"); }
    void updateGunBoxOnScene() { showEither(gunBox.saved, "stun_gun_box_op", "stun_gun_box_cl"); }
    void updateSnailBank() { showEither(can.saved || !can.works(), "cu_snail_bank_of", "cu_snail_bank_on"); }
    void updateArmyBag() { setShown("cu_army_bag2/button_patch_back", pocket.saved); }

    void showPearl() {
        showEither(pearl.saved, "shell/shell_p2", "shell/shell_p1");
        if (!isToBeSeen("shell")) hide(cu("pearl"));
    }

    // --- The turtle

    void restTurtle() {
        setGatherable({"fossil"}, false);
        setTouchable(cu("cr_turtle_outside"), true);
        loop(cu("anim_turtle"), "idle_1");
    }

    void lureTurtle() {
        setTouchable(cu("cr_turtle_outside"), false);
        play(cu("anim_turtle"), "action_1").thenLoop("idle_2").then([this] { setGatherable({"fossil"}, true); });
        act(cu("anim_turtle"), "wait").then([this] {
            setGatherable({"fossil"}, false);
            play(cu("anim_turtle"), "action_2").then([this] { restTurtle(); });
        });
    }

    void onTap(Name catcher) override {
        if (catcher == "cr_turtle_outside") lureTurtle();
    }

    void onFound(Name object) override {
        if (object == "first_vial") act(cu("first_vial_clipping"), "hide");
    }

    HintRules sceneHints() override {
        return {{true, {"cr_boot_stayed"}, "MOVE_BOOT"},
                {isHOCanBeTaken("razor"), {"cr_army_bag"}, "OPEN_ARMY_BAG"},
                {true, {"cr_spring_closed"}, "TAP_TO_SEE_SPRING"}};
    }

    HintRules closeupHints(Name) override {
        return {{isHOCanBeTaken("fossil"), {"cr_turtle_outside"}, "TAP_ON_TURTLE"},
                {true, {"cr_pearl_dragger", "cr_shell_bbt"}, "MOVE_PEARL"},
                {true, {"cr_pocket_closed"}, "OPEN_POCKET"},
                {true, {"cr_bank_closed"}, "OPEN_CAN"},
                {true, {"cr_cap_closed"}, "OPEN_CAP_IN_F_CRATE"},
                {true, {"cr_gun_box_closed"}, "OPEN_GUN_BOX"}};
    }
};

const SceneLogic<HOBeach> beachSearch{"HO_BEACH", {"TPL_1", "TPL_2", "TPL_3"}};
