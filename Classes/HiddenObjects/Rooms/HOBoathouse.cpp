// The boat's cockpit: a glove compartment, a case with a crank, a torn picture. In close-ups the dashboard with its engine, compass and dial,
// a box of fishing tools, and a magazine of three pages.

#include "Classes/HiddenObjects/HORoom.h"
#include "Classes/Nodes/QVTutorialArrow.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Sessions/GameCloseup.h"
#include "engine/actions/Instants.h"

class HOBoathouse : public HORoom {
    enum class Engine { KeyOut = 0, Running = 3, Off = 4 };
    enum class Page { One = 0, Two = 2, Three = 5 };

    static constexpr Saved<Engine> engineState{"ENGINE_STATE"};
    static constexpr Flag needleSet{"COMPASS_GATHERED"}, thirdIsNew{"TPL3_FIRST_INIT", true}, arrowWasPlayed{"FIRST_TUTORIAL_ARROW_PLAY"}, hasLeafed{"MAG_GE_SWIPE_TUTORIAL_ENDED"};
    static constexpr float firstArrowPause = 0.5f, arrowPause = 3;

    const std::string dashboard = "cu_dashboard";
    const Lid::Tracks tracks{.opening = "action_1", .closing = "action_2"};
    const Lid gloveBox{.saved = {"GLOVE_BOX_OPENED"}, .skeletons = {"anim_compartment"}, .tracks = tracks, .opener = "cr_glove_compartment_op",
                       .closer = "cr_glove_compartment_cl", .holds = {"gear_1", "wire_cutters"}, .hides = {"travel_stickers_1"}, .atOnce = true};
    Lid centralCase{.saved = {"C_CASE_OPENED"}, .skeletons = {"anim_roll"}, .tracks = tracks, .holds = {"shark", "ship_3"}, .atOnce = true,
                    .works = [this] { return templateNumber() > 1; }};
    Lid picture{.saved = {"OCEAN_PIC_GATHERED"}, .skeletons = {"anim_picture"}, .tracks = tracks, .holds = {"ocean_picture"},
                .works = [this] { return isHOCanBeTaken("ocean_picture"); }};

    Lid compass{.saved = needleSet, .in = dashboard, .skeletons = {"anim_arrow"}, .tracks = tracks, .holds = {"compass"},
                .works = [this] { return isHOCanBeTaken("compass"); }, .show = [this] { showCompass(); }};
    Lid dial{.saved = {"DIAL_OPENED"}, .in = dashboard, .skeletons = {"anim_cap"}, .tracks = tracks, .opener = "cr_dial", .price = Price::Interaction,
             .holds = {"gear_3"}, .works = [this] { return templateNumber() == 3; }, .show = [this] { setShown("cup_patch", !dial.saved); }};
    const Lid toolBox{.saved = {"FISH_TOOLS_OPENED"}, .in = "cu_fishing_tools", .skeletons = {"anim_clipper/anim_tools"}, .tracks = tracks,
                      .opener = "cr_fish_tools_op", .closer = "cr_fish_tools_cl", .holds = {"treble_hook", "goldfish", "multitool", "fishline"},
                      .hides = {"led_light", "travel_stickers_3", "gear_4", "shrimp"}, .atOnce = true, .show = [this] { showToolBox(); }};
    const Prop<Page> magazine{.saved = {"MAGAZINE_STATE"}, .in = "cu_travel_magazine", .skeleton = "anim_clipper/anim_magazine",
                              .rests = {{Page::One, "idle_1"}, {Page::Two, "idle_2"}, {Page::Three, "idle_3"}}, .show = [this] { showMagazine(); }};
    const Strings onPageOne{"moray", "ship_2"}, onPageTwo{"backpack", "jet_ski"}, onPageThree{"lion", "lotus"};
    bool isKeyTurning_ = false, isEngineStarting_ = false;

    void onRoomOpened() override {
        const int number = templateNumber();
        centralCase.saved.initially = number > 2;
        picture.saved.initially = isAbsent("ocean_picture");
        compass.saved.initially = number > 3 || isAbsent("compass");
        dial.saved.initially = number > 3;
        if (number == 3 && thirdIsNew) {
            thirdIsNew.set(false);
            toolBox.saved.set();
        }

        add(gloveBox, centralCase, picture, compass, dial, toolBox, magazine);
        add(Drag{.catcher = "cr_handle_drag", .part = "handle", .opens = &centralCase, .remark = "cr_central_case_bbt", .liftSound = "CRANK_UP",
                 .backSound = "CRANK_BACK"},
            Drag{.catcher = "cr_ocean_picture_dragger", .part = "ocean_picture_piece", .carried = "ocean_picture_drag", .opens = &picture,
                 .remark = "cr_ocean_picture_bbt", .liftSound = "PICTURE_PIECE_UP", .backSound = "PICTURE_PIECE_BACK"},
            Drag{.in = dashboard, .catcher = "cr_c_arrow_dragger", .part = "compass_arrow", .opens = &compass, .remark = "cr_c_arrow_bbt",
                 .liftSound = "ARROW_UP", .backSound = "ARROW_BACK", .dropSound = "ARROW_INSERT"},
            Drag{.in = dashboard, .catcher = "cr_key_dragger", .part = "key_st1", .carried = "key_drag", .liftSound = "KEY_ENGINE_UP",
                 .backSound = "KEY_ENGINE_BACK", .onDrop = [this] { insertKey(); }});
        if (number == 1) hide("handle");
        whenOpened(dashboard, [this] {
            if (templateNumber() > 2 && engineState == Engine::KeyOut) engineState.set(Engine::Off);
            showEngine();
        });
        showEngine();
        addDoubles();
    }

    void addDoubles() {
        addDouble("lobster", "anim_lobster");
        addDouble("depth_sounder", "anim_sounder");
        addDouble("ocean_picture", "anim_picture");
        // Once it is whole, it is there only to be found.
        if (picture.saved && isTrashHO("ocean_picture")) hide("anim_picture");
        addDouble("gear_1", "anim_compartment", {"gear _shadow"});
        addDouble("travel_stickers_1", "anim_compartment", {"travel_stickers_shadow"});
        addDouble("wire_cutters", "anim_compartment", {"wire_cutters_shadow"});

        const Thing tools = cu(toolBox.skeletons.front()), pages = cu(magazine.skeleton);
        addDouble("red_bulb", cu("anim_key"), {"red_bulb_light"});
        addDouble("propeller", cu("anim_key"), {"icon"});
        for (Name tool : {"treble_hook", "goldfish", "multitool"}) addDouble(tool, tools, {tool + "_shadow"});
        addSlots("fishline", tools, {"fishline_shadow_1", "fishline_shadow_2"});
        addDouble("jet_ski", pages, {"jet_ski_patch_p15"});
        for (Name object : {"backpack", "lion", "lotus"}) addDouble(object, pages, {object});
    }

    void onTap(Name catcher) override {
        if (catcher == "cr_engine_on" && pay(Price::Interaction)) startEngine();
        else if (catcher == "cr_next_page") leaf(true);
        else if (catcher == "cr_prev_page") leaf(false);
    }

    void onFound(Name object) override {
        if (object != "compass") return;
        show(cu("compass/compass_arrow"));
        hide(cu("anim_arrow"));
    }

    void onAllHiddenObjectsTaken() override {
        if (engineState == Engine::Running) engineState.set(Engine::Off);
        arrowWasPlayed.set(false);
        hasLeafed.set(false);
        if (templateNumber() != 1) return;
        PlayerProfile::getInstance().setSceneMode("BOATHOUSE", "CH18_NIGHT");
        PlayerProfile::getInstance().setSceneMode("DOCKS", "CH18_STORM_NIGHT");
    }

    // --- The dashboard

    void showEngine() {
        const bool isKeyOut = engineState == Engine::KeyOut, isMoving = isKeyTurning_ || isEngineStarting_;
        const bool runs = engineState == Engine::Running && !isKeyTurning_;
        setGatherable({"propeller", "red_bulb"}, runs);
        for (const char* catcher : {"cr_key_dragger", "cr_key_bbt_button", "cr_key_bbt_display", "cr_key_nest"})
            setTouchable(cu(catcher), isKeyOut && templateNumber() > 1);
        setTouchable(cu("cr_engine_on"), engineState == Engine::Off);
        if (isMoving) return;

        loop(cu("anim_key"), {{isKeyOut, "idle_1"}, {runs, "idle_3"}, {true, "idle_2"}});
        for (const Thing& node : {cu("key_st1"), cu("grey_bulb"), Thing("grey_bulb")}) setShown(node, isKeyOut);
        setShown("icons", runs);
        setShown("propeller", runs && isToBeSeen("propeller"));
        // With the key in and the engine off, its view says whether it is lit.
        if (isKeyOut || runs) setShown("red_bulb", runs && isToBeSeen("red_bulb"));
    }

    void insertKey() {
        engineState.set(Engine::Running);
        isKeyTurning_ = true;
        showEngine();
        play(cu("anim_key"), "action_1").then([this] { startEngine(); });
    }

    void startEngine() {
        engineState.set(Engine::Running);
        isEngineStarting_ = true;
        showEngine();
        play(cu("anim_key"), "action_2").then([this] {
            isKeyTurning_ = isEngineStarting_ = false;
            showEngine();
        });
    }

    void showCompass() {
        const bool isRepaired = needleSet || templateNumber() > 3;
        setShown("arrow_cu", !isRepaired);
        if (isRepaired) show("compass/arrow_cu_2");
        if (isMoving(&compass)) return;
        const bool isGone = compass.saved && !isHOCanBeTaken("compass");
        setShown(cu("compass_patch"), !compass.saved);
        setShown(cu("compass"), !isGone);
        if (isGone) loop(cu("anim_arrow"), "idle_1");
    }

    // --- The tool box and the magazine

    void showToolBox() {
        setShown("cu_fishing_tools_op", toolBox.saved);
        setShown("cu_fishing_tools_cl", !toolBox.saved);
    }

    void showMagazine() {
        const Page page = magazine.saved;
        const std::tuple<Page, const char*, const Strings&> pages[]{
            {Page::One, "cu_travel_magazine_cl", onPageOne}, {Page::Two, "cu_travel_magazine_op", onPageTwo}, {Page::Three, "cu_travel_magazine_op_2", onPageThree}};
        for (const auto& [each, inScene, objects] : pages) {
            setShown(inScene, each == page);
            setGatherable(objects, each == page);
        }
        setTouchable(cu("cr_prev_page"), page != Page::One && !isMoving(&magazine));
        setTouchable(cu("cr_next_page"), page != Page::Three && !isMoving(&magazine));
    }

    void leaf(bool forwards) {
        hasLeafed.set();
        interruptAllHints();
        if (magazine.saved == Page::Two) move(magazine, forwards ? Page::Three : Page::One, forwards ? "action_2" : "action_1b");
        else move(magazine, Page::Two, forwards ? "action_1" : "action_2b");
    }

    void onCloseupOpened(Name name, GameCloseup* closeup) override {
        HORoom::onCloseupOpened(name, closeup);
        if (name != magazine.in) return;
        hasLeafed.set(false);
        playMagazineTutorailArrow(once(arrowWasPlayed) ? firstArrowPause : arrowPause);
    }

    // Again and again, until a page is turned or the close-up goes.
    void playMagazineTutorailArrow(float delay) {
        if (!getCU()) return;
        getCU()->runActionAfter(engine::call([this] {
            auto* arrow = nodeOf<QVTutorialArrow>(cu(magazine.saved == Page::Three ? "tutorial_swipe_arrow_r" : "tutorial_swipe_arrow_l"));
            if (hasLeafed || !arrow) return;
            arrow->play();
            playMagazineTutorailArrow(arrow->getMoveTime() + arrowPause);
        }), delay);
    }

    // --- Hints. What goes to and fro is asked to only for what is on the list.

    HintRules sceneHints() override {
        return {{isAnyListed(gloveBox.holds), {"cr_glove_compartment_op"}, "OPEN_GLOVE_COMPARTMENT"},
                {isAnyListed(gloveBox.hides), {"cr_glove_compartment_cl"}, "CLOSE_GLOVE_COMPARTMENT"},
                {isAnyLeft(centralCase.holds), {"cr_handle_drag", "cr_central_case_bbt"}, "USE_HANDLE"},
                {isAnyLeft(picture.holds), {"cr_ocean_picture_dragger", "cr_ocean_picture_bbt"}, "GATHER_PICTURE"}};
    }

    HintRules closeupHints(Name closeup) override {
        if (closeup == magazine.in)
            return {{isAnyListed(onPageOne) || (isAnyListed(onPageTwo) && magazine.saved == Page::Three), {"cr_prev_page"}, "MAG_PREV_PAGE"},
                    {isAnyListed(onPageTwo) || isAnyListed(onPageThree), {"cr_next_page"}, "MAG_NEXT_PAGE"}};
        if (closeup == toolBox.in)
            return {{isAnyListed(toolBox.holds), {"cr_fish_tools_op"}, "OPEN_FISH_TOOLS"},
                    {isAnyListed(toolBox.hides) && isOpen(toolBox), {"hint_fish_tools_cl"}, "CLOSE_FISH_TOOLS", HintRule::MarksPlace}};
        if (closeup != dashboard) return {};
        const bool needsEngine = isAnyLeft({"red_bulb", "propeller"});
        return {{needsEngine, {"cr_key_dragger", "cr_key_nest"}, "USE_BOAT_KEY"},
                {needsEngine, {"cr_engine_on"}, "TURN_ENGINE_ON"},
                {isHOCanBeTaken("compass"), {"cr_c_arrow_dragger", "cr_c_arrow_bbt"}, "REPAIR_COMPASS"},
                {isHOCanBeTaken("gear_3"), {"cr_dial"}, "MOVE_DIAL"}};
    }
};

const SceneLogic<HOBoathouse> boathouseSearch{"HO_BOATHOUSE", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
