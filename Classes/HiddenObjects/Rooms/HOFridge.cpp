// The cold store's fridge: four drawers, a blender whose jug has come off, and an egg tray that wants its three eggs.

#include "Classes/HiddenObjects/HORoom.h"

class HOFridge : public HORoom {
    struct Egg {
        std::string node;
        Flag gathered;
        int step;
        std::string hint;
    };

    std::array<Egg, 3> eggs{{{"egg_1", {"EGG_1_GATHERED"}, 3, "DRAG_MIDDLE_EGG_TO_TRAY"},
                             {"egg_2", {"EGG_2_GATHERED"}, 1, "DRAG_LEFT_EGG_TO_TRAY"},
                             {"egg_3", {"EGG_3_GATHERED"}, 5, "DRAG_RIGHT_EGG_TO_TRAY"}}};

    const Lid leftBottom = drawer("LEFT_BOTTOM_LOCKER_OPENED", "locker_1", "BIG", 3, {"eggplant", "sausages_x1", "dragon_fruit"});
    const Lid leftTop = drawer("LEFT_TOP_LOCKER_OPENED", "locker_2", "BIG", 1, {"lettuce_x3", "pineapple"}, [this] { placeAvocado(); });
    const Lid rightBottom = drawer("RIGHT_BOTTOM_LOCKER_OPENED", "locker_3", "SMALL", 7, {"sauce_x3", "steak", "broccoli"});
    const Lid rightTop = drawer("RIGHT_TOP_LOCKER_OPENED", "locker_4", "SMALL", 5, {"corn"});
    const Lid blender{.saved = {"BLENDER_ATTACHED"}, .skeletons = {"anim_blender"}, .tracks = {.shut = "idle_0", .open = "idle_1"},
                      .openSound = "BLENDER_PART_ATTACH", .holds = {"blender"}, .works = [this] { return isHOCanBeTaken("blender"); },
                      .show = [this] { if (!isToBeSeen("blender")) hide("blender_unattached"); }};
    // One more than there are eggs in it.
    static constexpr int emptyTray = 1, fullTray = 4;
    Prop<int> tray{.saved = {"EGGS_COUNT", emptyTray}, .skeleton = "anim_egg", .rests = {{1, "idle_0"}, {2, "idle_1"}, {3, "idle_2"}, {4, "idle_3"}},
                   .restsOnce = true, .show = [this] { showTray(); }};

    Lid drawer(const char* saved, Name name, Name size, int step, Strings holds, Then show = {}) {
        return {.saved = {saved}, .skeletons = {"anim_" + name}, .tracks = {.closing = "action_2"}, .opener = "cr_" + name + "_open",
                .closer = "cr_" + name + "_close", .openSound = size + "_DRAWER_OPEN", .closeSound = size + "_DRAWER_CLOSE", .holds = std::move(holds),
                .atOnce = true, .onMove = [this, step](bool opens) { reportCustomHOInteractionMetric("DRAWERS", opens ? step : step + 1); },
                .show = std::move(show)};
    }

    std::string getCustomTemplate() override { return "MEM_DIRUZO"; }

    void onRoomOpened() override {
        setAsideForDecoy("egg_pack", tray.saved, eggs[0].gathered, eggs[1].gathered, eggs[2].gathered);
        add(rightTop, rightBottom, leftTop, leftBottom, blender, tray);
        add(Drag{.catcher = "cr_blender_dragger", .part = "blender_unattached", .carried = "blender_drag", .opens = &blender, .remark = "cr_blender_bbt",
                 .liftSound = "BLENDER_PART_UP", .backSound = "BLENDER_PART_BACK", .interaction = "BLENDER"});
        for (const Egg& egg : eggs) {
            add(Drag{.catcher = "cr_" + egg.node + "_dragger", .part = egg.node, .price = Price::Multiple, .liftSound = "EGG_UP", .backSound = "EGG_BACK",
                     .dropSound = "EGG_INSERT", .interaction = "EGGTRAY", .step = egg.step, .onDrop = [this, &egg] { gather(egg); }});
            showEgg(egg);
        }
        addDouble("avocado", "anim_locker_2", {"avocado"});
        addSlots("pineapple", "anim_locker_2", {"pineapple_s"});
        addPatch("blender", "anim_blender");
        addPatch("egg_pack", "anim_egg");
        addRemarks({{"BB_HO_6_01", "EGGTRAY"}, {"BB_HO_6_02", "BLENDER"}});
    }

    // It lies on the drawer, and rides with it.
    void placeAvocado() {
        Node* avocado = nodeOf("avocado");
        const Node* marker = nodeOf(leftTop.saved ? "avocado_on_opened" : "avocado_on_closed");
        if (avocado && marker) avocado->setPosition(marker->getPosition());
    }

    void showTray() {
        setGatherable({"egg_pack"}, isAt(tray, fullTray));
        setTouchable("cr_egg_pack_bbt", tray.saved < fullTray && isHOCanBeTaken("egg_pack"));
    }

    void showEgg(const Egg& egg) {
        setShown(egg.node, !egg.gathered && isToBeSeen("egg_pack"));
        setTouchable("cr_" + egg.node + "_dragger", !egg.gathered && isHOCanBeTaken("egg_pack"));
    }

    void gather(const Egg& egg) {
        egg.gathered.set();
        showEgg(egg);
        const int count = tray.saved;
        move(tray, count + 1, "action_" + std::to_string(count));
    }

    HintRules sceneHints() override {
        HintRules rules{{isAnyLeft(rightTop.holds), {rightTop.opener}, "OPEN_RIGHT_UPPER_DRAWER"},
                        {isAnyLeft(rightBottom.holds), {rightBottom.opener}, "OPEN_RIGHT_LOWER_DRAWER"},
                        {isAnyLeft(leftTop.holds), {leftTop.opener}, "OPEN_LEFT_UPPER_DRAWER"},
                        {isAnyLeft(leftBottom.holds), {leftBottom.opener}, "OPEN_LEFT_LOWER_DRAWER"}};
        for (const Egg& egg : eggs) rules.push_back({isHOCanBeTaken("egg_pack"), {egg.node, "egg_pack"}, egg.hint});
        rules.push_back({isHOCanBeTaken("egg_pack") && isMoving(&tray), {"egg_pack"}});
        rules.push_back({isHOCanBeTaken("blender"), {"blender_unattached", "blender"}, "DRAG_BLENDER_TO_BASE"});
        return rules;
    }
};

const SceneLogic<HOFridge> fridgeSearch{"HO_FRIDGE", {"TPL_1", "TPL_2", "TPL_3", "MEM_DIRUZO"}};
