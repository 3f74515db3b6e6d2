#include "Classes/Gui/Windows/ExplorationWelcomeWindow.h"

#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/ui/Widget.h"

void ExplorationWelcomeWindow::onStartOpening(const BValue&) {
    const bool collected = StoryLine::getInstance().isPointReached("STORY_PACK_1@COLLECTED");
    for (const auto& child : getChildren()) child->setVisible(false); // opening shows the container again
    if (Node* text = findPart("welcome")) text->setVisible(collected);
    if (Node* text = findPart("welcome_story")) text->setVisible(!collected);
}

void ExplorationWelcomeWindow::onWidgetClickDown(engine::Widget* widget) {
    if (widget->getName() == "btn_yes") playSpecSound(SSG_GUI, "GUI_TAP");
}

void ExplorationWelcomeWindow::onWidgetClickUp(engine::Widget* widget) {
    if (widget->getName() != "btn_yes") return;
    CollectiblesManager::getInstance().finalizeCurrentCollectedPack();
    const bool tutorialDue = !TutorialsSystem::getInstance().isTutorialCompleted("COLLECTIBLES_TRACK");
    const BValue::Map pause{{"show_labels_near_buttons", false},
                            {"highlighted_windows_buttons", BValue::Vector{"WND_COLLECTIBLES"}},
                            {"need_to_be_closed", tutorialDue}};
    setVisible(false);
    closeThisWindow();
    openWindowsSimultaneously({{"WND_PAUSE", pause}, {"WND_COLLECTIBLES", BValue::Map{{"run_track_tutorial", tutorialDue}}}});
}

const WindowClass<ExplorationWelcomeWindow> explorationWelcomeWindowClass{"WND_EXPLORATION_WELCOME"};
