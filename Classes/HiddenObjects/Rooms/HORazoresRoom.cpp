// Razore's dressing table. Two mirrors show other things when they are turned; a lantern wants its battery, a ballerina her upper half.

#include "Classes/HiddenObjects/HORoom.h"
#include "Classes/HiddenObjects/HiddenObject.h"

class HORazoresRoom : public HORoom {
    static constexpr Flag arranged{"INTERACTIVE_STATE_INITIALIZED"}, mirrorTurned{"MIRROR_TURNED"};
    const Lid::Tracks toAndFro{.opening = "action_1", .closing = "action_2"};

    const Lid leftDoor{.saved = {"LEFT_DOOR_OPENED"}, .skeletons = {"anim_door_1"}, .tracks = {"idle1", "action1", "idle2", "action2"},
                       .opener = "cr_door_left", .closer = "cr_door_left_close", .openSound = "CUPBOARD_OPEN1", .closeSound = "CUPBOARD_CLOSE1",
                       .holds = {"blanket"}, .atOnce = true, .leadsTo = "cu_first_aid_kit", .interaction = "OPENLEFTDOOR"};
    const Lid rightDoor{.saved = {"RIGHT_DOOR_OPENED"}, .skeletons = {"anim_door_2"}, .tracks = toAndFro, .opener = "cr_door_right",
                        .closer = "cr_door_right_close", .openSound = "CUPBOARD_OPEN2", .closeSound = "CUPBOARD_CLOSE2",
                        .holds = {"curling_iron", "needle_pillow"}, .atOnce = true, .interaction = "OPENRIGHTDOOR"};
    const Lid bag{.saved = {"COSMETIC_BAG_OPENED"}, .skeletons = {"anim_cosmetic_bag"}, .tracks = toAndFro, .opener = "cr_cosmetic_bag",
                  .price = Price::Interaction, .openSound = "PINK_BAG_OPEN", .liesOver = "cu_cosmetic_bag", .hint = "OPEN_COSMETIC_BAG",
                  .interaction = "OPENBAG", .works = [this] { return isCUEnabled("cu_cosmetic_bag"); },
                  .show = [this] { setTouchable("cr_blocker", isShut(bag)); }};
    const Lid roundBox{.saved = {"ROUND_BOX_OPENED"}, .skeletons = {"anim_round_box"}, .tracks = toAndFro, .opener = "cr_round_box_closed",
                       .closer = "cr_round_box_open", .openSound = "ZIVUZ_BOX_OPEN", .closeSound = "ZIVUZ_BOX_CLOSE", .holds = {"rubens_photo"},
                       .atOnce = true, .interaction = "OPENROUNDBOX"};
    const Lid hat{.saved = {"HAT_TURNED"}, .skeletons = {"anim_summer_hat"}, .tracks = toAndFro, .opener = "cr_hat_s1", .closer = "cr_hat_s2",
                  .openSound = "HAT_MOVE", .closeSound = "HAT_MOVE", .liesOver = "cu_pin", .hint = "ROTATE_HAT", .interaction = "TURNHAT"};
    const Lid roundMirror{.saved = {"ROUND_MIRROR_TURNED"}, .skeletons = {"anim_round_mirror_reflex", "anim_round_mirror"},
                          .tracks = {"idle_2", "action_2", "idle_1", "action_1"}, .opener = "cr_round_mirror", .closer = "cr_round_mirror",
                          .openSound = "MIRROR_TURN", .closeSound = "MIRROR_TURN_BACK", .holds = {"smile"}, .interaction = "TURNMIRROR"};
    const Lid lantern{.saved = {"LANTERN_TURNED_ON"}, .openSound = "BATTERY_INSERT", .holds = {"butterfly_x4"},
                      .works = [this] { return isHOCanBeTaken("butterfly_x4"); }, .show = [this] { showLantern(); }};
    Lid ballerina{.saved = {"BALLERINA_BUILT"}, .skeletons = {"anim_ballerina"}, .tracks = toAndFro, .openSound = "BALLERINA_PIECE_ATTACH",
                  .holds = {"ballerina"}, .works = [this] { return isHOCanBeTaken("ballerina"); }, .show = [this] { showBallerina(); }};
    const Lid aidKit{.saved = {"AID_KIT_OPENED"}, .in = "cu_first_aid_kit", .skeletons = {"anim_kit"}, .tracks = toAndFro, .opener = "cr_aid_kit",
                     .price = Price::Interaction, .openSound = "MEDKIT_OPEN",
                     .holds = {"band_aid", "vitamins", "chewing_gum", "mint_candies", "thermometer", "pills"}, .atOnce = true, .locks = true,
                     .interaction = "OPENFIRSTAID", .show = [this] { showAidKit(); }};
    const Lid clasp{.saved = {"JEWELRY_BOX_UNLOCKED"}, .in = "cu_jewelry_box", .skeletons = {"anim_jewelery_box"}, .tracks = toAndFro,
                    .openSound = "JEWELRY_BOX_UNLOCK", .locks = true, .show = [this] { showJewelryBox(); }};
    const Lid jewelryBox{.saved = {"JEWELRY_BOX_OPENED"}, .in = "cu_jewelry_box", .skeletons = {"anim_jewelery_box"}, .tracks = {"", "action_2", "idle_3"},
                         .openSound = "JEWELRY_BOX_OPEN", .holds = {"butterfly_x3", "bracelet_x3", "hair_tie", "ring", "earring", "necklace"},
                         .atOnce = true, .locks = true, .show = [this] { showJewelryBox(); }};
    bool isMirrorMoving_ = false;

    void onRoomOpened() override {
        arrange();
        setAsideForDecoy("ballerina", ballerina.saved);
        add(leftDoor, rightDoor, bag, roundBox, hat, roundMirror, lantern, ballerina, aidKit, clasp, jewelryBox);
        add(Drag{.catcher = "cr_battery", .part = "battery", .carried = "battery", .opens = &lantern, .remark = "cr_lantern", .liftSound = "BATTERY_UP",
                 .backSound = "BATTERY_BACK", .interaction = "TURNLANTERN"},
            Drag{.catcher = "cr_ballerina2", .part = "ballerina2", .carried = "ballerina2", .opens = &ballerina, .remark = "cr_ballerina1",
                 .liftSound = "BALLERINA_PIECE_UP", .backSound = "BALLERINA_PIECE_BACK", .onLift = [this] { showShadows(nodeOf("ballerina2"), false); },
                 .onBack = [this] { showShadows(nodeOf("ballerina2"), true); }, .onDrop = [this] { reflectRepair(); }});

        addDouble("rubens_photo", "anim_round_box", {"rubens_photo"});
        addDouble("smile", "anim_round_mirror", {"smile"});
        for (const char* object : {"shoes", "overcoat"}) addDouble(object, "anim_mirror", {object});
        if (!isAbsent("smile")) addSlots("smile", "anim_round_mirror_reflex", {"round_mirror_2_smile_reflex"});
        addSlots("pin", "anim_summer_hat", {"pin"});
        addSlots("perfume", "anim_mirror", {"perfume_refl"});
        addSlots("ballerina", "anim_mirror", {"ballerina_reflection"});
        addPatch("ballerina", "anim_ballerina");
        addRemarks({{"BB_12_HO_01", "TURNLANTERN"}});
        setTouchable("cr_mirror", true);
        restMirror();
    }

    void arrange() {
        const int number = templateNumber();
        if (number >= 2) leaveOpen(aidKit, clasp, jewelryBox);
        if (number >= 3) leaveOpen(bag);
        if (!once(arranged)) return;
        if (number >= 2) leaveOpen(leftDoor, rightDoor);
        if (number == 4) mirrorTurned.set();
    }

    static void showShadows(Node* node, bool shown) {
        if (!node) return;
        for (const auto& child : node->getChildren()) child->setVisible(shown);
    }

    // --- The big mirror. It counts as turned only once it has come to rest.

    bool isMirrorInPlace() const { return !mirrorTurned && !isMirrorMoving_; }

    void showMirror() {
        setGatherable({"shoes", "overcoat"}, mirrorTurned);
        setSlotShown("anim_mirror", "ballerina_reflection_verh", ballerina.saved && isToBeSeen("ballerina"));
    }

    void restMirror() {
        isMirrorMoving_ = false;
        loop("anim_mirror", mirrorTurned ? "idle_1" : "idle_2");
        showMirror();
    }

    void moveMirror(Name track, bool endsTurned) {
        isMirrorMoving_ = true;
        mirrorTurned.set(false);
        showMirror();
        play("anim_mirror", track).then([this, endsTurned] {
            mirrorTurned.set(endsTurned);
            restMirror();
        });
    }

    void turnMirror() {
        const bool away = !mirrorTurned;
        stopHint("cr_mirror");
        reportCustomHOInteractionMetric("MOVEMIRROR", 1);
        playSound(away ? "BIG_MIRROR_TURN_BACK" : "BIG_MIRROR_TURN");
        moveMirror(away ? "action_2" : "action_1", away);
    }

    void reflectRepair() {
        if (isMirrorInPlace()) moveMirror("action_3", false);
    }

    // --- The rest

    void showLantern() {
        setShown("battery", lantern.works() && !lantern.saved);
        setShown("butterfly_x4", lantern.works() && lantern.saved);
    }

    void showBallerina() {
        setShown("ballerina", isOpen(ballerina) && ballerina.works());
        if (!isToBeSeen("ballerina")) hide("ballerina2");
    }

    void showAidKit() {
        setShown("first_aid_kit_open", aidKit.saved);
        setSlotShown(cu("anim_kit"), "kit", !isHOTaken("band_aid"));
        setShown(cu("band_aid"), isOpen(aidKit) && !isHOTaken("band_aid"));
    }

    void showJewelryBox() {
        setTouchable(cu("cr_jewelry_box"), !jewelryBox.saved);
        if (isMoving(&clasp) || isMoving(&jewelryBox)) return;
        loop("anim_jewelery_box_mirror", {{jewelryBox.saved, "idle_2"}, {clasp.saved, "idle_1_1"}, {true, "idle_1"}});
    }

    void workJewelryBox() {
        const Lid& next = clasp.saved ? jewelryBox : clasp;
        reportCustomHOInteractionMetric("OPENJEWELRYBOX", clasp.saved ? 2 : 1);
        play("anim_jewelery_box_mirror", next.tracks.opening);
        move(next, true);
    }

    void onTap(Name catcher) override {
        if (catcher == "cr_mirror" && !isMirrorMoving_) turnMirror();
        else if (catcher == "cr_cu_first_aid_kit" && isCUEnabled("cu_first_aid_kit")) enter("cu_first_aid_kit");
        else if (catcher == "cr_jewelry_box" && pay(Price::Interaction)) workJewelryBox();
    }

    void onHiddenObjectTaken(HiddenObject* object) override {
        if (object) showShadows(object->getVisualNode(), false);
        HORoom::onHiddenObjectTaken(object);
    }

    // A reflection lingers for a moment.
    void onFound(Name object) override {
        if (object == "cotton_buds") act(shown("cotton_buds_m"), "action");
        if (object == "band_aid") setSlotShown(cu("anim_kit"), "kit", false);
        if (object != "perfume" && object != "ballerina") return;
        if (isMirrorInPlace()) act(shown(object + "_m"), "fade");
        showMirror();
    }

    HintRules sceneHints() override {
        return {{isAnyLeft(rightDoor.holds), {"cr_door_right"}, "OPEN_TABLE_RIGHT_DOOR"},
                {isAnyLeft(roundBox.holds), {"cr_round_box_closed"}, "OPEN_ROUND_BOX"},
                {isAnyLeft({"shoes", "overcoat"}) && isMirrorInPlace(), {"cr_mirror"}, "PUSH_LEFT_MIRROR"},
                {isAnyLeft(roundMirror.holds) && isShut(roundMirror), {"cr_round_mirror"}, "TURN_OVER_ROUND_MIRROR"},
                {true, {"cr_battery", "cr_lantern"}, "DRAG_BATTERY_ON_LANTERN"},
                {true, {"cr_ballerina2", "cr_ballerina1"}, "REPAIR_BALLERINA"},
                {isCUEnabled("cu_first_aid_kit") || isAnyLeft(leftDoor.holds), {"cr_door_left"}, "OPEN_TABLE_LEFT_DOOR"}};
    }

    HintRules closeupHints(Name) override {
        return {{true, {"cr_jewelry_box"}, clasp.saved ? "" : "UNLOCK_JEWELRY_BOX"}, {true, {"cr_aid_kit"}, "OPEN_AID_KIT"}};
    }
};

const SceneLogic<HORazoresRoom> razoresRoomSearch{"HO_RAZORES_ROOM", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
