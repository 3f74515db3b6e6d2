// The cave suite's finds. A brush clears a heap of sand, a pickaxe frees the crystal beside the jug, and a purse and a shell open.

#include "Classes/HiddenObjects/HORoom.h"
#include "Classes/Profile/PlayerProfile.h"

class HOCaveRoom : public HORoom {
    static constexpr Flag arranged{"TPL_INITED"}, sandGone{"ANIM_BRUSH_OFF"};
    const Strings inJug{"elephant", "fife", "jade_figurine_3", "needle", "snake", "spoon_4"};

    const Lid sand{.saved = {"SAND_HEAP_CLEARED"}, .skeletons = {"anim_brush"}, .openSound = "BRUSH_CLEAN", .holds = {"display_box", "horn"}};
    const Lid lump{.saved = {"CRYSTAL_SPLITTED"}, .skeletons = {"anim_crystal"}, .openSound = "PICKAXE_USE", .holds = {"crystal"}, .locks = true,
                   .works = [this] { return isHOCanBeTaken("crystal"); }, .show = [this] { showCrystal(); }};
    // These two stay as they are from one template to the next.
    const Lid purse{.saved = {"PURSE_OPENED", false, "GLOBAL"}, .skeletons = {"anim_purse"}, .opener = "cr_purse_closed", .price = Price::Interaction,
                    .openSound = "DAGGER_OPEN", .holds = {"bone_dagger"}, .leadsTo = "cu_purse", .interaction = "TOOLSET",
                    .show = [this] { setShown("bone_dagger", isOpen(purse) && isToBeSeen("bone_dagger")); }};
    const Lid shell{.saved = {"PEARL_OPENED", false, "GLOBAL"}, .skeletons = {"anim_pearl"}, .tracks = {.opening = "action_1", .closing = "action_2"},
                    .opener = "cr_pearl_closed", .closer = "cr_pearl_opened", .openSound = "PEARL_OPEN", .closeSound = "PEARL_CLOSE",
                    .holds = {"pearl"}, .atOnce = true, .interaction = "SHELL"};

    void onRoomOpened() override {
        if (once(arranged)) arrange();
        add(sand, lump, purse, shell);
        add(Drag{.catcher = "cr_brush_drag", .part = "brush", .opens = &sand, .remark = "cr_bbt_sand_heap", .liftSound = "BRUSH_UP",
                 .backSound = "BRUSH_BACK", .interaction = "CLEARSAND"},
            Drag{.catcher = "cr_pike_drag", .part = "pike", .opens = &lump, .remark = "cr_bbt_crystal", .liftSound = "PICKAXE_UP",
                 .backSound = "PICKAXE_BACK", .interaction = "BREAKCRYSTAL"});
        addSlots("bone_dagger", "anim_purse", {"bone_knife47"});
        addSlots("dart", "anim_purse", {"dart_m36"});
        addPatch("display_box", "display_box/display_box_s");
        addPatch("crystal", cu("crystal/crystal_s"));
        addRemarks({{"BB_4_HO_02", "CLEARSAND"}, {"BB_4_HO_03", "BREAKCRYSTAL"}});
        setCUStateFunc("cu_jug", [this] { setShown(cu("crystal"), lump.saved && isToBeSeen("crystal")); });
        setShown("anim_brush", !sandGone);
        if (!sandGone) hide("giraffe"); // the heap's skeleton draws it
    }

    void arrange() {
        if (templateNumber() >= 2) sand.saved.set();
        if (templateNumber() >= 3) lump.saved.set();
        if (templateNumber() >= 3) purse.saved.set();
        if (templateNumber() == 4) sandGone.set();
    }

    void showCrystal() {
        if (lump.saved && !isToBeSeen("crystal")) setSlotShown("anim_crystal", "highlight", false);
        setTouchable("cr_cu_jug", isAnyLeft(inJug) || (isOpen(lump) && isHOCanBeTaken("crystal")));
    }

    // A crystal that is still in its lump doesn't keep the jug open.
    bool isOpenedCloseupCanBeClosed() override {
        return HORoom::isOpenedCloseupCanBeClosed() || (checkCUName("cu_jug") && !lump.saved && isTemplateHO("crystal") && !isAnyLeft(inJug));
    }

    void onSpineAnimTrackEvent(Name node, Name track, Name event) override {
        if (track != "action") return;
        if (node == "anim_brush" && event == "display_box") setGatherable({"display_box"}, true);
        else if (node == "anim_purse" && event == "open") setGatherable({"bone_dagger"}, true);
    }

    void onFound(Name object) override {
        if (object == "bone_dagger") show("bone_dagger");
        else if (object == "crystal") showCrystal();
    }

    void onAllHiddenObjectsTaken() override {
        if (templateNumber() == 4) PlayerProfile::getInstance().setSceneMode("CAVE_ROOM", "CH26_NIGHT");
    }

    HintRules sceneHints() override {
        return {{isAnyLeft(sand.holds), {"cr_brush_drag", "cr_bbt_sand_heap"}, "DRAG_BRUSH_TO_SAND"},
                {isHOCanBeTaken("crystal"), {"cr_pike_drag", "cr_bbt_crystal"}, "DRAG_PICKAXE_TO_CRYSTAL"},
                {isHOCanBeTaken("bone_dagger") || isCUEnabled("cu_purse"), {"cr_purse_closed"}, "OPEN_DAGGER_PACKAGE"},
                {isHOCanBeTaken("pearl"), {"cr_pearl_closed"}, "OPEN_SHELL"}};
    }
};

const SceneLogic<HOCaveRoom> caveRoomSearch{"HO_CAVE_ROOM", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
