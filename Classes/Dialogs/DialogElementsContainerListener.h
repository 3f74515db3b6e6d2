#pragma once

#include "Classes/Dialogs/DialogNodeListener.h"

#include <string>

// Hears of every dialog of the dialog layer, and of its history.
class DialogElementsContainerListener : public DialogNodeListener {
public:
    virtual void onDialogCreated(const std::string& dialogID) {}
    // A close-up is being closed so that the history can open.
    virtual void onCloseupClosingBeforeDialogElementsContainerOpen(const std::string& closeupName) {}
    // The history has closed.
    virtual void onDialogElementsContainerClosed() {}
};
