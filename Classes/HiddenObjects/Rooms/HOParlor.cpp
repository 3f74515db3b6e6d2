// The parlor's music corner. A record lights the player's green lamp; the drawer's screwdriver opens a box with an ultraviolet lamp in it.

#include "Classes/HiddenObjects/HORoom.h"

class HOParlor : public HORoom {
    enum class RingBox { Shut = 0, Open = 2 };

    static constexpr Flag arranged{"TPL_INITED"}, capOpen{"BOX_OPEN"};
    const Lid::Tracks hinged{.opening = "open", .closing = "close", .shutOnce = true, .openOnce = true};

    const Lid leftDoor = door("DOOR_LEFT_OPENED", "left", {"candle", "glue_tube", "ukulele"}, "LEFTDOOR");
    const Lid rightDoor = door("DOOR_RIGHT_OPENED", "right", {"mint_candy", "pliers", "frog"}, "RIGHTDOOR");
    const Lid drawer{.saved = {"DRAWER_OPENED"}, .skeletons = {"anim_box_midle"}, .tracks = hinged, .opener = "cr_drawer_closed",
                     .closer = "cr_drawer_opened", .openSound = "DRAWER_OPEN", .closeSound = "DRAWER_CLOSE",
                     .holds = {"bow_tie", "harmonica", "guitar_pick_2"}, .atOnce = true, .interaction = "DRAWER", .show = [this] { showDrawer(); }};
    const Lid book{.saved = {"BOOK_OPENED"}, .skeletons = {"anim_book"}, .tracks = hinged, .opener = "cr_book_closed", .price = Price::Interaction,
                   .openSound = "BOOK_OPEN", .holds = {"rose"}, .atOnce = true, .interaction = "OPENBOOK",
                   .works = [this] { return isHOCanBeTaken("rose"); }};
    const Lid cover{.saved = {"PLAYER_COVER_OPENED"}, .skeletons = {"anim_turntable"}, .tracks = {.opening = "open", .closing = "close"},
                    .opener = "cr_open_cover", .closer = "cr_close_cover", .openSound = "TURNTABLE_OPEN", .interaction = "PLAYRECORD",
                    .works = [this] { return wantsRecord(); },
                    .show = [this] { setTouchable("cr_bbt_record_player", isOpen(cover) && wantsRecord()); }};
    const Lid record{.saved = {"VINYL_USED"}, .skeletons = {"anim_turntable"}, .tracks = {.shut = "", .opening = "tonearm", .open = "idle_3"},
                     .holds = {"light_green"}, .works = [this] { return wantsRecord(); }, .show = [this] { showRecordPlayer(); }};
    const Lid box{.saved = {"SCREWDRIVER_USED"}, .skeletons = {"anim_dynamic"}, .tracks = hinged, .openSound = "UNSCREW_ON", .leadsTo = "cu_dynamic",
                  .show = [this] { setTouchable("cr_dynamic_click", wantsScrewdriver()); }};
    const Lid lamp{.saved = {"LAMP_ON"}, .in = "cu_dynamic", .opener = "cr_turn_lamp", .closer = "cr_turn_lamp", .openSwipe = "GE_SWIPE_UP",
                   .closeSwipe = "GE_SWIPE_DOWN", .openSound = "LAMP_ON", .closeSound = "LAMP_OFF", .holds = {"lion"}, .interaction = "UVLIGHT",
                   .show = [this] { showLamp(); }};
    const Prop<RingBox> ringBox{.saved = {"RING_BOX_STATE"}, .in = "cu_dynamic", .skeleton = "anim_ring",
                                .rests = {{RingBox::Shut, "idle_1"}, {RingBox::Open, "idle_2"}}, .locks = true, .show = [this] { showRingBox(); }};

    Lid door(const char* saved, Name side, Strings holds, Name interaction) {
        return {.saved = {saved}, .skeletons = {"anim_door_" + side}, .tracks = hinged, .opener = "cr_door_" + side + "_closed",
                .closer = "cr_door_" + side + "_opened", .openSound = "CUPBOARD_OPEN", .closeSound = "CUPBOARD_CLOSE", .holds = std::move(holds),
                .atOnce = true, .interaction = interaction, .onMove = [this](bool opens) { stopSound(opens ? "CUPBOARD_CLOSE" : "CUPBOARD_OPEN"); }};
    }

    void onRoomOpened() override {
        if (once(arranged) && templateNumber() == 3) {
            box.saved.set();
            book.saved.set();
        }
        add(leftDoor, rightDoor, drawer, book, cover, record, box, lamp, ringBox);
        add(Drag{.catcher = "cr_vinyl", .part = "vinyl", .liftSound = "VINYL_OUT", .backSound = "VINYL_BACK", .dropSound = "VINYL_ON",
                 .interaction = "PLAYRECORD", .step = 3, .canLift = [this] { return isHORecorded("light_green"); },
                 .canDrop = [this] { return isOpen(cover); }, .onDrop = [this] { playRecord(); }},
            Drag{.catcher = "cr_screwdriver", .part = "screwdriver", .slotOf = "anim_box_midle", .backSound = "SCREWDRIVER_BACK",
                 .interaction = "UNSCREWBOLTS", .onLift = [this] { soundScrewdriver(); }, .onDrop = [this] { unbolt(); }});
        addPatch("scarf", "patch_scarf");
        addRemarks({{"BB_2_HO_01", "PLAYRECORD"}, {"BB_4_HO_01", "UNSCREWBOLTS"}});
    }

    bool wantsRecord() const { return !record.saved && isHOCanBeTaken("light_green"); }
    bool wantsScrewdriver() const { return !box.saved && isCUEnabled("cu_dynamic"); }

    void showDrawer() {
        if (!isHOTaken("guitar_pick_2")) hide("guitar_pick_2"); // the drawer's skeleton draws it
        setSlotShown("anim_box_midle", "screwdriver", !box.saved);
        setTouchable("cr_screwdriver", isOpen(drawer) && wantsScrewdriver());
    }

    void showRecordPlayer() {
        const bool isAskedFor = isTemplateHO("light_green"), isLit = isOpen(record) || isHOTaken("light_green");
        show("light_red");
        hide("light_red_off");
        if (isAskedFor) setShown("light_green", isLit);
        setShown("light_green_off", isAskedFor ? !isLit : isTrashHO("light_green"));
        setShown("vinyl", isAskedFor ? !record.saved : isTrashHO("light_green"));
        setTouchable("cr_vinyl", wantsRecord());
    }

    void showLamp() {
        setShown("lamp_on", lamp.saved);
        setShown(cu("lamp_on"), lamp.saved);
        if (!lamp.saved) show(cu("lamp_off"));
    }

    void showRingBox() {
        setShown("patch_ring_close", ringBox.saved != RingBox::Open);
        setGatherable({"ring"}, isAt(ringBox, RingBox::Open));
        if (!checkCUName("cu_dynamic")) return;
        if (!isHOTaken("ring")) hide(cu("ring")); // the box's skeleton draws it
        if (isHOTaken("key")) hide(cu("patch_key"));
        setShown(cu("cap_close"), !capOpen);
        setShown(cu("cap_open"), capOpen);
        setTouchable(cu("cr_ringbox"), !capOpen);
        setTouchable(cu("cr_ringbox_open"), isAt(ringBox, RingBox::Shut));
        setTouchable(cu("cr_ringbox_close"), isAt(ringBox, RingBox::Open));
    }

    void playRecord() {
        record.saved.set();
        update(cover);
        move(record, true);
    }

    // It may be taken up again before its last sound is over.
    void soundScrewdriver() {
        for (const char* sound : {"SCREWDRIVER_BACK", "SCREWDRIVER_UP"}) stopSound(sound);
        playSound("SCREWDRIVER_UP");
    }

    void unbolt() {
        move(box, true);
        showDrawer();
    }

    void onTap(Name catcher) override {
        // A tap that just misses the ring shouldn't shut it in.
        if (catcher == "cr_ringbox_close" && templateNumber() == 3 && !isHOTaken("ring")) return;
        onSwipe(catcher, {});
    }

    void onSwipe(Name catcher, Name) override {
        if (catcher == "cr_ringbox_open") move(ringBox, RingBox::Open, "open");
        else if (catcher == "cr_ringbox_close") move(ringBox, RingBox::Shut, "close");
    }

    void onFound(Name object) override {
        if (object == "key") hide(cu("patch_key"));
        else if (object == "ring") show(cu("ring"));
        else if (object == "guitar_pick_2") show("guitar_pick_2");
    }

    HintRules sceneHints() override {
        const bool needsRecord = wantsRecord() && isHORecorded("light_green");
        return {{needsRecord && isOpen(cover), {"cr_vinyl", "cr_bbt_record_player"}, "DRAG_VINYL_TO_TURNABLE"},
                {needsRecord, {"cr_open_cover"}, "OPEN_TURNABLE"},
                {isAnyListed(leftDoor.holds), {"cr_door_left_closed"}, "OPEN_LEFT_DOOR"},
                {isAnyListed(rightDoor.holds), {"cr_door_right_closed"}, "OPEN_RIGHT_DOOR"},
                {isAnyListed(drawer.holds) || wantsScrewdriver(), {"cr_drawer_closed"}, "OPEN_MIDDLE_DOOR"},
                {wantsScrewdriver(), {"cr_screwdriver", "cr_dynamic_click"}, "DRAG_SCREWDRIVER_TO_TURNABLE"},
                {isAnyListed(book.holds), {"cr_book_closed"}, "OPEN_BOOK"}};
    }

    HintRules closeupHints(Name closeup) override {
        if (closeup != "cu_dynamic") return {};
        return {{isAnyListed({"lion"}), {"cr_turn_lamp"}, "TURN_ON_UV_LIGHT"}, {isAnyListed({"ring"}), {"cr_ringbox_open"}}};
    }
};

const SceneLogic<HOParlor> parlorSearch{"PARLOR_HO", {"TPL_1", "TPL_2", "TPL_3"}};
