// The potting bench. A daisy is planted, a lantern lit and a pot broken; two of three signs have a vegetable on their other side.

#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/HiddenObjects/HORoom.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"

class HOGreenhouse : public HORoom {
    static constexpr Flag arranged{"TPL_INITED"};

    const Lid daisy = job("FLOWER_PLANTED", "daisy_pot/anim_pot", "daisy_pot", "DAISY_POTTING_ANIMATION");
    const Lid lantern = job("LANTERN_ALIGHT", "lantern/anim_lantern", "lantern", "LANTERN_LIGHT_ANIM");
    Lid onionPot = job("POT_BROKEN", "onion_pot/anim_onion", "onion", "HAMMER_HITS_POT");
    const Lid cucumberSign = sign(1, {"TABLE_1_FRONT"}, "cucumber");
    const Lid beetSign = sign(2, {"TABLE_2_FRONT"}, "beet");
    const Lid carrotSign = sign(3, {"TABLE_3_FRONT", true}, "carrot");

    // What a tool does once, to make the object.
    Lid job(const char* saved, Name skeleton, Name object, Name sound) {
        return {.saved = {saved}, .skeletons = {skeleton}, .tracks = {.opening = "action_1"}, .openSound = sound, .holds = {object},
                .works = [this, object] { return isHOCanBeTaken(object); }};
    }

    // Open is its front. The last one has nothing on it.
    Lid sign(int number, Flag front, Name vegetable) {
        const std::string catcher = "cr_table_" + std::to_string(number);
        return {.saved = front, .skeletons = {"anim_table_" + vegetable}, .tracks = {.opening = "action_1", .closing = "action_2"}, .opener = catcher,
                .closer = catcher, .openSound = "SIGN_TURN", .closeSound = "SIGN_TURN", .holds = number < 3 ? Strings{vegetable} : Strings(),
                .onMove = [this, number](bool toFront) { reportCustomHOInteractionMetric("TURNPLATE", 2 * number - toFront); },
                .show = [this] { showVegetables(); }};
    }

    void onRoomOpened() override {
        if (once(arranged)) arrange();
        if (!nodeOf("onion_pot")) onionPot.skeletons = {"anim_onion"};
        onionPot.show = [this] { showVegetables(); };
        add(daisy, lantern, onionPot, cucumberSign, beetSign, carrotSign);
        add(Drag{.catcher = "cr_flower", .part = "flower", .opens = &daisy, .remark = "cr_flower_bbt", .liftSound = "DAISY_UP",
                 .backSound = "DAISY_BACK", .interaction = "DAISYPOT"},
            Drag{.catcher = "cr_matches", .part = "matches", .opens = &lantern, .remark = "cr_matches_bbt", .liftSound = "MATCHES_UP",
                 .backSound = "MATCHES_BACK", .interaction = "LANTERN"},
            Drag{.catcher = "cr_hammer", .part = "hammer", .opens = &onionPot, .remark = "cr_hammer_bbt", .liftSound = "HAMMER_UP",
                 .backSound = "HAMMER_BACK", .interaction = "BREAKPOT"});
        if (!isAbsent("onion")) addSlots("onion", onionPot.skeletons.front(), {"onion_s_m41"});
        addRemarks({{"BB_5_HO_01", "LANTERN"}, {"BB_5_HO_02", "DAISYPOT"}, {"BB_5_HO_03", "BREAKPOT"}});
    }

    void arrange() {
        if (templateNumber() >= 2) daisy.saved.set();
        if (templateNumber() >= 3) lantern.saved.set();
        if (templateNumber() >= 4) onionPot.saved.set();
    }

    // An onion that is a decoy lies in the broken pot, and such a beet is always there.
    void showVegetables() {
        setShown("onion", isOpen(onionPot) && isToBeSeen("onion"));
        setShown("cucumber", isOpen(cucumberSign) && isHOCanBeTaken("cucumber"));
        if (isHOCanBeTaken("beet")) setShown("beet", isOpen(beetSign));
    }

    // Each is within reach from the moment that its track brings it into sight.
    void onSpineAnimTrackEvent(Name node, Name track, Name event) override {
        if (track == "action_1" && (node == "anim_table_" + event || node == "anim_" + event)) setGatherable({event}, true);
    }

    void onFound(Name object) override {
        if (object == "cucumber" || object == "beet" || object == "onion") show(object);
    }

    void onAllHiddenObjectsTaken() override {
        if (templateNumber() != 4) return;
        TranstionCSManager::getInstance().addTransitionCS("GREENHOUSE", "CH24", "CS_FERTILIZER_DOWN", TranstionCSManager::TT_MANDATORY);
        if (InventorySystem::getInstance().isEnoughEnergyForCutscene()) PlayerProfile::getInstance().switchChapter("CH24", false, false, false, true);
    }

    HintRules sceneHints() override {
        return {{isHOCanBeTaken("daisy_pot"), {"cr_flower", "daisy_pot"}, "DRAG_DAISY_TO_POT"},
                {isHOCanBeTaken("lantern"), {"cr_matches", "lantern"}, "DRAG_MATCHES_TO_LANTERN"},
                {isHOCanBeTaken("onion"), {"cr_hammer", nodeOf("onion_pot") ? "onion_pot" : "onion_hint_dest"}, "DRAG_HAMMER_TO_ONION_POT"},
                {isHOCanBeTaken("cucumber") && isShut(cucumberSign), {"cr_table_1"}, "TURN_BOARD_CUCUMBER"},
                {isHOCanBeTaken("beet") && isShut(beetSign), {"cr_table_2"}, "TURN_BOARD_BEET"}};
    }
};

const SceneLogic<HOGreenhouse> greenhouseSearch{"HO_GREENHOUSE", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
