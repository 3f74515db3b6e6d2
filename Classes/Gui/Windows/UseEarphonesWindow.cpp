/*
 * Ties the window class to its id through one constant.
 */
#include "Classes/Gui/Windows/UseEarphonesWindow.h"

#include "Classes/Gui/GuiClasses.h"

const WindowClass<UseEarphonesWindow> useEarphonesWindowClass{"WND_USE_EARPHONES"};
