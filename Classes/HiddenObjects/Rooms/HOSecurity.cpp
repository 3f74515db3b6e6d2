// The guard's quarters. Each visit has props of its own: the blanket and the painting; the weight before the bedside table and the
// figurine; the tablet; the flare gun.

#include "Classes/HiddenObjects/HORoom.h"

class HOSecurity : public HORoom {
    static constexpr Flag weightMoved{"WEIGHT_MOVED"};
    static constexpr const char* swipe = "GE_SWIPE";

    const Lid bag{.saved = {"BAG_OPENED"}, .skeletons = {"anim_bag"}, .tracks = {.closing = "action_2"}, .opener = "cr_bag_open", .closer = "cr_bag_close",
                  .openSound = "BACKPACK_OPEN", .closeSound = "BACKPACK_CLOSE", .holds = {"boxing_gloves", "lantern"}, .atOnce = true,
                  .interaction = "BACKPACK", .works = [this] { return isBagFree_ || !isToBeSeen("hoodie"); }};
    const Lid drawer{.saved = {"UNDER_OPENED"}, .skeletons = {"anim_box"}, .tracks = {.opening = "action_1", .closing = "action_2"},
                     .opener = "cr_under_open", .closer = "cr_under_close", .openSwipe = swipe, .closeSwipe = swipe, .openSound = "DRAWER_OPEN",
                     .closeSound = "DRAWER_CLOSE", .holds = {"skipping_rope", "solvent_spray", "grenade"}, .atOnce = true, .interaction = "DRAWER"};
    const Lid blanket{.saved = {"COVERLET_MOVED"}, .skeletons = {"anim_blanket"}, .tracks = {.openOnce = true}, .opener = "cr_coverlet",
                      .openSwipe = swipe, .price = Price::Interaction, .openSound = "BLANKET_MOVE", .holds = {"beret", "deer", "pine_tree", "action_camera"}, .atOnce = true, .interaction = "MOVEBLANKET"};
    const Lid painting{.saved = {"PICTURE_OPENED"}, .skeletons = {"anim_picture"}, .opener = "cr_picture", .price = Price::Interaction,
                       .openSound = "PAINTING_OPEN", .leadsTo = "cu_behind_the_picture", .interaction = "OPENWALLSTASH"};
    const Lid bedside{.saved = {"BEDSIDE_OPENED"}, .skeletons = {"anim_door"}, .opener = "cr_bedside", .openSwipe = swipe, .price = Price::Interaction,
                      .openSound = "BEDSIDE_DOOR", .leadsTo = "cu_bedside_table", .works = [] { return bool(weightMoved); },
                      .onMove = [this](bool) { reportCustomHOInteractionMetric("BEDSIDETABLE", 2); }};
    const Lid tabletCover{.saved = {"LAPTOP_OPENED"}, .skeletons = {"anim_tab"}, .opener = "cr_laptop_open", .price = Price::Interaction,
                          .openSound = "TABLET_COVER_OPEN", .interaction = "TABLETPC", .works = [this] { return templateNumber() == 3; },
                          .show = [this] { setTouchable(tabletLock.opener, tabletLock.works() && isShut(tabletLock), swipe); }};
    const Lid tabletLock{.saved = {"LAPTOP_UNLOCKED"}, .skeletons = {"anim_unlock"}, .tracks = {.open = ""}, .opener = "cr_laptop_unlock",
                         .openSwipe = swipe, .price = Price::Interaction, .openSound = "TABLET_UNLOCK", .holds = {"peace_symbol"},
                         .works = [this] { return templateNumber() == 3 && isOpen(tabletCover); },
                         .onMove = [this](bool) { reportCustomHOInteractionMetric("TABLETPC", 2); }, .show = [this] { showTablet(); }};
    const Lid figurine{.saved = {"KNIGHT_BUILT"}, .in = "cu_hobby_shelf", .skeletons = {"anim_clipper/anim_knight"},
                       .openSound = "HUMAN_FIGURINE_CONNECT", .holds = {"knight_x_1"}, .works = [this] { return templateNumber() == 2; },
                       .show = [this] { showFigurine(); }};
    const Lid flareGun{.saved = {"FIRE_OPENED"}, .in = "cu_bedside_table", .skeletons = {"anim_flare_gun"}, .opener = "cr_fire",
                       .price = Price::Interaction, .openSound = "FLAREGUN_OPEN", .holds = {"flare_cartridge"}, .atOnce = true, .interaction = "FLARE",
                       .works = [this] { return templateNumber() == 4; }, .show = [this] { showFlareGun(); }};

    bool isBagFree_ = false;

    void onRoomOpened() override {
        arrange();
        // Under the hoodie its view says whether it can be touched. One that nobody can take away doesn't keep from what is asked for.
        isBagFree_ = bag.saved || isEnabled(bag.opener) || (isTrashHO("hoodie") && isAnyLeft(bag.holds));
        add(bag, drawer, blanket, painting, bedside, tabletCover, tabletLock, figurine, flareGun);
        add(Drag{.in = "cu_hobby_shelf", .catcher = "cr_knight", .part = "knight_x_1_part_2", .carried = "knight_x_1_part_2", .opens = &figurine,
                 .remark = "cr_knight_legs_bbt", .to = {"DESTINATION"}, .liftSound = "HUMAN_FIGURINE_PART_UP", .backSound = "HUMAN_FIGURINE_PART_DOWN"});
        addDouble("knight_x_1", cu("anim_clipper/anim_knight"));
        if (isTrashHO("handcuffs")) whenOpened("cu_hobby_shelf", [this] { hide(cu("handcuffs"), cu("handcuffs_patch")); });
        else addDouble("handcuffs", cu("handcuffs_patch"));
        addPatch("scope", "scope_patch");
        addPatch("flask_x2", "flask_x2/flask_x2_patch");
        addPatch("handkerchief", "handkerchief/handkerchief_shadow_up");
        addRemarks({{"BB_7_HO_01", "BEDSIDETABLE"}});
        showWeight();
    }

    void arrange() {
        if (templateNumber() >= 2) leaveOpen(blanket, painting);
        if (templateNumber() >= 3) weightMoved.set();
        if (templateNumber() >= 3) leaveOpen(bedside);
        if (templateNumber() == 4) leaveOpen(tabletCover);
    }

    void showWeight() {
        const bool isInTheWay = templateNumber() == 2 && !weightMoved;
        setTouchable("cr_weight", isInTheWay, swipe);
        setTouchable("cr_bedside_bbt", isInTheWay);
        if (!weightMoved) return;
        hide("weight_1");
        show("weight_2");
    }

    void moveWeight() {
        weightMoved.set();
        for (const char* catcher : {"cr_weight", "cr_bedside_bbt"}) setTouchable(catcher, false);
        playSound("WEIGHT_MOVE");
        act("weight_1", "move").then([this] {
            showWeight();
            setTouchable(bedside.opener, isShut(bedside), swipe);
        });
        reportCustomHOInteractionMetric("BEDSIDETABLE", 1);
    }

    void showTablet() {
        const bool isUnlocked = isOpen(tabletLock);
        setShown("anim_unlock", !isUnlocked && templateNumber() != 4);
        if (isUnlocked) show("tab_screen");
        setShown("peace_symbol", isUnlocked && isToBeSeen("peace_symbol"));
    }

    // Its parts are seen on the shelf from the room too.
    void showFigurine() {
        const bool isThere = isToBeSeen("knight_x_1"), isWhole = isOpen(figurine);
        setShown("knight_part_1", isThere);
        setShown("knight_part_2", isThere && isWhole);
        if (!isThere || isWhole) hide("knight_part_3");
        if (!isThere) hide(cu("knight_x_1_part_1"), cu("knight_x_1_part_2"));
        else if (isWhole) show(cu("knight_x_1_part_1"));
    }

    void showFlareGun() {
        if (!flareGun.saved) hide(cu("flare_cartridge"));
        if (isOpen(flareGun)) setShown(cu("flare_cartridge_patch"), !isToBeSeen("flare_cartridge"));
    }

    void onTap(Name catcher) override {
        if (catcher == "cr_weight" && pay(Price::Interaction)) moveWeight();
    }

    void onFound(Name object) override {
        if (object == "hoodie") update(bag);
        else if (object == "knight_x_1") showFigurine();
        else if (object == "flare_cartridge") showFlareGun();
    }

    // A prop that isn't this template's has its catcher off, and so is passed over.
    HintRules sceneHints() override {
        return {{true, {"cr_coverlet"}, "REMOVE_BLANKET"},
                {true, {"cr_picture"}, "ROTATE_THE_PICTURE"},
                {true, {"cr_laptop_open"}, "OPEN_TABLET_COVER"},
                {true, {"cr_laptop_unlock"}, "UNLOCK_TABLET"},
                {isAnyLeft(drawer.holds), {"cr_under_open"}, "OPEN_UNDER"},
                {isAnyLeft(bag.holds), {"cr_bag_open"}, "OPEN_SECURITY_BAG"},
                {true, {"cr_weight"}, "REMOVE_WEIGHT"},
                {true, {"cr_bedside"}, "OPEN_TABLE_DOOR"}};
    }

    HintRules closeupHints(Name) override {
        return {{true, {"cr_fire"}, "OPEN_FLARE_GUN"},
                {templateNumber() == 2, {"knight_x_1_part_2", "knight_x_1_part_1"}, "DRAG_KNIGHT_PART_TO_BASE"}};
    }
};

const SceneLogic<HOSecurity> securitySearch{"HO_SECURITY", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
