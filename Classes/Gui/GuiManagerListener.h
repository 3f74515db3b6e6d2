#pragma once

#include <string>

// Hears the four moments in the life of every window. It leaves the manager by itself when it goes.
class GuiManagerListener {
public:
    virtual ~GuiManagerListener();

    virtual void onWindowStartOpen(const std::string& windowID) {}
    virtual void onWindowStartClose(const std::string& windowID) {}
    virtual void onWindowOpened(const std::string& windowID) {}
    virtual void onWindowClosed(const std::string& windowID) {}
};
