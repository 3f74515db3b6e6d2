// The terrace's odds and ends. The butterfly fells the umbrella, which frees the drawer's handle; a knife opens the parcel; the globe turns.

#include "Classes/HiddenObjects/HORoom.h"

class HOVeranda : public HORoom {
    enum class Drawer { Locked = 0, Shut = 3, Open = 5 };
    enum class Handle { UnderUmbrella = 0, Free = 2, Fixed = 5 };

    static constexpr Flag arranged{"FIRST_TIME_INIT"}, knifeUsed{"KNIFE_USED", true};
    const Strings inDrawer{"divider", "screwdriver", "lighter"};

    const Lid toolbox{.saved = {"TOOLBOX_OPENED"}, .skeletons = {"anim_box"}, .tracks = {.opening = "action_1", .closing = "action_2"},
                      .opener = "cr_toolbox_closed", .closer = "cr_toolbox_opened", .openSound = "TOOLBOX_OPEN", .closeSound = "TOOLBOX_CLOSE",
                      .hides = {"bird_2"}, .atOnce = true, .leadsTo = "cu_toolbox", .interaction = "TOOLBOX"};
    const Lid parcel{.saved = {"PACKAGE_BOX_OPENED", true}, .skeletons = {"anim_pack"}, .openSound = "BOX_CUT", .leadsTo = "cu_package",
                     .show = [this] { showParcel(); }};
    const Lid globe{.saved = {"GLOBE_TURNED_WEST"}, .in = "cu_globe", .skeletons = {"anim_globe"}, .tracks = {.opening = "action_1", .closing = "action_2"},
                    .opener = "cr_swipezone", .closer = "cr_swipezone", .openSwipe = "GE_SWIPE_RIGHT", .closeSwipe = "GE_SWIPE_LEFT",
                    .openSound = "GLOBE_TURN", .closeSound = "GLOBE_TURN", .holds = {"africa", "ship"}, .interaction = "GLOBE",
                    .show = [this] { if (!isMoving(&globe)) setShown("earth_1", !globe.saved); }};
    const Prop<Drawer> drawer{.saved = {"DRAWER_STATE", Drawer::Shut}, .skeleton = "anim_drawer",
                              .rests = {{Drawer::Locked, "idle_0"}, {Drawer::Shut, "idle_1"}, {Drawer::Open, "idle_2"}}, .locks = true,
                              .show = [this] { showDrawer(); }};
    const Prop<Handle> handle{.saved = {"HANDLE_STATE", Handle::Fixed}, .skeleton = "anim_umbrella_fall",
                              .rests = {{Handle::UnderUmbrella, "idle_1"}, {Handle::Free, "idle_2"}, {Handle::Fixed, "idle_2"}}, .show = [this] { showHandle(); }};

    void onRoomOpened() override {
        if (once(arranged)) arrange();
        add(toolbox, drawer, handle, globe, parcel);
        add(Drag{.catcher = "cr_knife", .part = "knife", .liftSound = "KNIFE_UP", .backSound = "KNIFE_BACK", .interaction = "UNPACKPARCEL",
                 .onDrop = [this] { cutParcel(); }},
            Drag{.catcher = "cr_handle", .part = "handle", .liftSound = "HANDLE_UP", .backSound = "HANDLE_BACK", .dropSound = "HANDLE_ATTACH",
                 .interaction = "UNLOCKDRAWER", .onDrop = [this] { fixHandle(); }});
        addSlots("u2", "anim_umbrella_fall", {"shad2"});
        addPatch("ship", "earth_2/ship");
        addRemarks({{"BB_1_HO_02", "UNLOCKDRAWER"}, {"BB_1_HO_03", "UNPACKPARCEL"}});
        enableGestures("cr_cu_globe");
        if (templateNumber() == 1) runTutorial("HO_HINT_PRIMARY");
    }

    void arrange() {
        if (templateNumber() == 2) toolbox.saved.set();
        if (templateNumber() != 1) return;
        drawer.saved.set(Drawer::Locked);
        handle.saved.set(Handle::UnderUmbrella);
        knifeUsed.set(false);
        parcel.saved.set(false);
    }

    void showDrawer() {
        setGatherable({"pencil"}, isAt(drawer, Drawer::Shut));
        setGatherable(inDrawer, isAt(drawer, Drawer::Open));
        setTouchable("cr_drawer_closed", isAt(drawer, Drawer::Locked) || isAt(drawer, Drawer::Shut));
        setTouchable("cr_drawer_opened", isAt(drawer, Drawer::Open));
    }

    void showHandle() {
        const bool isFixed = handle.saved == Handle::Fixed;
        for (const char* slot : {"handle", "hr", "hl"}) setSlotShown("anim_drawer", slot, isFixed);
        setShown("handle", !isFixed);
        setTouchable("cr_handle", isAt(handle, Handle::Free));
        setGatherable({"u2"}, isFixed || isAt(handle, Handle::Free));
    }

    void showParcel() {
        setShown("knife", !knifeUsed);
        setTouchable("cr_knife", !knifeUsed);
        setTouchable("cr_package_closed", isShut(parcel));
    }

    void onTap(Name catcher) override {
        if (catcher == "cr_drawer_closed" && isAt(drawer, Drawer::Locked)) rattle("anim_drawer", "DRAWER_LOCKED", "BB_1_HO_02").locked();
        else if (catcher == "cr_drawer_closed" && isAt(drawer, Drawer::Shut)) pullDrawer(true);
        else if (catcher == "cr_drawer_opened") pullDrawer(false);
        else if (catcher == "cr_package_closed") rattle("anim_pack", "BOX_UNCUT", "BB_1_HO_03");
    }

    Playing rattle(Name prop, Name sound, Name remark) {
        playSound(sound);
        showIdleBBT(remark);
        return act(prop, "shake");
    }

    void pullDrawer(bool open) {
        playSound(open ? "DRAWER_OPEN" : "TOOLBOX_CLOSE");
        move(drawer, open ? Drawer::Open : Drawer::Shut, open ? "forward" : "backward");
        reportCustomHOInteractionMetric("DRAWER", open ? 1 : 2);
    }

    void fixHandle() {
        move(drawer, Drawer::Shut, "action_handle");
        put(handle, Handle::Fixed);
    }

    void cutParcel() {
        knifeUsed.set();
        move(parcel, true);
    }

    void onFound(Name object) override {
        if (object == "butterfly" && isAt(handle, Handle::UnderUmbrella)) move(handle, Handle::Free, "action");
    }

    HintRules sceneHints() override {
        const bool needsDrawer = isAnyLeft(inDrawer) || isHOCanBeTaken("pencil");
        return {{isCUEnabled("cu_toolbox"), {"cr_toolbox_closed"}, "OPEN_TOOLBOX"},
                {isHOCanBeTaken("bird_2"), {"cr_toolbox_opened"}, "CLOSE_TOOLBOX"},
                {isAnyListed({"pencil"}), {"cr_drawer_opened"}},
                {needsDrawer && isAt(handle, Handle::Free), {"handle", "cr_drawer_hint"}, "ATTACH_HANDLE_TO_DRAWER"},
                {isAnyListed(inDrawer) && isAt(drawer, Drawer::Shut), {"cr_drawer_closed"}, "OPEN_VERANDA_DRAWER"},
                {isCUEnabled("cu_package"), {"knife", "cr_package_closed"}, "DRAG_KNIFE_TO_PACKAGE"}};
    }

    HintRules closeupHints(Name closeup) override { return {{closeup == "cu_globe", {"cr_swipezone"}, "ROTATE_GLOBE"}}; }
};

const SceneLogic<HOVeranda> verandaSearch{"TERRACE_HO", {"TPL_1", "TPL_2", "TPL_3"}};
