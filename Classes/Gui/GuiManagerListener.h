#pragma once

#include <string>

// Hears the four moments in the life of every window.
class GuiManagerListener {
public:
    virtual ~GuiManagerListener() = default;

    virtual void onWindowStartOpen(const std::string& windowID) {}
    virtual void onWindowStartClose(const std::string& windowID) {}
    virtual void onWindowOpened(const std::string& windowID) {}
    virtual void onWindowClosed(const std::string& windowID) {}
};
