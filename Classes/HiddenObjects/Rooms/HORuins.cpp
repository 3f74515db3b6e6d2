// The overgrown ruins. Shears clear the way to a crumbling wall, a stick the web over a pot; a barrel gives up its planks one by one.

#include "Classes/HiddenObjects/HORoom.h"

class HORuins : public HORoom {
    enum class Step { Ahead = 0, Done = 2 };
    enum class Niche { Overgrown = 0, Cleared = 2, Broken = 4 };
    enum class Planks { Three = 0, Two = 2, One = 4, None = 6 };

    static constexpr Saved<Niche> niche{"NICHE_STATE"};
    const Strings inNiche{"skull", "second_vial", "coins_x1", "world_map"};

    const Prop<Step> flowerbed{.saved = {"FLOWERBED_STATE"}, .skeleton = "anim_miraculus", .rests = {{Step::Ahead, "idle1"}, {Step::Done, "idle2_0"}},
                               .show = [this] { showFlowerbed(); }};
    const Prop<Step> sack{.saved = {"SACK_STATE"}, .skeleton = "anim_sack", .rests = {{Step::Ahead, "idle1"}, {Step::Done, "idle2"}}};
    const Prop<Step> leaf{.saved = {"SHEET_STATE"}, .skeleton = "anim_sheet", .rests = {{Step::Ahead, "idle_1"}, {Step::Done, "idle_2"}},
                          .show = [this] { showLeaf(); }};
    const Prop<Niche> bush{.saved = niche, .skeleton = "anim_bush", .rests = {{Niche::Overgrown, "idle1"}, {Niche::Cleared, "idle2"}, {Niche::Broken, "idle2"}},
                           .show = [this] { showNiche(); }};
    const Prop<Niche> wall{.saved = niche, .skeleton = "anim_door", .rests = {{Niche::Overgrown, "idle1"}, {Niche::Cleared, "idle1"}, {Niche::Broken, "idle2"}},
                           .show = [this] { showNiche(); }};
    const Prop<Planks> barrel{.saved = {"DESKS_STATE"}, .in = "cu_barell", .skeleton = "anim_clipper/anim_barrel",
                              .rests = {{Planks::Three, "idle1"}, {Planks::Two, "idle2"}, {Planks::One, "idle3"}, {Planks::None, "idle4"}},
                              .show = [this] { showBarrel(); }};
    const Prop<Step> web{.saved = {"WEB_STATE"}, .in = "cu_pot", .skeleton = "anim_clipper/anim_web", .rests = {{Step::Ahead, "idle1"}, {Step::Done, "idle2"}},
                         .show = [this] { showWeb(); }};
    const Prop<Step> bottle{.saved = {"BOTTLE_STATE"}, .in = "cu_bottle", .skeleton = "anim_clipper/anim_bottle",
                            .rests = {{Step::Ahead, "idle1"}, {Step::Done, "idle2"}}, .locks = true, .show = [this] { showBottle(); }};

    void onRoomOpened() override {
        arrange();
        add(flowerbed, barrel, bush, wall, leaf, web, sack, bottle);
        add(Drag{.catcher = "cr_garden_pruner", .part = "garden_pruner", .carried = "garden_pruner", .liftSound = "SHEARS_UP", .backSound = "SHEARS_BACK",
                 .dropSound = "SHEARS_CUT", .interaction = "OPENWALLSTASH", .onDrop = [this] { move(bush, Niche::Cleared, "action1"); }},
            Drag{.in = "cu_pot", .catcher = "cr_stick", .part = "wooden_stick", .carried = "wooden_stick", .liftSound = "STICK_UP",
                 .backSound = "STICK_BACK", .dropSound = "SPIDERWEB", .interaction = "CLEARWEB", .onDrop = [this] { move(web, Step::Done, "action1"); }});
        addDouble("stag_beetle", cu("anim_bug"));
        addRemarks({{"BB_11_HO_01", "OPENWALLSTASH"}, {"BB_11_HO_02", "CLEARWEB"}});
        loop("anim_frog", "action");
        playSound("FROG");
    }

    // The later the visit, the less is left to do.
    void arrange() {
        if (templateNumber() < 2) return;
        for (const Prop<Step>* prop : {&flowerbed, &sack, &web, &bottle}) prop->saved.set(Step::Done);
        if (templateNumber() < 3) return;
        niche.set(Niche::Broken);
        barrel.saved.set(Planks::None);
        if (templateNumber() == 4) leaf.saved.set(Step::Done);
    }

    void showFlowerbed() {
        setTouchable("cr_flowerbed", isAt(flowerbed, Step::Ahead));
        setGatherable({"miraculus"}, isAt(flowerbed, Step::Done));
    }

    void showLeaf() {
        setTouchable("cr_sheet", isAt(leaf, Step::Ahead) && isHOCanBeTaken("compass"), "GE_SWIPE");
        setGatherable({"compass"}, leaf.saved == Step::Done);
    }

    void showNiche() {
        setTouchable("cr_niche", isAnyLeft(inNiche) && niche != Niche::Broken && !isMoving(&bush));
        setTouchable("cr_garden_pruner", isAnyLeft(inNiche) && niche == Niche::Overgrown);
        setShown("garden_pruner", niche == Niche::Overgrown);
        setGatherable(inNiche, isAt(wall, Niche::Broken));
    }

    void showBarrel() {
        setTouchable(cu("cr_barell"), !isMoving(&barrel) && barrel.saved != Planks::None);
        setGatherable({"coins_x2", "dragon"}, isAt(barrel, Planks::None));
        if (isMoving(&barrel)) return;
        setShown("desks/desk_2", barrel.saved < Planks::One);
        setShown("desks/desk_3", barrel.saved < Planks::None);
    }

    void showWeb() {
        const bool isWhole = isAt(web, Step::Ahead);
        for (const char* catcher : {"cr_web", "cr_stick"}) setTouchable(cu(catcher), isWhole);
        setShown(cu("wooden_stick"), isWhole);
        setShown("stick", isWhole);
        setShown("web_anim_1", !isAt(web, Step::Done));
        setGatherable({"monkey", "stag_beetle"}, isAt(web, Step::Done));
    }

    void showBottle() {
        for (const char* catcher : {"cr_bottle", "cr_bbt"}) setTouchable(cu(catcher), isAt(bottle, Step::Ahead));
        setShown("empty_bottle", bottle.saved == Step::Done);
        setGatherable({"letter"}, isAt(bottle, Step::Done));
    }

    template <class State> void work(const Prop<State>& prop, Price price, State state, Name track, Name sound, Name interaction, int step = 1) {
        if (!pay(price)) return;
        playSound(sound);
        move(prop, state, track);
        reportCustomHOInteractionMetric(interaction, step);
    }

    void pullPlank() {
        const int plank = static_cast<int>(barrel.saved.get()) / 2 + 1;
        const std::string number = std::to_string(plank);
        work(barrel, Price::Multiple, static_cast<Planks>(plank * 2), "action_" + number, "WOODEN_PIECES" + number, "REMOVEPLANKS", plank);
    }

    void onTap(Name catcher) override {
        for (const Thing& tapped : {Thing(catcher), cu(catcher)}) stopHint(tapped);
        if (catcher == "cr_flowerbed") work(flowerbed, Price::Multiple, Step::Done, "action", "GRASS", "GETMIRAC");
        else if (catcher == "cr_cu_sack" && sack.saved == Step::Done) enter("cu_sack");
        else if (catcher == "cr_cu_sack") work(sack, Price::Interaction, Step::Done, "action1", "BAG_OPEN", "OPENSACK");
        else if (catcher == "cr_sheet") work(leaf, Price::Interaction, Step::Done, "action_1", "LEAF_MOVE", "LIFTLEAF");
        else if (catcher == "cr_niche" && niche == Niche::Overgrown) showIdleBBT("BB_11_HO_01");
        else if (catcher == "cr_niche") work(wall, Price::Interaction, Niche::Broken, "action1", "STONEWALL_BREAK", "OPENWALLSTASH", 3);
        else if (catcher == "cr_web") showIdleBBT("BB_11_HO_02");
        else if (catcher == "cr_bottle") work(bottle, Price::Interaction, Step::Done, "action1", "BOTTLE_CORK_REMOVE", "PULLCORK");
        else if (catcher == "cr_barell") pullPlank();
    }

    void onSpineAnimTrackEvent(Name node, Name track, Name event) override {
        if (node == "anim_door" && track == "action1" && event == "dust") play("anim_dust", "action1");
    }

    // The frog croaks once in every round of its track.
    void onSpineAnimTrackComplete(Name node, Name track) override {
        if (node != "anim_frog" || track != "action") return;
        stopSound("FROG");
        playSound("FROG");
    }

    bool isGenerateHitToOpenCU(Name closeup) override { return closeup != "CU_SACK" || sack.saved == Step::Done; }
    void onGenerateHitOverCONotForOpenCU(Name) override { generateInteractiveHintMetric("OPEN_SACK"); }

    HintRules sceneHints() override {
        return {{isHOCanBeTaken("miraculus"), {"cr_flowerbed"}, "REMOVE_LEAVES_NEAR_MIRACULUS"},
                {sack.saved == Step::Ahead, {"cr_cu_sack"}},
                {true, {"cr_sheet"}, "PUSH_BACK_BIG_LEAF"},
                {niche == Niche::Cleared, {"cr_niche"}, "BREAK_RUINED_WALL"},
                {true, {"cr_garden_pruner", "anim_bush"}, "DRAG_GARDEN_SHEARS_TO_GREENES"}};
    }

    HintRules closeupHints(Name) override {
        return {{isHOCanBeTaken("letter"), {"cr_bottle"}, "REMOVE_BOTTLE_CORK"},
                {true, {"cr_barell"}, "REMOVE_DESKS_IN_BARREL"},
                {true, {"cr_stick", "cr_web"}, "DRAG_STICK_TO_WEB"}};
    }
};

const SceneLogic<HORuins> ruinsSearch{"HO_RUINS", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
