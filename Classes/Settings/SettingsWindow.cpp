#include "Classes/Settings/SettingsWindow.h"

bool SettingsWindow::closeOpennedPanel(bool) { return false; }
void SettingsWindow::onSWIDViewStateSwitched(bool) {}
