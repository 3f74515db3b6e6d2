#include "Classes/Gui/Windows/ErrorPopupWindow.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/DelayedLink.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Server/ServerCommunicator.h"
#include "engine/ui/Widget.h"

void ErrorPopupWindow::onWidgetClickDown(engine::Widget* widget) {
    BaseWindow::onWidgetClickDown(widget);
    if (widget->getName() == "btn_contact_us" || widget->getName() == "btn_yes") playSpecSound(SSG_GUI, "GUI_TAP");
}

void ErrorPopupWindow::onWidgetClickUp(engine::Widget* widget) {
    BaseWindow::onWidgetClickUp(widget);
    if (widget->getName() == "btn_contact_us") contactSupport();
    if (widget->getName() == "btn_yes") GuiManager::getInstance().addCloseWndAction("WND_ERROR_POPUP");
}

// A moment later, so that the button is seen to spring back before the game loses the screen.
void ErrorPopupWindow::contactSupport() {
    openLinkAfter(0.2, *this, GameDirector::getInstance().getServerCommunicator()->getSupportUrl());
    MetricEventsManager::getInstance().reportEvent(eMetricType::CONTACTUS_BUTTON_TAP);
}

const WindowClass<ErrorPopupWindow> errorPopupWindowClass{"WND_ERROR_POPUP"};
