#include "Classes/Achievements/Collectibles/CollectiblesWindow.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Quests/QuestsVisualisationOrderController.h"
#include "Classes/Tutorials/TutorialBase.h"
#include "engine/scene/Stage.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"

namespace walker {
namespace {

// What a player does at a tutorial's steps. Where it only asks for the story's next deed, that is left to the walkthrough.
struct Response {
    std::string_view tutorial;
    int firstStep, lastStep;
    const char* tapped; // "" for anywhere, null to wait
};

constexpr Response responses[] = {
    {"SCENE_HINT_PRIMARY", 2, 2, "btn_hint"}, {"SCENE_HINT_SECONDARY", 2, 2, "btn_hint"},
    {"HO_HINT_PRIMARY", 2, 2, "btn_hint"},    {"HO_HINT_SECONDARY", 2, 2, "btn_hint"},
    {"SCENE_HINT_SECONDARY", 0, 1, nullptr},  {"HO_HINT_SECONDARY", 0, 1, nullptr},
    {"HO_SEAPLANE", 0, 1, ""},                {"SEAPLANE_CHOICE", 2, 2, ""},
    {"TERRACE_SELFIE", 0, 1, ""},             {"JOURNAL_MANAGMENT", 0, 2, "btn_phone"},
    {"MAP_EXPLANATION", 0, 3, nullptr},       {"MAP_EXPLANATION", 4, 6, ""},
    {"SCENE_SCROLLING", 0, 2, nullptr},
    {"COLLECTIBLES_X1", 0, 2, nullptr},       {"COLLECTIBLES_X1", 3, 3, "btn_hint"},
    {"COLLECTIBLES_X2", 0, 1, nullptr},       {"COLLECTIBLES_X2", 2, 3, "btn_hint"},
    {"COLLECTIBLES_X3", 0, 1, nullptr},       {"COLLECTIBLES_X3", 2, 3, "btn_hint"},
    {"JOURNAL_MANAGMENT", 3, 3, "btn_exit"},
    {"NO_ENERGY", 0, 0, "btn_add_energy"},    {"NO_ENERGY", 1, 1, "free_offer/btn_action"},
};

const Reflex tutorials{"tutorials", 35, [](Player& player) {
    const TutorialBase* tutorial = TutorialsSystem::getInstance().getRunningTutorial();
    if (!tutorial) return false;
    if (tutorial->isEnding()) return true;
    const int step = tutorial->getCurrentStep();
    for (const Response& response : responses) {
        if (response.tutorial != tutorial->getID() || step < response.firstStep || step > response.lastStep) continue;
        // Time to read.
        player.game().pass(0.7);
        if (!response.tapped || TutorialsSystem::getInstance().getRunningTutorial() != tutorial) return true;
        const engine::Size& screen = engine::Stage::get().screen().getDesignSize();
        if (!*response.tapped) return player.tapAt({screen.width / 2, screen.height * 0.9f}), true;
        // Something else may have to be seen to first.
        engine::Node* button = sight::find(response.tapped, sight::hud());
        return button && sight::isControl(*button) && player.tapNode(*button);
    }
    return step == 0; // everything is locked until it has begun
}};

// These windows can't be closed: the welcome leads on to the collections, one of which must be tracked.
const Reflex exploring{"exploring", 15, [](Player& player) {
    GuiManager& windows = GuiManager::getInstance();
    const bool tracks = TutorialsSystem::getInstance().getRunningTutorialID() == "COLLECTIBLES_TRACK";
    if (!tracks && (!windows.isWindowOpen("WND_EXPLORATION_WELCOME") || player.ignoring.contains("WND_EXPLORATION_WELCOME"))) return false;
    player.game().pass(0.7);
    const auto* collections = windows.isWindowOpen("WND_COLLECTIBLES") ? windows.getWindowAs<CollectiblesWindow>("WND_COLLECTIBLES") : nullptr;
    if (tracks && collections) player.tapAt(collections->getTrackBtnWorldPositionForTutorial());
    else if (engine::Node* button = sight::find("btn_yes")) player.tapNode(*button);
    return true;
}};

const Reflex tasks{"tasks", 65, [](Player&) {
    const auto* panel = sight::hud() ? sight::hud()->getElement<QuestsVisualisationOrderController>(MGE_QUESTS) : nullptr;
    return panel && panel->isAutoUpdateActive() && panel->isForbidStoryPointsPropagation();
}};

} // namespace
} // namespace walker
