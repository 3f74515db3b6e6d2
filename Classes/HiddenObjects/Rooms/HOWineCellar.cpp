// The wine cellar's shelves. A crowbar frees a loose brick on the first visit, and opens a crate on the second.

#include "Classes/HiddenObjects/HORoom.h"

class HOWineCellar : public HORoom {
    static constexpr SavedText lastTemplate{"CURRENT_TEMPLATE_ID"};
    const Lid::Tracks sliding{.opening = "action_1", .closing = "action_2"};

    const Lid leftDoor{.saved = {"LEFT_DOOR_RIGHT_OPENED"}, .skeletons = {"anim_window_left"}, .tracks = sliding, .opener = "cr_left_door_open_right",
                       .closer = "cr_left_door_close_right", .openSwipe = "GE_SWIPE", .closeSwipe = "GE_SWIPE", .openSound = "BIG_GLASS_SLIDE",
                       .closeSound = "BIG_GLASS_SLIDE", .holds = {"ram_head"}, .atOnce = true, .interaction = "LEFTDOOR", .show = [this] { showLeftDoor(); }};
    const Lid rightDoor{.saved = {"RIGHT_DOOR_LEFT_OPENED"}, .skeletons = {"anim_window_right"}, .tracks = sliding, .opener = "cr_right_door_open_left",
                        .closer = "cr_right_door_close_left", .openSwipe = "GE_SWIPE", .closeSwipe = "GE_SWIPE", .openSound = "BIG_GLASS_SLIDE",
                        .closeSound = "BIG_GLASS_SLIDE", .holds = {"cocktail_glass_3", "grinder"}, .atOnce = true, .interaction = "RIGHTDOOR"};
    const Lid painting{.saved = {"PAINTING_OPENED"}, .skeletons = {"anim_painting"}, .opener = "cr_painting", .price = Price::Interaction,
                       .openSound = "PICTURE_OPEN", .holds = {"sunrise"}, .atOnce = true, .interaction = "EXPANDPICTURE",
                       .show = [this] { setShown("sunrise", painting.saved && isToBeSeen("sunrise")); }};
    const Lid curtain{.saved = {"CURTAIN_OPENED"}, .skeletons = {"anim_curtain"}, .opener = "cr_curtain", .price = Price::Interaction,
                      .openSound = "CURTAINS_OPEN", .holds = {"mountain"}, .atOnce = true, .interaction = "MOVETOWEL"};
    const Lid crate{.saved = {"COVER_OPENED"}, .skeletons = {"anim_cover"}, .openSound = "CROWBAR_USE", .leadsTo = "cu_wooden_box",
                    .works = [this] { return templateNumber() == 2; }, .show = [this] { showCrate(); }};
    const Lid brick{.saved = {"STASH_OPENED"}, .skeletons = {"anim_brick"}, .tracks = {.shut = ""}, .openSound = "CROWBAR_BRICK_REMOVE",
                    .leadsTo = "cu_small_stash", .show = [this] { showBrick(); }};
    const Lid corner{.saved = {"CORNER_OPENED"}, .in = "cu_post_parcel", .skeletons = {"anim_corner"}, .opener = "cr_corner", .price = Price::Interaction,
                     .openSound = "BOX_CORNER", .holds = {"queen"}, .atOnce = true, .interaction = "FLATTENPARSEL",
                     .show = [this] { setShown("corner", !isOpen(corner)); }};
    const Lid cone{.saved = {"CONE_MOVED"}, .in = "cu_wooden_box", .skeletons = {"anim_cone"}, .opener = "cr_cone", .openSwipe = "GE_SWIPE",
                   .price = Price::Interaction, .openSound = "CONE_MOVE", .holds = {"wax_seal"}, .atOnce = true, .interaction = "MOVECONE",
                   .works = [this] { return templateNumber() == 3; }, .show = [this] { showCone(); }};

    void onRoomOpened() override {
        arrange();
        add(leftDoor, rightDoor, crate, curtain, painting, brick, corner, cone);
        add(crowbar({.catcher = "cr_crowbar", .part = "crowbar", .carried = "crowbar", .shadows = {"crowbar_s"}, .opens = &crate,
                     .remark = "cr_wooden_box", .to = {"DEST"}, .interaction = "OPENCRATE"}),
            crowbar({.catcher = "cr_crowbar_stash", .part = "crowbar_3st", .carried = "crowbar_3st", .shadows = {"crowbar_3st_shadow"}, .opens = &brick,
                     .remark = "cr_small_stash", .to = {"DEST"}, .dropSound = "CROWBAR_BRICK", .interaction = "HIDDENSTASH"}));
        hide("crowbar_2st", "crowbar_4st");
        addPatch("silvaner_wine", "silvaner_wine/silvaner_wine_s");
        addRemarks({{"BB_8_HO_01", "OPENCRATE"}, {"BB_8_HO_02", "HIDDENSTASH"}});
    }

    // Iron rings on, so each of its sounds cuts off the other.
    Drag crowbar(Drag drag) {
        drag.liftSound = "CROWBAR_UP";
        drag.backSound = "CROWBAR_BACK";
        drag.onLift = [this] { stopSound("CROWBAR_BACK"); };
        drag.onBack = [this] { stopSound("CROWBAR_UP"); };
        return drag;
    }

    void arrange() {
        if (lastTemplate.get() != getTemplateID())
            for (const Lid* door : {&leftDoor, &rightDoor}) door->saved.set(false);
        lastTemplate.set(getTemplateID());

        const int number = templateNumber();
        if (number >= 2) leaveOpen(brick, corner);
        if (number >= 3) leaveOpen(curtain, crate);
        if (number == 4) leaveOpen(painting);
    }

    void showLeftDoor() {
        setGatherable({"straws"}, isOpen(leftDoor));
        setTouchable("cr_left_door_open_left", isShut(leftDoor));
    }

    void showCrate() {
        if (!crate.works()) hide("crowbar", "crowbar_s");
        setTouchable("cr_cover", crate.works() && isShut(crate));
    }

    void showBrick() {
        setShown("anim_brick", brick.saved);
        for (const char* node : {"small_stash", "small_stash_patch"}) setShown(node, !brick.saved);
        if (brick.saved) stopHint("small_stash");
    }

    void showCone() {
        setShown("cone", !isOpen(cone));
        setShown("cone_st2", isOpen(cone));
    }

    void onTap(Name catcher) override {
        if (catcher != "cr_small_stash") return;
        showIdleBBT("BB_8_HO_02");
        act(catcher, "shake");
        playSound("BRICK_STUCK");
    }

    HintRules sceneHints() override {
        const int number = templateNumber();
        return {{number == 2, {"cr_curtain"}, "REMOVE_CURTAIN"},
                {number == 2, {"crowbar", "cr_wooden_box"}, "DRAG_CROWBAR_TO_BOX"},
                {number == 3, {"cr_painting"}, "OPEN_PICTURE"},
                {isAnyLeft(rightDoor.holds), {rightDoor.opener}, "OPEN_RIGHT_SHELF_DOOR"},
                {isAnyLeft({"straws", "ram_head"}), {leftDoor.opener}, "OPEN_LEFT_SHELF_DOOR"},
                {number == 1, {"crowbar_3st", "small_stash"}, "DRAG_CROWBAR_TO_BRICK"}};
    }

    HintRules closeupHints(Name) override { return {{true, {"cr_cone"}, "MOVE_CONE"}, {true, {"cr_corner"}, "FLATTEN_PARCEL_CORNER"}}; }
};

const SceneLogic<HOWineCellar> wineCellarSearch{"HO_WINE_CELLAR", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
