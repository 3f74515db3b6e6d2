#include "Classes/HiddenObjects/Rooms/Vault/HOVault.h"

#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "corvel/game/BCommonHelper.h"

void HOVault::onRoomOpened() {
    if (templateNumber() > 1) leaveOpen(clock, gate);
    if (templateNumber() > 2) leaveOpen(rag);
    if (templateNumber() > 3) pyramid.saved.set(Pyramid::Open);
    if (painting.saved) moveBellOnPaintings(true);

    add(clock, mechanism, galaxy, painting, skull);
    add(Drag{.catcher = "cr_mech_handle_drag", .part = "handle_st1", .opens = &mechanism, .remark = "cr_mech_bbt", .liftSound = "HANDLE_UP",
             .backSound = "HANDLE_BACK"},
        Drag{.catcher = "cr_eye_drag", .part = "green_eye_st1", .opens = &skull, .remark = "cr_scull_bbt", .liftSound = "EYE_UP", .backSound = "EYE_BACK"});
    for (int number = 1; const Lid& each : figures) {
        const std::string digit = std::to_string(number++), part = "evolutionary_ladder_part" + digit;
        add(each, Drag{.catcher = "cr_figure_drag_part" + digit, .part = part + "_s1", .carried = part + "_drag", .opens = &each, .price = Price::Multiple,
                       .liftSound = "HUMAN_" + digit + "_UP", .backSound = "HUMAN_" + digit + "_BACK"});
    }

    addDouble("cuckoo", "anim_cuckoo", {"cuckoo_shadow"});
    addDouble("beads_bracelet", "anim_bracelet", {"beads_bracelet_shadow"});
    addDouble("blue_topaz", "anim_blue_topaz", {"blue_topaz"});
    if (skull.saved || !isAbsent("pharaon_whip"))
        addDouble("pharaon_whip", "anim_pharaon", {"11", "22", "33", "whip2_shadow_ l", "whip2_shadow_ r", "pharaon_whip2_p4", "pharaon_whip2_shadow"});
    for (const char* node : {"evolutionary_ladder_st1", "anim_evolution1", "anim_evolution2"}) addDouble("evolutionary_ladder", node);
    // As decoys these two cast no shadow.
    if (isTrashHO("cuckoo")) setSlotShown("anim_cuckoo", "cuckoo_shadow", false);
    if (isTrashHO("beads_bracelet")) setSlotShown("anim_bracelet", "beads_bracelet_shadow", false);
    addCloseupProps();
}

HORoom::Lid HOVault::figure(const char* flag, int number) {
    return {.saved = {flag}, .skeletons = {"anim_evolution" + std::to_string(number)}, .tracks = tracks, .works = wanted("evolutionary_ladder"),
            .show = [this] { showLadder(); }};
}

void HOVault::showLadder() {
    const bool isWhole = isOpen(figures[0]) && isOpen(figures[1]);
    setGatherable({"evolutionary_ladder"}, isWhole);
    setTouchable("cr_ev_ladder_bbt", isHOCanBeTaken("evolutionary_ladder") && !isWhole);
    if (!isToBeSeen("evolutionary_ladder")) hide("evolutionary_ladder_part1_s1", "evolutionary_ladder_part2_s1");
}

// The bell is in the painting, and goes up and down with it.
void HOVault::moveBellOnPaintings(bool up) {
    Node *bottom = nodeOf("bell_container_bottom"), *top = nodeOf("bell_container_top");
    if (!bottom || !top || !isToBeSeen("bell")) return;
    if (Node* bell = (up ? bottom : top)->getChildByName("bell")) BCommonHelper::changeParentNode(bell, up ? top : bottom);
}

void HOVault::onTap(Name catcher) {
    if (catcher == "cr_gate_open" && !sword.saved) showIdleBBT("BB_30_HO_04");
    if (catcher == "cr_gate_close") showIdleBBT("BB_30_HO_06");
    if (catcher == "cr_pyramid_base") tapPyramid();
    for (int strip = 1; strip <= stripCount; ++strip)
        if (catcher == "cr_button_" + std::to_string(strip)) pressStripButton(strip);
}

void HOVault::onFound(Name object) {
    if (object == "medusa") showPyramid();
    if (object != "elephant" && object != "sailing_ship") return;
    updatePuzzleHOElementsVisibility();
    updatePuzzleGatherables();
    updatePuzzleOnScene();
}

void HOVault::onAllHiddenObjectsTaken() {
    painting.saved.set(false);
    galaxy.saved.set(false);
    if (templateNumber() == 4 && InventorySystem::getInstance().isEnoughEnergyForCutscene())
        TranstionCSManager::getInstance().addTransitionCS("VAULT", "CH40", "CS_A_PROMISE", TranstionCSManager::TT_MANDATORY);
}

HORoom::HintRules HOVault::sceneHints() {
    const std::string first = "cr_figure_drag_part1", second = "cr_figure_drag_part2", ladder = "cr_ev_ladder_bbt";
    return {{true, {clock.opener}, "WIND_UP_THE_CLOCK"},
            {true, {"cr_mech_handle_drag", "cr_mech_bbt"}, "OPEN_MECHANISM"},
            {!figures[1].saved, {first, second, ladder}, "PLACE_FIRST_FIGURE PLACE_SECOND_FIGURE"},
            {true, {first, ladder}, "PLACE_FIRST_FIGURE"},
            {true, {second, ladder}, "PLACE_SECOND_FIGURE"},
            {isHOCanBeTaken("blue_topaz") && !galaxy.saved, {galaxy.opener}, "ROTATE_ASTROLABIA"},
            {isHOCanBeTaken("dagger"), {painting.opener}, "RAISE_THE_PICTURE"},
            {true, {"cr_eye_drag", "cr_scull_bbt"}, "INSERT_EYE_INTO_SKULL"}};
}

const SceneLogic<HOVault> vaultSearch{"HO_VAULT", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
