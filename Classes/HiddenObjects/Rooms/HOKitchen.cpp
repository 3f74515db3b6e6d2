// The kitchen counter, where some of what is asked for has to be cooked first: a crème brûlée, a fried egg and a waffle.

#include "Classes/Audio/FadeSoundTo.h"
#include "Classes/HiddenObjects/HORoom.h"

class HOKitchen : public HORoom {
    // Only Shut, Open and Done are saved.
    enum class Waffle { Shut = 1, Opening = 2, Open = 3, Pouring = 5, Closing = 6, Baking = 7, Ready = 8, Done = 9 };

    static constexpr Flag burnerUsed{"BURNER_ON"}, eggBroken{"EGG_BROKEN"}, doughPoured{"DOUGH_POURED"};
    static constexpr Saved<Waffle> waffle{"WAFFLE_STATE", Waffle::Shut};

    const Lid microwave{.saved = {"MICROWAVE_DOOR_OPENED"}, .skeletons = {"anim_door"}, .tracks = {.opening = "action_1"}, .opener = "cr_microvave_closed",
                        .price = Price::Interaction, .openSound = "MICROWAVE_OPEN", .holds = {"fish", "pizza_slice", "sandwiches", "cookie_cutter_2"},
                        .atOnce = true, .interaction = "OPENOVEN"};
    const Lid butterDish{.saved = {"BUTTER_CAP_OPENED"}, .skeletons = {"anim_cap"}, .opener = "cr_cap_oil", .price = Price::Interaction,
                         .openSound = "BUTTER_OPEN", .holds = {"butter"}, .interaction = "OPENOILER", .works = [this] { return isHOCanBeTaken("butter"); }};
    const Lid brulee{.saved = {"CREME_BRULEE_FRIED"}, .skeletons = {"creme_brulee_ho/anim_brulee"}, .openSound = "FLAMER_BURN",
                     .holds = {"creme_brulee_ho"}, .show = [this] { hide("burner_drag"); }};
    const Lid pan{.saved = {"EGG_FRIED"}, .skeletons = {"scrambled_egg/anim_egg"}, .tracks = {.shut = "", .open = "idle"}, .openSound = "EGG_FRY_ANIM",
                  .holds = {"scrambled_egg"}, .works = [this] { return isHOCanBeTaken("scrambled_egg"); },
                  .show = [this] { if (pan.works()) setShown("scrambled_egg/anim_egg", pan.saved); }};

    void onRoomOpened() override {
        arrange();
        add(microwave, butterDish, brulee, pan);
        add(Drag{.catcher = "cr_burner", .part = "burner", .opens = &brulee, .remark = "cr_bbt_need_frying", .liftSound = "FLAMER_UP",
                 .backSound = "FLAMER_BACK", .interaction = "CREMEBRULEE", .onLift = [this] { lightBurner(); },
                 .onBack = [this] { stopSound("FLAMER_FLAME"); }, .onDrop = [this] { caramelise(); }},
            Drag{.catcher = "cr_egg", .part = "egg", .opens = &pan, .remark = "cr_bbt_need_egg", .liftSound = "EGG_UP", .backSound = "EGG_BACK",
                 .interaction = "FRYEGG", .onDrop = [] { eggBroken.set(); }},
            Drag{.catcher = "cr_mist", .part = "mist", .shadows = {"mist_patch"}, .liftSound = "LADLE_UP", .backSound = "LADLE_BACK",
                 .dropSound = "WAFFLE_FRY_ANIM", .interaction = "COOKWAFFLE", .step = 2, .onDrop = [this] { switchWaffleState(Waffle::Pouring); }});
        addRemarks({{"BB_3_HO_03", "CREMEBRULEE"}, {"BB_3_HO_04", "COOKWAFFLE"}, {"BB_3_HO_05", "FRYEGG"}});
        switchWaffleState(waffle == Waffle::Open || waffle == Waffle::Done ? waffle.get() : Waffle::Shut);
    }

    // The later the template, the further the cooking has got.
    void arrange() {
        if (templateNumber() < 2) return;
        for (const Flag& done : std::initializer_list<Flag>{microwave.saved, burnerUsed, brulee.saved}) done.set();
        if (templateNumber() < 3) return;
        for (const Flag& done : std::initializer_list<Flag>{doughPoured, butterDish.saved}) done.set();
        waffle.set(Waffle::Done);
    }

    void lightBurner() {
        const std::string flame = "FLAMER_FLAME", group = getCasualSoundGroup(flame);
        stopSound(flame);
        setCasualSoundVolume(group, flame, 0);
        playSound(flame);
        runCasualSoundAction(group, flame, FadeSoundTo::create(0.05f, 100, FadeSoundTo::LINEAR).get());
    }

    void caramelise() {
        burnerUsed.set();
        stopSound("FLAMER_FLAME");
        Node* burner = isMoving(&brulee) ? shown("burner_drag") : nullptr;
        if (burner && nodeOf("burner_drag_start")) burner->setPosition(nodeOf("burner_drag_start")->getPosition());
        play(burner, "action");
    }

    void switchWaffleState(Waffle state) {
        using enum Waffle;
        waffle.set(state == Shut ? Shut : state <= Open ? Open : Done);
        for (const char* node : {"light", "plate_handle_state2"}) setShown(node, state != Baking);
        for (const char* node : {"mist", "mist_patch"}) setShown(node, state <= Open);
        setShown("light_yellow", state == Baking);
        setShown("anim_lep", state == Pouring || state == Closing);
        setShown("anim_dough", state == Pouring);
        setShown("waffle2", state >= Baking && isHOCanBeTaken("waffle2"));
        setGatherable({"waffle2"}, state >= Ready);
        setTouchable("cr_waffle_iron", state == Shut && isTemplateHO("waffle2"));
        setTouchable("cr_mist", state == Open && isTemplateHO("waffle2"));
        setTouchable("cr_bbt_need_dough", state == Open);

        const auto to = [this](Waffle next) { return [this, next] { switchWaffleState(next); }; };
        switch (state) {
        case Shut: stand("anim_wafle", "idle_1"); break;
        case Opening: play("anim_wafle", "open").then(to(Open)); break;
        case Pouring:
            play("anim_lep", "action");
            play("anim_dough", "action").then(to(Closing));
            break;
        case Closing:
            play("anim_lep", "idle_1");
            play("anim_wafle", "close").then(to(Baking));
            break;
        case Baking: play("anim_wafle", "action").then(to(Done)); break;
        case Ready: break;
        case Open:
        case Done: stand("anim_wafle", "idle_2"); break;
        }
    }

    void onTap(Name catcher) override {
        if (catcher != "cr_waffle_iron" || !pay(Price::Interaction)) return;
        playSound("WAFFLE_MAKER_OPEN");
        switchWaffleState(Waffle::Opening);
        reportCustomHOInteractionMetric("COOKWAFFLE", 1);
    }

    void onSpineAnimTrackEvent(Name node, Name track, Name event) override {
        if (node == "anim_wafle" && track == "action" && event == "item") switchWaffleState(Waffle::Ready);
    }

    void onFound(Name object) override {
        if (object == "cinnamon_sticks" || object == "badyan") hide(object + "/" + object + "_patch");
        else if (object == "creme_brulee_ho") setSlotShown("creme_brulee_ho/anim_brulee", "shadow", false);
    }

    HintRules sceneHints() override {
        return {{isAnyLeft(microwave.holds), {"cr_microvave_closed"}, "OPEN_MICROVAEW_DOOR"},
                {isHOCanBeTaken("creme_brulee_ho"), {"burner", "cr_bbt_need_frying"}, "DRAG_BURNER_TO_CREMA_BRULEE"},
                {isHOCanBeTaken("waffle2"), {"cr_waffle_iron"}, "OPEN_WAFFLE_MAKER"},
                {isHOCanBeTaken("waffle2") && isEnabled("cr_mist"), {"mist", "cr_bbt_need_dough"}, "DRAG_BATTER_TO_WAFFLE"},
                {isHOCanBeTaken("butter"), {"cr_cap_oil"}, "OPEN_BUTTER_BOX"},
                {isHOCanBeTaken("scrambled_egg"), {"egg", "cr_bbt_need_egg"}, "DRAG_EGG_TO_PAN"}};
    }
};

const SceneLogic<HOKitchen> kitchenSearch{"HO_KITCHEN", {"TPL_1", "TPL_2", "TPL_3"}};
