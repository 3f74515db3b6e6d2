// The sunken boat. A crab leaves the fishing box for a shell; a window gives way to the second blow; four spigots are to be set right,
// and a display counts those that are; one of three oysters has a pearl.

#include "Classes/HiddenObjects/HORoom.h"
#include "Classes/Nodes/QVCatcherNode.h"

class HOUnderwater : public HORoom {
    enum class Position { Closed = 0, Open = 2 };
    struct Spigot {
        Prop<Position> prop;
        std::string catcher;
        Position right;
        int step;
        std::string hint;
    };

    static constexpr Flag portholeArranged{"PORTHOLE_INITED"}, hatchArranged{"HATCH_INITED"}, portholeBubbled{"FIRST_OPENED"}, spigotTried{"SWITCHED_FIRST"};
    // The objects that swim or sway, and the skeletons that do it for them.
    static constexpr std::pair<const char*, const char*> swimmers[] = {
        {"boat_fender", "anim_fender"},  {"lifevest", "anim_life_vest"},    {"lifebuoy", "anim_lifebuoy"}, {"turtle", "anim_turtle"},
        {"clownfish", "anim_clownfish"}, {"pufferfish", "anim_pufferfish"}, {"seahorse", "anim_seahorse"}};

    const Lid crab{.saved = {"CRABS_HOME_FINDED"}, .skeletons = {"anim_crab"}, .tracks = {"idle1", "action2", "idle2"}, .openSound = "CRAB_MOVE",
                   .show = [this] { showCrab(); }};
    const Lid box{.saved = {"BOX_OPENED"}, .skeletons = {"anim_box"}, .tracks = {"idle1", "action", "idle2"}, .opener = "cr_box",
                  .price = Price::Interaction, .openSound = "FISHING_BOX_OPEN", .holds = {"fishing_reel"},
                  .works = [this] { return isOpen(crab) || isCrabBehindBox_; }, .onMove = [this](bool) { reportCustomHOInteractionMetric("FISHINGCASE", 3); }};
    const Lid porthole{.saved = {"PORTHOLE_OPENED"}, .skeletons = {"anim_hatch"}, .tracks = {.opening = "action_1", .closing = "action_2"},
                       .opener = "cr_porthole_open", .closer = "cr_porthole_close", .closeSound = "HATCH_SMALL_CLOSE", .atOnce = true,
                       .leadsTo = "cu_porthole", .interaction = "PORTHOLE", .onMove = [this](bool opens) { if (opens) letAirOut(); }};
    const Lid hatch{.saved = {"HATCH_OPENED"}, .skeletons = {"anim_cap"}, .tracks = {"idle1", "action_1", "idle2", "action_2"}, .opener = "cr_tech_open",
                    .closer = "cr_tech_close", .openSound = "HATCH_BIG_OPEN", .closeSound = "HATCH_BIG_CLOSE", .atOnce = true,
                    .leadsTo = "cu_technical_comp", .interaction = "PANELCOVER"};
    const Lid crack{.saved = {"WINDOW_FIRST_TAPPED"}, .skeletons = {"anim_window"}, .tracks = {"idle1", "action1", "idle2"}, .openSound = "GLASS_BREAK_1",
                    .onMove = [this](bool) { play("anim_bubbles_window_z12", "action_hatch"); }, .show = [this] { showWindow(); }};
    const Lid window{.saved = {"WINDOW_BROKEN"}, .skeletons = {"anim_window"}, .tracks = {"", "action2", "idle3"}, .openSound = "GLASS_BREAK_2",
                     .holds = {"megaphone"}, .show = [this] { showWindow(); }};

    const std::array<Spigot, 4> spigots{{{spigot("anim_spigot_0", Position::Closed), "cr_spigot_0", Position::Open, 3, "USE_CENTER_SWITCH"},
                                         {spigot("anim_spigot_1", Position::Closed), "cr_spigot_1", Position::Open, 4, "USE_LOWER_SWITCH"},
                                         {spigot("anim_spigot_2", Position::Open), "cr_spigot_2", Position::Closed, 2, "USE_LEFT_SWITCH"},
                                         {spigot("anim_spigot_3", Position::Closed), "cr_spigot_3", Position::Closed, 1, "USE_RIGHT_SWITCH"}}};
    const Lid leftOyster = oyster("anim_shell_1", 1, "action", "CLAM_OPEN_LEFT");
    const Lid middleOyster = oyster("anim_shell_2", 2, "action1", "CLAM_OPEN_MIDDLE");
    const Lid pearlOyster = oyster("anim_shell_3", 3, "action", "CLAM_OPEN_RIGHT", [this] { showPearl(); });
    bool isCrabBehindBox_ = false;
    std::string swiped_; // the catcher, until the finger lifts

    Prop<Position> spigot(const char* name, Position initially) {
        return {.saved = {name, initially}, .in = "cu_technical_comp", .skeleton = name, .rests = {{Position::Closed, "idle1"}, {Position::Open, "idle2"}},
                .locks = true, .show = [this] { updateDepressState(); }};
    }

    Lid oyster(const char* name, int number, Name opening, Name sound, Then show = {}) {
        return {.saved = {name}, .in = "cu_cozy_little_cave", .skeletons = {std::string("anim_clipper/") + name}, .tracks = {"idle1", opening, "idle2"},
                .opener = "cr_oyster_" + std::to_string(number), .price = Price::Multiple, .openSound = sound, .locks = true,
                .onMove = [this, number](bool) { reportCustomHOInteractionMetric("SHELLS", number); }, .show = std::move(show)};
    }

    void onRoomOpened() override {
        arrange();
        add(crab, box, porthole, hatch, crack, window, leftOyster, middleOyster, pearlOyster);
        for (const Spigot& each : spigots) add(each.prop);
        add(Drag{.catcher = "cr_shell", .part = "shell", .carried = "shell", .opens = &crab, .remark = "cr_crab", .to = {"DEST"}, .liftSound = "SHELL_UP",
                 .backSound = "SHELL_BACK", .interaction = "FISHINGCASE"});

        for (const auto& [object, skeleton] : swimmers) {
            addDouble(object, skeleton);
            addDouble(object, cu(std::string("anim_clipper/") + skeleton));
        }
        addDouble("fishing_reel", "anim_box", {"katushka"});
        addDouble("mermaid", "anim_flag", {"mermaid"});
        addRemarks({{"BB_10_HO_1", "FISHINGCASE"}});

        whenOpened("cu_technical_comp", [this] { for (const Spigot& each : spigots) setTouchable(cu(each.catcher), templateNumber() == 1); });
        whenOpened("cu_hull", [this] { act(cu("anim_clipper/light_cp"), "run"); });
        setShown("patch_cu_cave", templateNumber() == 1);
        runEnvironmentalAnimations();
    }

    void arrange() {
        if (templateNumber() == 1) return;
        if (once(portholeArranged)) leaveOpen(porthole);
        if (once(hatchArranged)) leaveOpen(hatch);
        leaveOpen(crab, box, crack, window);
        for (const Spigot& each : spigots) each.prop.saved.set(each.right);
        if (templateNumber() >= 3) leaveOpen(leftOyster, middleOyster, pearlOyster);
    }

    void runEnvironmentalAnimations() {
        act("light", "run_all");
        passBy("anim_blue_fish", "animation", 5);
        passBy("anim_fishes", "animation", 3);
        passBy("anim_bubbles_z12", "action_z12", 5);
        passBy("anim_bubbles_z8", "action_z8", 2);
    }

    // Again and again, with a pause between.
    void passBy(const char* skeleton, const char* track, float pause) {
        if (Playing passing = play(skeleton, track); passing.seconds() > 0)
            passing.then([=, this] { runAfter(pause, [=, this] { passBy(skeleton, track, pause); }); });
    }

    // --- The crab, the porthole and the window

    void showCrab() {
        setTouchable("cr_crabs_shell", isOpen(crab));
        setTouchable(box.opener, box.works() && isShut(box));
    }

    void pokeCrab() {
        for (const char* catcher : {"cr_crab", "cr_shell", "cr_crabs_shell"}) setTouchable(catcher, false);
        playSound(crab.saved ? "CRAB_HIDE" : "CRAB_STAY");
        if (!crab.saved) showIdleBBT("BB_10_HO_1");
        play("anim_crab", crab.saved ? "action3" : "action1").then([this] { update(crab); });
    }

    void onSpineAnimTrackEvent(Name node, Name track, Name event) override {
        if (node != "anim_crab" || track != "action2" || event != "drop_behind_box") return;
        if (const Node* front = nodeOf("anim_box")) nodeOf("anim_crab")->setLocalZ(front->getLocalZ() - 1);
        isCrabBehindBox_ = true;
        update(box);
    }

    void letAirOut() {
        if (templateNumber() != 1 || !once(portholeBubbled)) return playSound("HATCH_SMALL_NO_BUBBLES");
        play("anim_bubbles_hatch", "action_hatch");
        play("anim_bubbles_hatch_2", "action_z8");
        playSound("HATCH_SMALL_OPEN");
    }

    void showWindow() { setTouchable("cr_broken_window", !isMoving(&crack) && isShut(window)); }

    void strikeWindow() {
        reportCustomHOInteractionMetric("BREAKGLASS", crack.saved ? 2 : 1);
        move(crack.saved ? window : crack, true);
    }

    // --- The close-ups

    // The display follows when the spigots are at rest. It works on the first dive only; later it stays as its view has it.
    void updateDepressState() {
        if (std::ranges::any_of(spigots, [this](const Spigot& each) { return isMoving(&each.prop); })) return;
        const int count = std::ranges::count_if(spigots, [](const Spigot& each) { return each.prop.saved == each.right; });
        const bool works = templateNumber() == 1, isFour = works && count == 4;
        for (int digit = 0; works && digit < 4; ++digit) setShown(cu(std::to_string(digit)), digit == count);
        setShown(cu("four"), isFour && isToBeSeen("four"));
        setGatherable({"four"}, isFour);
    }

    void turnSpigot(Name catcher) {
        const auto spigot = std::ranges::find(spigots, catcher, &Spigot::catcher);
        if (spigot == spigots.end() || isMoving(&spigot->prop)) return;
        if (once(spigotTried)) showIdleBBT("BB_10_HO_2");
        const bool opens = spigot->prop.saved == Position::Closed;
        stopHint(cu(spigot->prop.skeleton));
        playSound("SWITCH");
        move(spigot->prop, opens ? Position::Open : Position::Closed, opens ? "action1" : "action2");
        reportCustomHOInteractionMetric("SWITCHES", spigot->step);
    }

    void showPearl() {
        setGatherable({"pearl"}, isOpen(pearlOyster));
        setShown(cu("pearl"), isOpen(pearlOyster) && isHOCanBeTaken("pearl"));
        if (isOpen(pearlOyster) && !isHOCanBeTaken("pearl")) emptyOyster();
        if (pearlOyster.saved) stopHint(cu("anim_clipper/anim_shell_3"));
    }

    void emptyOyster() {
        for (const char* slot : {"Pearl", "pearl_s"}) setSlotShown(cu("anim_clipper/anim_shell_3"), slot, false);
    }

    // --- The player

    void onTap(Name catcher) override {
        if (catcher == "cr_crab" || catcher == "cr_crabs_shell") pokeCrab();
        else if (catcher == "cr_broken_window" && pay(Price::Multiple)) strikeWindow();
        else if (catcher == "cr_cu_hull" && isCUHullEnabled()) enter("cu_hull");
        else turnSpigot(catcher);
    }

    bool isCUHullEnabled() const { return isAnyListed({"fishing_rod", "glasses", "hat_2", "shark", "paddle", "flippers", "pepper_spray"}); }
    void showHull() { setTouchable("cr_cu_hull", isCUHullEnabled()); }
    void onHiddenObjectSetRecorded(Name) override { showHull(); }
    void onFound(Name object) override {
        showHull();
        if (object == "pearl") emptyOyster();
    }

    void onSwipe(Name catcher, Name) override {
        swiped_ = catcher;
        onTap(catcher);
    }

    // A finger that slips off a spigot turns it too; one that has swiped it only lifts.
    void onCloseupCatcherClickCanceled(Name, GameCloseup*, QVCatcherNode* catcher, Touch*, Event*) override {
        if (catcher && std::exchange(swiped_, {}) != catcher->getName()) turnSpigot(catcher->getName());
    }

    HintRules sceneHints() override {
        const bool needsReel = isHOCanBeTaken("fishing_reel");
        return {{isCUEnabled("cu_technical_comp"), {"cr_tech_open"}, "OPEN_COMPARTMENT_DOOR"},
                {isCUEnabled("cu_porthole"), {"cr_porthole_open"}, "OPEN_HATCH_DOOR"},
                {needsReel, {"cr_shell", "cr_crab"}, "DRAG_SHELL_TO_CRAB"},
                {needsReel, {"cr_box"}, "OPEN_BOX"},
                {true, {"cr_broken_window"}, "BREAK_GLASS_IN_YACHT"}};
    }

    HintRules closeupHints(Name) override {
        HintRules rules{{isHOCanBeTaken("pearl") && isShut(pearlOyster), {"anim_clipper/anim_shell_3"}, "OPEN_RIGHT_SHELL"}};
        for (const Spigot& each : spigots) rules.push_back({each.prop.saved != each.right, {each.prop.skeleton}, each.hint});
        return rules;
    }
};

const SceneLogic<HOUnderwater> underwaterSearch{"HO_UNDERWATER", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
