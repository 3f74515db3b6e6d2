// The starship suite. A planet holds the books up; scissors open the hat box, tape mends the poster, and the light shows a wolf on the table.

#include "Classes/HiddenObjects/HORoom.h"
#include "Classes/Nodes/QVCatcherNode.h"

class HOStarshipSuite : public HORoom {
    // That the books have moved is only read: progress may bring it along.
    static constexpr Flag booksMoved{"BOOKS_MOVED"}, lightOn{"LIGHT_TURNED_ON"};
    static constexpr const char* posterSkeleton = "anim_poster_clipper/anim_poster";

    Lid box{.saved = {"BOX_OPENED"}, .skeletons = {"anim_box"}, .openSound = "BOX_CUT", .holds = {"hat"},
            .works = [this] { return isTemplateHO("hat"); }};
    Lid poster{.saved = {"POSTER_FIXED"}, .in = "cu_posters", .skeletons = {posterSkeleton}, .tracks = {.opening = "action_2"},
               .openSound = "TEAR_FIX", .holds = {"battery"}, .works = [this] { return isTemplateHO("battery"); }, .show = [this] { showPoster(); }};
    const Lid cosmeticCase{.saved = {"COSMETIC_BAG_OPENED"}, .in = "cu_table", .skeletons = {"anim_case"}, .opener = "cr_open_case",
                           .openSwipe = "GE_SWIPE", .price = Price::Interaction, .openSound = "HAIRBRUSH_PURSE_OPEN", .holds = {"hairbrush"},
                           .atOnce = true, .interaction = "OPENBAG", .works = [this] { return isTemplateHO("hairbrush"); }, .show = [this] { showCase(); }};

    void onRoomOpened() override {
        setAsideUnlessAskedFor("hat", box.saved);
        setAsideUnlessAskedFor("battery", poster.saved);
        if (isAbsent("hairbrush")) cosmeticCase.saved.set();
        add(box, poster, cosmeticCase);
        // Where they have nothing to do, scissors and tape just lie about.
        if (isTemplateHO("hat"))
            add(Drag{.catcher = "cr_scissors", .part = "scissors", .opens = &box, .remark = "cr_straw_hat", .liftSound = "SCISSORS_UP",
                     .backSound = "SCISSORS_BACK", .interaction = "CUTRIBBON"});
        else disable("cr_scissors", "cr_straw_hat");
        if (isTemplateHO("battery"))
            add(Drag{.in = "cu_posters", .catcher = "cr_duck_tape", .part = "duck_tape", .opens = &poster, .remark = "cr_broken",
                     .liftSound = "DUCT_TAPE_UP", .backSound = "DUCT_TAPE_BACK", .interaction = "FIXPICTURE"});
        addRemarks({{"BB_3_HO_01", "CUTRIBBON"}, {"BB_3_HO_02", "FIXPICTURE"}});
        setCUStateFunc("cu_table", [this] { showLight(); });
        setCUStateFunc("cu_handbag", [this] { showHandbag(); });
        showBooks(booksMoved || !isToBeSeen("planet_1"));
        showLight();
    }

    void showBooks(bool moved) {
        stand("anim_books", moved ? "idle_3" : "idle_2");
        setShown("galaxy", moved && isToBeSeen("galaxy"));
        setGatherable({"galaxy"}, moved);
    }

    void showPoster() {
        setShown("poster_broken", !poster.saved);
        if (!checkCUName("cu_posters")) return;
        if (isHOCanBeTaken("battery") && !poster.saved) hide(cu("battery"));
        if (isTrashHO("battery") && isTemplateHO("planet_4") && isTemplateHO("flag")) loop(cu(posterSkeleton), "idle_2");
    }

    void showCase() {
        if (isOpen(cosmeticCase)) show("case_open");
        if (!checkCUName("cu_table")) return;
        const bool isForWolf = isTemplateHO("wolf") && !isTemplateHO("hairbrush");
        setSlotShown(cu("anim_case"), "brush", isToBeSeen("hairbrush") && !isForWolf);
        if (isTrashHO("hairbrush") && !isForWolf) loop(cu("anim_case"), "idle_1");
        if (isHOCanBeTaken("hairbrush")) setShown(cu("clip_cu_table/hairbrush"), isOpen(cosmeticCase));
    }

    void showLight() {
        setShown("light", lightOn);
        setShown("switch_on", lightOn);
        setGatherable({"wolf"}, lightOn);
        if (!checkCUName("cu_table")) return;
        enable(cu("cr_light"));
        setShown(cu("light_on"), lightOn);
        setShown(cu("light_off"), !lightOn);
        if (lightOn && isHOCanBeTaken("wolf")) show(cu("wolf"));
    }

    void showHandbag() {
        for (const std::string object : {"planet_3", "paper_plane_3"}) setShown(cu(object + "_patch"), isToBeSeen(object));
    }

    void onCloseupCatcherClickDown(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override {
        HORoom::onCloseupCatcherClickDown(name, closeup, catcher, touch, event);
        if (catcher->checkCatcherName("cr_light")) switchLight();
    }

    void switchLight() {
        lightOn.set(!lightOn);
        stopHint(cu("cr_light"));
        playSound("LIGHT_TOGGLE");
        reportCustomHOInteractionMetric("LIGHTSWITCH", lightOn ? 1 : 2);
        hide(cu(lightOn ? "light_off" : "light_on"));
        Node* coming = shown(cu(lightOn ? "light_on" : "light_off"));
        if (coming) coming->setOpacity(0);
        act(coming, "turn_on").then([this] { showLight(); });
    }

    void onTap(Name catcher) override {
        if (catcher == "cr_straw_hat") {
            playSound("FEDORA_LOCKED");
            showIdleBBT("BB_3_HO_01");
            act("interactive_straw_hat", "play_shake");
        } else if (catcher == "cr_broken") {
            playSound("TEAR_TOUCH");
            showIdleBBT("BB_3_HO_02");
            play(cu(posterSkeleton), "action_1").thenLoop("idle_1");
        }
    }

    void onCloseupClosed(Name name, GameCloseup* closeup) override {
        HORoom::onCloseupClosed(name, closeup);
        if (name == "cu_posters") stopSound("TEAR_FIX");
    }

    void onFound(Name object) override {
        if (object == "planet_1") moveBooks();
        else if (object == "battery") show(cu("battery"));
        else if (object == "planet_3" || object == "paper_plane_3") showHandbag();
        if (object != "hairbrush") return;
        setSlotShown(cu("anim_case"), "brush", false);
        show(cu("clip_cu_table/hairbrush"));
    }

    void moveBooks() {
        playSound("BOOK_MOVE");
        setShown("galaxy", isToBeSeen("galaxy"));
        play("anim_books", "action_2").then([this] { showBooks(true); });
    }

    HintRules sceneHints() override { return {{isHOCanBeTaken("hat"), {"cr_scissors", "cr_straw_hat"}, "DRAG_SCISSORS_TO_BOX"}}; }

    HintRules closeupHints(Name) override {
        return {{isHOCanBeTaken("battery"), {"cr_duck_tape", "cr_broken"}, "DRAG_DUCK_TAPE_TO_POSTER"},
                {isHOCanBeTaken("hairbrush"), {"cr_open_case"}, "OPNE_HAIRBRUSH_BAG"},
                {isHOCanBeTaken("wolf") && !lightOn, {"cr_light"}, "SWITCH_LIGHT"}};
    }
};

const SceneLogic<HOStarshipSuite> starshipSuiteSearch{"HO_STARSHIP_SUITE", {"TPL_1", "TPL_2", "TPL_3"}};
