#include "Classes/Cutscenes/CSPlayer.h"
#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Dialogs/DialogHistoryViewer.h"
#include "Classes/Dialogs/DialogNode.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Director/Scenes/LoadingScreen.h"
#include "Classes/Director/Scenes/StartLoadingScene.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventoryBar.h"
#include "Classes/SceneTools/BlackBarNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Story/DialogsDataManager.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/scene/Stage.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"

#include <ranges>

using engine::Node;

namespace walker {

namespace {

// Near the top, where no button is.
void tapAnywhere(Player& player) {
    const engine::Size& screen = engine::Stage::get().screen().getDesignSize();
    player.tapAt({screen.width / 2, screen.height * 0.97f});
    if (player.insists) player.game().pass(0.2);
}

const Reflex loading{"loading", 10, [](Player& player) {
    const StartLoadingScene* scene = GameDirector::getInstance().getLoadingScene();
    if (scene && scene->getLoadingScreen() && scene->getLoadingScreen()->isWaitingForTap()) tapAnywhere(player);
    return scene != nullptr;
}};

// The last to open lies on top. Any question is answered with no. A lesson may leave no way but that to the store's free offer.
const Reflex windows{"windows", 20, [](Player& player) {
    for (BaseWindow* window : std::views::reverse(std::vector(GuiManager::getInstance().getOpennedWindows()))) {
        if (player.ignoring.contains(window->getWindowID())) continue;
        if (GuiManager::getInstance().isWindowActionRunning()) return true;
        for (const char* name : {"btn_close", "btn_no", "btn_later", "btn_continue", "btn_ok", "btn_play", "btn_give_up", "btn_claim", "btn_add_energy", "free_offer/btn_action"})
            if (Node* button = sight::find(name, window); button && sight::takesTouches(*button) && player.tapNode(*button)) return true;
        // A lesson lets nothing but the free offer be touched, or swallows the back key, without which only the menu leads out of its tabs.
        Node* way = window->getWindowID() == "WND_STORE" && !sight::locks().empty() ? sight::find("btn_action", window) : nullptr;
        if (!way && !TutorialsSystem::getInstance().getRunningTutorialID().empty()) way = sight::find("wnd_pause/btn_play");
        if (!way || !sight::takesTouches(*way) || !player.tapNode(*way)) player.pressBackKey();
        return true;
    }
    return false;
}};

// They lie over the scene for a moment, and a touch would open their windows.
const Reflex badges{"badges", 25, [](Player&) {
    const auto shows = [](const char* name) { return sight::hud() && sight::find(name, sight::hud()); };
    return std::ranges::any_of(std::array{"ach_badge_1", "ach_badge_2", "ach_badge_3", "collectible_badge"}, shows);
}};

const Reflex comics{"comics", 30, [](Player& player) {
    const CSPlayer* comic = sight::comic();
    if (comic && comic->isWaitingForTap()) tapAnywhere(player);
    return comic != nullptr;
}};

const Reflex dialogs{"dialogs", 40, [](Player& player) {
    DialogNode* dialog = sight::dialog();
    if (!dialog || dialog->getActionCount() > 0 || !dialog->isVisible()) return dialog != nullptr;
    if (!dialog->checkDialogState(DialogNode::DS_CHOICES)) {
        tapAnywhere(player);
        return true;
    }
    const auto& choices = dialog->getCurrentSpeechInfo()->choices;
    const bool takesSecond = choices.size() > 1 && player.answers.contains(choices[1].dependent);
    if (Node* button = sight::find(takesSecond ? "btn_select_2" : "btn_select_1", dialog)) player.tapNode(*button, 2);
    return true;
}};

const Reflex history{"history", 38, [](Player& player) {
    DialogHistoryViewer* viewer = sight::dialogs() ? sight::dialogs()->getDialogHistoryViewer() : nullptr;
    if (!viewer || viewer->getViewerState() == DHVS_CLOSED) return false;
    if (Node* button = viewer->getViewerState() == DHVS_OPENED ? sight::find("btn_close", viewer) : nullptr) player.tapNode(*button);
    return true;
}};

const InventoryBar* inventoryBar() { return sight::hud() ? sight::hud()->getElement<InventoryBar>(MGE_BAR_INVENTORY) : nullptr; }

// It lies over whatever has opened since, such as the history or the camera.
const Reflex finds{"gifts", 36, [](Player& player) {
    engine::Widget* button = inventoryBar() ? inventoryBar()->getReceivedItemButton() : nullptr;
    return button && sight::takesTouches(*button) && player.tapNode(*button);
}};

const Reflex gifts{"gifts", 50, [](Player&) { return inventoryBar() && (inventoryBar()->getReceivedItemButton() || inventoryBar()->isBusy()); }};

const Reflex rewards{"rewards", 5, [](Player& player) {
    Node* layer = sight::find("AD_PROCESS_LAYER");
    if (Node* button = layer ? sight::find("complete_btn", layer) : nullptr) player.tapNode(*button);
    return layer != nullptr;
}};

// They go by themselves.
const Reflex texts{"texts", 60, [](Player&) { return sight::blackBar() != nullptr; }};

// After a restart, what was interrupted waits for a touch.
const Reflex interruptions{"interruptions", 70, [](Player& player) {
    if (!sight::session() || !sight::session()->getChildByName("any_touch_layer") || !sight::locks().empty()) return false;
    tapAnywhere(player);
    return true;
}};

} // namespace

} // namespace walker
