/*
 * Ends the game through GameDirector on yes and closes just the window on no; a click on another
 * widget does nothing.
 */
#include "Classes/Gui/Windows/QuitGameWindow.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/GuiClasses.h"
#include "engine/ui/Widget.h"

void QuitGameWindow::onWidgetClickUp(engine::Widget* widget) {
    if (widget->getName() == "btn_yes") GameDirector::getInstance().closeGame();
    if (widget->getName() == "btn_no") closeThisWindow();
}

const WindowClass<QuitGameWindow> quitGameWindowClass{"WND_QUIT_GAME"};
